#pragma once

#include "Classes/game/util/state/Singleton.h"

#include <map>

namespace engine {
class Json;
} // namespace engine

// The events of the lookbook that players sponsor, enter and vote in.
class LBEventModel : public AccountModel<LBEventModel> {
public:
    int createCount = 0, enterCount = 0; // events sponsored and entered this week
    int countResetTime = 0;              // when both begin anew
    std::map<int, int> voteCounts;       // votes used in each event; -1 where none is offered

    void readSave(const engine::Json& save);
    // A week that is over begins anew.
    void updateWeek(int now);
};
