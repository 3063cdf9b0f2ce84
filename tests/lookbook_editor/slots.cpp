/*
 * Plays the lookbook's editor and diary by pressing named controls, then checks both what the
 * screen says and what the game server's world holds. One fixture covers a diary whose places are
 * all taken, the other covers photos made together with another player's post. Each test equips
 * the player and puts posts on the server before it opens the page that loads them. Several then
 * change the server's world behind the client's back, have a request refused or lose its reply, to
 * see that gold and posts still agree on both sides.
 */
#include "tests/lookbook_editor/InEditor.h"

using testing::ElementsAre;

class Slots : public InEditor {};

TEST_F(Slots, AFullDiaryGetsMorePlaces)
{
    arriveEquipped();
    fillSlots(12);
    openEditor();
    askToPublish();
    press("button_002");
    EXPECT_EQ(player.read("spend_money_label"), "20");
    press("max_btn");
    // Twelve taken places and 6 more make the 18 in the labels below, so 6 is the most she can
    // add, and pressing add after max must leave it at 6.
    press("slot_add_btn");
    EXPECT_EQ(player.read("add_slot_count_label"), "6");
    // Four steps down from 6 leave 2 places, priced at 50, while the dialog opened at 20. The
    // price has to follow the chosen number each time it changes.
    for (int i = 0; i < 4; ++i) press("slot_reduce_btn");
    EXPECT_EQ(player.read("spend_money_label"), "50");
    player.takePicture("slots-buy");
    expectCountsOnce("/lbaddlogvacancy", [this] { press("button_10024"); });
    EXPECT_EQ(count(ItemId::Diamonds), 450);
    // Both labels are joined into one string: "12/18" before the purchase and "14/18" after it
    // give "12/1814/18".
    EXPECT_EQ(player.read("total_befor_count_label") + player.read("total_after_count_label"), "12/1814/18");
    EXPECT_EQ(player.read("extra_after_count_label"), "2/6");
    player.takePicture("slots-bought");
    press("button_40079");
    publishLook();
    ASSERT_TRUE(reaches(GameNumber::LookBookHomePage));
    // The twelve from fillSlots and the look that waited in the editor make 13, so the detour
    // through the purchase has not lost the look.
    EXPECT_EQ(bookOf(code).posts.size(), 13u);
    expectBooksBalance();
}

TEST_F(Slots, OrSheTakesSomeDownAndHerListFollows)
{
    arriveEquipped();
    fillSlots(12);
    // Cards are named by post number, so subtracting an age finds the right one only while the
    // twelve posts are numbered consecutively. With a newest post of 12, age 3 is look_9.
    const int64_t newest = *bookOf(code).posts.rbegin();
    const auto card = [newest](int age) { return "look_" + std::to_string(newest - age); };
    servers.game.change([&](outside::World& world) {
        // The second newest post becomes an event entry that she has voted for. This is written
        // before openLookbook, so the client loads it in that state.
        outside::Post& entry = world.rows<outside::Post>().at(newest - 1);
        entry.event = 7;
        entry.eventBegan = now() - 3600;
        entry.voters = {code};
    });
    openLookbook();
    press("tab_diary_layer");
    press("btn_camera");
    // The request for her own posts is refused once, so the first press brings no list and the
    // second has to send it again.
    refuseNext("/lbgetselflogs", 9);
    press("button_001");
    player.wait(0.5);
    press("button_001"); // to try again
    player.wait(1);

    press("button_40080");
    EXPECT_FALSE(player.find("button_002")) << "nothing is ticked";
    press(card(0));
    // Only the card of age 1 may show the event's icon. The other card has the node too, but
    // hidden, which is why visibility is tested and not presence.
    for (const int age : {0, 1}) EXPECT_EQ(player.find(card(age))->findByName("lbevent_icon")->isVisible(), age == 1);
    player.takePicture("slots-delete");
    player.drag(Vec2{600, 700}, {200, 700}, 1);
    player.wait(1);
    // A second press on a card takes its tick away. Going 2, 3, 2 leaves only 3 ticked here, and
    // with card 0 from before the drag that makes the 2 in the question.
    for (const int age : {2, 3, 2}) press(card(age));
    refuseNext("/lbdeletelog", 1);
    press("button_40080");
    EXPECT_TRUE(shows("You have ticked 2."));
    press("button_002");
    EXPECT_TRUE(shows(text(700236)));
    // The refusal must leave the ticks alone: no card is pressed again, and still exactly cards 0
    // and 3 go, which leaves 10 of 12.
    press("button_40080");
    press("button_002");
    player.wait(1);
    EXPECT_EQ(list()->getItemCount(), 10);
    for (const int age : {0, 3}) EXPECT_FALSE(bookOf(code).posts.contains(newest - age));
    openPost(std::to_string(newest - 1));
    EXPECT_TRUE(player.find("vote_icon")) << "it is entered in an event, and voted for";
    player.takePicture("detail-entry");
    press("btn_back");
    // With two places free the camera leads to the dressing room. While the diary was full, the
    // same button led to the choice of posts to take down.
    go("btn_camera", GameNumber::FreeDressRoom);
    expectBooksBalance();
}

