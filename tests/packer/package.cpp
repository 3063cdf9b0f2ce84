/*
 * The tests write small sources into a Workshop, pack them and examine the result, either as raw
 * files or through the readers that the game itself uses. What with() puts down becomes files
 * under package() when pack() runs; file() and has() then look at the outcome. Tests that look up
 * table rows must call readFrom between packing and the first find, because the file access and
 * the loaded tables are shared by the whole process. The tests of sounds and colour shifts skip
 * the package and call the packer's parts directly.
 */
#include "Workshop.h"

#include "config/Settings.h"
#include "config/tables/Items.h"
#include "config/tables/Texts.h"
#include "engine/animation/SkeletonFormat.h"
#include "engine/data/Files.h"
#include "engine/data/PropertyList.h"
#include "engine/nodes/ParticleFormat.h"
#include "framework/crypto/AssetScramble.h"
#include "tools/packer/Pixels.h"
#include "tools/packer/Score.h"

#include <gmock/gmock.h>

using testing::Contains;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

constexpr char dress[] =
    "Key\tpart\tmodelpath1\tmodelpath2\tHSL\n320001\t32\tgown\tgown_back\t\n320002\t32\tgown\tgown_back\t(180,0,0)\n";
// One row with two keys, parted by a space, stands for both dresses, so they share the icon name
// gown.
constexpr char items[] = "Key\ticon\tstar\n320001 320002\tgown\t2\n";

// The tests count on these numbers: the front covers x 100 to 150 and y 200 to 301, the back x 90
// to 110 and y 300 to 320. Both dresses use the same two drawings; only the second shifts their
// colours.
Workshop& withGown(Workshop& workshop)
{
    return workshop.with("tables/DressTemplate.tsv", dress)
        .with("tables/ItemTemplate.tsv", items)
        .with("pictures/game/character/clothing/dress/model/gown.svg",
              Workshop::svg(330, 857, "<rect x='100' y='200' width='50' height='101' fill='#ff0000'/>"))
        .with("pictures/game/character/clothing/dress/model/gown_back.svg",
              Workshop::svg(330, 857, "<rect x='90' y='300' width='20' height='20' fill='#800000'/>"));
}

// Width and height that a PNG file tells of itself.
std::pair<int, int> sizeOf(const std::string& png)
{
    // PNG stores numbers with the highest byte first: 0, 0, 1, 4 gives 260. The cast keeps bytes
    // above 127 from turning negative, and at() throws if the file is too short.
    const auto number = [&](std::size_t at) {
        int value = 0;
        for (std::size_t i = at; i < at + 4; ++i) value = value << 8 | static_cast<unsigned char>(png.at(i));
        return value;
    };
    // The signature takes 8 bytes, the length and name of the first chunk 4 each, so its width
    // starts at 16 and its height at 20.
    return {number(16), number(20)};
}

// Points the game's file access at the package.
void readFrom(const Workshop& workshop)
{
    engine::Files::get().setPackageRoot(workshop.package().string() + "/");
    // Paths found and tables loaded for an earlier package would otherwise answer for this one.
    engine::Files::get().purgeCachedPaths();
    ConfigTable::releaseAll();
}

} // namespace

TEST(Package, IsTheSameForTheSameSourcesAndWritesOnlyChanges)
{
    Workshop first, second;
    for (Workshop* workshop : {&first, &second}) {
        withGown(*workshop).with("sounds/a.score", "tempo 120\nharp\n    c4 e4+g4:0.5\n");
        ASSERT_THAT(workshop->pack().complaints, IsEmpty());
    }
    for (const auto& entry : std::filesystem::recursive_directory_iterator(first.package())) {
        if (!entry.is_regular_file()) continue;
        const std::string path = entry.path().lexically_relative(first.package());
        // Compared outside the macro, so that a failure prints the path and not the bytes of both
        // files.
        EXPECT_TRUE(first.file(path) == second.file(path)) << path;
    }

    EXPECT_EQ(first.pack().written, 0);
    first.with("tables/ItemTemplate.tsv", std::string(items) + "10001\tgold_icon\t1\n");
    EXPECT_EQ(first.pack().written, 4) << "the table, the two placeholders of the new item, and the manifest";
    // Back to the earlier table: this run also has to remove what the last one left in the
    // package.
    first.with("tables/ItemTemplate.tsv", items).pack();
    EXPECT_FALSE(first.has("game/ui/common/item/icon/gold_icon.png")) << "nothing names it any more";
}

