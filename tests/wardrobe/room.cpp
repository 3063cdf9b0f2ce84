/*
 * Follows her through the free room: dressing, saving a look, trying and buying backgrounds,
 * sharing, greeting, and handing an outfit on to the lookbook. What she wears on screen, read by
 * worn() and room(), is kept apart from what is saved, read by she(), and many tests turn on the
 * two differing for a while. Replies are refused, lost or held back at chosen moments to see that
 * the client doesn't run ahead of the server. The lookbook tests put an empty scene in the
 * editor's place and look only at the command it receives.
 */
#include "tests/wardrobe/Dressing.h"

#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/SceneTable.h"
#include "Classes/game/scene/dressup/RoomBase.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/scene/wardrobe/BuyItemDialog.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/updates/VersionManager.h"
#include "engine/core/Director.h"
#include "gxlib/GXRemoteTextureManager.h"
#include "outside/LocalServers.h"

class FreeRoom : public Dressing {
protected:
    // The saved state as the client knows it. It changes when the server has accepted a look, not
    // when she puts something on.
    static const PlayerData& she() { return GameManager::getInstance()->playerData; }
};

TEST_F(FreeRoom, HerLookIsKeptOnlyWhenItIsSaved)
{
    arrive({.items = {{Terrace, 1}}});
    enterRoom();
    player.takePicture("free-room");
    wearDress(Pinafore);
    pick("bg_button", Terrace);
    int ofLevels = FirstRoom;
    // The argument is passed in and may be overwritten. It has to stay FirstRoom, because a
    // background picked in the free room must not spread to the levels.
    DataManager::getInstance()->getRoomBackground(ofLevels);
    EXPECT_EQ(ofLevels, FirstRoom);

    // A visit to the closet must bring back the look she hasn't saved yet.
    go("closet_button", GameNumber::Cloakroom);
    go("back_button", GameNumber::FreeDressRoom);
    EXPECT_EQ(worn().getItem(DressType::Dress), Pinafore);
    EXPECT_EQ(room().roomBackground(), Terrace);

    // Only one request is refused. The saved background must still be the old one after it, and
    // the second tap on the same button succeeds.
    refuseNext("/setbgimage", 9);
    tap("save_button");
    EXPECT_TRUE(player.sees("The picture blinked"));
    EXPECT_EQ(she().imageBgId, FirstRoom);
    tap("button_001");
    tap("save_button");
    player.takePicture("free-room-portrait");
    tap("title_close");
    go("back_button", GameNumber::ChapterMap);
    expectBooksStayBalanced();
    EXPECT_EQ(she().clothesSet.getItem(DressType::Dress), Pinafore);
    // The room is built anew here, so dress and background now come from the saved look.
    enterRoom();
    EXPECT_EQ(worn().getItem(DressType::Dress), Pinafore);
    EXPECT_EQ(room().roomBackground(), Terrace);
    tap("clear_button");
    EXPECT_FALSE(worn().checkIsDressClothes());
}

TEST_F(FreeRoom, WhatSheNoLongerOwnsComesOff)
{
    // Slot 32 is the dress. It is written straight into the server's player, so the saved look
    // names a dress that isn't among her items.
    arrive({.prepare = [](outside::Player& known) { known.image.worn[32] = RoseDress; }});
    enterRoom();
    EXPECT_EQ(worn().getItem(DressType::Dress), ClothesSet::defaultDress);
    // Taking the dress off isn't a step of hers, so there must be nothing to undo.
    EXPECT_FALSE(room().getRoomModel()->hasPrevDressRecord());
}

TEST_F(FreeRoom, WhatALateAnswerHasUsedUpComesOff)
{
    constexpr int RoseDye = 1102801, Cotton = 1002802;
    // The dress goes either while she wears it or while it is only in her undo history, where a
    // step back could bring it up again.
    for (const bool isUndone : {false, true}) {
        arrive({.items = {{RoseDress, 1}, {RoseDye, 2}, {Cotton, 1}}});
        go("dyeing_button", GameNumber::DyeingStudio);
        tap("tab_dress");
        // The dyeing uses up the dress, but the client doesn't learn of it and still lets her put
        // it on.
        loseNextReply("/dye");
        tap("dye_button", 3);
        go("back_button", GameNumber::ChapterMap);
        enterRoom();
        wearDress(RoseDress);
        if (isUndone) wearDress(Pinafore);
        tap("favorite_btn"); // and the game asks first what became of the dress
        EXPECT_EQ(count(RoseDress), 0);
        closePopups();
        // The step back leads to the dress that is gone, so the default one has to take its place.
        if (isUndone) tap("prev_button");
        EXPECT_EQ(worn().getItem(DressType::Dress), ClothesSet::defaultDress) << isUndone;
        expectBooksBalance();
    }
}

