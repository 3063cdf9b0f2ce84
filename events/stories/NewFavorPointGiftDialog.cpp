/*
 * Lets the player pick gifts for a character, previews the points they would bring, and gives them
 * all in one go. Picks are only counts in picks_ until sendCommitGift(); refreshGifts() redraws
 * the cells, the mask and the point total from picks_, open_ and the owned amounts, so a change to
 * the first two must be followed by it. At most one cell is open at a time, and 0 in open_ means
 * none. Hearts show points already given, never the picks, and are redrawn only on opening and
 * after giving.
 */
#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/Bar.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/text/OutOf.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/core/Lookup.h"
#include "events/pieces/Cells.h"
#include "events/stories/FavourDialogs.h"
#include "events/stories/Favours.h"
#include "events/stories/Flourish.h"
#include "framework/bridge/QzUtils.h"
#include "framework/nodes/QzSprite.h"

namespace {

// The number of All is also part of the placeholder name "button_40114" in initCell(), so the two
// have to change together.
enum Button { All = 40114, Send = 40115 };
enum Style { Points = 1007, Count = 1104, Picked = 7052 };
// The mask lies between the two cell depths: it covers the closed cells and leaves the open one
// above it.
enum Depth { Cell = 100, Mask, OpenCell }; // above the rest of the layout
constexpr int Columns = 3;

void restyle(Label* label, const std::string& text, Style style)
{
    if (label) UILabelHelper::reloadLabelWithConfig(label, text, style);
}

class FavourGiftDialog : public TipDialog {
public:
    bool init(const ActivityTemplate& event, int character, PBase* scene)
    {
        if (!TipDialog::init("game/json/UI/System/activity/activity20_popup/activity20_sentgift_popup.json", scene))
            return false;
        event_ = &event;
        character_ = character;
        need<QzSprite>("model")->loadSpriteTexture("game/ui/system/activity/template20/model_0" +
                                                   std::to_string(character) + ".png");
        write("title_text_label", TextHelper::translateEntryById("2500"));
        write("lovepoint_label", TextHelper::translateEntryById("2499"));
        // The last reward's tokenCount serves as the maximum, so this depends on the order in
        // which rewardsOf() returns them, as does stillUseful(). Without rewards the label isn't
        // written.
        if (const auto rewards = favours::rewardsOf(event, character); !rewards.empty())
            write("lovepoint_max_label", "/" + std::to_string(rewards.back().tokenCount));
        putButton(Send, [this] { sendCommitGift(); });
        // The cells must exist before refreshGifts(), which goes through cells_.
        createGiftList();
        refreshHearts(false);
        refreshGifts();
        return true;
    }

private:
    // A heart throbs when it gets full, and so does the one that is being filled.
    void refreshHearts(bool animate)
    {
        const std::vector<float> hearts = favours::heartsOf(*event_, character_);
        for (std::size_t i = 0; i < favours::Hearts; ++i) {
            const std::string name = "heart_0" + std::to_string(i + 1);
            Node* heart = need<Node>(name);
            // Hearts beyond the ones this character has are hidden, and their bars are left alone.
            heart->setVisible(i < hearts.size());
            if (i >= hearts.size()) continue;
            ProgressNode* bar = barOf(need<QzSprite>(name + "_fill"));
            // Read before the bar is set, or a heart that has just been filled would count as full
            // already. Going from 60 to 100 throbs, 100 to 100 doesn't, and a heart still at 0
            // doesn't either.
            const bool wasFull = bar->percentage() >= 100;
            bar->setPercentage(hearts[i]);
            if (animate && hearts[i] > 0 && !wasFull)
                playFlourish("game/skeleton/Getheart/Getheart", "animation", heart,
                             {heart->contentSize().width / 2, heart->contentSize().height / 2}, 1);
        }
    }

    // --- picking gifts ---

    void createGiftList()
    {
        auto* pattern = need<QzLayer>("gift_01_layer");
        for (int place = 0; const int gift : favours::giftsFor(character_)) {
            // Fills rows from the left: with 3 columns the fifth gift has place 4, which gives
            // column 1 and row 1, both counted from 0.
            const LayoutPart cell = cells_[gift] = copyBeside(pattern, place % Columns, place / Columns);
            ++place;
            initCell(cell, gift);
        }
        pattern->setVisible(false);
        need<Node>("gift_mask")->setZOrder(Mask);
        onTap("gift_bg_02", [this] { openCell(0); })->noClickMoveEffect();
    }

    void initCell(const LayoutPart& cell, int gift)
    {
        // This helper holds a reference to cell and is used only inside initCell(). The actions
        // live longer, so they capture the gift by value.
        const auto on = [&cell](const char* name, std::function<void()> action) {
            cell.onClick(
                name, [action = std::move(action)](Node*, QzTouchEvent&) { action(); }, true);
        };
        cell.root()->setName("gift_" + std::to_string(gift));
        PBase::initItemIcon(cell.sprite("gift_01_icon"), gift);
        on("gift_01_bg", [=, this] { onGiftTap(gift); });
        on("gift_01_add_btn", [=, this] { pick(gift, picks_[gift] + 1); });
        on("gift_01_reduce_btn", [=, this] { pick(gift, picks_[gift] - 1); });
        if (Node* place = cell.find("button_40114")) {
            TextButton* all = TextButton::createFromConfig(All, "game_arial");
            all->addByPlaceHolder(place);
            // Adds what is needed to reach the maximum, but no more than is owned. With 2 picked,
            // 3 still useful and 10 owned it picks 5; with 4 owned it picks 4.
            all->setClickCallback([=, this] { pick(gift, std::min(owned(gift), picks_[gift] + stillUseful(gift))); });
        }
    }

