#pragma once

#include "outside/server/Endpoint.h"

namespace outside {

// Lets the endpoint answer. A request that has changed something and comes again with its "tranid", because its reply
// got lost, gets the same reply and changes nothing. Refusals and mere questions are answered anew. "/gettransaction"
// tells what the reply was; an id that never came is refused from then on.
int answerOnce(Call& call, const Endpoint& endpoint);

} // namespace outside
