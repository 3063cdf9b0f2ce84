#pragma once

#include "events/EventRequest.h"
#include "framework/Singleton.h"

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

namespace engine {
class Json;
} // namespace engine
class ClothesSet;
struct BossTemplate;
struct LevelResultRecord;

// A boss, and how the player stands with it.
struct WorldBossInfo {
    enum State : int { Waiting = 0, Fighting = 1, Beaten = 2 };

    int bossId = 0; // also of its level and its stories
    int state = Waiting;
    int64_t attackHp = 0; // the damage of all players
    int totalScore = 0;
    int curThemesId = 0; // the row of LevelScoreTemplate that judges her next attack
    int bestScore = 0;
    int rank = 0;     // 0: none; see BossRules.h
    int isReward = 0; // 1: claimed
    int cdTime = 0;   // seconds from `lastTime` on
    int lastTime = 0; // of her last attack
    int adNum = 0;    // videos that she has watched

    const BossTemplate& bossTemplate() const;
    // Seconds until she may attack again; 0 also for a boss that isn't being fought.
    int cooldown() const;
    bool hasRewardWaiting() const { return state == Beaten && rank > 0 && isReward == 0; }
    // The part of Dialogue that it tells now, if the player hasn't heard that yet; else 0.
    int unheardStory() const;
    // For a rank beyond the places: "Top 20%", "20%~50%".
    std::string bandText() const;
};

struct WorldBossRank {
    int rank = 0;
    std::string name;
    int level = 0;
    int score = 0;
};

// The bosses that all players of the server fight together. A refused request shows an error tip and changes nothing.
// An index is a place in `bossList`; a request for one that isn't there isn't sent.
class WorldBossModel : public AccountModel<WorldBossModel> {
public:
    std::vector<WorldBossInfo> bossList;
    // Of the attack that the boss scene has yet to show; 0 for none.
    int lastAttackBossId = 0, lastAttackScore = 0;

    // Null outside the list.
    const WorldBossInfo* bossAt(int index) const;
    // -1 for one that isn't listed.
    int indexOf(int bossId) const;
    // The first one stands in for one that isn't listed. Null when there is none at all.
    const WorldBossInfo* findBoss(int bossId) const;

    static std::vector<ItemCount> getBossAward(int rewardKey);

    // The answer leads to the boss scene, through a story that is new; a dressing room or a result is left for it.
    // `onFailed` also runs when the screen has gone: wrap it in whileShown().
    void sendGetInfo(std::function<void()> onFailed = {});
    // While such an event runs: whether a reward waits. It becomes the event's progress.
    static void sendGetBossRewardStatus();
    // "EVENT_WORLDBOSS_ONGETRANK" with a std::vector<WorldBossRank>
    void sendGetRank(int index);
    // "EVENT_WORLDBOSS_ONGETAWARD"
    void sendGetAward(int index);
    // "EVENT_WORLDBOSS_ONWATCHAD"
    void sendWatchAd(int index, int cdtime);
    // "EVENT_WORLDBOSS_ONREFRESH"
    void sendRefreshCD(int index);
    // "EVENT_WORLDBOSS_ONGETBEST" with a ClothesSet
    void sendGetBossBestClothesSet(int bossId, int themeId);
    // The result takes the dressing room's place. "EVENT_WORLDBOSS_DIE" when others were quicker.
    void sendAttackBoss(int bossId, int themeId, const ClothesSet& outfit);

private:
    // Null for one that has left the list.
    WorldBossInfo* listedBoss(int bossId);
    // A question about the event whose bosses are listed.
    void ask(const std::string& path, engine::ValueMap parameters, GameErrorCode error,
             std::function<void(const engine::Json& reply)> onAnswer) const;
    using Booking = std::function<void(WorldBossInfo& boss, const engine::Json& reply)>;
    void makeBossDeal(int index, const std::string& path, engine::ValueMap parameters, Booking book, Deal deal,
                      const NetworkData& options = {});
    void showBossScene() const;
    void bookAttack(const engine::Json& reply, LevelResultRecord& result, Receipt& receipt);

    int event_ = 0; // whose bosses are listed
};
