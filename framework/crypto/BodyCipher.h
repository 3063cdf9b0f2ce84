#pragma once

#include "config/Settings.h"

#include <optional>
#include <string>

// What happens to a request's or reply's body on its way between client and game server: a scramble of its bytes, a
// block cipher, Base64. Both ends use this class. An object never changes, so threads may share it.
class BodyCipher {
public:
    enum Type { Plain = 0, TripleDes = 1, Aes = 2 };

    struct Failure {
        int category = 0;
        std::string message;
    };

    explicit BodyCipher(Settings::BodyCipher keys);

    // The letter that headers and envelopes use for a type: "N", "C" or "T".
    static char letter(int type);
    // Any letter but "C" and "T" means plain text.
    static Type typeOf(char letter);

    // Every type but the two ciphers leaves the text as it is.
    std::string encipher(int type, const std::string& text) const;

    // None when the body is no whole, correctly padded cipher text. It says why in `failure`, if there is one.
    std::optional<std::string> decipher(int type, const std::string& body, Failure* failure = nullptr) const;

    // Combines the bytes 0, 2, 4 ... with one value and the bytes 1, 3, 5 ... with the other. Twice gives the text
    // back.
    static std::string scramble(std::string text, unsigned char even, unsigned char odd);

private:
    std::string scramble(std::string text) const;

    Settings::BodyCipher keys_;
};
