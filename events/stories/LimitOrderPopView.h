#pragma once

#include "config/StoryRules.h"

class LayoutPart;
class PBase;

// The row of the order that the player holds; null without one.
const LimitOrderTemplate* currentOrder();

// The nodes of a layout that say what a requirement asks for.
struct RequirementNames {
    std::string tagIcon, tagLabel, parameterIcon, starIcon;
};
void showRequirement(const LayoutPart& layout, const story_rules::Requirement& requirement,
                     const RequirementNames& names);

namespace LimitOrderPopView {
// Lets the player put clothes aside for a requirement of the order, counted from 1. "EVENT_REFRESH_ORDERITEM" tells
// that she has.
void showView(int requirementIndex, int activityId, PBase* scene);
} // namespace LimitOrderPopView