TEST_F(FreeRoom, SheIsDressedAsSoonAsHerPicturesAreThere)
{
    static constexpr int Beret = 392101, Bow = 412101, LentHat = 390002;
    arrive({.items = {{Beret, 1}, {Bow, 1}}, .prepare = [](outside::Player& known) {
                known.image.worn = {{31, ClothesSet::defaultHair}, {32, Pinafore}, {39, Beret}, {51, 510001}};
            }});
    // Without the downloaded files the client must fetch the pictures, and it now does so from the
    // local content server, where a single one can be held back.
    VersionManager::getInstance()->removeUpdateDir();
    outside::HttpListener& line = servers.contentNetwork.listener();
    gxlib::GXRemoteTextureManager::getInstance()->setPackageUrl(line.address() + '/');
    ClothesSet outfit = ClothesSet::getDefaultSet();
    outfit.setItem(DressType::Necklace, Bow);

    // The free room takes its clothes from the saved look. The level takes them from its command
    // and puts a hat of its own on her, so the slot checked there isn't that of the picture held
    // back.
    const std::tuple<GameNumber, engine::Ref<SceneEnterCommand>, const char*, DressType, int> visits[] = {
        {GameNumber::FreeDressRoom, nullptr, "head/model/post_beret", DressType::Head, Beret},
        {GameNumber::Room, RoomCommand::create({.taskId = 204, .clothesSet = outfit}), "neck/model/airmail_bow",
         DressType::Head, LentHat}};
    for (const auto& [number, command, picture, slot, itemId] : visits) {
        // Set before the scene is pushed, or the picture might arrive before it can be held.
        line.addFault({.path = "/game/character/clothing/" + std::string(picture) + ".webp", .hold = true});
        SceneManager::getInstance()->pushScene(number, command.get());
        SceneManager::getInstance()->showTopEntryScene(false);
        player.stepOn(300); // which doesn't wait for the picture
        // Noted now and checked after the release, so that the line is free again before a failed
        // ASSERT can leave the test. The scene is compared first, because room() makes sense only
        // in a room.
        const bool isCovered = shown() == number && room().isCovered();
        line.release();
        player.wait(1);
        EXPECT_TRUE(isCovered);
        ASSERT_TRUE(reaches(number));
        EXPECT_EQ(worn().getItem(slot), itemId);
        EXPECT_FALSE(room().getRoomModel()->hasPrevDressRecord());
    }
    // The level's hat has been added to the outfit from the command, not put in place of it.
    EXPECT_EQ(worn().getItem(DressType::Necklace), Bow);
}

TEST_F(FreeRoom, SheTriesABackgroundBuysItOnceAndSharesAPicture)
{
    arrive({.items = {{ItemId::Gold, 3000}}});
    enterRoom();
    // Sharing from the room may move her for the picture, so her place is kept to compare with
    // afterwards.
    const float place = room().getRoomModel()->x();
    constexpr int Gown = 322202;
    room().showItemDetail(Gown, 1, PBase::ItemZ, PBase::PopsIn, RibbonType::Purchase, ButtonType::Share);
    player.wait(1);
    tapIn("item_detail", "share_button", 2);
    player.tap(engine::Vec2{384, 1150});
    player.wait(1);
    closePopups();
    EXPECT_FLOAT_EQ(room().getRoomModel()->x(), place) << "a share from a card doesn't move her";

    // She doesn't own this one, so picking it opens a preview without the controls. The back
    // button then leaves the preview, not the room.
    pick("bg_button", Arbour);
    EXPECT_FALSE(player.find("save_button") || player.find("long_pen"));
    EXPECT_TRUE(player.find("long_bg")) << "what she says stays in the picture";
    player.takePicture("free-room-preview");
    tap("back_button");
    EXPECT_EQ(room().roomBackground(), FirstRoom);
    EXPECT_FALSE(player.find("done_button"));

    pick("bg_button", Terrace);
    // The 3000 gold are exactly the price, so a second charge couldn't go unnoticed.
    expectCountsOnce("/buybg", [this] { tap("background_button"); });
    EXPECT_EQ(count(ItemId::Gold), 0);
    EXPECT_EQ(room().roomBackground(), Terrace);

    for (int time = 0; time < 2; ++time) {
        tap("share_button");
        player.wait(1.5);
        EXPECT_FALSE(player.find("save_button") || player.find("long_pen") || player.find("dressup_frame"));
        EXPECT_TRUE(player.find("long_bg"));
        player.takePicture("free-room-shared");
        // The first share is reported as complete by calling the room directly, the second is only
        // closed. Both must bring back the controls and her place, and the bonus shown stays the
        // same.
        if (time == 0) {
            room().onSharePhotoComplete();
            player.wait(1);
            closePopups();
        }
        player.tap(engine::Vec2{384, 900});
        player.wait(1.5);
        EXPECT_TRUE(player.find("long_pen"));
        EXPECT_EQ(player.read("share_bonus_label"), "+200");
        EXPECT_FLOAT_EQ(room().getRoomModel()->x(), place);
    }
    nextDay();
    player.wait(1);
    EXPECT_EQ(player.read("share_bonus_label"), "+5") << "each day begins anew";
    servers.game.listener().addFault({.path = "/fbshared", .hold = true});
    room().onSharePhotoComplete();
    // The request has to reach the server before she leaves, so that its reply is still open when
    // the room closes.
    EXPECT_TRUE(servers.journal.wait("/fbshared"));
    room().onBackButtonClick();
    // The player's own steps would wait for the reply.
    for (int frames = 0; frames < 60; ++frames) Director::get().frame(Director::get().frameInterval());
    // The reply now comes after she has pressed back, and must neither stop her way to the map nor
    // upset the count.
    servers.game.listener().release();
    player.wait(0.5);
    ASSERT_TRUE(reaches(GameNumber::ChapterMap));
    expectBooksStayBalanced();
}

