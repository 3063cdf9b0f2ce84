/*
 * Shows the unclaimed timed gifts as pages, counts down their waits and claims them. The list of
 * gifts is taken once on opening, and gifts and pages are then matched by index. A claim goes
 * through makeDeal, whose booking step marks the gift as claimed and keeps any new gifts from the
 * reply. After that the dialog closes, the rewards are shown, and a new gift opens a dialog of its
 * own. The caller's callback is handed along that chain, so that it runs at its end.
 */
#include "Classes/game/scene/purchases/LimitTimeGiftDialog.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/lists/PagedList.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/game/scene/purchases/PackageParts.h"
#include "Classes/game/util/guides/GuideModel.h"
#include "Classes/game/util/net/Deal.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/purchases/LimitTimeRewardHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/data/Json.h"
#include "engine/text/Label.h"
#include "framework/nodes/QzSprite.h"

#include <algorithm>

namespace {

using Gifts = LimitTimeRewardHelper;

// viewAppeared and viewLeft must be given the same name, so both take it from here.
constexpr const char* GuideName = "LimitTimeGiftDialog";

class LimitTimeGiftDialog : public TipDialog {
public:
    bool init(PBase* scene, int giftId, std::function<void()> onClosed)
    {
        if (!TipDialog::init("game/json/UI/System/iap/iap_timereward.json", scene)) return false;
        onClosed_ = std::move(onClosed);
        setDialogTouchRect("popup_bg");
        createItemScroll(giftId);
        // Called once at the start, so that the pages don't show the template's labels until the
        // first tick.
        cdUpdate();
        schedule(
            "countdown", [this](float) { cdUpdate(); }, 1);
        return true;
    }

    void onEnter() override
    {
        TipDialog::onEnter();
        GuideModel::viewAppeared(GuideName, this);
    }

    void onLeave() override
    {
        GuideModel::viewLeft(GuideName, this);
        TipDialog::onLeave();
    }

private:
    void onShow() override
    {
        setClickOutsideCloseByTipModalDialog(true);
        setOnDialogCloseByTipModalDialog([this](ZvModalDialog*) {
            // Empty if onClaimed has handed the callback on to the next dialog.
            if (onClosed_) onClosed_();
        });
    }

    void createItemScroll(int giftId)
    {
        gifts_ = Gifts::unclaimed();
        for (const int id : gifts_) pages_.push_back(createPage(id));
        // The layer is just the pattern for the pages, so it is hidden once they have been copied
        // from it.
        need<QzLayer>("ads_layer")->setVisible(false);
        PagedList* list = PagedList::createIn(need<QzLayer>("ads_rect"), pages_, need<QzSprite>("page001"));
        list->setArrows(need<QzSprite>("prev_button"), need<QzSprite>("next_button"));
        // For 0 this looks for the first gift with no wait left: waits of 300, 0 and 0 open page
        // 1. A gift whose wait is unknown has an empty optional, which doesn't equal 0 and is
        // passed over. If nothing matches, page 0 opens.
        const auto first = std::ranges::find_if(
            gifts_, [giftId](int id) { return giftId == 0 ? Gifts::waitFor(id) == 0 : id == giftId; });
        list->openAt(first == gifts_.end() ? 0 : static_cast<int>(first - gifts_.begin()));
    }

    QzLayer* createPage(int giftId)
    {
        QzLayer* page = PackageParts::copyOf(need<QzLayer>("ads_layer"));
        page->setName("gift_" + std::to_string(giftId));
        PackageParts::showPicture(page, "ads_img", Gifts::getLimitTimeRewardAds(giftId) + ".png");
        LayoutPart(page).writeOwnText("claim_label");
        // Nodes are looked up within the page and not in the dialog, because their names repeat on
        // each page. A node that is absent is skipped.
        const auto onTap = [page](const char* name, std::function<void()> action) {
            QzBase* node = convertToQzBase(page->findByName(name));
            if (!node) return;
            node->noClickMoveEffect();
            node->setOnClick([action = std::move(action)](Node*, QzTouchEvent&) { action(); });
        };
        onTap("btn_claim", [this, giftId] { onClaimButtonClick(giftId); });
        onTap("close_layer", [this] { closeDialog(); });
        return page;
    }