    void onGiftTap(int gift)
    {
        if (open_ == gift) return;
        // While another cell is open, a tap only closes that one and picks nothing. A gift the
        // player has none of can't be opened.
        if (open_ != 0 || owned(gift) == 0) return openCell(0);
        // Set before pick(), whose refresh then draws the cell as open, and the first tap already
        // picks one.
        open_ = gift;
        pick(gift, picks_[gift] + 1);
    }

    void pick(int gift, int count)
    {
        // Callers may pass one too many or one too few, as the add and reduce buttons do; the
        // limits are kept here. Reducing to nothing leaves an entry of 0 in the map.
        picks_[gift] = std::clamp(count, 0, owned(gift));
        refreshGifts();
    }

    int64_t pointsWithPicks() const
    {
        int64_t points = favours::pointsOf(*event_, character_);
        // The count is widened before the multiplication, so a large count times a large value
        // can't overflow an int.
        for (const auto& [gift, count] : picks_) points += int64_t{count} * favours::valueOf(gift, character_);
        return points;
    }

    // How many more of them it takes to fill the last heart.
    int stillUseful(int gift) const
    {
        const std::vector<ActivityAwardInfo> rewards = favours::rewardsOf(*event_, character_);
        // The picks are already part of the points, so this is what remains after them, and it is
        // negative once they go past the maximum.
        const int64_t missing = rewards.empty() ? 0 : rewards.back().tokenCount - pointsWithPicks();
        // At least 1, since it is the divisor below.
        const int value = std::max(1, favours::valueOf(gift, character_));
        // Rounds up: 25 points missing at 10 a gift gives (25 + 9) / 10 = 3. Nothing missing gives
        // 0, and an overshoot is cut to 0.
        return static_cast<int>(std::max<int64_t>(0, (missing + value - 1) / value));
    }

    void openCell(int gift)
    {
        open_ = gift;
        refreshGifts();
    }

    void refreshGifts()
    {
        for (const auto& [gift, cell] : cells_) {
            const int picked = valueOr(picks_, gift);
            const std::string count = outOf(picked, owned(gift));
            // The label is written first and restyled with the same text, so both calls need the
            // same string.
            restyle(cell.write("gift_01_num_label", count), count, gift == open_ ? Picked : Count);
            cell.show("gift_01_none_mask", owned(gift) == 0);
            cell.show("gift_01_choose_icon", picked > 0);
            cell.show("gift_01_choose_layer", gift == open_);
            cell.root()->setZOrder(gift == open_ ? OpenCell : Cell);
        }
        need<Node>("gift_mask")->setVisible(open_ != 0);
        LayoutPart(need<Node>("gift_addpoint_layer"))
            .write("gift_addpoint_label", open_ == 0 ? ""
                                                     : TextHelper::translateEntryById("2499") + "+" +
                                                           std::to_string(favours::valueOf(open_, character_)));
        // The total includes the picks, and takes the Picked style only while they add something
        // to the points already given.
        const int64_t total = pointsWithPicks();
        const std::string points = std::to_string(total);
        restyle(write("lovepoint_num_label", points), points,
                total > favours::pointsOf(*event_, character_) ? Picked : Points);
    }

    void sendCommitGift()
    {
        if (!QzUtils::canClick("GIVEFAVOURGIFT", 500)) return;
        std::map<int, int> gifts = picks_;
        // Entries reduced to 0 are dropped, or they would be sent along and a selection of nothing
        // wouldn't look empty.
        std::erase_if(gifts, [](const auto& gift) { return gift.second == 0; });
        const bool isFull = favours::isFull(*event_, character_);
        // A full character is reported first, even when nothing is picked.
        if (isFull || gifts.empty()) return ownerScene->tell(isFull ? "2605" : "2606");
        favours::give(*event_, character_, gifts, whileShown([this] {
            // Cleared before the refreshes, or the gifts just given would be counted a second time
            // as picks. openCell(0) comes last and redraws the cells and the total.
            picks_.clear();
            refreshHearts(true);
            openCell(0);
        }));
    }

    const ActivityTemplate* event_ = nullptr;
    int character_ = 0;
    std::map<int, LayoutPart> cells_; // by gift
    std::map<int, int> picks_;
    int open_ = 0; // the gift whose buttons show
};

} // namespace

void NewFavorPointGiftDialog::showView(const ActivityTemplate& event, int character, PBase* scene)
{
    if (auto* dialog = engine::create<FavourGiftDialog>(event, character, scene)) dialog->show(scene);
}
