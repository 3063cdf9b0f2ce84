#pragma once

class PBase;

// All pieces of a dyeing event, outfit by outfit. Those that are unlocked are for sale.
class LimitDyeingShopView {
public:
    static void showView(int activityId, PBase* scene);
};

// One outfit of a dyeing event for less than its pieces cost.
class LimitDyeingBuyView {
public:
    static void showView(int activityId, int outfitId, PBase* scene);
};
