#pragma once

#include "Classes/common/Screen.h"
#include "engine/Events.h"
#include "framework/QzLayer.h"

class ChapterMap;

// What lies over every map: the player's portrait, name and level, her currencies, the chapter's name, and at the side
// buttons for what is to be done.
class ChapterMapMenu : public QzLayer, public Screen {
public:
    bool init(ChapterMap* map);
    // The top bar slides down, the side buttons come in from the left, the chapter's name fades in.
    void showMenu();
    void refreshCurrencies();
    // Those that have a use now, from the top down without gaps.
    void refreshSideButtons();

    void onEnter() override;
    void onLeave() override;

protected:
    QzLayerJson* screenLayout() const override { return layout_; }

private:
    void adaptOnResolution();
    void initAvatar();
    void initSparkles();
    void initSideButtons();
    // While there is little, with the time to the next point.
    void updateStamina();
    void setPlayerLevelLabelView();

    ChapterMap* map_ = nullptr;
    QzLayerJson* layout_ = nullptr; // child
    std::vector<Vec2> sidePlaces_;
    Ref<EventListener> levelUp_;
};
