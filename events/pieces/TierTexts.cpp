/*
 * Puts together the sentences about an event's tiers. Two choices by event type are made apart
 * from each other: textsOf() picks the text ids and moneyOf() the word for what is counted. The
 * public functions then fill that word, and for two of them a number, into the text.
 */
#include "events/pieces/TierTexts.h"

#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Events.h"
#include "events/ActivityHelper.h"

namespace tier_texts {

namespace {

struct Texts {
    const char *progress, *condition, *shortfall;
};

Texts textsOf(const ActivityTemplate& event)
{
    switch (ActivityType{event.ActivityType}) {
    case ActivityType::SpentTokens:
        return {"2402", "2406", "2419"};
    case ActivityType::GainedTokens:
        return {"2424", "2427", "2431"};
    case ActivityType::ClothesPoints:
        return {"2425", "2426", "2430"};
    // Shares two texts with ClothesPoints and the condition with SpentTokens. FavorPoints ends up
    // here too.
    default:
        return {"2425", "2406", "2430"};
    }
}

std::string moneyOf(const ActivityTemplate& event)
{
    const ActivityType type{event.ActivityType};
    // Points have no token to take a name from, so both kinds use a general word.
    const bool countsPoints = type == ActivityType::ClothesPoints || type == ActivityType::FavorPoints;
    return countsPoints ? TextHelper::translateEntryById("2423") : ActivityHelper::getTokenName(event);
}

std::string fillIn(const char* text, int number, const std::string& money)
{
    return TextHelper::fillIn(text, {{"<num>", std::to_string(number)}, {"<money>", money}});
}

} // namespace

std::string progressCaption(const ActivityTemplate& event)
{
    return TextHelper::fillIn(textsOf(event).progress, {{"<money>", moneyOf(event)}});
}

std::string condition(const ActivityTemplate& event, const ActivityAwardInfo& tier)
{
    // Only here does Para go before the counted word, with a space between them.
    const bool hasTag = ActivityType{event.ActivityType} == ActivityType::ClothesPoints;
    return fillIn(textsOf(event).condition, tier.tokenCount, (hasTag ? event.Para + " " : "") + moneyOf(event));
}

std::string shortfall(const ActivityTemplate& event, const ActivityAwardInfo& tier)
{
    return fillIn(textsOf(event).shortfall, tier.missing(), moneyOf(event));
}

} // namespace tier_texts
