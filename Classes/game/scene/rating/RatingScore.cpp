/*
 * Plays the score of an outfit: bars that fill, then stars or a failure text, then a bottle that
 * flies to the medal while the rewards open. The init methods build the nodes and record their
 * goals in fills_, counts_ and barLayers_, which both the animations and the skips read. The path
 * runs from showScoreDetail3 over playBarShowAni, playProgressAni and the stars to skipStarAniEnd.
 * The skip methods set the final state of a stage from wherever it stands, and some normal endings
 * use them, too. A world boss leaves the path after the bars.
 */
#include "Classes/game/scene/rating/Rating.h"

#include "Classes/common/widgets/LabelChange.h"
#include "Classes/game/util/items/ItemConfigHelper.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "config/tables/Levels.h"
#include "engine/animation/Action.h"
#include "engine/nodes/ProgressNode.h"
#include "engine/text/Label.h"
#include "framework/bridge/QzUtils.h"
#include "framework/nodes/QzSkeletonAnimation.h"
#include "framework/nodes/QzSprite.h"

namespace {

// A full layer takes about 1.42 s to fill.
constexpr float LayerTime = 100 / 70.667f, BetweenLayers = 0.05f, CountTime = 1.5f; // seconds; for a full layer
constexpr float BetweenBars = 0.17f, StarPauseTime = 4;
constexpr float BarStep = 90;
// The tags of the total's bars are 3000 plus the rank, apart from those of the parameters, which
// begin above 4000.
constexpr int StarCount = 3, TotalTags = 3000;
// One picture for each layer, so layerCount may yield three at most.
constexpr const char* LayerPictures[] = {"rating_bar.png", "rating_bar_01.png", "rating_bar_02.png"};

std::string starName(int star) { return QzUtils::stringAddInt("rating_star", star, 3); }

// Its middle is its anchor.
QzLayer* createSummaryScoreNumLayer(const std::string& digits)
{
    auto* row = engine::create<QzLayer>();
    Size size;
    // Each digit is put to the right of those before it: with pictures 30 wide, three digits have
    // their middles at 15, 45 and 75 in a row of 90. A character without a picture is left out and
    // takes no room.
    for (const char digit : digits) {
        QzSprite* picture = QzSprite::create(std::string("game/ui/system/exp/level_num/score_") + digit + ".png");
        if (!picture) continue;
        const Size one = picture->contentSize();
        picture->setPosition(size.width + one.width / 2, one.height / 2);
        row->addChild(picture);
        size = {size.width + one.width, one.height};
    }
    row->setContentSize(size);
    row->useAnchor(0.5f, 0.5f);
    return row;
}

} // namespace

// --- the bars ---

ProgressNode* Rating::createBar(QzSprite* place, const std::string& picture, int zOrder, int tag)
{
    // The sprite of the layout only marks the place; the bar takes over its position, scale and
    // parent.
    place->setVisible(false);
    auto* bar = engine::create<ProgressNode>(QzSprite::create(Pictures + picture));
    bar->setKind(ProgressNode::Kind::Bar);
    // The bar grows from its left edge and in width alone.
    bar->setMidpoint({0, 1});
    bar->setChangeRate({1, 0});
    bar->setAnchor(0.5f, 0.5f);
    bar->setPosition(place->position());
    bar->setScale(place->scaleX(), place->scaleY());
    place->parent()->addChild(bar, place->zOrder() + zOrder, tag);
    return bar;
}

void Rating::initScoreDetail()
{
    for (const char* name : {"rating001", "bg_score", "rating_pop_fail_txt"}) need<Node>(name)->setVisible(false);
    // Behind the bottle, which is there before the panel.
    scoreEffect_ = effectAt(need<Node>("rating001"), need<Node>("score_bg")->zOrder());
    if (scoreEffect_) scoreEffect_->setPosition(need<Node>("rating_score_ani")->position());
    for (int bar = 1; bar <= BarCount; ++bar) need<QzLayer>(barName(bar, "_layer"))->setVisible(false);
    int bars = 0;
    for (const std::string& parameter : parameters()) createScoreBar(++bars, parameter);
    // Comes before the count of the total below, whose duration is fillTime(): that is right only
    // when the fills of all bars have been recorded.
    createTotalScoreBar();

    Label* total = UILabelHelper::createLabel(need<QzLayer>("score_count_label"), "0");
    total->setVisible(false);
    counts_.push_back({total, result_.score.total, fillTime()});

    initEventBonus();
    auto* bonus = need<QzLayer>("event_bonus_layer");
    // Moves up by 90 for each bar that isn't used, so with two of them missing by 180.
    bonus->setY(bonus->y() + static_cast<float>(BarCount - bars) * BarStep);
}

