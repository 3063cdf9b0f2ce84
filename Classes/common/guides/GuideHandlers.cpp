/*
 * Turns the names that guide steps carry into functions that show them. findHandler looks a name
 * up in one table, and most handlers there are built from a registered view name and a getter:
 * they look up the view, ask it for a node and pass that to GuideModel::createGuideView. When the
 * view or the node is missing, such a handler returns false and shows nothing. The view is
 * searched for anew at each call, so the table holds no scene or dialog. A few handlers first
 * check what the player owns or has done and may advance or skip the guide instead of pointing.
 */
#include "Classes/common/guides/GuideHandlers.h"

#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/friend/FriendScene.h"
#include "Classes/game/scene/draws/Lottery.h"
#include "Classes/game/scene/dressup/Room.h"
#include "Classes/game/scene/dressup/TaskHintDialog.h"
#include "Classes/game/scene/dressup/menu/RoomMenuLayer.h"
#include "Classes/game/scene/level/LevelRewardDialog.h"
#include "Classes/game/scene/level/LevelSummary.h"
#include "Classes/game/scene/mail/MailListDialog.h"
#include "Classes/game/scene/map/ChapterMap.h"
#include "Classes/game/scene/rating/RatingNewScene.h"
#include "Classes/game/scene/store/DressStore.h"
#include "Classes/game/scene/store/ItemAccess.h"
#include "Classes/game/scene/store/ItemDetail.h"
#include "Classes/game/scene/studios/DesignStudio.h"
#include "Classes/game/scene/studios/DyeingStudio.h"
#include "Classes/game/scene/studios/SyntheticDrawStudio.h"
#include "Classes/game/util/guides/GuideModel.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/studios/DesignStudioConfigHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/ConfigTable.h"
#include "events/contests/ContestPortal.h"
#include "events/contests/entering/ContestList.h"
#include "events/contests/entering/ContestRoom.h"
#include "events/contests/entering/ContestSummary.h"
#include "events/contests/results/ContestResult.h"
#include "events/contests/voting/ContestVoteDialogs.h"

#include <map>

namespace guides {

namespace {

using Argument = const std::string&;

// A getter takes the step's argument as it is, as a number, or not at all.
template <class View, class Getter>
QzBase* ask(View* view, Getter getter, Argument argument)
{
    // The order of the branches decides. A getter that takes a string gets the argument untouched,
    // an int getter can't be called with a string and falls to the second branch, and what is left
    // is called with the view alone. For the argument "12" the three kinds receive "12", 12 and
    // nothing. The lambda from ofMenu takes a string, so it enters by the first branch and calls
    // this function again for the menu's own getter.
    if constexpr (std::is_invocable_v<Getter, View*, Argument>)
        return std::invoke(getter, view, argument);
    else if constexpr (std::is_invocable_v<Getter, View*, int>)
        return std::invoke(getter, view, leadingInt(argument));
    else
        return std::invoke(getter, view);
}

// The scene or dialog that is registered under a name.
template <class View>
struct In {
    // Key for GuideModel::view. The bare pointer is copied into handlers that stay until the
    // program ends, so it has to be a string literal or live as long.
    const char* name;

    // Null when the model gives no view and also when the view is of another class, so callers
    // need one test for both.
    View* find(const GuideModel& model) const { return dynamic_cast<View*>(model.view(name)); }

    // Points at what the getter gives.
    template <class Getter>
    Handler operator()(Getter getter) const
    {
        // Copies this object and the getter, since the handler outlives the call. A null from the
        // getter counts like a missing view: createGuideView must not be reached with it, because
        // a null target stands for a step that points at nothing, as in emptyStep.
        return [in = *this, getter](GuideModel& model, Argument argument) {
            View* view = in.find(model);
            QzBase* target = view ? ask(view, getter, argument) : nullptr;
            return target && model.createGuideView(target);
        };
    }

