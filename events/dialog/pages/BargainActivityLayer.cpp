// Three outfits whose prices all players bargain down together. The page is blank until the server has told them.
#include "events/ActivityModel.h"
#include "events/dialog/pages/Pages.h"
#include "events/shops/BargainBoard.h"

namespace {

// A show either redraws the board or, while the page is still hidden, asks the server. The answer
// comes back as an event and reveals the page.
class BargainActivityLayer : public ActivityLayerBase {
public:
    void onEnter() override
    {
        ActivityLayerBase::onEnter();
        listen("EVENT_GET_BARGAIN_INFO", [this](Event&) {
            // Only an answer that this page has asked for counts, and exchange() lets it count
            // once.
            if (!std::exchange(hasAsked_, false)) return;
            pageLayout->setVisible(true);
            board_.refreshView();
        });
    }

private:
    void doFristShowEvent() override
    {
        initHelpButton("$_help_btn", "2550");
        board_.init(*this, pageLayout, *activityTemplate, scene());
        pageLayout->setVisible(false);
    }

    void doShowEvent() override
    {
        if (pageLayout->isVisible()) return board_.refreshView();
        // Set before sending, so that even an answer given at once would find it.
        hasAsked_ = true;
        ActivityModel::sendGetBargainInfo(activityId);
    }

    BargainBoard board_{"activity15_img"};
    bool hasAsked_ = false;
};

} // namespace

ActivityLayerBase* createBargainActivityLayer(QzLayerJson* layout, const ActivityTemplate& row)
{
    return create<BargainActivityLayer>(layout, row);
}
