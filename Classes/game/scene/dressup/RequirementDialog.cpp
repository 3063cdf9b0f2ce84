/*
 * Builds the rows of a requirement dialog and keeps their counts and styles up to date. init
 * stores the requirements and styles, createRows makes a label place for each row and remembers
 * it, and reloadRequirementSatisfiedStatus rewrites those labels with counts from the room. Before
 * createRows has run there are no labels, so a reload does nothing.
 */
#include "Classes/game/scene/dressup/RequirementDialog.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/dressup/RequirementRoom.h"
#include "Classes/game/util/levels/LevelLimitConfig.h"
#include "Classes/game/util/text/OutOf.h"
#include "engine/text/Label.h"
#include "framework/bridge/QzUtils.h"

namespace {

std::string textOf(const DressLimitStruct& requirement, const char* gap, int met)
{
    std::string text = requirement.text + gap + outOf(met, requirement.count);
    // The tag goes without a space in its stead: "a<br>b" becomes "ab".
    QzUtils::replaceAll(text, "<br>", "");
    return text;
}

} // namespace

RequirementDialog::RequirementDialog() = default;
RequirementDialog::~RequirementDialog() = default;

bool RequirementDialog::init(const std::string& layout, PBase* scene, std::vector<DressLimitStruct> requirements,
                             Styles styles)
{
    if (!TipDialog::init(layout, scene)) return false;
    // The cast gives null for a scene that isn't a RequirementRoom; the dialog still works, but
    // its counts stay at 0.
    room_ = dynamic_cast<RequirementRoom*>(scene);
    requirements_ = std::move(requirements);
    styles_ = styles;
    return true;
}

std::vector<QzLayer*> RequirementDialog::createRows()
{
    auto* model = need<QzLayer>("requirment_list_layer");
    // The reference keeps the model alive once it has left the layout, for as long as the loop
    // clones it.
    const Ref<QzLayer> kept = model;
    model->removeFromParent(false);

    std::vector<QzLayer*> rows;
    for (const DressLimitStruct& requirement : requirements_) {
        auto* row = dynamic_cast<QzLayer*>(model->clone(false, false)->nodeInstance());
        row->setPosition(0, 0);
        rows.push_back(row);
        auto* place = dynamic_cast<QzLayer*>(row->findByName("requirment_list_label"));
        if (!place) continue;
        // Rows start at 0; the real count comes with the first reload.
        UILabelHelper::reloadLabelWithLayerTemplate(place, textOf(requirement, "  ", 0));
        labelPlaces_.emplace_back(place);
    }
    return rows;
}

void RequirementDialog::reloadRequirementSatisfiedStatus()
{
    for (std::size_t i = 0; i < labelPlaces_.size(); ++i) {
        const DressLimitStruct& requirement = requirements_[i];
        const int met = room_ ? room_->getRoomModelDressLimitStatisfied(requirement) : 0;
        const std::string text = textOf(requirement, "    ", met);
        auto* label = labelPlaces_[i]->userObjectAs<Label>();
        label->setDimensions({}); // the new letters find their own lines
        // With a count of 3, two pieces still give the unmet style, and three or more the met one.
        UILabelHelper::reloadLabelWithConfig(label, text, met < requirement.count ? styles_.unmet : styles_.met);
        UILabelHelper::reloadLabelWithLayerTemplate(labelPlaces_[i], text);
    }
}
