#pragma once

#include "Classes/game/lookbook/pages/LookBookPageBase.h"
#include "Classes/game/lookbook/rows/LookBookNotifyItem.h"
#include "outside/LocalServers.h"
#include "outside/server/lookbook/Lookbook.h"
#include "tests/support/Journey.h"
#include "tests/support/Wire.h"

#include <gmock/gmock.h>

// A player on her way through the lookbook.
class InLookbook : public Journey {
protected:
    using Journey::Journey;
    static constexpr int Hazel = 200001;

    // From the map.
    void openLookbook();
    // Taps it, and waits for what it asks of the server.
    void press(const std::string& name);
    void press(const engine::Node* row, const std::string& name);
    // Drags the list past its end and lets go.
    void pullUp(QzCellList* list);

    static LookBookPostList* list();
    static LookBookLogItem* row(int index) { return list()->rows().at(index); }
    // The rows of her diary's news, from the newest.
    std::vector<LookBookNotifyItem*> news();
    static std::string textIn(const engine::Node* row, const std::string& name);
    static std::string text(int id);
    // Whether it is a part of what can be read, however the lines are broken.
    bool shows(const std::string& words) const;

    // --- on the server ---

    // A figure in this dress, an hour ago unless it is said.
    static std::string viewOf(const std::string& caption, int dress = 320001);
    std::string publish(int owner, const std::string& view, int secondsOld = 3600);
    outside::Lookbook bookOf(int playerCode);
    outside::Post postOf(const std::string& id);
};
