/*
 * Holds the popups around lookbook events: the sort order, the prizes of a tier, the choice of
 * styles and tags, and the preview of a new event. They share a base that loads the layout and its
 * texts, and a helper that shows a dialog and lets a tap beside it close it. Choices are kept in
 * the dialog until its confirm button is tapped; then they go to the model or out as an event.
 * Closing in another way therefore leaves the earlier state as it was.
 */
#include "Classes/game/lookbook/events/LBEventDialogs.h"

#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/lists/Scrolling.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/RankMedal.h"
#include "Classes/game/lookbook/LBEventModel.h"
#include "Classes/game/lookbook/events/LBEventPieces.h"
#include "Classes/game/scene/dressup/menu/FilterChoice.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/StringUtils4Me.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Events.h"
#include "engine/core/Events.h"
#include "engine/core/Lookup.h"

namespace {

class LBEventDialog : public TipDialog {
protected:
    bool init(const std::string& layout, PBase* scene)
    {
        if (!TipDialog::init(lbevent::layoutPath(layout), scene)) return false;
        setDialogTouchRect("common_popup");
        showLayoutTexts();
        return true;
    }
};

// Takes the result of create as it comes: null passes through, so callers needn't test it. Closing
// by a tap beside is switched on after show.
TipDialog* showUntilTapBeside(TipDialog* dialog, PBase* scene)
{
    if (!dialog) return nullptr;
    dialog->show(scene);
    dialog->setClickOutsideCloseByTipModalDialog(true);
    return dialog;
}

// --- the order of the running events ---

class LBEventSortView : public LBEventDialog {
public:
    bool init(PBase* scene)
    {
        if (!LBEventDialog::init("lb_pop_sort", scene)) return false;
        // Works on copies of the model's order, which apply writes back.
        type_ = model().sortType;
        ascending_ = model().sortAscending;
        for (const Option& option : types) onChoice(option.area, type_, option.value);
        for (const Option& option : orders) onChoice(option.area, ascending_, option.value);
        putButton(40130, lbevent::guarded([this] { apply(type_, ascending_); }));
        // The button's look is picked once, from the order in force when the dialog opens. Its
        // handler asks the model too, so marks that are set but not yet applied don't count: with
        // the usual order in force it only shows a message and stays open.
        putButton(isUsual() ? 40129 : 40133, lbevent::guarded([this] {
                      if (isUsual())
                          ownerScene->tell("700239");
                      else
                          apply(LBEventModel::ByEnd, 0);
                  }));
        showSortInfo();
        return true;
    }

private:
    struct Option {
        int value;
        const char *area, *mark;
    };
    static constexpr Option types[] = {
        {LBEventModel::ByEnd, "type_time_layer", "time_select_icon"},
        {LBEventModel::ByEntries, "type_particpant_layer", "particpant_select_icon"},
        {LBEventModel::PaidInDiamonds, "type_diamond_layer", "diamond_select_icon"},
        {LBEventModel::PaidInGold, "type_gold_layer", "gold_select_icon"},
        {LBEventModel::PaidInPresent2, "type_present02_layer", "present02_select_icon"},
        {LBEventModel::PaidInPresent1, "type_present01layer", "present01_select_icon"},
    };
    static constexpr Option orders[] = {{0, "descending_select_bg", "descending_select_icon"},
                                        {1, "ascending_select_bg", "ascending_select_icon"}};

    static LBEventModel& model() { return *LBEventModel::getInstance(); }
    // The usual order is by end with the descending mark, the same pair that the reset button
    // applies.
    static bool isUsual() { return model().sortType == LBEventModel::ByEnd && model().sortAscending == 0; }

    // The setting is captured by reference and written long after this call. That works only
    // because callers pass type_ or ascending_, members that live as long as the dialog; a local
    // variable would dangle.
    void onChoice(const char* area, int& setting, int value)
    {
        onTap(area, [this, &setting, value] {
            playButtonEffect();
            setting = value;
            showSortInfo();
        })->noClickMoveEffect();
    }

    void showSortInfo()
    {
        for (const Option& option : types) need<Node>(option.mark)->setVisible(option.value == type_);
        for (const Option& option : orders) need<Node>(option.mark)->setVisible(option.value == ascending_);
    }

    // The model is changed before the event goes out, so that listeners who read it find the new
    // order.
    void apply(int type, int ascending)
    {
        model().sortType = type;
        model().sortAscending = ascending;
        Events::get().dispatch("EVENT_LBEVENT_REFRESDHPORCESSINGEVENT");
        closeDialog();
    }

