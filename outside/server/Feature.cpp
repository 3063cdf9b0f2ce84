/*
 * Builds the list of features from the rows of Features.def and brings a player up to the present
 * day.
 */
#include "outside/server/Feature.h"

#include "outside/server/Rules.h"

#include <utility>

namespace outside {

// The rows are read twice: here each becomes a declaration, in features() a call of that function.
#define FEATURE(word) Feature word##Feature();
#include "outside/server/Features.def"
#undef FEATURE

std::span<const Feature> features()
{
    static const Feature all[] = {
#define FEATURE(word) word##Feature(),
#include "outside/server/Features.def"
#undef FEATURE
    };
    return all;
}

void Members::writeJson(JsonWriter& to) const
{
    to.StartObject();
    for (const auto& [name, json] : members_) {
        outside::writeJson(to, name);
        // The values are JSON already and go out as they are.
        to.RawValue(json.data(), json.size(), rapidjson::kObjectType);
    }
    to.EndObject();
}

void refresh(Call& call, Player& player)
{
    if (!player.hasSave) return;
    // The arguments are evaluated before the hooks run, so these find the new day in player.day
    // and get the former one as an argument.
    player.regainStamina(call.now);
    // A clock that is set back gives no day twice.
    if (const int64_t today = dayOf(call.now); today > player.day)
        tellFeatures(&Feature::newDay, call, player, std::exchange(player.day, today));
}

} // namespace outside
