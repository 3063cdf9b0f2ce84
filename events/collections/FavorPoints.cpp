/*
 * Reckons a neighbour's favour against the tiers of the event, sends gifts to the server and tells
 * which episodes can be played. The points lie in the activity data under MainCounter; only the
 * booking of a granted gift writes them here. Tiers must be sorted by rising tokenCount, because
 * the last one is taken as the goal and each is measured from the one before.
 */
#include "events/collections/FavorPoints.h"

#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/levels/Scorer.h"
#include "Classes/game/util/net/Deal.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/EventRules.h"
#include "config/tables/Events.h"
#include "engine/core/Events.h"
#include "engine/data/Json.h"
#include "events/ActivityHelper.h"

#include <algorithm>

namespace favor_points {

namespace {

using engine::Events;

ActivityData& progress() { return GameManager::getInstance()->activityData; }
int pointsOf(const ActivityTemplate& event)
{
    return progress().getActivityPlane(event.id(), event_rules::MainCounter);
}

// 0 means that nothing is left to give for: the last tier is reached, or there are no tiers.
int pointsNeeded(const ActivityTemplate& event)
{
    const std::vector<event_rules::Slot> tiers = event_rules::slotsOf(event);
    return tiers.empty() ? 0 : std::max(0, tiers.back().tokenCount - pointsOf(event));
}

void say(const char* text) { Events::get().dispatch("EVENT_SHOW_TEXTTIPS", TextHelper::translateEntryById(text)); }

} // namespace

void sendGifts(const ActivityTemplate& event, std::function<void(int points)> onGained, int atMost)
{
    const int gifts = owned(event.TokenType);
    if (!ActivityHelper::isOpen(&event)) return say(texts::EventIsOver);
    if (gifts < 1) return say("2516");
    if (pointsNeeded(event) == 0) return say("401001");
    // Rounds up to whole gifts. With 25 points needed at 10 a gift, 24 / 10 + 1 = 3; with 20
    // needed, 19 / 10 + 1 = 2. A missing or zero value in Para counts as 1, which avoids a
    // division by zero.
    const int count = std::min({gifts, atMost, (pointsNeeded(event) - 1) / std::max(1, leadingInt(event.Para)) + 1});

    const auto send = [id = event.id(), count](ReplyCallback reply) {
        NetworkDataHelper::onSendGiftByFavorPointActivity(id, count, std::move(reply));
    };
    // Carries the points from `book` to `onGranted`, and is shared because both run after this
    // function has returned.
    const auto gained = std::make_shared<int>();
    const auto book = [id = event.id(), gained](const engine::Json& reply, Receipt&) {
        const ActivityTemplate& row = ActivityTemplate::get(id);
        *gained = bounded::amount(reply.getInt("like_num"));
        // What is still needed is read again at the reply, and the points stop at the last tier:
        // 30 gained with 25 needed adds 25.
        progress().setActivityPlane(id, pointsOf(row) + std::min(*gained, pointsNeeded(row)), event_rules::MainCounter);
    };
    makeDeal({.send = send,
              .price = {{event.TokenType, count}},
              .onRefused = [](int, const engine::Json*) { return say(texts::DidNotWork), true; },
              .book = book,
              .report = announcing("EVENT_GETACTIVITYREWARD"),
              .onGranted =
                  [gained, onGained = std::move(onGained)](const Receipt&) {
                      if (onGained) onGained(*gained);
                  }});
}

float barPercentage(const ActivityTemplate& event)
{
    const std::vector<event_rules::Slot> tiers = event_rules::slotsOf(event);
    const int points = pointsOf(event);
    float steps = 0;
    // Each tier adds a full step or the part covered since the former one. With tiers at 10, 30
    // and 60, 20 points make 1 + 10 / 20 + 0 = 1.5 steps of 3, so 50. The divisor can't be 0, as
    // points lie between the two tiers there.
    for (int former = 0; const event_rules::Slot& tier : tiers) {
        if (points >= tier.tokenCount)
            steps += 1;
        else if (points > former)
            steps += static_cast<float>(points - former) / static_cast<float>(tier.tokenCount - former);
        former = tier.tokenCount;
    }
    return tiers.empty() ? 0 : 100 * steps / static_cast<float>(tiers.size());
}

std::vector<Episode> episodesOf(int activityId)
{
    const int chapter = chapterOf(activityId);
    std::vector<Episode> episodes;
    bool hasUncleared = false;
    for (int number = 1; number <= ActivityChapterTemplate::get(chapter).levelcount; ++number) {
        const int taskId = chapter * 100 + number;
        const ScoreRank rank = GameManager::bestRank(taskId);
        // The exchange runs only for a level without a rank above F, and gives true just the first
        // time. Cleared, uncleared, uncleared thus becomes open, open, closed. A level that was
        // tried and ended with F takes that one place too, but isn't new.
        const bool isOpen = rank > ScoreRank::F || !std::exchange(hasUncleared, true);
        episodes.push_back({taskId, isOpen, isOpen && rank == ScoreRank::None});
    }
    return episodes;
}

} // namespace favor_points
