/*
 * Draws dressed figures, outfits and avatars, and judges item icons by their colour. The fixture
 * fills the catalogue if it is still empty and puts a plain backdrop in the player's scene; most
 * tests then place layers on it and call takePicture, comparing no pixels themselves. One test
 * draws into its own canvas instead, shrinks the result with coarse and holds it against a stored
 * picture. The last one gets the common hue of an icon from mainHue and checks it against the
 * colour tags of the item.
 */
#include "Classes/game/scene/figure/CircleAvatar.h"
#include "Classes/game/scene/figure/HorizontalAvatar.h"
#include "Classes/game/scene/figure/OutfitModel.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "engine/nodes/RenderTarget.h"
#include "tests/support/Player.h"

#include <gtest/gtest.h>

#include <cmath>
#include <filesystem>
#include <map>
#include <numbers>
#include <optional>

namespace {

// Pairs of key and value, each closed by a semicolon so that clothes can be appended. Their key is
// the id divided by 10000, as in 31:310006.
const std::string looks = "skin:1;makeup_type:1;hair_type:1;dress_type:1;modelchangeid:0;";

class FigurePictures : public testing::Test {
protected:
    FigurePictures()
    {
        // The catalogue is shared by the whole process, so the first test that finds it empty
        // fills it for the others.
        if (catalogue.dressMap.empty()) catalogue.initConfigData();
        player.scene()->addChild(create<ColorLayer>(Color4(0xff, 0xf3, 0xe6)));
    }

    static RoomModel* figureIn(const std::string& outfit)
    {
        auto* figure = RoomModel::create();
        figure->loadClothesSet(ClothesSet(outfit), true, true);
        return figure;
    }
    void show(QzLayer* layer, Vec2 middle, float scale = 1)
    {
        // With the anchor in the middle, the position is that of the centre, whatever size the
        // layer has.
        layer->useAnchor(0.5f, 0.5f);
        layer->setScale(scale);
        layer->setPosition(middle);
        player.scene()->addChild(layer);
    }

    Player player;
    ItemDataManager& catalogue = *ItemDataManager::getInstance();
};

// So coarse that another way to smooth edges doesn't matter, but a piece that is missing, in another colour or in
// another place does.
Ref<Image> coarse(const Image& fine, int cell)
{
    // The last columns and rows that don't fill a cell are dropped: a width of 100 and a cell of
    // 15 give 6 columns, and 10 pixels are left out.
    const Ref<Image> result = create<Image>(fine.width() / cell, fine.height() / cell);
    for (int y = 0; y < result->height(); ++y)
        for (int x = 0; x < result->width(); ++x)
            for (int channel = 0; channel < 4; ++channel) {
                int sum = 0;
                // One counter walks the square: i / cell is the row in it, i % cell the column.
                // With cells of 15, i = 37 is row 2, column 7.
                for (int i = 0; i < cell * cell; ++i)
                    sum += fine.pixels()[((y * cell + i / cell) * fine.width() + x * cell + i % cell) * 4 + channel];
                result->pixel(x, y)[channel] = static_cast<unsigned char>(sum / (cell * cell));
            }
    return result;
}

// In degrees. None when the picture is pale or motley.
std::optional<float> mainHue(const Image& icon)
{
    constexpr float Clear = 0.15f;
    Vec2 sum;
    int count = 0;
    for (int i = 0; i < icon.width() * icon.height(); ++i) {
        const unsigned char* pixel = icon.pixels() + 4 * i;
        const float red = pixel[0] / 255.f, green = pixel[1] / 255.f, blue = pixel[2] / 255.f;
        // See-through pixels have no say, so neither empty surroundings nor soft edges shift the
        // hue.
        if (pixel[3] < 230) continue;
        // Red, green and blue pull towards 0, 120 and 240 degrees. Pure green gives (-0.5, 0.87),
        // grey gives zero, and opposite colours cancel each other, so the length of the sum tells
        // how clear the common hue is.
        sum += Vec2{red - (green + blue) / 2, (green - blue) * std::sqrt(0.75f)};
        ++count;
    }
    // The mean vector must be at least 0.15 long. Without the 1, an icon with no opaque pixel
    // would compare 0 < 0 and get hue 0 instead of none.
    if (sum.length() < Clear * static_cast<float>(std::max(count, 1))) return std::nullopt;
    // atan2 answers between -180 and 180. Pure blue comes as -120 and becomes 240.
    return std::fmod(std::atan2(sum.y, sum.x) * 180 / std::numbers::pi_v<float> + 360, 360.f);
}

} // namespace

