#pragma once

#include "Classes/common/dialogs/TipDialog.h"

#include <vector>

class RequirementRoom;
struct DressLimitStruct;

// A dialog that lists what a level demands of the outfit, and how far the worn one meets it.
class RequirementDialog : public TipDialog {
public:
    RequirementDialog();
    ~RequirementDialog() override;
    // Counts anew what the figure in the dressing room wears.
    void reloadRequirementSatisfiedStatus();

protected:
    struct Styles {
        UILabelConfig unmet, met;
    };
    bool init(const std::string& layout, PBase* scene, std::vector<DressLimitStruct> requirements, Styles styles);

    // One copy of the layout's model row for each requirement, in their order.
    std::vector<QzLayer*> createRows();
    const std::vector<DressLimitStruct>& requirements() const { return requirements_; }
    // Null on any other scene.
    RequirementRoom* room() const { return room_; }

private:
    std::vector<DressLimitStruct> requirements_;
    std::vector<Ref<QzLayer>> labelPlaces_;
    RequirementRoom* room_ = nullptr;
    Styles styles_{};
};
