/*
 * Tests how a look is kept as text and how it is drawn. The first cases need no running game: they
 * read JSON, write it again and compare, so reader and writer are held to each other. The others
 * start with arrive() and go on to the screen, either by building the show layer directly and
 * examining the order of its children, or by publishing views from a second account and opening
 * that account's page. There, texts that can't be read must still give rows with pictures.
 */
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/updates/VersionManager.h"
#include "framework/nodes/QzSprite.h"
#include "gxlib/GXRemoteTextureManager.h"
#include "tests/support/InLookbook.h"

namespace {

using Composition = LookBookComposition;
using testing::ElementsAre, testing::Key;

const std::string Outfit = ClothesSet("32:320001;").print();

class Compositions : public InLookbook {};

TEST(CompositionText, IsWrittenAsItWasRead)
{
    // The members stand in the order in which toJson() writes them, since whole strings are
    // compared below. The caption holds an escaped quote, a backslash, a line break and what looks
    // like a second "bg", which must remain part of the caption.
    const std::string group =
        R"({"info":{"101":{"px":12345,"py":-50,"r":-89,"s":53,"z":2,"f":1},"102":{"px":1,"py":2,"r":0,"s":70,"z":3,"f":0},)"
        R"("553201":{"px":0,"py":0,"r":0,"s":100,"z":1,"f":0}},"greetingcard":{"0":{"id":2030001,"z":0}},"bg":2000002,)"
        R"("mc":{"101":")" +
        Outfit + R"(","102":")" + Outfit +
        R"("},"type":2,"text":"a \"b\" \\ c\n\",\"bg\":1","rx":40,"ry":170,"rtype":1,"ologid":"7\",\"x","ologtm":99})";
    const auto read = Composition::fromJson(group);
    ASSERT_TRUE(read);
    EXPECT_EQ(read->text, "a \"b\" \\ c\n\",\"bg\":1");
    EXPECT_FLOAT_EQ(read->nodes.at(101).position.x, 123.45f);
    EXPECT_EQ(read->toJson(), group);
    EXPECT_EQ(Composition::fromEscaped(read->toEscaped())->toJson(), group);

    // Only the parts of 102 go, from the nodes and from the outfits; 553201 stays. Passing through
    // JSON once more shows that the shorter look, too, can be written and read.
    const Composition alone = *Composition::fromJson(read->withoutPartner().toJson());
    EXPECT_THAT(alone.nodes, ElementsAre(Key(101), Key(553201)));
    EXPECT_THAT(alone.modelOutfits, ElementsAre(Key(101)));
    EXPECT_EQ(alone.type, Composition::OwnPost);
}

TEST(CompositionText, NoNumberChangesOnItsTrips)
{
    // Takes each number up to 1000, then steps of 997, so that the last three digits keep
    // changing: 1000, 1997, 2994. Most hundredths have no exact float, and a number must not come
    // back one lower for that.
    for (int number = 1; number < 400'000; number += number < 1000 ? 1 : 997) {
        const std::string node = R"({"px":)" + std::to_string(number) + R"(,"py":-)" + std::to_string(number) +
                                 R"(,"r":0,"s":)" + std::to_string(number % 1000) + R"(,"z":0,"f":0})";
        ASSERT_THAT(Composition::fromJson(R"({"info":{"101":)" + node + "}}")->toJson(), testing::HasSubstr(node));
    }
    Composition dragged;
    // What is finer than the text can hold is cut off and not rounded: 123.459 becomes 12345, and
    // 89.9 degrees become 89.
    dragged.nodes[101] = {.rotation = 89.9f, .position = {123.459f, -0.5f}};
    EXPECT_THAT(dragged.toJson(), testing::HasSubstr(R"("px":12345,"py":-50,"r":89)"));
}

TEST(CompositionText, OlderFormsAndGapsAreRead)
{
    // "m1c" and "m2c" give the outfits of 101 and 102, while the empty outfit of 99 leaves no
    // entry.
    const auto old = Composition::fromJson(
        R"({"type":2,"m1c":"32:320001;","m2c":"32:320003;","mc":{"99":""},"info":{"101":{}},"rtype":7})");
    EXPECT_THAT(old->modelOutfits, ElementsAre(Key(101), Key(102)));
    EXPECT_EQ(old->modelOutfits.at(102).getItem(DressType::Dress), 320003);
    // A node without "s" gets the scale that 1 percent would give, not zero.
    EXPECT_FLOAT_EQ(old->nodes.at(101).scale, 0.01f);
    EXPECT_EQ(old->nodes.at(101).zOrder, 0);
    EXPECT_EQ(old->rectType, Composition::Wide);
    for (const char* broken : {"", "[1]", "{\"info\":", "7"}) EXPECT_FALSE(Composition::fromJson(broken)) << broken;
    // The bare quote ends the escaped text early. It is refused as a whole and not read as the
    // first "{}".
    EXPECT_FALSE(Composition::fromEscaped(R"({}","{})"));
}

