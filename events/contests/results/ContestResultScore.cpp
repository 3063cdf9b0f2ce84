// Her own result: three parts of a score, their sum in hearts, and the rewards of the tiers that it reaches.
#include "Classes/common/widgets/LabelChange.h"
#include "Classes/game/util/guides/GuideModel.h"
#include "engine/text/Label.h"
#include "events/contests/ContestPieces.h"
#include "events/contests/ContestRequests.h"
#include "events/contests/results/ContestResult.h"
#include "framework/nodes/QzSprite.h"

#include <cmath>

namespace {

constexpr int RevealTag = 11001;
constexpr float CountTime = 0.6f, BetweenRewardRows = 20;
constexpr const char* Titles[] = {"score_title_layer", "total_title_layer", "reward_title_layer"};

// The names of the nodes of one part in the layout, and its share of the total in hearts.
struct ScorePart {
    const char *row, *label;
    float hearts;
};

// Both the reveal and the finished view take their numbers from here, so they agree. para and
// unworn are in hundredths, and the cast comes before the division to keep the fraction: 250 gives
// 2.5.
std::array<ScorePart, 3> partsOf(const ContestMail& mail)
{
    return {{{"vote_results", "rank_score_label", ContestHelper::getContestPlayerRankingScore(mail.vote)},
             {"style_results", "style_score_label", static_cast<float>(mail.para) / 100},
             {"unworn_results", "unworn_score_label", static_cast<float>(mail.unworn) / 100}}};
}

Action* appear(Node* node)
{
    return act::call([node] { node->setVisible(true); });
}

// A title appears after a pause, swells to 1.2 and shrinks back to 1.
Action* announce(Node* title)
{
    return act::sequence({act::delay(0.3f), appear(title), act::on(title, act::scaleTo(0.1f, 1.2f)),
                          act::on(title, act::scaleTo(0.2f, 1))});
}

Action* countUp(Label* label, float hearts)
{
    return act::on(label, LabelChange::create(CountTime, 0, hearts, "+%3.2f"));
}

} // namespace

// Needs mail_. The total has to be set before the rewards are laid out, since it decides which
// tiers get a row. The rounding matters there: a sum of 3.999 becomes 4 and reaches a tier of 4
// hearts.
void ContestResult::initResultLayer()
{
    // To the hundredth, as the server's scores are.
    totalScore_ = std::round(ContestHelper::getContestPlayerScore(mail_->vote, mail_->para, mail_->unworn) * 100) / 100;
    ContestHelper::loadBonusRequirementSprite(need<QzSprite>("style_icon"),
                                              ContestHelper::getContestBonusRequirement(contestId_).first);
    initRewardDetailLayer();
}

// Makes a hidden row for each tier reached, to be shown later by the reveal or by setResultView().
// It adds to rewardRows_, so it is meant to run once.
void ContestResult::initRewardDetailLayer()
{
    auto* pattern = need<QzLayer>("reward_entry_layer");
    Vec2 place = pattern->position();
    for (const ContestHelper::Tier& tier : ContestHelper::getContestRewardTiers(contestId_)) {
        // The tiers have to come in rising order, as the first one out of reach ends the list.
        // With 3.2 hearts and tiers at 1, 3 and 5 there are two rows.
        if (totalScore_ < tier.hearts) break;
        const LayoutPart row = LayoutPart::copy(pattern, need<QzLayer>("reward_layer"));
        putHearts(row.sprite("reward_star"), tier.hearts);
        row.write("reward_star_rank", tierText(tier));
        showRewardCells(row, {"reward_item_", "reward_item_icon_", "reward_item_name_label_"}, tier.rewards);
        row.root()->setPosition(place);
        row.root()->setVisible(false);
        rewardRows_.push_back(row.root());
        place.y -= pattern->contentSize().height + BetweenRewardRows;
    }
    // The layer for no reward takes the place of a row, so the reveal needs no case of its own for
    // it.
    if (rewardRows_.empty()) rewardRows_.push_back(need<QzLayer>("reward_null_layer"));
}

void ContestResult::showResult()
{
    if (mail_->received)
        setResultView();
    else
        playResult();
}

// Collects the whole reveal as one sequence: the parts, the total, the rewards and at last the
// claim. Nothing runs until runAction(), but the labels are set to their start at once.
void ContestResult::playResult()
{
    std::vector<Action*> steps{announce(need<Node>("score_title_layer"))};
    for (const ScorePart& part : partsOf(*mail_)) {
        Label* label = write(part.label, "+0.0");
        steps.push_back(appear(need<Node>(part.row)));
        // A part worth nothing keeps its "+0.0" and costs no time for counting.
        if (part.hearts != 0) steps.push_back(countUp(label, part.hearts));
    }

    steps.push_back(announce(need<Node>("total_title_layer")));
    // The hearts grow by halves up to the total, and to 10 at most: 3.27 gives 1, 1.5, 2, 2.5 and
    // 3. Halves are exact as floats, so no step is lost to rounding.
    for (float hearts = 1; hearts <= std::clamp(totalScore_, 1.f, 10.f); hearts += 0.5f)
        steps.insert(steps.end(), {act::delay(0.1f), act::call([this, hearts] { setTotalStar(hearts); })});
    steps.push_back(countUp(writeOwnText("total_score_label"), totalScore_));

    steps.push_back(announce(need<Node>("reward_title_layer")));
    for (Node* row : rewardRows_) steps.insert(steps.end(), {act::delay(0.4f), appear(row)});
    steps.push_back(act::call([this] {
        isPlaying_ = false;
        onGetRewardReq();
    }));
    isPlaying_ = true;
    runAction(act::sequence(steps)->setTag(RevealTag));
}

// Puts everything at the end of the reveal, at once or in the middle of it. Stopping the sequence
// also drops its last step, so whoever cuts the reveal short has to see to onGetRewardReq().
void ContestResult::setResultView()
{
    stopActionsByTag(RevealTag);
    isPlaying_ = false;
    for (const char* title : Titles) {
        need<Node>(title)->setVisible(true);
        // The reveal may have been stopped while the title was swollen.
        need<Node>(title)->setScale(1);
    }
    for (const ScorePart& part : partsOf(*mail_)) {
        need<Node>(part.row)->setVisible(true);
        write(part.label, '+' + heartsText(part.hearts));
    }
    setTotalStar(totalScore_);
    write("total_score_label", '+' + heartsText(totalScore_));
    for (Node* row : rewardRows_) row->setVisible(true);
}

void ContestResult::setTotalStar(float hearts)
{
    auto* place = need<QzLayer>("total_star_layer");
    // The reveal calls this for each half heart, so the former row has to go first.
    place->removeAllChildren();
    QzLayer* row = ContestHelper::createContestScoreStarLayer(hearts);
    const Size room = place->contentSize();
    row->useAnchor(0.5f, 0.5f);
    row->setPosition(room.width / 2, room.height / 2);
    // Only shrinks: a row 300 wide in a room of 240 is scaled to 0.8, and a narrower one keeps its
    // size.
    if (row->contentSize().width > room.width) row->setScale(room.width / row->contentSize().width);
    place->addChild(row);
}

void ContestResult::onGetRewardReq()
{
    // While a guide holds strongView the claim waits and tries again each second. Whether the
    // reward has been received is asked only after that, so a claim made meanwhile isn't repeated.
    if (GuideModel::getInstance()->strongView) return runActionDelay(1, [this] { onGetRewardReq(); });
    if (!mail_->received) ContestRequests::claimReward(contestId_);
}