void Rating::createScoreBar(int bar, const std::string& parameter)
{
    barLayers_.push_back(need<QzLayer>(barName(bar, "_layer")));
    // The saved place is where playBarShowAni lets the bar land and where a skip puts it back.
    barLayers_.back()->saveCurrentPosition();
    auto* base = need<QzSprite>(barName(bar));
    const int points = pointsOf(parameter), count = layerCount(points);
    for (int layer = 0; layer < count; ++layer) {
        // What is left for this layer: 2.3 layers leave 2.3, 1.3 and 0.3, which the next line cuts
        // to 1, 1 and 0.3.
        float part = layersOf(points) - static_cast<float>(layer);
        if (!isFailure()) part = std::min(part, 1.f); // a failure goes on counting when its bar is full
        // A layer starts when those below it are full and the pauses are over, so the third one
        // after about 2.93 s. Its time follows its part, which keeps the speed the same.
        fills_.push_back({createBar(base, LayerPictures[layer], layer + 2, 4000 + layer * 1000 + bar), part * 100,
                          static_cast<float>(layer) * (LayerTime + BetweenLayers), part * LayerTime});
    }

    const std::string icon = ItemConfigHelper::paramIndexToIconFilename(ItemConfigHelper::paramNameToIndex(parameter));
    if (!icon.empty())
        addSiblingSpriteOnNode(QzSprite::create(icon), need<QzLayer>(barName(bar, "_tag")), 0, base->zOrder() + 10);
    Label* number = UILabelHelper::createLabel(need<QzLayer>(barName(bar, "_count_label")), "0");
    // Above the icon, which lies at 10, and above the fills.
    number->setZOrder(base->zOrder() + 20);
    number->setVisible(false);
    counts_.push_back({number, points, layersOf(points) * CountTime});
}

int Rating::getScoreByRank(ScoreRank rank) const
{
    // The total needed for a rank. The two lowest ranks need nothing, and a rank outside the table
    // is moved to its nearest end.
    const LevelScoreTemplate& level = LevelScoreTemplate::get(result_.levelId);
    const int needed[] = {0, 0, level.Cscore, level.Bscore, level.Ascore, level.Sscore};
    return needed[std::clamp(static_cast<int>(rank), 0, 5)];
}

// A colour for each rank that is reached, a second for each, and then a part of the next one.
void Rating::createTotalScoreBar()
{
    constexpr int first = static_cast<int>(ScoreRank::C), best = static_cast<int>(ScoreRank::S);
    const auto add = [this](int rank, float part, int wait) {
        ProgressNode* bar =
            createBar(need<QzSprite>("score_bar"), QzUtils::stringAddInt("score_bar_", rank, 2) + ".png", rank + 1,
                      TotalTags + rank);
        // A whole rank takes one second and a part of it the same part of a second. Higher ranks
        // lie above lower ones.
        fills_.push_back({bar, part * 100, static_cast<float>(wait), part});
    };
    // These two aren't measured against the thresholds of a level; they get one full bar in the
    // colour of the best rank.
    if (isWorldBoss() || isMakeover()) return add(best, 1, 0);

    // The lower limit is one below C, so a failure skips the loop and gets just a part of the bar
    // for C.
    const int reached = std::clamp(static_cast<int>(result_.score.rank), first - 1, best);
    for (int rank = first; rank <= reached; ++rank) add(rank, 1, rank - first);
    // Above the best rank there is no threshold to fill towards.
    if (reached == best) return;
    const int low = getScoreByRank(ScoreRank{reached}), high = getScoreByRank(ScoreRank{reached + 1});
    // If B needs 300, A needs 500 and the total is 350, a quarter of A's bar is filled, after 2 s
    // for C and B. Equal thresholds would divide by zero and count as full instead.
    const float part = high > low ? static_cast<float>(result_.score.total - low) / static_cast<float>(high - low) : 1;
    add(reached + 1, std::clamp(part, 0.f, 1.f), reached + 1 - first);
}