    int type_ = 0, ascending_ = 0;
};

// --- prizes ---

class LBEventRankAwardView : public LBEventDialog {
public:
    // Opens even for an unknown tier: showTier is still called, but the list of prizes isn't
    // built.
    bool init(PBase* scene, int tierId)
    {
        if (!LBEventDialog::init("lb_pop_rank", scene)) return false;
        lbevent::showTier(LayoutPart(need<Node>("reward_item_layer")), tierId,
                          {"reward_item_icon_l", "reward_item_icon_s", "reward_item_num_label"});
        const SponsorTemplate* tier = SponsorTemplate::find(tierId);
        if (!tier) return true;

        // Pairs the tier's ids and numbers into prizes whose order is the ranking: the prize at
        // index 0 belongs to rank 1.
        const std::vector<ItemCount> prizes = itemsOf(tier->rewardIdRun(), tier->rewardNumRun());
        const Cells rows =
            putCells({.area = need<Node>("reward_rank_rect"), .pattern = need<QzLayer>("reward_rank_first_layer")},
                     prizes.size());
        for (std::size_t i = 0; i < prizes.size(); ++i) {
            const LayoutPart row(rows.cells[i]);
            showRank(row.root(), {"rank_first_icon", "rank_fourth_plate", "rank_fourth_label"},
                     static_cast<int>(i) + 1);
            PBase::initItemIcon(row.sprite("reward_item_icon_l"), prizes[i].itemId);
            // An item missing from the tables leaves the name label as the pattern has it; icon
            // and count don't depend on this lookup.
            if (const ItemBase* item = ItemDataManager::getInstance()->getItemById(prizes[i].itemId))
                row.write("reward_item_name_label", item->name);
            row.write("reward_item_num_label", std::to_string(prizes[i].count));
        }
        return true;
    }
};

// --- styles and tags ---

class LBEventStyleTagView : public LBEventDialog {
public:
    // Takes the earlier choice as comma-separated values, such as "A1,D2" for the style, and
    // toggles each one on before the marks are drawn. Both tabs are built at once, and switching
    // between them only shows and hides.
    bool init(PBase* scene, LBEventTab first, const std::string& style, const std::string& tag)
    {
        if (!LBEventDialog::init("lb_pop_tags", scene)) return false;
        for (const Tab& tab : tabs) {
            for (const std::string& value : StringUtils4Me::split(tab.id == LBEventTab::Styles ? style : tag, ','))
                choice_.toggle(tab.kind, value);
            createMenu(tab);
            // The tab is captured by reference, which is sound because it is an element of the
            // static table and not a copy on the stack.
            onTap(tab.name + std::string("_tab_layer"), [this, &tab] {
                if (tab.id == shown_) return;
                AudioHelper::getInstance()->playGameEffect("Common:button2");
                showTab(tab.id);
            })->noClickMoveEffect();
        }
        putButton(40145, [this] {
            // The order is fixed: styles, a semicolon, then tags. The semicolon is sent even if
            // nothing is chosen, so a receiver can split the text at it.
            Events::get().dispatch("EVENT_LBEVENT_SELECTSTYLEANDTAG", joined(Parameters) + ';' + joined(Styles));
            closeDialog();
        });
        // Called directly and not through the tap handler, which returns early for the tab in
        // shown_. That member starts as Styles, so a first tab of Styles would otherwise never be
        // drawn.
        showTab(first);
        showChecks();
        return true;
    }

private:
    using enum ItemDataManager::FilterKey;
    struct Tab {
        LBEventTab id;
        int kind, columns;
        const char *name, *area, *cell, *title, *hint;
    };
    // The names cross over here: the Styles tab lists the filter key Parameters, and the Tags tab
    // lists the filter key Styles. Code that reads choice_ must use the kind and not the tab's id.
    static constexpr Tab tabs[] = {
        {LBEventTab::Styles, Parameters, 2, "property", "property_rect", "property_frame", "2313", "2311"},
        {LBEventTab::Tags, Styles, 4, "tags", "info_scroll_rect", "tag_layer001", "2314", "2312"},
    };
    struct Check {
        int kind;
        std::string value;
        Node* mark; // in a list
    };