TEST(Package, ScrambledFilesReadLikePlainOnes)
{
    Workshop workshop;
    withGown(workshop).with("layouts/game/a.layout", "layer a 10x10\n").with("files/game/words.txt", "a@b");
    workshop.pack();
    const std::string layout = workshop.file("game/a.json"), words = workshop.file("game/words.txt");
    ASSERT_THAT(workshop.pack(true).complaints, IsEmpty());
    EXPECT_EQ(workshop.file("game/words.txt"), words);

    const std::string stored = workshop.file("game/a.json");
    std::vector<unsigned char> bytes(stored.begin(), stored.end());
    ASSERT_TRUE(AssetScramble::hasTrailer(bytes));
    // This works on the bytes in place, with the value from the game's own settings, so packer and
    // client have to agree on it.
    AssetScramble::create(settings().assetScramble)->unscramble(bytes);
    EXPECT_EQ(std::string(bytes.begin(), bytes.end()), layout);
}

TEST(Package, TablesOfSeveralFilesAndKeysMakeOne)
{
    Workshop workshop;
    // The second file adds to the same table although its columns differ and stand in another
    // order. In the first, "2 4..6" means the keys 2, 4, 5 and 6, which leaves 3 without a row.
    workshop.with("tables/TextTemplate.tsv", "Key\ttexten\tlabel_id\n1\tLine\\nbreak\t5\n2 4..6\tSame\t5\n")
        .with("tables/TextTemplate.map.tsv", "textzh\tKey\n\xe5\x9c\xb0\xe5\x9b\xbe\t10\n")
        .with("tables/UILabelTemplate.tsv", "Key\tfontSize\toutline\n5\t22.5\ttrue\n");
    ASSERT_THAT(workshop.pack().complaints, IsEmpty());
    readFrom(workshop);
    EXPECT_EQ(TextTemplate::find("1")->texten, "Line\nbreak");
    EXPECT_EQ(TextTemplate::find("6")->texten, "Same");
    EXPECT_EQ(TextTemplate::find("3"), nullptr);
    EXPECT_EQ(TextTemplate::find("10")->textzh, "\xe5\x9c\xb0\xe5\x9b\xbe");
    EXPECT_EQ(UILabelTemplate::find("5")->fontSize, 22.5f);
    EXPECT_TRUE(UILabelTemplate::find("5")->outline);
}

TEST(Wardrobe, CutsClothesAndNotesTheirPlace)
{
    Workshop workshop;
    ASSERT_THAT(withGown(workshop).pack().complaints, IsEmpty());
    const std::string folder = "game/character/clothing/dress/";
    EXPECT_EQ(sizeOf(workshop.file(folder + "model/gown.png")), std::pair(50, 101));
    EXPECT_EQ(sizeOf(workshop.file(folder + "icon/gown.png")), std::pair(135, 135));
    EXPECT_TRUE(workshop.has(folder + "icon/gown_320002.png")) << "the recoloured dress has an icon of its own";

    readFrom(workshop);
    // No source holds this table: the packer works it out from the drawings. The numbers are the
    // middles of the two rectangles: for the front 100 + 50 / 2 = 125 across and 200 + 101 / 2 =
    // 250.5 from above, for the back 100 and 310.
    const DressPosTemplate* place = DressPosTemplate::find("320002");
    ASSERT_TRUE(place);
    EXPECT_EQ(place->posX, 125);
    EXPECT_EQ(place->posY, 857 - 250.5f) << "counted from the lower left corner";
    EXPECT_EQ(place->posX2, 100);
    EXPECT_EQ(place->posY2, 857 - 310);
}

TEST(Wardrobe, FacesShareOnePointAndBodyPartsGetTheirs)
{
    Workshop workshop;
    const std::string clothing = "pictures/game/character/clothing/";
    workshop.with("tables/DressTemplate.tsv", "Key\tmodelpath1\n510001\tcasual027_make\n")
        .with("tables/ItemTemplate.tsv", "Key\ticon\n510001\tcasual027_make\n")
        .with(clothing + "makeup/model/casual027_make_001_01.svg",
              Workshop::svg(330, 857, "<rect x='130' y='60' width='60' height='40'/>"))
        .with(clothing + "makeup/model/surprised_001_01.svg",
              Workshop::svg(330, 857, "<rect x='140' y='50' width='40' height='60'/>"))
        .with(clothing + "model/head/head001_001.svg",
              Workshop::svg(330, 857, "<rect x='124' y='20' width='81' height='96'/>"));
    ASSERT_THAT(workshop.pack().complaints, IsEmpty());
    const std::string faces = "game/character/clothing/makeup/model/";
    // Faces are cut to one common frame. The first spans x 130 to 190 and y 60 to 100, the second
    // x 140 to 180 and y 50 to 110; together that is 60x60.
    EXPECT_EQ(sizeOf(workshop.file(faces + "casual027_make_001_01.png")), std::pair(60, 60));
    EXPECT_EQ(sizeOf(workshop.file(faces + "surprised_001_01.png")), std::pair(60, 60));
    // The head's middle belongs at (164.27, 789.16), which is (164.27, 67.84) from above: half the size is the larger
    // distance to an edge of the drawing.
    EXPECT_EQ(sizeOf(workshop.file("game/character/clothing/model/head/head001_001.png")), std::pair(82, 97));
}

