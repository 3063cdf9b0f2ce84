/*
 * Plays the look editor from its different entrances to the published post, and checks the stage,
 * the order of its pieces, the prices paid and the way back. Composing adds a standard arrangement
 * that several tests share, so their expected orders agree. On the stage 101 is the first model,
 * 100 and 99 are those bought later, and numbers from 1000 up are pieces of the card frame. What
 * the editor holds must be copied before a test leaves it. SamePicture compares photographs, as a
 * published look has to appear the same wherever it's shown.
 */
#include "tests/lookbook_editor/InEditor.h"

#include "Classes/game/lookbook/LookBookWays.h"
#include "Classes/game/lookbook/dialogs/LookBookDeleteDialog.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/View.h"

#include <filesystem>

using testing::ElementsAre;

class Composing : public InEditor {
protected:
    using InEditor::InEditor;

    void repeat(const std::string& button, int times)
    {
        for (int i = 0; i < times; ++i) player.tap(button);
    }

    void chooseCardFrame(int card = CoverGirl)
    {
        // The buttons go by the card's number; 0 takes the frame off again.
        press("btn_cover");
        press("letter_" + std::to_string(card));
        press("button_40075");
    }

    // A mirrored, smaller model, a turned prop and an effect in a card frame.
    void arrange()
    {
        // This needs the model to be selected, as it is when the editor opens. Three steps take it
        // from 100% to 70%, and the drag moves it from x 234 to 174. A pick selects the new piece,
        // so the next tools turn the lantern, and Petals is still selected at the end.
        repeat("btn_minus", 3);
        press("btn_flip");
        player.drag("stage_101", {-60, -70});
        press("control_tab_prop_layer");
        pick(Lantern);
        repeat("btn_right_rotate", 2);
        repeat("btn_add", 1);
        press("btn_flip");
        press("control_tab_effect_layer");
        pick(Petals);
        chooseCardFrame();
    }
};

TEST_F(Composing, ALookGoesFromTheCameraThroughEveryToolIntoHerDiary)
{
    arriveEquipped();
    startLook();
    player.takePicture("editor-start");
    arrange();
    // Part 0 of the card lies behind everything; parts 100, 1 and 2 lie in front, which is why
    // 1100 comes before 1001.
    EXPECT_THAT(order(), ElementsAre(1000, 101, Lantern, Petals, 1100, 1001, 1002));
    EXPECT_TRUE(stage().nodes.at(101).flipX);
    // Two taps of 10 degrees each.
    EXPECT_EQ(stage().nodes.at(Lantern).rotation, 20);
    EXPECT_NEAR(stage().nodes.at(101).position.x, 174, 1);

    press("control_tab_model_layer");
    press("control_player_add");
    player.takePicture("editor-model-offer");
    expectCountsOnce(
        "/lbaddmodel", [this] { press("button_002"); }, [this] { press("control_player_add"), press("button_002"); });
    // The slot costs 50, which leaves 450 of 500; a second charge would show here.
    EXPECT_EQ(count(ItemId::Diamonds), 450);
    // The second model stands 200 to the right of the first, at 234 + 200.
    EXPECT_EQ(stage().nodes.at(100).position.x, 434);
    press("lb_show_button");
    EXPECT_TRUE(shows(text(1005))) << "the new model wears nothing yet";
    // The free room now dresses the model added last. The first must keep its Pinafore, as each
    // has an outfit of its own.
    go("btn_model", GameNumber::FreeDressRoom);
    wearDress(OtherDress);
    go("done_button", GameNumber::LookBookEdit);
    EXPECT_EQ(stage().modelOutfits.at(100).getItem(DressType::Dress), OtherDress);
    EXPECT_EQ(stage().modelOutfits.at(101).getItem(DressType::Dress), Pinafore);

    press("control_tab_bg_layer");
    pick(Terrace);
    player.takePicture("editor-background-offer");
    // Picking a background she lacks is just an offer. The look changes with the purchase, which
    // takes 3000 of her 10000 Gold.
    EXPECT_EQ(stage().backgroundId, FirstRoom);
    expectCountsOnce("/buybg", [this] { press("background_button"); });
    EXPECT_EQ(stage().backgroundId, Terrace);
    EXPECT_EQ(count(ItemId::Gold), 7000);

    // Quotes, a backslash, markup and a line break would upset JSON or rich text if one step
    // forgot to escape them, so they must come through storing and showing unchanged.
    const std::string words = "A \"quoted\" C:\\new <br/>look &amp;\nmore";
    caption(words);
    press("control_tab_prop_layer");
    pick(Bird);
    player.wait(3);
    player.takePicture("editor-arranged");
    const std::string arranged = stage().toJson();
    // The scale is written as a whole percentage, so the model's 0.7 becomes 70.
    EXPECT_THAT(arranged, testing::HasSubstr(R"("s":70,)"));
    // The trips end with the back button and nothing chosen, so the same text must come back to
    // the letter; comparing it catches any field that gets lost on the way.
    for (const auto& [button, scene] : {std::pair("btn_boutique", GameNumber::DressStore),
                                        {"btn_design", GameNumber::DesignStudio},
                                        {"btn_model", GameNumber::FreeDressRoom}}) {
        go(button, scene);
        closePopups();
        player.pressBack();
        ASSERT_TRUE(reaches(GameNumber::LookBookEdit));
        EXPECT_EQ(stage().toJson(), arranged) << button;
    }

    press("lb_show_button");
    press("diary_frame_scale02_btn");
    player.takePicture("editor-crop");
    // Taken after the crop, whose corner belongs to the composition, and before publishing, which
    // leaves the editor.
    const LookBookComposition composed = stage();
    press("diary_frame_ok_btn");
    player.takePicture("editor-question");
    expectCountsOnce(
        "/lbreleaselog", [this] { press("button_70040"); }, [this] { publishLook(); });
    ASSERT_TRUE(reaches(GameNumber::LookBookHomePage));
    player.wait(1);
    ASSERT_EQ(list()->getItemCount(), 1);
    EXPECT_EQ(row(0)->post()->toJson(), composed.toJson());
    EXPECT_EQ(row(0)->post()->text, words);
    openPost(newestPost(code));
    player.takePicture("detail-own");
    // The detail is asked just for the first line, up to the break.
    EXPECT_TRUE(shows("A \"quoted\" C:\\new <br/>look &amp;"));
    EXPECT_FALSE(player.find("groupphoto_btn"));
    player.pressBack();
    player.wait(1);
    go("btn_back", GameNumber::ChapterMap);
    expectBooksBalance();
}

