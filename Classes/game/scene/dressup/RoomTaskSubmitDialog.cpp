/*
 * Fills a dialog with the requirements of the room's level as a scrolling list that can't be
 * clicked, and shortens the panel when the rows don't fill it. The base class loads the layout and
 * makes the rows from the requirements it is given. The state of the rows is refreshed by the room
 * each time it shows the dialog.
 */
#include "Classes/game/scene/dressup/RoomTaskSubmitDialog.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/scene/dressup/RequirementRoom.h"
#include "Classes/game/util/levels/LevelLimitConfig.h"
#include "Classes/game/util/text/TextHelper.h"
#include "framework/lists/QzScrollLayer.h"

RoomTaskSubmitDialog* RoomTaskSubmitDialog::create(PBase* scene) { return engine::create<RoomTaskSubmitDialog>(scene); }

bool RoomTaskSubmitDialog::init(PBase* scene)
{
    const auto* room = dynamic_cast<RequirementRoom*>(scene);
    // The base has to come first, as it brings the layout that the lookups below need. A scene
    // that isn't a RequirementRoom leads to an empty list.
    if (!RequirementDialog::init("game/json/UI/System/dressup/UI_level_fail.json", scene,
                                 room ? room->getTaskRequirment() : std::vector<DressLimitStruct>(),
                                 {.unmet = 204, .met = 254}))
        return false;

    ObjectList<QzScrollItem> rows;
    auto* area = need<QzLayer>("requirment_rect");
    float free = area->contentSize().height;
    for (QzLayer* row : createRows()) {
        rows.emplace_back(QzScrollItem::create(row, row->contentSize().width, row->contentSize().height));
        free -= row->contentSize().height;
    }
    // Three rows of 100 in an area of 400 leave 100 to cut off. Five rows give -100: the area
    // keeps its height and the list scrolls. This must happen before the list takes its size from
    // the area.
    if (free > 0) leaveOut(free);
    auto* list = engine::create<QzVScrollLayer>();
    list->initWithItems(std::move(rows), {{}, area->contentSize()}, {.clickable = false});
    area->addChild(list);

    showLayoutTexts();
    const auto* notice = need<QzLayer>("notice_text_label");
    TextHelper::setLabelDisplayWidth(notice->userObjectAs<Label>(), notice->contentSize().width);

    TextButton* close = TextButton::createFromConfig(40059);
    close->setClickCallback([this] { closeDialog(); });
    close->addByPlaceHolder(need<QzLayer>("button_40059"));
    setDialogTouchRect("level_fail_bg");
    return true;
}

// What a short list doesn't need.
void RoomTaskSubmitDialog::leaveOut(float height)
{
    shrinkPanel("level_fail_bg", {0, height});
    auto* area = need<QzLayer>("requirment_rect");
    area->setContentSize({area->contentSize().width, area->contentSize().height - height});
    // Both move by the same amount, so the button keeps its distance from the area.
    for (Node* below : {static_cast<Node*>(area), need<Node>("button_40059")}) below->setY(below->y() + height);
}
