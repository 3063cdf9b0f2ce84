#pragma once

#include "outside/LocalServers.h"
#include "tests/support/Journey.h"

// A journey to a place of the map's lower bar, with what its tests keep doing there.
class Errand : public Journey {
protected:
    using Journey::Journey;

    // Taps, and waits until the screen has answered.
    void tap(const std::string& name, double seconds = 0.8);
    // Of several nodes with one name, that within another.
    void tapIn(const std::string& owner, const std::string& name, double seconds = 0.8);
    bool showsIn(const std::string& owner, const std::string& name) const;

    // By its button in the map's lower bar.
    PBase* enterFromMap(const std::string& button, GameNumber number);

    std::size_t sent(const std::string& path) const { return servers.journal.count(path); }
    void refuseNext(const std::string& path, int code);
    // Now, and after a new start.
    void expectBooksStayBalanced();
};
