/*
 * Signs the JSON text of a receipt with HMAC-SHA-256 and reads one back only if its signature
 * matches. id joins text and signature into one word; checkId splits it again and leaves the
 * verdict to check.
 */
#include "outside/Receipts.h"

#include "config/Settings.h"
#include "framework/crypto/ZvCryptUtils.h"
#include "outside/JsonFile.h"

#include <cryptopp/hmac.h>
#include <cryptopp/misc.h>
#include <cryptopp/sha.h>

namespace outside {

namespace {

struct Key {
    std::string text;
    static void members(auto& key, auto member) { member("key", key.text); }
};

// Read at the first use and kept for the whole run. A missing file gives an empty key, with which
// check refuses everything.
const std::string& key()
{
    static const std::string text = readJsonFile<Key>("content/server/receipts.json").value_or(Key()).text;
    return text;
}

const CryptoPP::byte* bytesOf(std::string_view text) { return reinterpret_cast<const CryptoPP::byte*>(text.data()); }

std::string sign(const std::string& text)
{
    CryptoPP::HMAC<CryptoPP::SHA256> mac(bytesOf(key()), key().size());
    std::string digest(mac.DigestSize(), '\0');
    mac.CalculateDigest(reinterpret_cast<CryptoPP::byte*>(digest.data()), bytesOf(text), text.size());
    return ZvCryptUtils::hexEncode(digest);
}

} // namespace

std::string StoreReceipt::text() const { return toJson(*this); }
std::string StoreReceipt::signature() const { return sign(text()); }
// Base64 has no colon, so checkId can split at the first one.
std::string StoreReceipt::id() const { return ZvCryptUtils::base64Encode(text()) + ':' + signature(); }

std::optional<StoreReceipt> StoreReceipt::check(const std::string& text, std::string_view signature)
{
    const std::string right = sign(text);
    // The lengths must agree first, because VerifyBufsEqual reads right.size() bytes from both
    // sides.
    const bool isSigned = !key().empty() && signature.size() == right.size() &&
                          CryptoPP::VerifyBufsEqual(bytesOf(signature), bytesOf(right), right.size());
    StoreReceipt receipt;
    // Parsed only once the signature has matched.
    return isSigned && fromJson(text, receipt) ? std::optional(receipt) : std::nullopt;
}

std::optional<StoreReceipt> StoreReceipt::checkId(const std::string& id)
{
    const std::size_t colon = id.find(':');
    if (colon == std::string::npos) return std::nullopt;
    return check(ZvCryptUtils::base64Decode(id.substr(0, colon)), std::string_view(id).substr(colon + 1));
}

std::string StoreReceipt::accountTagOf(int playerCode)
{
    const auto& keys = settings().keys;
    return ZvCryptUtils::base64Encode(
        ZvCryptUtils::AESEncode(keys.purchaseTagKey, keys.purchaseTagVector, std::to_string(playerCode)));
}

} // namespace outside
