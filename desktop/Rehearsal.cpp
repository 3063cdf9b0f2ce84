/*
 * Brings a prepared player into a chosen scene. objection() checks the save and the scene's name
 * beforehand. Then entrance() makes a PBase that does the rest in a chain, since two of its steps
 * wait for an answer of the server: onEntered() turns the clock, makes the player and logs her in,
 * dress() changes her record at the server and fetches it again, and begin() pushes the scenes.
 * The scene's text, such as "Room:103", is taken apart anew wherever its name or number is needed.
 */
#include "desktop/Rehearsal.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/SceneTable.h"
#include "Classes/game/scene/title/Homepage.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/purchases/IapManager.h"
#include "config/Settings.h"
#include "config/tables/Events.h"
#include "config/tables/Levels.h"
#include "desktop/EventDialogRehearsal.h"
#include "desktop/Openings.h"
#include "engine/data/Json.h"
#include "outside/server/GameServer.h"
#include "outside/server/Guides.h"
#include "outside/server/Progress.h"
#include "outside/server/Rules.h"

#include <filesystem>
#include <fstream>
#include <sstream>

namespace {

bool isEventDialog(const std::string& scene)
{
    // Without a colon find() gives npos, and substr() then takes the whole text.
    return scene.substr(0, scene.find(':')) == event_dialog_rehearsal::Name;
}

GameNumber numberOf(const std::string& scene)
{
    // The event dialog lies over the map, so for the stage it counts as the map. None is left for
    // names that openings::scenes() doesn't have.
    if (scene.empty() || isEventDialog(scene)) return GameNumber::ChapterMap;
    const auto all = openings::scenes();
    const auto found = std::ranges::find(all, scene.substr(0, scene.find(':')), openings::nameOf);
    return found == all.end() ? GameNumber::None : *found;
}

// The first player with an account. It is read from a copy, for the game may be running on it.
std::string playerInProgress(const std::string& file)
{
    namespace fs = std::filesystem;
    const fs::path folder = newTemporaryFolder();
    std::error_code error;
    // SQLite may keep the latest changes in the "-wal" file alone, so that is copied along with
    // the database. Often there is none, which is why errors are passed over.
    for (const std::string ending : {"", "-wal"}) fs::copy_file(file + ending, folder / ("players.db" + ending), error);
    const outside::World world = outside::Progress(folder / "players.db").open();
    fs::remove_all(folder, error);
    if (world.accounts.empty()) return {};
    // Of several accounts, the one with the lowest player key is taken.
    return outside::toJson(world.players.at(std::ranges::min(world.accounts | std::views::values)));
}

std::string textOfSave(const std::string& file)
{
    std::ostringstream text;
    // A file that can't be opened leaves the text empty, which read() then refuses as JSON.
    text << std::ifstream(file, std::ios::binary).rdbuf();
    return text.view().starts_with("SQLite format") ? playerInProgress(file) : text.str();
}

// Deeper than this no save is, and what reads it calls itself for each level.
bool isFlat(const outside::Json& json, int levelsLeft = 32)
{
    // Each step inwards uses up one level: the document has 32, its members 31. At 0 an array or
    // object passes only if it is empty.
    const auto fits = [=](const outside::Json& part) { return levelsLeft > 0 && isFlat(part, levelsLeft - 1); };
    if (json.IsArray()) return std::all_of(json.Begin(), json.End(), fits);
    return !json.IsObject() ||
           std::all_of(json.MemberBegin(), json.MemberEnd(), [&](const auto& member) { return fits(member.value); });
}

bool read(const std::string& file, outside::Player& player)
{
    rapidjson::Document document;
    // The iterative parser needs no deeper call stack for deeper nesting. So the document can be
    // parsed first and measured by isFlat() before readJson() goes into it.
    document.Parse<rapidjson::kParseIterativeFlag>(textOfSave(file));
    if (document.HasParseError() || !document.IsObject() || !isFlat(document)) return false;

    const outside::Json* save = &document;
    // A progress file has its players under "players", and the first of them is read. Without that
    // member the whole document is taken for one player.
    if (const auto players = document.FindMember("players"); players != document.MemberEnd()) {
        if (!players->value.IsObject() || players->value.ObjectEmpty()) return false;
        save = &players->value.MemberBegin()->value;
    }
    // The code must survive the save, since the server's world finds this player by it.
    const int code = player.code;
    const std::map<int, int> items = player.items;
    const bool good = outside::readJson(*save, player);
    player.code = code;
    player.hasSave = true;
    // insert() leaves existing keys alone: an item that the save names keeps the save's count, and
    // one that it doesn't name comes back with the count from before.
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
        // The clock comes first, so that the new player, her session and the time in the login
        // answer all belong to the shifted day.
        turnClock();
        outside::JsonObject login;
        server_->change([&](outside::World& world) {
            outside::Player* player = world.addPlayer();
            // Kept for dress(), which runs later in another change() and has to find the player
            // again.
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
    // 103 of "Room:103"; 0 without one.
    int namedNumber() const
    {
        const std::size_t colon = rehearsal_.scene.find(':');
        return colon == std::string::npos ? 0 : std::atoi(rehearsal_.scene.c_str() + colon + 1);
    }

    // To a day on which there is something to see.
    void turnClock()
    {
        int64_t seconds = isEventDialog(rehearsal_.scene) ? event_dialog_rehearsal::Day * outside::secondsADay : 0;
        // Aims at one hour after the event's start. If it starts at 10,000 and now is 4,000, the
        // shift is 9,600 seconds. For an event that began longer ago the result is 0, as the clock
        // is not turned back. This replaces the shift for the dialog.
        if (const ActivityTemplate* event = ActivityTemplate::find(namedNumber()))
            seconds = std::max<int64_t>(0, outside::secondsOf(event->StartTime) + 3600 - server_->now());
        server_->shiftClock(seconds);
    }

    void dress()
    {
        // The order decides who wins: the save is read over the furnishing and the guide stage,
        // and the levels after it fill only gaps.
        server_->change([this, now = server_->now()](outside::World& world) {
            outside::Player& player = world.players.at(code_);
            if (isEventDialog(rehearsal_.scene)) event_dialog_rehearsal::furnish(player, now);
            player.guideStage = outside::AfterAllGuides; // unless the save says otherwise
            if (!rehearsal_.save.empty()) read(rehearsal_.save, player);
            // The server judges only levels that she has reached.
            if (!LevelScoreTemplate::find(namedNumber())) return;
            // For "Room:103" each level with an id below 103 gets a record, unless she has one
            // already.
            for (const LevelScoreTemplate& level : LevelScoreTemplate::all())
                if (level.id() < namedNumber())
                    player.levels.try_emplace(level.id(), outside::LevelRecord{1, outside::S});
        });
        // The changes were made at the server alone, so the game has to fetch the save again
        // before it begins.
        NetworkDataHelper::getSave(whileShown([this](int, const Json* data) {
            if (data && NetworkDataHelper::parseSaveInHttpResponse(data->find("save"))) begin();
        }));
    }

    void begin()
    {
        ScheduleManager::getInstance()->startBackgroundUpdate();
        IapManager::getInstance()->start();
        IapManager::getInstance()->onMapShown(); // purchases wait for the map, which may never come
        const GameNumber scene = numberOf(rehearsal_.scene);
        SceneManager* stage = SceneManager::getInstance();
        if (scene != GameNumber::ChapterMap) // which is where the way back leads
            stage->pushScene(GameNumber::ChapterMap, ChapterMapCommand::create({.chapter = 1}));
        // After "ActivityDialog:" the number is an event, which the map would take for a chapter.
        // 0 gives it the usual chapter instead.
        const int number = isEventDialog(rehearsal_.scene) ? 0 : namedNumber();
        stage->pushScene(scene, openings::commandFor(scene, number));
        stage->showTopEntryScene(true);
        if (isEventDialog(rehearsal_.scene)) event_dialog_rehearsal::openOnMap(namedNumber());
    }

    Rehearsal rehearsal_;
    outside::GameServer* server_ = nullptr;
    int code_ = 0;
};

} // namespace

std::string newTemporaryFolder()
{
    // mkdtemp() writes the name it has chosen over the six X in place, hence the second string
    // that can be changed.
    const std::string pattern = std::filesystem::temp_directory_path() / "ribbon-lane-XXXXXX";
    std::string path = pattern;
    return (mkdtemp(path.data()) ? path : pattern) + '/';
}

std::string Rehearsal::objection() const
{
    outside::Player player;
    // Read into a player who is thrown away, just to learn whether it works. dress() reads the
    // file again and doesn't look at the result.
    if (!save.empty() && !read(save, player)) return save + " is no save.";
    if (numberOf(scene) != GameNumber::None) return {};
    std::string text = "Scenes to begin with:";
    for (const GameNumber number : openings::scenes()) text.append(" ").append(openings::nameOf(number));
    return text + ' ' + event_dialog_rehearsal::Name;
}

bool Rehearsal::isOnStage() const
{
    // For the event dialog this is true as soon as the map stands, which may be before the dialog
    // has opened.
    return PBase::getInstance() && PBase::getInstance()->getGameNumber() == numberOf(scene);
}

PBase* Rehearsal::entrance(outside::GameServer& server) const { return create<Entrance>(*this, &server); }
