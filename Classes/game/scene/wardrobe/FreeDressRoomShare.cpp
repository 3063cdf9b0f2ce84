// A picture of the figure in the middle of her room, with her greeting and without any button.
#include "Classes/appsflyersdk/AppsflyerHelper.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/scene/dressup/menu/RoomMenuLayer.h"
#include "Classes/game/scene/wardrobe/FreeDressRoom.h"

void FreeDressRoom::onShareButtonClick()
{
    playButtonEffect();
    AppsflyerHelper::trackEvent("touchshare", {{"path", 1}});
    showCoverLayer(false); // nothing else begins while she walks
    moveFigureToMiddle([this] {
        hideCoverLayer();
        // The greeting follows her a frame later.
        runActionDelay(0, [this] {
            showShareLayer(nullptr, {}, 0);
            if (!getShareLayer()) onShareLayerClosed(nullptr);
        });
    });
}

void FreeDressRoom::onShareLayerBefore(Node*)
{
    std::vector<Node*> controls{m_pSaveButton, m_pCustomOutfitButton, m_pDoneButton, m_pRoomMenu};
    for (const char* name :
         {"back_button", "share_button_layer", "mood_button", "closet_button", "design_button", "boutique_button",
          "lookbook_button", "outfitname_layer", "long_collapse_button", "long_pen"})
        controls.push_back(need<Node>(name));
    for (Node* control : controls) {
        if (control->isVisible()) m_hiddenForPicture.emplace_back(control);
        control->setVisible(false);
    }
    setTouchEffectLayerVisible(false);
}

void FreeDressRoom::onShareLayerClosed(Node*)
{
    for (const Ref<Node>& control : std::exchange(m_hiddenForPicture, {})) control->setVisible(true);
    setTouchEffectLayerVisible(true);
    moveFigureBack();
}
