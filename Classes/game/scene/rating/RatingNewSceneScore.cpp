/*
 * Builds and fills the score display: stars, a set of stacked rings for each parameter, and
 * numbers that count up. initScoreDetail must run first, since it creates the labels and the
 * tagged rings that showScore later looks up. showScore works out one common duration and hands it
 * on as a pace to showBar. It may be called a second time without animation while the first run is
 * still going, so the helpers stop running actions before they set the final state. Either way it
 * ends in showAward.
 */
#include "Classes/game/scene/rating/RatingNewScene.h"

#include "Classes/common/widgets/LabelChange.h"
#include "Classes/game/util/items/ItemConfigHelper.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "engine/animation/Action.h"
#include "engine/nodes/ProgressNode.h"
#include "engine/text/Label.h"
#include "framework/layouts/QzLayerJson.h"

namespace {

// A full ring takes about 1.43 s, which is 70 percent a second.
constexpr float FullLayerTime = 100 / 70.f, PauseBetweenLayers = 0.05f; // seconds
constexpr float TimeToEnjoy = 0.7f;                                     // before the rewards cover everything
constexpr int ConfettiZ = 60;

// Bar 2 has the tag 4002 for its first layer and 5002 for its second. createScoreBarProgress sets
// these tags and showBar searches by them.
int layerTag(int bar, int layer) { return 3000 + layer * 1000 + bar; }

// Indices begin at 1, so 1 gives simple.png. An index out of range gives an empty name, for which
// initScoreDetail hides the caption.
std::string getParamFilename(int index)
{
    static constexpr const char* names[] = {"simple", "glamor", "cool",   "warm",   "modest",
                                            "sexy",   "cute",   "mature", "casual", "formal"};
    if (index < 1 || index > static_cast<int>(std::size(names))) return {};
    return std::string("game/ui/system/rating/style_txt/") + names[index - 1] + ".png";
}

// Counts up to the number, or shows it at once.
void roll(QzLayer* place, int number, float duration)
{
    // The label hangs on its layer as user object; a layer without one is passed over.
    auto* label = place->userObjectAs<Label>();
    if (!label) return;
    // A count that is still running would overwrite the final number, and a pulse cut short would
    // leave the label too large.
    label->stopAllActions();
    label->setScale(1);
    if (duration > 0)
        label->runAction(LabelChange::create(duration, 0, static_cast<float>(number), "%.0f"));
    else
        label->setText(std::to_string(number));
}

// Drops a node from double size to its normal one. Without animation it stands there at once, and
// landed isn't called, so a skipped star makes neither sound nor sparks.
void pop(Node* node, float wait, float duration, bool animate, std::function<void()> landed = {})
{
    node->stopAllActions();
    // A node that has to wait stays hidden until its delay is over, or it would be seen at double
    // size.
    node->setVisible(!animate || wait <= 0);
    node->setScale(animate ? 2 : 1);
    if (animate)
        node->runAction(
            act::sequence({act::delay(wait), act::show(), act::ease(act::scaleTo(duration, 1), Easing::BackOut),
                           landed ? act::call(std::move(landed)) : nullptr}));
}

// Something has been reached.
void pulse(Node* node)
{
    // The current scale is taken as the one to return to, so a pulse must not begin while another
    // one on the same node is under way.
    const float scale = node->scaleX();
    node->runAction(
        act::sequence({act::scaleTo(0.1f, scale * 1.25f), act::ease(act::scaleTo(0.3f, scale), Easing::BackOut)}));
}

} // namespace

