/*
 * Plays a list of days against the local servers and checks what each errand brought. live starts
 * a new game or wakes up on a kept morning, then takes each day's errands through run, notes which
 * kinds of events were open, and sleeps into the next day. The journal of the servers shows what
 * was granted, and the clock is moved while the game is closed. expectNothingWasLeftOut compares
 * what live gathered, so it belongs after it.
 */
#include "tests/road/life/Life.h"

#include "Classes/game/scene/map/HubFeatures.h"
#include "Classes/game/scene/map/SideButtons.h"
#include "config/tables/Events.h"
#include "engine/core/Clock.h"
#include "engine/core/Director.h"
#include "events/ActivityHelper.h"
#include "outside/server/Progress.h"
#include "outside/server/Rules.h"
#include "tests/support/Sight.h"
#include "tests/support/Wish.h"

#include <filesystem>
#include <fstream>
#include <ranges>
#include <sstream>

namespace {

using namespace std::string_literals;

constexpr int Hour = 3600;

std::filesystem::path morningOf(int day) { return "build/life/" + std::to_string(day); }

int firstDay() { return wishedNumber("LIFE_DAY").value_or(1); }

bool isGranted(const outside::Journal::Entry& entry)
{
    // Text that isn't JSON leaves the document null, so it counts as refused. A reply of
    // {"data":{"rt":0}} is granted, one with rt 1 is not. The checks stand in this order because
    // RapidJSON looks up members in objects only.
    rapidjson::Document reply;
    reply.Parse(entry.answered);
    return reply.IsObject() && reply.HasMember("data") && reply["data"]["rt"] == 0;
}

} // namespace

void Life::live(const std::vector<Day>& days)
{
    int day = firstDay();
    ASSERT_TRUE(day > 1 ? wakeUpOn(day) : begin());
    for (const Day& today : days | std::views::drop(day - 1)) {
        SCOPED_TRACE("day " + std::to_string(day) + ", " + today.name);
        for (const Errand& errand : today.errands) ASSERT_TRUE(run(errand));
        for (const int event : ActivityHelper::getOpenActivitys())
            kindsThatRan_.insert(ActivityTemplate::get(event).ActivityType);
        ASSERT_TRUE(sleep(today.nights));
        ++day;
        // The day has been counted up already, so after the fourth day's sleep the folder is 5,
        // which is what LIFE_DAY=5 looks for.
        if (std::getenv("LIFE_DAY")) keepMorning(day);
    }
}

void Life::expectNothingWasLeftOut() const
{
    // A life begun later lacks the doors and events of the days before, so the sets can't be
    // compared.
    if (firstDay() > 1) return;
    EXPECT_EQ(kindsOfEvents, kindsThatRan_);
    const auto opened = [this](const std::string& door) { return she.touchedOnMap().contains(door); };
    for (const HubFeature& feature : hubFeatures()) EXPECT_TRUE(opened(feature.button)) << feature.button;
    for (const SideButton& button : sideButtons()) EXPECT_TRUE(opened(button.name + "_button"s)) << button.name;
}

bool Life::run(const Errand& errand)
{
    SCOPED_TRACE(errand.paths);
    // Cleared so that a grant from an earlier errand can't stand for this one.
    servers.journal.clear();
    const bool isDone = std::ranges::all_of(errand.steps, [this](const Step& step) { return step.take(*this); });
    std::istringstream paths(errand.paths);
    for (std::string path; isDone && paths >> path;)
        EXPECT_TRUE(player.waitUntil([&] { return grants(path); }, 40))
            << path << " isn't granted in " << Sight().place() << testing::PrintToString(player.texts());
    player.wait(1);
    if (!she.goHome()) return false;
    expectBooksBalance();
    return true;
}

bool Life::grants(const std::string& path) const
{
    // One grant is enough: a refusal followed by a granted second try passes. With no entry yet
    // this is false, and run goes on waiting.
    return std::ranges::any_of(servers.journal.entries(path), isGranted);
}

// --- coming and going ---

void Life::launch()
{
    player.start(std::make_unique<GameApplication>());
    Director::get().setFrameInterval(1 / 20.f); // a slow phone, so that its days cost less
}

bool Life::begin()
{
    launch();
    player.waitFor("play_btn", 40);
    player.tap("play_btn");
    player.tap("confirm_btn");
    return she.reaches(GameNumber::ChapterMap);
}

bool Life::start()
{
    launch();
    player.waitFor("notice_close", 40);
    player.tap("notice_close");
    player.wait(1);
    player.tap("start_label");
    return she.reaches(GameNumber::ChapterMap) && she.clearScreen();
}

bool Life::comeBackAfter(int64_t seconds)
{
    endGame(player);
    Clock::advance(static_cast<double>(seconds));
    return start();
}

// In the evening the books balance, and so they do after a new start.
bool Life::sleep(int nights)
{
    if (!comeBackAfter(60)) return false;
    expectBooksBalance();
    // The rest of today, the further nights and one hour: for nights = 3 that is the rest of today
    // + 172800 + 3600 seconds. The rest is measured after the first return, so the minute away is
    // already in it.
    return comeBackAfter(outside::secondsToNextDay(servers.game.now()) + (nights - 1) * 24 * Hour + Hour);
}

// --- mornings ---

void Life::keepMorning(int day)
{
    const std::filesystem::path folder = morningOf(day);
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    std::filesystem::copy(Files::get().writablePath(), folder / "phone", std::filesystem::copy_options::recursive);
    outside::Progress progress(folder / "players.db");
    progress.open();
    progress.replace(servers.game.snapshot().allRows());
    // Written last: wakeUpOn takes a missing or zero time for a morning that was not kept.
    std::ofstream(folder / "time") << Clock::milliseconds();
}

bool Life::wakeUpOn(int day)
{
    const std::filesystem::path folder = morningOf(day);
    int64_t time = 0;
    std::ifstream(folder / "time") >> time;
    if (!time) return false;
    // Clock, server and files are all put back before start, so that the game comes up in one and
    // the same moment.
    Clock::advance(static_cast<double>(time - Clock::milliseconds()) / 1000);
    servers.game.restore(outside::Progress(folder / "players.db").open());
    std::filesystem::copy(folder / "phone", Files::get().writablePath(),
                          std::filesystem::copy_options::recursive | std::filesystem::copy_options::overwrite_existing);
    UserDefaults::reload();
    return start();
}