// The fills run side by side, so the end is that of the latest one and not the sum of all.
float Rating::fillTime() const
{
    float end = 0;
    for (const Fill& fill : fills_) end = std::max(end, fill.wait + fill.duration);
    return end;
}

// The bottle's entrance takes about half a second, and the bars follow at the end of it. A world
// boss waits as long but shows no bottle.
void Rating::showScoreDetail3()
{
    stage_ = ScoreBars;
    nextStep(0.5f, [this] { playBarShowAni(); });
    if (!isWorldBoss()) playScoreBgSkeAni();
}

void Rating::playScoreBgSkeAni()
{
    play(scoreEffect_, "DeFen");
    auto* bottle = need<QzSprite>("bg_bottle");
    bottle->setOpacity(0);
    bottle->setScale(0.9f);
    // The background of the score stays hidden until the bottle has arrived. A skip may cancel
    // this callback, which is why skipAniToPrgressEnd shows the background itself.
    const auto sparkle = [this] {
        need<QzSprite>("bg_score")->setVisible(true);
        QzSkeletonAnimation* effect = effectAt(need<Node>("bottle_sparkle"), 200);
        play(effect, "DeFenBottleStar");
        if (effect) effect->setOnComplete([effect](int, int) { effect->setVisible(false); });
    };
    bottle->runAction(act::sequence({act::delay(0.2f), act::group({act::fadeIn(0.2f), act::scaleTo(0.2f, 1.1f)}),
                                     act::scaleTo(0.1f, 1), act::call(sparkle)}));
}

// The bars come in one after the other, growing from almost nothing while they move from an offset
// of (80, 50) to their saved place.
void Rating::playBarShowAni()
{
    need<QzLayer>("rating001")->setVisible(true);
    float wait = 0.1f;
    for (QzLayer* bar : barLayers_) {
        const Vec2 place = bar->getSavedPosition();
        bar->setScale(0.01f);
        bar->setPosition(place + Vec2{80, 50});
        bar->runAction(act::sequence(
            {act::delay(wait), act::show(), act::group({act::scaleTo(0.2f, 1), act::moveTo(0.2f, place)})}));
        wait += BetweenBars;
    }
    // With three bars the last starts after 0.44 s and is in place at 0.64 s; the filling begins
    // at 0.81 s.
    nextStep(wait + 0.2f, [this] { playProgressAni(); });
}

// Starts all fills and counts together; the waits stored in fills_ put the layers in order.
void Rating::playProgressAni()
{
    playSound("Common:rating_bar");
    for (const Fill& fill : fills_)
        fill.bar->runAction(act::sequence({act::delay(fill.wait), act::progressTo(fill.duration, fill.percentage)}));
    for (const Count& count : counts_) {
        count.label->setVisible(true);
        count.label->runAction(LabelChange::create(count.duration, 0, static_cast<float>(count.value), "%.0f"));
    }
    need<QzLayer>("event_bonus_layer")->runAction(act::fadeIn(0.5f));
    // The normal end goes through the skip as well, so both leave exactly the same picture, with
    // the exact numbers.
    nextStep(fillTime() + 0.4f, [this] {
        skipAniToPrgressEnd();
        onProgressAniEnd();
    });
}

