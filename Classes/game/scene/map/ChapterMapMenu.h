#pragma once

#include "Classes/common/Screen.h"
#include "engine/Events.h"
#include "framework/QzLayer.h"

class ChapterMap;

// What lies over every map: the player's portrait, name and level, her currencies, and the chapter's name.
class ChapterMapMenu : public QzLayer, public Screen {
public:
    bool init(ChapterMap* map);
    // The top bar slides down, the chapter's name fades in.
    void showMenu();

    void onEnter() override;
    void onLeave() override;

protected:
    QzLayerJson* screenLayout() const override { return layout_; }

private:
    void adaptOnResolution();
    void initAvatar();
    void initCurrencies();
    void updateStamina();
    void setPlayerLevelLabelView();

    ChapterMap* map_ = nullptr;
    QzLayerJson* layout_ = nullptr; // child
    Ref<EventListener> levelUp_;
};