void RatingNewScene::initScoreDetail()
{
    // All bars are hidden first, and those in use are shown again below. Bars are numbered from 1
    // in the order of parameters(), and showScore counts them in the same way.
    for (int bar = 1; bar <= BarCount; ++bar) need<QzLayer>(barName(bar, "_layer"))->setVisible(false);
    int bar = 0;
    for (const std::string& name : parameters()) {
        ++bar;
        need<QzLayer>(barName(bar, "_layer"))->setVisible(true);
        const std::string picture = getParamFilename(ItemConfigHelper::paramNameToIndex(name));
        auto* caption = need<QzSprite>(barName(bar, "_tag"));
        caption->setVisible(!picture.empty());
        if (!picture.empty()) caption->loadSpriteTexture(picture);
        UILabelHelper::createLabel(need<QzLayer>(barName(bar, "_count_label")), "0");
        for (int layer = 1; layer <= layerCount(pointsOf(name)); ++layer) createScoreBarProgress(bar, layer);
        // The sprite of the layout is only a model: the rings take their place, scale and order
        // from it.
        need<QzSprite>(barName(bar))->setVisible(false);
    }
    UILabelHelper::createLabel(need<QzLayer>("score_label"));
    UILabelHelper::createLabel(need<QzLayer>("score_num_label"), "0");
    initEventBonus();
}

void RatingNewScene::createScoreBarProgress(int bar, int layer)
{
    const std::string name = barName(bar);
    auto* model = need<QzSprite>(name);
    QzSprite* picture = copyJsonSprite(sceneJson(), name);
    if (!picture) return;
    picture->loadSpriteTexture(Pictures + ("rating_progressbar_0" + std::to_string(layer)) + ".png");
    auto* ring = engine::create<ProgressNode>(picture);
    ring->setKind(ProgressNode::Kind::Radial);
    ring->setAnchor(model->anchor());
    ring->setPosition(model->position());
    ring->setScale(model->scaleX(), model->scaleY());
    // Higher layers lie above lower ones and cover them as they fill. showBar looks for the ring
    // among the children of the bar's layer, so the model has to be a direct child of it.
    model->parent()->addChild(ring, model->zOrder() + layer + 1, layerTag(bar, layer));
}

// In seconds, at the usual pace.
float RatingNewScene::fillTime(int points) const
{
    // For 1.5 layers in two rings this is 1.5 * 1.43 + 0.05, about 2.19 s. The pause counts only
    // between layers, hence one less than their number.
    return layersOf(points) * FullLayerTime + static_cast<float>(layerCount(points) - 1) * PauseBetweenLayers;
}

void RatingNewScene::showScore(bool animate)
{
    stage_ = ShowsScore;
    showStars(animate);
    AudioHelper::getInstance()->playGameEffect("Common:rating_bar");

    const std::vector<std::string> names = parameters();
    float longest = 0;
    for (const std::string& name : names) longest = std::max(longest, fillTime(pointsOf(name)));
    // Few points count up more slowly: the stars want to be seen, too.
    const float duration = std::max(longest, FullLayerTime);
    // Stretches the fills to the common duration: if the longest takes 0.71 s, the pace is about 2
    // and it ends after 1.43 s. With no points at all longest is 0, and the pace is set to 1 to
    // avoid dividing by it.
    const float pace = !animate ? 0 : longest > 0 ? duration / longest : 1;
    int bar = 0;
    for (const std::string& name : names) showBar(++bar, pointsOf(name), pace);
    roll(need<QzLayer>("score_num_label"), result_.score.total, animate ? duration : 0);
    if (isMakeover()) {
        auto* bonus = need<QzLayer>("event_bonus_layer");
        bonus->stopAllActions();
        // The fade needs 0 to start from; a skip sets the full opacity, as the fade may have been
        // stopped halfway.
        bonus->setOpacity(animate ? 0 : 255);
        if (animate) bonus->runAction(act::fadeIn(0.5f));
    }

    const auto end = [this] {
        // The stage changes before the dialog opens, so a tap from now on leads to the buttons and
        // not to showScore again.
        stage_ = ShowsRewards;
        showAward();
    };
    if (!animate) {
        // Otherwise the delayed end would open the rewards a second time.
        stopAllActions(); // the end that was still to come
        return end();
    }
    // The total pulses at the moment its count is complete, and the rewards follow 0.7 s later.
    runAction(act::sequence({act::delay(duration),
                             act::call([this] { pulse(need<QzLayer>("score_num_label")->userObjectAs<Label>()); }),
                             act::delay(TimeToEnjoy), act::call(end)}));
}

