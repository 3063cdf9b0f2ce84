// Packages whose contents the player chooses herself. Players who are back after a long time have an event of their
// own.
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/purchases/PackageParts.h"
#include "Classes/game/scene/purchases/PackagePurchase.h"
#include "Classes/game/util/purchases/IapGiftPackageItem.h"
#include "Classes/game/util/text/StringUtils4Me.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Events.h"
#include "config/tables/Purchases.h"
#include "engine/core/Events.h"
#include "engine/core/Lookup.h"
#include "events/ActivityScene.h"
#include "events/ActivityViewBase.h"
#include "events/pieces/Cells.h"
#include "events/pieces/EventTips.h"
#include "events/shops/OptionalPackagePopView.h"
#include "events/shops/PackageInfoDialog.h"

namespace {

using Selection = std::vector<int>;

// "4101;4107"
std::string textOf(const Selection& selection)
{
    std::string text;
    // The separator goes before each id but the first. An empty selection gives an empty text.
    for (const int id : selection) text += (text.empty() ? "" : ";") + std::to_string(id);
    return text;
}

// "3001,4101;4107|3002,4203"
std::map<int, Selection> readChoices(const std::string& text)
{
    // The example above gives 3001 with 4101 and 4107, and 3002 with 4203.
    std::map<int, Selection> choices;
    for (const std::string& choice : StringUtils4Me::split(text, "|")) {
        const std::vector<std::string> halves = StringUtils4Me::split(choice, ",");
        // A part without a comma is skipped, so an empty text gives no choices at all.
        if (halves.size() < 2) continue;
        // Starts from an empty selection, so if a package is named twice, the later part replaces
        // the earlier one instead of adding to it.
        Selection& selection = choices[leadingInt(halves[0])] = {};
        for (const std::string& id : StringUtils4Me::split(halves[1], ";")) selection.push_back(leadingInt(id));
    }
    return choices;
}

std::string textOf(const std::map<int, Selection>& choices)
{
    std::string text;
    // Packages without a choice are left out. If 3001 has 4101 and 4107 and 3002 has none, the
    // text is "3001,4101;4107", and it is empty if nothing was chosen. The map puts the packages
    // in ascending order of their ids.
    for (const auto& [id, selection] : choices)
        if (!selection.empty()) text += (text.empty() ? "" : "|") + std::to_string(id) + "," + textOf(selection);
    return text;
}

// An id that names no package doesn't count as sold out, although canBuyPackage is false for it as
// well.
bool isSoldOut(int packageId) { return packageById(packageId) && !canBuyPackage(packageId); }

// Shows a card for each custom package and remembers in rows_ what was chosen for it. A card opens
// the dialog, whose event leads to select: it stores the choice, redraws the card and writes all
// choices as text into the scene's command. When the page is built again, init reads them back
// from the request. A purchase sends the choice of one package, and the event that follows it
// empties that choice if the package can be bought again.
class OptionalPackageView : public ActivityViewBase {
public:
    bool init(const PageRequest& request)
    {
        if (!ActivityViewBase::init(request, "game/json/UI/System/event/event_31_customize/event_31_customize.json"))
            return false;
        // Only rows that exist are found, so this has to come after the cards are built. Choices
        // for packages without a card are dropped.
        for (const auto& [id, selection] : readChoices(request.text))
            if (Row* row = engine::lookUp(rows_, id)) row->selection = selection;
        return true;
    }

    void onEnter() override
    {
        ActivityViewBase::onEnter();
        listen("EVENT_OPTIONALPACKAGE_CHOOSE_ITEM", [this](Event& event) {
            // Null if the event carries something else. Only the page of the scene's current event
            // takes the choice.
            const auto* choice = event.get<OptionalPackageChoice>();
            if (choice && isCurrent()) select(choice->packageId, choice->selection);
        });
        // A package that can be bought again starts over with empty slots. An event without an id
        // is ignored, and select ignores ids that have no card here.
        listen("EVENT_REFRESHPACKAGEBTN", [this](Event& event) {
            // One that is sold out goes on showing what she took.
            if (const int* bought = event.get<int>(); bought && canBuyPackage(*bought)) select(*bought, {});
        });
    }

private:
    struct Row {
        LayoutPart card; // nodes of the layout
        // Their number is how many packages must be chosen.
        std::vector<QzLayer*> slots;
        TextButton *chooseButton = nullptr, *buyButton = nullptr;
        // May be shorter than slots. The package can be bought only when both have the same
        // length.
        Selection selection;
    };

