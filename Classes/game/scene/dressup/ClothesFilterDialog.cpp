/*
 * Lets the player pick clothes by five kinds of property and hands the choice to a callback. The
 * table of kinds drives it all: init builds one menu for each row, and page_ and pages_ use the
 * same index as the table. A tap on an option goes through choose, which keeps the limits, and
 * refresh then updates the counts and the reset button. The menus hold the selection themselves,
 * and filter() collects it from them when it is needed. confirm passes it on and closes the dialog
 * if the callback accepts it.
 */
#include "Classes/game/scene/dressup/ClothesFilterDialog.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/menu/MultiItemRowMenu.h"
#include "Classes/game/util/items/ItemConfigHelper.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Items.h"
#include "framework/layouts/QzLayerJson.h"

#include <algorithm>
#include <cctype>

namespace {

using enum ItemDataManager::FilterKey;

struct Kind {
    const char* name; // of its nodes in the layout
    ItemDataManager::FilterKey key;
    int rows; // its type in the table of options; 0 for options that aren't there
    // How many options of this page may be chosen at once.
    int most;
    int tooMany, hint; // texts
};
// The order is that of the pages: pages_[i] belongs to kinds[i], and pages_ needs a place for each
// row.
constexpr Kind kinds[] = {
    {"property", Parameters, 0, 4, 2311, 2318}, {"tags", Styles, 1, 2, 2312, 2319},
    {"star", Stars, 0, 3, 2324, 2326},          {"color", Colors, 3, 3, 2325, 2327},
    {"material", Materials, 4, 2, 2329, 2330},
};

constexpr int Apply = 40145, Reset = 40185;
constexpr int TabStyle = 9004, ChosenTabStyle = 9007;
constexpr int HighestStar = 6;
constexpr float Gap = 10;
const std::string icons = "game/ui/common/icon/";

// The value goes into the filter, while text and picture are what she sees. Either of those two
// may be empty.
struct Choice {
    std::string value, text, picture;
};

std::string pictureOf(const Kind& kind, std::string value)
{
    // File names are in lower case, so the color "Red" gives "color_icon/red_icon.png" below the
    // icon folder. The letter is taken as unsigned char because tolower is undefined for negative
    // values other than EOF.
    std::ranges::transform(value, value.begin(), [](unsigned char letter) { return std::tolower(letter); });
    if (kind.key == Colors) return icons + "color_icon/" + value + "_icon.png";
    return kind.key == Materials ? icons + "material_icon/" + value + ".png" : "";
}

std::vector<Choice> choicesOf(const Kind& kind)
{
    std::vector<Choice> choices;
    // The order of the types counts: neighbourOf expects opposites at the indexes 0 and 1, 2 and
    // 3, and so on.
    if (kind.key == Parameters)
        for (int type = 1; type <= 10; ++type)
            choices.push_back({paraTypeToString(ParaType(type)), ItemConfigHelper::paramIndexToName(type),
                               getParaIconFileByParaType(ParaType(type))});
    if (kind.key == Stars)
        for (int star = 1; star <= HighestStar; ++star)
            choices.push_back({std::to_string(star), "", icons + "star_rank_00" + std::to_string(star) + ".png"});
    for (const NewFilterTemplate& row : NewFilterTemplate::all())
        if (row.FilterType == kind.rows) choices.push_back({row.TextId, row.TextId, pictureOf(kind, row.TextId)});
    return choices;
}

class Option : public MenuItemBase {
public:
    bool init(QzLayer* original, const Choice& choice)
    {
        if (!QzLayer::init()) return false;
        // The node's name carries the value, and filter() reads it back from there.
        setName(choice.value);
        // All options of all pages are cloned from one hidden original, so the copy has to be made
        // visible and moved to the corner of its own layer.
        view_ = dynamic_cast<QzLayer*>(original->clone(false, true)->nodeInstance());
        view_->setVisible(true);
        view_->setPosition(0, 0);
        addChild(view_);
        setContentSize(view_->contentSize());
        useAnchor(0, 0);

        auto* icon = dynamic_cast<QzSprite*>(view_->findByName("option_icon"));
        auto* label = dynamic_cast<QzLayer*>(view_->findByName("option_label"));
        const float middle = contentSize().width / 2;
        if (icon) icon->setVisible(!choice.picture.empty());
        if (icon && !choice.picture.empty()) icon->loadSpriteTexture(choice.picture, false);
        // An icon without text, as for stars, moves to the middle, and so does a label without a
        // picture.
        if (icon && choice.text.empty()) icon->setX(middle);
        if (label && choice.picture.empty()) label->setX(middle);
        if (label && !choice.text.empty()) UILabelHelper::reloadLabelWithLayerTemplate(label, choice.text);
        setSelectStatus(false);
        return true;
    }

    void setSelectStatus(bool selected) override
    {
        MenuItemBase::setSelectStatus(selected);
        if (Node* mark = view_->findByName("option_choose")) mark->setVisible(selected);
    }

private:
    QzLayer* view_ = nullptr; // child
};

} // namespace

// Stands outside the unnamed namespace because the dialog's own declaration has to name it.
class ClothesFilterMenu : public MultiItemRowMenu<Option> {
public:
    std::vector<Option*> chosen() const
    {
        std::vector<Option*> options;
        // The loop ends at the first null, which stands for the end of the options.
        for (int i = 0; Option* option = getMenuItemByIndex(i); ++i)
            if (option->getSelectStatus()) options.push_back(option);
        return options;
    }
    // Parameters stand side by side with their opposites.
    Option* neighbourOf(const Node* option) const
    {
        // The option must be one of this menu's, as the search stops when it finds it.
        int i = 0;
        while (getMenuItemByIndex(i) != option) ++i;
        // Flipping the lowest bit gives the other one of the pair: 4 becomes 5, and 5 becomes 4.
        return getMenuItemByIndex(i ^ 1);
    }
};