    void createMenu(const Tab& tab)
    {
        const std::vector<FilterChoice::Option> options = FilterChoice::optionsOf(tab.kind);
        const Cells made = putCells(
            {.area = need<Node>(tab.area), .pattern = need<QzLayer>(tab.cell), .columns = tab.columns}, options.size());
        for (std::size_t i = 0; i < options.size(); ++i) {
            const LayoutPart cell(made.cells[i]);
            cell.root()->setName("choice_" + options[i].value);
            cell.write("cell_label", options[i].text);
            cell.showPicture("cell_icon", options[i].picture);
            checks_.push_back({tab.kind, options[i].value, cell.find("cell_choose")});
            // Kind and value are captured by copy, as the options are gone when this method
            // returns.
            onCellTap(made.cells[i], [this, kind = tab.kind, value = options[i].value] {
                playButtonEffect();
                if (const char* tooMany = choice_.toggle(kind, value)) ownerScene->tell(tooMany);
                showChecks();
            });
        }
    }

    // Switches layers, backgrounds and label styles of both tabs in one pass. The hint has a
    // single label for both, so only the open tab writes it.
    void showTab(LBEventTab id)
    {
        constexpr int OpenStyle = 509, OtherStyle = 609;
        shown_ = id;
        for (const Tab& tab : tabs) {
            const std::string name = tab.name, title = TextHelper::translateEntryById(tab.title);
            const bool isOpen = tab.id == id;
            need<Node>(name + "_layer")->setVisible(isOpen);
            need<Node>(name + "_bg_choose")->setVisible(isOpen);
            need<Node>(name + "_bg")->setVisible(!isOpen);
            UILabelHelper::reloadLabelWithConfig(write(name + "_label", title), title, isOpen ? OpenStyle : OtherStyle);
            if (isOpen) write("text001_label", TextHelper::translateEntryById(tab.hint));
        }
    }

    void showChecks()
    {
        // Covers the hidden tab as well, so its marks are right when it is opened.
        for (const Check& check : checks_) check.mark->setVisible(choice_.has(check.kind, check.value));
    }

    // The chosen values of one kind with commas between them, or an empty text if there are none.
    std::string joined(int kind) const
    {
        std::string text;
        for (const std::string& value : valueOr(choice_.filter(), kind)) text += (text.empty() ? "" : ",") + value;
        return text;
    }

    FilterChoice choice_;
    std::vector<Check> checks_;
    LBEventTab shown_ = LBEventTab::Styles;
};

// --- the last look at a new event ---

class LBEventSponsorConfirmView : public LBEventDialog {
public:
    // Fills the preview from the draft alone, apart from the sponsor's name, which comes from the
    // player's own data.
    bool init(PBase* scene, const LBEventDraft& draft)
    {
        if (!LBEventDialog::init("lb_pop_preview", scene)) return false;
        const LayoutPart all(layoutJson);
        lbevent::showTier(all, draft.rewardsId, {"item_icon_l", "item_icon_s"});
        lbevent::writeLine(all, "event_name_label", draft.title);
        lbevent::writeLine(all, "sponsor_name_label", GameManager::getInstance()->playerData.name);
        lbevent::writeParagraph(all, "event_description_label", draft.description);
        lbevent::showStyleAndTag(all, draft.style, draft.tag,
                                 {.chip = "tag_bg", .noStyle = "style_no_set_label", .noTag = "tag_no_set_label"});
        // A draft has no end time yet, so the fixed length of an event is shown instead of a
        // countdown.
        write("event_time_label", TextHelper::formatDuring(lookbook_events::Duration));
        putButton(40127, lbevent::guarded([this] { closeDialog(); }));
        // Keeps its own copy of the draft, because the reference given to init need not last until
        // the tap. Unlike the button before it, this one doesn't close the dialog.
        putButton(40128, lbevent::guarded([draft] { LBEventModel::getInstance()->sendSponsorEvent(draft); }));
        return true;
    }
};

} // namespace

void showLBEventSortView(PBase* scene) { showUntilTapBeside(create<LBEventSortView>(scene), scene); }

void showLBEventRankAwardView(PBase* scene, int tier)
{
    if (auto* dialog = create<LBEventRankAwardView>(scene, tier)) dialog->show(scene);
}

void showLBEventStyleTagView(PBase* scene, LBEventTab tab, const std::string& style, const std::string& tag)
{
    showUntilTapBeside(create<LBEventStyleTagView>(scene, tab, style, tag), scene);
}

TipDialog* showLBEventSponsorConfirmView(PBase* scene, const LBEventDraft& draft)
{
    return showUntilTapBeside(create<LBEventSponsorConfirmView>(scene, draft), scene);
}