void RatingNewScene::showStars(bool animate)
{
    const ScoreRank rank = result_.score.rank;
    const bool failed = rank <= ScoreRank::F;
    need<QzLayer>("rating_star_layer")->setVisible(!failed);
    auto* failText = need<QzSprite>("rating_pop_fail_txt");
    failText->setVisible(failed);
    // A failure has no stars; its text drops in at once and nothing below applies.
    if (failed) return pop(failText, 0, 0.2f, animate);

    // C gives one star, B two and A three; S would give four and is capped. What sets A apart from
    // S is the third picture, a half star instead of a full one.
    const int count = std::min(static_cast<int>(rank) - 1, 3);
    const bool perfect = rank == ScoreRank::S;
    const char* pictures[] = {"rating_star_full_01.png", "rating_star_whole.png",
                              perfect ? "rating_star_full_02.png" : "rating_star_half_02.png"};
    for (int i = 0; i < 3; ++i) {
        auto* star = need<QzSprite>("star00" + std::to_string(i + 1));
        star->setVisible(i < count);
        if (i >= count) continue;
        star->loadSpriteTexture(std::string(Pictures) + pictures[i]);
        // The stars follow each other by 0.3 s, or by 0.2 s for the best rank, which lets each one
        // take longer to land.
        pop(star, static_cast<float>(i) * (perfect ? 0.2f : 0.3f), perfect ? 0.3f : 0.2f, animate, [this, star, i] {
            AudioHelper::getInstance()->playGameEffect("Common:star" + std::to_string(i + 1));
            playParticle("particles/star_lands.plist", star->parent(), star->position(), star->zOrder() + 1);
        });
    }
    // Not when skipping, which would set off a second shower over the first.
    if (perfect && animate) rainConfetti();
}

void RatingNewScene::rainConfetti()
{
    // The start lies 40 above the visible edge, so the pieces fall in from outside. It is
    // converted because the particles become children of the layout.
    const Vec2 top = sceneJson()->toNode({m_visibleRect.center().x, m_visibleRect.top() + 40});
    for (const char* file : {"particles/confetti_petals.plist", "particles/confetti_stars.plist"})
        playParticle(file, sceneJson(), top, ConfettiZ);
}

// Sets the number, the rings and the plate behind the number for one parameter, either over time
// or at once.
void RatingNewScene::showBar(int bar, int points, float pace)
{
    const float layers = layersOf(points);
    // A duration of 0, from a pace of 0 or from no points, makes roll write the number directly.
    roll(need<QzLayer>(barName(bar, "_count_label")), points, layers * 1.5f * pace);

    auto* group = need<QzLayer>(barName(bar, "_layer"));
    const int count = layerCount(points);
    for (int layer = 1; layer <= count; ++layer) {
        auto* ring = dynamic_cast<ProgressNode*>(group->childByTag(layerTag(bar, layer)));
        if (!ring) continue;
        // All rings but the last are filled completely: 2.3 layers give 1, 1 and 0.3.
        const float part = layer < count ? 1 : layers - static_cast<float>(layer - 1);
        // The plate changes when a further layer begins to fill. The first layer leaves it as it
        // is, and on a skip the loop ends with the plate of the highest layer.
        const auto showPlate = [this, bar, layer, pace] {
            if (layer == 1) return;
            auto* plate = need<QzSprite>(barName(bar, "_num_bg"));
            plate->loadSpriteTexture(Pictures + ("rating_num_bg0" + std::to_string(layer)) + ".png");
            if (pace > 0) pulse(plate);
        };
        // This also cancels a plate change that is still waiting.
        ring->stopAllActions();
        if (pace > 0) {
            // At pace 1 the third ring waits 2 * (1.43 + 0.05), about 2.96 s, until both below it
            // are full and the pauses are over.
            const float wait = static_cast<float>(layer - 1) * (FullLayerTime + PauseBetweenLayers);
            // The time shrinks with the part, so a partly filled ring moves as fast as a full one.
            ring->runAction(act::sequence({act::delay(wait * pace), act::call(showPlate),
                                           act::progressTo(part * FullLayerTime * pace, part * 100)}));
        } else {
            ring->setPercentage(part * 100);
            showPlate();
        }
    }
}
