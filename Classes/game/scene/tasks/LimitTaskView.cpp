/*
 * Shows the open offers of LimitTaskModel in one dialog, a page for each, which a PagedList turns.
 * A page works on its own copy of the record, so it can still be drawn after the model has dropped
 * the offer. Taps on its buttons first pass a check of the end time and then reach the dialog,
 * which claims, buys or leads to a level. "EVENT_GETLIMITTASKREWARD" brings the id of an offer,
 * and the page with that id asks the model for its new state. The dialog holds the callback for
 * closing and empties it when it is used.
 */
#include "Classes/game/scene/tasks/LimitTaskView.h"

#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/lists/PagedList.h"
#include "Classes/game/scene/map/ChapterMap.h"
#include "Classes/game/scene/purchases/PackageParts.h"
#include "Classes/game/scene/purchases/PackagePurchase.h"
#include "Classes/game/scene/tasks/TaskList.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/levels/ChapterConfigHelper.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/purchases/IapGiftPackageManager.h"
#include "Classes/game/util/tasks/LimitTaskModel.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "Classes/game/util/text/OutOf.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Tasks.h"
#include "engine/core/Events.h"
#include "engine/text/Label.h"
#include "framework/bridge/QzUtils.h"
#include "framework/nodes/QzSprite.h"

#include <algorithm>

namespace {

constexpr char Layout[] = "game/json/UI/System/limittask/limittask.json";

// For a package offer para1 is the id of the package. The result may be null, so the callers here
// test it before use.
IapGiftPackageItem* packageOf(const LimitTaskData& offer)
{
    return IapGiftPackageManager::getInstance()->getIapGiftPkgItemById(offer.para1);
}

// The page of one offer. It has a copy of the record, for the model forgets an offer as soon as it is done.
class LimitTaskItem : public QzLayer {
public:
    bool init(const LimitTaskData& offer, QzLayer* pattern)
    {
        if (!QzLayer::init()) return false;
        // Stored before anything is shown, for the calls below read the offer from this member.
        offer_ = offer;
        TaskPart::copyOf(pattern, this).layer()->setPosition(0, 0);
        setContentSize(pattern->contentSize());
        view().writeOwnText("include_label");
        showContents();
        // Called once by hand: the schedule fires for the first time a second later, and until
        // then the label would keep the layout's own text.
        showCountdown();
        schedule(
            Countdown, [this](float) { showCountdown(); }, 1);
        // The pattern holds both faces of a page, and one of them is hidden.
        view().show("limit_task_layer", !isPackage());
        view().show("limit_pack_layer", isPackage());
        if (isPackage())
            showPackage();
        else
            showTask();
        refreshView();
        return true;
    }

    const LimitTaskData& offer() const { return offer_; }
    void onTap(const char* button, std::function<void()> action)
    {
        view().need<QzSprite>(button)->setOnClick([action = std::move(action)](Node*, QzTouchEvent&) { action(); });
    }

    // The model has said that something happened to it.
    void onChanged()
    {
        // A record that is gone counts as done. The other fields keep the values they had when the
        // page was made.
        const LimitTaskData* record = LimitTaskModel::getInstance()->getTaskById(offer_.id);
        offer_.done = !record || record->done;
        refreshView();
    }

private:
    static constexpr char Countdown[] = "LimitTaskItemENDTIME";

    TaskPart view() { return TaskPart(this); }
    bool isPackage() const { return offer_.taskType == LimitTaskData::Package; }

    // A few stand in the middle, many are scrolled.
    void showContents()
    {
        constexpr float space = 12;
        const std::vector<ItemCount> rewards = LimitTaskModel::getTaskAwards(offer_.id);
        auto *frame = view().need<QzLayer>("item_scroll_rect"), *entry = view().need<QzLayer>("item_entry_layer");
        // There is a gap between entries but none after the last. With entries 80 wide, 3 rewards
        // take 3 * (80 + 12) - 12 = 264. In a frame of 300 that leaves 36 to spare, so the list
        // moves right by 18 and can't be dragged. 5 rewards take 448, the spare room is -148, and
        // the list starts at 0 and scrolls.
        const float width = static_cast<float>(rewards.size()) * (entry->contentSize().width + space) - space;
        const float spare = frame->contentSize().width - width;
        // The rewards are captured by value, because cells are filled when they come near the
        // view, long after this method has returned. The ids are places in that vector, as
        // showPlaces() counts them.
        TaskList* list =
            TaskList::put(frame, entry, {.direction = CusTableScrollType::Horizontal, .lineSpace = space},
                          [rewards](const TaskPart& cell, int place) { showReward(cell, rewards[place]); });
        list->showPlaces(rewards.size());
        list->setDragEnabled(spare < 0);
        list->setX(std::max(spare / 2, 0.f));
    }