TEST_F(Composing, FromALevelsRoomSheComesBackIntoIt)
{
    arriveEquipped();
    ASSERT_TRUE(
        open(GameNumber::Room, RoomCommand::create({.taskId = 101, .clothesSet = ClothesSet::getDefaultSet()})));
    // The second round goes to the store in between. The editor must still know that it was opened
    // from the room and return there, not to the lookbook.
    for (const bool takesATrip : {false, true}) {
        closePopups();
        if (!takesATrip) wearDress(Pinafore);
        go("lookbook_button", GameNumber::LookBookEdit);
        arrange();
        if (takesATrip) {
            go("btn_boutique", GameNumber::DressStore);
            player.pressBack();
            ASSERT_TRUE(reaches(GameNumber::LookBookEdit));
        }
        publishLook();
        ASSERT_TRUE(reaches(GameNumber::Room));
    }
    EXPECT_EQ(bookOf(code).posts.size(), 2u);
    expectBooksBalance();
}

TEST_F(Composing, FivePropsAndOneEffectFitAlsoAfterATrip)
{
    arriveEquipped();
    openEditor();
    press("control_tab_effect_layer");
    pick(Petals);
    // The second effect takes the place of the first, so just Stardust remains on the stage.
    pick(Stardust);
    go("btn_boutique", GameNumber::DressStore);
    player.pressBack();
    ASSERT_TRUE(reaches(GameNumber::LookBookEdit));

    press("control_tab_prop_layer");
    // Lantern is the sixth prop and gets refused; the five before it stay in the order of picking.
    for (const int prop : {HatBoxes, Bird, Butterfly, RoseTree, Balloons, Lantern}) pick(prop);
    EXPECT_TRUE(shows(text(700036)));
    EXPECT_THAT(order(), ElementsAre(101, Stardust, HatBoxes, Bird, Butterfly, RoseTree, Balloons));
    player.takePicture("editor-five-props");
    press("control_tab_effect_layer");
    pick(Petals);
    // The bin belongs to the second prop, Bird. Its position is taken once and tapped twice, and
    // the second tap must not delete Butterfly.
    const Vec2 bin = Player::middleOf(player.find("widget_item02_layer")->findByName("decoration_item_delete"));
    player.tap(bin);
    player.tap(bin); // under which the next one has moved
    press("control_tab_prop_layer");
    press(entry(RoseTree), "control_item_delete");
    EXPECT_THAT(order(), ElementsAre(101, HatBoxes, Butterfly, Balloons, Petals));
    EXPECT_FALSE(player.find("widget_item04_layer"));

    // Tells whether a drag moved the boxes, which it should do just while they are selected and
    // the controls can be seen.
    const auto dragsBoxes = [this] {
        const Vec2 before = stage().nodes.at(HatBoxes).position;
        player.drag("stage_" + std::to_string(HatBoxes), {-30, 40});
        return stage().nodes.at(HatBoxes).position != before;
    };
    EXPECT_FALSE(dragsBoxes());
    press(player.find("widget_item01_layer"), "decoration_item_icon");
    EXPECT_TRUE(dragsBoxes());
    press("btn_hidden");
    EXPECT_FALSE(dragsBoxes());
    EXPECT_FALSE(player.find("control_layer"));
    // A tap on the stage brings the controls back, with the boxes still selected.
    player.tap(Vec2{60, 700});
    EXPECT_TRUE(dragsBoxes());
    pick(HatBoxes);
    EXPECT_FALSE(dragsBoxes()) << "a second tap lets go of it";
}

