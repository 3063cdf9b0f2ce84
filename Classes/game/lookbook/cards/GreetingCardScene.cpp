/*
 * Runs the editor of a greeting card, made up of a design, a post that can be dragged behind its
 * window, and a letter that can be moved over it. Dialogs and taps report back through
 * setLogData(), setLetter(), setLetterText() and setTemplateViewById(), which change the stored
 * choice and redraw it at once. On entering, the scene asks for her posts; the answer either
 * redraws the selected one or opens the dialog to pick one. updateEnterCommand() packs the card
 * into a command, from which executeEnterCommand() can build it again.
 */
#include "Classes/game/lookbook/cards/GreetingCardScene.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/dialogs/ShareLayer.h"
#include "Classes/common/lists/Scrolling.h"
#include "Classes/common/widgets/IconTaps.h"
#include "Classes/game/lookbook/LookBookWays.h"
#include "Classes/game/lookbook/cards/CardGoods.h"
#include "Classes/game/lookbook/cards/GreetingCardDialog.h"
#include "Classes/game/lookbook/pages/ScreenFit.h"
#include "Classes/game/scene/Roads.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/net/Deal.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/animation/Action.h"
#include "events/ActivityHelper.h"
#include "framework/layouts/QzLayerJson.h"

namespace {

constexpr int CardShare = 14, ChancesADay = 3;
constexpr int FirstDesign = 2010001;

const GreetingCardsItem* cardItem(int id) { return ItemDataManager::getInstance()->getGreetingCardsById(id); }

// The first design is everybody's: cards wear it from the start, so a purchase would bring her nothing.
bool isHers(const ItemBase& design) { return design.count > 0 || design.id == FirstDesign; }

} // namespace

PBase* createGreetingCardScene(SceneEnterCommand*) { return create<GreetingCardScene>(); }

bool GreetingCardScene::init()
{
    if (!PBase::init()) return false;
    initSceneJson("game/json/UI/System/greetingcard/greetingcard_edit.json");
    // These three must be found before the steps below: initLetterLayer() already hides the
    // letter, and createTemplateScroll() sizes the mask for the first design.
    cardMask_ = need<QzLayer>("card_move_mask");
    lookLayer_ = need<QzLayer>("look_layer");
    letterLayer_ = need<QzLayer>("letter_layer");
    adaptOnResolution();
    initButtons();
    initLetterLayer();
    initLookLayer();
    createTemplateScroll();
    MoneyStrip().init(*this, this);
    listen("EVENT_LATE_ANSWER", [this](Event&) { refreshTemplateScroll(); });
    return true;
}

void GreetingCardScene::adaptOnResolution()
{
    ScreenFit{.top = {"btn_back", "money_layer", "look_instruction_layer", "template_list_layer", "template_open_btn"},
              .bottom = {"look_choose_btn_layer", "letter_choose_btn_layer", "share_btn", "hidden_btn"},
              .left = {"btn_back", "share_btn", "hidden_btn"},
              .right = {"look_choose_btn_layer", "letter_choose_btn_layer", "template_list_layer", "template_open_btn"}}
        .apply(*this, *this);
    // Must follow the fitting, because slideTemplateList() takes the saved place as the open one
    // and would otherwise slide the list back to where it stood before.
    need<QzLayer>("template_list_layer")->saveCurrentPosition();
}

