/*
 * Shows a player's anniversary review as a layer of pages that are turned by tapping. A table
 * describes each page: its layer, its arrow, and which nodes come in when and how. showPage fills
 * the current page with the player's figures, starts its entrances and locks out taps until the
 * page has settled; showNextView then moves on, and after the last page removes the layer. The
 * figures are a copy taken at the start, while the state of the reward cards is read from
 * ActivityModel again when a claim is answered. Pages opened and rewards claimed are reported
 * through trackReview.
 */
#include "events/stories/ExperienceReviewShowView.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/lists/Scrolling.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/LabelChange.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/StoryRules.h"
#include "config/tables/Events.h"
#include "engine/core/Lookup.h"
#include "engine/text/Label.h"
#include "events/ActivityModel.h"
#include "framework/layouts/QzLayerJson.h"
#include "framework/nodes/QzSprite.h"

#include <sstream>

namespace {

// --- how the pages come in ---

enum Kind {
    Fade,      // from nothing, and from `offset` if it has one
    Zoom,      // the same, from the scale in offset.x
    ShowSlide, // appears at once, and then moves
    Slide,     // is there all the time
};
// Chooses the easing in playEntrance: slow at both ends, slow at the start, or slow at the end.
enum Pace { InOut, In, Out };

// `nodes` holds one or more names separated by spaces, which all make the same entrance. Times are
// in seconds from the moment the page is shown. `offset` is where a node starts, relative to its
// place in the layout; for Zoom only its x counts, as a scale.
struct Entrance {
    const char* nodes;
    float delay, duration;
    Kind kind = Fade;
    Vec2 offset = {};
    Pace pace = InOut;
};

struct Page {
    const char* layer;
    const char* arrow; // tells that a tap turns the page; the last one has none
    // Seconds until the arrow begins to fade in. It is set by hand and not worked out from the
    // entrances, so a later or longer entrance may need a new value here. On the fourth page the
    // last nodes start at 9 and take 0.5, ending just as the arrow is fully there.
    float settlesAfter;
    std::vector<Entrance> entrances;
};

// clang-format off
const Page Pages[] = {
    {"cover_layer", "cover_anrrow_icon", 4, {
        {"cover_backgroundwords", 0, 1},
        {"cover03_model", 0.4f, 1, Fade, {}, Out},
        {"cover02_model", 0.5f, 1, Fade, {-100, 0}, Out},
        {"cover04_model", 0.5f, 1, Fade, {100, 0}, Out},
        {"cover01_model", 0.6f, 1, Fade, {-100, 0}, Out},
        {"cover05_model", 0.6f, 1, Fade, {100, 0}, Out},
        {"content_bg", 0.8f, 0.5f, Fade, {0, -500}, Out},
        {"cover_bottom_text", 1, 0.5f, Fade, {0, -100}, Out},
        {"content_title_text", 1.3f, 0.5f, Fade, {0, -100}, Out},
        {"content_subtitle_text", 1.4f, 0.5f, Fade, {0, -100}, Out},
        {"content_line_icon", 1.5f, 0.5f, Fade, {0, -100}, Out},
        {"content_text", 1.6f, 0.5f, Fade, {0, -100}, Out},
        {"cover_seal_icon", 1.8f, 0.5f, Zoom, {2, 0}, In},
        {"cover_flower02_icon", 2, 0.5f, Fade, {-100, 0}, Out},
        {"cover_flower01_icon", 2, 0.5f, Fade, {100, 0}, Out},
    }},
    {"second_layer", "second_anrrow02_icon", 4, {
        {"second_leaf01_icon second_bottom_text_bg second_leaf02_icon second_background_text", 0, 2},
        {"second_name_text", 0, 0.5f},
        {"second_content01_text", 0.4f, 0.5f},
        {"second_spot_icon", 1.5f, 2, Fade, {-100, 0}},
        {"second_content02_text", 1.5f, 0.5f},
        {"starpieces_frame_bg", 1.6f, 0.5f},
        {"star_num_bg1 star_num_bg2 star_num_bg3", 2, 0.5f, Fade, {100, 0}},
        {"star_underline_icon1", 2.5f, 0.5f, ShowSlide, {100, 0}},
        {"star_underline_icon2", 2.6f, 0.5f, ShowSlide, {100, 0}},
        {"star_underline_icon3", 2.7f, 0.5f, ShowSlide, {100, 0}},
        {"second_text_bg", 2.7f, 2, Fade, {0, -100}},
        {"second_content03_text", 2.8f, 0.5f},
        {"star_diagonalline_icon1", 3.4f, 0.5f, Zoom, {2, 0}},
        {"star_diagonalline_icon2", 3.6f, 0.5f, Zoom, {2, 0}},
        {"star_diagonalline_icon3", 3.8f, 0.5f, Zoom, {2, 0}},
    }},
    {"third_layer", "third_anrrow02_icon", 10, {
        {"third_start_text", 0.4f, 0.5f},
        {"third_line_bg", 0.5f, 0.5f},
        {"date_bg", 1, 0.5f},
        {"third_content_text_bg", 2, 0.5f},
        {"name_label", 3.3f, 0.5f},
        {"time_num_bg1", 4, 0.5f},
        {"time_diagonal_icon1", 4, 1, Fade, {-300, 0}},
        {"time_num_bg2", 6, 0.5f},
        {"time_diagonal_icon2", 6, 1, Fade, {-300, 0}},
        {"time_num_bg3", 8, 0.5f},
        {"time_diagonal_icon3", 8, 1, Fade, {-300, 0}},
        {"third_ending_text", 9, 2},
        {"third_sign_text", 9.5f, 2},
        {"third_leaf_bg third_bottom_text third_background_text", 10, 2},
    }},
    {"fourth_layer", "fourth_anrrow02_icon", 9, {
        {"fourth_spot01_icon", 0, 0.5f, Zoom, {4, 0}},
        {"fourth_text01_bg", 0.2f, 0.5f, Fade, {100, 0}},
        {"fourth_text01_icon", 0.3f, 0.5f},
        {"fourth_spot02_icon", 2, 0.5f, Zoom, {4, 0}},
        {"fourth_text02_bg", 2.2f, 0.5f, Fade, {100, 0}},
        {"fourth_text02_icon", 2.3f, 0.5f},
        {"fourth_spot03_icon", 4, 0.5f, Zoom, {4, 0}},
        {"fourth_text03_bg", 4.2f, 0.5f, Fade, {100, 0}},
        {"fourth_text03_icon", 4.3f, 0.5f},
        {"date_added_label", 5, 0.5f},
        {"fourth_spot04_icon", 6, 0.5f, Zoom, {4, 0}},
        {"fourth_text04_bg", 6.2f, 0.5f, Fade, {100, 0}},
        {"fourth_text04_icon", 6.3f, 0.5f},
        {"fourth_spot05_icon", 8, 0.5f, Zoom, {4, 0}},
        {"fourth_flower01_icon", 8, 0.5f, Fade, {100, 0}},
        {"fourth_flower02_icon", 8, 0.5f, Fade, {-100, 0}},
        {"fourth_text05_icon", 8.3f, 0.5f},
        {"fourth_decorate_icon", 8.5f, 0.5f},
        {"fourth_bottom_bg fourth_background_text", 9, 0.5f},
    }},
    {"fifth_layer", nullptr, 5, {
        {"fifth_shape01_icon", 0.1f, 1, Slide, {-600, 0}, Out},
        {"fifth_shape02_icon", 0.1f, 1, Slide, {600, 0}, Out},
        {"fifth_shape03_icon", 0.1f, 1, Slide, {0, -400}, Out},
        {"fifth_subject_text", 0.4f, 1},
        {"fifth_flower01_icon fifth_flower02_icon", 0.5f, 1, Fade, {}, Out},
        {"fifth_tail_text", 0.5f, 1, Fade, {0, -100}, Out},
        {"fifth_leaf_icon", 1, 0.5f, Fade, {}, Out},
        {"fifth_content_text", 1.4f, 1},
        {"fifth_name_label", 2, 0.5f},
        {"fifth_background_text", 4, 1, Fade, {}, Out},
    }},
};
// clang-format on
enum PageNumber { Cover, Wardrobe, Contests, Friends, Thanks };

// Takes the node's present place and scale as the goal, then puts it at its start. It must
// therefore run once per node, while the node still stands as the layout has it; a second call in
// mid-move would take a wrong place for the goal.
void playEntrance(Node* node, const Entrance& entrance)
{
    std::vector<Action*> moves;
    if (entrance.kind == Zoom) {
        // The goal has to be read before setScale changes it. With an offset of {2, 0}, a node of
        // scale 1 starts at twice its size and shrinks back.
        moves.push_back(act::scaleTo(entrance.duration, node->scaleX(), node->scaleY()));
        node->setScale(entrance.offset.x);
    } else {
        moves.push_back(act::moveTo(entrance.duration, node->position()));
        // A node at x 300 with an offset of -100 starts at 200 and moves right to 300. With an
        // empty offset the move goes nowhere and only the fade is seen.
        node->setPosition(node->position() + entrance.offset);
    }
    if (entrance.kind == Fade || entrance.kind == Zoom) {
        moves.push_back(act::fadeIn(entrance.duration));
        node->setOpacity(0);
    }
    const auto ease = entrance.pace == In    ? act::easeRateIn
                      : entrance.pace == Out ? act::easeRateOut
                                             : act::easeRateInOut;
    // Taken by reference, so that the eased action replaces the plain one in the vector that the
    // group is built from.
    for (Action*& move : moves) move = ease(move, 1.5f);
    // Slide nodes are in sight at their starting place during the delay. The others stay hidden
    // until the show step of the sequence below.
    node->setVisible(entrance.kind == Slide);
    node->runAction(act::sequence({act::delay(entrance.delay), act::show(), act::group(moves)}));
}

// Covers its owner and takes each tap on it. `page_` says where the player is, and `isAnimating_`
// guards the change from one page to the next.
class ReviewPages : public QzLayer, public Screen {
public:
    bool init(int activityId, PBase* owner)
    {
        const auto& review = ActivityModel::getInstance()->anniversaryReviewData;
        layout_ = QzLayerJson::create("game/json/UI/System/activity/anniversary_review.json");
        // Without review data or without the layout there is nothing to show, and showView then
        // adds no view.
        if (!review || !layout_) return false;
        activityId_ = activityId;
        // A copy, so the pages tell the same figures to the end even if the model gets new data
        // meanwhile.
        review_ = *review;
        layout_->useAnchor(0.5f, 0.5f);
        layout_->setPosition(owner->contentSize().width / 2, owner->contentSize().height / 2);
        addChild(layout_);
        noClickMoveEffect();
        // Touches end here and don't reach what lies beneath, and the touch area is widened to the
        // whole owner, so a tap anywhere turns the page.
        setTouchSwallowsTouches(true);
        setCustomizeTouchRect({{}, owner->contentSize()}, false);
        setOnClick([this](Node*, QzTouchEvent&) { showNextView(); });

        initCards();
        showLayoutTexts();
        // All pages are hidden before the first is shown; the other way round, the cover would
        // vanish again.
        for (const Page& page : Pages) need<Node>(page.layer)->setVisible(false);
        showPage(Cover);
        return true;
    }