TEST_F(Composing, ToolsStopAtTheirBoundsAndResetKeepsFrameEffectAndBackground)
{
    arriveEquipped({{Terrace, 1}});
    openEditor();
    // Five steps of 10% reach the top at 150%, and thirteen from there the bottom at 20%; the two
    // extra taps each time must do nothing. Eleven up then give 130%, which the three steps down
    // in arrange bring to 100%.
    repeat("btn_add", 7);
    EXPECT_EQ(player.read("btn_zoom_label"), "150%");
    repeat("btn_minus", 15);
    EXPECT_EQ(player.read("btn_zoom_label"), "20%");
    repeat("btn_add", 11);
    repeat("btn_left_rotate", 3);
    EXPECT_EQ(player.read("btn_rotate_label"), "-30");
    arrange();
    // Petals, picked last, is what moves. Upwards it's already in front and stays under the card;
    // downwards it passes the lantern and the model, and further taps stop before part 0.
    repeat("btn_up", 3);
    EXPECT_THAT(order(), ElementsAre(1000, 101, Lantern, Petals, 1100, 1001, 1002));
    repeat("btn_down", 5);
    EXPECT_THAT(order(), ElementsAre(1000, Petals, 101, Lantern, 1100, 1001, 1002));

    // The trip comes first so that the reset is tried on a stage that was restored, not on one
    // that is still as it was opened.
    go("btn_boutique", GameNumber::DressStore);
    player.pressBack();
    ASSERT_TRUE(reaches(GameNumber::LookBookEdit));
    press("control_tab_bg_layer");
    pick(Terrace);
    press("btn_reset");
    EXPECT_THAT(order(), ElementsAre(1000, 101, Petals, 1100, 1001, 1002));
    EXPECT_EQ(stage().backgroundId, FirstRoom);
    // Place, size and angle go back to the start, while the mirroring stays.
    const LookBookLogNodeInfo model = stage().nodes.at(101);
    EXPECT_EQ(std::tuple(model.position, model.scale, model.rotation, model.flipX),
              std::tuple(Vec2{234, 430}, 1.f, 0.f, true));
}

