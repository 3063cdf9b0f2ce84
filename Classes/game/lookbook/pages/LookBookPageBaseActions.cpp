/*
 * Runs what a tap on a post's row or a player's name sets off. postActions() ties a row's gestures
 * to methods of the page; those ask the server, and the local change sits in the callback that
 * waits for the reply. From there updateLogAttributeView() and updateLogFollowView() carry the new
 * state to the list on show, the first of them also to the open post.
 */
#include "Classes/game/lookbook/pages/LookBookPageBase.h"

#include "Classes/common/GameErrorCode.h"
#include "Classes/game/lookbook/LookBookVisit.h"
#include "Classes/game/lookbook/LookBookWays.h"
#include "Classes/game/lookbook/detail/LookBookShowLogInfoLayer.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/tasks/GameTaskUtils.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "engine/data/Json.h"

PostActions LookBookPageBase::postActions()
{
    PostActions actions;
    actions.like = [this](LookBookLogItem* row) {
        playButtonEffect();
        toggleLike(row->post());
    };
    actions.visit = [this](LookBookLogItem* row) {
        // The player's own posts lead nowhere, and so they make no sound either.
        if (row->post()->attribute.isSelf()) return;
        playButtonEffect();
        onVisitPlayer(row->post()->attribute.ownerId);
    };
    actions.open = [this](LookBookLogItem* row) {
        playButtonEffect();
        showLogInfoLayer(row->post(), true);
    };
    actions.presents = [this](LookBookLogItem* row) {
        onGetLogCommentInfoReq(row->post()->attribute.key.logId, row->post()->eventId);
    };
    actions.groupPhoto = [this](LookBookLogItem* row) { onGroupPhotoButtonClick(row->post()); };
    actions.partner = [this](LookBookLogItem* row) { onGroupPhotoNameClick(row->post()); };
    return actions;
}

void LookBookPageBase::toggleLike(LookBookLogInfo* post)
{
    const std::string& logId = post->attribute.key.logId;
    const bool likes = !post->attribute.isLiked;
    // The callback holds a Ref, as the row that gave the post may be gone when the reply comes.
    // The wanted state is fixed before the request and isn't worked out again from the record:
    // with 7 likes, a like makes 8 and taking it back makes 7.
    const auto book = [this, post = Ref(post), likes](const Json&) {
        LookBookLogAttribute& about = post->attribute;
        about.isLiked = likes;
        about.likeCount += likes ? 1 : -1;
        updateLogAttributeView(about);
        // A like counts for the task only when addLookbookLikeId() returns true; taking one back
        // doesn't count.
        if (likes && GameManager::getInstance()->addLookbookLikeId(about.key.logId))
            GameTaskUtils::addGameTaskPlane(GameTaskSource::LookbookLike, 1);
    };
    if (likes)
        NetworkDataHelper::lbLikeLogReq(logId, awaitReply(this, refusalsOfPraise(GameErrorCode::LookBookLike), book));
    else
        NetworkDataHelper::lbUnLikeLogReq(logId,
                                          awaitReply(this, {GameErrorCode::LookBookUnlike, {{1, "700016"}}}, book));
}

void LookBookPageBase::setFollowing(int playerId, bool follow, std::function<void()> done, const char* blockedText)
{
    // Everything is captured by value, since the reply comes after this call has ended. The rows
    // are up to date before `done` runs, and `done` may be empty.
    const auto book = [=, this](const Json&) {
        updateLogFollowView(playerId, follow);
        if (done) done();
    };
    if (!follow) {
        const Refusals refusals{.error = GameErrorCode::LookBookUnfollow, .plain = {{1, "700333"}}};
        return NetworkDataHelper::lbUnFollowPlayerReq(playerId, awaitReply(this, refusals, book));
    }
    // Codes 10 and 11 both show the caller's text, which unfollowing has no use for.
    const Refusals refusals{
        GameErrorCode::LookBookFollow, {{3, "700071"}}, {{1, "700333"}, {10, blockedText}, {11, blockedText}}};
    NetworkDataHelper::lbFollowPlayerReq(playerId, awaitReply(this, refusals, book));
}

void LookBookPageBase::onVisitPlayer(int playerId, int infoKind, const LookBookLogKey& key)
{
    // An id of 0, which getPlayerId() returns by default, ends here with a message.
    if (playerId < 1) return tell(texts::DidNotWork);
    // The key arrives as a reference, but the capture copies it, so the visit doesn't depend on
    // the caller's object. No scene opens unless whenWelcome() runs this callback.
    LookBookVisit::whenWelcome(this, playerId, [=, this] {
        openScene(GameNumber::LookBookOther,
                  LookBookHomePageCommand::create({.pageValue = playerId, .infoKind = infoKind, .logKey = key}), true);
    });
}

void LookBookPageBase::updateLogAttributeView(const LookBookLogAttribute& attribute)
{
    // List and open post are checked apart: a page without a list still refreshes the layer over
    // it.
    if (LookBookPostList* list = currentList()) list->updateAttribute(attribute);
    if (logInfoLayer_) logInfoLayer_->refreshView(attribute);
}

void LookBookPageBase::updateLogFollowView(int playerId, bool followed)
{
    if (LookBookPostList* list = currentList()) list->setFollowed(playerId, followed);
}
