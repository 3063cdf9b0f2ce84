// What the ranking of a boss pays: before the fight is over, and after it.
#include "Classes/common/lists/Scrolling.h"
#include "Classes/common/widgets/RankMedal.h"
#include "Classes/game/scene/figure/HorizontalAvatar.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/BossRules.h"
#include "config/tables/Events.h"
#include "events/teams/TeamPieces.h"
#include "events/teams/WorldBossModel.h"
#include "events/teams/boss/WorldBossDialogs.h"
#include "framework/bridge/QzUtils.h"
#include "framework/nodes/QzSprite.h"

using namespace boss_rules;

namespace {

// Shows the reward of each rank tier in one row and marks the row that holds the player's own
// place. Everything is drawn in init, so the boss reference isn't needed afterwards.
class TiersDialog : public PanelDialog {
public:
    bool init(const WorldBossInfo& boss, PBase* scene)
    {
        if (!PanelDialog::init("game/json/UI/System/activity/boss/ranking_rewards_popup.json", "bg", scene))
            return false;
        showLabel(LayoutPart(layoutJson), "not_participated_txt_label", boss.rank == 0);
        const auto tiers = tiersOf(boss.bossTemplate());
        const Cells rows =
            putCells({need<Node>("reward_list_trect"), need<QzLayer>("reward_detail_layer")}, tiers.size());
        // The player's row must pass both tests: the rank lies within the tier's limit, and tierOf
        // names this very tier. With limits 1, 3 and 10, rank 2 is within the limits of the second
        // and third tiers, and tierOf settles which one gets the mark. Rank 0 would be within
        // every limit, so it is ruled out first.
        for (std::size_t i = 0; i < tiers.size(); ++i)
            showTier(LayoutPart(rows.cells[i]), tiers[i],
                     boss.rank > 0 && boss.rank <= tiers[i].limit && tierOf(boss.bossTemplate(), boss.rank) == i);
        return true;
    }

private:
    static void showTier(const LayoutPart& row, const Tier& tier, bool isMine)
    {
        showRank(row.root(), {"rank_icon", "rank_plate", "reward_rank_label"}, tier.limit);
        // Up to LastPlace a limit is a place and showRank's output stands. Beyond it the limit is
        // a percentage, so the label is overwritten: 50 becomes "50%", while 100 or more takes
        // text 700088.
        if (tier.limit > LastPlace)
            row.write("reward_rank_label",
                      tier.limit > 99 ? TextHelper::translateEntryById("700088") : std::to_string(tier.limit) + "%");
        showRewardSlots(row, {5, "0#_layer", "0#_item_icon", "0#_item_count_label"},
                        WorldBossModel::getBossAward(tier.reward));
        row.show("myself_place_layer", isMine);
        if (!isMine) return;
        Node* place = row.find("head_layer");
        auto* head =
            HorizontalAvatar::create(GameManager::getInstance()->playerData.getClothesSet(), AvatarType::Snapshot);
        head->useAnchor(0, 0);
        head->setPosition(0, 0);
        // Scaled by width alone, so the avatar keeps its proportions: a head 200 wide in a place
        // 50 wide gets 0.25.
        head->setScale(place->contentSize().width / head->contentSize().width);
        place->addChild(head);
    }
};

// Shows the place reached and its reward, and sends the claim. It stays open until the model
// announces the award, so a refused request leaves it there for another try.
class ClaimDialog : public TipDialog {
public:
    bool init(const WorldBossInfo& boss, int bossIndex, PBase* scene)
    {
        if (!TipDialog::init("game/json/UI/System/activity/boss/boss_claim_reward.json", scene)) return false;
        const BossTemplate& row = boss.bossTemplate();
        showLayoutTexts();
        putRichText(need<QzLayer>("ranking_text_02_label"), TextHelper::fillIn("2524", {{"<name>", row.Name}}));
        write("claim_label", TextHelper::translateEntryById("2405"));
        // Only ranks below RankScore1 have a picture of their own: if that is 4, ranks 1 to 3 show
        // one and rank 4 gets the general image.
        showPlace(boss.rank, boss.rank < row.RankScore1);
        // tierOf gives the index into tiersOf for the same boss row, so both must be called with
        // that row.
        showItems(WorldBossModel::getBossAward(tiersOf(row)[tierOf(row, boss.rank)].reward));
        // Only the index is captured. The boss is an element of bossList and its reference
        // wouldn't outlive a change of that list. As the dialog stays open while the request runs,
        // canClick holds back quick repeated taps.
        onTap("claim_btn", [bossIndex] {
            if (QzUtils::canClick("ClaimClick", 500)) WorldBossModel::getInstance()->sendGetAward(bossIndex);
        })->noClickMoveEffect();
        return true;
    }

    void onEnter() override
    {
        TipDialog::onEnter();
        listen("EVENT_WORLDBOSS_ONGETAWARD", [this](Event&) { closeDialog(); });
    }

private:
    void onShow() override { setClickOutsideCloseByTipModalDialog(false); }

    void showPlace(int rank, bool hasPicture)
    {
        for (const char* name : {"ranking_place_bg", "place_img"}) need<Node>(name)->setVisible(hasPicture);
        need<Node>("attending_img")->setVisible(!hasPicture);
        // The file is named after the rank, so rank 1 loads "1.png"; each rank that counts as
        // having a picture needs such a file.
        if (hasPicture)
            need<QzSprite>("place_img")
                ->loadSpriteTexture("game/ui/system/event/bosschallenge/ranking/" + std::to_string(rank) + ".png");
    }

    // Three to a row, from the right to the left.
    void showItems(const std::vector<ItemCount>& items)
    {
        constexpr std::size_t InARow = 3;
        auto* pattern = need<QzLayer>("item_01_layer");
        const float step = pattern->contentSize().width + 30;
        for (std::size_t i = 0; i < items.size(); ++i) {
            // An incomplete last line is centred by its own length. With 5 items the first line
            // has inLine 3 and offsets 1, 0, -1; the second has inLine 2 and offsets 0.5, -0.5.
            // The same step, the pattern's width plus 30, also separates the lines.
            const std::size_t line = i / InARow, inLine = std::min(InARow, items.size() - line * InARow);
            const float right = static_cast<float>(inLine - 1) / 2 - static_cast<float>(i % InARow);
            const LayoutPart cell = LayoutPart::copy(pattern, pattern->parent());
            cell.root()->setPosition(pattern->position() + Vec2{right, -static_cast<float>(line)} * step);
            PBase::initItemIcon(cell.sprite("item_icon"), items[i].itemId);
            cell.write("item_count_label", std::to_string(items[i].count));
        }
        pattern->setVisible(false);
        // Two lines lie at 0 and one step below. Raising the layer by half a step puts their
        // middle where a single line would be.
        if (Node* all = need<Node>("item_layer"); items.size() > InARow) all->setY(all->y() + step / 2);
    }
};

} // namespace

void WorldBossAwardView::showView(int bossIndex, PBase* scene)
{
    if (const WorldBossInfo* boss = WorldBossModel::getInstance()->bossAt(bossIndex))
        openDialog<TiersDialog>(scene, *boss);
}

void WorldBossClaimAwardView::showView(int bossIndex, PBase* scene)
{
    if (const WorldBossInfo* boss = WorldBossModel::getInstance()->bossAt(bossIndex))
        openDialog<ClaimDialog>(scene, *boss, bossIndex);
}
