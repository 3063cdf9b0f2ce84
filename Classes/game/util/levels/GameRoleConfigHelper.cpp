/*
 * Looks up the name of a story character by role id and tests role ids against a fixed list.
 */
#include "Classes/game/util/levels/GameRoleConfigHelper.h"

#include "config/tables/Story.h"

#include <algorithm>
#include <array>

std::string GameRoleConfigHelper::getGameRoleNameById(int roleId) { return CharacterProfileTemplate::get(roleId).name; }

bool GameRoleConfigHelper::isSpecialGameRole(int roleId)
{
    constexpr std::array special = {2, 5, 13, 89, 997, 998, 999};
    return std::ranges::find(special, roleId) != special.end();
}
