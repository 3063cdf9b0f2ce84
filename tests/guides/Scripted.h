#pragma once

#include "Classes/common/guides/GuideScript.h"
#include "outside/LocalServers.h"
#include "tests/support/Journey.h"
#include "tests/support/OtherTables.h"

// The sample game with the further levels, presents, clothes and recipes that the scripted guides name.
class Scripted : public Journey {
protected:
    Scripted();

    // She owns the clothes of the first level, and the recipes.
    void arriveWith(Start start);
    PBase* openRoom(int level);
    static PBase* scene() { return PBase::getInstance(); }
    // "menu_tip:3", or nothing.
    static std::string command();

    // One tap, where the finger points or else beside everything, as soon as the overlay takes it.
    void tapOn();
    // Until the overlay has gone, or the scene; or until the command reads so.
    void followScript(const std::string& until = {});
    // The scene's check starts this guide, and she follows it.
    void checkAndFollow(const std::string& name);

    OtherTables tables;
    int taps = 0;

private:
    void addLevels();
    void addClothes();
    void addLongMap();
};
