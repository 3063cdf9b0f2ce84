#pragma once

#include <vector>

class PBase;

// What "EVENT_OPTIONALPACKAGE_CHOOSE_ITEM" carries.
struct OptionalPackageChoice {
    int packageId = 0;
    std::vector<int> selection; // a package for each slot
};

// The dialog in which the player fills the slots of a custom package from its candidates. It buys and keeps nothing:
// when she confirms, it raises that event.
struct OptionalPackagePopView {
    static void showView(const OptionalPackageChoice& soFar, PBase* scene);
};

// One guard against double taps for all that opens and confirms it.
bool mayTapOptionalPackage();

// It was bought, perhaps while she is elsewhere: the event's entry mustn't offer the same choice again when she is
// back.
void forgetChoiceFor(int packageId);
