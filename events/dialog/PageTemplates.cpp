/*
 * Keeps the table of the dialog's templates and finds the entry for a type of event. An entry
 * gives only those node names that differ from the defaults in PageTemplate. pageTemplateOf()
 * picks the entry, and name() turns its patterns into real node names when they are needed. The
 * table is constant and lives as long as the program, so the pointers and spans given out stay
 * valid.
 */
#include "events/dialog/PageTemplates.h"

#include <algorithm>

namespace {

using enum ActivityType;

// A type belongs in one entry only, as the search stops at the first match. The fields have to
// stand in the order in which PageTemplate declares them, or the initialisers don't compile. A
// template can borrow nodes named after another by writing the name out, as activity11 does with
// those of activity02.
const PageTemplate templates[] = {
    {.prefix = "activity01",
     .types = {Exchange, GiveFlowers},
     .rewards = "$_exchange_layer",
     .list = "$_exchange_item_rect",
     .listArrow = "$_exchange_dropdown"},
    {.prefix = "activity02", .types = {SpentTokens, GainedTokens, ClothesPoints}},
    {.prefix = "activity03", .types = {MysteryShop}, .countdown = "$_text_label"},
    {.prefix = "activity04",
     .types = {TreasureMap},
     .info = "$_content_inf_layer",
     .rewards = "$_content_exchange_layer",
     .title = "$_text_title_label",
     .description = "$_text_label",
     .arrow = "$_txt_next_button",
     .tokenName = "$_giftboxes_count_name_label",
     .tokenCount = "$_giftboxes_count_abel",
     .tokenIcon = "$_giftboxes_count_icon",
     .list = "exchange_item_scroll_rect",
     .listArrow = "$_content_exchange_nextbutton"},
    {.prefix = "activity05", .types = {RechargeReward}},
    {.prefix = "activity06", .types = {TaskGrid}},
    {.prefix = "activity07",
     .types = {LoginRewards},
     .rewards = "$_reward_layer",
     .list = "$_reward_rect",
     .listArrow = "$_reward_dropdown"},
    {.prefix = "activity08", .types = {LimitedLottery}},
    {.prefix = "activity09", .types = {RecallFriends}},
    {.prefix = "activity10", .types = {GreetingCards}},
    {.prefix = "activity11",
     .types = {FavorPoints},
     .rewards = "$_reward_layer",
     .tokenName = "activity02_consumption_name_text_label",
     .tokenCount = "activity02_consumption_num_text_label",
     .tokenIcon = "activity02_consumption_icon",
     .list = "$_reward_rect",
     .listArrow = "$_reward_dropdown",
     .cell = "activity02_receive_list"},
    {.prefix = "activity12", .types = {DayTasks}},
    {.prefix = "activity13",
     .types = {FullServer, FullServerPackages},
     .info = "info_layer",
     .rewards = "reward_layer",
     .list = "reward_rect",
     .listArrow = "reward_dropdown"},
    {.prefix = "activity14", .types = {WorldBoss}},
    {.prefix = "activity15", .types = {Bargain}},
    {.prefix = "activity16", .types = {RateUpDraw, BoutiqueDiscount, TokenShopDiscount}, .countdown = "$_text_label"},
    {.prefix = "activity17",
     .types = {ClothingDesign},
     .tokenCount = "consumption_num_label",
     .tokenIcon = "consumption_icon"},
    {.prefix = "activity18", .types = {AccumulatedRecharge}, .tokenCount = "$_collect_label"},
    {.prefix = "activity19", .types = {Transformation}},
    {.prefix = "activity20", .types = {TreasureHunt}, .info = "$_content_inf_layer"},
};

} // namespace

std::string PageTemplate::name(std::string_view pattern) const
{
    // With the prefix "activity04", "$_inf_layer" becomes "activity04_inf_layer", while
    // "reward_rect" comes back as it is. Only a "$" at the very beginning counts.
    return pattern.starts_with('$') ? std::string(prefix).append(pattern.substr(1)) : std::string(pattern);
}

// The vectors in the entries are filled at start-up, so initialisers of statics in other source
// files can't rely on the table yet.
std::span<const PageTemplate> pageTemplates() { return templates; }

const PageTemplate* pageTemplateOf(ActivityType type)
{
    // The count serves as a yes or no: anything but zero means that the entry lists this type.
    const auto* found = std::ranges::find_if(
        templates, [type](const PageTemplate& page) { return std::ranges::count(page.types, type); });
    // The end of the array means that no entry matched. It must not be handed out, as it points to
    // no entry.
    return found == std::end(templates) ? nullptr : found;
}
