/*
 * Shows one page of options for each kind, a tab for each page, and buttons that apply or reset
 * the choice. The ticks live in choice_ alone: choose changes it, and refresh then sets marks,
 * counters and the reset button from it. confirm passes the filter to the callback of whoever
 * opened the dialog, and closes only if that accepts it. The table of kinds, pages_ and page_
 * share one index.
 */
#include "Classes/game/scene/dressup/menu/ClothesFilterDialog.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/menu/MultiItemRowMenu.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/text/TextHelper.h"

namespace {

using enum ItemDataManager::FilterKey;

// The layout's nodes are found by adding an ending to the name: property gives property_tab_layer,
// property_bg_choose, property_label and property_count_label.
struct Kind {
    const char* name; // of its nodes in the layout
    ItemDataManager::FilterKey key;
    const char* hint; // a text
};
// The order here is the order of the pages. pages_ holds five menus, so a further kind needs a
// larger array as well.
constexpr Kind kinds[] = {{"property", Parameters, "2318"},
                          {"tags", Styles, "2319"},
                          {"star", Stars, "2326"},
                          {"color", Colors, "2327"},
                          {"material", Materials, "2330"}};

constexpr int Apply = 40145, Reset = 40185;
constexpr int TabStyle = 9004, ChosenTabStyle = 9007;
constexpr float Gap = 10;

using Choice = FilterChoice::Option;

class Option : public MenuItemBase {
public:
    bool init(QzLayer* original, const Choice& choice)
    {
        if (!QzLayer::init()) return false;
        // The node's name carries the filter value; choose and refresh read it back from there.
        setName(choice.value);
        view_ = dynamic_cast<QzLayer*>(original->clone(false, true)->nodeInstance());
        // init hides the template from which this is cloned, so the copy is shown explicitly.
        view_->setVisible(true);
        view_->setPosition(0, 0);
        addChild(view_);
        setContentSize(view_->contentSize());
        useAnchor(0, 0);

        auto* icon = dynamic_cast<QzSprite*>(view_->findByName("option_icon"));
        auto* label = dynamic_cast<QzLayer*>(view_->findByName("option_label"));
        const float middle = contentSize().width / 2;
        // With picture and text both keep their places; if one is missing, the other moves to the
        // middle. A star has only a picture, so its icon is centred. A style has only a text, so
        // the icon is hidden and the label centred.
        if (icon) icon->setVisible(!choice.picture.empty());
        if (icon && !choice.picture.empty()) icon->loadSpriteTexture(choice.picture);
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

class ClothesFilterMenu : public MultiItemRowMenu<Option> {};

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
        for (const Choice& choice : FilterChoice::optionsOf(kinds[page].key))
            options.push_back(engine::create<Option>(original, choice));
        auto* menu = engine::create<ClothesFilterMenu>(Rect{{}, area->contentSize()}, options,
                                                       ScrollRowInfo{.perRowCount = 2, .itemSpace = Gap}, Gap, 0.f);
        menu->setMenuItemClickEvent([this, menu](Node* option, QzTouchEvent& event) { choose(menu, option, event); });
        area->addChild(menu);
        pages_[page] = menu;
        onTap(std::string(kinds[page].name) + "_tab_layer", [this, page] {
            // A tap on the open tab does nothing and makes no sound.
            if (page == page_) return;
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
    // The colons are needed: inside the class, Apply alone means the type of the callback and not
    // the button's style.
    addButton(::Apply, [this] { confirm(); });
    resetButton_ = addButton(Reset, [this] { clearPropertyAndTagsSelectState(); });
    showPage(0);
    // Needs all pages and resetButton_, so it comes after they are made.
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
        // The label is reloaded with its own text, so only its style changes with the chosen tab.
        auto* label = need<QzLayer>(name + "_label")->userObjectAs<Label>();
        if (label) UILabelHelper::reloadLabelWithConfig(label, label->text(), i == page ? ChosenTabStyle : TabStyle);
    }
    write("text001_label", TextHelper::translateEntryById(kinds[page].hint));
}

void ClothesFilterDialog::choose(ClothesFilterMenu* menu, Node* node, const QzTouchEvent& event)
{
    // Only a touch within the menu's own area counts, so an option that reaches beyond it can't be
    // ticked out there.
    if (!menu->containsTouchLocation(event.touch)) return;
    playButtonEffect();
    // toggle returns null when the choice has changed, else the id of a text to tell the player.
    // All options are refreshed afterwards because ticking a trait may have removed the tick of
    // its opposite.
    if (const char* tooMany = choice_.toggle(kinds[page_].key, node->name())) ownerScene->tell(tooMany);
    refresh();
}

void ClothesFilterDialog::clearPropertyAndTagsSelectState()
{
    // Empties only the dialog's own choice and doesn't call apply_. RoomMenuLayer::clearFilter
    // uses it when it has dropped the filter itself.
    choice_.clear();
    refresh();
}

void ClothesFilterDialog::refresh()
{
    for (std::size_t page = 0; page < pages_.size(); ++page) {
        const Kind& kind = kinds[page];
        // The first null ends the loop, so the number of options needn't be known.
        for (int i = 0; Option* option = pages_[page]->getMenuItemByIndex(i); ++i)
            option->setSelectStatus(choice_.has(kind.key, option->name()));
        PBase::setCountOnButton(nullptr, need<QzLayer>(std::string(kind.name) + "_count_label"),
                                choice_.count(kind.key), 0.85f);
    }
    // The filter holds no kinds without values, so empty() is enough to tell whether there is
    // something to reset.
    resetButton_->setTouchEnabledGrayEffect(!choice_.filter().empty());
}

void ClothesFilterDialog::confirm()
{
    playButtonEffect();
    const Filter& chosen = choice_.filter();
    // With nothing ticked the player is told the hint of the open page, apply_ isn't called and
    // the dialog stays open.
    if (chosen.empty()) return ownerScene->tell(kinds[page_].hint);
    if (!apply_(chosen)) return ownerScene->tell("2336");
    closeDialog();
}
