/*
 * Shows a card for one item, with its picture, name, count and description, and adds a ribbon,
 * event points and a get or share button as the occasion asks. init() sets up the handlers once
 * and then hands over to reload(), which redraws the card and can be called again for another
 * item. The kinds of ribbon and button are remembered between reloads, and several parts depend on
 * them, so reload() stores them before it draws. Sharing changes the card's look for the picture
 * and puts it back afterwards.
 */
#include "Classes/game/scene/store/ItemDetail.h"

#include "Classes/appsflyersdk/AppsflyerHelper.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/ItemMarks.h"
#include "Classes/common/widgets/ItemPicture.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/common/widgets/TouchCatcher.h"
#include "Classes/game/scene/store/ItemAccess.h"
#include "Classes/game/util/guides/GuideModel.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "events/ActivityHelper.h"
#include "framework/layouts/QzLayerJson.h"
#include "framework/nodes/QzSkeletonAnimation.h"
#include "framework/nodes/ZvModalDialog.h"

namespace {

constexpr char GuideName[] = "ItemDetail";
constexpr int GetButton = 40002, FewestStarsToShare = 4;
constexpr std::size_t StyleTags = 4, Materials = 2;

struct Ribbon {
    const char *picture = nullptr, *textId = nullptr;
};

// An empty Ribbon, with a null picture, means that no ribbon is shown; showRibbon() tests for just
// that. The other kinds have a fixed picture and text, while Rarity goes by the stars.
Ribbon ribbonOf(RibbonType type, const ItemBase& item)
{
    switch (type) {
    case RibbonType::Reward:
        return {"ribbon_reward", "2002"};
    case RibbonType::Purchase:
        return {"ribbon_purchase_succeed", "2003"};
    case RibbonType::Reward2417:
        return {"ribbon_reward", "2417"};
    case RibbonType::Reward2416:
        return {"ribbon_reward", "2416"};
    case RibbonType::Rarity:
        // Special items and those of 1 or 2 stars get no ribbon. 3 and 4 stars give the rare one,
        // and what is left, such as 5, the super rare one.
        if (isSpecialItem(item.id) || item.star == 1 || item.star == 2) return {};
        return item.star == 3 || item.star == 4 ? Ribbon{"ribbon_rare", "2001"} : Ribbon{"ribbon_super_rare", "2008"};
    default:
        return {};
    }
}

// These show their count even when it is 1, where other items leave it out.
bool isAlwaysCounted(int itemId)
{
    return itemId == ItemId::Gold || itemId == ItemId::Diamonds || itemId == ItemId::Stamina ||
           itemId == ItemId::HeartValue;
}

bool isFirstOfItsKind(const ItemBase& item) { return isDressItem(item.id) && item.isNewlyActivated; }

// Looks only at the host's direct children and takes every ColorLayer among them for the mask, so
// a ColorLayer added there for another purpose would be hidden too.
void showMask(const ZvModalDialog* host, bool visible)
{
    for (const Ref<Node>& child : host->children())
        if (dynamic_cast<ColorLayer*>(child.get())) child->setVisible(visible);
}

} // namespace

ItemDetail* ItemDetail::create(PBase* scene, int itemId, int count, RibbonType ribbon, ButtonType button)
{
    return engine::create<ItemDetail>(scene, ItemDataManager::getInstance()->getItemById(itemId), count, ribbon,
                                      button);
}

bool ItemDetail::init(PBase* scene, const ItemBase* item, int count, RibbonType ribbon, ButtonType button)
{
    // The item may be null, since create() passes on whatever the lookup gives. Refusing it here
    // means that item_ is set for as long as the card lives.
    if (!item || !TipDialog::init("game/json/UI/System/tips/UI_tips.json", scene, true)) return false;
    setName("item_detail");
    showLayoutTexts();
    QzBase* card = onTap("tips_bg", [this] { closeDialog(); });
    card->noClickMoveEffect();
    card->setTouchSwallowsTouches(false);
    setDialogTouchRect("tips_bg");
    // Has to be set before reload(), which shows or hides this button.
    getButton_ = putButton(GetButton, [this] { onGetButtonClick(); });
    auto* share = need<QzSprite>("share_button");
    share->setTouchSwallowsTouches(true);
    PBase::setDressUpButtonTouchEvents(share, [this](Node*, QzTouchEvent&) { onShareButtonClick(); });
    reload(item, count, ribbon, button);
    return true;
}

