/*
 * Holds two dialogs that show tags as chips, both built with putTags from the filter table. The
 * one for a post keeps its choice in the visible marks of the chips and hands it to the editor on
 * confirming. The one for the player moves tags between her own list and the rest, working on a
 * copy that is stored when the dialog closes. In both, a chip's node tag is the tag's id, which
 * links a tapped node to the data.
 */
#include "Classes/game/lookbook/dialogs/LookBookTagDialogs.h"

#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/lists/Scrolling.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/game/lookbook/LookBookWays.h"
#include "Classes/game/lookbook/editor/LookBookEdit.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Items.h"
#include "engine/core/Events.h"

#include <algorithm>

namespace {

using Tags = std::vector<int>;

bool holds(const Tags& tags, int tag) { return std::ranges::count(tags, tag) > 0; }

// Sorted by id, so the chips keep the same order whatever the order of the table.
Tags allTags()
{
    constexpr int OfLookBook = 5;
    Tags tags;
    for (const NewFilterTemplate& row : NewFilterTemplate::all())
        if (row.FilterType == OfLookBook) tags.push_back(row.id());
    std::ranges::sort(tags);
    return tags;
}

// A chip for each, three in a row, in place of those that the area had. A chip's node has its tag.
Cells putTags(Screen& screen, const char* area, const char* pattern, const char* label, const Tags& tags)
{
    const Cells chips = putCells({screen.need<Node>(area), screen.need<QzLayer>(pattern), nullptr, 3}, tags.size());
    for (std::size_t i = 0; i < tags.size(); ++i) {
        const LayoutPart chip(chips.cells[i]);
        chip.root()->setTag(tags[i]);
        chip.root()->setName("tag_" + std::to_string(tags[i]));
        const NewFilterTemplate* row = NewFilterTemplate::find(tags[i]);
        // A tag without a row in the table, which a stored list may contain, still gets a chip
        // with the label's own text, so the player can see and remove it.
        if (row)
            chip.write(label, row->TextId);
        else
            chip.writeOwnText(label);
    }
    return chips;
}

class PostTagsDialog : public TipDialog {
public:
    bool init(PBase* scene, const Tags& chosen)
    {
        if (!TipDialog::init("game/json/UI/System/lookbook/lb_tag_choose_popup.json", scene)) return false;
        setDialogTouchRect("popup_bg");
        writeOwnText("title_text_label");
        writeWrapped(need<QzLayer>("lb_category_tips_label"));
        putButton(70052, [this] {
            playButtonEffect();
            // If the owner is not the editor, confirming just closes the dialog. The editor gets
            // the tags in the order of the chips, not in that of tapping.
            if (auto* editor = dynamic_cast<LookBookEdit*>(ownerScene)) editor->tagIds = marked();
            closeDialog();
        });
        chips_ = putTags(*this, "lb_tag_rect", "lb_tag_layer", "lb_category_tag_label", allTags()).cells;
        for (QzLayer* chip : chips_) {
            // A chosen tag that allTags() does not list has no chip here, so confirming drops it.
            markOf(chip)->setVisible(holds(chosen, chip->tag()));
            onCellTap(chip, [this, chip] { toggle(markOf(chip)); });
        }
        return true;
    }

private:
    static Node* markOf(const Node* chip) { return chip->findByName("lb_category_tag_choose"); }

    Tags marked() const
    {
        Tags tags;
        for (const QzLayer* chip : chips_)
            if (markOf(chip)->isVisible()) tags.push_back(chip->tag());
        return tags;
    }

    void toggle(Node* mark)
    {
        constexpr std::size_t MostTags = 5;
        // The limit stops only additions. With five marks a sixth is refused with a message, while
        // a tap on a marked chip still clears it.
        if (!mark->isVisible() && marked().size() >= MostTags) return ownerScene->tell("700305");
        mark->setVisible(!mark->isVisible());
    }

    std::vector<QzLayer*> chips_; // in the list
};

class PlayerTagsDialog : public TipDialog {
public:
    bool init(PBase* scene)
    {
        if (!TipDialog::init("game/json/UI/System/lookbook/lb_tag_popup.json", scene)) return false;
        setDialogTouchRect("popup_bg");
        for (const char* name : {"title_text_label", "lb_category01_title_label", "lb_category02_title_label"})
            writeOwnText(name);
        onTap("lb_edit_bg", [this] { setEditing(!isEditing_); })->noClickMoveEffect();
        mine_ = GameManager::getInstance()->getLookbookTags();
        showChips();
        return true;
    }

