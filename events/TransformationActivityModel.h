#pragma once

#include "Classes/game/util/items/ClothesSet.h"
#include "events/ActivityAwardInfo.h"
#include "framework/Singleton.h"

#include <functional>
#include <optional>

struct ActivityTemplate;
namespace engine {
class Json;
}

// The makeover event: players dress somebody for the theme of the moment, and their scores add up.
class TransformationActivityModel : public AccountModel<TransformationActivityModel> {
public:
    int totalScore = 0;
    int curThemes = 0; // a row of ChangeTemplate, and the level by which outfits are scored
    int bestScore = 0;
    int times = 0;          // attempts left
    ClothesSet collocation; // the outfit that the server keeps

    // With the flag on, the screen waits, and "EVENT_TRANSFORMATION_REFRESHVIEW" says that the answer is there.
    void sendGetInfo(bool refreshView, std::function<void()> then = {});
    // There may be other attempts and another theme than it knows of: asks for them, unless the event is over.
    void askAgain(std::function<void()> then = {});
    // False when a new day may have come since the last answer.
    bool isOfToday() const;
    // One more attempt, for diamonds. The same event tells of it.
    void sendBuyTimes(const ActivityTemplate& event);
    // From the dressing room, whose place the result takes. The fields learn of it with the next sendGetInfo().
    void sendAttack(const ClothesSet& outfit);

    // The first tier that lies above the total; none beyond the last.
    std::optional<ActivityAwardInfo> nextReward(const ActivityTemplate& event) const;

private:
    void reportAttack(int score) const;

    int answeredAt_ = 0;
};
