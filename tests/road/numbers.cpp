// Replies with numbers at the ends of their range. What overflows is found by the sanitizer.
#include "Classes/game/scene/title/Homepage.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/tasks/GameTaskUtils.h"
#include "tests/road/Road.h"

#include <limits>
#include <rapidjson/pointer.h>

namespace {

class Numbers : public Road, public testing::WithParamInterface<int> {
protected:
    // The last reply from this path comes once more, with other numbers in these places.
    void forge(const char* path, const std::vector<std::string>& members)
    {
        // The real reply serves as the mould, so the members that aren't named stay as the server
        // sent them. The path must therefore have been answered before.
        rapidjson::Document reply;
        reply.Parse(servers.journal.last(path)->answered);
        // "/gold" becomes "/data/gold". Set also creates a member that isn't there, so a misspelt
        // name is added to the reply and tests nothing.
        for (const std::string& member : members) rapidjson::Pointer("/data" + member).Set(reply, GetParam());
        servers.game.listener().addFault({.path = path, .text = outside::toJson(reply)});
    }
};

TEST_P(Numbers, OfALevelAndOfTheSave)
{
    player.start(std::make_unique<GameApplication>());
    player.waitFor("play_btn", 40);
    createPlayer();
    clearLevel("level_button_001");

    std::vector<std::string> members{"/gold", "/stacost", "/score/total", "/items/10001"};
    rapidjson::Document result;
    result.Parse(servers.journal.last("/stageclear")->answered);
    // The names of the details are read from the first level's reply. The forged one is then meant
    // for the second level.
    for (const auto& detail : result["data"]["score"]["details"].GetObject())
        members.push_back(std::string("/score/details/") + detail.name.GetString());
    forge("/stageclear", members);
    clearLevel("level_button_002");

    rapidjson::Document save;
    save.Parse(servers.journal.last("/initsave")->answered);
    for (const char* member :
         {"/ads_draw_status/100/cont_cd", "/summary/buy_cnt", "/summary/level", "/summary/stamina_cd"})
        rapidjson::Pointer(std::string("/data/save") + member).Set(save, GetParam());
    const auto json = engine::Json::parse(outside::toJson(save));
    outside::JsonObject login;
    std::string token;
    DataManager::getInstance()->getFormalToken(token);
    // The token of the running session goes back in unchanged, which leaves stime as the one
    // extreme number in this login.
    login("token", token);
    login("stime", GetParam());
    Homepage::beginSession(1, *engine::Json::parse(outside::toJson(login)));
    ASSERT_TRUE(NetworkDataHelper::parseSaveInHttpResponse(json->get("data").find("save")));
    // Planned after the save has been taken in, so that the tasks meet its extreme numbers.
    GameTaskUtils::addGameTaskPlane(GameTaskSource::GoldShop, 1);
    GameTaskUtils::addGameTaskPlane(GameTaskSource::PlayerLevel, 1);
    // The time must be strictly later after two seconds, so one that stands still at either end of
    // the range fails.
    const int before = ScheduleManager::getServerTime();
    player.wait(2);
    EXPECT_GT(ScheduleManager::getServerTime(), before);
}

// At 2147483647 adding one overflows; at -2147483648 taking one away does, and so does a change of
// sign.
INSTANTIATE_TEST_SUITE_P(Ends, Numbers,
                         testing::Values(std::numeric_limits<int>::max(), std::numeric_limits<int>::min()));

} // namespace