    // --- building ---

    void initInfoLayer() override
    {
        ActivityViewBase::initInfoLayer();
        putScrollingText(need<QzLayer>("txt_label"), activityTemplate->info1, nullptr, RichTextAlign::Center);
    }

    void initRewardLayer() override
    {
        std::vector<IapGiftPackageItem*> packages;
        // Packages already sold out get no card, while one that sells out later keeps its card.
        // The check also means that packageById isn't null here. The pointers serve only to build
        // the list and aren't kept.
        for (const DesirePurchaseTemplate& row : DesirePurchaseTemplate::all())
            if (row.activityNum == activityId && canBuyPackage(row.id())) packages.push_back(packageById(row.id()));
        // Descending: a higher arrange comes first, and among equals the higher id, so (5, 3001)
        // is before (2, 3009) and that before (2, 3002).
        std::ranges::sort(packages, std::greater(), [](auto* one) { return std::pair(one->arrange, one->id); });
        const Cells list = putCells(
            {.area = need<Node>("package_list_rect"), .pattern = need<QzLayer>("package_layer")}, packages.size());
        for (std::size_t i = 0; i < packages.size(); ++i) createAwardLayer(LayoutPart(list.cells[i]), *packages[i]);
    }

    void createAwardLayer(const LayoutPart& card, IapGiftPackageItem& package)
    {
        constexpr int Choose = 10053, Buy = 10054;
        const int id = package.id;
        // The reference stays valid while further rows are added, as a map doesn't move its
        // entries. The taps below capture the id instead and look up row and package when they
        // happen.
        Row& row = rows_[id] = {.card = card};
        card.root()->setName("package_" + std::to_string(id));
        card.write("package_name_label", package.packageName);
        card.writeOwnText("soldout_label");
        PackageParts(card.root(), package).showPrice({.icon = "package_sale_icon", .amount = "package_sale_label"});
        row.chooseButton = putButtonOn(card, Choose, [this, id] { compose(id); });
        row.buyButton = putButtonOn(card, Buy, [this, id] { buy(id); });
        row.chooseButton->setName("choose_button");
        row.buyButton->setName("buy_button");

        // One slot for each package to choose, with a negative RangeNum taken as 0. With no slots
        // the empty selection is complete, so the card offers the purchase at once.
        row.slots = putCellsSideways({.area = card.find("package_item_rect"),
                                      .pattern = card.find<QzLayer>("package_item_layer"),
                                      .arrow = card.find("sliding_icon")},
                                     static_cast<std::size_t>(std::max(0, DesirePurchaseTemplate::get(id).RangeNum)))
                        .cells;
        for (QzLayer* slot : row.slots) {
            LayoutPart(slot).writeOwnText("item_add_label");
            // Filled slots open the dialog too. That is how a complete choice can still be
            // changed, when the choose button is hidden.
            onCellTap(slot, [this, id] { compose(id); });
        }
    }

    static TextButton* putButtonOn(const LayoutPart& card, int style, std::function<void()> action)
    {
        TextButton* button = putButtonIn(card, style, std::move(action));
        button->setClickEffectType(TextButton::Highlight);
        return button;
    }

    // --- showing ---

    void refreshRewardsLayer() override
    {
        for (auto& [id, row] : rows_) {
            // Removes chosen packages that have sold out since. With one of three gone, two remain
            // for three slots, so the choose button comes back. If the custom package itself is
            // sold out, its card keeps its contents as a record of what was taken.
            if (canBuyPackage(id)) std::erase_if(row.selection, isSoldOut);
            refreshPkgItem(id);
        }
    }