void ItemDetail::onShow()
{
    constexpr int AboveCard = 200;
    constexpr float UntilSeen = 0.5f;
    setClickOutsideCloseByTipModalDialog(true);
    catchSecondTap(getTipModalDialog(), AboveCard, UntilSeen);
}

void ItemDetail::showByPoint(Node* parent, int zOrder, Vec2 position, bool removeOnClose)
{
    constexpr int MaskOpacity = 96, Fly = 5;
    setPosition(position);
    show(parent, zOrder, removeOnClose, MaskOpacity, Fly);
}

void ItemDetail::onEnter()
{
    TipDialog::onEnter();
    GuideModel::viewAppeared(GuideName, this);
}

void ItemDetail::onLeave()
{
    TipDialog::onLeave();
    GuideModel::viewLeft(GuideName, this);
}

// --- what it shows ---

int ItemDetail::itemId() const { return item_->id; }

void ItemDetail::reload(int itemId, int count, RibbonType ribbon, ButtonType button)
{
    reload(ItemDataManager::getInstance()->getItemById(itemId), count, ribbon, button);
}

// Draws the whole card anew. A null item changes nothing, so the card keeps showing the last one.
void ItemDetail::reload(const ItemBase* item, int count, RibbonType ribbon, ButtonType button)
{
    if (!item) return;
    item_ = item;
    // A default value means "as before". For example, reload(item, 1, RibbonType{},
    // ButtonType::Get) changes the button and keeps the ribbon.
    if (ribbon != RibbonType{}) ribbon_ = ribbon;
    if (button != ButtonType{}) button_ = button;

    showContents(count);
    showAttributes(ItemMarks::dressOf(item));
    showRibbon();
    showEventPoints();
    // A recipe counts as new whenever the card has a ribbon type other than None, while a dress
    // must also be newly activated.
    need<Node>("tips_new")->setVisible(ribbon_ != RibbonType::None && (isFirstOfItsKind(*item) || isRecipe(item->id)));

    const bool isThing = !isSpecialItem(item->id);
    getButton_->setVisible(isThing && button_ == ButtonType::Get);
    // A card made for sharing still has no share button below 4 stars: a dress of 3 stars shows
    // neither button.
    need<Node>("share_button_layer")
        ->setVisible(isThing && button_ == ButtonType::Share && item->star >= FewestStarsToShare);
    refreshShareButton();
}

void ItemDetail::showContents(int count)
{
    const int id = item_->id;
    ItemPicture::on(need<Node>("tips_model"))->show(item_);
    need<Node>("tips_recipe_bg")->setVisible(isRecipe(id));
    need<Node>("tips_background_bg")->setVisible(isRoomBackground(id) || isGreetingCardsItem(id));
    ItemMarks::showEventBadge(need<QzSprite>("tips_event"), item_);
    ItemMarks::showStars(need<QzSprite>("star_rank"), isSpecialItem(id) ? 0 : item_->star);
    write("tips_name", item_->name);
    // One dress shows no count, while one Diamonds item does, because currencies are always
    // counted.
    write("tips_count", " x" + TextHelper::getCurrencyDisplay(count))->setVisible(count > 1 || isAlwaysCounted(id));
    UILabelHelper::reloadWrappedLabel(need<QzLayer>("tips_textbar"), item_->description)->setHAlign(HAlign::Center);
}

