#pragma once

#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/studios/GoodsItemPanel.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/ItemKinds.h"
#include "config/tables/Draws.h"
#include "outside/LocalServers.h"
#include "tests/support/Journey.h"
#include "tests/support/OwnTables.h"

// A player at work in the studios.
class Studios : public Journey {
protected:
    using Journey::Journey;

    static constexpr int Gold = ItemId::Gold;
    static constexpr int Thread = 1002801, Lace = 1002802, Pearls = 1002803, RoseDye = 1102801, SkyDye = 1102802;
    static constexpr int Recipe = 1000000; // plus its piece
    static constexpr int FirstStitch = 320019, Buns = 312801, Boots = 382801, Gown = 322801, TwiceLoved = 322805;
    static constexpr int Canvas = 380011, Sky = 382803, Poppy = 385001; // one pair of shoes
    static constexpr int Apron = 322802, Frock = 322803, OpeningGown = 322804, Hat = 392801, Crown = 392802;
    static constexpr int Ponytail = 310007, Cardigan = 350001; // two stars

    // The studios' buttons lie at the far end of the map's lower bar.
    template <class Scene>
    Scene* enter(const std::string& button, GameNumber number)
    {
        player.drag(Vec2{700, 70}, {60, 70});
        player.wait(1);
        return dynamic_cast<Scene*>(go(button, number));
    }
    template <class Scene>
    Scene* comesTo(GameNumber number)
    {
        PBase* scene = reaches(number);
        player.wait(0.8);
        return dynamic_cast<Scene*>(scene);
    }

    static std::string cell(int id) { return "goods_" + std::to_string(id); }
    // In the open dialog of an item's ways.
    void takeWay(const std::string& textId);
    void takeWayNamed(const std::string& text);
    // Rewards, and what congratulates on them.
    void putAway();
    // In the sample game all are open.
    static void lockLastChest(OwnTables& tables)
    {
        std::vector<SyntheticDrawTemplate> chests;
        for (const SyntheticDrawTemplate& chest : SyntheticDrawTemplate::all()) chests.push_back(chest);
        chests.back().Lock = "TRUE";
        tables.set(chests);
    }
};
