/*
 * Changes the player's nickname and looks on the server, and books the new values in the local
 * player data as part of the Deal. changeNickname() doesn't check the name itself, so a caller has
 * to ask objectionTo() first. The number of changes made so far sets the price of the next.
 */
#include "Classes/game/util/settings/Profile.h"

#include "Classes/common/GameErrorCode.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/net/Deal.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/tasks/GameTaskUtils.h"
#include "Classes/game/util/text/TextHelper.h"

namespace profile {

// The first change is free, each later one costs 100 diamonds.
int nicknamePrice() { return GameManager::getInstance()->summaryData.nicknameEditCount > 0 ? 100 : 0; }

const char* objectionTo(const std::string& nickname)
{
    // The lower limit counts bytes, the upper one letters: in UTF-8 a single Chinese character has
    // 3 bytes and is enough, while "ab" is too short.
    constexpr int FewestBytes = 3, MostLetters = 20;
    if (nickname.size() < FewestBytes || TextHelper::isAllSpaceString(nickname)) return "1655";
    if (TextHelper::getInputTextLength(nickname) > MostLetters) return "2105";
    return nickname == GameManager::getInstance()->playerData.name ? "1530" : nullptr;
}

void changeNickname(const std::string& nickname, std::function<void()> onChanged)
{
    const auto book = [nickname](const engine::Json&, Receipt&) {
        GameManager::getInstance()->playerData.name = nickname;
        // Raised only in the booking step; the price below is fixed before that, so the first
        // change still costs 0 and the next one 100.
        ++GameManager::getInstance()->summaryData.nicknameEditCount;
        GameTaskUtils::addGameTaskPlane(GameTaskSource::Nickname, 1);
    };
    makeDeal({.send = [nickname](ReplyCallback reply) { NetworkDataHelper::setNickname(nickname, std::move(reply)); },
              .error = GameErrorCode::Nickname,
              .price = {{ItemId::Diamonds, nicknamePrice()}},
              .offersRetry = true, // or another name would seem free, and cost her
              .book = book,
              .zOrder = 3100, // above the name's dialog
              .onShown = std::move(onChanged)});
}

void changeLooks(int skin, int makeup, int hair, int dress, std::function<void()> onChanged)
{
    // The four values are copied into the lambda, because booking happens after this function has
    // returned.
    const auto book = [=](const engine::Json&, Receipt&) {
        PlayerData& player = GameManager::getInstance()->playerData;
        player.setSkin(skin);
        player.setMakeup(makeup);
        player.setHair(hair);
        player.setDress(dress);
    };
    makeDeal({.send = [=](ReplyCallback reply) { NetworkDataHelper::setSkin(skin, makeup, hair, dress, reply); },
              .error = GameErrorCode::Looks,
              .book = book,
              .onShown = std::move(onChanged)});
}

} // namespace profile
