#include "events/EventRequest.h"

#include "Classes/common/scene/SceneEvents.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/core/Events.h"
#include "engine/data/Json.h"

void sendEventRequest(const std::string& path, engine::ValueMap parameters, GameErrorCode error,
                      std::function<void(const engine::Json& reply)> onGranted, const NetworkData& options)
{
    const auto onReply = [error, onGranted = std::move(onGranted)](int code, const engine::Json* data) {
        if (code == ReplyCode::Success) return onGranted(*data);
        engine::Events::get().dispatch("EVENT_SHOW_ERROR_TIPS",
                                       ErrorTip{TextHelper::translateEntryById("400002"), error, code});
    };
    NetworkDataHelper::sendMessage(path, std::move(parameters), onReply, options);
}
