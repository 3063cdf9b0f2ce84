#pragma once

#include <vector>

struct DressLimitStruct;

// What the dialogs about a level's requirements ask of the dressing room that they stand on.
class RequirementRoom {
public:
    virtual const std::vector<DressLimitStruct>& getTaskRequirment() const = 0;
    // How much of what the figure wears satisfies a requirement.
    virtual int getRoomModelDressLimitStatisfied(const DressLimitStruct& requirement) const = 0;
    // Opens the list of clothes for one; the index is its place among the room's requirements.
    virtual void showSearchMenu(const DressLimitStruct& requirement, int index, int itemId) = 0;

protected:
    ~RequirementRoom() = default;
};
