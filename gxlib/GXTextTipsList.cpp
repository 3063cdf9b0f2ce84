/*
 * Shows short texts as banners that slide in near the bottom of the screen, at most two at a time.
 * showTipsList only queues them as waiting children; update, scheduled while the list is on stage,
 * removes those that are gone, starts the first and lets the second push it up. Each banner's
 * action sequence advances its state, and update reads that state to choose the next step.
 */
#include "gxlib/GXTextTipsList.h"

#include "Classes/common/widgets/CusTomRichText.h"
#include "Classes/game/util/text/RichTextHelper.h"
#include "engine/animation/Action.h"
#include "engine/graphics/View.h"
#include "framework/nodes/QzSprite.h"

namespace gxlib {

namespace {

constexpr int TipStyle = 2009;
constexpr float Breadth = 0.85f, TextBreadth = 0.95f; // of the screen, and of the banner
constexpr float Edge = 10, Bottom = 200;
constexpr float SlideTime = 0.5f;

} // namespace

class GXTextTipsItem : public QzLayer {
public:
    enum State { Waiting, Moving, Shown, Leaving, Gone } state = Waiting;

    bool init(const std::string& markup)
    {
        // On a screen 1000 wide the banner takes 850, and its text gets up to 807.5.
        const float width = View::get().visibleSize().width * Breadth;
        auto* text = CusTomRichTextHelper::createCustomRichTextWithConfig(markup, TipStyle, width * TextBreadth,
                                                                          RichTextAlign::Center);
        const Size size = text->contentSize();
        background_ = QzSpriteImageView::create("game/ui/system/activity/common/common_activity_timebg.png");
        background_->setScale9Enabled(true);
        background_->setContentSize({size.width + 2 * Edge, size.height + 2 * Edge});
        // A waiting banner is already a child of the list, so its background stays hidden until
        // act::show in showAni.
        background_->setVisible(false);
        text->setPosition(Edge, Edge);
        background_->addChild(text);
        addChild(background_);

        const float height = background_->contentSize().height;
        setContentSize({width, height});
        useAnchor(0.5f, 0);
        setClipArea({0, 0, width, height});
        return true;
    }

    void showAni()
    {
        const auto become = [this](State next) { return act::call([this, next] { state = next; }); };
        const Vec2 rest{contentSize().width / 2, contentSize().height / 2};
        state = Moving;
        // For a banner 60 high the background moves from -30 to 30 while the clip area spans 0 to
        // 60, so it rises into view from the lower edge.
        background_->setPosition(rest.x, -rest.y);
        // The slide takes 0.5 seconds, Shown lasts 2, and Leaving lasts 0.5 and then 0.25 for the
        // fade: a banner is Gone 3.25 seconds after its start.
        background_->runAction(
            act::sequence({act::show(), act::moveTo(SlideTime, rest), become(Shown), act::delay(2), become(Leaving),
                           act::delay(0.5f), act::fadeOut(0.25f), act::hide(), become(Gone)}));
    }

private:
    QzSpriteImageView* background_ = nullptr; // child
};

GXTextTipsList::GXTextTipsList() = default;
GXTextTipsList::~GXTextTipsList() = default;

bool GXTextTipsList::init()
{
    setContentSize(View::get().visibleSize());
    setPosition(View::get().visibleOrigin());
    return QzLayer::init();
}

void GXTextTipsList::showTipsList(const std::vector<std::string>& texts)
{
    for (const std::string& text : texts) {
        banners_.emplace_back(engine::create<GXTextTipsItem>(text));
        banners_.back()->setPosition(contentSize().width / 2, Bottom);
        addChild(banners_.back());
    }
}

void GXTextTipsList::onEnter()
{
    QzLayer::onEnter();
    scheduleUpdate();
}

void GXTextTipsList::onLeave()
{
    unscheduleUpdate();
    QzLayer::onLeave();
}

void GXTextTipsList::update(float elapsed)
{
    QzLayer::update(elapsed);
    // The Ref in banners_ keeps a banner alive until it has left its parent.
    std::erase_if(banners_, [](const Ref<GXTextTipsItem>& banner) {
        const bool isGone = banner->state == GXTextTipsItem::Gone;
        if (isGone) banner->removeFromParent();
        return isGone;
    });
    if (banners_.empty()) return;
    GXTextTipsItem* first = banners_.front();
    if (first->state == GXTextTipsItem::Waiting) return first->showAni();
    // Only a first banner at rest makes room for the second. If it is already Leaving, the second
    // waits until the first is Gone and then starts as the new first.
    if (banners_.size() < 2 || first->state != GXTextTipsItem::Shown) return;
    GXTextTipsItem* second = banners_[1];
    if (second->state != GXTextTipsItem::Waiting) return;
    second->showAni();
    first->state = GXTextTipsItem::Moving;
    // This moves the banner itself, while the sequence of showAni runs on its background. The lift
    // therefore doesn't disturb that sequence, which still sets Leaving when the 2 seconds are
    // over.
    first->runAction(act::moveBy(SlideTime, {0, second->contentSize().height}));
}

} // namespace gxlib
