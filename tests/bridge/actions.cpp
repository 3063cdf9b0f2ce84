#include "tests/bridge/Phone.h"

#include "framework/bridge/QzUtils.h"

#include <functional>

namespace {

struct Sent {
    int code;
    const char* text;
    std::function<void()> send;
};

std::ostream& operator<<(std::ostream& out, const Sent& sent) { return out << sent.code << " " << sent.text; }

const std::vector<AndroidPermission> storage = {AndroidPermission(3), AndroidPermission(4)};
const QzUtils::ActionCallback ignore;

} // namespace

TEST_F(Phone, HearsEveryActionInItsOwnForm)
{
    QzUtils::start();
    const std::vector<Sent> actions = {
        {1, "https://a.b/", [] { QzUtils::openURL("https://a.b/"); }},
        {1, "https://a.b/|||1", [] { QzUtils::openURL("https://a.b/", true); }},
        {2, "a|b||d", [] { QzUtils::sendEMail("a", "b", "", "d"); }},
        {3, "title|really?", [] { QzUtils::showMessageYesNo("title", "really?", 5, ignore); }},
        {7, "hello", [] { QzUtils::showMessage("hello"); }},
        {7, "title|hello", [] { QzUtils::showMessage("title", "hello"); }},
        {8, "|a.jpg|look", [] { QzUtils::sharePhoto("a.jpg", "look"); }},
        {8, "more|a.jpg|look", [] { QzUtils::facebookUploadPhoto("a.jpg", "look", "more"); }},
        {8, "|a.jpg|look", [] { QzUtils::richSharePhoto("a.jpg", "look", "more", "still more"); }},
        {11, "gems", [] { QzUtils::inAppPurchase(1, "gems", ignore); }},
        {12, "5,-2,-1,0,0,id,0,0", [] { QzUtils::showAds("id", '5', -2, -1, 0, 0, QzAlignment::None, {}); }},
        {12, "5,20,40,60,80,id,2,4",
         [] {
             QzUtils::showAds("id", '5', 10, 20, 30, 40, QzAlignment::None, {1, 2});
         }},
        {13, "", [] { QzUtils::hideAds(); }},
        {19, "20,40,60,80,x,a,b",
         [] { QzUtils::showMoreGameButton(10, 20, 30, 40, "a", "b", QzAlignment::None, 'x'); }},
        {19, "20,40,1,2,1", [] { QzUtils::showMoreGameButtonNew(10, 20, QzAlignment::Near, QzAlignment::Far, true); }},
        {20, "", [] { QzUtils::hideMoreGameButton(); }},
        {21, ",1,app", [] { QzUtils::updateMoreGameData("", true, "app"); }},
        {22, "a,b,c,0", [] { QzUtils::checkRatingOnStartup("a", "b", "c", false); }},
        {23, "a,b,c,1", [] { QzUtils::callRating(true, "a", "b", "c", true); }},
        {24, "folder", [] { QzUtils::setMoreGameFolder("folder"); }},
        {25, "a,b", [] { QzUtils::showMoreGameDialog("a", "b"); }},
        {27, "t|m|one|three",
         [] {
             QzUtils::showMessage3Button("t", "m", {"one", "three"}, 1, ignore);
         }},
        {29, "a|b", [] { QzUtils::showAwardDialog("a", "b"); }},
        {30, "|0|0|0|0|0|OPEN_ALBUM,1", [] { QzUtils::selectPhotoFromDeviceAlbum(1, ignore, true); }},
        {31, "2", [] { QzUtils::showChartboost(QzChartboostLocation::Return); }},
        {37, "", [] { QzUtils::inAppRestore(1, ignore); }},
        {41, "id", [] { QzUtils::prepareAdsFullScreen("id"); }},
        {42, "", [] { QzUtils::showAdsFullScreen(); }},
        {43, "name,a,b",
         [] {
             QzUtils::umengEvent("name", {"a", "b"});
         }},
        {43, "name", [] { QzUtils::umengEvent0("name"); }},
        {43, "name,a", [] { QzUtils::umengEvent1("name", "a"); }},
        {45, "1.000000,2.000000,3.000000,1,4.000000", [] { QzUtils::talkingStartRecord(1, 2, 3, true, 4, 1, ignore); }},
        {46, "", [] { QzUtils::talkingStopRecord(); }},
        {47, "1.500000", [] { QzUtils::talkingStartPlayLast(1.5f, 1, ignore); }},
        {48, "1", [] { QzUtils::talkingStopPlaying(true); }},
        {49, "", [] { QzUtils::clearAllLocalNotifications(); }},
        {50, "rested|360.000000|0|stamina", [] { QzUtils::addLocalNotification("rested", 360, false, "stamina"); }},
        {51, "", [] { QzUtils::playGetFreeRewardVideo("spin"); }},
        {63, "a|b", [] { QzUtils::showForParentDialog("a", "b"); }},
        {83, "1", [] { QzUtils::setMoreGameDialogClickCallbackEnabled(true); }},
        {86, "0", [] { QzUtils::setRateClickCallbackEnabled(false); }},
        {89, "", [] { QzUtils::setMoreGameEventCallbackEnabled(); }},
        {90, "a.mp4||2,4,6,8|0,0,0,0",
         [] {
             QzUtils::playVideo("a.mp4", "", {1, 2, 3, 4}, {}, ignore);
         }},
        {92, "", [] { QzUtils::showOfferwall(); }},
        {96, "", [] { QzUtils::checkOfferwallRewardOnStartup(); }},
        {97, "", [] { QzUtils::setChartboostParentControlEnabled(); }},
        {108, "7", [] { QzUtils::showVerificationDialog(7); }},
        {117, "", [] { QzUtils::playVibrateEffect(); }},
        {124, ",,page", [] { QzUtils::firstTimeRating("", "", "page"); }},
        {133, "2", [] { QzUtils::playUIImpactFeedback(2); }},
        {135, "", [] { QzUtils::showOrvelCrossInterstitial(); }},
        {137, "", [] { QzUtils::checkIapPurchaseFinish(); }},
        {139, "1.00|||2.00|||3.25|||4.00", [] { QzUtils::showFeedList(1, 2, 3.25f, 4); }},
        {140, "", [] { QzUtils::hideFeedList(); }},
        {6001, "3,4", [] { QzUtils::requestAndroidPermission(storage); }},
    };
    View::get().setFrameSize({1536, 2726}); // two pixels for each unit
    for (const Sent& action : actions) {
        android.clearCalls();
        action.send();
        EXPECT_EQ(android.last(action.code).text, action.text) << action;
        EXPECT_EQ(android.count(action.code), 1) << action;
    }
    player.wait(2);
}

