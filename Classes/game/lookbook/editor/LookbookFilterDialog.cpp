/*
 * Shows a popup of prop slots, colours, traits and styles, and turns the taps into one filter. The
 * cells of all four sections end up in one list of entries, each tying a value to its check mark,
 * while the chosen values live only in the FilterChoice. A tap changes that choice and then
 * redraws every mark from it, so marks and choice can't drift apart. The menus must be built
 * before the sections are stacked, because building a menu changes the height of its frame.
 */
#include "Classes/game/lookbook/editor/LookbookFilterDialog.h"

#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/lists/Scrolling.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "framework/layouts/QzLayerJson.h"

namespace {

using enum ItemDataManager::FilterKey;

// In the layout a section and its frame hang from their upper edges, with the first cell in its place.
struct Section {
    int kind;
    std::string name, cell;
    int columns;
};
// The space left below each section's frame, the last one included.
constexpr float SectionGap = 12;

class LookbookFilterDialog : public TipDialog {
public:
    bool init(PBase* scene, std::function<bool(const FilterChoice::Filter&)> apply)
    {
        if (!TipDialog::init("game/json/UI/System/lookbook/lb_edit_decofliter_popup.json", scene)) return false;
        showLayoutTexts();
        setDialogTouchRect("popup_bg");
        // The dialog closes only if the callback accepts the filter. Otherwise it stays open with
        // the choice untouched, so the player can loosen it.
        putButton(40145, [this, apply = std::move(apply)] {
            if (apply(choice_.filter()))
                closeDialog();
            else
                ownerScene->tell("2336");
        });
        resetButton_ = putButton(40185, [this] {
            choice_.clear();
            refresh();
        });

        createDecorationMenu();
        for (const Section& section : {Section{Colors, "color", "color", 3},
                                       {Parameters, "property", "property", 2},
                                       {Styles, "tags", "tags_color", 3}})
            createMenu(section);
        stackSections();
        refresh();
        return true;
    }

private:
    struct Entry {
        int kind;
        std::string value;
        // Belongs to the layout or to a copied cell; the entry only points to it.
        Node* mark; // in the list
    };

    void onShow() override { setClickOutsideCloseByTipModalDialog(true); }

    // The slots have fixed cells in the layout, so nothing is copied here. The value of an entry
    // is the number of the DressType as text.
    void createDecorationMenu()
    {
        for (const auto& [type, name] : propSlots)
            addEntry(need<QzLayer>(std::string("decoration_") + name),
                     {FilterChoice::Slots, std::to_string(static_cast<int>(type)),
                      need<Node>(name + std::string("_select"))});
    }

    // Copies the section's pattern cell once for each option and lays the copies out in rows from
    // the pattern's place, to the right and then down.
    void createMenu(const Section& section)
    {
        auto* pattern = need<QzLayer>(section.cell);
        const Size step = pattern->contentSize();
        const std::vector<FilterChoice::Option> options = FilterChoice::optionsOf(section.kind);
        for (int i = 0; const FilterChoice::Option& option : options) {
            const LayoutPart cell = LayoutPart::copy(pattern, pattern->parent());
            // Column and row of the cell: in three columns, option 4 gets column 1 and row 1, one
            // step right of the pattern and one below it.
            const Vec2 place{static_cast<float>(i % section.columns), static_cast<float>(i / section.columns)};
            cell.root()->setPosition(pattern->position() + Vec2{place.x * step.width, -place.y * step.height});
            cell.root()->setZOrder(pattern->zOrder());
            cell.root()->setName(option.value);
            cell.write(section.name + "_name_label", option.text);
            cell.showPicture(section.name + "_icon", option.picture);
            addEntry(convertToQzBase(cell.root()), {section.kind, option.value, cell.find(section.name + "_select")});
            ++i;
        }
        // The pattern was only a model; the first copy stands exactly where it was.
        pattern->setVisible(false);

        // Rounds up, so 7 options in 3 columns make (7 + 2) / 3 = 3 rows. The frame already has
        // room for one row and grows by the other two.
        const int rows = (static_cast<int>(options.size()) + section.columns - 1) / section.columns;
        Node* frame = need<Node>(section.name + "_frame");
        frame->setContentSize(
            {frame->contentSize().width, frame->contentSize().height + step.height * static_cast<float>(rows - 1)});
    }

    // Puts the sections below each other in a new layer and makes that layer scroll. Heights are
    // first counted downwards from zero, as the total isn't known until the last frame is
    // measured.
    void stackSections()
    {
        auto* content = engine::create<QzLayer>();
        float height = 0;
        std::vector<Node*> sections;
        for (const std::string name : {"decoration", "color", "property", "tags"}) {
            sections.push_back(need<Node>(name + "_layer"));
            sections.back()->setPosition(0, -height);
            // The bottom of a frame lies below its section's origin and is negative. A bottom at
            // -100 adds 12 + 100 = 112, so the next section starts at -112.
            height += SectionGap - need<Node>(name + "_frame")->boundingBox().bottom();
        }
        // Lifts everything by the total, so that the content runs from 0 up to height. With frames
        // ending at -100 and -60 the total is 184, and the sections land at 184 and 72.
        for (Node* section : sections) {
            section->moveTo(content);
            section->setY(section->y() + height);
        }
        content->setContentSize({need<Node>("filter_list_rect")->contentSize().width, height});
        putScrolling(need<Node>("filter_list_rect"), content, need<Node>("arrow"));
    }

    void addEntry(QzBase* cell, const Entry& entry)
    {
        entries_.push_back(entry);
        // The entry is captured by value, so the handler doesn't depend on where the growing
        // vector keeps its elements. toggle answers null, or the id of a text that tells why the
        // value wasn't taken.
        onCellTap(cell, [this, entry] {
            playButtonEffect();
            if (const char* tooMany = choice_.toggle(entry.kind, entry.value)) ownerScene->tell(tooMany);
            refresh();
        });
    }

    void refresh()
    {
        // Goes through all sections, since the reset button can change marks in each of them.
        for (const Entry& entry : entries_) entry.mark->setVisible(choice_.has(entry.kind, entry.value));
        resetButton_->setGrayEnabled(choice_.filter().empty());
    }

    FilterChoice choice_;
    std::vector<Entry> entries_;
    TextButton* resetButton_ = nullptr; // in the layout
};

} // namespace

TipDialog* createLookbookFilterDialog(PBase* scene, std::function<bool(const FilterChoice::Filter&)> apply)
{
    return create<LookbookFilterDialog>(scene, std::move(apply));
}
