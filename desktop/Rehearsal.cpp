#include "desktop/Rehearsal.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/SceneTable.h"
#include "Classes/game/scene/title/Homepage.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "config/Settings.h"
#include "engine/data/Json.h"
#include "outside/server/GameServer.h"

#include <fstream>

namespace {

// What a scene is opened with. Those that need a command can only begin with a row here.
struct Opening {
    int commandType = 0;
    int usual = 0; // chapter, level or what else the command names
    SceneEnterCommand* (*command)(int number) = nullptr;
};
const Opening openings[] = {
    {1, 1, [](int chapter) -> SceneEnterCommand* { return ChapterMapCommand::create(0, chapter, 0); }},
    {2, 101, [](int level) -> SceneEnterCommand* { return DialogueCommand::create(1, level); }},
    {4, 101,
     [](int level) -> SceneEnterCommand* {
         return RoomCommand::create({.taskId = level, .clothesSet = ClothesSet::getDefaultSet()});
     }},
    {18, 0, [](int mode) -> SceneEnterCommand* { return OpeningCommand::create(mode); }},
};

const Opening* openingOf(const SceneRow& row)
{
    const auto* found = std::ranges::find(openings, row.commandTypes[0], &Opening::commandType);
    return found == std::end(openings) ? nullptr : found;
}

bool canBegin(const SceneRow& row)
{
    return row.create && row.number != GameNumber::Homepage && (!row.commandTypes[0] || openingOf(row));
}

std::vector<GameNumber> scenes()
{
    std::vector<GameNumber> all;
    for (int number = 1; sceneRow(GameNumber{number}).number != GameNumber::None; ++number)
        if (canBegin(sceneRow(GameNumber{number}))) all.push_back(GameNumber{number});
    return all;
}

GameNumber numberOf(const std::string& scene)
{
    if (scene.empty()) return GameNumber::ChapterMap;
    const auto all = scenes();
    const auto found = std::ranges::find(all, scene.substr(0, scene.find(':')), sceneName);
    return found == all.end() ? GameNumber::None : *found;
}

bool read(const std::string& file, outside::Player& player)
{
    std::ifstream stream(file, std::ios::binary);
    const std::string text{std::istreambuf_iterator<char>(stream), {}};
    rapidjson::Document document;
    document.Parse(text);
    if (document.HasParseError() || !document.IsObject()) return false;

    const outside::Json* save = &document;
    if (const auto players = document.FindMember("players"); players != document.MemberEnd()) {
        if (!players->value.IsObject() || players->value.ObjectEmpty()) return false;
        save = &players->value.MemberBegin()->value;
    }
    const int code = player.code;
    const std::map<int, int> items = player.items;
    const bool good = outside::readJson(*save, player);
    player.code = code;
    player.hasSave = true;
    player.items.insert(items.begin(), items.end());
    return good;
}

// Makes a player at the server and brings her on stage.
class Entrance : public PBase {
public:
    bool init(Rehearsal rehearsal, outside::GameServer* server)
    {
        rehearsal_ = std::move(rehearsal);
        server_ = server;
        return PBase::init();
    }
    GameNumber getGameNumber() const override { return GameNumber::None; }

    void onEntered() override
    {
        PBase::onEntered();
        outside::JsonObject login;
        server_->change([&](outside::World& world) {
            outside::Player* player = world.addPlayer();
            login("code", code_ = player->code);
            login("token", world.openSession(*player));
        });
        login("stime", server_->now());
        constexpr int byDevice = 1;
        Homepage::beginSession(byDevice, *Json::parse(outside::toJson(login)));
        NetworkHelper::s_server = settings().addresses.gameServer;
        ItemDataManager::getInstance()->initConfigData();
        ItemDataManager::getInstance()->needLoadConfigData = false;
        NetworkDataHelper::initSave("", 1, 1, 1, 1, whileShown([this](int, const Json*) { dress(); }));
    }

private:
    void dress()
    {
        if (!rehearsal_.save.empty())
            server_->change([this](outside::World& world) { read(rehearsal_.save, world.players.at(code_)); });
        NetworkDataHelper::getSave(whileShown([this](int, const Json* data) {
            if (data && NetworkDataHelper::parseSaveInHttpResponse(data->find("save"))) begin();
        }));
    }

    void begin()
    {
        ScheduleManager::getInstance()->startBackgroundUpdate();
        const GameNumber scene = numberOf(rehearsal_.scene);
        SceneManager* stage = SceneManager::getInstance();
        if (scene != GameNumber::ChapterMap) // which is where the way back leads
            stage->pushScene(GameNumber::ChapterMap, ChapterMapCommand::create(0, 1, 0));
        const Opening* opening = openingOf(sceneRow(scene));
        const std::size_t colon = rehearsal_.scene.find(':');
        const int number = colon == std::string::npos ? 0 : std::atoi(rehearsal_.scene.c_str() + colon + 1);
        stage->pushScene(scene, opening ? opening->command(number ? number : opening->usual) : nullptr);
        stage->showTopEntryScene(true);
    }

    Rehearsal rehearsal_;
    outside::GameServer* server_ = nullptr;
    int code_ = 0;
};

} // namespace

std::string Rehearsal::objection() const
{
    outside::Player player;
    if (!save.empty() && !read(save, player)) return save + " is no save.";
    if (numberOf(scene) != GameNumber::None) return {};
    std::string text = "Scenes to begin with:";
    for (const GameNumber number : scenes()) text += ' ' + sceneName(number);
    return text;
}

PBase* Rehearsal::entrance(outside::GameServer& server) const { return create<Entrance>(*this, &server); }