    void onEnter() override
    {
        QzLayer::onEnter();
        // Comes after a claim sent by one of the cards, and is what switches that card to claimed.
        listen("EVENT_RECEIVE_ANNIVERSARY", [this](Event&) { refreshReward(); });
    }
    void onLeave() override
    {
        QzLayer::onLeave();
        dropCallbacks();
    }

private:
    QzLayerJson* screenLayout() const override { return layout_; }

    // --- from page to page ---

    void showNextView()
    {
        // Reads the lock and sets it in one go, so a second quick tap finds it closed. showPage
        // opens it again with a delay. On the last page it stays closed, so the removal can't be
        // started twice.
        if (std::exchange(isAnimating_, true)) return;
        if (page_ == Thanks) return runActionDelayRemoveSelf(0.01f);
        need<Node>(Pages[page_].layer)->setVisible(false);
        // A player without a best score has no contest page: from page 1 the way leads to 3 and
        // not to 2. Thanks was dealt with above, so page_ + 1 stays within the table.
        showPage(page_ == Wardrobe && review_.maxScoreTime.empty() ? Friends : page_ + 1);
    }

    void showPage(int number)
    {
        page_ = number;
        const Page& page = Pages[number];
        // The step reported is FirstPage plus the page's number. Pages, PageNumber, the `fill`
        // table below and the steps in ReviewStep must therefore keep the same order.
        trackReview(activityId_, ReviewStep{static_cast<int>(ReviewStep::FirstPage) + number});
        need<Node>(page.layer)->setVisible(true);
        constexpr void (ReviewPages::*fill[])() = {&ReviewPages::fillCover, &ReviewPages::fillWardrobe,
                                                   &ReviewPages::fillContests, &ReviewPages::fillFriends,
                                                   &ReviewPages::fillThanks};
        (this->*fill[number])();
        // Runs after the fill method, because some entrances, like those of name_label and
        // date_added_label, move labels whose text has only just been written.
        for (const Entrance& entrance : page.entrances) {
            std::istringstream names(entrance.nodes);
            for (std::string name; names >> name;) playEntrance(shown(name), entrance);
        }

        constexpr float ArrowFades = 0.5f;
        // Taps count again once the arrow is fully visible: after 4 + 0.5 seconds on the cover,
        // and after 5 on the last page, which has no arrow.
        runActionDelay(page.settlesAfter + (page.arrow ? ArrowFades : 0), [this] { isAnimating_ = false; });
        if (!page.arrow) return;
        Node* arrow = need<Node>(page.arrow);
        arrow->setOpacity(0);
        arrow->runAction(
            act::sequence({act::delay(page.settlesAfter), act::easeRateOut(act::fadeIn(ArrowFades), 1.5f)}));
        // Swings 20 to the right and back in 0.6 seconds, without end. It starts right away
        // alongside the fade, but isn't seen while the opacity is 0.
        arrow->runAction(act::repeatForever(act::sequence({act::moveBy(0.3f, {20, 0}), act::moveBy(0.3f, {-20, 0})})));
    }

