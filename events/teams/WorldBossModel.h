#pragma once

// The boss that all players of the server fight together.
class WorldBossModel {
public:
    // While such an event runs: whether a reward waits. It becomes the event's progress.
    static void sendGetBossRewardStatus();
};
