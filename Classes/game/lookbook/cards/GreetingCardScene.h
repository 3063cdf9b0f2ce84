#pragma once

#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/game/lookbook/post/LookBookLogInfo.h"

// A greeting card to be shared: one of the player's posts in the window of a card design, and on top of it a letter
// paper with her words. Post and paper can be dragged.
class GreetingCardScene : public PBase {
public:
    bool init();
    GameNumber getGameNumber() const override { return GameNumber::GreetingCardScene; }

    // One of her posts; another id changes nothing.
    void setLogData(const std::string& logId);
    // 0 for no paper.
    void setLetter(int paperId);
    void setLetterText(const std::string& text);
    void setTemplateViewById(int cardId);

    // Nothing in the game calls this.
    void refreshMoneyLayer();

    // For the guide: fetches the first design and paper, shows them, and then asks for a post. The callback gets the
    // reply's code.
    void onGetFreeGoodsGuideReq(std::function<void(int)> done = {});
    // Its scripted guides (SceneGuides.cpp).
    void checkGuideLayerStatus() override;
    void showGuideLayer() override;

    void changeToExecuteEnterCommon() override;
    void executeEnterCommand() override;
    void updateEnterCommand(int) override;
    void onBackButtonClick() override;

    void onShareLayerBefore(Node* node) override;
    void onShareLayerClosed(Node* node) override;
    void onSharePhotoComplete() override;
    void showShareRewards(const std::vector<ItemCount>& rewards) override;

private:
    void adaptOnResolution();
    void initButtons();
    void initLetterLayer();
    void initLookLayer();
    void createTemplateScroll();
    void refreshTemplateScroll();
    void onTemplateItemClick(const ItemBase& design);
    void slideTemplateList(bool open);
    void showControls(bool visible);
    void onGetLookLogsReq();
    void showEventNotice(int eventId);

    LookBookLogInfoVector ownLogs_;
    std::string selectedLogId_, letterText_;
    int cardId_ = 0, letterPaperId_ = 0;
    int eventOfShare_ = 0; // in which the share that is being reported brings a chance

    // In the layout.
    QzLayer *cardMask_ = nullptr, *lookLayer_ = nullptr, *letterLayer_ = nullptr;
    std::map<const ItemBase*, LayoutPart> cardCells_;
};