TEST_F(Composing, ModelsComeAndGoUpToTheLastSlot)
{
    // The first slot costs 50 and leaves 99, one short of the 100 for the second, so no second
    // request goes out.
    arriveEquipped({{ItemId::Diamonds, 149}});
    openEditor();
    const auto buySlot = [this] { press("control_player_add"), press("button_002"); };
    buySlot();
    buySlot();
    EXPECT_EQ(sent("/lbaddmodel"), 1u) << "she is a diamond short";
    closePopups();
    // Server and client keep their own counts, so both need the new number; otherwise they would
    // disagree about the purchase.
    onServer([](outside::Player& her) { her.items[ItemId::Diamonds] = 100; });
    ItemDataManager::getInstance()->setItemCountById(ItemId::Diamonds, 100);
    buySlot();
    EXPECT_EQ(stage().nodes.at(99).position.x, 34);
    press("control_player_add");
    EXPECT_TRUE(shows(text(700324)));

    press(modelRow(99), "control_player_close_icon");
    press("button_002");
    EXPECT_THAT(order(), ElementsAre(101, 100));
    // The slot stays bought: closing takes the model off the stage, and the add icon puts it back
    // without another offer.
    press(modelRow(99), "control_player_add_icon");
    EXPECT_THAT(order(), ElementsAre(101, 100, 99));
    expectBooksBalance();
}

TEST_F(Composing, FilterAndFavouritesNarrowTheProps)
{
    arriveEquipped({{Butterfly, 0}});
    ItemDataManager::getInstance()->getDressById(Bird)->isFavorite = true;
    openEditor();
    press("control_tab_prop_layer");
    EXPECT_THAT(listed(), ElementsAre(Bird, RoseTree, Lantern, Balloons, HatBoxes));
    press("control_collect_btn");
    EXPECT_THAT(listed(), ElementsAre(Bird));
    // The favourites switch holds across tabs. No effect is a favourite, and the switch is pressed
    // here once more to turn it off for the props too.
    press("control_tab_effect_layer");
    EXPECT_TRUE(shows(text(700332)));
    press("control_collect_btn");
    press("control_tab_prop_layer");

    press("decos_filter_btn");
    for (const char* option : {"decoration_left", "decoration_shoulder", "Red", "Purple", "Yellow", "Pink", "A1", "A2"})
        press(option);
    EXPECT_TRUE(shows(text(2325)));
    player.takePicture("editor-filter");
    press("button_40145");
    EXPECT_TRUE(shows(text(2336))) << "she has no butterfly";
    // A second press takes an option back. Without the left side, Lantern and Balloons match;
    // after another press on Red, Lantern alone is left. The choices outlast the dialog, as each
    // opening goes on from the one before.
    press("decoration_left");
    press("button_40145");
    EXPECT_THAT(listed(), ElementsAre(Lantern, Balloons));
    press("decos_filter_btn");
    press("Red");
    press("button_40145");
    EXPECT_THAT(listed(), ElementsAre(Lantern));
    press("decos_filter_btn");
    // This clears the whole choice, so the five props she has are listed again.
    press("button_40185");
    press("button_40145");
    EXPECT_EQ(listed().size(), 5u);
}

TEST_F(Composing, ABackgroundThatSheLacksIsOnlyShown)
{
    // With 79 Diamonds the Pavilion must stay out of reach, so that its button leads to the store
    // and not to a purchase.
    arriveEquipped({{ItemId::Diamonds, 79}});
    openEditor();
    press("control_tab_bg_layer");
    pick(Arbour);
    press("background_button");
    player.takePicture("editor-background-elsewhere");
    EXPECT_TRUE(shows("Roses Turn Their Heads"));
    EXPECT_FALSE(player.find("background_button")) << "it would lie above the dialog";
    closePopups();
    EXPECT_TRUE(player.waitFor("background_button"));
    player.tap(Vec2{60, 900});
    pick(Pavilion);
    press("background_button");
    go("button_001", GameNumber::IapStore);
    player.pressBack();
    ASSERT_TRUE(reaches(GameNumber::LookBookEdit));
    EXPECT_TRUE(player.find("background_buy"));
    player.wait(1);
    // Going back here closes the offer and leaves her in the editor, on the background she had.
    player.pressBack();
    EXPECT_TRUE(player.waitFor("lb_show_button"));
    EXPECT_EQ(stage().backgroundId, FirstRoom);
    EXPECT_EQ(sent("/buybg"), 0u);
}

TEST_F(Composing, SharingShowsTheStageWithoutControls)
{
    arriveEquipped();
    openEditor();
    press("btn_share");
    player.wait(1);
    EXPECT_FALSE(player.find("selection_frame"));
    player.takePicture("editor-share");
    player.pressBack();
    player.wait(1);
    EXPECT_TRUE(player.find("selection_frame"));
    EXPECT_TRUE(player.find("btn_share"));
}

