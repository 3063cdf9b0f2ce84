/*
 * Turns a body into text that can travel, and back again. Enciphering scrambles, encrypts and then
 * encodes as Base64; deciphering undoes these steps in reverse order with the same keys. The
 * scramble is its own inverse, so one function serves both ways.
 */
#include "framework/crypto/BodyCipher.h"

#include "framework/crypto/ZvCryptUtils.h"

#include <cryptopp/cryptlib.h>

BodyCipher::BodyCipher(Settings::BodyCipher keys) : keys_(std::move(keys)) {}

char BodyCipher::letter(int type) { return type == Aes ? 'T' : type == TripleDes ? 'C' : 'N'; }

BodyCipher::Type BodyCipher::typeOf(char letter) { return letter == 'T' ? Aes : letter == 'C' ? TripleDes : Plain; }

std::string BodyCipher::encipher(int type, const std::string& text) const
{
    switch (type) {
    case TripleDes:
        return ZvCryptUtils::base64Encode(
            ZvCryptUtils::tripleDESEncode(keys_.tripleDesKey, keys_.tripleDesVector, scramble(text)));
    case Aes:
        return ZvCryptUtils::base64Encode(ZvCryptUtils::AESEncode(keys_.aesKey, keys_.aesVector, scramble(text)));
    // Plain and unknown numbers end here, in step with letter, which gives 'N' for both.
    default:
        return text;
    }
}

std::optional<std::string> BodyCipher::decipher(int type, const std::string& body, Failure* failure) const
try {
    switch (type) {
    case TripleDes:
        return scramble(
            ZvCryptUtils::tripleDESDecode(keys_.tripleDesKey, keys_.tripleDesVector, ZvCryptUtils::base64Decode(body)));
    case Aes:
        return scramble(ZvCryptUtils::AESDecode(keys_.aesKey, keys_.aesVector, ZvCryptUtils::base64Decode(body)));
    default:
        return body;
    }
} catch (const CryptoPP::Exception& error) {
    // Errors of the cipher library end here as an empty result; other exceptions, such as a failed
    // allocation, pass on to the caller.
    if (failure) *failure = {error.GetErrorType(), error.what()};
    return std::nullopt;
}

std::string BodyCipher::scramble(std::string text, unsigned char even, unsigned char odd)
{
    // With even 1 and odd 2, "AB" becomes "@@".
    for (std::size_t i = 0; i < text.size(); ++i) text[i] ^= i % 2 == 0 ? even : odd;
    return text;
}

std::string BodyCipher::scramble(std::string text) const
{
    return scramble(std::move(text), keys_.scrambleEven, keys_.scrambleOdd);
}