TEST_F(Phone, ShowsWhatHappensOutsideTheGame)
{
    std::vector<std::string> shown;
    android.setNotices([&](const std::string& text) { shown.push_back(text); });
    QzUtils::openURL("https://board.example/lane?player=7", true);
    QzUtils::openURL("https://lane.example", true);
    for (const char* noPage : {"file:///etc/passwd", "intent:#Intent;end", "javascript:0", ""})
        QzUtils::openURL(noPage);
    QzUtils::showMessage("Title", "Text");
    QzUtils::playVibrateEffect();
    using testing::EndsWith;
    EXPECT_THAT(shown,
                ElementsAre(EndsWith("\nhttps://board.example/lane"), EndsWith("\nhttps://lane.example"), "Text"));
}

TEST_F(Phone, AnswersQuestions)
{
    struct Question {
        int code;
        std::string asked, answer;
        std::function<std::string()> ask;
    };
    const auto yes = [](bool answer) { return std::string(answer ? "yes" : "no"); };
    const std::vector<Question> questions = {
        {32, "", "0", [=] { return yes(QzUtils::backPressed()); }},
        {36, "", "Y", [=] { return yes(QzUtils::isAdsVisible()); }},
        {52, "", "1", [=] { return yes(QzUtils::isGetFreeRewardVideoReady("key")); }},
        {57, "", "Y", [=] { return yes(QzUtils::isAdsReallyVisible()); }},
        {64, "", "Y", [=] { return yes(QzUtils::isNetworkAvailable()); }},
        {79, "", "x", [=] { return yes(QzUtils::isMoreGameEnabled()); }},
        {93, "", "1", [=] { return yes(QzUtils::isOfferwallReady()); }},
        {104, "", "Y", [=] { return yes(QzUtils::isWifiNetworkAvailable()); }},
        {118, "", "1", [=] { return yes(QzUtils::isInterstitialReady(QzChartboostLocation::Hub)); }},
        {6000, "3,4", "Y", [=] { return yes(QzUtils::hasAndroidPermission(storage)); }},
    };
    for (const Question& question : questions) {
        android.setAnswer(question.code, question.answer);
        EXPECT_EQ(question.ask(), question.answer == "0" ? "no" : "yes") << question.code;
        EXPECT_EQ(android.last(question.code).text, question.asked) << question.code;
        android.setAnswer(question.code, question.code == 79 || question.code == 32 ? "0" : "");
        EXPECT_EQ(question.ask(), "no") << question.code;
    }

    EXPECT_EQ(QzUtils::getLocalizedString("key"), "key");
    EXPECT_EQ(QzUtils::getAdsSize('5'), (Size{640, 100}));
    const int64_t uptime = QzUtils::getSystemUptime();
    player.wait(5);
    EXPECT_EQ(QzUtils::getSystemUptime(), uptime + 5);

    // Devices whose owner has withdrawn the identifier all have the same one.
    android.setAnswer(112, "of-this-device");
    android.setAnswer(105, "00000000-0000-0000-0000-000000000000");
    EXPECT_EQ(QzUtils::getDeviceId(), "of-this-device");
    android.setAnswer(105, "12-34");
    EXPECT_EQ(QzUtils::getDeviceId(), "12-34");
}

