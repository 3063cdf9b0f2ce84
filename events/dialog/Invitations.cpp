/*
 * Asks the server about friends who were called back, claims the presents for them and for
 * sharing, and draws the picture that carries the player's code. Each request is a deal that says
 * how to send it, what to write down from the reply and whom to call afterwards. The results go
 * into GameManager's activityData, and the callbacks carry none of them. askForFriends() has to
 * fill the list before claimForFriend() can mark anyone in it. createPicture() sends no request
 * and works from the event's row and the player's own code.
 */
#include "events/dialog/Invitations.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/common/lists/Scrolling.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/SaveReply.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "config/tables/Events.h"
#include "engine/data/Json.h"
#include "engine/graphics/View.h"
#include "events/ActivityHelper.h"
#include "events/EventRequest.h"
#include "events/pieces/EventClaim.h"
#include "framework/bridge/QzUtils.h"
#include "framework/layouts/QzLayerJson.h"
#include "framework/nodes/QzSprite.h"

namespace invitations {

namespace {

// A reference, so what is written through it changes the state that the rest of the game reads.
ActivityData& recall() { return GameManager::getInstance()->activityData; }

// Replaces the whole list with the one in the reply. The flag means that the present for this
// friend has been taken, and an entry without one counts as taken.
void readFriends(const Json& reply, Receipt&)
{
    std::vector<RecalledFriend> friends;
    save::forEachId(reply.get("shr_code_status"), [&](int code, const Json& she) {
        friends.push_back({code, she.getInt("flag", 1) == 1, she.getInt("ulvl", 1), she.getText("uname")});
    });
    // Sorts downwards by the pair of "not flagged" and id. Unflagged friends 5 and 9 and a flagged
    // 7 come out as 9, 5, 7.
    std::ranges::sort(friends, std::greater(),
                      [](const RecalledFriend& she) { return std::pair(!she.flag, she.userId); });
    // The count has to be read before the next line moves the list away.
    recall().recalledFriendCount = static_cast<int>(friends.size());
    recall().recalledFriends = std::move(friends);
}

void fillIn(const LayoutPart& picture, const ActivityTemplate& event)
{
    // OpenTime counts hours: 72 puts the end 259200 seconds after the start. The LL makes the
    // product 64 bits wide, so a long event can't overflow an int.
    const int64_t start = TextHelper::configTimeToUTCTime(event.StartTime), end = start + event.OpenTime * 3600LL;
    const std::string dates =
        TextHelper::convertTimeToCustomString(start, true) + " ~ " + TextHelper::convertTimeToCustomString(end, true);
    // replaceLineBreak() changes the string in place, so it needs a variable of its own and has to
    // run before the label is laid out.
    std::string rule = TextHelper::translateEntryById("2476");
    TextHelper::replaceLineBreak(rule);

    picture.writeOwnText("title_label");
    picture.write("recall_time_label", TextHelper::fillIn("2475", {{"<time>", dates}}));
    UILabelHelper::reloadWrappedLabel(picture.find<QzLayer>("recall_rule_label"), rule);
    picture.write("recall_code_text_label", TextHelper::translateEntryById("2477") + ownCode());
    putRichText(picture.find<QzLayer>("recall_note_label"), TextHelper::translateEntryById("2479"),
                RichTextAlign::Left);
}

} // namespace

void askForFriends(int activityId, std::function<void()> onAnswered)
{
    makeEventDeal(
        activityId,
        {.send = [=](ReplyCallback reply) { NetworkDataHelper::getActivityRecallPlayerListReq(activityId, reply); },
         .error = GameErrorCode::RecalledFriends,
         .onRefused = [onAnswered](int, const Json*) { return onAnswered(), false; },
         .book = readFriends,
         .onShown = onAnswered});
}

void claimForFriend(int activityId, int friendCode, std::function<void()> onBooked)
{
    const auto send = [=](ReplyCallback reply) {
        NetworkDataHelper::onGetRecallPlayerActivityPlayerRewardReq(activityId, friendCode, std::move(reply));
    };
    const auto book = [friendCode](const Json&, Receipt&) {
        // A flag is raised here and never lowered, and a code that isn't in the list changes
        // nothing. The list isn't sorted again, so the friend keeps her place until the next
        // answer to askForFriends().
        for (RecalledFriend& she : recall().recalledFriends) she.flag = she.flag || she.userId == friendCode;
    };
    const auto analytics = [activityId](const Receipt& receipt) {
        // This EventClaim is made only for its reports(), from the event's id and the rewards on
        // the receipt.
        return EventClaim{.activityId = activityId, .rewards = receipt.rewards}.reports();
    };
    makeEventDeal(activityId, {.send = send,
                               .error = GameErrorCode::RecalledFriendReward,
                               .rewardsKey = "reward",
                               .book = book,
                               .analytics = analytics,
                               .onGranted = [onBooked = std::move(onBooked)](const Receipt&) { onBooked(); }});
}

void claimForShare(int activityId, std::function<void()> onBooked)
{
    // A plain deal, not an event's: activityId goes into the request and nowhere else. The booking
    // doesn't look into the reply, it only notes that the share has been rewarded.
    makeDeal({.send =
                  [=](ReplyCallback reply) {
                      NetworkDataHelper::onGetRecallPlayerActivityShareRewardReq(activityId, reply);
                  },
              .required = {"reward"},
              .onRefused = [](int, const Json*) { return true; },
              .rewardsKey = "reward",
              .book = [](const Json&, Receipt&) { recall().shareCodeShareRewarded = true; },
              .source = BrightmereSource::Share,
              .onGranted = [onBooked](const Receipt&) { onBooked(); }});
}

std::string ownCode()
{
    return ActivityHelper::userCode2InvitationCode(GameManager::getInstance()->playerData.userCode);
}

QzSprite* createPicture(const ActivityTemplate& event)
{
    QzLayerJson* layout = QzLayerJson::create("game/json/UI/System/share/recallshare.json");
    if (!layout) return nullptr;
    fillIn(LayoutPart(layout), event);
    const Size window = View::get().windowSize();
    const Vec2 middle{window.width / 2, window.height / 2};
    layout->useAnchor(0.5f, 0.5f);
    layout->setPosition(middle);
    // Shrinks a layout that is taller than the window and never enlarges one. A window 640 high
    // and a layout of 1280 give 0.5, while a layout of 500 keeps its size.
    layout->setScale(std::min(1.f, window.height / layout->contentSize().height));
    // A layer of its own that is not put on stage here. It holds nothing but the layout, so the
    // capture shows the invitation without the page behind it.
    auto* screen = create<QzLayer>();
    screen->addChild(layout);

    Texture* texture = QzUtils::captureScreen(screen, false);
    // No texture and no sprite end alike, in null for the caller.
    QzSprite* picture = texture ? QzSprite::createWithTexture(texture) : nullptr;
    if (!picture) return nullptr;
    picture->setName("invitation_picture");
    picture->setPosition(middle);
    return picture;
}

} // namespace invitations