    // Of a placeholder, that is its label.
    Node* shown(const std::string& name)
    {
        // The entrance has to act on the label that a placeholder holds as its user object, since
        // that is where the text is drawn.
        Node* node = need<Node>(name);
        return node->userObjectAs<Label>() ? node->userObjectAs<Label>() : node;
    }

    // --- what they tell ---

    void fillCover()
    {
        runActionDelay(2, [this] { rollDate("time", review_.createTime); });
        // The step grows with the number, so that the count takes about 60 frames at most. 730
        // days give a step of 12 and end in frame 61; 45 days would give 0, so the step is raised
        // to 1 and the count takes 45 frames.
        runActionDelay(2.5f, [this] { rollDigits("days", 1, 4, review_.day, std::max(1, review_.day / 60)); });
    }

    void fillWardrobe()
    {
        roll("quantity_label", review_.itemTotal, 0.8f);
        roll("star_num_label1", review_.fourStarCount, 2.8f);
        roll("star_num_label2", review_.fiveStarCount, 3);
        roll("star_num_label3", review_.sixStarCount, 3.2f);
    }

    // Reached only when maxScoreTime isn't empty, see showNextView, so there is a date to roll.
    void fillContests()
    {
        roll("title_label", review_.contestTotal, 1);
        runActionDelay(1.5f, [this] { rollDate("date", review_.maxScoreTime); });
        // The score is kept in hundredths: 450 is shown as 4.5. Dividing by 100.0 and not by 100
        // keeps the fraction.
        roll("get_label", review_.maxScore / 100.0, 2.3f, "%.1f");
        write("name_label", review_.maxScoreTheme);
        roll("time_num_label1", review_.fiveScoreCount, 4.5f);
        roll("time_num_label2", review_.fourPointFiveCount, 6.5f);
        roll("time_num_label3", review_.fourScoreCount, 8.5f);
    }

