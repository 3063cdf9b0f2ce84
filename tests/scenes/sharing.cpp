/*
 * Checks what leaves the game for the phone: the address of the forum and the pictures a player
 * shares. The forum test opens the page, takes the token out of the recorded request and undoes
 * its encoding step by step to compare it with the player's data. The sharing tests put a share
 * page over a scene and check when it closes, that a picture reaches the album, and that passing
 * messages stay out of it.
 */
#include "Classes/common/dialogs/ShareLayer.h"
#include "Classes/common/widgets/TextTips.h"
#include "Classes/game/util/state/GameQuestions.h"
#include "config/Settings.h"
#include "engine/data/Files.h"
#include "engine/graphics/Image.h"
#include "framework/bridge/QzUtils.h"
#include "framework/crypto/ZvCryptUtils.h"
#include "framework/nodes/QzSprite.h"
#include "outside/android/Android.h"
#include "tests/scenes/Stage.h"
#include "tests/support/ConfigWorld.h"

#include <filesystem>

#include <rapidjson/document.h>

using namespace engine;
using outside::Android;

namespace {

constexpr int OpenPage = 1;

// Answers the game's questions about the player for as long as it lives: it registers itself when
// made and withdraws when destroyed. The name holds a quote, a backslash and a line break, which
// JSON has to escape, and a letter of more than one byte.
class Writer : public GameQuestions {
public:
    Writer() { answerWith(this); }
    ~Writer() override { answerWith(nullptr); }
    int playerId() const override { return 4711; }
    std::string playerName() const override { return "Ann \"Pin\" \\ é\n"; }
};

// Turns "%2B" into '+': the two digits are read as hexadecimal 43, and i skips them. Other
// characters stay as they are. A '%' without a hexadecimal digit behind it makes stoi throw.
std::string decodedComponent(const std::string& text)
{
    std::string decoded;
    for (std::size_t i = 0; i < text.size(); ++i)
        if (text[i] == '%') {
            decoded += static_cast<char>(std::stoi(text.substr(i + 1, 2), nullptr, 16));
            i += 2;
        } else
            decoded += text[i];
    return decoded;
}

} // namespace

TEST(Community, TheForumLearnsInSecretWhoComes)
{
    Player player;
    const Writer writer;
    const Android android(Files::get().writablePath() + "phone/");
    // Starts with an empty log, so that the lines searched at the end belong to this test.
    Log::clearRecent();
    {
        ConfigWorld world;
        world.setFile("community.json", R"({"orvelbbs_url": "https://forum.example/?t=", "discord_url": ""})");
        PBase::openDiscordURL();
        EXPECT_EQ(android.count(OpenPage), 0);
        PBase::openCommunityURL();
    }
    const std::string text = android.last(OpenPage).text, start = "https://forum.example/?t=";
    const std::size_t begin = text.find(start);
    ASSERT_NE(begin, std::string::npos) << text;
    // The token runs up to the next ',' or '|'. With begin at 4 and a comma at 69, 69 - 4 - 25
    // leaves 40 characters. If neither follows, the length becomes huge and substr stops at the
    // end of the text.
    const std::string token = text.substr(begin + start.size(), text.find_first_of(",|", begin) - begin - start.size());
    // Base64 uses these three, but they have meanings of their own in an address and must arrive
    // escaped.
    EXPECT_EQ(token.find_first_of("+/="), std::string::npos);

    const Settings::Keys& keys = settings().keys;
    // Undoes the steps from the outside in: percent signs, then Base64, then AES with the key and
    // vector from the settings.
    const std::string json =
        ZvCryptUtils::AESDecode(keys.forumKey, keys.forumVector, ZvCryptUtils::base64Decode(decodedComponent(token)));
    rapidjson::Document who;
    ASSERT_FALSE(who.Parse(json.c_str()).HasParseError()) << json;
    EXPECT_EQ(who["id"].GetInt(), 4711);
    EXPECT_EQ(who["name"].GetString(), writer.playerName());
    // Neither the id, the name nor the token may turn up in the log.
    for (const Log::Line& line : Log::recent()) {
        EXPECT_EQ(line.text.find("4711"), std::string::npos) << line.text;
        EXPECT_EQ(line.text.find("Ann"), std::string::npos) << line.text;
        EXPECT_EQ(line.text.find(token), std::string::npos) << line.text;
    }
}

TEST(Sharing, APageWithoutAPictureCloses)
{
    Player player;
    SceneManager::replaceScene(create<PlainScene>(GameNumber::FreeDressRoom));
    player.step(2);
    ShareLayer* page = ShareLayer::create("");
    PBase::getInstance()->addChild(page);
    int closed = 0;
    // Set before the snapshot is asked for, since the page closes by itself when there is nothing
    // to take.
    page->setOnClosed([&] { ++closed; });
    page->showSnapshot(PBase::getInstance(), {0, 0, 0.5f, 0.5f}, false, false); // not even a pixel
    player.wait(1);
    EXPECT_EQ(closed, 1);
    EXPECT_FALSE(page->isVisible());
}

TEST(Sharing, APictureIsTakenAndItsMenuComes)
{
    for (const auto& [name, pixels] : screens) {
        Player player(pixels);
        const Android android(Files::get().writablePath() + "phone/");
        SceneManager::replaceScene(create<PlainScene>(GameNumber::FreeDressRoom));
        player.step(2);
        PBase* scene = PBase::getInstance();
        QzSprite* room = QzSprite::create("game/scene/background/dressup/model/dressing_room.png");
        room->setPosition(pixels.width / 2, pixels.height / 2);
        scene->addChild(room);

        int closed = 0;
        scene->showShareLayer(nullptr, "", 0, [&] { ++closed; });
        player.wait(2);
        player.takePicture(std::string("share-") + name);
        player.tap("share_camera");
        EXPECT_FALSE(std::filesystem::is_empty(android.albumFolder()));

        player.tap(Vec2{pixels.width / 2, pixels.height - 200});
        player.wait(0.3);
        EXPECT_EQ(closed, 1);
        // Closing hides the layer; the scene still hands it out afterwards.
        EXPECT_FALSE(scene->getShareLayer()->isVisible());
    }
}

TEST(Sharing, WhatOnlyPassesByIsInNoPicture)
{
    std::string pictures[2];
    // Runs the same steps without and with messages; told also serves as the index, 0 and then 1.
    // Anything else that differed between the rounds would spoil the comparison.
    for (const bool told : {false, true}) {
        Player player;
        SceneManager::replaceScene(create<PlainScene>(GameNumber::FreeDressRoom));
        player.step(2);
        PBase* scene = PBase::getInstance();
        if (told) {
            scene->PBase::showTextTip("All yours. Enjoy!"); // the stage only notes what it is told
            scene->queueTopTips(0);
        }
        player.wait(0.5);
        // Makes sure that both messages are really there in the second round; otherwise equal
        // pictures would prove nothing.
        EXPECT_EQ(std::ranges::count(scene->children(), PassingMessage, &Node::name), told ? 2 : 0);
        scene->showShareLayer(nullptr, "", 0);
        const Image* picture = QzUtils::getLastScreenShotImage();
        ASSERT_TRUE(picture);
        // Four bytes for each pixel. The cast comes first, so the product is not worked out in
        // int.
        const std::size_t size = std::size_t(picture->width()) * picture->height() * 4;
        pictures[told].assign(picture->pixels(), picture->pixels() + size);
    }
    // Compared inside EXPECT_TRUE, because EXPECT_EQ would print both pictures on a failure.
    EXPECT_TRUE(pictures[0] == pictures[1]);
}
