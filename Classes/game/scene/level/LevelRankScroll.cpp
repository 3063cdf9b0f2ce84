/*
 * Builds the ranking of one level as a vertical list, cloning a model row of the layout for each
 * player, or showing a single notice when there are no results. The result is handed to the base
 * class as finished scroll items, so a change in the ranking needs a new list.
 */
#include "Classes/game/scene/level/LevelRankScroll.h"

#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/common/widgets/RankMedal.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "engine/text/Label.h"
#include "framework/layouts/QzLayerJson.h"

namespace {

constexpr int NoticeStyle = 503;

QzLayer* createRow(QzLayer* model, int place, const TaskConfigHelper::RankInfo& player)
{
    auto* row = dynamic_cast<QzLayer*>(model->clone(false, true)->nodeInstance());
    row->useAnchor(0, 0);
    // The summary dialog hides the model row, so a copy has to be made visible.
    row->setVisible(true);
    LayoutPart(row).write("item_name_label", player.name);
    LayoutPart(row).write("item_score_label", std::to_string(player.score));
    showRank(row, {"ranking_icon", "ranking_count_bg", "ranking_count"}, place);
    return row;
}

QzScrollItem* createNotice(Size size)
{
    auto* row = engine::create<QzLayer>();
    row->useAnchor(0, 0);
    row->setContentSize(size);
    Label* label = UILabelHelper::createLabel("1669", NoticeStyle);
    // The label is limited to the width of the row, so that a long translation stays inside the
    // list.
    TextHelper::setLabelDisplayWidth(label, size.width);
    label->setPosition(size.width / 2, size.height / 2);
    row->addChild(label);
    return QzScrollItem::create(row, size.width, size.height);
}

} // namespace

LevelRankScroll* LevelRankScroll::create(int levelId, const Rect& view, QzLayerJson* layout)
{
    return engine::create<LevelRankScroll>(levelId, view, layout);
}

bool LevelRankScroll::init(int levelId, const Rect& view, QzLayerJson* layout)
{
    // Without the model layer there is nothing to copy, and creation fails.
    QzLayer* model = layout->getSubLayer("rank_item_layer");
    if (!model || !QzVScrollLayer::init()) return false;
    ObjectList<QzScrollItem> rows;
    int place = 0;
    // Places follow the order of the data and start at 1; players with equal scores still get
    // different places.
    for (const TaskConfigHelper::RankInfo& player : TaskConfigHelper::getTaskPlayerRankInfo(levelId))
        rows.push_back(QzScrollItem::create(createRow(model, ++place, player), model->contentSize().width,
                                            model->contentSize().height));
    // The notice is as large as the whole view, which puts its text in the middle.
    if (rows.empty()) rows.push_back(createNotice(view.size()));
    initWithItems(rows, view, {.clickable = false, .itemSpacing = 7, .startOffset = 6});
    return true;
}
