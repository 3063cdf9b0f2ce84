// A neighbour whose favour is won with gifts, one at a time. What she says goes by how far that has come.
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "engine/animation/Action.h"
#include "engine/core/Random.h"
#include "engine/nodes/Particles.h"
#include "engine/text/Label.h"
#include "events/collections/FavorPoints.h"
#include "events/dialog/pages/Pages.h"
#include "events/pieces/EventTips.h"

namespace {

// Shows a gift page whose favour is the player's progress measured against the last tier's token
// count, cut into five equal steps that light the hearts and choose the spoken line. Setup fills
// labels and buttons, adds the particles and starts a timer that changes the line. A token refresh
// redraws the number, hearts, gift count and particles, and decides which offers show. Switching
// to or from the rewards hides the offers first and leaves showing them again to the callback
// given to slidePane.
constexpr int Hearts = 5;

class FavorPointActivityLayer : public ActivityLayerBase {
    void doFristShowEvent() override
    {
        initHelpButton("$_help_btn", "2515");
        write("sendgift_label", text("2500"));
        write("jump_label", text("2501"));
        UILabelHelper::reloadWrappedLabel(need<QzLayer>("chapter_txt_label"), text("2502"));
        PBase::initItemIcon(need<QzSprite>("gift_icon"), activityTemplate->TokenType);
        onButton("sendgift_btn", [this] { onSendGiftReq(); });
        onButton("jump_btn", [this] {
            playButtonEffect();
            if (!isStillOpen(scene(), *activityTemplate)) return;
            scene()->openScene(GameNumber::EventChapterScene,
                               ChapterMapCommand::create({.chapter = favor_points::chapterOf(activityId)}));
        });
        loveParticle = addHearts();
        showLine();
        // showLine has already put up the first line, so the timer only has to replace it, every
        // 15 seconds.
        schedule(
            "FavorTextUpdate", [this](float) { updateTextView(); }, 15);
    }

    int maxFavour() const
    {
        // Taking the last slot as the maximum relies on the slots standing in ascending order.
        // With no slots the maximum is 0, and isFull holds for a progress of 0.
        const std::vector<event_rules::Slot> tiers = event_rules::slotsOf(*activityTemplate);
        return tiers.empty() ? 0 : tiers.back().tokenCount;
    }
    bool isFull() const { return progress() >= maxFavour(); }
    int stage() const
    {
        // The step is rounded down: a maximum of 100 gives 20, so progress 59 is stage 2 and 100
        // is stage 5. The clamp keeps progress beyond the maximum at five hearts, and the check on
        // step avoids a division by zero when the maximum is below 5.
        const int step = maxFavour() / Hearts;
        return step > 0 ? std::clamp(progress() / step, 0, Hearts) : 0;
    }

    // --- what she says ---

    void updateTextView()
    {
        // The bubble is squeezed almost to nothing before showLine runs, so the new text and the
        // new height are not seen jumping into place.
        need<Node>(named("$_dialogbox_layer"))
            ->runAction(
                act::sequence({act::scaleTo(0.1f, 0.01f), act::call([this] { showLine(); }), act::scaleTo(0.2f, 1)}));
    }

    void showLine()
    {
        constexpr int FirstLine = 2503;
        constexpr float Tail = 24, Margin = 44, Lowest = 120;
        // Text ids go in pairs, one pair for each stage: stage 0 starts at 2503, stage 3 at 2509
        // and stage 5 at 2513. The random number picks within the pair, so the texts must keep
        // this order.
        Label* line = UILabelHelper::reloadWrappedLabel(
            need<QzLayer>("dialogbox_txt_label"),
            TextHelper::translateEntryById(FirstLine + 2 * stage() + Random::between(0, 1)));
        Node* bubble = need<Node>("dialogbox_bg");
        // A text 100 high gives a bubble of 168 with the line at 96, the middle of the part above
        // the tail. A text 40 high would give 108, which is raised to 120.
        const float height = std::max(Lowest, line->contentSize().height + Margin + Tail);
        bubble->setContentSize({bubble->contentSize().width, height});
        line->setY((height + Tail) / 2);
    }

    // --- favour and gifts ---

    void refreshTokenData() override
    {
        ActivityLayerBase::refreshTokenData();
        write("lovepoint_num_label", std::to_string(progress()));
        for (int heart = 1; heart <= Hearts; ++heart)
            LayoutPart(pageLayout)
                .showPicture("love_icon" + std::to_string(heart), heart <= stage()
                                                                      ? "game/ui/system/lookbook/icon/like_icon.png"
                                                                      : "game/ui/system/lookbook/icon/unlike_icon.png");
        PBase::setCountOnButton(nullptr, need<Node>("gift_count_label"), tokenCount(), 0.85f);
        // The pointer is null until setup has run, and stays null if the particles could not be
        // created.
        if (loveParticle) loveParticle->setVisible(isFull());
        showOffers(!rewardLayer->isVisible());
    }

    void showOffers(bool shown)
    {
        // With full favour there is nothing left to give, so the gift offer goes, while the way to
        // the chapter stays.
        show("$_sendgift_layer", shown && !isFull());
        show("$_chapterjump_layer", shown);
    }

    Node* addHearts()
    {
        auto* hearts = create<Particles>("particles/event002.plist");
        if (!hearts) return nullptr;
        // The layout node only marks the place. The particles become its sibling, so the copied
        // transform means the same under the shared parent.
        const Node* place = need<Node>("particle_love");
        copyNodeTransform(hearts, place);
        place->parent()->addChild(hearts);
        return hearts;
    }

    void onSendGiftReq()
    {
        playButtonEffect();
        // Each gift adds a second, short-lived set of hearts that removes itself after two
        // seconds. The lasting set in loveParticle is not touched.
        const auto onGained = [this](int) {
            if (Node* hearts = addHearts()) hearts->runAction(act::sequence({act::delay(2), act::removeSelf()}));
        };
        favor_points::sendGifts(*activityTemplate, whileShown(onGained), 1);
    }

    void onSwitchLayerClick() override
    {
        showOffers(false);
        slidePane(need<QzLayer>(named(nodes->rewards)), !rewardLayer->isVisible(), [this] { showOffers(true); });
    }

    Node* loveParticle = nullptr; // a node of the layout
};

} // namespace

ActivityLayerBase* createFavorPointActivityLayer(QzLayerJson* layout, const ActivityTemplate& row)
{
    return create<FavorPointActivityLayer>(layout, row);
}
