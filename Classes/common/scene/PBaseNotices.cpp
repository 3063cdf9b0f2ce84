/*
 * Tells the player one by one which achievements and outfits are complete and offers a way to the
 * place of the reward. showCongratNoticeDialog shows the notice at index and calls itself with the
 * next index when that dialog closes. The whole run shares one dimmed background, taken at index 0
 * and given back at the end, so a run has to start at 0.
 */
#include "Classes/common/scene/PBaseWidgets.h"

#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/tasks/AchievementHelper.h"
#include "Classes/game/util/tasks/AchievementManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/updates/InitZipManager.h"
#include "config/tables/Tasks.h"
#include "engine/animation/Action.h"
#include "framework/bridge/QzUtils.h"

namespace {

constexpr int NoticeZ = 2000;
constexpr int GoThereStyle = 40021;
constexpr int64_t BetweenTaps = 2000;

void setSeen(CongratNotice notice)
{
    if (notice.type == CongratNoticeType::Achievement)
        AchievementManager::getInstance()->updateAchievementStateNewDoneToDone(notice.id);
    else
        ItemDataManager::getInstance()->setOutfitShowTipsed(notice.id, true);
}

// Where the reward waits.
void openPlaceOf(CongratNotice notice, PBase* scene)
{
    // The number at the start of Para1 tells the achievement scene what to open.
    if (notice.type == CongratNoticeType::Achievement)
        return scene->openScene(GameNumber::Achievement,
                                AchievementCommand::create(leadingInt(AchievementTemplate::get(notice.id).Para1)));
    if (InitZipManager::hasAllClothes())
        return scene->openScene(GameNumber::OutfitPortal, OutfitPortalCommand::create(notice.id), true);
    ItemDataManager* items = ItemDataManager::getInstance();
    // Reached while hasAllClothes is false: the outfit's own page opens instead of the portal, and
    // an id without an outfit opens nothing.
    if (OutfitBase* outfit = items->getOutfitById(notice.id))
        scene->openScene(GameNumber::OutfitDetail,
                         OutfitDetailCommand::create(outfit, items->getOutfitsByPage(outfit->pageId, true)));
}

// An achievement or an outfit is complete.
class CongratNoticeDialog : public TipDialog {
public:
    bool init(PBase* scene, CongratNotice notice, std::function<void()> onGoThere)
    {
        if (!TipDialog::init("game/json/UI/System/outfits/outfits_congrat_notice.json", scene)) return false;
        const bool isOutfit = notice.type == CongratNoticeType::Outfit;
        // Stays null for an achievement and for an unknown outfit id; the latter gets an empty
        // name below.
        const OutfitBase* outfit = isOutfit ? ItemDataManager::getInstance()->getOutfitById(notice.id) : nullptr;
        write("notice_txt", TextHelper::translateEntryById(isOutfit ? "1009" : "1010"));
        write("title_text_label", TextHelper::translateEntryById(isOutfit ? "600011" : "1315"));
        write("achievement_name", outfit     ? outfit->name
                                  : isOutfit ? ""
                                             : AchievementHelper::getAchievementName(notice.id));
        need<QzSprite>("achievement_icon")
            ->loadSpriteTexture(isOutfit ? "game/ui/common/button/outfits.png"
                                         : "game/ui/common/button/achievement.png");
        need<QzSprite>("rating_light")->runAction(act::repeatForever(act::rotateBy(10, 360)));

        putButton(GoThereStyle, std::move(onGoThere));
        setOnClick([this](Node*, QzTouchEvent&) { closeDialog(); });
        return true;
    }
};

} // namespace

void PBase::showCongratNoticeDialog(const std::vector<CongratNotice>& notices, int index,
                                    std::function<void()> onFinished)
{
    // Later calls continue the same list, so another entry here would have no endList to match it.
    if (index == 0) widgets_->beginList(this, NoticeZ);
    // With three notices, index 1 leaves two and index 3 leaves none. The min keeps the start from
    // passing the end.
    const std::vector<CongratNotice> left(notices.begin() + std::min<std::ptrdiff_t>(index, std::ssize(notices)),
                                          notices.end());
    const auto goThere = [this, left] {
        if (!QzUtils::canClick("congrat_click", BetweenTaps)) return;
        playButtonEffect();
        // Going there settles the waiting notices of that kind: with outfit 5, achievement 7 and
        // outfit 9 left, 5 and 9 are marked and 7 is not.
        for (const CongratNotice notice : left)
            if (notice.type == left.front().type) setSeen(notice);
        openPlaceOf(left.front(), this);
    };
    // A dialog that cannot be built ends the list just as an empty rest does, so the mask goes and
    // onFinished runs.
    auto* dialog = left.empty() ? nullptr : engine::create<CongratNoticeDialog>(this, left.front(), goThere);
    if (!dialog) {
        widgets_->endList(this, NoticeZ);
        if (onFinished) onFinished();
        return;
    }
    dialog->show(this, NoticeZ, true, 0, PopsIn, false);
    AudioHelper::getInstance()->playGameEffect("Common:achievement");
    dialog->setClickOutsideCloseByTipModalDialog(true);
    dialog->setOnDialogCloseByTipModalDialog(
        [this, notices, index, onFinished = std::move(onFinished)](ZvModalDialog*) {
            // Marked when its dialog closes, so notices whose turn has not come stay new.
            setSeen(notices[index]);
            runActionDelay(TipDialog::TimeToLeave,
                           [=, this] { showCongratNoticeDialog(notices, index + 1, onFinished); });
        },
        false);
}
