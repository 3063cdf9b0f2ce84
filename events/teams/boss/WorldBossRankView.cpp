/*
 * Shows the ranking of one boss at a time and lets the player switch between bosses by tabs.
 * Choosing a boss marks its tab, requests its ranking if none is stored yet, and redraws at once;
 * the answer arrives later as an event and causes another redraw. Stored rankings last as long as
 * the dialog. The player's own line doesn't come from them but from the model's boss list, so it
 * can be filled in before any answer.
 */
#include "Classes/common/widgets/RankMedal.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/state/GameManager.h"
#include "config/BossRules.h"
#include "config/tables/Events.h"
#include "engine/core/Events.h"
#include "events/teams/TeamPieces.h"
#include "events/teams/WorldBossModel.h"
#include "events/teams/boss/WorldBossDialogs.h"

namespace {

constexpr int Tabs = 3;

WorldBossModel& model() { return *WorldBossModel::getInstance(); }
std::string nameAndLevel(const std::string& name, int level) { return name + "  Lv." + std::to_string(level); }

class RankDialog : public PanelDialog {
public:
    bool init(int bossIndex, PBase* scene)
    {
        // The boss is checked before the layout is loaded, so an index outside the list fails
        // without building anything.
        if (!model().bossAt(bossIndex) ||
            !PanelDialog::init("game/json/UI/System/activity/boss/ranking_popup.json", "bg", scene))
            return false;
        bossIndex_ = bossIndex;
        for (int index = 0; index < Tabs; ++index) initTab(index);
        write("selfrank_line_character_label",
              nameAndLevel(GameManager::getInstance()->playerData.name, owned(ItemId::PlayerLevel)));
        return true;
    }

    void onEnter() override
    {
        // Listening starts before showBoss sends the first request, so its answer can't be missed.
        PanelDialog::onEnter();
        listen("EVENT_WORLDBOSS_ONGETRANK", [this](Event& event) {
            if (const auto* rows = event.get<std::vector<WorldBossRank>>()) rankLists_[bossIndex_] = *rows;
            showRankView();
        });
        showBoss(bossIndex_);
    }

private:
    void initTab(int index)
    {
        const std::string tab = "boss_0" + std::to_string(index + 1) + "_tab_layer";
        const WorldBossInfo* boss = model().bossAt(index);
        // With fewer than three bosses the spare tabs are hidden and get no tap handler.
        need<Node>(tab)->setVisible(boss);
        if (!boss) return;
        LayoutPart(need<Node>(tab)).showPicture("tab_head", boss->bossTemplate().Headicon);
        onTap(tab, [this, index] {
            if (index != bossIndex_) showBoss(index);
        })->noClickMoveEffect();
    }

    // Each ranking is asked for once.
    void showBoss(int index)
    {
        bossIndex_ = index;
        // A boss at index 3 or higher can still be shown; then no tab is marked.
        for (int tab = 0; tab < Tabs; ++tab)
            need<Node>("0" + std::to_string(tab + 1) + "_select")->setVisible(tab == index);
        // The redraw below doesn't wait for the answer. Until it comes, the list is empty and only
        // the player's own line has content.
        if (!rankLists_.contains(index)) model().sendGetRank(index);
        showRankView();
    }

    void showRankView()
    {
        const auto known = rankLists_.find(bossIndex_);
        std::vector<RankRow> rows;
        if (known != rankLists_.end())
            for (const WorldBossRank& entry : known->second) rows.push_back(createRankItem(entry));
        // "No record" needs an answer that holds no rows. While the answer is still awaited the
        // list is empty too, but the label stays hidden.
        showLabel(LayoutPart(layoutJson), "rank_list_norecord_label", known != rankLists_.end() && rows.empty());
        putRankList(need<Node>("rank_list_rect"), std::move(rows));
        refreshMyRank();
    }

    RankRow createRankItem(const WorldBossRank& entry)
    {
        // The entry is copied into the lambda, so the row doesn't depend on the stored vector,
        // which a new answer overwrites.
        return {need<QzLayer>("rank_line_layer"), [entry](const LayoutPart& row) {
                    showRank(row.root(), {"rank_line_icon", "rank_line_plate", "rank_line_ranking_label"}, entry.rank);
                    row.write("rank_line_character_label", nameAndLevel(entry.name, entry.level));
                    row.write("rank_line_score_label", std::to_string(entry.score));
                }};
    }

    void refreshMyRank()
    {
        const WorldBossInfo* boss = model().bossAt(bossIndex_);
        if (!boss) return;
        const LayoutPart line(need<Node>("selfrank_line_layer"));
        showRank(line.root(), {"selfrank_line_icon", "selfrank_line_plate", "selfrank_line_ranking_label"}, boss->rank);
        // There are three cases. Rank 0 blanks the number and the score and shows a text instead;
        // a rank up to LastPlace keeps what showRank drew; a rank beyond it is replaced by its
        // band, such as "20%~50%".
        if (boss->rank < 1 || boss->rank > boss_rules::LastPlace)
            line.write("selfrank_line_ranking_label", boss->rank < 1 ? "" : boss->bandText());
        showLabel(line, "selfrank_line_ranking_text_label", boss->rank < 1);
        line.write("selfrank_line_score_label", boss->rank < 1 ? "" : std::to_string(boss->totalScore));
    }

    int bossIndex_ = 0;
    std::map<int, std::vector<WorldBossRank>> rankLists_; // by index
};

} // namespace

void WorldBossRankView::showView(int bossIndex, PBase* scene) { openDialog<RankDialog>(scene, bossIndex); }