void GreetingCardScene::initButtons()
{
    using enum GreetingCardChoice;
    for (const char* name : {"look_instruction_label", "letter_instruction_label", "look_choose_label",
                             "letter_choose_label", "template_open_txt_label"})
        writeOwnText(name);
    onTap("btn_back", [this] { onBackButtonClick(); });
    onTap("look_choose_btn", [this] {
        // Without any, the answer may have got lost, or she has made one since.
        if (ownLogs_.empty()) return onGetLookLogsReq();
        showGreetingCardDialog(this, Post, ownLogs_, selectedLogId_, 0);
    });
    // Posts and log id may be left empty, as the dialog doesn't read them in Paper mode.
    onTap("letter_choose_btn", [this] { showGreetingCardDialog(this, Paper, {}, "", letterPaperId_); });
    for (const char* name : {"look_choose_btn", "letter_choose_btn"})
        takeTapsOn(need<Node>(name)->parent(), need<QzSprite>(name));
    onTap("share_btn", [this] { showShareLayer(nullptr, "", CardShare); });
    onTap("template_pickup_btn", [this] { slideTemplateList(false); });
    onTap("template_open_btn", [this] { slideTemplateList(true); });
    onTap("hidden_btn", [this] { showControls(false); });
    // The way back from "hidden_btn": a tap on the card brings the controls out again.
    onCellTap(need<QzSprite>("card_img"), [this] { showControls(true); });
}

void GreetingCardScene::showControls(bool visible)
{
    need<Node>("hidden_information_layer")->setVisible(visible);
    need<Node>("letter_instruction_layer")->setVisible(visible);
    // The hint needs both conditions, or showing the controls again would lay it over a written
    // greeting.
    writeOwnText("letter_enternote_label")->setVisible(visible && letterText_.empty());
}

void GreetingCardScene::refreshMoneyLayer() { MoneyStrip().refresh(*this); }

// The card isn't kept, so she is asked, also when she uses the device's key.
void GreetingCardScene::onBackButtonClick()
{
    // The base version is named on purpose; a plain call would come back here and ask once more.
    const auto goBack = [this](TipDialog*) { PBase::onBackButtonClick(); };
    if (PopupDialog* popup = CommonGameDialog::createCommonTipsDialog(1120, this, {}, goBack)) popup->show(this, 2500);
}

// --- the letter ---

// It takes its touches for itself, so the post below stays where it is.
void GreetingCardScene::initLetterLayer()
{
    onTap("letter_layer", [this] { showGreetingEditDialog(this, letterText_); })->noClickMoveEffect();
    // Changes the target of the move in place so that the letter stays on the screen. With a
    // visible area 750 wide starting at 0 and a letter 300 wide, x is kept between 0 and 450, so a
    // drag to 600 ends at 450. std::clamp needs the upper bound not to be below the lower one, so
    // the letter has to fit the visible area.
    letterLayer_->setOnWillMoveTo([this](Node*, QzTouchEvent& event) {
        const Size size = letterLayer_->boundingBox().size();
        const Vec2 lowest = m_sceneJson->toNode(m_visibleOrigin);
        const Vec2 highest = lowest + Vec2{m_visibleSize.width - size.width, m_visibleSize.height - size.height};
        event.location = {std::clamp(event.location.x, lowest.x, highest.x),
                          std::clamp(event.location.y, lowest.y, highest.y)};
        return true;
    });
    setLetter(0);
}

void GreetingCardScene::setLetter(int paperId)
{
    letterPaperId_ = paperId;
    letterLayer_->setVisible(paperId != 0);
    if (const GreetingCardsItem* paper = cardItem(paperId))
        need<QzSprite>("letter_img")->loadSpriteTexture(paper->modelFile);
    // Place, width and scale of the words depend on the paper, so they are laid out anew. The text
    // itself outlives a change of paper, even one to none.
    setLetterText(letterText_);
}

void GreetingCardScene::setLetterText(const std::string& text)
{
    letterText_ = text;
    Label* label = UILabelHelper::reloadWrappedLabel(need<QzLayer>("letter_txt_label"), letterText_);
    if (const GreetingCardsItem* paper = cardItem(letterPaperId_)) {
        label->setPosition(paper->textPosition);
        TextHelper::setLabelDisplayWidth(label, paper->width);
        label->setHAlign(HAlign::Center);
        // Measured after the width is set, since wrapping decides the height. Words 400 high on a
        // paper with room for 300 are scaled to 0.75, and words 200 high stay at 1. A paper height
        // of 0 sets no limit.
        const float height = label->contentSize().height;
        label->setScale(paper->height > 0 && height > paper->height ? paper->height / height : 1);
    }
    writeOwnText("letter_enternote_label")->setVisible(letterText_.empty());
}