ClothesFilterDialog* ClothesFilterDialog::create(PBase* scene, Apply apply)
{
    return engine::create<ClothesFilterDialog>(scene, std::move(apply));
}

bool ClothesFilterDialog::init(PBase* scene, Apply apply)
{
    if (!TipDialog::init("game/json/UI/System/dressup/filter.json", scene)) return false;
    apply_ = std::move(apply);
    showLayoutTexts();
    setDialogTouchRect("dialog_bg_image");

    auto* area = need<QzLayer>("option_rect");
    auto* original = need<QzLayer>("option_layer");
    original->setVisible(false);
    for (std::size_t page = 0; page < std::size(kinds); ++page) {
        std::vector<Option*> options;
        for (const Choice& choice : choicesOf(kinds[page])) options.push_back(engine::create<Option>(original, choice));
        auto* menu = engine::create<ClothesFilterMenu>(Rect{{}, area->contentSize()}, options,
                                                       ScrollRowInfo{.perRowCount = 2, .itemSpace = Gap}, Gap, 0.f);
        // The menu is handed along with the tap, so choose changes the menu that was touched.
        menu->setMenuItemClickEvent([this, menu](Node* option, QzTouchEvent& event) { choose(menu, option, event); });
        area->addChild(menu);
        pages_[page] = menu;
        onTap(std::string(kinds[page].name) + "_tab_layer", [this, page] {
            AudioHelper::getInstance()->playGameEffect("Common:button2");
            showPage(page);
        });
    }

    const auto addButton = [this](int style, std::function<void()> press) {
        TextButton* button = TextButton::createFromConfig(style);
        button->setClickCallback(std::move(press));
        button->addByPlaceHolder(need<QzLayer>("button_" + std::to_string(style)));
        return button;
    };
    // Inside the class, Apply is the type of the callback; the colons pick the button style of the
    // same name.
    addButton(::Apply, [this] { confirm(); });
    resetButton_ = addButton(Reset, [this] { clearPropertyAndTagsSelectState(); });
    showPage(0);
    // Must follow the creation of the menus and of the reset button, as it uses them all.
    refresh();
    return true;
}

void ClothesFilterDialog::showPage(std::size_t page)
{
    page_ = page;
    for (std::size_t i = 0; i < pages_.size(); ++i) {
        const std::string name = kinds[i].name;
        pages_[i]->setVisible(i == page);
        need<Node>(name + "_bg_choose")->setVisible(i == page);
        // The label is loaded again with its own text, since just the style differs between the
        // chosen tab and the others. A layer without a Label is left alone.
        auto* label = need<QzLayer>(name + "_label")->userObjectAs<Label>();
        if (label) UILabelHelper::reloadLabelWithConfig(label, label->text(), i == page ? ChosenTabStyle : TabStyle);
    }
    write("text001_label", TextHelper::translateEntryById(kinds[page].hint));
}

void ClothesFilterDialog::choose(ClothesFilterMenu* menu, Node* node, const QzTouchEvent& event)
{
    // A touch that lies outside the menu's area chooses nothing.
    if (!menu->containsTouchLocation(event.touch)) return;
    playButtonEffect();
    const Kind& kind = kinds[page_];
    auto* option = dynamic_cast<Option*>(node);
    const bool wasChosen = option->getSelectStatus();
    // The opposite is dropped before the limit is checked. With four parameters chosen, a tap on
    // the opposite of one leaves three, so the swap goes through. Without this order it would be
    // refused as one too many.
    if (kind.key == Parameters && !wasChosen) menu->neighbourOf(option)->setSelectStatus(false);
    // The limit applies to new choices alone; a chosen option can still be taken back when the
    // page is full.
    if (!wasChosen && std::ssize(menu->chosen()) >= kind.most)
        return ownerScene->showTextTip(TextHelper::translateEntryById(kind.tooMany));
    option->setSelectStatus(!wasChosen);
    refresh();
}

// Clears all five pages, not just the two in its name.
void ClothesFilterDialog::clearPropertyAndTagsSelectState()
{
    for (const ClothesFilterMenu* menu : pages_)
        for (Option* option : menu->chosen()) option->setSelectStatus(false);
    refresh();
}

ClothesFilterDialog::Filter ClothesFilterDialog::filter() const
{
    Filter filter;
    // A kind gets a key when its first chosen option is added, so pages without a choice leave
    // none. An empty filter therefore means that nothing is chosen on any page, which refresh and
    // confirm rely on.
    for (std::size_t i = 0; i < pages_.size(); ++i)
        for (const Option* option : pages_[i]->chosen()) filter[kinds[i].key].push_back(option->name());
    return filter;
}

void ClothesFilterDialog::refresh()
{
    for (std::size_t i = 0; i < pages_.size(); ++i)
        PBase::setCountOnButton(nullptr, need<QzLayer>(std::string(kinds[i].name) + "_count_label"),
                                static_cast<int>(pages_[i]->chosen().size()), 0.85f);
    resetButton_->setTouchEnabledGrayEffect(!filter().empty());
}

void ClothesFilterDialog::confirm()
{
    playButtonEffect();
    const Filter chosen = filter();
    // With nothing chosen, she sees the hint of the open page and the callback isn't called.
    if (chosen.empty()) return ownerScene->showTextTip(TextHelper::translateEntryById(kinds[page_].hint));
    // If the callback returns false, the dialog stays open with its selection, so that she can
    // change it and try again.
    if (!apply_(chosen)) return ownerScene->showTextTip(TextHelper::translateEntryById("2336"));
    closeDialog();
}
