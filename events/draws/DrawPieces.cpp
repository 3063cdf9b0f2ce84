/*
 * Holds what several pages of draws share: a token's icon with its balance, and a pop-up that
 * lists rewards. The pop-up must be initialised before its list is built, because the list needs
 * the event. From then on a claim announced by event redraws both the cells and the token.
 */
#include "events/draws/DrawPieces.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Events.h"
#include "events/ActivityHelper.h"
#include "events/ActivityModel.h"
#include "framework/nodes/QzSprite.h"

void showBalance(Screen& screen, int itemId, const std::string& icon, const std::string& label, Balance form)
{
    const ItemBase* item = ItemDataManager::getInstance()->getItemById(itemId);
    // The label comes after this check because it reads the item, which an unknown id doesn't
    // yield.
    if (!PBase::initItemIcon(screen.need<QzSprite>(icon), item)) return;
    screen.write(label, (form == Balance::Named ? item->name + " :" : "") + std::to_string(item->count));
}

// --- the pop-up of rewards ---

bool EventGoodsDialog::init(const std::string& layout, const std::string& background, const ActivityTemplate& event,
                            PBase* scene)
{
    if (!TipDialog::init(layout, scene)) return false;
    activityTemplate = &event;
    setDialogTouchRect(background);
    writeOwnText("title_text_label");
    return true;
}

// Area, pattern and tap handler are set here and replace whatever the caller put there; the rest
// of the setup is the caller's. It ends in refreshToken(), so a subclass must have ready what its
// own version uses.
void EventGoodsDialog::initItemScroll(TierList::Setup setup)
{
    setup.grid.area = need<Node>("item_rect");
    setup.grid.pattern = need<QzLayer>("item_layer");
    setup.onTap = [this](int rewardId) { onReceiveItemClicked(rewardId); };
    goods_.build(*activityTemplate, std::move(setup));
    refreshItem();
}

void EventGoodsDialog::onEnter()
{
    TipDialog::onEnter();
    listen("EVENT_GETACTIVITYREWARD", [this](Event&) { refreshItem(); });
}

void EventGoodsDialog::refreshItem()
{
    goods_.refresh();
    refreshToken();
}

void EventGoodsDialog::onReceiveItemClicked(int rewardId)
{
    playButtonEffect();
    // Only the message for a tier that isn't reached is replaced, with one that names the event's
    // token.
    const TierTips tips{.notReached = [this](const ActivityAwardInfo&) {
        return TextHelper::fillIn("2415", {{"<money>", ActivityHelper::getTokenName(*activityTemplate)}});
    }};
    if (mayClaim(ownerScene, *activityTemplate, rewardId, tips))
        ActivityModel::sendGetActivityRewardReq(*activityTemplate, rewardId);
}
