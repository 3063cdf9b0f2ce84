/*
 * Pins down the byte formats of message bodies, digests and scrambled asset files. Fixed expected
 * values guard against changes that would still survive a round trip, and the round trips cover
 * the lengths at which blocks and trailers begin or end. Broken input must be reported by an empty
 * result or an exception, depending on the layer. The file reader is a replaceable global object,
 * so the test that swaps it also puts a plain one back.
 */
#include "config/Settings.h"
#include "framework/crypto/AssetScramble.h"
#include "framework/crypto/BodyCipher.h"
#include "framework/crypto/ZvCryptUtils.h"
#include "framework/crypto/ZvDecryptFileUtils.h"
#include "tests/support/WritableFolder.h"

#include <cryptopp/cryptlib.h>
#include <gtest/gtest.h>

namespace {

// Contains the zero byte and bytes above 127, so code that stops at a terminator or mistakes the
// sign of a char fails.
const std::string everyByte = [] {
    std::string text;
    for (int i = 0; i < 256; ++i) text += static_cast<char>(i);
    return text;
}();

TEST(BodyCipher, writesWhatThePeersAgreedOn)
{
    // The text has 17 bytes. Padding makes that 32 for AES and 24 for TripleDes, which Base64
    // turns into 44 and 32 characters. The scramble values change the cipher text, while Plain
    // passes through untouched.
    struct {
        int even, odd, type;
        const char* body;
    } const cases[] = {
        {0x5A, 0xA7, BodyCipher::Aes, "InQAW9xU5h8VP8W2ChWqA/QfROi9isKYoAkaJdViUnQ="},
        {0x5A, 0xA7, BodyCipher::TripleDes, "h8VtLQR/4qsdSlOXUxx2XGvXv/VNtn88"},
        {0x00, 0x00, BodyCipher::Aes, "937Igx0E7xnJkgpybb8R7Fj+mE5peGuu5j277RAZ/OU="},
        {0x00, 0x00, BodyCipher::TripleDes, "uJs9+0+nvNRbVcWktZXrhlIItHZuNiGv"},
        {0x5A, 0xA7, BodyCipher::Plain, R"({"data":{"rt":0}})"},
    };
    for (const auto& [even, odd, type, body] : cases) {
        Settings::BodyCipher keys = settings().bodyCipher;
        keys.scrambleEven = even;
        keys.scrambleOdd = odd;
        const BodyCipher cipher(keys);
        EXPECT_EQ(cipher.encipher(type, R"({"data":{"rt":0}})"), body);
        EXPECT_EQ(cipher.decipher(type, body), R"({"data":{"rt":0}})");
    }
}

TEST(BodyCipher, givesEveryTextBack)
{
    const BodyCipher cipher(settings().bodyCipher);
    for (int type : {BodyCipher::Plain, BodyCipher::TripleDes, BodyCipher::Aes}) {
        // Lengths lie on and beside the block sizes 8 and 16; a text that fills its last block
        // needs a whole block of padding.
        for (std::size_t length : {0, 1, 7, 8, 15, 16, 17, 256}) {
            const std::string text = everyByte.substr(0, length);
            EXPECT_EQ(cipher.decipher(type, cipher.encipher(type, text)), text) << type << ", " << length;
        }
    }
}

TEST(BodyCipher, refusesWhatIsNoWholeCipherText)
{
    const BodyCipher cipher(settings().bodyCipher);
    const std::string good = cipher.encipher(BodyCipher::Aes, "a reply");
    const std::string wrongPadding = ZvCryptUtils::base64Encode(std::string(16, 'x'));
    for (const std::string& body :
         {std::string(), ZvCryptUtils::base64Encode(std::string(20, 'x')), good.substr(4), wrongPadding}) {
        BodyCipher::Failure failure;
        EXPECT_EQ(cipher.decipher(BodyCipher::Aes, body, &failure), std::nullopt) << body;
        EXPECT_NE(failure.message, "");
    }
}

TEST(ZvCryptUtils, fitsKeysToTheCipher)
{
    const auto fitted = [](const std::string& text, std::size_t length) {
        std::string out(length, '?');
        ZvCryptUtils::generateFixLengthByteArray(text, reinterpret_cast<unsigned char*>(out.data()), length);
        return out;
    };
    // A short key is repeated, 3 + 3 + 2 characters for length 8, and a long one is cut after the
    // wanted length.
    EXPECT_EQ(fitted("abc", 8), "abcabcab");
    EXPECT_EQ(fitted("0123456789abcdefXYZ", 16), "0123456789abcdef");
    EXPECT_EQ(fitted("", 8), std::string(8, '\0'));
}

TEST(ZvCryptUtils, knowsTheStandardDigestsAndEncodings)
{
    const std::string text = "abc";
    EXPECT_EQ(ZvCryptUtils::MD5Digest(text), "900150983cd24fb0d6963f7d28e17f72");
    // The length decides, not the terminator: 3 bytes of "abcd" are "abc".
    EXPECT_EQ(ZvCryptUtils::MD5Digest(reinterpret_cast<const unsigned char*>("abcd"), 3),
              ZvCryptUtils::MD5Digest(text));
    // hexEncode writes capitals whereas MD5Digest gives small letters, so the two must not be
    // compared as text.
    EXPECT_EQ(ZvCryptUtils::hexEncode(ZvCryptUtils::SHA256Digest(text)),
              "BA7816BF8F01CFEA414140DE5DAE2223B00361A396177A9CB410FF61F20015AD");
    EXPECT_EQ(ZvCryptUtils::hexDecode(ZvCryptUtils::hexEncode(everyByte)), everyByte);

    const std::string line = ZvCryptUtils::base64Encode(everyByte.substr(0, 100));
    // 100 bytes make 34 groups of three, the last one padded, and 34 * 4 = 136. That is longer
    // than the usual line limits of encoders, so a line break would show.
    EXPECT_EQ(line.size(), 136u);
    EXPECT_EQ(line.find('\n'), std::string::npos);
    EXPECT_EQ(ZvCryptUtils::base64Decode(line), everyByte.substr(0, 100));
}

TEST(ZvCryptUtils, throwsForABrokenCipherText)
{
    // 15 bytes are no whole block. The exception leaves this layer, whereas BodyCipher::decipher
    // answers with nullopt.
    EXPECT_THROW(ZvCryptUtils::AESDecode("key", "iv", std::string(15, 'x')), CryptoPP::InvalidCiphertext);
}

TEST(AssetScramble, followsItsFormat)
{
    // The format's rules by hand: table entries are the running sums 10 + 'a', + 'b', + 'a' ... modulo 100, periods are
    // 2 and 3 by turns, masks are taken modulo 50.
    const auto scramble = AssetScramble::create(
        {.key = "ab", .start = 10, .tableModulus = 100, .maskModulus = 50, .periodBase = 2, .periodSpan = 2});
    ASSERT_TRUE(scramble);
    // Zero bytes let the masks show themselves. They are table entry plus position: 7 + 0, 5 + 1,
    // 7 + 2, 7 + 3, 7 + 4 and 2 + 5. The last three expected bytes are the trailer that marks a
    // scrambled file.
    std::vector<unsigned char> bytes(6, 0);
    scramble->scramble(bytes);
    // Table: 107 % 100 = 7, 205 % 100 = 5, 302 % 100 = 2. Indices of positions 0 to 5: 0, 1, 0, 0, 0, 2.
    EXPECT_EQ(bytes, (std::vector<unsigned char>{7, 6, 9, 10, 11, 7, 0xAF, 0x5A, 0x76}));
}

TEST(AssetScramble, readsScrambledAndPlainFiles)
{
    const auto scramble = AssetScramble::create(settings().assetScramble);
    ASSERT_TRUE(scramble);
    for (std::size_t length : {0, 1, 2, 3, 255, 100'000}) {
        std::vector<unsigned char> plain(length);
        for (std::size_t i = 0; i < length; ++i) plain[i] = static_cast<unsigned char>(i * 7);

        std::vector<unsigned char> bytes = plain;
        // Without the trailer the bytes count as plain and stay as they are.
        scramble->unscramble(bytes);
        EXPECT_EQ(bytes, plain);
        scramble->scramble(bytes);
        EXPECT_EQ(bytes.size(), length + 3);
        // Only the first length bytes are compared, without the trailer. An empty range is always
        // equal, so the two sides differ for length 0 as well.
        EXPECT_NE(std::equal(plain.begin(), plain.end(), bytes.begin()), length > 0);
        scramble->unscramble(bytes);
        EXPECT_EQ(bytes, plain);
    }
}

TEST(ZvDecryptFileUtils, readsScrambledFilesAsBytesOnly)
{
    const WritableFolder folder;
    engine::Files::get().setSearchPaths({folder.path()});
    ASSERT_TRUE(ZvDecryptFileUtils::install(settings().assetScramble));
    // Fetched after install, because that replaces the global object; the search path and writable
    // folder set before must carry over.
    engine::Files& files = engine::Files::get();
    EXPECT_EQ(files.writablePath(), folder.path());

    const std::vector<unsigned char> plain{'t', 'e', 'x', 't'};
    std::vector<unsigned char> stored = plain;
    AssetScramble::create(settings().assetScramble)->scramble(stored);
    files.writeBytes(stored.data(), stored.size(), folder.path() + "scrambled");
    files.writeBytes(plain.data(), plain.size(), folder.path() + "plain");

    EXPECT_EQ(files.read("scrambled"), plain);
    EXPECT_EQ(files.read("plain"), plain);
    EXPECT_EQ(files.readRaw("scrambled"), stored);
    // readText does not unscramble: the size is still 4 + 3 = 7 bytes.
    EXPECT_EQ(files.readText("scrambled").size(), stored.size());
    EXPECT_TRUE(files.read("missing").empty());

    // A failed install leaves the working reader in place.
    EXPECT_FALSE(ZvDecryptFileUtils::install({}));
    EXPECT_EQ(engine::Files::get().read("scrambled"), plain);
    // The reader is shared by the whole process, so later tests need a plain one again.
    engine::Files::install(std::make_unique<engine::Files>());
}

TEST(AssetScramble, refusesUnusableSettings)
{
    const Settings::AssetScramble good = settings().assetScramble;
    for (const auto& spoil : std::vector<std::function<void(Settings::AssetScramble&)>>{
             [](auto& s) { s.key = ""; },
             [](auto& s) { s.tableModulus = 0; },
             [](auto& s) { s.maskModulus = 257; },
             [](auto& s) { s.periodBase = 0; },
             [](auto& s) { s.periodSpan = 257 - s.periodBase + 1; },
         }) {
        Settings::AssetScramble bad = good;
        spoil(bad);
        EXPECT_FALSE(AssetScramble::create(bad));
    }
}

} // namespace
