#pragma once

#include "Classes/game/lookbook/editor/LookBookEdit.h"
#include "Classes/game/util/items/ItemIds.h"
#include "tests/support/InLookbook.h"

// A player who makes posts and looks at those of others.
class InEditor : public InLookbook {
protected:
    using InLookbook::InLookbook;
    using InLookbook::press;
    static constexpr int Bird = 533201, Butterfly = 543201, RoseTree = 553201, Lantern = 583201, Balloons = 583901,
                         HatBoxes = 593201, Petals = 493201, Stardust = 493901;
    static constexpr int Pinafore = 320007, OtherDress = 320008;
    static constexpr int FirstRoom = 2000001, Terrace = 2000002, Pavilion = 2000003, Arbour = 2002701;
    static constexpr int CoverGirl = 2030001;

    // With all props, both effects, a card frame and some money, and these.
    void arriveEquipped(std::map<int, int> items = {});
    // In a room.
    void wearDress(int itemId);
    // From the map: the lookbook's camera, the free room, a dress, the editor.
    void startLook();
    // As from the free room, without the way there.
    void openEditor();

    static LookBookEdit* editor() { return dynamic_cast<LookBookEdit*>(PBase::getInstance()); }
    static LookBookComposition stage() { return editor()->composition(); }
    // What is on the stage from the back to the front; the pieces of a card frame as 1000 + their part.
    static std::vector<int> order();
    // Of the open list of props, effects or backgrounds, scrolled into view.
    engine::Node* entry(int itemId);
    std::vector<int> listed();
    void pick(int itemId);
    engine::Node* modelRow(int key);
    void tapModel(int key);
    void write(const std::string& field, const std::string& words);
    void caption(const std::string& words);
    // From the controls to the last question, and the yes to it.
    void askToPublish();
    void publishLook();
    void dismissRewards();

    // From a page of the lookbook.
    void openPost(const std::string& id);
    std::string newestPost(int owner);
    void fillSlots(int posts);
};