// --- the post ---

void GreetingCardScene::initLookLayer()
{
    const auto touches = Ref<TouchListener>::adopt(new TouchListener);
    touches->began = [this](const Touch&) {
        // The start is saved once for the whole drag, and each move adds the full way from there:
        // from x 100, a finger that went from 200 to 260 puts the post at 160. Adding that way to
        // the current position instead would count it again with each event.
        lookLayer_->saveCurrentPosition();
        return isEnabled();
    };
    touches->moved = [this](const Touch& touch) {
        // Outside the window the post stands still. When the finger comes back, the post catches
        // up, as the way is still counted from the start.
        if (!cardMask_->getSelfRectInWorld().contains(touch.location())) return;
        const Vec2 place = lookLayer_->getSavedPosition() + touch.location() - touch.startLocation();
        // The post may go partly or wholly out of view, but not endlessly: for a width of 750, x
        // stays between -750 and 1125.
        lookLayer_->setPosition(std::clamp(place.x, -m_visibleSize.width, 1.5f * m_visibleSize.width),
                                std::clamp(place.y, -m_visibleSize.height, 1.5f * m_visibleSize.height));
    };
    Input::get().add(touches, cardMask_);
}

void GreetingCardScene::setLogData(const std::string& logId)
{
    const LookBookLogInfo* post = ownLogs_.find(logId);
    // An id that isn't in the loaded list changes nothing, so the post on the card and
    // selectedLogId_ go on matching. The list must therefore be there before this is called.
    if (!post) return;
    selectedLogId_ = logId;
    lookLayer_->removeAllChildren();
    lookLayer_->addChild(post->createShowLayer());
}

void GreetingCardScene::onGetLookLogsReq()
{
    const int ownId = GameManager::getInstance()->playerData.userCode;
    const auto show = [this, ownId](const Json& reply) {
        ownLogs_ = LookBookLogInfoVector::createWithJson(reply.get("lblogs"));
        ownLogs_.setUserId(ownId);
        // A post is already selected after a return to the scene, so it is just redrawn. Without
        // one she gets the dialog with both steps.
        if (!selectedLogId_.empty()) return setLogData(selectedLogId_);
        showGreetingCardDialog(this, GreetingCardChoice::PostAndPaper, ownLogs_, "", 0);
    };
    NetworkDataHelper::lbGetSelfLogsReq(ownId, awaitReply(this, {GameErrorCode::PlayersPosts}, show));
}

// --- the designs ---

void GreetingCardScene::createTemplateScroll()
{
    const std::vector<const ItemBase*> designs = cardDesigns();
    const CellGrid grid{.area = need<Node>("template_rect"), .pattern = need<QzLayer>("template_layer"), .rowGap = 8};
    int number = 0;
    for (QzLayer* cell : putCells(grid, designs.size()).cells) {
        // The number is raised after it has served as index, so the design at index 0 is labelled
        // 1.
        const ItemBase* design = designs[number++];
        const LayoutPart part = cardCells_[design] = LayoutPart(cell);
        cell->setName("template_" + std::to_string(design->id));
        part.write("template_index", std::to_string(number));
        part.write("template_name", design->name);
        initItemIcon(part.sprite("template_icon"), design);
        // Price and currency are written once, here. When the design becomes hers,
        // refreshTemplateScroll() hides the layer for buying instead of rewriting them.
        const bool isForSale = offerOf(*design) == CardOffer::ForSale;
        part.show("template_price_icon", isForSale);
        if (isForSale) initItemIcon(part.sprite("template_price_icon"), design->currency);
        if (isForSale)
            part.write("template_price_label", std::to_string(design->price));
        else
            part.writeOwnText("template_get_label");
        onCellTap(cell, [this, design] { onTemplateItemClick(*design); });
    }
    // Owned designs come first in the list, so this is one of hers if she has any. It also sets
    // the marks of the cells for the first time.
    if (!designs.empty()) setTemplateViewById(designs.front()->id);
}