void Rating::skipAniToPrgressEnd()
{
    dropNextStep();
    stopSound("Common:rating_bar");
    // A skip may come before playBarShowAni has shown the panel.
    need<QzLayer>("rating001")->setVisible(true);
    need<QzSprite>("bg_score")->setVisible(!isWorldBoss());
    settle(need<QzSprite>("bg_bottle"));
    for (QzLayer* bar : barLayers_) {
        settle(bar);
        // The bar may have been stopped on its way, so its place has to be restored.
        bar->restoreSavedPosition();
    }
    for (const Fill& fill : fills_) {
        fill.bar->stopAllActions();
        fill.bar->setPercentage(fill.percentage);
    }
    for (const Count& count : counts_) {
        settle(count.label);
        // The count may have been stopped in between, so the final number is written out.
        count.label->setText(std::to_string(count.value));
    }
    // A bonus layer that is hidden is left alone.
    if (auto* bonus = need<QzLayer>("event_bonus_layer"); bonus->isVisible()) settle(bonus);
}

// A world boss has no stars and no medal: everything is hidden and the end is reached at once.
void Rating::onProgressAniEnd()
{
    if (!isWorldBoss()) return playStarAni();
    hideRatingLayer();
    for (const char* name : {"bg_bottle", "score_bg"}) need<Node>(name)->setVisible(false);
    toRewardEnd();
}

void Rating::hideRatingLayer()
{
    // The bottle isn't among these, since after the stars it still has to fly to the medal.
    for (const char* name : {"bg_score", "bar_clip_layer", "rating_score_ani", "score_area_layer",
                             "rating_pop_fail_txt", "rating_star_layer"})
        need<Node>(name)->setVisible(false);
    if (scoreEffect_) scoreEffect_->setVisible(false);
}

// --- the stars ---

std::string Rating::starPicture(int star) const
{
    // Ranks are counted in half stars, and each star before this one uses up two. A has five, so
    // its third star gets 5 - 4 = 1 and is a half one; B has four, and its third star is empty.
    constexpr int halvesOfRank[] = {0, 0, 2, 4, 5, 6};
    const int halves = halvesOfRank[std::clamp(static_cast<int>(result_.score.rank), 0, 5)] - 2 * (star - 1);
    return std::string(Pictures) + "rating_star_" + (halves > 1 ? "full" : halves == 1 ? "half" : "empty") + ".png";
}

void Rating::initStar()
{
    need<QzLayer>("rating_star_layer")->setVisible(!isFailure() && !isWorldBoss());
    for (int star = 1; star <= StarCount; ++star) {
        auto* sprite = need<QzSprite>(starName(star));
        sprite->loadSpriteTexture(starPicture(star));
        sprite->setVisible(false);
        starEffects_[star - 1] = effectAt(sprite, sprite->zOrder());
    }
    // Has to happen before playStarAni moves the text, which returns to this place.
    need<QzSprite>("rating_pop_fail_txt")->saveCurrentPosition();
}

// With stars, hands over to playStarAniByStar. A failure shows its text instead: it fades in 140
// below its place, grows to 1.3 and then moves up into position.
void Rating::playStarAni()
{
    stage_ = Stars;
    if (!isFailure()) return playStarAniByStar(1);
    auto* text = need<QzSprite>("rating_pop_fail_txt");
    text->setY(text->y() - 140);
    text->setOpacity(0);
    text->runAction(act::sequence({act::show(), act::ease(act::fadeIn(0.4f), Easing::SineOut),
                                   act::ease(act::scaleTo(0.37f, 1.3f), Easing::SineOut),
                                   act::group({act::moveTo(0.2f, text->getSavedPosition()), act::scaleTo(0.2f, 1)}),
                                   act::call([] { playSound("Common:rating_fail"); }), act::delay(0.3f),
                                   act::call([this] { onStarAniEnd(); })}));
}

// And those after it. An empty one takes its time, too.
void Rating::playStarAniByStar(int star)
{
    // Each star calls the next through its own action, and the call after the last one ends the
    // row.
    if (star > StarCount) return onStarAniEnd();
    // The star shows up 0.15 s into its effect and the next one begins after 0.69 s, so three of
    // them take about 2.07 s.
    constexpr float duration = 0.69f, untilItIsThere = duration * 5 / 23; // those of the effect
    if (!starPicture(star).ends_with("empty.png")) play(starEffects_[star - 1], "DeFenStar");
    need<QzSprite>(starName(star))
        ->runAction(act::sequence(
            {act::delay(untilItIsThere), act::show(), act::call([] { playSound("Common:rating_star"); }),
             act::delay(duration - untilItIsThere), act::call([this, star] { playStarAniByStar(star + 1); })}));
}

