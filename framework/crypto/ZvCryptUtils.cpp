/*
 * Wraps Crypto++ pipelines in functions from string to string. Each pipeline pumps its whole input
 * through the attached filters while it is being constructed, so the result is complete on the
 * next line. The ciphers share one template, which fits key and vector to the cipher's sizes and
 * runs a CBC mode object of the wanted direction.
 */
#include "framework/crypto/ZvCryptUtils.h"

// This must stand before the include of md5.h, as that header offers Weak::MD5 only when it is
// defined.
#define CRYPTOPP_ENABLE_NAMESPACE_WEAK 1 // for MD5, which the formats of our peers ask for

#include <array>
#include <cryptopp/aes.h>
#include <cryptopp/base64.h>
#include <cryptopp/des.h>
#include <cryptopp/filters.h>
#include <cryptopp/hex.h>
#include <cryptopp/md5.h>
#include <cryptopp/modes.h>
#include <cryptopp/sha.h>

using namespace CryptoPP;

namespace {

template <class Cipher, class Direction>
std::string runCipher(const std::string& key, const std::string& iv, const std::string& input)
{
    std::array<byte, Cipher::DEFAULT_KEYLENGTH> fittedKey;
    std::array<byte, Cipher::BLOCKSIZE> fittedIv;
    ZvCryptUtils::generateFixLengthByteArray(key, fittedKey.data(), fittedKey.size());
    ZvCryptUtils::generateFixLengthByteArray(iv, fittedIv.data(), fittedIv.size());

    std::string result;
    Direction mode(fittedKey.data(), fittedKey.size(), fittedIv.data());
    // The source owns the filters made with new and deletes them. They only refer to mode and
    // result, so both must outlive this statement. Encrypting adds at least one byte of padding: 5
    // bytes give one AES block of 16, and 16 bytes give 32.
    StringSource(input, true, new StreamTransformationFilter(mode, new StringSink(result)));
    return result;
}

template <class Cipher>
std::string encode(const std::string& key, const std::string& iv, const std::string& plaintext)
{
    return runCipher<Cipher, typename CBC_Mode<Cipher>::Encryption>(key, iv, plaintext);
}

template <class Cipher>
std::string decode(const std::string& key, const std::string& iv, const std::string& ciphertext)
{
    return runCipher<Cipher, typename CBC_Mode<Cipher>::Decryption>(key, iv, ciphertext);
}

} // namespace

std::string ZvCryptUtils::base64Encode(const std::string& data)
{
    std::string result;
    // The false leaves out the line breaks that the encoder inserts by default.
    StringSource(data, true, new Base64Encoder(new StringSink(result), false));
    return result;
}

std::string ZvCryptUtils::base64Decode(const std::string& text)
{
    std::string result;
    // The decoder passes over characters outside its alphabet, such as line breaks, instead of
    // failing.
    StringSource(text, true, new Base64Decoder(new StringSink(result)));
    return result;
}

std::string ZvCryptUtils::hexEncode(const std::string& data)
{
    std::string result;
    StringSource(data, true, new HexEncoder(new StringSink(result)));
    return result;
}

std::string ZvCryptUtils::hexDecode(const std::string& text)
{
    std::string result;
    StringSource(text, true, new HexDecoder(new StringSink(result)));
    return result;
}

std::string ZvCryptUtils::MD5Digest(const std::string& text)
{
    return MD5Digest(reinterpret_cast<const unsigned char*>(text.data()), static_cast<int>(text.size()));
}

std::string ZvCryptUtils::MD5Digest(const unsigned char* bytes, int length)
{
    std::string result;
    Weak::MD5 hash;
    // The hash filter emits its 16 bytes when the input ends, so an empty input has a digest too.
    ArraySource(bytes, length, true, new HashFilter(hash, new HexEncoder(new StringSink(result), false)));
    return result;
}

std::string ZvCryptUtils::SHA256Digest(const std::string& text)
{
    std::string result;
    SHA256 hash;
    StringSource(text, true, new HashFilter(hash, new StringSink(result)));
    return result;
}

std::string ZvCryptUtils::AESEncode(const std::string& key, const std::string& iv, const std::string& plaintext)
{
    return encode<AES>(key, iv, plaintext);
}

std::string ZvCryptUtils::AESDecode(const std::string& key, const std::string& iv, const std::string& ciphertext)
{
    return decode<AES>(key, iv, ciphertext);
}

std::string ZvCryptUtils::tripleDESEncode(const std::string& key, const std::string& iv, const std::string& plaintext)
{
    return encode<DES_EDE3>(key, iv, plaintext);
}

std::string ZvCryptUtils::tripleDESDecode(const std::string& key, const std::string& iv, const std::string& ciphertext)
{
    return decode<DES_EDE3>(key, iv, ciphertext);
}

void ZvCryptUtils::generateFixLengthByteArray(const std::string& text, unsigned char* out, std::size_t length)
{
    // The test for empty text also keeps the remainder from dividing by zero. "abc" fitted to 8
    // bytes gives "abcabcab".
    for (std::size_t i = 0; i < length; ++i) out[i] = text.empty() ? 0 : text[i % text.size()];
}
