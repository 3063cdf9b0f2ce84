#pragma once

#include "outside/server/Endpoint.h"

struct LevelRewardTemplate;

namespace outside {

struct Verdict;

// Gives the sender the row's gold and experience for an outfit, and what else it has brought, and replies with all that
// and with what the judges say.
void payVerdict(Call& call, const Verdict& verdict, const LevelRewardTemplate& rewards, Items items = {},
                int diamonds = 0);

} // namespace outside