// --- group photos ---

class GroupPhotos : public InEditor {
protected:
    // With two models and a prop.
    std::string postOfHazel()
    {
        // The view is edited as a structure and turned back into JSON at the end. Model 101 keeps
        // dress 320002 and the added model 100 wears 320003, so a test can still tell them apart
        // once the editor has given them other numbers.
        outside::Composition view;
        outside::fromJson(viewOf("Two of us", 320002), view);
        view.placed[101].x = 40000;
        view.placed[100] = {.x = 50000, .y = 43000, .scale = 80, .order = 2};
        view.outfits[100] = "31:310002;32:320003;";
        view.placed[Bird] = {.order = 3};
        return publish(Hazel, outside::toJson(view), 10);
    }
    // With her own newest post. Gives Hazel's.
    std::string chooseForPhoto()
    {
        // Her own post has to exist before the page opens, because its card is the one pressed at
        // the end.
        fillSlots(1);
        const std::string hazels = postOfHazel();
        openLookbook();
        openPost(hazels);
        press("groupphoto_btn");
        press("look_" + newestPost(code));
        return hazels;
    }
    // She is told that it failed, and closes the frame.
    void publishUnheard()
    {
        arriveEquipped();
        chooseForPhoto();
        go("button_40072", GameNumber::LookBookEdit);
        askToPublish();
        // Set only once the question is open, so that it hits the reply to the next press. The
        // request itself still reaches the server, which leaves the two sides with different ideas
        // of the photo.
        loseNextReply("/lbgroupphoto");
        press("button_70040");
        closePopups();
        press("diary_frame_close");
    }
};

TEST_F(GroupPhotos, OneThatWasPaidLateIsNotInTheEditorAnyMore)
{
    publishUnheard();
    go("btn_boutique", GameNumber::DressStore);
    tapIn("good_462201", "item_icon");
    tapIn("good_462201", "item_buy_mask");
    tap("button_002"); // begins with the question what became of the photo
    closePopups();
    // The photo is settled by now, so there is no editor to go back to, and the key has to lead
    // from the store to the home page.
    player.pressBack();
    ASSERT_TRUE(reaches(GameNumber::LookBookHomePage));
    // She starts with 10000 and a photo costs 2000, so a second charge would show as 6000.
    EXPECT_EQ(count(ItemId::Gold), 8000);
    EXPECT_TRUE(player.waitFor("post_detail", 3)) << "the partner's post, where she began";
    player.takePicture("photo-late");
    expectBooksBalance();
}

