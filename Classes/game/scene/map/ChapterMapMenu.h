#pragma once

#include "Classes/common/scene/Screen.h"
#include "Classes/game/scene/map/SideButtons.h"
#include "framework/nodes/QzLayer.h"

class ChapterMap;
class QzSprite;
struct HubFeature;

// What lies over every map: the player's portrait, name and level, her currencies, the chapter's name, and the buttons
// that lead to everything else. Which features there are stands in HubFeatures.cpp, and what comes and
// goes at the left in SideButtons.cpp.
class ChapterMapMenu : public QzLayer, public Screen {
public:
    bool init(ChapterMap* map);
    // The bars come in from their edges of the screen, the chapter's name fades in. For a guide only the top bar moves.
    void showMenu(bool animated);
    void refreshCurrencies();
    // The amounts stay as they are, as with a wheel that still turns: its prize is booked already.
    void holdCurrencies(bool areHeld);
    // How far the bar along the lower edge reaches into the screen; 0 without one.
    float bottomBarHeight();

    // --- the left column (ChapterMapMenuSide.cpp) ---

    // The rows must outlive the menu.
    void initLeftSideButtons(std::span<const SideButton> rows);
    // The survey and the consent icon, too. It happens every second; call it where that would be too late.
    void refreshSideButtons();

    // --- buttons that lead to features (ChapterMapMenuFeatures.cpp) ---

    // Red dots where something waits.
    void refreshMarks();
    // Of the right column. While it moves it answers to no tap.
    void setRightButtonsOpen(bool open, bool animated);
    // The column unfolds, or the bar scrolls, at once.
    void bringIntoView(QzSprite* button);

    // The links to the community fold out or in. (ChapterMapMenuExtras.cpp)
    void onKTPlayButtonClick();

    void onEnter() override;
    void onEntered() override;
    void onLeave() override;

protected:
    QzLayerJson* screenLayout() const override { return layout_; }

private:
    struct SideRow {
        const SideButton* row;
        QzLayer* layer; // children
        QzSprite* button;
        bool hasDot = false;
    };

    void adaptOnResolution();
    void initTopBar();
    void initAvatar();
    void initSparkles();
    // While there is little, with the time to the next point.
    void updateStamina();
    void setPlayerLevelLabelView();

    void showSideRow(SideRow& side);
    // From the top down without gaps.
    void initLeftSideButtonsPos();

    // ChapterMapMenuBoxes.cpp
    void initRandomBoxBtn();
    void refreshRandomBoxBtn();

    // ChapterMapMenuDownload.cpp
    void initDownloadBtn();
    void refreshDownloadBtn();

    // ChapterMapMenuExtras.cpp
    void initGetFreeLayer();
    void pointAtFreeSpin();
    void onGetFreeUpdate();
    void initKTPlayButton();
    void setActivityIcon();

    // Swings to and fro, a little less each time, then rests.
    static Action* shake(float strength = 1);
    void initFeatures();
    void initRightSideMenu();
    void initBottomMenu();
    void initSaleBubble();
    void initDifficultyMenu();
    void openFeature(const HubFeature& feature);
    void showMark(const HubFeature& feature);
    void switchMode(bool master);

    ChapterMap* map_ = nullptr;
    QzLayerJson* layout_ = nullptr; // child
    int level_ = 0;                 // that is shown
    std::vector<SideRow> sideRows_;
    std::vector<Vec2> slots_;
    std::vector<QzSprite*> column_; // children, from the top down
    enum { Folded, Unfolded, Moving } columnState_ = Unfolded;
    bool holdsCurrencies_ = false;
};
