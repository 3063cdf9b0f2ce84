#include "events/TransformationActivityModel.h"

#include "Classes/common/GameErrorCode.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "engine/core/Events.h"
#include "engine/data/Json.h"
#include "events/EventRequest.h"

void TransformationActivityModel::sendGetInfo(bool refreshView)
{
    const auto onInfo = [this, refreshView](const engine::Json& reply) {
        if (const engine::Json* state = reply.find("reform")) {
            totalScore = state->getInt("total_score");
            curThemes = state->getInt("cur_themes");
            bestScore = state->getInt("best_score");
            times = state->getInt("times");
        }
        collocation.setClothesMap({});
        if (const engine::Json& outfit = reply.get("collocation"); outfit.size() > 0)
            NetworkDataHelper::parseClothesSet(outfit, collocation);
        if (refreshView) engine::Events::get().dispatch("EVENT_TRANSFORMATION_REFRESHVIEW");
    };
    NetworkData options = EventRequestOptions;
    options.zeroTimestamp = true;
    options.showCoverLayer = refreshView;
    sendEventRequest("/openactivityrefrom", {}, GameErrorCode::TransformationInfo, onInfo, options);
}
