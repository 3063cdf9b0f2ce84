/*
 * Pairs the arguments of a call with the names in its row by position, turns the row's flags into
 * options and hands both to NetworkDataHelper.
 */
#include "Classes/game/util/net/TypedRequest.h"

#include "Classes/game/util/net/NetworkDataHelper.h"
#include "engine/data/Json.h"

engine::Value RequestRow::value(const std::string& text) { return engine::escapeJson(text); }

void RequestRow::send(engine::ValueList arguments, ReplyCallback reply) const
{
    engine::ValueMap parameters;
    std::string_view names = keys;
    for (engine::Value& argument : arguments) {
        // For "stage num" this is 5, then 3 for the last name, where find meets no space and the
        // size takes over. The second min keeps the removal from running past the end.
        const std::size_t end = std::min(names.find(' '), names.size());
        parameters.emplace(names.substr(0, end), std::move(argument));
        names.remove_prefix(std::min(end + 1, names.size()));
    }
    NetworkDataHelper::sendMessage(path, parameters, std::move(reply),
                                   {.addUserCode = true,
                                    .addStamina = (flags & Stamina) != 0,
                                    .zeroTimestamp = (flags & ZeroTime) != 0,
                                    .addToken = true,
                                    .addTransactionId = (flags & Once) != 0,
                                    .addRepeat = (flags & Repeat) != 0,
                                    .isEarned = (flags & Earned) != 0},
                                   flags & Auto);
}
