/*
 * Chooses the sentence spoken about a result and the picture of whoever speaks it. Both come from
 * rows of the comment table, which are grouped by type. A passed level draws any row of its rank's
 * type, while a failed one gets the type of its reason and has the missing words filled in. Levels
 * 101 to 105 have a speaker of their own. When no row fits, the text is empty, and
 * RatingBase::writeComment then hides bubble and speaker.
 */
#include "Classes/game/scene/rating/RatingComment.h"

#include "Classes/game/util/items/ItemConfigHelper.h"
#include "Classes/game/util/items/ItemKinds.h"
#include "Classes/game/util/levels/DressUpScore.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Levels.h"
#include "framework/bridge/QzUtils.h"

#include <utility>
#include <vector>

namespace {

// Of one kind, in the order of their keys.
std::vector<RatingComment> getCommentListFromConfig(const std::string& type)
{
    std::vector<RatingComment> comments;
    for (const LevelCommentTemplate& row : LevelCommentTemplate::all())
        if (row.type == type) comments.push_back({row.comment, row.ExpressionFile});
    return comments;
}

RatingComment anyComment(const std::string& type)
{
    const std::vector<RatingComment> comments = getCommentListFromConfig(type);
    // An empty list is caught first, because there would be no index to draw from it.
    return comments.empty() ? RatingComment() : comments[QzUtils::randomInt(static_cast<int>(comments.size()))];
}

std::string letterOf(ScoreRank rank)
{
    std::string letter = Scorer::rankToString(rank);
    // The table's types are in small letters: a rank written "S" looks for rows of type "s".
    for (char& c : letter) c = static_cast<char>(std::tolower(c));
    return letter;
}

// The reason decides what is said, and gives it its words.
struct Failure {
    std::string type;
    std::vector<std::pair<std::string, std::string>> words;
};

Failure failureOf(const FScoreDetail& detail)
{
    // Looked up for every reason, though only those about a slot use it.
    const std::string part = getDressTypeViewName(detail.slot);
    switch (detail.kind) {
    case FScoreDetail::NoReason:
        return {"f", {}};
    case FScoreDetail::Slot:
        return {"f_c1", {{"<Part>", part}}};
    case FScoreDetail::TwoSlots:
        return {"f_c2", {{"<Part1>", part}, {"<Part2>", getDressTypeViewName(detail.secondSlot)}}};
    case FScoreDetail::NoReasonGiven:
        return {"f_l1", {}};
    case FScoreDetail::Style:
        return {
            "f_l2",
            {{"<Tag>", TextHelper::translateEntryByParamName(detail.text)}, {"<num>", std::to_string(detail.number)}}};
    case FScoreDetail::SlotNeeds:
        return {"f_l3", {{"<Tag>", TextHelper::translateEntryByParamName(detail.text)}, {"<Part>", part}}};
    case FScoreDetail::SlotForbids:
        return {"f_l4",
                {{"<Param>", TaskConfigHelper::taskParamValueToParamName(detail.secondText)}, {"<Part>", part}}};
    case FScoreDetail::Item:
        return {"f_l5", {{"<Item>", ItemConfigHelper::getItemName(detail.itemId)}}};
    case FScoreDetail::StyleForbidden:
        return {"f_l6", {{"<Tag>", TextHelper::translateEntryByParamName(detail.secondText)}}};
    default:
        return {};
    }
}

RatingComment generateTaskComment(const DressUpScore& score)
{
    if (score.rank != ScoreRank::F) return anyComment(letterOf(score.rank));
    const Failure failure = failureOf(score.failDetail);
    const std::vector<RatingComment> comments = getCommentListFromConfig(failure.type);
    if (comments.empty()) return {};
    // The first row and not a random one, so the same reason gives the same sentence. It is a
    // copy, and the words are filled in there.
    RatingComment comment = comments.front();
    for (const auto& [pattern, word] : failure.words) TextHelper::replacePattern(comment.text, pattern, word);
    return comment;
}

RatingComment generateVezidComment(const DressUpScore& score)
{
    // Passed levels have rows of their own here, such as "s_Vezid" for "s". A failure borrows the
    // common sentence, and only the picture is exchanged.
    if (score.rank != ScoreRank::F) return anyComment(letterOf(score.rank) + "_Vezid");
    return {generateTaskComment(score).text, "game/ui/system/rating/vezid.png"};
}

} // namespace

RatingComment RatingComment::of(int levelId, const DressUpScore& score)
{
    if (levelId == 0) return {"Wow. This is really a fabulous dress!", "game/queen/rating_model_bg.png"};
    // Both ends belong to the range: 105 still has the special speaker, 106 has the general one.
    return levelId >= 101 && levelId <= 105 ? generateVezidComment(score) : generateTaskComment(score);
}