void ItemDetail::showAttributes(const DressItem* dress)
{
    // Items without a dress have no attributes. The whole layer is hidden, so the old contents
    // inside it can stay.
    need<Node>("attribute_layer")->setVisible(dress);
    if (!dress) return;

    const auto [first, second] = dress->getMainPara();
    for (const auto& [name, para] : {std::pair("tips_maintag1", first), std::pair("tips_maintag2", second)}) {
        auto* icon = need<QzSprite>(name);
        // A dress may lack one of its main parameters; that icon is hidden and no picture is
        // looked up for it.
        icon->setVisible(para != ParaType::None);
        if (para != ParaType::None) icon->loadSpriteTexture(getParaIconFileByParaType(para));
    }

    for (std::size_t i = 0; i < Materials; ++i) {
        const std::string name = "tips_material" + std::to_string(i + 1);
        need<Node>(name + "_layer")->setVisible(i < dress->materialTags.size());
        if (i >= dress->materialTags.size()) continue;
        write(name + "_label", TextHelper::translateEntryByParamName(dress->materialTags[i]));
        ItemMarks::showMaterial(need<QzSprite>(name + "_icon"), dress->materialTags[i]);
    }

    // The cap matters for the sum below as well: StyleTags - styles is unsigned and would wrap
    // round to a huge number with 5 tags.
    const std::size_t styles = std::min(dress->styleTags.size(), StyleTags);
    for (std::size_t i = 0; i < StyleTags; ++i) {
        const std::string name = "tips_specialtag" + std::to_string(i + 1);
        need<Node>(name)->setVisible(i < styles);
        if (i < styles) write(name + "_label", TextHelper::translateEntryByParamName(dress->styleTags[i]));
    }
    // Fewer than there is room for stand in the middle.
    auto* row = need<QzLayer>("style_layer");
    // Half of the unused width goes to the left of the tags. In a row 400 wide, 2 of 4 tags leave
    // 200 unused, so the row moves 100 to the right. The move starts from the saved position, not
    // the present one, or each reload would push the row further.
    const float unused = row->contentSize().width * static_cast<float>(StyleTags - styles) / StyleTags;
    row->setX(row->getSavedPosition().x + unused / 2);
}

void ItemDetail::showRibbon()
{
    const Ribbon ribbon = ribbonOf(ribbon_, *item_);
    need<Node>("ribbon_layer")->setVisible(ribbon.picture);
    // The bow takes the ribbon's place, so exactly one of the two is visible.
    need<Node>("bow")->setVisible(!ribbon.picture);
    if (!ribbon.picture) return;
    need<QzSprite>("ribbon_icon")->loadSpriteTexture(std::string("game/ui/system/tips/") + ribbon.picture + ".png");
    write("ribbon_text", TextHelper::translateEntryById(ribbon.textId));
    showAni();
}

void ItemDetail::showAni()
{
    // The animation is made once and then played again on each reload that has a ribbon. If it
    // can't be made, the card does without it, and the next call tries again.
    if (!shine_) {
        shine_ = QzSkeletonAnimation::createWithFile("game/skeleton/getItem/getItem");
        if (!shine_) return;
        auto* ribbon = need<QzSprite>("ribbon_icon");
        shine_->setPosition(ribbon->contentSize().width / 2, ribbon->contentSize().height / 2);
        // Hidden when it ends, which is why it must be made visible before each replay.
        shine_->setOnComplete([shine = shine_](int, int) { shine->setVisible(false); });
        ribbon->addChild(shine_, -1);
    }
    shine_->setVisible(true);
    shine_->playAnimation("ckk", false);
}

// What an event gives for a piece that is new to the player.
void ItemDetail::showEventPoints()
{
    // A card with neither a ribbon nor the share button only describes the item. Nothing was
    // gained, so no points are asked for.
    const bool isOnlyLookedAt = ribbon_ == RibbonType::None && button_ != ButtonType::Share;
    const auto points = isFirstOfItsKind(*item_) && !isOnlyLookedAt
                            ? ActivityHelper::getPointActivityPointByItemId(item_->id)
                            : ActivityHelper::Points{};
    need<Node>("point_layer")->setVisible(points.amount > 0);
    if (points.amount <= 0) return;
    need<QzSprite>("point_icon")->loadSpriteTexture(points.icon);
    write("point_label", "+" + std::to_string(points.amount));
}

