#pragma once

#include "Classes/game/util/net/NetworkData.h"
#include "engine/data/Value.h"

#include <functional>
#include <string>

namespace engine {
class Json;
} // namespace engine
enum class GameErrorCode : int;

constexpr NetworkData EventRequestOptions{
    .addUserCode = true, .addToken = true, .addTransactionId = true, .showCoverLayer = true};

// Asks the server as the timed events do. What it refuses shows an error tip with the number of what was asked for, and
// only what it grants comes back: once, and also when the scene has been left.
void sendEventRequest(const std::string& path, engine::ValueMap parameters, GameErrorCode error,
                      std::function<void(const engine::Json& reply)> onGranted,
                      const NetworkData& options = EventRequestOptions);