    void refreshPkgItem(int id)
    {
        const Row& row = rows_.at(id);
        IapGiftPackageItem* package = packageById(id);
        if (!package) return;
        // With a limit of 5 and 2 bought, 3 are left, and the label is filled with 3 and 5.
        const int left = package->limitTimes - package->getBuyedCount();
        row.card.show("limit_bg", package->limitType != IapGiftPackageItem::Unlimited);
        row.card.write("limit_label",
                       TextHelper::fillIn("1220", {{"<surplus_num>", std::to_string(left)},
                                                   {"<total_num>", std::to_string(package->limitTimes)}}));
        // Decides between three states: sold out shows neither button, an incomplete choice shows
        // the choose button, and a complete one the buy button.
        const bool isLeft = package->isHavaBuyCount(), isComplete = row.selection.size() == row.slots.size();
        row.card.show("soldout_icon", !isLeft);
        row.chooseButton->setVisible(isLeft && !isComplete);
        row.buyButton->setVisible(isLeft && isComplete);

        for (std::size_t i = 0; i < row.slots.size(); ++i) {
            const LayoutPart slot(row.slots[i]);
            // Null for slots past the end of the selection, which then show the invitation to add
            // one as long as the package can be bought.
            const IapGiftPackageItem* chosen = i < row.selection.size() ? packageById(row.selection[i]) : nullptr;
            slot.show("item_add_layer", isLeft && !chosen);
            slot.write("item_name_label", chosen ? chosen->packageName : "");
            PackageParts::showPicture(slot.root(), "item_icon", chosen ? chosen->iconFile : "");
        }
    }

    // --- choosing and buying ---

    bool isCurrent() const { return ownerScene->currentEvent() == activityId; }

    void compose(int id)
    {
        // Slots and cards can still be tapped after the package has sold out, so this is checked
        // at each tap.
        if (!mayTapOptionalPackage() || !canBuyPackage(id)) return;
        playButtonEffect();
        OptionalPackagePopView::showView({id, rows_.at(id).selection}, ownerScene);
    }

    // The scene's command keeps all choices while the player is elsewhere, buying diamonds perhaps.
    void select(int id, const Selection& selection)
    {
        // The events may name a package that has no card here. Without this check the access below
        // would create a row without buttons, and refreshPkgItem would then use null pointers.
        if (!rows_.contains(id)) return;
        rows_[id].selection = selection;
        refreshPkgItem(id);
        // Collects the choices of all cards, because the text stands for the whole event and not
        // just for the package that changed.
        std::map<int, Selection> choices;
        for (const auto& [package, row] : rows_) choices[package] = row.selection;
        ownerScene->updateEnterCommandByString(textOf(choices), activityId);
    }

    void buy(int id)
    {
        playButtonEffect();
        // The page may have stayed open past the end of the event or the last purchase, so both
        // are checked when the button is tapped.
        if (!isStillOpen(ownerScene, *activityTemplate) || !canBuyPackage(id)) return;
        const Selection& selection = rows_.at(id).selection;
        // A chosen package may have sold out since the last refresh. Then nothing is bought: the
        // choice is emptied and the player is told to start again.
        if (std::ranges::none_of(selection, isSoldOut))
            return buyPackage(ownerScene, {.packageId = id, .indexs = textOf(selection)});
        // This empties the very vector that selection refers to, so it must not be used below.
        select(id, {});
        ownerScene->tell("2640");
    }

    std::map<int, Row> rows_; // by package
};

} // namespace

// Works on the commands kept by the scene manager, since no page of the event need exist at this
// time.
void forgetChoiceFor(int packageId)
{
    // A sold out package keeps its choice, just as on an open page, so that its card can go on
    // showing it.
    if (!canBuyPackage(packageId)) return;
    for (auto* event : SceneManager::getInstance()->commands<ActivityCommand>()) {
        std::map<int, Selection> choices = readChoices(event->text);
        // Only a text that named the package is written again. Without 3001,
        // "3001,4101;4107|3002,4203" becomes "3002,4203".
        if (choices.erase(packageId) > 0) event->text = textOf(choices);
    }
}

ActivityViewBase* createOptionalPackageView(const PageRequest& request) { return create<OptionalPackageView>(request); }