    void fillFriends()
    {
        const std::string& since = review_.friendTime;
        roll("players_num_label", review_.lookBookTotal, 1);
        write("date_added_label",
              since.empty() ? "----" : TextHelper::convertTimeToDateString(leadingInt(since), true));
        roll("friends_num_label", review_.friendTotal, 7);
    }

    void fillThanks()
    {
        const std::string& name = GameManager::getInstance()->playerData.name;
        // Length is counted in characters and not in bytes, so names in other scripts aren't cut
        // too soon. A name of 10 stays whole, one of 11 is shortened.
        write("fifth_name_label",
              TextHelper::getUTF8StringLength(name) > 10 ? TextHelper::subLongString(name, 8) : name);
        // The cards follow one another: the first appears after 2.5 seconds, the next ones at 2.8,
        // 3.1 and 3.4.
        for (float delay = 2.5f; QzLayer * card : cards_) {
            card->setVisible(false);
            card->setOpacity(0);
            card->runAction(act::sequence({act::delay(delay), act::show(), act::fadeIn(0.5f)}));
            delay += 0.3f;
        }
    }

    // Writes "0" first, so that the label is there to be hidden and then counted up to `value`
    // within a second. The value passes through a float, which holds whole numbers exactly up to
    // 16,777,216.
    void roll(const char* name, double value, float delay, const char* format = "%.0f")
    {
        Label* label = write(name, "0");
        label->setVisible(false);
        label->runAction(act::sequence(
            {act::delay(delay), act::show(), LabelChange::create(1, 0, static_cast<float>(value), format)}));
    }