TEST_F(GroupPhotos, OneThatWasPaidLateIsToldInTheEditor)
{
    publishUnheard();
    // The unheard photo is settled here without leaving the editor, so she has to be told on the
    // spot. The gold must again have fallen by 2000 only once.
    press("control_tab_model_layer");
    press("control_player_add");
    press("button_002"); // begins with the question what became of the photo
    player.takePicture("photo-late-in-editor");
    EXPECT_TRUE(shows(text(700049))) << "a second one is her choice";
    EXPECT_EQ(count(ItemId::Gold), 8000);
    expectBooksBalance();
}

TEST_F(GroupPhotos, WithOneOfHerPosts)
{
    arriveEquipped();
    fillSlots(3);
    const std::string own = newestPost(code), hazels = postOfHazel();
    openLookbook();
    openPost(hazels);
    press("groupphoto_btn");
    press("button_40072");
    ASSERT_EQ(shown(), GameNumber::LookBookHomePage) << "nothing is chosen";
    press("look_" + own);
    player.takePicture("photo-choice");
    go("button_40072", GameNumber::LookBookEdit);
    const auto placeOf = [](int model) { return stage().nodes.at(model).position.x; };
    // Wants the models from left to right with more than 200 between neighbours: 100, 301 and 502
    // pass, while 100, 300 and 502 fail at the first gap.
    const auto allStandApart = [&] { return placeOf(101) + 200 < placeOf(102) && placeOf(102) + 200 < placeOf(103); };
    EXPECT_TRUE(allStandApart());
    // Her model is 101 and the partner's two become 102 and 103. The dress 320003 shows that 102
    // was model 100 in Hazel's post.
    EXPECT_THAT(order(), ElementsAre(101, 103, 102));
    EXPECT_EQ(stage().modelOutfits.at(102).getItem(DressType::Dress), 320003);
    EXPECT_TRUE(stage().nodes.at(102).flipX && stage().nodes.at(103).flipX);
    EXPECT_FALSE(player.find("btn_cover"));
    tapModel(102);
    press("btn_model");
    EXPECT_TRUE(shows(text(700325)));

    press("group_newlook_layer");
    // This is the post before her newest, found by taking one from its number, and the second of
    // the three, hence "Look 2". Exchanging her look brings its dress and text, but its model must
    // not land on top of the partner's.
    press("look_" + std::to_string(std::stoi(own) - 1));
    press("button_40075");
    EXPECT_EQ(stage().modelOutfits.at(101).getItem(DressType::Dress), 320002);
    EXPECT_EQ(stage().text, "Look 2");
    EXPECT_TRUE(allStandApart()) << "the other look stood in the middle, too";
    go("btn_boutique", GameNumber::DressStore);
    player.pressBack();
    ASSERT_TRUE(reaches(GameNumber::LookBookEdit));
    player.wait(0.5);
    player.takePicture("photo-editor");

    press("btn_reset");
    EXPECT_TRUE(allStandApart());
    player.takePicture("photo-reset");

    askToPublish();
    player.takePicture("photo-question");
    expectCountsOnce(
        "/lbgroupphoto", [this] { press("button_70040"); }, [this] { publishLook(); });
    EXPECT_EQ(count(ItemId::Gold), 8000);
    EXPECT_EQ(bookOf(Hazel).notifications.back().type, outside::Notification::GroupPhoto);
    ASSERT_TRUE(reaches(GameNumber::LookBookHomePage));
    player.wait(1);
    openPost(newestPost(code));
    // The prompt button is what a partner uses to withdraw from a photo, so it must not appear on
    // a photo that she published herself.
    EXPECT_FALSE(player.find("diary_prompt_btn"));
    press("groupphoto_name_layer");
    EXPECT_TRUE(shows("Two of us"));

    // The partner's post has no row, and is there again after a visit all the same.
    go("diary_player_head_bg", GameNumber::LookBookOther);
    go("btn_back", GameNumber::LookBookHomePage);
    EXPECT_TRUE(player.seesSoon("Two of us"));
}

