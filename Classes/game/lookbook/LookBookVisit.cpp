/*
 * Asks the server about a block before leading to another player's lookbook; the player's own
 * opens without that question. The cover goes up before the request and stays up on success, as
 * the scene is about to change; a refusal takes it down again.
 */
#include "Classes/game/lookbook/LookBookVisit.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "Classes/game/util/updates/InitZipManager.h"
#include "engine/core/Lookup.h"
#include "engine/data/Json.h"

namespace {

void openPage(PBase* scene, GameNumber page, SceneEnterCommand* command)
{
    scene->openScene(page, command, true);
    BrightmereHelper::trackSingleEvent("lookbook", {"", "1", "2", "", ""});
}

} // namespace

void LookBookVisit::whenWelcome(PBase* scene, int playerId, std::function<void()> go)
{
    const auto reply = [scene, go = std::move(go)](int code, const Json* data) {
        // A failed request keeps its own code, while an answered one is judged by its black_flag:
        // a successful reply with flag 10 tells her "700143".
        const int refusal = code == ReplyCode::Success ? data->getInt("black_flag") : code;
        if (refusal == ReplyCode::Success) return go();
        scene->tell(valueOr(WhyClosed, refusal, texts::DidNotWork));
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
