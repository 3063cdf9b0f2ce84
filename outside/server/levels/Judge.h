#pragma once

#include "outside/server/Player.h"

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

struct CompetitionLimitTemplate;
struct DressTemplate;

namespace outside {

// What the judges say of an outfit.
struct Verdict {
    int total = 0;
    std::map<std::string, int> points; // by style parameter, "A1" to "E2"
    int rank = F;
    std::string failReason; // "frs" of the reply, for rank F
};

// Leaves out what the player neither owns nor is lent.
Outfit ownedPart(const Outfit& outfit, const Player& player, int level);

// The level needs a row in LevelScoreTemplate.
Verdict judge(const Outfit& outfit, int level, int64_t now);

// --- what contests go by as well ---

// What a figure wears in the place of a dress, a top or a bottom.
bool isNoClothing(int item);
// Those, and the hair and the face that she has of her own.
bool isEverybodys(int item);
// A dress, or a top and a bottom.
bool isWhole(const Outfit& outfit);
// For the world boss and the makeover; contests have no limit.
bool hasTooManyAccessories(const Outfit& outfit);
// "A1" to "E2"
bool isStyleParameter(std::string_view code);
int pointsOf(const DressTemplate& item, std::string_view parameter);
// Among its styles, colours, types and materials.
bool hasTag(const DressTemplate& item, std::string_view tag);
bool countsFor(int item, const CompetitionLimitTemplate& requirement, int64_t now);
// A dress counts for two.
bool meets(const Outfit& outfit, const CompetitionLimitTemplate& requirement, int64_t now);

} // namespace outside
