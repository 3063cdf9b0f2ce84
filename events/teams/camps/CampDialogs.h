#pragma once

class PBase;
struct ActivityTemplate;

// The choice of a camp, over any scene.
class CampChoosePopView {
public:
    static void showView(const ActivityTemplate& event, PBase* scene);
    // To a player without a camp, while she can still join one. False if it has nothing to offer.
    static bool offer(PBase* scene);
};

// Hands in items for the player's camp.
class CampFightExchangePopView {
public:
    static void showView(const ActivityTemplate& event, PBase* scene);
    // Whether she owns any that it takes.
    static bool hasSomethingToHandIn();
    // The first open nine-grid or camp exchange that she hasn't finished and that takes the item; null for none.
    static const ActivityTemplate* getUndoneActivity(int itemId);
};

// The ranking that the model has got last, which is that of this camp. The next one closes it.
class CampFightRankPopView {
public:
    static void showView(const ActivityTemplate& event, int camp, PBase* scene);
};
