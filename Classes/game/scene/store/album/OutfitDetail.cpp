/*
 * Runs the album's screen for one outfit and lets the player page through its neighbours. Turning
 * a page changes outfit_ and goes through showOutfit, which refreshes title, reward, swatches and
 * finally the colour; a swatch or a change of the player's goods re-enters further down, at
 * showColor. Taps pass through control, which looks at isBusy_ and isEnlarged_: they are dropped
 * during the move of the figure, and bring the panels back while it stands alone.
 */
#include "Classes/common/scene/Edges.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/scene/TopLayer.h"
#include "Classes/common/widgets/Arrows.h"
#include "Classes/common/widgets/ColorBlockNode.h"
#include "Classes/common/widgets/Paging.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/scene/figure/OutfitModel.h"
#include "Classes/game/scene/store/album/OutfitDressScroll.h"
#include "Classes/game/scene/store/album/OutfitScrollMenu.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/OutfitConfigHelper.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/store/StoreDeals.h"
#include "Classes/game/util/studios/DyeingConfigHelper.h"
#include "Classes/game/util/text/OutOf.h"
#include "engine/animation/Action.h"
#include "engine/nodes/ProgressNode.h"
#include "framework/layouts/QzLayerJson.h"

namespace {

constexpr int ClaimButton = 10015;
constexpr float BetweenSwatches = 20, PanelsFade = 0.5f, FigureWalks = 0.3f;

// So that it fades as one, and what is half transparent in it stays so.
Node* asWhole(Node* node)
{
    // Set at every depth, as opacity has to pass through each level to reach the innermost nodes.
    node->setCascadesOpacity(true);
    for (const Ref<Node>& child : node->children()) asWhole(child);
    return node;
}

// One outfit of the album: a figure who wears it, its pieces, its reward and its other colours.
class OutfitDetail : public PBase {
public:
    GameNumber getGameNumber() const override { return GameNumber::OutfitDetail; }

    bool init(const OutfitDetailCommand* command)
    {
        // The outfit is used from here on without a check for null, so the screen isn't built
        // without one.
        if (!command->outfit || !PBase::init()) return false;
        outfit_ = command->outfit;
        outfits_ = command->pageOutfits;
        initSceneJson("game/json/UI/System/outfits/outfits_detail.json");
        if (!m_sceneJson) return false;
        adaptOnResolution();
        initControls();
        initPaging();
        initTopDisplay();
        // The controls and the model have to exist before showOutfit: showReward changes the claim
        // button, and showColor loads the model.
        model_ = OutfitModel::create(GameManager::getInstance()->playerData.getSkin(), outfit_, false);
        need<Node>("outfit_model")->addChild(model_);
        showOutfit();
        return true;
    }

    void onEnter() override
    {
        PBase::onEnter();
        for (const char* event : OwnedChangedEvents)
            listen(event, [this](Event&) {
                showReward();
                // Passes the shown id, not the outfit's, so that a chosen colour survives the
                // refresh.
                showColor(shownId_);
            });
        const auto fadeIn = [this](const char* name, float delay, float duration) {
            Node* node = asWhole(need<Node>(name));
            node->setOpacity(0);
            node->runAction(act::sequence({act::delay(delay), act::fadeIn(duration)}));
        };
        fadeIn("show_layer", 0, 0.1f);
        fadeIn("reward_layer", 0.2f, 0.2f);
        fadeIn("prev_button", 0.2f, 0.5f);
        fadeIn("next_button", 0.2f, 0.5f);
        auto* pieces = need<QzLayer>("item_icon_layer");
        const Vec2 place = pieces->position();
        // The pieces wait beyond the right edge: with a view 640 wide and a panel of 200, at x
        // 1040. Their place is read before that, since it is where they slide back to.
        pieces->setX(m_visibleSize.width + 2 * pieces->contentSize().width);
        pieces->runAction(act::sequence({act::delay(0.2f), act::ease(act::moveTo(0.2f, place), Easing::SineIn)}));
    }

    // True means that the step was used up here. While the figure stands alone, control starts
    // reduce, which clears isEnlarged_ but sets isBusy_, so the result is still true. During the
    // move nothing new starts, and the step is swallowed too.
    bool stepBack() override
    {
        if (isEnlarged_) control([] {});
        return isEnlarged_ || isBusy_;
    }

    // The entry gets the outfit turned to last, not the one the screen was opened with.
    void updateEnterCommand(int) override
    {
        SceneManager::getInstance()->updateTopEntryCommand(GameNumber::OutfitDetail,
                                                           OutfitDetailCommand::create(outfit_, outfits_));
    }

private:
    // --- the screen ---