TEST_F(Phone, TellsTheGameByEvents)
{
    struct Told {
        Android::Callback callback;
        std::string event;
    };
    const std::vector<Told> callbacks = {
        {{53, "", 7}, "zvGetFreeRewardNotif=7"},
        {{55, "a"}, "zvGetFreeClosedNotif:a"},
        {{68}, "zvMoreGameEvent:show"},
        {{69}, "zvMoreGameEvent:close"},
        {{70}, "zvMoreGameEvent:selected"},
        {{91, "", 30}, "zvOfferwallNotifi=30"},
        {{109}, "_zvGiftCodeNotifi"},
        {{120, "a"}, "zvInterstitialClosedNotif:a"},
        {{121, "a"}, "zvInterstitialFailNotif:a"},
        {{122, "2"}, "zvAdsClick:2"},
        {{127, "a"}, "zvSubscription:a"},
        {{129, "a"}, "zvInAppPurchaseFail:a"},
        {{141, "a"}, "zvFeedListShowNotif:a"},
        {{142, "a"}, "zvFeedListHideNotif:a"},
        {{56, "sharePhotoCompleted,"}, "sharePhotoCompleted:"},
        {{56, "name,a,b"}, "name:a,b"},
    };
    for (const Told& told : callbacks) listenTo(told.event.substr(0, told.event.find_first_of(":=")));
    // Each keeps its own number and text, although all come at once.
    std::vector<std::string> expected;
    for (const Told& told : callbacks) {
        android.raise(told.callback);
        if (told.callback.code != 56) expected.push_back(told.event);
    }
    android.raise({56, "no comma"});
    android.raise({56, ",no name"});
    android.raise({56, "name,x", 15}); // low memory, whatever the code
    player.step(3);
    EXPECT_THAT(events, ElementsAre("sharePhotoCompleted:", "name:a,b"));
    events.clear();
    player.wait(0.2);
    EXPECT_EQ(events, expected);
}

