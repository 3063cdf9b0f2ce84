#include "Classes/game/lookbook/LookBookVisit.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/updates/InitZipManager.h"
#include "engine/data/Json.h"

namespace {

enum BlackFlag { NoBlock = 0, BlockedByPlayer = 10, BlocksPlayer = 11 };

void openPage(PBase* scene, GameNumber page, SceneEnterCommand* command)
{
    scene->openScene(page, command, true);
    BrightmereHelper::trackSingleEvent("lookbook", {"", "1", "2", "", ""});
}

} // namespace

void LookBookVisit::whenWelcome(PBase* scene, int playerId, std::function<void()> go)
{
    const auto reply = [scene, go = std::move(go)](int code, const Json* data) {
        if (code != ReplyCode::Success) {
            scene->tell("400002");
        } else {
            const int flag = data->getInt("black_flag");
            if (flag == NoBlock) return go();
            if (flag == BlockedByPlayer) scene->tell("700143");
            if (flag == BlocksPlayer) scene->tell("700144");
        }
        scene->hideCoverLayer();
    };
    scene->showCoverLayer(true);
    NetworkDataHelper::lbGetPlayerBlackListFlag(playerId, scene->whileShown(reply));
}

void LookBookVisit::openPageOf(PBase* scene, int playerId)
{
    if (InitZipManager::offerMissingClothes(scene)) return;
    if (playerId == 0) return openPage(scene, GameNumber::LookBookHomePage, nullptr);
    whenWelcome(scene, playerId, [scene, playerId] {
        openPage(scene, GameNumber::LookBookOther, LookBookHomePageCommand::create(playerId));
    });
}
