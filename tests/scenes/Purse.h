/*
 * Answers the game's questions about item counts from a map for as long as the object lives; an
 * item missing from the map counts as zero.
 */
#pragma once

#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/state/GameQuestions.h"

#include <map>

// A player with these items.
class Purse : public GameQuestions {
public:
    Purse() { answerWith(this); }
    ~Purse() override { answerWith(nullptr); }
    int itemCount(int itemId) const override
    {
        const auto found = counts.find(itemId);
        return found == counts.end() ? 0 : found->second;
    }

    std::map<int, int> counts;
};
