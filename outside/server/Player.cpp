/*
 * Reads and writes outfits as JSON, digests passwords, and keeps a player's item counts, stamina
 * and mail numbers. Counts go through change(), which applies the limits and reports to
 * onItemChange; pay() relies on it. Stamina grows only when regainStamina() is called, and
 * staminaSince ties it to change() and secondsToNextStamina(). Call it before stamina is spent:
 * otherwise time that passed before the spending also refills what was just spent.
 */
#include "outside/server/Player.h"

#include "config/tables/Items.h"
#include "engine/core/Lookup.h"
#include "framework/crypto/ZvCryptUtils.h"

#include <algorithm>
#include <array>
#include <cryptopp/pwdbased.h>
#include <cryptopp/sha.h>
#include <limits>
#include <random>

namespace outside {

namespace {

constexpr int secondsForStamina = 360;

// How the look of a body is called in requests and replies.
constexpr std::pair<std::string_view, int Outfit::*> looks[] = {{"skin", &Outfit::skin},
                                                                {"makeup_type", &Outfit::makeup},
                                                                {"hair_type", &Outfit::hair},
                                                                {"dress_type", &Outfit::dress},
                                                                {"modelchangeid", &Outfit::variant}};

// Members of an outfit that are no clothes, and members of requests that an outfit travels with.
constexpr std::array notWorn{"code",   "stage",   "stamina",     "tranid", "repeat",  "comid",
                             "bossid", "themeid", "activity_id", "bg",     "greeting"};

// Hash, length and rounds aren't stored with the digest, so changing one of them makes every
// stored password fail. The 0 is a purpose byte that PBKDF2 ignores.
std::string digestOf(std::string_view password, const std::string& salt)
{
    CryptoPP::PKCS5_PBKDF2_HMAC<CryptoPP::SHA256> derivation;
    std::string digest(32, '\0');
    const auto bytes = [](auto& text) { return reinterpret_cast<const CryptoPP::byte*>(text.data()); };
    derivation.DeriveKey(reinterpret_cast<CryptoPP::byte*>(digest.data()), digest.size(), 0, bytes(password),
                         password.size(), bytes(salt), salt.size(), 10000);
    return ZvCryptUtils::hexEncode(digest);
}

} // namespace

// Adds to what is there already: worn isn't emptied first, and of two items for one slot the later
// wins. 310005 goes to slot 31 under whatever name it comes.
bool Outfit::readJson(const Json& from)
{
    if (!from.IsObject()) return false;
    for (const auto& [name, value] : from.GetObject()) {
        int number = 0;
        // By name, since a stage or an event id could happen to lie in the range of clothes.
        if (std::ranges::find(notWorn, textOf(name)) != notWorn.end() || !outside::readJson(value, number)) continue;
        const auto* look = std::ranges::find(looks, textOf(name), &std::pair<std::string_view, int Outfit::*>::first);
        if (look != std::end(looks))
            this->*look->second = number;
        else if (isClothing(number))
            worn[number / 10000] = number;
    }
    return true;
}

void Outfit::writeJson(JsonWriter& to) const
{
    to.StartObject();
    // Key() needs a terminated string, which data() gives only because the names in looks are
    // literals.
    for (const auto& [name, look] : looks) to.Key(name.data()), to.Int(this->*look);
    for (const auto& [slot, item] : worn) to.String(std::to_string(slot)), to.Int(item);
    to.EndObject();
}

Secret Secret::of(std::string_view password)
{
    Secret secret;
    std::random_device device;
    for (int i = 0; i < 4; ++i) secret.salt += std::to_string(device());
    secret.digest = digestOf(password, secret.salt);
    return secret;
}

// An empty digest means that no password was set, and then not even an empty one matches.
bool Secret::matches(std::string_view password) const { return !digest.empty() && digestOf(password, salt) == digest; }

int Player::count(int item) const { return engine::valueOr(items, item); }

void Player::change(int item, int by, int64_t now)
{
    const bool wasFull = count(Stamina) >= count(StaminaMaximum);
    const ItemTemplate* config = ItemTemplate::find(item);
    const int64_t limit = config && config->limit > 0 ? config->limit : std::numeric_limits<int>::max();
    const int64_t wanted = int64_t(count(item)) + by;
    // Has to come before the count changes. Clothes are new once, even if they were lost since;
    // other items are new whenever none was left.
    const bool isNew = by > 0 && (isClothing(item) ? firstTimes.try_emplace(item, now).second : !owns(item));
    // A count already above the limit stays but can't grow: with a limit of 99, 95 + 10 gives 99,
    // while 120 + 5 stays 120.
    items[item] = static_cast<int>(std::clamp<int64_t>(wanted, 0, std::max<int64_t>(limit, count(item))));
    // While stamina is full no time is saved up, so the wait begins with the change that takes it
    // below the maximum.
    if (wasFull) staminaSince = now;
    if (by != 0 && onItemChange) onItemChange({.item = item, .by = by, .isNew = isNew});
}

bool Player::pay(int item, int price, int64_t now)
{
    if (count(item) < price) return false;
    change(item, -price, now);
    return true;
}

void Player::regainStamina(int64_t now)
{
    staminaSince = std::min(staminaSince, now); // the clock may have been set back
    // The rest of a division isn't lost: after 1000 seconds 2 points are due, staminaSince moves
    // by 720, and 280 seconds count on. After exactly 360 nothing is given yet.
    if (const int64_t due = (now - staminaSince) / secondsForStamina; now - staminaSince > secondsForStamina) {
        const int room = std::max(0, count(StaminaMaximum) - count(Stamina));
        items[Stamina] += static_cast<int>(std::min<int64_t>(due, room));
        staminaSince += due * secondsForStamina;
    }
}

void Player::send(Mail mail)
{
    // One series for all kinds of mail, which only grows: getMails() sends what has a higher
    // number than the client's last.
    mail.id = ++lastMail;
    mails.push_back(std::move(mail));
}

int Player::secondsToNextStamina(int64_t now) const
{
    if (count(Stamina) >= count(StaminaMaximum)) return 0;
    // At least 1 while a point is missing, even if it is overdue, and at most 360 if the clock was
    // set back.
    return static_cast<int>(std::clamp<int64_t>(staminaSince + secondsForStamina - now, 1, secondsForStamina));
}

} // namespace outside