    static void showReward(const TaskPart& cell, const ItemCount& reward)
    {
        cell.fitItem("item_entry_icon", reward.itemId);
        cell.write("item_count_label", countText(reward.count));
        // The cast gives null for an item that is no dress, and such an item gets no event mark.
        const auto* dress = dynamic_cast<const DressItem*>(ItemDataManager::getInstance()->getItemById(reward.itemId));
        const bool isOfEvent = dress && !dress->eventTag.empty();
        cell.show("item_event", isOfEvent);
        if (isOfEvent) cell.fitPicture("item_event", dress->getEventPath());
    }

    void showCountdown()
    {
        // With endTime 1000 and a server time of 990 there are 10 seconds left. From 1000 on the
        // other text is used, the duration is held at 0 and the schedule ends, as nothing changes
        // any more.
        const int left = offer_.endTime - ScheduleManager::getServerTime();
        if (left < 1) unschedule(Countdown);
        view().write("sale_end_label",
                     TextHelper::fillIn(left < 1 ? "2401" : "2400",
                                        {{"<surplus_time>", TextHelper::formatDuring(std::max(left, 0))}}));
    }

    void showTask()
    {
        view()
            .writeWrapped("task_name_label", LimitTaskTemplate::get(offer_.id).Description)
            ->setHAlign(HAlign::Center);
        view().write("task_progress_label", outOf(offer_.progress, offer_.target));
        view().writeOwnText("go_to_label");
        view().writeOwnText("claim_label");
    }

    void showPackage()
    {
        // Without a package the page keeps what the pattern shows.
        IapGiftPackageItem* package = packageOf(offer_);
        if (!package) return;
        const PackageParts parts(this, *package);
        parts.showBadge();
        parts.showPrice();
        PackageParts::showPicture(this, "sale_item", package->iconFile);
    }

    // A task shows one of three things: the icon when it is done, the claim button when it is
    // reached but not done, else the button that leads to the level. A package keeps its button,
    // which turns grey and dead once it is done.
    void refreshView()
    {
        if (isPackage()) {
            auto* buy = view().need<QzSprite>("sale_iap_button");
            buy->setGrayEnabled(offer_.done);
            buy->setEnabled(!offer_.done);
            if (IapGiftPackageItem* package = packageOf(offer_)) PackageParts(this, *package).showLimit();
            return;
        }
        view().show("reward_claimed_icon", offer_.done);
        view().show("claim_button", !offer_.done && offer_.isReached());
        view().show("go_to_button", !offer_.done && !offer_.isReached());
    }

    LimitTaskData offer_;
};

class LimitTaskDialog : public TipDialog {
public:
    bool init(PBase* scene, int taskId, std::function<void()> onClose)
    {
        // Without offers the layout isn't even loaded. A false result here makes showView() call
        // the callback itself.
        if (LimitTaskModel::getInstance()->hasLimitTask() == 0 || !TipDialog::init(Layout, scene)) return false;
        onClose_ = std::move(onClose);
        setDialogTouchRect("background");

        int first = 0;
        for (const auto& [id, offer] : LimitTaskModel::getInstance()->offers()) {
            // The size before the page is added is the page's own place. With offers 11, 12 and 15
            // and taskId 15, two pages are there already, so first becomes 2. An id that isn't
            // found leaves it at 0.
            if (id == taskId) first = static_cast<int>(pages_.size());
            auto* page = engine::create<LimitTaskItem>(offer, need<QzLayer>("limit_layer"));
            page->setName("offer_" + std::to_string(id));
            page->onTap("go_to_button", unlessOver(offer, &LimitTaskDialog::onGotoBtnClick));
            page->onTap("claim_button", unlessOver(offer, &LimitTaskDialog::onClaimBtnClick));
            page->onTap("sale_iap_button", unlessOver(offer, &LimitTaskDialog::onBuyBtnClick));
            pages_.push_back(page);
        }
        PagedList* pager = PagedList::createIn(need<QzLayer>("limit_task_rect"), {pages_.begin(), pages_.end()},
                                               need<Node>("page001"));
        pager->openAt(first);
        // Set after the pager has been opened, so the title of the first page is written by hand
        // below.
        pager->setOnTurned([this](int page) { showTitle(page); });
        showTitle(first);
        return true;
    }