    void closeDialog() override
    {
        // The comparison heeds order: taking 3 out of {3, 7} and adding it again gives {7, 3},
        // which counts as a change. The tags are stored before the event, so its listeners read
        // the new ones.
        if (GameManager* game = GameManager::getInstance(); mine_ != game->getLookbookTags()) {
            game->setLookbookTags(mine_);
            Events::get().dispatch("EVENT_CHANGELOOKBOOKTAG");
        }
        TipDialog::closeDialog();
    }

private:
    static constexpr char LongPress[] = "ENTEREIDT";

    // Builds both lists anew from mine_, so a tag is in one or the other and not in both.
    void showChips()
    {
        Tags others = allTags();
        std::erase_if(others, [this](int tag) { return holds(mine_, tag); });
        for (QzLayer* chip : putTags(*this, "lb_tag02_rect", "lb_tag02_layer", "lb_category02_tag_label", others).cells)
            onMoveTap(chip, "lb_category02_tag_add");
        myChips_ = putTags(*this, "lb_tag01_rect", "lb_tag01_layer", "lb_category01_tag_label", mine_).cells;
        for (QzLayer* chip : myChips_) bindOwnChip(chip);
        // The new chips don't know about the editing state, so it is applied to them again.
        setEditing(isEditing_);
    }

    // The chip goes to the other list, once the tap is over.
    void onMoveTap(QzLayer* chip, const char* button)
    {
        const auto move = [this, tag = chip->tag()](Node*, QzTouchEvent&) {
            // One handler serves both lists. erase returns 0 if the tag was not hers, and then it
            // is added at the end: from {3, 7} a tap on 7 leaves {3}, and a tap on 9 gives {3, 7,
            // 9}.
            if (std::erase(mine_, tag) == 0) mine_.push_back(tag);
            // Rebuilding replaces the very chip whose touch is being handled, so it waits until
            // the handler has returned.
            runActionDelay(0, [this] { showChips(); });
        };
        LayoutPart(chip).onClick(button, move, true);
    }

    void bindOwnChip(QzLayer* chip)
    {
        onMoveTap(chip, "lb_category01_tag_delete");
        onCellTap(chip, [this, tag = chip->tag()] {
            // While editing, a tap on the chip must not leave the dialog. This also covers the
            // release after a long press, which has turned editing on by then.
            if (isEditing_) return;
            // Closing comes first, so a changed list is stored and announced before the selection
            // is.
            closeDialog();
            Events::get().dispatch("EVENT_SELECTLOOKBOOKTAG", tag);
        });
        // Holding a chip for half a second starts editing. A new touch restarts the timer, and
        // lifting the finger earlier cancels it.
        chip->setOnTouchAble([this](Node*, QzTouchEvent&) {
            unschedule(LongPress);
            scheduleOnce(
                LongPress, [this](float) { setEditing(true); }, 0.5f);
            return true;
        });
        chip->setOnTouchEnded([this](Node*, QzTouchEvent&) { unschedule(LongPress); });
    }

    void setEditing(bool editing)
    {
        isEditing_ = editing;
        write("lb_edit_label", TextHelper::translateEntryById(editing ? "700300" : "700299"));
        // Only her own chips have something to switch; tags can be added from the other list at
        // any time.
        for (QzLayer* chip : myChips_) LayoutPart(chip).show("lb_category01_tag_delete", editing);
    }

    Tags mine_;
    bool isEditing_ = false;
    std::vector<QzLayer*> myChips_; // in the list
};

} // namespace

void LookBookChooseTagDialog::showView(PBase* scene, const std::vector<int>& chosenTags)
{
    if (auto* dialog = create<PostTagsDialog>(scene, chosenTags)) dialog->show(scene);
}

void LookBookTagDialog::showView(PBase* scene)
{
    if (auto* dialog = create<PlayerTagsDialog>(scene)) dialog->show(scene);
}
