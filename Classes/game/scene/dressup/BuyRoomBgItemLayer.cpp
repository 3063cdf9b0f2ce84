/*
 * Puts a panel under a background she doesn't own, with a button that buys it or shows where to
 * get it. offer() builds the button's action and places the panel on the scene, while init() fills
 * the layout and slides it into view. Whether the background is for sale decides the price, the
 * button and what a tap does.
 */
#include "Classes/game/scene/dressup/BuyRoomBgItemLayer.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/util/items/ItemRecords.h"
#include "Classes/game/util/wardrobe/WardrobeDeals.h"
#include "engine/animation/Action.h"
#include "engine/graphics/View.h"
#include "framework/bridge/QzUtils.h"
#include "framework/layouts/QzLayerJson.h"

namespace {

constexpr int BuyButton = 10024, GetButton = 10032;
constexpr int PanelZOrder = 9000;

} // namespace

BuyRoomBgItemLayer* BuyRoomBgItemLayer::offer(PBase* scene, const RoomBgItem* background,
                                              std::function<void()> onBought)
{
    // The panel lies above dialogs: left in sight, it would open this one again and again.
    const auto shown = std::make_shared<engine::Weak<BuyRoomBgItemLayer>>();
    // The action must exist before the panel that it hides, so it reaches the panel through a
    // shared holder that is filled after creation.
    const auto showWays = [=] {
        (*shown)->setVisible(false);
        // The panel may be gone by the time the dialog with the ways closes, hence the test of the
        // weak pointer.
        scene->showItemAccess(background->id, PBase::ItemZ, PBase::PopsIn, [shown](ZvModalDialog*) {
            if (*shown) (*shown)->setVisible(true);
        });
    };
    // The background is captured as a bare pointer and read again at the tap, so it must outlive
    // the panel.
    const auto get = [=] {
        if (!background->isForSale()) return showWays();
        buyBackground(*background, scene->whileShown(onBought));
    };
    auto* panel = background ? engine::create<BuyRoomBgItemLayer>(background, get) : nullptr;
    if (!panel) return nullptr;
    *shown = panel;
    panel->setPosition(View::get().windowSize().width / 2, View::get().visibleOrigin().y + scene->marginBottom() + 8);
    scene->addChild(panel, PanelZOrder);
    return panel;
}

bool BuyRoomBgItemLayer::init(const RoomBgItem* background, const std::function<void()>& onButton)
{
    m_pLayerJson = QzLayerJson::create("game/json/UI/System/background/background_buy.json");
    if (!QzLayer::init() || !m_pLayerJson) return false;
    setName("background_buy");
    addChild(m_pLayerJson);
    setContentSize(m_pLayerJson->contentSize());
    // The anchor is the middle of the lower edge, which is the point that offer() positions.
    useAnchor(0.5f, 0);

    const bool isForSale = background->isForSale();
    write("bg_name_label", background->name);
    need<QzSprite>("price_icon")->setVisible(isForSale);
    if (isForSale) {
        PBase::initItemIcon(need<QzSprite>("price_icon"), background->currency);
        write("price_label", std::to_string(background->price));
    }
    auto* button = TextButton::createFromConfig(isForSale ? BuyButton : GetButton);
    button->setClickCallback([onButton] {
        if (!QzUtils::canClick("buy_bg_entry", 500)) return;
        playButtonEffect();
        onButton();
    });
    button->addByPlaceHolder(need<QzLayer>(isForSale ? "button_10024" : "button_10032"));
    button->setName("background_button");

    // The layout moves inside the layer, not the layer itself, so the position set by offer()
    // stays valid. With a height of 200 it starts at -200 and reaches 0 in 0.3 seconds.
    m_pLayerJson->setY(-contentSize().height);
    m_pLayerJson->runAction(act::moveTo(0.3f, {}));
    return true;
}