TEST(Pictures, VariantsIncludeAndRecolour)
{
    Workshop workshop;
    // Colours may refer to each other: accent leads through rose to #ff0000. The variant gives
    // accent a value of its own, which goes before the one in this table.
    workshop.with("pictures/colors.tsv", "name\tvalue\nrose\t#ff0000\naccent\tvar(--rose)\n")
        .with("pictures/_dot.svg", Workshop::svg(10, 10, "<rect width='10' height='10' fill='var(--accent)'/>"))
        .with("pictures/ui/card.svg", Workshop::svg(20, 10, "<?include _dot?>"))
        .with("pictures/variants.tsv", "output\tsource\tvalues\nui/blue\t_dot\taccent=#0000ff\n");
    ASSERT_THAT(workshop.pack().complaints, IsEmpty());
    EXPECT_FALSE(workshop.has("_dot.png"));
    EXPECT_EQ(sizeOf(workshop.file("ui/card.png")), std::pair(20, 10));
    EXPECT_NE(workshop.file("ui/blue.png"), workshop.file("ui/card.png"));
}

TEST(Pictures, ShiftColoursAsTheGameDoes)
{
    const auto shifted = [](const std::string& color, engine::ColorShift shift) {
        packer::Pixels pixels(2, 2);
        pixels.draw(Workshop::svg(2, 2, "<rect width='2' height='2' fill='" + color + "'/>"));
        pixels.shift(shift);
        return pixels.png();
    };
    // Red has hue 0, saturation 100 and lightness 50. Half a turn of the hue gives cyan; without
    // saturation the grey of the same lightness is left, 127.5 rounded to 128 or 0x80; full
    // lightness turns even a dark blue white.
    EXPECT_EQ(shifted("#ff0000", {180, 0, 0}), shifted("#00ffff", {}));
    EXPECT_EQ(shifted("#ff0000", {0, -100, 0}), shifted("#808080", {}));
    EXPECT_EQ(shifted("#336699", {0, 0, 100}), shifted("#ffffff", {}));
}

TEST(Pictures, WhatNobodyDrewIsAPlaceholderOfTheRightSize)
{
    Workshop workshop;
    // The size comes from whoever wants the picture: the sprite's 60x40 in the layout, or the size
    // column of the wanted table. There a name is joined with the ending, so shoes and _choose
    // give shoes_choose.png.
    workshop.with("layouts/a.layout", "folder game/ui\nlayer a 100x100\n    sprite b 5,5 60x40 badge\n")
        .with("wanted/pictures.tsv", "folder\tsize\tnames\talso\ngame/ui/tabs/\t30x20\thair shoes\t_choose\n");
    EXPECT_THAT(workshop.pack().open, Contains("not drawn: game/ui/badge.png"));
    EXPECT_EQ(sizeOf(workshop.file("game/ui/badge.png")), std::pair(60, 40));
    EXPECT_EQ(sizeOf(workshop.file("game/ui/tabs/shoes_choose.png")), std::pair(30, 20));
}

TEST(Sounds, LoopsAreAsLongAsTheirVoicesAndCarryTheirEchoOver)
{
    packer::Complaints complaints;
    const auto sound = [&](const std::string& text) {
        return packer::play(packer::readScore(packer::readOutline("a.score", text, complaints), complaints));
    };
    const std::string notes = "tempo 120\nbell\n    c5 . . a4\n";
    const packer::Stereo once = sound(notes), loop = sound("loop\n" + notes);
    // At 120 beats a minute a beat lasts half a second, and the four steps of the line take one
    // each: 2 seconds.
    EXPECT_EQ(loop[0].size(), 2u * packer::sampleRate);
    EXPECT_GT(once[0].size(), loop[0].size()) << "the last note rings out";
    // What still rings at the end is carried into the start of the loop, so the last sample has to
    // lead on to the first without a jump.
    EXPECT_LT(std::abs(loop[0].front() - loop[0].back()), 0.05f) << "the seam clicks";
    EXPECT_THAT(complaints.lines(), IsEmpty());
}

