#pragma once

#include "Classes/game/util/items/DressType.h"
#include "Classes/game/util/levels/Scorer.h"

#include <map>
#include <string>

// Why a look failed.
struct FScoreDetail {
    enum Kind {
        Unknown = 0,
        NoReason = 1,
        Slot = 2,
        TwoSlots = 3,
        NoReasonGiven = 4,
        Style = 5,
        SlotNeeds = 6,
        SlotForbids = 7,
        Item = 8,
        StyleForbidden = 9,
    };
    int kind = Unknown;
    DressType slot{}, secondSlot{};
    std::string text, secondText; // names of styles or of demands
    int itemId = 0;
    int number = 0;

    bool operator==(const FScoreDetail&) const = default;
};

// How the server judged an outfit.
struct DressUpScore {
    int total = 0;
    int additions = 0; // bonus points of the makeover event
    ScoreRank rank = ScoreRank::None;
    std::map<std::string, int> points; // by the name of what was judged
    FScoreDetail failDetail;           // for rank F

    bool operator==(const DressUpScore&) const = default;
};

// What an outfit has earned.
struct EarnedItem {
    int itemId = 0;
    int count = 0;
    bool isNew = false; // the player had none of it

    bool operator==(const EarnedItem&) const = default;
};
