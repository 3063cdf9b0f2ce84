/*
 * Turns parts of the server's JSON replies into the game's own structures: the score of an outfit,
 * the reason for a failed one, a stored outfit and the outcome of a treasure refresh. A score goes
 * through parseDressUpScoreInHttpResponse, which hands over to parseFScoreInfoInHttpResponse when
 * the rank is F. Results are written while parsing goes on, so a false return can leave the output
 * parameters partly filled.
 */
#include "Classes/game/util/ClothesSet.h"
#include "Classes/game/util/DressUpScore.h"
#include "Classes/game/util/GameQuestions.h"
#include "Classes/game/util/ItemKinds.h"
#include "Classes/game/util/NetworkDataHelper.h"
#include "Classes/game/util/TaskConfigHelper.h"
#include "engine/Json.h"

using namespace engine;

namespace {

ScoreRank rankOf(int level)
{
    switch (level) {
    case 20:
        return ScoreRank::C;
    case 30:
        return ScoreRank::B;
    case 40:
        return ScoreRank::A;
    case 50:
        return ScoreRank::S;
    // Any other level counts as F, which makes parseDressUpScoreInHttpResponse look for a reason
    // of failure.
    default:
        return ScoreRank::F;
    }
}

// In these replies the member names are the ids. The copy into a string guarantees the terminator
// that atoi needs; a name that doesn't start with a number gives 0.
int idOf(const Json& member) { return std::atoi(std::string(member.name()).c_str()); }

// The one member that isn't the reason itself: its name is what the look lacks or has too much of.
const Json* demand(const Json& reason)
{
    for (const Json& member : reason)
        if (member.name() != "rs") return &member;
    return nullptr;
}

} // namespace

bool NetworkDataHelper::parseDressUpScoreInHttpResponse(const Json& data, DressUpScore& score, int& gold,
                                                        std::vector<EarnedItem>& items)
{
    // Nothing is cleared beforehand: the details add to what score.points holds, and the earned
    // items go behind those already in the list.
    if (const Json* points = data.find("score")) {
        score.total = points->getInt("total");
        score.additions = points->getInt("additions");
        if (const Json* details = points->find("details"))
            for (const Json& detail : *details)
                score.points.emplace(TaskConfigHelper::taskParamValueToParamName(std::string(detail.name())),
                                     detail.asInt());
    }
    score.rank = rankOf(data.getInt("level"));
    gold = data.getInt("gold");
    if (const Json* earned = data.find("items"))
        for (const Json& item : *earned)
            items.push_back({idOf(item), item.asInt(), GameQuestions::get().itemCount(idOf(item)) <= 0});
    // For ranks other than F the reason isn't read at all, and failDetail stays as it was.
    return score.rank != ScoreRank::F || parseFScoreInfoInHttpResponse(data.find("frs"), score.failDetail);
}

bool NetworkDataHelper::parseFScoreInfoInHttpResponse(const Json* reason, FScoreDetail& detail)
{
    if (!reason) {
        detail.kind = FScoreDetail::NoReason;
        return true;
    }
    const int code = reason->getInt("rs");
    // A code outside 1 to 8 leaves detail untouched. The kinds are numbered one above the server's
    // codes, so code 1 becomes kind 2.
    if (code < 1 || code > 8) return false;
    detail.kind = code + 1;

    const Json* part = reason->find("part");
    // A missing part becomes slot 0 instead of an error.
    const auto slot = [](const Json* type) { return ItemTypeToDressType(type ? type->asInt() : 0); };
    // A kind without a case here carries no details, and the result is still true.
    switch (detail.kind) {
    case FScoreDetail::Slot:
        detail.slot = slot(part);
        break;
    case FScoreDetail::TwoSlots:
        detail.slot = slot(part ? part->at(0) : nullptr);
        detail.secondSlot = slot(part ? part->at(1) : nullptr);
        break;
    case FScoreDetail::Style:
        detail.text = reason->getText("style");
        detail.number = reason->getInt("num");
        break;
    case FScoreDetail::SlotNeeds:
    case FScoreDetail::SlotForbids:
        // The member's value is the slot and its name the text: a member called "warm" with the
        // value 33 gives slot 33 and the text "warm".
        if (const Json* named = demand(*reason)) {
            detail.slot = slot(named);
            (detail.kind == FScoreDetail::SlotNeeds ? detail.text : detail.secondText) = named->name();
        }
        break;
    case FScoreDetail::Item:
        detail.itemId = reason->getInt("item");
        break;
    case FScoreDetail::StyleForbidden:
        detail.secondText = reason->getText("style");
        break;
    }
    return true;
}

void NetworkDataHelper::parseClothesSet(const Json* json, ClothesSet& outfit)
{
    // Without data the whole outfit is replaced. Otherwise only what the reply names is
    // overwritten, and the other fields keep their values.
    if (!json || json->size() == 0) {
        outfit = ClothesSet("");
        return;
    }
    // These names go into plain fields. Members that are neither here nor "greeting" or "bg" count
    // as clothes, and their slot comes from the id alone: 330012 goes to slot 33.
    const std::map<std::string_view, int*> looks{{"skin", &outfit.skin},
                                                 {"hair_type", &outfit.hairType},
                                                 {"makeup_type", &outfit.makeupType},
                                                 {"dress_type", &outfit.dressType},
                                                 {"modelchangeid", &outfit.modelChangeId}};
    for (const Json& member : *json) {
        if (const auto look = looks.find(member.name()); look != looks.end())
            *look->second = member.asInt();
        else if (member.name() != "greeting" && member.name() != "bg")
            outfit.setItem(ItemTypeToDressType(member.asInt() / 10000), member.asInt());
    }
}

// Checks only that the members are present, not what they hold. A null save fails like an
// incomplete one.
bool NetworkDataHelper::parseSaveInHttpResponse(const Json* save)
{
    // Without these nothing of the save is taken.
    for (const char* member : {"summary", "scr", "account", "items"})
        if (!save || !save->find(member)) return false;
    return true;
}

void NetworkDataHelper::onFindTreatureCallBack(int code, const Json*)
{
    NetworkDataHelper& client = *getInstance();
    client.m_treasureRefreshState = code == ReplyCode::Success ? TreasureRefresh::Idle : TreasureRefresh::Failed;
    // Takes the code on success too, so it is the state that tells whether the refresh failed.
    client.m_treasureRefreshError = code;
}
