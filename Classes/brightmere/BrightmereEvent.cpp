/*
 * Collects an event's data and writes it as a JSON object. Parameters by place, named members and
 * properties are kept apart until printing, when the player's levels, the time and a sequence
 * number are added. The result therefore describes the moment of printing, and printing the same
 * event twice gives two different numbers.
 */
#include "Classes/brightmere/BrightmereEvent.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/state/GameQuestions.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/data/Json.h"

using engine::jsonMember;

namespace {

constexpr std::size_t MostParameters = 8;
constexpr int LastSequenceNumber = 1'000'000;

int nextSequenceNumber()
{
    static int number = 0;
    // Runs from 1 to 1,000,000 and then starts at 1 again, as 1,000,000 % 1,000,000 + 1 is 1; 0 is
    // not given out.
    number = number % LastSequenceNumber + 1;
    return number;
}

// The partner keeps some names for itself and wants them marked.
std::string written(const std::string& action)
{
    const bool reserved = action == "install" || action == "login" || action == "pay" || action == "damnit";
    return reserved ? "$" + action : action;
}

// These carry the player's place in the advanced chapters last, all others first.
bool endsWithLevel(const std::string& action)
{
    return action == "rewardedVideo" || action == "interstitial" || action == "sessionRecord";
}

int64_t timeNow()
{
    // Until the server's time is known, the device's clock stands in, also in seconds.
    const int64_t serverTime = ScheduleManager::knownServerTime();
    return serverTime > 0 ? serverTime : engine::Clock::seconds();
}

} // namespace

BrightmereEvent::BrightmereEvent(std::string action, engine::ValueList parameters) : action_(std::move(action))
{
    for (const engine::Value& parameter : parameters) addParam(parameter);
}

void BrightmereEvent::addParam_Tidal(std::string key, std::string value)
{
    // These become members of the event itself, beside "$action", whereas properties go into the
    // nested "$props".
    named_.emplace_back(std::move(key), std::move(value));
}

void BrightmereEvent::addPropParam_Tidal(std::string key, std::string value)
{
    properties_.emplace_back(std::move(key), std::move(value));
}

std::string BrightmereEvent::printInJsonFormat_Tidal() const
{
    const GameQuestions& game = GameQuestions::get();
    std::string json = '{' + jsonMember("$action", written(action_));
    json += ",\"level\":" + BrightmereHelper::brightmereLevel(game.highestLevelCleared());
    json += ",\"$seq\":" + std::to_string(nextSequenceNumber());
    if (!properties_.empty()) {
        std::string properties;
        for (const auto& [key, value] : properties_)
            properties += (properties.empty() ? "" : ",") + jsonMember(key, value);
        json += ",\"$props\":{" + properties + '}';
    }
    json += ",\"$time\":" + std::to_string(timeNow());
    for (const auto& [key, value] : named_) json += ',' + jsonMember(key, value);

    // A copy, because the level is added for this printing only and the event must stay as it was.
    std::vector<std::string> places = parameters_;
    // With parameters a and b, most actions give the level as "v1", a as "v2" and b as "v3"; a
    // "rewardedVideo" gives a, b and then the level. The comparison uses the action without its
    // "$".
    places.insert(endsWithLevel(action_) ? places.end() : places.begin(),
                  BrightmereHelper::brightmereLevel(game.highestAdvancedLevelCleared()));
    for (std::size_t i = 0; i < places.size(); ++i) json += ',' + jsonMember("v" + std::to_string(i + 1), places[i]);
    // Counts the caller's parameters without the added level, so "v9" can occur. Going over is
    // reported, but the event is still written in full.
    if (parameters_.size() > MostParameters) engine::Log::assertionFailed(__FILE__, __func__, __LINE__);
    return json + '}';
}