    void onEnter() override
    {
        TipDialog::onEnter();
        listen("EVENT_GETLIMITTASKREWARD", [this](Event& event) { refreshItem(event.valueOr(0)); });
    }

private:
    void onShow() override
    {
        setClickOutsideCloseByTipModalDialog(true);
        setOnDialogCloseByTipModalDialog([this](ZvModalDialog*) {
            // The member is emptied before the call, so a second closing, even one that the
            // callback itself causes, finds nothing to run.
            if (const auto onClose = std::exchange(onClose_, {})) onClose();
        });
    }

    void showTitle(int page)
    {
        if (page < 0 || page >= std::ssize(pages_)) return;
        write("title_text_label", LimitTaskTemplate::get(pages_[page]->offer().id).title);
    }

    void refreshItem(int taskId)
    {
        for (LimitTaskItem* page : pages_)
            if (page->offer().id == taskId) page->onChanged();
    }

    // Wraps the action of a button so that an offer that has run out is answered with a message
    // instead. The closure has its own copy of the offer, since the reference leads into the
    // model, which may drop the record while the dialog is open. A tap in the very second of
    // endTime still counts.
    std::function<void()> unlessOver(const LimitTaskData& offer, void (LimitTaskDialog::*action)(const LimitTaskData&))
    {
        return [this, offer, action] {
            if (offer.endTime >= ScheduleManager::getServerTime()) return (this->*action)(offer);
            ownerScene->tell(texts::EventIsOver);
        };
    }

    void onClaimBtnClick(const LimitTaskData& offer) { LimitTaskModel::getInstance()->sendGetTaskRewardReq(offer.id); }

    void onGotoBtnClick(const LimitTaskData& offer)
    {
        const int level = offer.para2;
        auto* map = dynamic_cast<ChapterMap*>(ownerScene);
        // The chapter is the level without its last two digits: level 1203 belongs to chapter 12.
        // The player goes there only if the owner is a map, the offer asks for a level, and both
        // the chapter and the level can be entered. Otherwise the dialog just closes.
        const bool goes = map && offer.wantsLevel() && ChapterConfigHelper::isChapterOpen(level / 100, true) == 0 &&
                          TaskConfigHelper::isCanInTask(level);
        // Must come before closeDialog(), which would run the callback although the player moves
        // on to a level.
        if (goes) onClose_ = {};
        closeDialog();
        // Only locals are used from here on, as the dialog is already closing and the offer
        // belongs to one of its buttons.
        if (goes) map->showLevelSummaryByLevel(level);
    }

    void onBuyBtnClick(const LimitTaskData& offer)
    {
        const IapGiftPackageItem* package = packageOf(offer);
        if (!package) return;
        // For real money the purchase has its own guard and sound.
        if (package->priceType != IapGiftPackageItem::RealMoney) {
            if (!QzUtils::canClick("APPSTORE_PACKAGE_IAP", 1000)) return;
            playButtonEffect();
        }
        buyPackage(ownerScene, {.packageId = offer.para1, .onShortage = whileShown([this] { closeDialog(); })});
    }

    std::vector<LimitTaskItem*> pages_; // the pager's children
    std::function<void()> onClose_;
};

} // namespace

void LimitTaskView::showView(PBase* scene, int taskId, std::function<void()> onClose)
{
    // The callback is passed as a copy, because it is needed again below when no dialog can be
    // made. The caller is then told at once and doesn't wait for a dialog that never comes.
    if (auto* dialog = engine::create<LimitTaskDialog>(scene, taskId, onClose)) return dialog->show(scene);
    if (onClose) onClose();
}
