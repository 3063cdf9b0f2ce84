#pragma once

class PBase;
struct ActivityTemplate;

// The shop of the limited design event: it sells recipes, and leads to the studio with those that are bought.
class LimitClothingPopView {
public:
    static void showView(const ActivityTemplate& event, PBase* scene);
};