TEST_F(FigurePictures, LookAsTheyWereDrawn)
{
    const auto size = RoomModel::ModelSize;
    auto* canvas = create<RenderTarget>(static_cast<int>(size.width), static_cast<int>(size.height));
    canvas->begin({255, 255, 255, 255});
    canvas->drawNode(figureIn(looks + "31:310006;33:330003;34:340003;36:360003;38:380003;39:390002;41:410001;"
                                      "46:460002;51:510001;"));
    canvas->end();
    const Ref<Image> drawn = coarse(*canvas->readBack(), 15);
    std::filesystem::create_directories("build/pictures");
    // Saved before the stored picture is opened, so there is something to look at even if that one
    // is missing.
    drawn->save("build/pictures/figure_coarse.png", true);

    const Ref<Image> expected = create<Image>(std::filesystem::absolute("tests/figure/harbour.png").string());
    ASSERT_TRUE(expected) << "build/pictures/figure_coarse.png shows what was drawn";
    // The loop below indexes both pictures by the size of the drawn one, so another size must end
    // the test here.
    ASSERT_EQ(expected->width(), drawn->width());
    ASSERT_EQ(expected->height(), drawn->height());
    int largest = 0;
    for (int i = 0; i < drawn->width() * drawn->height() * 4; ++i)
        largest = std::max(largest, std::abs(drawn->pixels()[i] - expected->pixels()[i]));
    EXPECT_LT(largest, 24) << "compare build/pictures/figure_coarse.png with tests/figure/harbour.png";
}

TEST_F(FigurePictures, OfOutfits)
{
    const int outfits[] = {1001, 1002, 1003, 1004};
    for (int i = 0; i < 4; ++i) {
        auto* figure = OutfitModel::create(i % 3 + 1, catalogue.getOutfitById(outfits[i]), false);
        ASSERT_TRUE(figure);
        show(figure, {200.f + i % 2 * 368, i < 2 ? 1010.f : 340.f}, 0.76f);
    }
    player.takePicture("figure_outfits");
}

TEST_F(FigurePictures, OfMixedClothes)
{
    const std::string outfits[] = {
        looks,
        "skin:2;makeup_type:2;hair_type:2;dress_type:2;31:310001;32:320000;51:510001;",
        "skin:3;makeup_type:3;31:310008;33:330002;34:340001;35:350001;36:360001;38:380001;48:480001;51:510001;",
        looks + "31:310003;32:320007;36:360002;38:380004;40:400001;47:470001;51:510002;",
        "skin:2;31:310005;33:330007;34:340006;38:380006;39:390001;43:430001;51:510001;",
        "skin:3;31:310007;32:320006;35:350003;38:380003;41:410002;44:440001;51:510002;",
    };
    for (int i = 0; i < 6; ++i) {
        auto* figure = figureIn(outfits[i]);
        figure->setFlippedX(i == 4);
        figure->checkNudity();
        // Three to a row, at x = 130, 384 and 638.
        show(figure, {130.f + i % 3 * 254, i < 3 ? 1010.f : 340.f}, 0.72f);
    }
    player.takePicture("figure_mixed");
}

TEST_F(FigurePictures, OfAvatars)
{
    const ClothesSet outfits[] = {ClothesSet(""), ClothesSet(looks + "31:310004;32:320005;39:390003;51:510001;"),
                                  ClothesSet("skin:3;31:310006;33:330003;34:340003;39:390002;51:510002;")};
    for (int i = 0; i < 3; ++i) {
        const float x = 140.f + i * 244;
        show(CircleAvatar::create(outfits[i], 0, true, true), {x, 1100});
        show(HorizontalAvatar::create(outfits[i], AvatarType::Live), {x, 800});
        show(HorizontalAvatar::create(outfits[i], AvatarType::Snapshot), {x, 500});
    }
    player.takePicture("figure_avatars");
}

// Levels ask for colours: what is drawn violet and listed as blue would mislead her.
TEST_F(FigurePictures, HaveTheColoursThatTheirTagsName)
{
    // From and to, in degrees of the colour wheel; wide, as two people may call the same by different names.
    const std::map<std::string, std::pair<float, float>> hues{
        {"Red", {-35, 45}},     {"Yellow", {15, 75}}, {"Green", {65, 200}}, {"Blue", {165, 250}},
        {"Purple", {235, 335}}, {"Pink", {-80, 30}},  {"Brown", {-15, 60}}};
    int judged = 0;
    for (const auto& [id, item] : catalogue.dressMap) {
        const bool isWorn = id / 10000 <= static_cast<int>(DressType::Face); // what stands beside her may be motley
        const bool isColoured = std::ranges::all_of(item.colorTags, [&](auto& tag) { return hues.contains(tag); });
        const Ref<Image> icon = create<Image>(item.getIconFile(), false);
        const std::optional<float> hue = icon ? mainHue(*icon) : std::nullopt;
        // all_of is true for an empty list, so items without tags need a check of their own.
        if (!isWorn || !isColoured || item.colorTags.empty() || !hue) continue;
        ++judged;
        EXPECT_TRUE(std::ranges::any_of(item.colorTags,
                                        [&](auto& tag) {
                                            const auto [from, to] = hues.at(tag);
                                            // How far the hue lies above the start of the range,
                                            // going round the wheel. For Red, 350 gives (350 + 35
                                            // + 360) mod 360 = 25, within the width of 80, while
                                            // 100 gives 135 and fails.
                                            return std::fmod(*hue - from + 360, 360.f) <= to - from;
                                        }))
            << id << ' ' << item.name << " is " << item.colorTags.front() << ", and its hue " << *hue;
    }
    // Without this the test would pass even if no icon could be loaded or judged.
    EXPECT_GT(judged, 80);
}
