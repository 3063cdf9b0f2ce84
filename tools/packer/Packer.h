#pragma once

#include <string>
#include <vector>

namespace packer {

struct Order {
    std::string sources; // folder with tables/, layouts/, pictures/ ... as content/README.md describes them
    std::string package; // folder to fill; what doesn't belong there is removed. Downloads go to its name + "-network"
    std::string cache;   // folder for results worth keeping between runs
    std::string code;    // folder of the client's code, searched for the names of rows; may be empty
    bool scramble = false;
    bool large = false;            // add clothes until there are 20 000 items, for tests of size
    bool draft = false;            // layouts that nobody has written yet are listed, not complained about
    std::string version = "1.0.0"; // of the resources, for the manifest
};

struct Outcome {
    std::vector<std::string> complaints; // mistakes in the sources: no package is written then
    std::vector<std::string> open;       // what is still missing, though the game plays without it
    int files = 0, written = 0;
};

// Turns the sources into an application package.
Outcome pack(const Order& order);

} // namespace packer
