#pragma once

#include "framework/Singleton.h"

#include <array>
#include <functional>

enum class GdprState : int {
    Undecided = 0, // and the region not yet asked for
    AllAccepted = 1,
    Chosen = 2, // function by function
    NotRequired = 3,
};

enum class GdprFunction : int { Advertising = 0, Stored = 1, Analytics = 2 };

// The player's consent, kept on the device. Until the player decides, everything is on.
class GdprManager : public Singleton<GdprManager> {
public:
    GdprState getGdprState() const { return state_; }
    bool functionIsOpen(GdprFunction function) const;

    // Changes last when saveToUserDefault() was called after them.
    void setGdprState(GdprState state);
    void setFunctionIsOpen(GdprFunction function, bool open);
    void functionAllOpen();
    void saveToUserDefault();

    // Asks the region service whether the player is in the EU: 1 yes, 0 no, -1 no answer.
    void getUserStateToServer(std::function<void(int)> callback);

private:
    friend Singleton;
    GdprManager();

    GdprState state_;
    std::array<bool, 3> open_;
};