TEST_F(FreeRoom, HerGreetingComesBackAsSheTypedIt)
{
    // In UTF-8 this takes 42 bytes, so the limit has to count characters. The tags must show as
    // plain text and not act as markup.
    const std::string greeting = "\"Grüße\" \\ <size:99>à <br/> & ééééé"; // 34 characters
    arrive();
    enterRoom();
    tap("long_bg");
    player.takePicture("free-room-greeting-editor");
    enter("you idiot");
    EXPECT_TRUE(player.sees("That greeting can't be used"));
    EXPECT_EQ(she().greeting, "");
    // Unlike the name of a box, a refused greeting closes its editor, which has to be opened
    // again.
    tap("long_bg");
    enter(greeting);
    EXPECT_TRUE(player.sees("<size:99>"));
    player.wait(3);
    player.takePicture("free-room-greeting");
    tap("long_collapse_button");

    expectBooksStayBalanced();
    EXPECT_EQ(she().greeting, greeting);
    enterRoom();
    // The collapsed greeting stays collapsed on her next visit, until the mood button opens it and
    // disappears itself.
    EXPECT_FALSE(player.find("long_bg"));
    tap("mood_button");
    EXPECT_TRUE(player.sees("<size:99>"));
    EXPECT_FALSE(player.find("mood_button"));
}

TEST_F(FreeRoom, TheOfferOfABackgroundReportsHowItEnded)
{
    arrive({.items = {{ItemId::Gold, 2999}, {ItemId::Diamonds, 80}}});
    enterRoom();
    std::vector<bool> results;
    const auto offer = [&](int itemId) {
        // The callback must come once per offer, however it ends. The vector keeps the answers in
        // order, so a missing or doubled one shows.
        BuyItemDialog::createByItemId(itemId, &room(), [&](bool isBought) {
            results.push_back(isBought);
        })->show(&room());
        player.wait(0.7);
    };
    offer(Arbour);
    player.takePicture("background-not-for-sale");
    EXPECT_FALSE(player.find("price_layer"));
    tap("button_40059");

    offer(Terrace);
    // With 2999 gold she is one short of 3000. Closing the popup about it leaves the offer open
    // and unanswered, and only closing the offer itself adds the second false.
    tap("button_40039");
    tap("title_close"); // of the popup that says that gold is short
    EXPECT_EQ(results.size(), 1u);
    tap("title_close");

    offer(Pavilion);
    player.takePicture("background-offer");
    expectCountsOnce("/buybg", [this] { tap("button_40039"); });
    EXPECT_EQ(results, (std::vector{false, false, true}));
    EXPECT_EQ(count(Terrace), 0);
    EXPECT_EQ(count(Pavilion), 1);
    EXPECT_EQ(count(ItemId::Diamonds), 0);
}

// --- towards the lookbook ---

namespace {

// An empty scene under the editor's number, enough to receive a command and to be left again.
class EditorStandIn : public PBase {
public:
    GameNumber getGameNumber() const override { return GameNumber::LookBookEdit; }
};

} // namespace