TEST_F(Composing, AfterARefusalAllIsStillThere)
{
    arriveEquipped();
    openEditor();
    caption("Kept");
    const std::string before = stage().toJson();
    // Pairs of a result code and the text that explains it. These five leave her in the editor
    // with the stage as it was, ready for the next try.
    for (const auto& [refusal, words] : {std::pair(1, 700070), {7, 700146}, {10, 700144}, {9, 400002}, {12, 921047}}) {
        refuseNext("/lbreleaselog", refusal);
        publishLook();
        EXPECT_TRUE(shows(text(words))) << refusal;
        EXPECT_EQ(stage().toJson(), before);
        closePopups();
    }
    // Code 13 is different: its dialog leads out to the map.
    refuseNext("/lbreleaselog", 13);
    publishLook();
    EXPECT_TRUE(shows(text(921038)));
    go("button_001", GameNumber::ChapterMap);
    expectBooksBalance();
}

TEST_F(Composing, WhatCannotBeReadLeavesHerInHerOwnOutfit)
{
    arriveEquipped();
    // The first isn't JSON at all. In the second the raw literal keeps the backslashes in the
    // text, and the prop comes without any values.
    for (const char* view : {"no \" JSON", R"({\"info\":{\"533201\":{}},\"bg\":7})"}) {
        ASSERT_TRUE(open(GameNumber::LookBookEdit, LookBookEditCommand::create({.enterMode = 2, .view = view})));
        EXPECT_THAT(order(), ElementsAre(101));
        EXPECT_EQ(stage().backgroundId, FirstRoom);
        backToMap();
    }
}

TEST_F(Composing, AFrameChosenInTheLookbookComesAlongAndCanBeTakenOff)
{
    arriveEquipped();
    openLookbook();
    // The frame is chosen before there is an editor, so it has to travel through the free room.
    startNewLook(PBase::getInstance(), CoverGirl);
    ASSERT_TRUE(reaches(GameNumber::FreeDressRoom));
    wearDress(Pinafore);
    go("done_button", GameNumber::LookBookEdit);
    EXPECT_THAT(order(), ElementsAre(1000, 101, 1100, 1001, 1002));
    chooseCardFrame(0);
    EXPECT_THAT(order(), ElementsAre(101));
}

TEST_F(Composing, AContestsBackgroundIsBoughtOrGivenBack)
{
    constexpr int Regatta = 31008; // it takes place on the terrace
    arriveEquipped();
    ClothesSet outfit = ClothesSet::getDefaultSet();
    outfit.setItem(DressType::Dress, Pinafore);
    ASSERT_TRUE(open(GameNumber::ContestRoom, ContestRoomCommand::create(Regatta, outfit)));
    // Giving the background back comes first, since once the Terrace is bought there would be
    // nothing left to ask in the second round.
    for (const auto& [button, kept] : {std::pair("button_40040", FirstRoom), {"button_40039", Terrace}}) {
        closePopups();
        go("lookbook_button", GameNumber::LookBookEdit);
        player.wait(1);
        player.tap(Vec2{20, 900});
        press(button);
        EXPECT_EQ(stage().backgroundId, kept);
        EXPECT_EQ(stage().modelOutfits.at(101).getItem(DressType::Dress), Pinafore);
        publishLook();
        ASSERT_TRUE(reaches(GameNumber::ContestRoom));
    }
    EXPECT_EQ(bookOf(code).posts.size(), 2u);
    expectBooksBalance();
}

// --- what is arranged is what others see ---

class SamePicture : public Composing, public testing::WithParamInterface<Size> {
protected:
    SamePicture() : Composing(GetParam()) {}

    Image* photograph(const std::string& name)
    {
        // The height in the name keeps the sizes from overwriting each other's pictures. The
        // folder has to be the one that takePicture writes to, with SCREEN as an optional
        // subfolder.
        const std::string file = name + '-' + std::to_string(static_cast<int>(GetParam().height));
        player.takePicture(file);
        const char* shape = std::getenv("SCREEN");
        const std::filesystem::path folder = std::filesystem::path("build/pictures") / (shape ? shape : "");
        return create<Image>(std::filesystem::absolute(folder / (file + ".png")).string());
    }