void GreetingCardScene::refreshTemplateScroll()
{
    for (const auto& [design, part] : cardCells_) {
        // The card can show a design that isn't hers, such as the front one when she owns none;
        // that cell gets the layer for buying and no mark.
        part.show("template_selected", design->id == cardId_ && isHers(*design));
        part.show("template_buy_layer", !isHers(*design));
    }
}

void GreetingCardScene::onTemplateItemClick(const ItemBase& design)
{
    if (isHers(design)) return setTemplateViewById(design.id);
    // The source is left empty, since acquireCardGood() passes it on for templates alone. Once
    // bought, the design goes on the card at once, provided the scene is still shown.
    acquireCardGood(this, design, {}, whileShown([this, id = design.id] { setTemplateViewById(id); }));
}

void GreetingCardScene::setTemplateViewById(int cardId)
{
    const GreetingCardsItem* design = cardItem(cardId);
    // Comes before cardId_ is set, so an unknown id, for instance from a restored command, leaves
    // the card as it was.
    if (!design) return;
    cardId_ = cardId;
    need<QzSprite>("card_img")->loadSpriteTexture(design->modelFile);
    // For a design, width, height and textPosition describe the window through which the post is
    // seen; for a paper the same fields describe the room for the words. The size has to be set
    // before the clip area, which is taken from it.
    cardMask_->setContentSize({design->width, design->height});
    cardMask_->setClipArea(cardMask_->getSelfRectInNode());
    cardMask_->setPosition(design->textPosition);
    refreshTemplateScroll();
}

void GreetingCardScene::slideTemplateList(bool open)
{
    auto* panel = need<QzLayer>("template_list_layer");
    // Closed means one panel width to the right of the saved place: saved at x 500 and 200 wide,
    // the list slides to 700. Both ways start from the saved place, not the current one, so
    // repeated slides don't add up.
    const Vec2 place = panel->getSavedPosition() + Vec2{open ? 0 : panel->boundingBox().width, 0};
    Node *opener = need<Node>("template_open_btn"), *closer = need<Node>("template_pickup_btn");
    (open ? opener : closer)->setVisible(false);
    // The tapped button is hidden at once and the other appears when the slide is over, so neither
    // can be tapped in between.
    panel->runAction(act::sequence({act::moveTo(0.2f, place), act::on(open ? closer : opener, act::show())}));
}

void GreetingCardScene::onGetFreeGoodsGuideReq(std::function<void(int)> done)
{
    // Serves as the handler for a refusal and is also called with a code alone, hence the default
    // for the second parameter. It touches just done, which may be empty, and not the scene, so it
    // needs no whileShown.
    const auto tellGuide = [done](int code, const Json* = nullptr) {
        if (done) done(code);
        return false;
    };
    makeDeal({.send = [](ReplyCallback reply) { NetworkDataHelper::getInitFreeGoodsReq(1, std::move(reply)); },
              .error = GameErrorCode::StarterGoods,
              .onRefused = tellGuide,
              .rewardsKey = "reward",
              .onGranted = whileShown([this, tellGuide](const Receipt&) {
                  // The design goes on before the guide hears of the success. The posts are asked
                  // for later, when the goods have been shown, so that the dialog they may open
                  // doesn't come in between.
                  setTemplateViewById(FirstDesign);
                  tellGuide(ReplyCode::Success);
              }),
              .onShown = whileShown([this] { onGetLookLogsReq(); })});
}

// --- coming and going ---

