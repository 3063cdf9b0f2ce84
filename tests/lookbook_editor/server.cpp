/*
 * Sends requests straight to the server from a second account, past the client, to check rules
 * that the client's buttons would not let a player break. Requests are built as raw JSON members,
 * and an answer of 0 means that they were accepted. After the answer code the tests look at
 * prices, rewards and the server's books, since a refusal must not have changed anything. The
 * steps of a test share one account, so their order and what they spend matter.
 */
#include "tests/lookbook_editor/InEditor.h"

using outside::Composition;

class Rules : public InEditor {
protected:
    Rules()
    {
        arrive({.day = 8});
        // The amounts set the limits tested below: 3999 gold pays for one group photo at 2000 but
        // not for two, and 200 diamonds run short while places are bought.
        ann = &secondAccount({.items = {{ItemId::Gold, 3999}, {ItemId::Diamonds, 200}, {1200002, 5}}});
    }

    int ask(const std::string& path, const std::string& members) { return ann->askAnew(path, members); }
    // Starts from a valid look and applies one change, so that a refusal can be put down to that
    // change.
    static std::string viewWith(const std::function<void(Composition&)>& change)
    {
        Composition view;
        outside::fromJson(viewOf("A look"), view);
        change(view);
        // Encoded twice because the request carries the composition as a string: the inner call
        // writes the JSON, the outer one quotes and escapes it.
        return R"("view":)" + outside::toJson(outside::toJson(view));
    }
    int give(const std::string& post, int kind)
    {
        return ask("/lbgiveproperty", R"("logid":")" + post + R"(","type":)" + std::to_string(kind));
    }

    wire::Player* ann = nullptr;
};

TEST_F(Rules, OnlyWhatTheEditorCouldMakeIsPublished)
{
    const auto place = [](std::vector<int> keys) {
        // The keys are captured by copy, as the returned function outlives the call of place. Keys
        // below 200 are models and get an outfit as well.
        return [keys](Composition& view) {
            for (const int key : keys) {
                view.placed[key] = {};
                if (key < 200) view.outfits[key] = "32:320001;";
            }
        };
    };
    const auto caption = [](std::size_t length) {
        return [length](Composition& view) {
            // An é takes two bytes in UTF-8, so 150 of them are 300 bytes. That they pass while
            // 151 fail shows that the limit counts characters, not bytes.
            for (view.caption.clear(); view.caption.size() < 2 * length;) view.caption += "é";
        };
    };
    // Five props and one effect are the most a stage takes: Balloons as the sixth prop or Stardust
    // as the second effect is refused.
    const std::tuple<const char*, std::string, bool> cases[] = {
        {"a full stage", viewWith(place({Bird, Butterfly, RoseTree, Lantern, HatBoxes, Petals})), true},
        {"the longest caption", viewWith(caption(150)), true},
        {"a longer one", viewWith(caption(151)), false},
        {"six props", viewWith(place({Bird, Butterfly, RoseTree, Lantern, HatBoxes, Balloons})), false},
        {"two effects", viewWith(place({Petals, Stardust})), false},
        {"a dress as a prop", viewWith(place({320001})), false},
        {"a model without a slot", viewWith(place({100})), false},
        {"a partner", viewWith(place({102})), false},
        {"a group photo for nothing", viewWith([](Composition& view) { view.type = 2; }), false},
        {"no first model", viewWith([](Composition& view) { view.outfits.clear(); }), false},
        {"too long", viewWith([](Composition& view) { view.outfits[101].resize(9000, ' '); }), false},
        {"no composition", R"("view":"[1]")", false},
    };
    for (const auto& [what, view, isTaken] : cases)
        EXPECT_EQ(ask("/lbreleaselog", view + R"(,"atv_id":0,"label":[])") == 0, isTaken) << what;
    // i is the number already published, starting at 2 for the two accepted cases above. Ten more
    // fit, and at 12 the places are full.
    for (int i = 2; i <= 12; ++i)
        EXPECT_EQ(ask("/lbreleaselog", viewWith(place({})) + R"(,"atv_id":0,"label":[])"), i < 12 ? 0 : 1);
}