class ToTheEditor : public Dressing {
protected:
    // Starts from a copy of the real row, so that its other settings stay. The old row is kept,
    // because the table outlives the fixture and the destructor has to put it back.
    ToTheEditor()
    {
        SceneRow row = sceneRow(GameNumber::LookBookEdit);
        row.create = [](SceneEnterCommand*) -> PBase* { return engine::create<EditorStandIn>(); };
        row.preload = nullptr;
        editor_ = exchangeSceneRow(row);
    }
    ~ToTheEditor() override { exchangeSceneRow(editor_); }

    // Works only while the editor is the current scene; with another kind of command the cast
    // throws. Read it before leaving, as it refers to that scene's own command.
    static const LookBookEditCommand& handedOver()
    {
        return dynamic_cast<LookBookEditCommand&>(*PBase::getInstance()->enterCommand());
    }

private:
    SceneRow editor_;
};

TEST_F(ToTheEditor, BothRoomsAskForClothesAndAFreePlace)
{
    arrive();
    // The steps are the same in both rooms, but the mode handed over tells them apart: 1 from a
    // level, 0 from the free room.
    for (const GameNumber scene : {GameNumber::FreeDressRoom, GameNumber::Room}) {
        const bool isLevel = scene == GameNumber::Room;
        ASSERT_TRUE(
            open(scene, RoomCommand::create({.taskId = isLevel ? 101 : 0, .clothesSet = ClothesSet::getDefaultSet()})));
        tap("lookbook_button");
        EXPECT_TRUE(player.sees("Put on a whole outfit first."));
        wearDress(Pinafore);
        GameManager* game = GameManager::getInstance();
        // Makes the lookbook full on the client alone. The count is set back to 0 below so that
        // the next tap gets through.
        game->lookbookLogCount = game->lookbookLogLimit;
        tap("lookbook_button");
        EXPECT_TRUE(player.sees("No room left"));
        tap("button_003");
        game->lookbookLogCount = 0;

        go("lookbook_button", GameNumber::LookBookEdit);
        EXPECT_EQ(handedOver().enterMode, isLevel ? 1 : 0);
        EXPECT_EQ(handedOver().outfit.getItem(DressType::Dress), Pinafore);
        EXPECT_EQ(handedOver().backgroundId, FirstRoom);
        player.pressBack();
        ASSERT_TRUE(reaches(scene));
        EXPECT_EQ(worn().getItem(DressType::Dress), Pinafore);
        EXPECT_TRUE(player.find("lookbook_button"));
        backToMap();
    }
}

TEST_F(ToTheEditor, AModelForTheLookbookGoesOnToTheEditorOrBackToIt)
{
    arrive({.items = {{Terrace, 1}}});
    const auto dressModel = [this](RoomFields fields) {
        fields.taskId = 999;
        fields.clothesSet = ClothesSet::getDefaultSet();
        ASSERT_TRUE(open(GameNumber::FreeDressRoom, RoomCommand::create(std::move(fields))));
    };
    // The two card values come out as eventId 7 and cardTemplateId 8, and the follow-up command
    // brings mode 3. All of them must survive the trip to the closet.
    dressModel({.roomBgId = Terrace,
                .cardValue1 = 7,
                .cardValue2 = 8,
                .followUpCommand = LookBookEditCommand::create({.enterMode = 3})});
    go("closet_button", GameNumber::Cloakroom);
    go("back_button", GameNumber::FreeDressRoom);
    // She doesn't own the pavilion, so this is only a preview, and the background handed over must
    // still be the terrace.
    pick("bg_button", Pavilion);
    tap("back_button");
    for (const char* name : {"save_button", "custom_outfit_button", "share_button", "lookbook_button", "long_bg"})
        EXPECT_FALSE(player.find(name)) << name;
    wearDress(Pinafore);
    player.takePicture("free-room-for-lookbook");
    go("done_button", GameNumber::LookBookEdit);
    EXPECT_EQ(handedOver().enterMode, 3);
    EXPECT_EQ(handedOver().backgroundId, Terrace);
    EXPECT_EQ(std::pair(handedOver().eventId, handedOver().cardTemplateId), std::pair(7, 8));

    // Measured with the editor on top. Without a follow-up command the room goes back to that
    // editor, so the stack must not have grown.
    const std::size_t depth = SceneManager::getInstance()->entries().size();
    dressModel({});
    wearDress(OtherDress);
    go("done_button", GameNumber::LookBookEdit);
    EXPECT_EQ(SceneManager::getInstance()->entries().size(), depth);
    EXPECT_EQ(handedOver().enterMode, 0);
    EXPECT_EQ(handedOver().outfit.getItem(DressType::Dress), OtherDress);
}