TEST_F(Phone, KeepsAnAnswerForEachRequest)
{
    std::vector<std::string> answers;
    const auto note = [&](const std::string& name) {
        return [&answers, name](int tag, const std::string& text) {
            answers.push_back(name + std::to_string(tag) + text);
        };
    };
    QzUtils::inAppPurchase(1, "gems", note("bought"));
    android.react(3, {{3, "2", 0, 0.5}});
    android.react(3, {});
    QzUtils::showMessageYesNo("first?", 8, note("asked"));
    QzUtils::showMessageYesNo("second?", 9, note("asked"));
    QzUtils::showMessage("a message without an answer");
    player.wait(1);
    android.raise({11, "paid", 1});
    android.raise({11, "again", 1});
    player.step(3);
    EXPECT_THAT(answers, ElementsAre("asked82", "bought1paid", "bought1again"));

    QzUtils::clearIAPActionCallback();
    android.raise({11, "nobody waits for it", 1});
    android.raise({3, "1", 9});
    player.step(3);
    EXPECT_EQ(answers.back(), "asked91");
    QzUtils::clearActionCallback();
    android.raise({3, "1", 9});
    player.step(3);
    EXPECT_EQ(answers.size(), 4u);

    QzUtils::setIapDisabled(true);
    QzUtils::inAppPurchase(1, "gems", note("bought"));
    QzUtils::setIapDisabled(false);
    EXPECT_EQ(android.count(11), 1);
}

TEST_F(Phone, AsksForPermissionsOneAfterTheOther)
{
    listenTo("zvAndroidPermissionNotif");
    android.react(6001, {{6002, "N", 0, 1}});
    android.react(6001, {{6002, "Y", 0, 2}});
    QzUtils::requestAndroidPermission(storage);
    QzUtils::requestAndroidPermission({AndroidPermission(7)});
    player.wait(3);
    EXPECT_THAT(events, ElementsAre("zvAndroidPermissionNotif:", "zvAndroidPermissionNotif:7"));

    const auto numbers = [](const std::string& text) {
        std::vector<int> codes;
        for (const AndroidPermission permission : QzUtils::str2Permission(text))
            codes.push_back(static_cast<int>(permission));
        return codes;
    };
    EXPECT_THAT(numbers("3,4,"), ElementsAre(3, 4));
    EXPECT_THAT(numbers("3,,4"), ElementsAre(3, 0, 4));
    EXPECT_THAT(numbers(""), IsEmpty());
}

TEST_F(Phone, KnowsTheFirstLaunch)
{
    EXPECT_TRUE(QzUtils::isInstallRun());
    EXPECT_TRUE(QzUtils::isFirstRunAfterInstall());
    QzUtils::start();
    QzUtils::start();
    EXPECT_EQ(android.count(137), 1);
    EXPECT_FALSE(QzUtils::isInstallRun());
    EXPECT_TRUE(QzUtils::isFirstRunAfterInstall());

    QzUtils::stop();
    UserDefaults::reload();
    QzUtils::start();
    EXPECT_FALSE(QzUtils::isInstallRun());
    EXPECT_FALSE(QzUtils::isFirstRunAfterInstall());
}

TEST_F(Phone, KeepsPaidPurchasesUntilTheyAreFinished)
{
    QzUtils::callaction_void(400001, "gems|||tag");
    QzUtils::callaction_void(400001, "gold|||tag");
    android.react(400001, {}); // cancelled
    QzUtils::callaction_void(400001, "dress|||tag");
    QzUtils::callaction_void(400002, android.store().purchases().at(0).order);

    const outside::Store reopened(Files::get().writablePath() + "phone/purchases.json");
    ASSERT_EQ(reopened.purchases().size(), 2u);
    EXPECT_TRUE(reopened.purchases()[0].finished);
    EXPECT_EQ(reopened.purchases()[1].product, "gold");
    EXPECT_FALSE(reopened.purchases()[1].finished);
}

TEST_F(Phone, GuardsAgainstDoubleTaps)
{
    EXPECT_TRUE(QzUtils::canClick("guarded", 500));
    EXPECT_TRUE(QzUtils::canClick("other", 500));
    Clock::advance(0.3);
    EXPECT_FALSE(QzUtils::canClick("guarded", 500));
    Clock::advance(0.2);
    EXPECT_FALSE(QzUtils::canClick("guarded", 500));
    Clock::advance(0.001);
    EXPECT_TRUE(QzUtils::canClick("guarded", 500));
}