    // Its colours on a grid within the upright crop. `post` has the coordinates of a post, less this corner.
    static std::vector<Color4> sample(Image* picture, const Node* post, Vec2 corner = {})
    {
        const View& view = View::get();
        std::vector<Color4> colors;
        // Steps of 9 give 67 rows of 53 points, 3551 in all and the same for each picture, so two
        // samples can be compared index by index. World y runs upwards and image rows downwards,
        // hence the height less y.
        for (float y = 440; y < 1040; y += 9) {
            for (float x = 150; x < 620; x += 9) {
                const Vec2 point = post->toWorld(Vec2{x, y} - corner);
                const unsigned char* color =
                    picture->pixel(static_cast<int>(point.x * view.pixelsPerUnitX()),
                                   static_cast<int>((view.windowSize().height - point.y) * view.pixelsPerUnitY()));
                colors.push_back({color[0], color[1], color[2]});
            }
        }
        return colors;
    }

    static double shareAlike(const std::vector<Color4>& one, const std::vector<Color4>& other)
    {
        int alike = 0;
        // Both samples need the same length. Two points are alike when their three channel
        // differences add up to less than 45: 20 + 20 + 4 passes, 15 + 15 + 15 doesn't.
        for (std::size_t i = 0; i < one.size(); ++i)
            alike +=
                std::abs(one[i].r - other[i].r) + std::abs(one[i].g - other[i].g) + std::abs(one[i].b - other[i].b) <
                45;
        return alike / static_cast<double>(one.size());
    }

    // Outlines blur at another size; but a little further to any side it must fit worse.
    void expectSame(const std::vector<Color4>& wanted, const std::string& name, const Node* post, Vec2 corner = {})
    {
        Image* picture = photograph(name);
        const double share = shareAlike(wanted, sample(picture, post, corner));
        EXPECT_GT(share, 0.9) << name;
        // The shifted grids guard against flat areas, where even a misplaced picture could reach
        // 0.9.
        for (const Vec2 shift : {Vec2{4, 0}, {-4, 0}, {0, 4}, {0, -4}})
            EXPECT_GT(share, shareAlike(wanted, sample(picture, post, corner + shift))) << name;
    }
};

TEST_P(SamePicture, InEditorRowDetailAndThumbnail)
{
    arriveEquipped();
    openEditor();
    arrange();
    photograph("editor");
    press("lb_show_button");
    press("diary_frame_scale02_btn");
    const Size screen = View::get().visibleSize();
    // Two drags try the bounds of the crop: first its corner stops at the lower left, at 0 and 42
    // on the screen, then at 1363 - 960 = 403, the highest it can go.
    player.drag(Vec2{screen.width / 2, 800}, {0, 0});
    const Vec2 onScreen = editor()->sceneJson()->toWorld({stage().rectX, stage().rectY});
    EXPECT_NEAR(onScreen.x, 0, 1);
    EXPECT_NEAR(onScreen.y, 42, 1);
    player.drag(Vec2{300, 400}, {screen.width / 2 - 44, 1340});
    EXPECT_EQ(stage().rectY, 1363 - 960);
    player.drag(Vec2{screen.width / 2, 900}, {screen.width / 2, 670});
    player.wait(1);
    // Sample and corner are taken while the editor is open, since publishing leaves it.
    const auto inEditor = sample(photograph("crop"), editor()->sceneJson());
    const Vec2 corner{stage().rectX, stage().rectY};

    publishLook();
    ASSERT_TRUE(reaches(GameNumber::LookBookHomePage));
    player.wait(4);
    // The row's picture begins at the corner of the crop, which must be subtracted; detail and
    // thumbnail use the coordinates of the whole post.
    expectSame(inEditor, "row", row(0)->findByName("list_diary_img"), corner);
    openPost(newestPost(code));
    player.wait(1);
    const Node* detail = player.find("model_layer")->parent();
    expectSame(inEditor, "detail", detail);

    showLookBookDeleteDialog(PBase::getInstance(), 2000);
    player.wait(1);
    expectSame(inEditor, "thumbnail", player.find("look_img"));
}

// Height to width is about 1.77, 2.22 and 1.33, so the look is also tried on a taller and a
// squarer screen.
INSTANTIATE_TEST_SUITE_P(, SamePicture, testing::Values(Size{768, 1363}, Size{720, 1600}, Size{768, 1024}));
