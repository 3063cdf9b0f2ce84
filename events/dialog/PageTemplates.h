#pragma once

#include "config/ActivityType.h"

#include <span>
#include <string>
#include <string_view>
#include <vector>

// A template of the dialog's layout, and what the nodes of its common areas are called. "$" stands for its prefix. An
// area whose nodes a template lacks isn't built.
struct PageTemplate {
    std::string_view prefix;
    std::vector<ActivityType> types;

    std::string_view countdown = "$_time_text_label";
    // The two panes between which the switch flips.
    std::string_view info = "$_inf_layer", rewards = "$_receive_layer";
    std::string_view title = "$_inf_text_label01", description = "$_inf_text_label02", arrow = "$_inf_dropdown";
    std::string_view tokenName = "$_consumption_name_text_label", tokenCount = "$_consumption_num_text_label";
    std::string_view tokenIcon = "$_consumption_icon";
    // The list of rewards; `cell` is what the names in a cell begin with.
    std::string_view list = "$_receive_rect", listArrow = "$_receive_dropdown", cell = "$_receive_list";

    std::string name(std::string_view pattern) const;
};

std::span<const PageTemplate> pageTemplates();
// Null for a type without one.
const PageTemplate* pageTemplateOf(ActivityType type);
