/*
 * Puts short messages over a scene: passing tips, notices of finished tasks, the guide's bubble, a
 * help panel and the question for a rating. tell and showTextTipByErrorCode build their text and
 * both end in showTextTip. Notices run one at a time: queueTopTips starts showTopTipsView, and
 * each notice that ends calls it again until the queue is empty. The bubble and the help panel are
 * built at their first use, kept in widgets_ and from then on just refilled, shown and hidden.
 */
#include "Classes/common/scene/PBaseWidgets.h"

#include "Classes/common/Common.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/scene/Edges.h"
#include "Classes/common/widgets/CusTomRichText.h"
#include "Classes/game/util/guides/GuideModel.h"
#include "Classes/game/util/net/NetworkMsgQueue.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/RichTextHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "engine/animation/Action.h"
#include "engine/graphics/View.h"
#include "engine/text/Label.h"
#include "framework/bridge/QzUtils.h"
#include "framework/layouts/QzLayerJson.h"
#include "framework/nodes/ZvToolbar.h"

namespace {

constexpr int TipZ = 10000, NoticeZ = 3010;
constexpr int RatingPopup = 1114;
constexpr int BubbleStyle = 1024, HelpStyle = 503;
constexpr float NoticePause = 0.2f, SlideTime = 0.2f, ReadingTime = 1;

// The texts of the task notices, by kind.
constexpr const char* notices[] = {"", "401025", "401026", "401027"};

// Slides down from the upper edge, stays a second and slides back.
class TaskClearLayer : public QzLayer {
public:
    bool init(const std::string& text, float marginTop, std::function<void()> done)
    {
        QzLayerJson* layout = QzLayerJson::create("game/json/UI/System/taskclear/taskclear_tips.json");
        QzLayer* panel = layout ? layout->getSubLayer("tips_laer") : nullptr;
        // Nothing has been added or started yet, and done is not called when init fails. The
        // caller then has to go on by itself, as showTopTipsView does.
        if (!panel) return false;
        const Size window = View::get().windowSize();
        layout->useAnchor(0.5f, 0.5f);
        layout->setPosition(window.width / 2, window.height / 2);
        addChild(layout);
        if (QzLayer* place = layout->getSubLayer("clear_tips_label"))
            UILabelHelper::reloadLabelWithLayerTemplate(place, text);

        // The layout is centred, so half of the window's extra height over the design lifts the
        // panel towards the real upper edge, and marginTop lowers it again. With a window 200
        // higher than the design and a margin of 40, it rests 60 above its place in the layout.
        const Vec2 shown = panel->position() + Vec2{0, (window.height - DesignSize.height) / 2 - marginTop};
        // The margin cancels out here: the panel waits one full panel height above the place it
        // would have without a margin.
        const Vec2 hidden = shown + Vec2{0, panel->contentSize().height + marginTop};
        panel->setPosition(hidden);
        panel->runAction(act::sequence({act::moveTo(SlideTime, shown), act::delay(ReadingTime),
                                        act::moveTo(SlideTime, hidden), act::call([this, done = std::move(done)] {
                                            // done comes first, because the layer and the action
                                            // that holds done may not outlive removeFromParent.
                                            done();
                                            removeFromParent();
                                        })}));
        return true;
    }
};

} // namespace

// --- floating tips ---

void PBase::tell(const std::string& textId) { showTextTip(TextHelper::translateEntryById(textId)); }

void PBase::showTextTip(const std::string& text) { widgets_->tipsOf(this).showTips(text); }

// "Please try again.<br>Place : 28703"
void PBase::showTextTipByErrorCode(const std::string& message, GameErrorCode code, int status)
{
    constexpr int NotFound = 404;
    // Both codes are shown as 404, so the tip does not tell them apart.
    if (status == ReplyCode::Failed || status == ReplyCode::NoResponse) status = NotFound;
    // Code and status are joined without a separator, hence the zero before a single digit: code
    // 287 gives 28703 with status 3 and 287404 with status 404. A negative status gets no zero.
    const std::string padding = status >= 0 && status < 10 ? "0" : "";
    showTextTip(message + (message.empty() ? "" : "<br>") + TextHelper::translateEntryById("500532") + " : " +
                std::to_string(static_cast<int>(code)) + padding + std::to_string(status));
}

void PBase::showGXTips(const std::vector<std::string>& texts)
{
    if (!widgets_->banners) addChild(widgets_->banners = engine::create<gxlib::GXTextTipsList>(), TipZ);
    widgets_->banners->showTipsList(texts);
}

// --- notices of finished tasks ---

void PBase::queueTopTips(int kind)
{
    std::deque<int>& waiting = widgets_->topTips;
    // A kind that still waits is not queued twice. The one on screen has already left the queue,
    // so it can be queued again.
    if (std::ranges::find(waiting, kind) != waiting.end()) return;
    waiting.push_back(kind);
    // exchange sets the flag and returns its old value, so a call starts the chain only when none
    // is running. A second chain would lay its notices over those of the first.
    if (!std::exchange(widgets_->showsTopTips, true)) showTopTipsView();
}

