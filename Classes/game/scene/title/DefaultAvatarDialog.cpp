/*
 * Lets the player try on looks under four tabs, with a figure that follows each choice. The table
 * of tabs drives it all: a row names the label and marker, the number of choices, the field of
 * Looks that is changed and the setter of RoomModel that shows it. The dialog changes its own copy
 * of the looks, and the callback gets that copy on confirmation.
 */
#include "Classes/game/scene/title/DefaultAvatarDialog.h"

#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "engine/text/Label.h"

namespace {

using Looks = PBase::Looks;

// The two member pointers tie a tab to its data, so the methods below need no case for each kind
// of look. A further look is a further row, if the layout has a label and a marker for it.
struct Tab {
    const char* label;
    const char* marker;
    int choices;
    int item; // whose variants are the choices; 0 for skins
    int Looks::*value;
    void (RoomModel::*show)(int);
};
constexpr Tab tabs[] = {
    {"makeup_label", "exhibit_arrow01_icon", 3, 510001, &Looks::makeup, &RoomModel::setMakeup},
    {"skin_label", "exhibit_arrow02_icon", 3, 0, &Looks::skin, &RoomModel::setSkin},
    {"hair_label", "exhibit_arrow03_icon", 2, 310001, &Looks::hair, &RoomModel::setHair},
    {"pajamas_label", "exhibit_arrow04_icon", 2, 320000, &Looks::dress, &RoomModel::setDress},
};
// The number of choice layers in the layout. No row above may ask for more.
constexpr int Choices = 3;

class DefaultAvatarDialog : public TipDialog {
public:
    bool init(const Looks& looks, PBase* scene, std::function<void(const Looks&)> chosen)
    {
        if (!TipDialog::init("game/json/UI/System/settings/default_popup.json", scene)) return false;
        looks_ = looks;
        chosen_ = std::move(chosen);
        showLayoutTexts();
        // Needs looks_ to be set, for the figure is dressed at once.
        initModel();

        onButton("confirm_btn", [this] { confirm(); });
        // The layout draws the first tab as open and the others as closed. Both styles have to be
        // read before openTab() changes the labels.
        openStyle_ = UILabelHelper::getLabelFontId(need<QzLayer>(tabs[0].label));
        otherStyle_ = UILabelHelper::getLabelFontId(need<QzLayer>(tabs[1].label));
        // The reference stays valid in the handler because the table is static. openTab() also
        // relies on that when it compares addresses.
        for (const Tab& tab : tabs) onTap(tab.label, [this, &tab] { openTab(tab); })->noClickMoveEffect();
        for (int choice = 1; choice <= Choices; ++choice)
            onTap(layerName(choice), [this, choice] { choose(choice); })->noClickMoveEffect();
        openTab(tabs[0]);
        return true;
    }

private:
    static std::string layerName(int choice) { return "item0" + std::to_string(choice) + "_layer"; }

    void initModel()
    {
        auto* place = need<QzSprite>("popup_model");
        model_ = RoomModel::create();
        // Without a figure the dialog still works, and the later uses of model_ test for it.
        if (!model_) return;
        copyNodeTransform(model_, place);
        model_->setIgnoresAnchor(place->ignoresAnchor());
        place->parent()->addChild(model_, place->zOrder());
        refreshModel();
    }

    // A look below 1 was never chosen, and stays as the figure has it.
    void refreshModel()
    {
        for (const Tab& tab : tabs)
            if (model_ && looks_.*tab.value > 0) (model_->*tab.show)(looks_.*tab.value);
    }

    void openTab(const Tab& tab)
    {
        tab_ = &tab;
        // The text of a label stays the same and only its style changes with the tab that is open.
        for (const Tab& each : tabs) {
            need<QzSprite>(each.marker)->setVisible(&each == tab_);
            if (auto* label = need<QzLayer>(each.label)->userObjectAs<Label>())
                UILabelHelper::reloadLabelWithConfig(label, label->text(), &each == tab_ ? openStyle_ : otherStyle_);
        }
        showChoices();
    }

    void showChoices()
    {
        for (int choice = 1; choice <= Choices; ++choice) {
            auto* layer = need<QzLayer>(layerName(choice));
            // Hair has 2 choices, so its third layer is hidden and its icon isn't loaded.
            layer->setVisible(choice <= tab_->choices);
            auto* icon = dynamic_cast<QzSprite*>(layer->findByName("item_icon"));
            if (icon && choice <= tab_->choices) showIcon(icon, choice);
        }
        need<Node>("line_bg_2")->setVisible(tab_->choices == Choices);
        showMark();
    }

    void showIcon(QzSprite* icon, int choice) const
    {
        // Skins are no items, so they have pictures of their own: choice 2 loads skin002.png.
        if (tab_->item)
            PBase::initItemIcon(icon, tab_->item, choice);
        else
            icon->loadSpriteTexture("game/ui/system/dressup/skin00" + std::to_string(choice) + ".png");
    }

    // A look of 0 matches no choice, so no mark is shown until the player picks one.
    void showMark()
    {
        for (int choice = 1; choice <= Choices; ++choice)
            if (Node* mark = need<QzLayer>(layerName(choice))->findByName("item_choose_icon"))
                mark->setVisible(looks_.*tab_->value == choice);
    }

    void choose(int choice)
    {
        // Stores the choice and compares it with the former one in one step. Going from 1 to 2
        // returns 1 and the method goes on, while a second tap on 2 returns 2 and ends here,
        // without sound or particles.
        if (std::exchange(looks_.*tab_->value, choice) == choice) return;
        playButtonEffect();
        showMark();
        refreshModel();
        if (model_) model_->playItemChangeParticle(tab_->item);
    }

    void confirm()
    {
        playButtonEffect();
        // The callback must not be empty, as calling an empty std::function throws. It runs before
        // the closing, while looks_ is surely still there.
        chosen_(looks_);
        closeDialog();
    }

    Looks looks_;
    std::function<void(const Looks&)> chosen_;
    const Tab* tab_ = nullptr;
    int openStyle_ = 0, otherStyle_ = 0;
    RoomModel* model_ = nullptr; // child
};

} // namespace

TipDialog* createDefaultAvatarDialog(const Looks& looks, PBase* scene, std::function<void(const Looks&)> chosen)
{
    return engine::create<DefaultAvatarDialog>(looks, scene, std::move(chosen));
}
