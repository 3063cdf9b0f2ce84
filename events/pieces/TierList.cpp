/*
 * Fills cells with the rewards of an event and decides whether one can be claimed. build() makes
 * the cells, files them by reward index and fills them in; refresh() asks for the rewards again
 * and redraws only what changes, finding each cell by that index. The list keeps the event's id,
 * not the event, and tiers() looks it up at each call. mayClaim() doesn't depend on the cells: it
 * reads the reward anew, so a tap is judged by the present state and not by what is drawn.
 */
#include "events/pieces/TierList.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/game/util/items/ItemConfigHelper.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Events.h"
#include "engine/core/Lookup.h"
#include "events/ActivityHelper.h"
#include "framework/nodes/QzSprite.h"

namespace {

// Null for an empty name, for a node that isn't there and for one of another type, so callers can
// skip all three with one check.
template <class T = Node>
T* partOf(const Node* cell, std::string_view name)
{
    return name.empty() ? nullptr : dynamic_cast<T*>(cell->findByName(name));
}

void showPicture(QzSprite* sprite, const char* name)
{
    const std::string file = std::string("game/ui/system/activity/common/") + name + ".png";
    // States are redrawn at each refresh, so a picture that already shows isn't loaded again.
    if (sprite->getSpriteFileName() != file) sprite->loadSpriteTexture(file);
}

std::string shortfall(const ActivityTemplate& event, const ActivityAwardInfo& tier)
{
    // An event without a token type has no token name to give, so a general word stands in.
    const std::string money =
        event.TokenType ? ActivityHelper::getTokenName(event) : TextHelper::translateEntryById("2423");
    return TextHelper::fillIn(tier.isPaid ? "2415" : "2420", {{"<money>", money}});
}

} // namespace

void showTier(Node* cell, const ActivityTemplate& event, const ActivityAwardInfo& tier, const TierNames& names)
{
    const auto write = [cell](std::string_view name, const std::string& text) {
        if (!name.empty()) LayoutPart(cell).write(name, text);
    };
    PBase::initItemIcon(partOf<QzSprite>(cell, names.icon), tier.itemId);
    PBase::initItemIcon(partOf<QzSprite>(cell, names.tokenIcon), event.TokenType);
    write(names.name, ItemConfigHelper::getItemName(tier.itemId));
    // For a count of 1 the label isn't written at all and keeps the text it had.
    if (tier.itemCount > 1) write(names.count, std::to_string(tier.itemCount));
    write(names.tokenCount, std::to_string(tier.tokenCount));
    showTierState(cell, tier.state, names);
}

void showTierState(const Node* cell, RewardState state, const TierNames& names)
{
    const bool isClaimed = state == RewardState::Claimed, isAvailable = state == RewardState::Available;
    if (Node* mark = partOf(cell, names.claimed)) mark->setVisible(isClaimed);
    if (Node* mark = partOf(cell, names.available)) mark->setVisible(isAvailable);
    if (auto* mark = partOf<QzSprite>(cell, names.state)) {
        // For a reward not reached yet the mark is hidden, so the picture chosen below doesn't
        // matter then.
        mark->setVisible(isClaimed || isAvailable);
        showPicture(mark, isClaimed ? "btn_claimed" : "bth_available");
    }
    if (auto* background = partOf<QzSpriteImageView>(cell, names.background)) {
        background->keepContentSize(true);
        showPicture(background, isAvailable ? "common_listbox_bg02" : "common_listbox_bg");
    }
}

bool mayClaim(PBase* scene, const ActivityTemplate& event, int rewardId, const TierTips& tips)
{
    const std::optional<ActivityAwardInfo> tier = ActivityHelper::getReward(event, rewardId);
    // A reward that no longer exists is answered like an event that is over. This check comes
    // first because the branches below dereference the tier.
    if (!tier || !ActivityHelper::isOpen(&event))
        scene->tell(texts::EventIsOver);
    else if (tier->state == RewardState::Claimed)
        scene->tell(tips.claimed);
    else if (tier->state == RewardState::NotReached)
        scene->showTextTip(tips.notReached ? tips.notReached(*tier) : shortfall(event, *tier));
    else
        return true;
    return false;
}

// Doesn't run setup.fill: only refresh() does, so a page that uses it must call refresh() after
// this.
void TierList::build(const ActivityTemplate& event, Setup setup)
{
    activityId_ = event.id();
    setup_ = std::move(setup);
    // Needs activityId_ and setup_ to be set already, as tiers() reads the event and the filter
    // from them.
    const std::vector<ActivityAwardInfo> listed = tiers();
    const Cells made = (setup_.isSideways ? putCellsSideways : putCells)(setup_.grid, listed.size());
    list_ = made.list;
    cells_.clear();
    for (std::size_t i = 0; i < listed.size(); ++i) {
        const int id = listed[i].rewardIndex;
        cells_[id] = made.cells[i];
        showTier(made.cells[i], event, listed[i], setup_.names);
        // The handler holds its own copies of the callback and the id, so it doesn't depend on
        // setup_ staying as it is.
        if (setup_.onTap) onCellTap(made.cells[i], [onTap = setup_.onTap, id] { onTap(id); });
    }
}

void TierList::refresh() const
{
    // Before the first build() there is no event to ask for, as activityId_ is still 0.
    if (cells_.empty()) return;
    for (const ActivityAwardInfo& tier : tiers()) {
        QzLayer* shown = cell(tier.rewardIndex);
        // A reward that came to be listed after build() has no cell until the next build().
        if (!shown) continue;
        showTierState(shown, tier.state, setup_.names);
        if (setup_.fill) setup_.fill(shown, tier);
    }
}

std::vector<ActivityAwardInfo> TierList::tiers() const
{
    std::vector<ActivityAwardInfo> all = ActivityHelper::getRewards(ActivityTemplate::get(activityId_));
    // Removes what the filter rejects; the order of the rest stays.
    if (setup_.isListed) std::erase_if(all, std::not_fn(setup_.isListed));
    return all;
}

QzLayer* TierList::cell(int rewardId) const { return valueOr(cells_, rewardId); }
