/*
 * Fits a contest layout to the screen and reports the scene to the guides. A scene calls
 * initFrame() first, since the other helpers look up nodes in the layout it loads; heighten() and
 * fitList() then use the room that the screen has beyond the design. Entering and leaving are
 * reported unless isKnownToGuides() says no.
 */
#include "events/contests/ContestScene.h"

#include "Classes/common/scene/Edges.h"
#include "Classes/game/util/guides/GuideModel.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "events/contests/ContestPieces.h"
#include "framework/layouts/QzLayerJson.h"

bool ContestScene::initFrame(const std::string& layout)
{
    if (!PBase::init()) return false;
    initSceneJson(contestLayout(layout));
    if (!m_sceneJson) return false;
    showLayoutTexts();
    initTopDisplay();
    moveShadesToEdges(*this);
    moveWith({"top_layer"}, {0, 1});
    moveWith({"back_button"}, {-1, 0});
    // A layout may lack these two, so they are looked for before they are moved.
    for (const char* name : {"ticket_layer", "trophy_shop_button"})
        if (m_sceneJson->getSubNode(name)) moveWith({name}, {1, 0});
    return true;
}

void ContestScene::playGameBgMusic() { AudioHelper::getInstance()->playGameBgMusic("BG:homepage", false); }

void ContestScene::onEnter()
{
    PBase::onEnter();
    if (isKnownToGuides()) GuideModel::viewAppeared(getGameName(), this);
}

void ContestScene::onLeave()
{
    if (isKnownToGuides()) GuideModel::viewLeft(getGameName(), this);
    PBase::onLeave();
}

void ContestScene::moveWith(std::initializer_list<const char*> names, Vec2 edge)
{
    for (const char* name : names) moveWithEdge(need<Node>(name), edge, *this);
}

float ContestScene::moreHeight() const { return roomBeyondDesign().height - m_marginTop - m_marginBottom; }

void ContestScene::heighten(std::initializer_list<const char*> names)
{
    for (const char* name : names) {
        Node* node = need<Node>(name);
        node->setContentSize({node->contentSize().width, node->contentSize().height + moreHeight()});
    }
}

void ContestScene::fitList(const char* name)
{
    moveWith({name}, {-1, -1});
    heighten({name});
    Node* area = need<Node>(name);
    // A width of 640 on a screen 800 wide gives a scale of 1.25; a height of 1000 is then set to
    // 800, which the scale turns back into 1000. heighten() has to come before this.
    const float scale = m_visibleSize.width / area->contentSize().width;
    area->useAnchor(0, 0);
    area->setScale(scale);
    area->setContentSize({area->contentSize().width, area->contentSize().height / scale});
}

void ContestScene::everyMinute(std::function<void()> update)
{
    const auto minute = [] { return ScheduleManager::getServerTime() / 60; };
    auto watch = [=, shown = minute()](float) mutable {
        // At 119 seconds the minute is 1, at 120 it is 2, and update runs. Nothing runs before the
        // first change, so the caller shows the starting values itself.
        if (std::exchange(shown, minute()) != minute()) update();
    };
    schedule("UpdateCountDown", watch, 1);
}