TEST(Skeletons, AreReadAsTheyWereWritten)
{
    Workshop workshop;
    workshop.with("skeletons/game/glow/ray.svg", Workshop::svg(60, 90, "<rect width='60' height='90'/>"))
        .with("skeletons/game/glow/glow.skeleton",
              "picture light ray\nbone root\nbone beam root -90,10 rotate=15\n"
              "slot light beam light alpha=0\nattach light light 4,0 as=big size=120x180\n"
              "animation ckk 1.2\n"
              "    bone beam move 0 -90,10 / 0.8 90,10 ease=sine\n"
              "    slot light alpha 0 0 / 0.2 1 hold / 0.8 0\n"
              "    slot light picture 0 light / 0.5 -\n"
              "    event done 1.1\n");
    ASSERT_THAT(workshop.pack().complaints, IsEmpty());

    std::string error;
    const auto skeleton = engine::skeleton::read(workshop.file("game/glow/glow.json"), error);
    EXPECT_EQ(error, "");
    ASSERT_EQ(skeleton.bones.size(), 2u);
    EXPECT_EQ(skeleton.bones[1].position, (engine::Vec2{-90, 10}));
    EXPECT_EQ(skeleton.skins.at(0).attachments.at({0, "light"}).size, (engine::Size{60, 90}));
    EXPECT_EQ(skeleton.skins.at(0).attachments.at({0, "big"}).position, (engine::Vec2{4, 0}));
    const auto& animation = skeleton.animations.at(0);
    EXPECT_EQ(animation.duration, 1.2f);
    // The text gives places in full, the file the distance from the bone's rest: 90 - (-90) = 180
    // across and 10 - 10 = 0 up.
    EXPECT_EQ(animation.bones.at(0).move.at(1).value, (engine::Vec2{180, 0})) << "counted from the place at rest";
    EXPECT_EQ(animation.bones.at(0).move.at(1).ease, engine::skeleton::Ease::Smooth);
    EXPECT_EQ(animation.slots.at(0).alpha.at(1).ease, engine::skeleton::Ease::Hold);
    // A dash in place of a picture empties the slot, which reads as an attachment without a name.
    EXPECT_EQ(animation.slots.at(0).attachment.at(1).name, "");
    EXPECT_EQ(animation.events.at(0).name, "done");

    const auto pages = engine::skeleton::readAtlas(workshop.file("game/glow/glow.atlas"));
    ASSERT_EQ(pages.size(), 1u);
    EXPECT_EQ(pages[0].picture, "glow.png");
    EXPECT_EQ(pages[0].regions.at(0).rect.size(), (engine::Size{60, 90}));
    EXPECT_EQ(sizeOf(workshop.file("game/glow/glow.png")), std::pair(64, 94));
}

TEST(Particles, AreReadAsTheyWereWritten)
{
    Workshop workshop;
    // A second number after a value is its spread, and what follows the arrow is the value at the
    // end: the size starts at 26 with a spread of 8 and ends at 4. The last two of eight colour
    // digits are the alpha, here 0.
    workshop.with("particles/tap.particle",
                  "picture particles/star\ncount 24\nduration 0.3\nlife 0.6 0.2\nangle 90 180\n"
                  "size 26 8 -> 4\ncolor #ffd9e8 -> #ffffff00\ngravity 0,-80\nblend add\n");
    ASSERT_THAT(workshop.pack().complaints, IsEmpty());
    const auto particles =
        engine::ParticleFormat::read(engine::PropertyList::parseMap(workshop.file("particles/tap.plist")));
    EXPECT_EQ(particles.picture, "particles/star.png");
    EXPECT_EQ(particles.count, 24);
    EXPECT_FLOAT_EQ(particles.lifeSpread, 0.2f);
    EXPECT_EQ(particles.startSizeSpread, 8);
    EXPECT_EQ(particles.endSize, 4);
    EXPECT_EQ(particles.startColor, engine::Color4(0xff, 0xd9, 0xe8));
    EXPECT_EQ(particles.endColor.a, 0);
    EXPECT_EQ(particles.gravity, (engine::Vec2{0, -80}));
    EXPECT_TRUE(particles.additive);
    // No source draws the star, so this is a placeholder, made because the particles name it.
    EXPECT_TRUE(workshop.has("particles/star.png"));
}