    // A step in each frame. Each digit has a label of its own, from "PREFIX0FIRST_label" on.
    void rollDigits(const std::string& prefix, int first, int digits, int target, int step = 1)
    {
        // The prefix is captured by copy because tick runs on long after this call has returned.
        // Place 1 of "days" gives "days01_label"; the fixed 0 allows places up to 9.
        const auto name = [prefix](int place) { return prefix + "0" + std::to_string(place) + "_label"; };
        Node* last = need<Node>(name(first + digits - 1));
        // `count` lives in the lambda and carries the number from frame to frame, which is why the
        // lambda is mutable.
        const auto tick = [=, this, count = 0](float) mutable {
            // Clamping makes the last step land exactly on the target. The upper bound is never
            // below 0, as clamp needs its bounds in order; a negative target shows zeros and stops
            // at once.
            count = std::clamp(count + step, 0, std::max(0, target));
            // Fills the places from the right: 365 in four places writes 5, 6, 3 and then 0.
            // Digits beyond the given places are dropped.
            for (int place = first + digits - 1, rest = count; place >= first; --place, rest /= 10)
                write(name(place), std::to_string(rest % 10));
            if (count >= target) last->unschedule("YEAR_SCHEDULE");
        };
        // Scheduled on the node of the last digit and not on the layer. All rolls use the same
        // key, so several at once, as in rollDate, need a node each.
        last->schedule("YEAR_SCHEDULE", tick, 0);
    }

    // The century stands there at once.
    void rollDate(const std::string& prefix, const std::string& seconds)
    {
        const std::string date = TextHelper::convertTimeToDateString(leadingInt(seconds), true); // 2030-01-07
        write(prefix + "_century1_label", date.substr(0, 1));
        write(prefix + "_century2_label", date.substr(1, 1));
        // Year, month and day are cut out at 2, 5 and 8 and go to places 1, 3 and 5. For
        // 2030-01-07 these are 30, 1 and 7, and the two places of each part bring back the leading
        // zero.
        for (const int part : {0, 1, 2})
            rollDigits(prefix, 2 * part + 1, 2, leadingInt(date.substr(static_cast<std::size_t>(2 + 3 * part), 2)));
    }

