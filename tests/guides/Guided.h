#pragma once

#include "outside/LocalServers.h"
#include "tests/support/Journey.h"
#include "tests/support/Pupil.h"

// Between the guides she takes short cuts.
class HastyPupil : public Pupil {
public:
    using Pupil::Pupil;

    static constexpr int Scarf = 410001; // 302 asks for one

    // From the map to the room.
    void enterLevel(int level);
    // In clothes that meet its requirements, and back to the map.
    void finishLevel();
    void closePopups();
};

class Guided : public Journey {
protected:
    using Journey::Journey;
    // The guide starts on the map, or in the room of its level.
    void arriveAt(int guide, std::map<int, int> items = {});
    int indexOnServer();

    HastyPupil pupil{player};
};