    void adaptOnResolution()
    {
        // Half of what the view has beyond the layout, on each side: a view 720 wide with a layout
        // of 640 moves the left arrow 40 to the left, and the right arrow and the panels 40 to the
        // right.
        const Size layout = m_sceneJson->contentSize();
        const float above = (m_visibleSize.height - layout.height) / 2,
                    aside = (m_visibleSize.width - layout.width) / 2;
        shift(need<Node>("title_text_bg"), {0, above - m_marginTop});
        shift(need<Node>("prev_button"), {-aside, 0});
        shift(need<Node>("next_button"), {aside, 0});
        for (const char* panel : {"item_icon_layer", "reward_layer"})
            shift(need<Node>(panel), {aside, -pushedFromAbove(*this, 30)});
        need<QzLayer>("info_layer")->setCustomizeTouchRect({{}, m_winSize}, false);
    }

    // While the figure stands alone, every control only brings the rest back.
    void control(const std::function<void()>& action)
    {
        // A tap in the middle of a move would start a second one against the first.
        if (isBusy_) return;
        if (isEnlarged_)
            reduce();
        else
            action();
    }

    void onControl(const char* name, std::function<void()> action)
    {
        onTap(name, [this, action = std::move(action)] { control(action); })->noClickMoveEffect();
    }

    void initControls()
    {
        onControl("magnify_icon", [this] { enlarge(); });
        // Does nothing by itself, but through control a tap on the background ends the view of the
        // figure alone.
        onControl("outfit_detail_bg", [] {});
        claimButton_ = TextButton::createFromConfig(ClaimButton, "game_arial");
        claimButton_->addByPlaceHolder(need<QzLayer>("botton_10015"));
        claimButton_->setName("claim_button");
        claimButton_->setClickCallback([this] { control([this] { claim(); }); });
        writeOwnText("reward_label");
    }

    void initPaging()
    {
        for (const auto& [name, step] : {std::pair("prev_button", -1), std::pair("next_button", 1)}) {
            auto* button = need<QzSprite>(name);
            // A page with a single outfit has nothing to turn to.
            button->setVisible(outfits_.size() > 1);
            // The step is captured by a copy of its own, as a structured binding may not be
            // captured directly by every compiler.
            onControl(name, [this, step = step] { turn(step); });
            enlargeButtonTouchRect(button, 2, 2);
            swayArrow(button, step);
        }
        // Not through control: a swipe over the lone figure is ignored instead of bringing the
        // panels back.
        turnOnSwipe(need<QzLayer>("info_layer"), [this](int step) {
            if (!isBusy_ && !isEnlarged_) turn(step);
        });
    }

    // --- the outfit ---

    void turn(int step)
    {
        // A swipe gets here even when the arrows are hidden.
        if (outfits_.size() < 2) return;
        playButtonEffect();
        outfit_ = neighbourIn(outfits_, outfit_, step);
        showOutfit();
    }

    void showOutfit()
    {
        write("title_text_label", OutfitConfigHelper::getOutfitPageName(outfit_->pageId));
        showReward();
        // Comes before showColor, which marks the chosen one among the swatches made here.
        setColorBlockView();
        showColor(outfit_->id);
    }

    // The outfit's own id stands for its own colours.
    void showColor(int variantId)
    {
        shownId_ = variantId;
        const DyeingOutfitBase* dyed = ItemDataManager::getInstance()->getDyeingOutfitById(variantId);
        const std::vector<DressItem*>& pieces = dyed ? dyed->parts : outfit_->parts;
        const int collected = dyed ? dyed->getPlane() : outfit_->getPlane();
        for (ColorBlockNode* swatch : swatches_) swatch->setSelectedView(swatch->goodsId == variantId);
        model_->loadOutfit(outfit_, false, dyed ? variantId : 0);
        need<Node>("reward_layer")->setVisible(!dyed);
        write("outfit_name_label", dyed ? dyed->name : outfit_->name);
        write("outfit_collection_label", outOf(collected, pieces.size()));
        if (ProgressNode* bar = LayoutPart(m_sceneJson).bar("item_collect_progress"))
            bar->setPercentage(
                pieces.empty() ? 0 : static_cast<float>(collected) * 100 / static_cast<float>(pieces.size()));
        initOutfitDressMenu(pieces);
    }

    void initOutfitDressMenu(const std::vector<DressItem*>& pieces)
    {
        auto* area = need<QzLayer>("item_scroll_rect");
        // The list is built anew for each colour, so the old one has to go first.
        area->removeAllChildren();
        auto* list = OutfitDressScroll::create(pieces, {{}, area->contentSize()}, need<QzLayer>("item_entry_layer"));
        list->setTouchSwallowsTouches(false);
        list->setMenuItemClickEvent([this, list](Node* entry, QzTouchEvent& event) {
            // Entries scrolled out of the area still exist beyond its edge, and a tap there isn't
            // meant for them.
            if (!list->containsTouchLocation(event.touch)) return;
            control([&] { showItemAccess(static_cast<OutfitDressItem*>(entry)->itemId()); });
        });
        area->addChild(list);
    }