    // --- the rewards ---

    void initCards()
    {
        // In the order of ReviewGoalTypes, as the loop below pairs them by index. The last card
        // has no figure of its own and passes 0.
        const int figures[] = {review_.itemTotal, review_.contestTotal, review_.friendTotal, 0};
        const CellGrid grid{
            .area = need<Node>("collect_rect"), .pattern = need<QzLayer>("collected_pieces_layer"), .columnGap = 30};
        cards_ = putCellsSideways(grid, std::size(figures)).cells;
        for (std::size_t i = 0; i < cards_.size(); ++i)
            fillCard(cards_[i], static_cast<int>(i) + 1,
                     story_rules::reviewGoal(story_rules::ReviewGoalTypes[i], figures[i]));
        refreshReward();
    }

    void fillCard(QzLayer* card, int type, const MemoryActivity* goal)
    {
        card->setName("card_" + std::to_string(type));
        const LayoutPart parts(card);
        const ItemCount reward = valueOr(review_.rewards, type).item;
        PBase::initItemIcon(parts.sprite("collected_pieces_icon"), reward.itemId);
        parts.write("number_label", std::to_string(reward.count));
        parts.writeOwnText("receive_label");
        // Without a goal for the player's figure the three lines keep what the layout has, and the
        // card can still be claimed.
        if (goal) {
            parts.write("amount_pieces01_label", goal->Achieved1);
            parts.write("amount_pieces02_label", goal->Achieved2);
            parts.write("amount_pieces03_label", goal->Achieved3);
        }
        // Copies the key and not the pointer, so the handler doesn't depend on the goal later. An
        // empty key marks a card without a goal, whose claim is sent but not reported.
        const auto claim = [this, type, key = goal ? goal->Key : ""](Node*, QzTouchEvent&) {
            ActivityModel::getInstance()->sendGetExperienceReviewAward(activityId_, type);
            if (!key.empty()) trackReview(activityId_, ReviewStep::Claimed, key);
        };
        parts.onClick("receive_icon", claim, true);
    }

    void refreshReward()
    {
        // Read from the model and not from review_, whose copy doesn't learn of claims made since
        // the layer was opened.
        const auto& review = ActivityModel::getInstance()->anniversaryReviewData;
        for (int type = 1; QzLayer * card : cards_) {
            // `type` advances only while there is review data. Without it each card counts as
            // unclaimed, so the number no longer matters.
            const bool isClaimed = review && valueOr(review->rewards, type++).isClaimed;
            LayoutPart(card).show("receive_icon", !isClaimed);
            LayoutPart(card).show("collected_claimed_icon", isClaimed);
        }
    }

    int activityId_ = 0;
    AnniversaryReviewData review_;
    QzLayerJson* layout_ = nullptr; // child
    std::vector<QzLayer*> cards_;   // in it
    int page_ = Cover;
    // Starts out true, so taps do nothing until the cover has settled.
    bool isAnimating_ = true;
};

} // namespace

// Sends the event, the step as a number, and `extra`, which for a claim is the key of the goal
// reached.
void trackReview(int activityId, ReviewStep step, const std::string& extra)
{
    BrightmereHelper::trackSingleEvent("anniversary",
                                       {std::to_string(activityId), std::to_string(static_cast<int>(step)), extra});
}

void ExperienceReviewShowView::showView(int activityId, PBase* owner)
{
    constexpr int BelowDialogs = 1999;
    // If init refuses, there is no layer to add and the player stays where they were.
    if (auto* pages = create<ReviewPages>(activityId, owner)) PBase::addView(pages, BelowDialogs);
}