void Rating::skipAniToStarAniEnd()
{
    stopSound("Common:rating_star");
    for (int star = 1; star <= StarCount; ++star) settle(need<QzSprite>(starName(star)));
    // Only a failure has moved the text, so only then does it need its place back.
    if (!isFailure()) return;
    auto* text = need<QzSprite>("rating_pop_fail_txt");
    settle(text);
    text->restoreSavedPosition();
}

void Rating::onStarAniEnd()
{
    stage_ = StarPause;
    // A makeover isn't led on from here by the timer; other results go on after 4 s.
    if (!isMakeover()) nextStep(StarPauseTime, [this] { skipStarAniEnd(); });
}

void Rating::skipStarAniEnd()
{
    // The pause may still be running when this is called, and its step would start everything a
    // second time.
    dropNextStep();
    hideRatingLayer();
    // The flight of the bottle and the rewards run at the same time, which is why skipping the
    // rewards also has to deal with the medal.
    playBottleAni();
    showRewardLayer();
}

// --- the medal ---

void Rating::initSummary2()
{
    for (const char* name : {"rating_S", "rating_F"}) need<Node>(name)->setVisible(false);
    for (int star = 1; star <= StarCount; ++star)
        need<QzSprite>(QzUtils::stringAddInt("rating_s_star", star, 3))->loadSpriteTexture(starPicture(star));
    // The failure has a medal, a sign and a place for the score of its own; from here on summary_
    // hides the difference.
    const bool failed = isFailure();
    auto* place = need<QzLayer>(failed ? "result_fail_score_label" : "result_score_label");
    summary_ = {need<Node>(failed ? "rating_F" : "rating_S"),
                need<Node>(failed ? "result_fail_txt" : "rating_s_star_layer"),
                createSummaryScoreNumLayer(std::to_string(result_.score.total))};
    summary_.sign->setVisible(false);
    // Both stay hidden until showSummaryScore stamps them on.
    summary_.digits->setVisible(false);
    summary_.digits->setName("result_digits");
    summary_.digits->setPosition(place->position());
    // The row of digits takes the place of the layout's label, next to it under the same parent.
    place->parent()->addChild(summary_.digits, place->zOrder());
}

void Rating::playBottleAni()
{
    auto* bottle = need<QzSprite>("bg_bottle");
    const Node* goal = need<Node>(isFailure() ? "result_fail_light" : "bg_bottle_score");
    // Bottle and goal may have different parents, so the goal is converted to world coordinates
    // and from there to those of the bottle's parent.
    const Vec2 place = bottle->parent()->toNode(goal->parent()->toWorld(goal->position())) + Vec2{6, 8};
    // Moving, turning and shrinking together take 0.5 s; then the medal takes over from the
    // bottle.
    bottle->runAction(
        act::sequence({act::group({act::moveTo(0.5f, place), act::rotateTo(0.5f, -30), act::scaleTo(0.5f, 0.5f)}),
                       act::hide(), act::call([this] { showSummary(); })}));
}

// The medal appears with a small bounce of 0.2 s, and the sign and the score follow after it.
void Rating::showSummary()
{
    summary_.medal->runAction(act::sequence(
        {act::show(), act::scaleTo(0.1f, 0.8f), act::scaleTo(0.1f, 1), act::call([this] { showSummaryScore(); })}));
}

void Rating::showSummaryScore()
{
    // Both begin transparent and end at scale 1, passing a size a little beyond it.
    const auto stamp = [](Node* node, float from, float over, float time) {
        node->setScale(from);
        node->setOpacity(0);
        node->runAction(act::sequence(
            {act::show(), act::group({act::scaleTo(time, over), act::fadeIn(0.2f)}), act::scaleTo(0.2f, 1)}));
    };
    // The sign comes down from double size to 0.9, while the digits swell from 0.9 to 1.2 before
    // they settle.
    stamp(summary_.sign, 2, 0.9f, 0.5f);
    stamp(summary_.digits, 0.9f, 1.2f, 0.2f);
}