void ItemDetail::reloadImage(const std::string& file)
{
    // A recipe keeps the picture that showContents() gave it.
    if (!isRecipe(item_->id)) ItemPicture::on(need<Node>("tips_model"))->showFile(file);
}

// Silent unless the ribbon type is Reward or Rarity, so a purchase makes no sound here. Gold has
// its own sound, a dress of 4 stars or more sounds rare, one of 3 doesn't, and other items are
// silent.
void ItemDetail::playRewardGetSound() const
{
    if (ribbon_ != RibbonType::Reward && ribbon_ != RibbonType::Rarity) return;
    if (item_->id == ItemId::Gold)
        AudioHelper::getInstance()->playGameEffect("Common:coin");
    else if (isDressItem(item_->id))
        AudioHelper::getInstance()->playGameEffect(item_->star > 3 ? "Common:getRare" : "Common:get");
}

// --- the buttons ---

void ItemDetail::onGetButtonClick()
{
    const ZvModalDialog* host = getTipModalDialog();
    // Opens one step above the dialog that holds this card, or above the card itself if there is
    // none. With the host at 100 the list stands at 101; at a lower order the card could cover it.
    if (ItemAccess* access = ItemAccess::create(item_->id, ownerScene))
        access->show(ownerScene, (host ? host->zOrder() : zOrder()) + 1);
}

void ItemDetail::refreshShareButton()
{
    // Doesn't look at the stars, so the bonus may be filled in while reload() keeps its layer
    // hidden.
    if (button_ == ButtonType::Share && !isSpecialItem(item_->id)) initShareBonus();
}

void ItemDetail::initShareBonus()
{
    PBase::showShareBonus(need<QzSprite>("share_bonus_icon"), writeOwnText("share_bonus_label"),
                          need<QzSprite>("share_bonus_bg"));
}

void ItemDetail::onShareButtonClick()
{
    ZvModalDialog* host = getTipModalDialog();
    // The host is what gets shared and what holds the mask, so without one there is nothing to do.
    if (!host) return;
    playButtonEffect();
    AppsflyerHelper::trackEvent("touchshare", {{"path", 2}});
    need<Node>("share_button_layer")->setVisible(false);
    showMask(host, false);
    // The button and the mask stay hidden until the share layer closes, and this brings them back.
    // The bonus is drawn again because sharing may have changed it.
    auto restore = whileShown([this, host] {
        showMask(host, true);
        need<Node>("share_button_layer")->setVisible(true);
        initShareBonus();
    });
    // On the picture the card stands above the logo.
    const Vec2 place = position();
    const float size = scale();
    // Position and scale are changed for the picture only and set back right after
    // showShareLayer() returns, so the picture has to be taken within that call. A card at height
    // 300 and scale 1 is pictured at 595 and 0.8.
    setPosition(place + Vec2{0, 295});
    setScale(size * 0.8f);
    // The host is held weakly, because it may be gone by the time the share layer closes. The
    // scene is copied, so the callback needn't reach it through the card.
    ownerScene->showShareLayer(host, "game/scene/background/dressup/model/default.png", 0,
                               [scene = ownerScene, shared = Weak<Node>(host), restore]() mutable {
                                   restore();
                                   scene->onShareLayerClosed(shared);
                               });
    setPosition(place);
    setScale(size);
}

// --- guides ---

QzBase* ItemDetail::getAccessBtn() const { return getButton_; }

Vec2 ItemDetail::getColsePosByGuide()
{
    auto* panel = need<QzLayer>("content_panel");
    const Size size = panel->contentSize();
    // A fixed step from the panel's world position, scaled with its size: for a panel of 600 by
    // 400 it is 220 to the right and 250 down.
    return panel->getPositionWorld() + Vec2{size.width / 2 - 80, -size.height / 2 - 50};
}