TEST_F(Rules, AGroupPhotoNeedsAnotherPlayersPostAndItsGold)
{
    const std::string hazels = newestPost(Hazel), own = publish(ann->code, viewOf("Mine")),
                      blockers = newestPost(Hazel + 1);
    servers.game.change([&](outside::World& world) { outside::block(world, Hazel + 1, ann->code); });
    // Asks with a notice of 0, and with the owner given apart from the post, so that the two can
    // be made to disagree.
    const auto photo = [this](const std::string& origin, int owner) {
        return ask("/lbgroupphoto", viewWith([&](Composition& view) { view.type = 2, view.origin = origin; }) +
                                        R"(,"atv_id":0,"notice":0,"co_owner":)" + std::to_string(owner));
    };
    const std::size_t notifications = bookOf(Hazel).notifications.size();
    EXPECT_EQ(photo("99999", Hazel), 2);
    EXPECT_EQ(photo(hazels, Hazel + 2), 9);
    EXPECT_EQ(photo(own, ann->code), 9);
    EXPECT_EQ(photo(blockers, Hazel + 1), 11);
    // Passes only if the four refusals before it were free of charge. It leaves 1999 gold, one
    // short of the price, hence the 8 at the end.
    EXPECT_EQ(photo(hazels, Hazel), 0);
    EXPECT_EQ(ann->number("/costs/10001"), 2000);
    EXPECT_EQ(bookOf(Hazel).notifications.size(), notifications) << "she wasn't to be told";
    EXPECT_EQ(photo(hazels, Hazel), 8);
}

TEST_F(Rules, PlacesAreSoldStepByStep)
{
    // Counts outside 1 to 6 are refused with 9, and what she can't pay with 7. Of 200 diamonds the
    // first place takes 20, the next two 70 together and the model 50; the 60 left don't buy a
    // second model.
    const std::tuple<const char*, int, int, int> cases[] = {
        {"/lbaddlogvacancy", 0, 9, -1}, {"/lbaddlogvacancy", 7, 9, -1}, {"/lbaddlogvacancy", 6, 7, -1},
        {"/lbaddlogvacancy", 1, 0, 20}, {"/lbaddlogvacancy", 2, 0, 70}, {"/lbaddmodel", 2'000'000'000, 9, -1},
        {"/lbaddmodel", 1, 0, 50},      {"/lbaddmodel", 1, 7, -1}};
    for (const auto& [path, wanted, answer, price] : cases) {
        EXPECT_EQ(ask(path, R"("num":)" + std::to_string(wanted)), answer) << path << wanted;
        EXPECT_EQ(ann->number("/usedim"), price);
    }
    EXPECT_EQ(std::pair(bookOf(ann->code).slots, bookOf(ann->code).modelSlots), std::pair(15, 1));
}

TEST_F(Rules, EachPresentOnceAndPointsOnlyFromOthers)
{
    const std::string hers = publish(code, viewOf("Hers")), own = publish(ann->code, viewOf("Mine"));
    EXPECT_NE(give(own, 2), 0);
    // There is no third kind of present. Below, the same kind is refused a second time while the
    // other kind is still accepted.
    EXPECT_NE(give(hers, 3), 0);
    EXPECT_EQ(give(hers, 2), 0);
    EXPECT_EQ(ann->number("/reward/53502"), 8) << "the event for giving is open";
    EXPECT_NE(give(hers, 2), 0);
    EXPECT_EQ(give(hers, 1), 0);
    // Likes and unlikes her post twice over and tries her own too, none of which may pile up
    // points.
    for (const std::string& post : {hers, hers, own})
        for (const char* path : {"/lblikeplayer", "/lbunlikeplayer"}) ann->ask(path, R"("logid":")" + post + '"');

    ASSERT_EQ(ann->ask("/lbgethotpopplayers"), 0);
    EXPECT_EQ(ann->number("/phase"), 2);
    // What the giver has given equals what the owner has received further down. The large present
    // makes up 250 of the 281.
    EXPECT_EQ(ann->number("/hotalmsnum"), 281);
    EXPECT_EQ(ann->text("/hotamlsrank"), "3");
    EXPECT_EQ(ann->text("/hotrank"), "100%");
    EXPECT_EQ(ann->number("/hotplayers/" + std::to_string(code) + "/hot_num"), 281);
    EXPECT_TRUE(ann->has("/hotplayers/200001") && !ann->has("/hotnewplayers/200001") &&
                ann->has("/hotnewplayers/200004"));
    ASSERT_EQ(ann->ask("/getflowerserver", R"("atv_id":3508)"), 0);
    EXPECT_EQ(ann->number("/self_sum"), 2);

    // Fifth of thirteen residents and her.
    passTime(15 * 86400);
    // Asked twice after the weeks have passed, yet the reward mail may come just once.
    for (int i = 0; i < 2; ++i) ann->ask("/lbgethotpopplayers");
    onServer([](outside::Player& her) {
        std::erase_if(her.mails, [](const outside::Mail& mail) { return mail.kind != outside::Mail::HotRank; });
        // ASSERT leaves the lambda on failure, which keeps the next line from reading a missing
        // mail.
        ASSERT_EQ(her.mails.size(), 1u);
        // Fifth of fourteen is about 36%, which falls into the top half.
        EXPECT_EQ(std::pair(her.mails[0].id, her.mails[0].content), std::pair(2, std::string("Top 50%")));
    });
}
