// The title and the settings.
#include "Classes/game/scene/title/Homepage.h"
#include "Classes/game/util/storage/DataManager.h"
#include "framework/bridge/QzUtils.h"
#include "framework/layouts/QzLayerJson.h"
#include "tests/replies/Tour.h"
#include "tests/support/PastGuides.h"
#include "tests/support/Wire.h"

namespace {

// For tours without a Start: the launch is a move like others, so the replies it brings can be
// damaged too.
void launch(Tourist& she) { she.launch(); }
void skipGuides(Tourist& she) { putGuidesBehind(she.servers); }

void toTitle(Tourist& she)
{
    // She has to be logged out before the title is shown, since the rows that use this expect the
    // next touches there to send a login.
    PBase::logout();
    PBase::showTitle();
    she.player.waitFor("repair_btn", 30);
    she.player.wait(1);
}

void askForNews(Tourist&)
{
    // The handler is called directly instead of by a touch, so the title must be the current
    // scene. That is why launch stands before this in its row.
    auto* title = dynamic_cast<Homepage*>(PBase::getInstance());
    ASSERT_TRUE(title);
    title->onBulletinReq();
}

void signedInAtApple(Tourist&)
{
    // The account is entered without any dialog of a sign-in. It must be there before toTitle,
    // after which the tap on the title sends /ioslogin.
    DataManager::getInstance()->insertFormalUserAccountInfo(3, "apple-1", "token-1");
    DataManager::getInstance()->setLoginAccountType(4);
}

void onOwnChannel(Tourist& she)
{
    // The channel is set before the launch, so that the game finds it from its start. The getter
    // only gives a const reference, hence the cast; ~Tourist() empties the string again.
    const_cast<std::string&>(QzUtils::getOrvelChannel()) = "NOWGG";
    she.launch();
}

// An address at the maker's with which nobody has played.
void addressIsTaken(Tourist& she)
{
    // A second client on the same server registers the addresses, so the game itself knows nothing
    // of them.
    wire::Player elsewhere(she.servers.game.listener().port());
    const std::string device = R"("udid":"","mac":"","ifa":"",)";
    // Two are needed: the tour binds the first with /bindvq and then changes to the second with
    // /changevq.
    for (const std::string address : {"bea@example.org", "cat@example.org"}) {
        elsewhere.ask("/getatoken", device + R"("platform":3,"account":")" + address + '"');
        // The registration needs the number that /getatoken has just answered, so the two requests
        // can't change places. An answer other than 0 ends the move as a failure.
        ASSERT_EQ(elsewhere.ask("/uregist", device + R"("pw":"secret","vq":")" + address + R"(","atoken":)" +
                                                std::to_string(elsewhere.number("/atoken"))),
                  0);
    }
}

void showDeletion(Tourist&)
{
    ASSERT_TRUE(PBase::getInstance() && PBase::getInstance()->getGameNumber() == GameNumber::GameSettings);
    // Touches find visible nodes only, so without this the tap on delete_account that follows in
    // the row would fail.
    PBase::getInstance()->sceneJson()->getSubNode("delete_account")->setVisible(true);
}

} // namespace

// clang-format off
std::vector<Tour> accountTours()
{
    // The rows of a tour build on each other: /unbindfb needs the binding made by /bindfb, and
    // /changevqpw has to type the password that /createbindvq has set. A tour with {} begins
    // before the game runs and so launches it in its first row; one with a Start finds it running.
    // Moves that only prepare something stand before the touches of their row, because its last
    // step must be the one that sends the requests.
    return {
    {"FirstStart", {}, {
        {"/getaddr /checkversion /reslogin", {launch}},
        {"/getatoken /aregist", {"play_btn@2"}},
        {"/initsave", {skipGuides, "confirm_btn@3"}},
        {"/alogin /getsave", {toTitle, "notice_close 384,700@3"}},
        {"/ioslogin", {signedInAtApple, toTitle, "notice_close 384,700@2"}}}},
    {"News", {}, {
        {"/getnotice", {launch, askForNews}},
        {"", {popups}}}},
    {"MakersAccount", {}, {
        {"/uregist", {launch, "already_account register_account id_input_field=ann@example.org "
                      "password_input_field=secret password_confirm_input_field=secret button_001@2"}},
        {"/ulogin", {skipGuides, "confirm_btn@3", toTitle, "notice_close 384,700@2"}}}},
    {"SocialAccount", {}, {
        {"/fblogin", {launch, "fb_signin_btn@3"}}}},
    {"ChannelsAccount", {}, {
        {"/nlogin", {onOwnChannel, popups, "384,700@3"}}}},
    {"Profile", Start{.items = {{82601, 1}}}, {
        {"/setskin", {"avatar skin_button skin_label item03_layer confirm_btn"}},
        {"/setnick", {"rename_button nickname_input_label_field=Marigold button_002 button_002"}},
        {"/setframeid", {"frame_bg frame_82601 button_40153"}},
        {"/bindfb", {"button_10019@2"}},
        {"/unbindfb", {"button_10019 button_002"}}}},
    {"NewAddress", Start{}, {
        {"/checkvq", {"avatar button_10018 password_input_field=ann@example.org button_001"}},
        {"/createbindvq", {"id_input_field=secret password_input_field=secret button_001"}},
        {"/changevqpw", {"button_10018 button_10026 password_input_field=secret button_001 "
                         "id_input_field=second password_input_field=second button_001"}},
        {"/createchangevq", {"button_10018 button_10025 password_input_field=dot@example.org button_001 "
                             "id_input_field=thirds password_input_field=thirds button_001"}}}},
    {"KnownAddress", Start{}, {
        {"/bindvq", {addressIsTaken, "avatar button_10018 password_input_field=bea@example.org button_001 "
                     "password_input_field=secret button_001"}},
        {"/changevq", {"button_10018 button_10025 password_input_field=cat@example.org button_001 "
                       "password_input_field=secret button_001"}},
        {"/iosdel", {showDeletion, "delete_account button_002 condition_confirm_bg button_40174 detail_confirm_bg "
                     "button_40175 button_40176 button_40177"}}}},
    };
}
// clang-format on