// A guide asks for the posts in its own time.
void GreetingCardScene::changeToExecuteEnterCommon()
{
    if (!guideCommand()) PBase::changeToExecuteEnterCommon();
}

void GreetingCardScene::executeEnterCommand()
{
    PBase::executeEnterCommand();
    const auto* command = commandAs<GreetingCardCommand>(enterCommand());
    // Set by updateEnterCommand(). The post can't be drawn yet, because ownLogs_ is still to be
    // fetched, so just its id is put back; the request below then finds it selected and draws it.
    // The place of its layer can be restored now, as setLogData() doesn't move it.
    if (command->restoreMode == 1) {
        setTemplateViewById(command->cardId);
        setLetter(command->letterPaperId);
        setLetterText(command->letterText);
        letterLayer_->setPosition(command->letterPosition);
        lookLayer_->setPosition(command->lookPosition);
        selectedLogId_ = command->logKey.logId;
    }
    onGetLookLogsReq();
}

void GreetingCardScene::updateEnterCommand(int)
{
    // What is stored here is what executeEnterCommand() puts back, so a new part of the card has
    // to be added in both places.
    auto* command = GreetingCardCommand::create({.restoreMode = 1,
                                                 .letterPaperId = letterPaperId_,
                                                 .logKey = {selectedLogId_},
                                                 .lookPosition = lookLayer_->position(),
                                                 .letterText = letterText_,
                                                 .letterPosition = letterLayer_->position(),
                                                 .cardId = cardId_});
    SceneManager::getInstance()->updateTopEntryCommand(getGameNumber(), command);
}

// --- sharing ---

void GreetingCardScene::onShareLayerBefore(Node* node)
{
    PBase::onShareLayerBefore(node);
    // Clears the buttons and the hint off the card while it is shared; onShareLayerClosed() brings
    // them back.
    showControls(false);
}

void GreetingCardScene::onShareLayerClosed(Node* node)
{
    PBase::onShareLayerClosed(node);
    showControls(true);
}

// Whether it brings a chance is decided before it is counted.
void GreetingCardScene::onSharePhotoComplete()
{
    const std::vector<int> events = ActivityHelper::getOpenActivitysByType(ActivityType::GreetingCards);
    ActivityData& progress = GameManager::getInstance()->activityData;
    // The third share of a day finds dailyTime at 2 and still brings a chance; read after the
    // count, it would find 3 and miss it. Without an open event, or with the chances used up,
    // eventOfShare_ becomes 0, and showShareRewards() then gives no notice.
    const bool bringsChance =
        !events.empty() && progress.getGreetingCardsActivityData(events[0]).dailyTime < ChancesADay;
    eventOfShare_ = bringsChance ? events[0] : 0;
    PBase::onSharePhotoComplete();
}

void GreetingCardScene::showShareRewards(const std::vector<ItemCount>& rewards)
{
    if (m_shareType != CardShare) return PBase::showShareRewards(rewards);
    if (ShareLayer* page = getShareLayer()) page->hideShareMenu();
    // The event is copied, so a later share that changes eventOfShare_ doesn't alter this notice.
    // It comes at once if there are no rewards, and otherwise is handed to the item detail as its
    // last argument.
    const auto notice = [this, event = eventOfShare_] {
        if (event != 0) showEventNotice(event);
    };
    if (rewards.empty()) return notice();
    showItemDetail(rewards[0].itemId, rewards[0].count, 9001, PopsIn, RibbonType::Reward, ButtonType::None, notice);
}

void GreetingCardScene::showEventNotice(int eventId)
{
    const auto goThere = [this, eventId](TipDialog*) { returnToMap(this, eventId); };
    PopupDialog* popup = CommonGameDialog::createCommonTipsDialog(1119, this, {}, goThere);
    if (!popup) return;
    popup->setContentTextNow(TextHelper::translateEntryById("2483"));
    // One above the 9001 given to the item detail, from which this notice may follow.
    popup->show(this, 9002);
}