    // A tap anywhere calls this.
    template <class Close>
    Handler closedBy(Close close) const
    {
        // The tap comes some time after the step was shown, and the view may be gone by then. The
        // weak reference is therefore tested twice: here to decide whether the step can be shown,
        // and in the callback before the view is used.
        return [in = *this, close](GuideModel& model, Argument) {
            const Weak<View> view = in.find(model);
            return view && model.createGuideView(nullptr, [view, close] {
                if (view) std::invoke(close, view.get());
            });
        };
    }
};

// Each constant ties a registered name to the class whose getters the table uses. The two have to
// fit: a wrong pair still compiles, but find then gives null and the steps return false.
constexpr In<ChapterMap> map{"ChapterMap"};
constexpr In<LevelSummary> summary{"LevelSummary"};
constexpr In<LevelRewardDialog> present{"LevelRewardDialog"};
constexpr In<Room> room{"Room"};
constexpr In<TaskHintDialog> hint{"TaskHintDialog"};
constexpr In<RatingNewScene> result{"RatingNewScene"};
// TipDialog is enough as a type here, since closeDialog is all that the table calls on it.
constexpr In<TipDialog> timedGift{"LimitTimeGiftDialog"};
constexpr In<PopupDialog> popup{"PopupDialog"};
constexpr In<DressStore> store{"DressStore"};
constexpr In<ItemDetail> detail{"ItemDetail"};
constexpr In<ItemAccess> ways{"ItemAccess"};
constexpr In<Lottery> draws{"Lottery"};
constexpr In<FriendScene> friends{"FriendScene"};
constexpr In<MailListDialog> mails{"MailListDialog"};
constexpr In<DesignStudio> design{"DesignStudio"};
constexpr In<SyntheticDrawStudio> exchange{"SyntheticDrawStudio"};
constexpr In<DyeingStudio> dyeing{"DyeingStudio"};
constexpr In<ContestPortal> portal{"ContestPortal"};
constexpr In<ContestList> contests{"ContestList"};
constexpr In<ContestSummary> contest{"ContestSummary"};
constexpr In<ContestRoom> contestRoom{"ContestRoom"};
constexpr In<ContestVoteStartDialog> voting{"ContestVoteStartDialog"};
constexpr In<ContestResult> contestResult{"ContestResult"};

// For step names that the ordinary room and the contest room share. The second handler runs only
// after the first has returned false, so a step that the first could show isn't created twice.
Handler either(Handler first, Handler second)
{
    return [=](GuideModel& model, Argument argument) { return first(model, argument) || second(model, argument); };
}

// The getter of a room's wardrobe.
template <class Getter>
auto ofMenu(Getter getter)
{
    // Takes the argument as a string whatever the menu's getter wants, and leaves it to ask to
    // convert it. With an int getter and the argument "3", the outer call passes "3" and the inner
    // one passes 3.
    return [getter](RoomBase* owner, Argument argument) { return ask(owner->getRoomMenu(), getter, argument); };
}

// Depends on no view, so the result is simply that of createGuideView.
bool emptyStep(GuideModel& model, Argument) { return model.createGuideView(nullptr); }

// The argument is the name of a view here, not input for a getter. The step points at nothing but
// still returns false while no view of that name is there.
bool talkStep(GuideModel& model, Argument view) { return model.hasView(view) && model.createGuideView(nullptr); }

// Gives the answer of a handler whose view is missing, whatever is on stage.
bool interruptStep(GuideModel&, Argument) { return false; }

// The bubble completes the step.
bool showRoomPop(GuideModel& model, Argument text)
{
    // Creates no guide view, unlike the handlers that point at something. The argument is the id
    // of the text, and the result tells just whether the room was there to show it.
    Room* scene = room.find(model);
    if (scene) scene->showTipsBubbleFrame(TextHelper::translateEntryById(text), {120, 970});
    return scene != nullptr;
}

// For what the player has done already.
bool leaveOut(GuideModel& model, int steps)
{
    // Has to be a copy: setNextStep changes stepKey, and the old value is compared below.
    const std::string skipped = model.stepKey;
    for (int step = 0; step < steps; ++step) model.setNextStep();
    // An unchanged key means that the guide didn't move, and continuing would start from the same
    // step again, so the answer is false without a call to continueGuide.
    return model.stepKey != skipped && model.continueGuide();
}

bool findChapterBoxBtn(GuideModel& model, Argument level)
{
    // Counts this step too. With 4, the steps n to n+3 are left out and the guide goes on at n+4,
    // so the number has to change whenever steps are added to or taken from that stretch of the
    // table.
    constexpr int StepsOfClaiming = 4;
    const ChapterMap* scene = map.find(model);
    // Without the map this test fails and the handler below returns false, so that case needs no
    // branch of its own.
    if (scene && scene->isclaimChapterBoxReward(leadingInt(level))) return leaveOut(model, StepsOfClaiming);
    return map(&ChapterMap::getChapterBox)(model, level);
}

// The store is open before its guide: who has the piece that the guide would buy only has to put it on.
bool findRoomBoutiqueBtn(GuideModel& model, Argument piece)
{
    // Counted like StepsOfClaiming: this step and the six after it.
    constexpr int StepsOfBuying = 7;
    const Room* scene = room.find(model);
    const int itemId = leadingInt(piece);
    // The test for null comes first, so a missing room also takes this way, where the handler
    // returns false, and the lines below can rely on the scene.
    if (!scene || owned(itemId) == 0) return room(&Room::getBoutiqueBtn)(model, piece);
    // Has to come before leaveOut, which continues the guide at once: the wardrobe should already
    // show the piece when the next step looks for it.
    scene->getRoomMenu()->showDefaultItemMenu(itemId);
    return leaveOut(model, StepsOfBuying);
}

// Events lead there sooner: who has used up what the guide makes its dress of knows the studio already.
bool findStudioBtn(GuideModel& model, Argument recipe)
{
    // Tested before the recipe, so that the guide isn't skipped merely because the map isn't on
    // stage.
    if (!map.find(model)) return false;
    if (DesignStudioConfigHelper::isRecipeExecutable(leadingInt(recipe)) == DesignStudioConfigHelper::Executable)
        return map(&ChapterMap::getStudioBtn)(model, recipe);
    // Reached for every answer other than Executable. The false that follows tells the caller that
    // this step showed nothing.
    model.skip();
    return false;
}

} // namespace

// The pointer leads into a table that isn't changed after it is built and lasts until the program
// ends, so a caller may keep it.
const Handler* findHandler(const std::string& name)
{
    // Built at the first call and shared by all later ones. Names have to match letter by letter,
    // odd spellings such as findRequirmentLayer included, and of two entries with the same name
    // the second would be dropped without a word. The parameter type of a getter decides how the
    // argument of its step is read, so changing it in a view changes the step as well.
    static const std::map<std::string, Handler> handlers{
        {"emptyStep", emptyStep},
        {"talkStep", talkStep},
        {"interruptStep", interruptStep},
        {"showRoomPop", showRoomPop},

        {"findChapterNodeBtn", map(&ChapterMap::getChapterNode)},
        {"findChapterBoxBtn", findChapterBoxBtn},
        {"findChapterNextLevelBtn", map(&ChapterMap::getNextLevelBtn)},
        {"findTaskBtn", map(&ChapterMap::getTaskBtn)},
        {"findDrawBtn", map(&ChapterMap::getDrawBtn)},
        {"findFriendBtn", map(&ChapterMap::getFriendBtn)},
        {"findStudioBtn", findStudioBtn},
        {"findCompetitionBtn", map(&ChapterMap::getCompetitionBtn)},
        {"findEmailBtn", map(&ChapterMap::getEmailBtn)},
        {"findResolveBtn", map(&ChapterMap::getResolveBtn)},
        {"findDyeBtn", map(&ChapterMap::getDyeBtn)},
        {"findMasterBtn", map(&ChapterMap::getMasterButton)},

        {"findStartBtn", summary(&LevelSummary::getStartBtn)},
        {"findChapterBoxClaimBtn", present(&LevelRewardDialog::getClaimButton)},
        {"findCloseChapterBox", present.closedBy(&TipDialog::closeDialog)},
        {"findCloseResult", result.closedBy(&RatingNewScene::onBackgroundClick)},
        {"findCloseOutfit", timedGift.closedBy(&TipDialog::closeDialog)},
        {"findPopupDialogBtn", popup(&PopupDialog::getButtonByIndex)},

        {"findRoomMenuBtn", either(room(ofMenu(&RoomMenuLayer::getMenuBtn)), contestRoom(&ContestRoom::getMenuBtn))},
        {"findRoomMenuItem", either(room(ofMenu(&RoomMenuLayer::getMenuItem)), contestRoom(&ContestRoom::getMenuItem))},
        {"findRoomSaveBtn", either(room(&Room::getSaveBtn), contestRoom(&ContestRoom::getSaveBtn))},
        {"findPriceLayerBuyBtn", room(ofMenu(&RoomMenuLayer::getPriceLayerBuyBtn))},
        {"findPriceLayerConfirmBtn", room(ofMenu(&RoomMenuLayer::getPriceLayerConfirmBtn))},
        {"findRoomBG", either(room(&Room::getBgSprite), contestRoom(&ContestRoom::getBgSprite))},
        {"findRoomHintBtn", room(&Room::getHintBtn)},
        {"findRoomBoutiqueBtn", findRoomBoutiqueBtn},
        {"findRequirmentLayer", room(&Room::getRequirmentLayer)},
        {"findRequirmentSearchBtn", room(&Room::getRequirmentSearchBtn)},
        {"findHintStoryLayer", hint(&TaskHintDialog::getStoryLayer)},
        {"findHintTipsLayer", hint(&TaskHintDialog::getTipsLayer)},
        {"findCloseHintlayer", hint.closedBy(&TipDialog::closeDialog)},

        {"findBoutiqueCategoryBtn", store(&DressStore::getCategoryBtn)},
        {"findBoutiqueDressBtn", store(&DressStore::getDressBtn)},
        {"findBoutiqueDressBuyBtn", store(&DressStore::getDressBuyBtn)},
        {"findBoutiqueBackBtn", store(&DressStore::getBackBtn)},
        {"findAccessGetBtn", detail(&ItemDetail::getAccessBtn)},
        {"findAccessBtn", ways(&ItemAccess::getAccessBtn)},
        {"findDrawOnceBtn", draws(&Lottery::getDrawBtn)},

        {"findFriendAddBtn", friends(&FriendScene::getAddBtn)},
        {"findFriendPlayerAddBtn", friends(&FriendScene::getPlayerAddBtn)},
        {"findFriendBackground", friends(&FriendScene::getBgSprite)},
        {"findFriendHeadBtn", friends(&FriendScene::getFriendBtn)},
        {"findFriendEnergyBtn", friends(&FriendScene::getSendEnergyBtn)},
        {"findFriendBackBtn", friends(&FriendScene::getBackBtn)},
        {"findEmailCompetitionTabBtn", mails(&MailListDialog::getCompetitionTabBtn)},
        {"findCompetitionMailBtn", mails(&MailListDialog::getCompetitionMailBtn)},

        {"findChallengeBtn", portal(&ContestPortal::getChallengeBtn)},
        {"findVoteBtn", portal(&ContestPortal::getVoteBtn)},
        {"findCompetitionBackBtn", portal(&ContestPortal::getBackBtn)},
        {"findAliveCompetitionBtn", contests(&ContestList::getCompetitionBtn)},
        {"findCompetitionAwardLayer", contest(&ContestSummary::getAwardLayer)},
        {"findCompetitionStartBtn", contest(&ContestSummary::getStartBtn)},
        {"findCompetitionTaskLayer", contestRoom(&ContestRoom::getCompetitionTaskLayer)},
        {"findVoteSureBtn", voting(&ContestVoteStartDialog::getVoteBtn)},
        {"findCompetitionScoreLayer", contestResult(&ContestResult::getScoreLayer)},

        {"findDesignCategoryBtn", design(&DesignStudio::getDesignCategoryBtn)},
        {"findDesignDressBtn", design(&DesignStudio::getDesignDressBtn)},
        {"findDesignMakeBtn", design(&DesignStudio::getDesignMakeBtn)},
        {"findDesignBackBtn", design(&DesignStudio::getDesignBackBtn)},

        {"findResolveBoxBtn", exchange(&SyntheticDrawStudio::getResolveBoxBtn)},
        {"findDesignRequirmentLayer", exchange(&SyntheticDrawStudio::getDesignRequirmentLayer)},
        {"claimResolveItem", exchange(&SyntheticDrawStudio::createClaimResolveItem)},
        {"findResolveItem", exchange(&SyntheticDrawStudio::getResolveItem)},
        {"findResolveItemLayer", exchange(&SyntheticDrawStudio::getResolveItemLayer)},
        {"findResolveSureBtn", exchange(&SyntheticDrawStudio::getResolveSureBtn)},

        {"findDyeCategoryBtn", dyeing(&DyeingStudio::getCategoryBtn)},
        {"findDyeItem", dyeing(&DyeingStudio::getDyeItem)},
        {"findDyeMaterialLayer", dyeing(&DyeingStudio::getMaterialLayer)},
        {"claimDyeItem", dyeing(&DyeingStudio::createClaimDyeItem)},
        {"findDyeSureBtn", dyeing(&DyeingStudio::getDyeBtn)},
    };
    const auto found = handlers.find(name);
    return found == handlers.end() ? nullptr : &found->second;
}

} // namespace guides