TEST_F(GroupPhotos, WithANewLookAndThePartnerLeavesIt)
{
    // Exactly the price of one photo, so the balance has to end at 0.
    arriveEquipped({{ItemId::Gold, 2000}});
    wire::Player& ann = secondAccount();
    const std::string anns = publish(ann.code, viewOf("Ann"), 10);
    openLookbook();
    press(list()->rowOf(anns), "list_diary_img");
    player.wait(0.3);
    press("groupphoto_btn");
    go("newlook_label", GameNumber::FreeDressRoom);
    wearDress(Pinafore);
    go("done_button", GameNumber::LookBookEdit);
    EXPECT_GT(stage().nodes.at(102).position.x - stage().nodes.at(101).position.x, 200) << "one covers the other";
    player.takePicture("photo-new-look");
    publishLook();
    ASSERT_TRUE(reaches(GameNumber::LookBookHomePage));
    EXPECT_EQ(count(ItemId::Gold), 0);

    const std::string photo = newestPost(code);
    // For photo 12 this gives "logid":"12","view":"{}","reasons":"1,2","type":1, which is a list
    // of members without the outer braces.
    const std::string request = R"("logid":")" + photo + R"(","view":"{}","reasons":"1,2","type":1)";
    EXPECT_NE(secondAccount().ask("/lbmodifygrouplog", request), 0) << "only the partner may";
    // The repeated request must also be answered with 0, yet leave a single letter, so that a
    // client which lost the first answer can ask again without a second effect.
    for (int i = 0; i < 2; ++i) EXPECT_EQ(ann.ask("/lbmodifygrouplog", request), 0) << "an answer may get lost";
    onServer([](outside::Player& her) { EXPECT_EQ(std::ranges::count(her.mails, 2, &outside::Mail::type), 1); });
    // The request carries an empty view, but the stored one must keep her own model in its dress
    // and lose only the partner's. The post then counts as her own again.
    const auto alone = LookBookComposition::fromJson(postOf(photo).view);
    ASSERT_EQ(alone->modelOutfits.size(), 1u);
    EXPECT_EQ(alone->modelOutfits.at(101).getItem(DressType::Dress), Pinafore);
    EXPECT_EQ(alone->type, LookBookComposition::OwnPost);
    onServer([](outside::Player& her) {
        EXPECT_EQ(std::pair(her.mails.back().kind, her.mails.back().type), std::pair(4, 2));
        EXPECT_TRUE(her.mails.back().content.ends_with(";1,2"));
    });
    expectBooksBalance();
}

TEST_F(GroupPhotos, OnHerPartnersPageTheQuestionIsAnsweredThen)
{
    arriveEquipped();
    const std::string hazels = postOfHazel();
    openLookbook();
    openPost(hazels);
    go("diary_player_head_bg", GameNumber::LookBookOther);
    player.wait(1);
    openPost(hazels);
    press("groupphoto_btn");
    go("newlook_add_btn", GameNumber::FreeDressRoom);
    // Backing out of the dressing room is no answer, so the choice must be open again on the
    // partner's page. Publishing the photo is what closes it, as the last check wants.
    player.pressBack();
    ASSERT_TRUE(reaches(GameNumber::LookBookOther));
    ASSERT_TRUE(player.waitFor("newlook_add_btn")) << "it is still to be answered";
    player.wait(1);
    go("newlook_add_btn", GameNumber::FreeDressRoom);
    wearDress(Pinafore);
    go("done_button", GameNumber::LookBookEdit);
    publishLook();
    ASSERT_TRUE(reaches(GameNumber::LookBookHomePage));
    player.wait(1);
    go("btn_back", GameNumber::LookBookOther);
    EXPECT_TRUE(player.seesSoon("Two of us"));
    player.wait(1);
    EXPECT_FALSE(player.find("newlook_add_btn"));
}