    void setColorBlockView()
    {
        // The member is emptied before the nodes are removed, so no pointer to a removed swatch
        // stays behind, and the indices below start at 0 again.
        for (ColorBlockNode* swatch : std::exchange(swatches_, {})) swatch->removeFromParent();
        need<Node>("dye_outfit")->setVisible(outfit_->canDyeing());
        if (!outfit_->canDyeing()) return;
        const auto* first = need<QzLayer>("select_color_layer001");
        const Size size = need<Node>("select_color_image")->boundingBox().size();
        for (const auto& color : DyeingConfigHelper::getDyeingOutfit_Id_Color_CountByGoodsId(outfit_->id)) {
            ColorBlockNode* swatch = ColorBlockNode::createFromText(color.color, size);
            // A colour that gives no swatch leaves no gap: the index counts the swatches made, not
            // the rows read.
            if (!swatch) continue;
            swatch->index = static_cast<int>(swatches_.size());
            swatch->goodsId = color.itemId;
            swatch->setName("color_" + std::to_string(color.itemId));
            swatch->setAnchor(0, 0);
            // Downwards from the first place: with swatches 50 high, the one with index 2 lies 140
            // below it.
            swatch->setPosition(first->x(),
                                first->y() - (size.height + BetweenSwatches) * static_cast<float>(swatch->index));
            swatch->noClickMoveEffect();
            swatch->setCustomizeTouchRect({{}, size}, true);
            swatch->setOnClick([this, swatch](Node*, QzTouchEvent&) {
                control([&] {
                    // A tap on the shown colour would only rebuild the same list and figure.
                    if (!swatch->isSelectedView()) showColor(swatch->goodsId);
                });
            });
            first->parent()->addChild(swatch);
            swatches_.push_back(swatch);
        }
    }

    // --- the reward ---

    void showReward()
    {
        showOutfitReward(LayoutPart(need<Node>("reward_layer")), *outfit_, outfit_->isRewarded);
        // The button stays until the reward is taken, and is grey until the outfit is complete.
        claimButton_->setVisible(!outfit_->isRewarded);
        claimButton_->setGrayEnabled(!outfit_->isCollectDone());
    }

    void claim()
    {
        playButtonEffect();
        // An incomplete outfit gets just the sound of the button. When the claim is answered,
        // showReward reads isRewarded again and hides the button.
        if (outfit_->isCollectDone()) claimOutfitReward(outfit_->id, whileShown([this] { showReward(); }));
    }

    // --- the figure alone ---

    void fadePanels(bool visible)
    {
        const auto fade = [visible] { return visible ? act::fadeIn(PanelsFade) : act::fadeOut(PanelsFade); };
        for (const char* name : {"title_text_bg", "prev_button", "next_button", "reward_layer", "item_icon_layer",
                                 "magnify_icon", "dye_outfit"})
            asWhole(need<Node>(name))->runAction(fade());
        // The swatches don't fade: they come and go at once.
        for (ColorBlockNode* swatch : swatches_) swatch->setVisible(visible);
        // The top bar is made visible before its fade in, and hidden only when its fade out is
        // over.
        if (const TopLayer* bar = getTopLayer())
            asWhole(bar->layout())->runAction(act::sequence({act::show(), fade(), visible ? nullptr : act::hide()}));
    }

    void enlarge()
    {
        // Both flags are set before anything moves, so that further taps are dropped until the
        // figure has arrived, 0.7 seconds later: 0.4 of delay and 0.3 of walking.
        isBusy_ = isEnlarged_ = true;
        fadePanels(false);
        auto* stage = need<QzLayer>("show_layer");
        const Vec2 middle{m_sceneJson->contentSize().width / 2 - 30, stage->y()};
        stage->runAction(act::sequence(
            {act::delay(0.4f), act::moveTo(FigureWalks, middle), act::call([this] { isBusy_ = false; })}));
    }

    // The way back in reverse order: the figure walks for 0.3 seconds, then the panels fade in for
    // 0.5. Taps count again after 0.8 seconds in all.
    void reduce()
    {
        isEnlarged_ = false;
        isBusy_ = true;
        auto* stage = need<QzLayer>("show_layer");
        stage->runAction(
            act::sequence({act::moveTo(FigureWalks, stage->getSavedPosition()), act::call([this] { fadePanels(true); }),
                           act::delay(PanelsFade), act::call([this] { isBusy_ = false; })}));
    }

    OutfitBase* outfit_ = nullptr;
    std::vector<OutfitBase*> outfits_; // of its page
    // The id of the outfit or of one of its dyed variants; showColor sets it.
    int shownId_ = 0;
    bool isEnlarged_ = false, isBusy_ = false;
    OutfitModel* model_ = nullptr; // children
    TextButton* claimButton_ = nullptr;
    std::vector<ColorBlockNode*> swatches_;
};

} // namespace

PBase* createOutfitDetail(SceneEnterCommand* command)
{
    return engine::create<OutfitDetail>(commandAs<OutfitDetailCommand>(command));
}
