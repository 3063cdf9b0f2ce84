#pragma once

#include <cstddef>
#include <string>

// Encodings, digests and ciphers over byte strings. Keeps no state: every operation may run on any thread.
//
// The ciphers work in CBC mode with PKCS #7 padding. Keys and vectors of any length are fitted to the cipher's own
// (AES 16 and 16 bytes, triple DES 24 and 8) by generateFixLengthByteArray.
class ZvCryptUtils {
public:
    // Standard Base64 on one line.
    static std::string base64Encode(const std::string& data);
    static std::string base64Decode(const std::string& text);

    // Two upper-case digits for each byte.
    static std::string hexEncode(const std::string& data);

    // 32 lower-case hexadecimal digits.
    static std::string MD5Digest(const std::string& text);
    static std::string MD5Digest(const unsigned char* bytes, int length);

    // 32 raw bytes.
    static std::string SHA256Digest(const std::string& text);

    static std::string AESEncode(const std::string& key, const std::string& iv, const std::string& plaintext);
    static std::string tripleDESEncode(const std::string& key, const std::string& iv, const std::string& plaintext);

    // Both throw CryptoPP::InvalidCiphertext for a text that isn't made of whole blocks or has a wrong padding.
    static std::string AESDecode(const std::string& key, const std::string& iv, const std::string& ciphertext);
    static std::string tripleDESDecode(const std::string& key, const std::string& iv, const std::string& ciphertext);

    // Fills `out` with the text: cut when it is longer, repeated from its start when it is shorter, zeros when it is
    // empty.
    static void generateFixLengthByteArray(const std::string& text, unsigned char* out, std::size_t length);

    // Nothing in the game calls this.
    static std::string hexDecode(const std::string& text);
};