    void cdUpdate()
    {
        for (std::size_t i = 0; i < pages_.size(); ++i) {
            // An unknown wait is shown as 0, so such a page says that its gift is available.
            // onClaimButtonClick asks again and tells the two cases apart.
            const int wait = Gifts::waitFor(gifts_[i]).value_or(0);
            const auto say = [page = pages_[i]](const char* name, bool shown, const std::string& text = {}) {
                if (auto* place = dynamic_cast<QzLayer*>(page->findByName(name)))
                    UILabelHelper::reloadLabelWithLayerTemplate(place, text)->setVisible(shown);
            };
            say("reward_availablenow_label", wait == 0);
            say("reward_availablein_label", wait > 0);
            say("reward_time_label", wait > 0, TextHelper::formatDuring(wait));
            if (auto* button = dynamic_cast<QzSprite*>(pages_[i]->findByName("btn_claim")))
                button->setGrayEnabled(wait > 0, false);
        }
    }

    void onClaimButtonClick(int giftId)
    {
        // Asked anew at the tap, not taken from the labels, which may be up to a second old. No
        // value means that the gift can't be claimed, a positive one gives a tip with the time
        // left, and just 0 goes on to the request.
        const std::optional<int> wait = Gifts::waitFor(giftId);
        if (!wait) return ownerScene->tell("2444");
        if (*wait > 0)
            return ownerScene->showTextTip(TextHelper::fillIn("2443", {{"<time>", TextHelper::formatDuring(*wait)}}));
        // Carries the new gift's id from the booking step to onGranted. It is shared because each
        // lambda would otherwise hold its own copy; 0 stands for no new gift.
        const auto next = std::make_shared<int>(0);
        makeDeal(
            {.send = [giftId](ReplyCallback reply) { NetworkDataHelper::onClaimLimitTimeRewardReq(giftId, reply); },
             .error = GameErrorCode::LimitedGift,
             .refusals = {{1, "2445"}, {2, "2445"}},
             .book =
                 [giftId, next](const Json& reply, Receipt&) {
                     Gifts::markClaimed(giftId);
                     *next = Gifts::keepNewOnes(reply);
                 },
             .source = BrightmereSource::TimedGift,
             .onGranted = whileShown([this, next](const Receipt& receipt) { onClaimed(receipt.rewards, *next); }),
             .show = Deal::Show::ByScreen});
    }

    void onClaimed(const std::vector<ItemCount>& rewards, int nextGift)
    {
        // Copied to a local, because the delayed action below runs when this dialog may be gone
        // and must not reach through it.
        PBase* scene = ownerScene;
        std::function<void()> followUp;
        // Taking onClosed_ out before closeDialog keeps this dialog's closing from running it; the
        // next dialog gets it instead. Without a new gift it stays here and runs on closing, and
        // the rewards have no follow-up.
        if (nextGift != 0)
            followUp = [scene, nextGift, onClosed = std::exchange(onClosed_, {})] {
                openLimitTimeGiftDialog(scene, nextGift, onClosed);
            };
        closeDialog();
        // The wait lets the dialog leave before the rewards come up.
        scene->runActionDelay(
            TimeToLeave, [scene, rewards, followUp] { scene->showItemDetailList(rewards, 0, PBase::ItemZ, followUp); });
    }

    std::vector<int> gifts_;
    // Index i here belongs to gifts_[i]; cdUpdate relies on this, so neither list may change
    // without the other.
    std::vector<QzLayer*> pages_; // one for each, in the list
    std::function<void()> onClosed_;
};

} // namespace

void openLimitTimeGiftDialog(PBase* scene, int giftId, std::function<void()> onClosed)
{
    // The callback is passed without being moved, as it is still needed if the dialog can't be
    // made. It then runs at once, so a caller that waits for it is not left hanging.
    if (auto* dialog = engine::create<LimitTimeGiftDialog>(scene, giftId, onClosed))
        dialog->show(scene);
    else if (onClosed)
        onClosed();
}