TEST_F(GroupPhotos, ResidentsComeByHerFirstPostAndSheLeavesTheirPhoto)
{
    constexpr int Photographer = 200009;
    arriveEquipped();
    openEditor();
    publishLook();
    ASSERT_TRUE(reaches(GameNumber::LookBookHomePage));
    player.wait(1);
    press("list_delete_icon"); // nobody has seen that one
    openEditor();
    publishLook();
    ASSERT_TRUE(reaches(GameNumber::LookBookHomePage));
    const std::string first = newestPost(code);
    backToMap();
    // Time passes while she is on the map, so opening the lookbook again has to load what the
    // residents did meanwhile. The popularity expected below adds up to 284.
    passTime(600);
    openLookbook();
    EXPECT_EQ(postOf(first).popularity(), 4 + 30 + 250);
    EXPECT_EQ(postOf(first).messages.size(), 2u);
    EXPECT_EQ(bookOf(code).followers.size(), 2u);

    const std::string photo = newestPost(Photographer);
    ASSERT_EQ(postOf(photo).partner, code);
    press("tab_diary_layer");
    press("diary_tab_notifications_layer");
    player.takePicture("first-post-news");
    press(news().at(0), "diary_inf_list_bg");
    ASSERT_TRUE(reaches(GameNumber::LookBookOther));
    player.wait(1);
    openPost(photo);
    player.takePicture("photo-detail");
    press("diary_prompt_btn");
    press("button_40094");
    EXPECT_EQ(sent("/lbmodifygrouplog"), 0u);
    press("answer_02_layer");
    player.takePicture("photo-withdraw");
    // Taken before the photo is removed, because the rest of the test needs it back. In between,
    // withdrawing from a post that is gone has to end in a message.
    const outside::World before = servers.game.snapshot();
    servers.game.change([&](outside::World& world) { outside::removePost(world, std::stoi(photo)); });
    press("button_40094");
    EXPECT_TRUE(shows(text(700329)));
    servers.game.restore(before);
    refuseNext("/lbmodifygrouplog", 9);
    // The first press meets the refusal and the second succeeds with the same answer still ticked,
    // which is why the letter ends in ";2".
    press("button_40094");
    press("button_40094");
    EXPECT_EQ(postOf(photo).partner, 0);
    EXPECT_FALSE(player.find("post_detail"));
    onServer([](outside::Player& her) { EXPECT_TRUE(her.mails.back().content.ends_with(";2")); }, Photographer);
}

TEST_F(GroupPhotos, ThePartnersPostMayBeGoneByThen)
{
    arriveEquipped();
    const std::string hazels = chooseForPhoto();
    go("button_40072", GameNumber::LookBookEdit);
    // Hazel's post goes while the editor is open, so the client learns of it only when it
    // publishes. The gold must stay at 10000.
    servers.game.change([&](outside::World& world) { outside::removePost(world, std::stoi(hazels)); });
    publishLook();
    EXPECT_TRUE(shows(text(7139085)));
    EXPECT_EQ(count(ItemId::Gold), 10000);
    press("diary_frame_close");
    go("btn_back", GameNumber::LookBookHomePage);
    player.wait(2);
    EXPECT_FALSE(player.find("look_pages")) << "there is nothing left to choose for";
}

TEST_F(GroupPhotos, NeedTheirGold)
{
    // One gold short of the price, so she is sent to the store before the editor opens, and has to
    // find the same choice on her return.
    arriveEquipped({{ItemId::Gold, 1999}});
    chooseForPhoto();
    press("button_40072");
    go("button_001", GameNumber::IapStore);
    player.pressBack();
    ASSERT_TRUE(reaches(GameNumber::LookBookHomePage));
    EXPECT_TRUE(player.waitFor("look_pages"));
    player.wait(1);
    press("button_40077");
    EXPECT_TRUE(player.find("post_detail"));
}