TEST_F(Compositions, AreDrawnAsTheyWereArranged)
{
    arrive();
    const auto view = Composition::fromJson(
        R"({"info":{"101":{"px":100,"py":200,"r":90,"s":50,"z":3,"f":1},"553201":{"s":100,"z":2},"559999":{},"77":{}},)"
        R"("mc":{"101":"32:320003;","100":""},"bg":2000001,)"
        R"("greetingcard":{"0":{"id":2030001,"z":1},"2":{"z":5},"12":{"z":6},"100":{"z":4}}})");
    // Nine entries of nodes, cards and background give only five children. Those that can't be
    // drawn must not leave empty nodes behind, as the indices below count on it.
    const auto& things = view->createShowLayer()->childByName("stage")->children();
    ASSERT_EQ(things.size(), 5u);
    EXPECT_EQ(things[0]->name(), "activity_card_bg");
    EXPECT_THAT(dynamic_cast<QzSprite&>(*things[1]).contentSize().height, testing::Gt(300));
    const auto& model = dynamic_cast<RoomModel&>(*things[2]);
    EXPECT_TRUE(model.isFlippedX());
    EXPECT_EQ(std::tuple(model.position(), model.scale(), model.rotation()), std::tuple(Vec2{1, 2}, 0.5f, 90.f));
    EXPECT_EQ(model.outfit().getItem(DressType::Dress), 320003);
    EXPECT_EQ(things[3]->name(), "activity_card_content_bg");
    EXPECT_EQ(things[4]->name(), "activity_card_text02_item");
}

TEST_F(Compositions, ThePictureIsTakenAgainWhenTheClothesHaveCome)
{
    arrive();
    const int stranger = secondAccount().code;
    std::string view = viewOf("", 320003);
    TextHelper::replacePattern(view, "31:310002;", "31:310002;39:392101;");
    publish(stranger, view);
    // Downloaded files go and the address is set before the page opens, so the clothes have to be
    // fetched while the picture is already wanted.
    VersionManager::getInstance()->removeUpdateDir();
    gxlib::GXRemoteTextureManager::getInstance()->setPackageUrl(servers.contentNetwork.listener().address() + '/');
    const auto colorOfSkirt = [this] {
        player.wait(2);
        return player.colorAt(Player::middleOf(player.find("post_picture")) - Vec2{0, 220});
    };

    ASSERT_TRUE(open(GameNumber::LookBookOther, LookBookHomePageCommand::create({stranger})));
    const Color4 afterDownload = colorOfSkirt();
    EXPECT_TRUE(std::ranges::any_of(servers.journal.entries(), [](const auto& request) {
        return request.path.find("post_beret") != std::string::npos;
    }));
    // The other layout shows the picture when the files are there. If the first one had been kept
    // as it was without them, the colours would differ; the check for blue below rules out that
    // both are equally bare.
    list()->setShowType(LookBookPostList::OneColumn);
    EXPECT_EQ(afterDownload, colorOfSkirt());
    EXPECT_GT(afterDownload.b, afterDownload.r + 40);
}

TEST_F(Compositions, WhatOthersWroteDoesNoHarm)
{
    // Each entry ends with a comma, so the texts below close with one more "1", which is also a
    // duplicate key.
    std::string nodes, models;
    for (int key = 0; key < 5000; ++key) {
        nodes += "\"" + std::to_string(key % 2 ? key : 550000 + key) + R"(":{"s":100},)";
        models += "\"" + std::to_string(key) + R"(":"32:320001;",)";
    }
    const std::string caption = R"(<b>"x" \ <br>)";
    const std::string views[] = {
        "",
        R"({"info":)",
        R"({"info":[1,null],"mc":7,"greetingcard":"x","text":5,"bg":123,"rtype":-4})",
        R"({"info":{"101":{"px":1e300,"py":-1e300,"r":1e300,"s":1e300,"z":1e300}},"rx":1e99,"ry":-1e99,)"
        R"("mc":{"101":"skin:99999999999;hair_type:-3;99:320001;32:10001;31:319999;0:0;"},)"
        R"("greetingcard":{"0":{"id":2030001,"z":2147483647},"2000000000":{}}})",
        R"({"info":{)" + nodes + R"("1":{}},"mc":{)" + models + R"("1":""}})",
        viewOf(caption)};
    arrive();
    const int stranger = secondAccount().code;
    // The age falls from 99 to 94, so the last view, the one with the caption, is the newest and
    // stands in row 0.
    for (int age = 100; const std::string& view : views) publish(stranger, view, --age);
    EXPECT_LE(Composition::fromJson(views[4])->nodes.size(), 40u);

    ASSERT_TRUE(open(GameNumber::LookBookOther, LookBookHomePageCommand::create({stranger})));
    player.wait(1);
    ASSERT_EQ(list()->getItemCount(), std::ssize(views));
    EXPECT_EQ(textIn(row(0), "list_text_label"), caption);
    // Pictures are looked for only with drawing on and the row scrolled into view. Even a view
    // that can't be read has to get one.
    player.setDrawing(true);
    for (const LookBookLogItem* post : list()->rows()) {
        list()->scrollToItemByIndex(post->index);
        EXPECT_TRUE(player.waitUntil([post] { return post->findByName("post_picture"); })) << post->index;
    }
}

} // namespace
