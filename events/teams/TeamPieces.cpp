/*
 * Holds shared building blocks for event screens: a dialog base, a ranking list whose rows are
 * filled late, numbered reward places and small label and item helpers. putRankList() wraps each
 * RankRow in a FilledRow, which keeps the fill function until the list asks for the view. The
 * other helpers keep no state and work on the layout part or scene they are given.
 */
#include "events/teams/TeamPieces.h"

#include "Classes/game/util/text/TextHelper.h"
#include "engine/text/Label.h"

namespace {

class FilledRow : public LazyRow {
public:
    bool init(RankRow row)
    {
        // Stored before the base class is set up, so that it is there whenever fillView() is
        // called.
        fill_ = std::move(row.fill);
        return LazyRow::init(row.pattern);
    }

private:
    void fillView() override { fill_(LayoutPart(this)); }

    std::function<void(const LayoutPart&)> fill_;
};

} // namespace

bool PanelDialog::init(const std::string& layout, const std::string& panel, PBase* scene)
{
    if (!TipDialog::init(layout, scene)) return false;
    setDialogTouchRect(panel);
    showLayoutTexts();
    return true;
}

LazyRowList* putRankList(Node* area, std::vector<RankRow> rows)
{
    std::vector<LazyRow*> made;
    for (RankRow& row : rows) made.push_back(create<FilledRow>(std::move(row)));
    auto* list = create<LazyRowList>(made, Rect({}, area->contentSize()));
    // Takes away whatever the area holds, not just an earlier list, so nothing else should be kept
    // in it.
    area->removeAllChildren();
    area->addChild(list);
    // Runs one update by hand instead of leaving the first one to the next frame.
    list->update(0);
    return list;
}

void showRewardSlots(const LayoutPart& part, const RewardSlots& slots, const std::vector<ItemCount>& rewards)
{
    for (int place = 0; place < slots.places; ++place) {
        const auto numbered = [place](std::string name) {
            // Places count from 0 in the loop and from 1 in the layout, so place 0 turns "#" into
            // "1".
            TextHelper::replacePattern(name, "#", std::to_string(place + 1));
            return name;
        };
        const ItemCount reward = place < std::ssize(rewards) ? rewards[static_cast<std::size_t>(place)] : ItemCount();
        // A reward with a count of 0 hides its place too, and those after it don't move up.
        part.show(numbered(slots.layer), reward.count > 0);
        if (reward.count < 1) continue;
        PBase::initItemIcon(part.sprite(numbered(slots.icon)), reward.itemId);
        part.write(numbered(slots.count), std::to_string(reward.count));
    }
}

void previewItem(PBase* scene, int itemId)
{
    scene->showItemDetail(itemId, 1, PBase::ItemZ, PBase::PopsIn, RibbonType::None, ButtonType::None);
}

void showLabel(const LayoutPart& part, std::string_view name, bool visible)
{
    if (Label* label = part.writeOwnText(name)) label->setVisible(visible);
}
