#include "Classes/game/scene/dressup/RoomTaskSubmitDialog.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/scene/dressup/RequirementRoom.h"
#include "Classes/game/util/levels/LevelLimitConfig.h"
#include "Classes/game/util/text/TextHelper.h"
#include "framework/layouts/QzLayerJson.h"
#include "framework/lists/QzScrollLayer.h"

RoomTaskSubmitDialog* RoomTaskSubmitDialog::create(PBase* scene) { return engine::create<RoomTaskSubmitDialog>(scene); }

bool RoomTaskSubmitDialog::init(PBase* scene)
{
    const auto* room = dynamic_cast<RequirementRoom*>(scene);
    if (!RequirementDialog::init("game/json/UI/System/dressup/UI_level_fail.json", scene,
                                 room ? room->getTaskRequirment() : std::vector<DressLimitStruct>(),
                                 {.unmet = 204, .met = 254}))
        return false;

    ObjectList<QzScrollItem> rows;
    for (QzLayer* row : createRows())
        rows.emplace_back(QzScrollItem::create(row, row->contentSize().width, row->contentSize().height));
    auto* area = need<QzLayer>("requirment_rect");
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
