/*
 * Puts a logged-in player into the dress-up room with a chapter map underneath, and gives the
 * tests short ways to open drawers, tap pieces and read what she wears. enter() has to come first,
 * because the other helpers work through the room and menu pointers that it fills. Taps travel as
 * input through player, while entry() and worn() read the live menu and figure directly.
 */
#pragma once

#include "Classes/game/scene/LevelResultRecord.h"
#include "Classes/game/scene/dressup/Room.h"
#include "Classes/game/scene/dressup/menu/RoomMenuLayer.h"
#include "Classes/game/scene/dressup/menu/RoomScrollItem.h"
#include "Classes/game/scene/dressup/menu/RoomScrollLayer.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "engine/core/Events.h"
#include "tests/support/LoggedIn.h"

#include <gmock/gmock.h>

// Before her wardrobe.
class Dressing : public LoggedIn {
protected:
    explicit Dressing(Size screen = {768, 1363}) : LoggedIn(screen)
    {
        for (auto& [id, dress] : catalogue.dressMap) dress.setIsNewItem(false, false);
        replace<GameNumber::ChapterMap>();
        replace<GameNumber::RatingNewScene>();
    }

    void enter(RoomFields fields)
    {
        // Emptying the stack lets one test enter several times. The map goes in before the room,
        // so that leaving the room leads back to it.
        SceneManager::getInstance()->clear();
        LoggedIn::open(GameNumber::ChapterMap, ChapterMapCommand::create(0, 1, 101));
        LoggedIn::open(GameNumber::Room, RoomCommand::create(std::move(fields)));
        room = player.waitForScene<Room>();
        // A failed ASSERT returns from enter() alone: the calling test runs on with room null.
        ASSERT_TRUE(room);
        menu = room->getRoomMenu();
        player.wait(1);
    }
    void enter(int level) { enter({.taskId = level, .clothesSet = ClothesSet("")}); }

    // Opens a category by its name in layouts, and waits until the menu stands still.
    void open(const std::string& category) { tapAndSettle(category + "_icon"); }
    void tapAndSettle(const std::string& name)
    {
        player.tap(name);
        settle();
    }
    void settle()
    {
        // The first steps let a tap start its slide; asked at once, isSliding() could still say
        // no.
        player.step(2);
        player.waitUntil([this] { return !menu->isSliding(); });
        player.step(2);
    }
    RoomScrollItem* entry(int itemId)
    {
        RoomScrollLayer* list = menu->getCurViewRoomScrollLayer();
        RoomScrollItem* found = list ? list->getRoomItemByItemId(itemId) : nullptr;
        // ADD_FAILURE doesn't stop the test, so callers get null here.
        if (!found) ADD_FAILURE() << "no entry of " << itemId;
        return found;
    }
    void tapItem(int itemId)
    {
        if (RoomScrollItem* found = entry(itemId)) {
            menu->getCurViewRoomScrollLayer()->scrollToItemById(itemId);
            player.step(2);
            player.tap(found);
            player.step(2);
        }
    }
    int worn(DressType slot) const { return room->getRoomModel()->outfit().getItem(slot); }
    // As the clothes' text, without the looks.
    std::string worn() const
    {
        std::string text;
        for (const auto& [slot, itemId] : room->getRoomModel()->outfit().clothesMap())
            text += (text.empty() ? "" : " ") + std::to_string(itemId);
        return text;
    }

    Room* room = nullptr;
    RoomMenuLayer* menu = nullptr;
};
