#pragma once

#include <string>

class Homepage;

struct NewVersion {
    bool isApplication = false; // else the game's resources, which the game loads itself
    bool isForced = false;      // there is no "later"
    int bytes = 0;
    std::string storeAddress; // of an application
};

// Offers a new version. A large download over mobile data is asked for twice.
// Nothing in the game calls this.
void openVersionDialog(Homepage* title, const NewVersion& version);