// One step of the chain. After a pause it takes the oldest kind and shows it, and the notice calls
// this again when it has slid away.
void PBase::showTopTipsView()
{
    runActionDelay(NoticePause, [this] {
        std::deque<int>& waiting = widgets_->topTips;
        // The flag is settled after the pause, so a kind queued meanwhile is still served by this
        // chain. Once it is false, the next queueTopTips starts a new one.
        widgets_->showsTopTips = !waiting.empty();
        if (waiting.empty()) return;
        const auto kind = static_cast<std::size_t>(waiting.front());
        waiting.pop_front();
        // A kind outside 0 to 3 gets the empty id, as 0 does. A negative one became a huge number
        // in the cast to size_t and fails the same test.
        const std::string text = TextHelper::translateEntryById(kind < std::size(notices) ? notices[kind] : "");
        auto* notice = engine::create<TaskClearLayer>(text, m_marginTop, [this] { showTopTipsView(); });
        // Without a notice nobody would call done: the flag would stay true and later kinds would
        // wait forever.
        if (!notice) return showTopTipsView();
        notice->setName(PassingMessage);
        addChild(notice, NoticeZ);
    });
}

// --- the guide's bubble ---

void PBase::showTipsBubbleFrame(const std::string& text, Vec2 position)
{
    // replaceLineBreak changes its argument in place, so it works on a copy.
    std::string lines = text;
    TextHelper::replaceLineBreak(lines);
    if (!widgets_->bubble) {
        QzLayer* bubble = engine::create<QzLayer>();
        QzSprite* frame = QzSprite::create("game/ui/system/guide/guide_popup.png");
        if (!frame) return;
        const Size size = frame->contentSize();
        widgets_->bubbleLabel = UILabelHelper::createLabelWithConfig("", BubbleStyle);
        widgets_->bubbleLabel->setHAlign(HAlign::Center);
        for (Node* part : {static_cast<Node*>(frame), static_cast<Node*>(widgets_->bubbleLabel)}) {
            part->setPosition(size.width / 2, size.height / 2);
            bubble->addChild(part);
        }
        bubble->setContentSize(size);
        bubble->useAnchor(0.5f, 0.5f);
        addChild(bubble, TipZ);
        // Stored last, when all parts exist, because the test above takes a set bubble to mean
        // that bubbleLabel is set too.
        widgets_->bubble = bubble;
    }
    widgets_->bubbleLabel->setText(lines);
    widgets_->bubble->setVisible(true);
    // The anchor is the middle, so x must be at least half the width to keep the left edge on the
    // scene: a bubble 300 wide asked to stand at 100 is put at 150.
    widgets_->bubble->setPosition(std::max(position.x, widgets_->bubble->contentSize().width / 2), position.y);
    // The guide's step is completed a moment after this call and not within it, also when a bubble
    // that already exists is just moved.
    runActionDelay(0.1f, [] { GuideModel::getInstance()->completeStep(); });
}

void PBase::hideTipsBubbleFrame()
{
    if (widgets_->bubble) widgets_->bubble->setVisible(false);
}

// --- help ---

void PBase::showHelpTipsLayer(const std::string& text, int zOrder)
{
    constexpr float TextWidth = 522, Edge = 30;
    const Vec2 middle{m_visibleSize.width / 2, m_visibleSize.height / 2};
    if (!widgets_->help) {
        QzLayer* help = engine::create<QzLayer>();
        help->setClickAble(true);
        help->noClickMoveEffect();
        help->setCustomizeTouchRect(m_visibleRect, false);
        // The handler belongs to the layer, so it captures a plain pointer; a counted reference
        // would make the layer keep itself alive.
        help->setOnClick([help](Node*, QzTouchEvent&) { help->setVisible(false); });
        help->addChild(ZvToolbar::createBackKey([help] { help->setVisible(false); }));
        help->addChild(engine::create<ColorLayer>(Color4{0, 0, 0, 96}, m_visibleSize), 1);
        widgets_->helpFrame = engine::create<NineSlice>("game/ui/system/lookbook/frame/edit_txt_bg.png");
        widgets_->helpFrame->setPosition(middle);
        help->addChild(widgets_->helpFrame, 2);
        widgets_->helpText = CusTomRichText::create(TextWidth, 0, RichTextAlign::Left);
        widgets_->helpText->setIgnoresAnchor(false);
        widgets_->helpText->setAnchor(0.5f, 0.5f);
        widgets_->helpText->setPosition(middle);
        help->addChild(widgets_->helpText, 3);
        addChild(help);
        widgets_->help = help;
    }
    CusTomRichTextHelper::setCustomRichTextString(widgets_->helpText, text, HelpStyle);
    const Size size = widgets_->helpText->contentSize();
    // The size can be read only after the new text is set. A text of 522 by 100 gets a frame of
    // 582 by 160.
    widgets_->helpFrame->setContentSize({size.width + Edge * 2, size.height + Edge * 2});
    // Set on each call, since the kept panel may have been shown at another order before.
    widgets_->help->setZOrder(zOrder);
    widgets_->help->setVisible(true);
}

// --- rating ---

void PBase::showIRateDialog(int zOrder)
{
    enum { NeverAsked = 0, SentToStore = 2 };
    const auto rate = [](TipDialog* dialog) {
        dialog->closeAndPlayCloseEffect();
        int& rating = GameManager::getInstance()->summaryData.gradeFlag;
        // Only a flag of 0 becomes 2; another value is kept. This happens even if no store page is
        // found below.
        if (rating == NeverAsked) rating = SentToStore;
        const CommonTemplate* page = CommonTemplate::find("Google:THIS_APP_STORE_URL");
        if (page) QzUtils::openURL(page->Value, false);
    };
    PopupDialog* popup = CommonGameDialog::createCommonTipsDialog(RatingPopup, this, {}, rate);
    if (!popup) return;
    popup->need<QzLayer>("share_reward_layer")->setVisible(false);
    popup->show(this, zOrder);
}
