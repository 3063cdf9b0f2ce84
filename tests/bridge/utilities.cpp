/*
 * Pins down the small helpers at their edges: empty texts, missing parts, numbers out of range,
 * files that aren't there. The text tests call static functions and need no fixture; the others
 * run on Phone, because they touch files, scenes, the screen or Android. The screenshot helpers
 * share one last picture, which each capture replaces and the save calls read, so the steps of
 * that test depend on their order.
 */
#include "tests/bridge/Phone.h"

#include "Classes/common/Common.h"
#include "Classes/game/scene/GameNumber.h"
#include "engine/animation/Action.h"
#include "engine/data/PropertyList.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Texture.h"
#include "engine/nodes/Layer.h"

#include <fstream>

TEST(Utilities, TakeTextsApart)
{
    const auto split = [](const char* text, const char* separators) {
        std::vector<std::string> pieces;
        QzUtils::split(text, separators, pieces);
        return pieces;
    };
    // The separators are a set of characters, and a run of them splits once: ",, " leaves no empty
    // piece between a and b. A run at the start does leave an empty piece, one at the end doesn't.
    EXPECT_THAT(split("a,, b", ", "), ElementsAre("a", "b"));
    EXPECT_THAT(split(",a,", ","), ElementsAre("", "a"));
    EXPECT_THAT(split("", ","), ElementsAre(""));

    const auto numbers = [](const char* text) {
        std::vector<int> numbers;
        QzUtils::parseIntString(text, numbers);
        return numbers;
    };
    EXPECT_THAT(numbers("1,2,30"), ElementsAre(1, 2, 30));
    // A gap reads as 0 and ends the list there, so the 2 is not reached.
    EXPECT_THAT(numbers("1,,2"), ElementsAre(1, 0));
    EXPECT_THAT(numbers("7,"), ElementsAre(7));
    EXPECT_THAT(numbers(""), IsEmpty());

    float x = 1, y = 2;
    // A text without a position leaves both numbers as they were, so callers can set defaults
    // beforehand.
    QzUtils::parsePositionCString("nothing", x, y);
    EXPECT_EQ(Vec2(x, y), Vec2(1, 2));
    QzUtils::parsePositionString("{12.5,30}", x, y);
    EXPECT_EQ(Vec2(x, y), Vec2(12.5f, 30));
    // Each part is cut to a byte: 300 - 256 = 44. With fewer than three parts the whole colour is
    // black, not just the missing part.
    EXPECT_EQ(QzUtils::parseColorString("300|2|3"), (Color3{44, 2, 3}));
    EXPECT_EQ(QzUtils::parseColorString("300|2"), (Color3{0, 0, 0}));
}

TEST(Utilities, ChangeTexts)
{
    struct Row {
        const char *text, *from, *to, *result;
    };
    // In aaab the b put in forms a new ab with the a before it, so it shrinks by way of aab and ab
    // to b. Yet a replacement that holds the searched text isn't searched again, or "." to ".."
    // would never end. An empty search changes nothing.
    for (const auto& [text, from, to, result] : {Row{"a-b-c", "-", "", "abc"}, Row{"aaab", "ab", "b", "b"},
                                                 Row{"a.b", ".", "..", "a..b"}, Row{"abc", "", "x", "abc"}}) {
        std::string changed = text;
        QzUtils::replaceAll(changed, from, to);
        EXPECT_EQ(changed, result) << text;
    }
    EXPECT_EQ(QzUtils::stringAddInt("P", 7, 3), "P007");
    // The sign counts towards the width of three.
    EXPECT_EQ(QzUtils::stringAddInt("P", -7, 3), "P-07");
    EXPECT_EQ(QzUtils::createFileName("a/", 12, 4), "a/0012.png");
    EXPECT_EQ(QzUtils::getFilePath("a/b/c.png"), "a/b/");
    EXPECT_EQ(QzUtils::getFilePath("c.png"), "");
    EXPECT_EQ(QzUtils::getFileName("a/b/c.png"), "c.png");
    EXPECT_EQ(QzUtils::getFileNameNo("a/12.png"), 12);
    // The number is only read after a slash; a bare file name gives -1.
    EXPECT_EQ(QzUtils::getFileNameNo("12.png"), -1);
    EXPECT_EQ(QzUtils::randomInt(0), 0);
}

TEST_F(Phone, ListsFolders)
{
    const std::string folder = QzUtils::getWritableFolderPath("a/b");
    EXPECT_TRUE(folder.ends_with("/a/b/"));
    // Relies on the folder having been made along with its path, since a stream creates files but
    // no folders.
    for (const char* name : {"b.txt", "C.txt", "a.txt", "a.png"}) std::ofstream(folder + name) << name;
    std::vector<std::string> files = {"z"};
    const std::string place = folder.substr(0, folder.size() - 1);
    QzUtils::getFolderFiles(place, files, ".txt", QzUtils::Order::Ascending);
    // What was found joins what the list already held, and the whole is in order by character
    // codes: capital C comes before a, and "z" has moved from first to last.
    EXPECT_THAT(files, ElementsAre(folder + "C.txt", folder + "a.txt", folder + "b.txt", "z"));
    EXPECT_EQ(android.last(28).text, place + "|.txt");

    EXPECT_TRUE(QzUtils::copyFile(folder + "a.txt", folder + "copy"));
    EXPECT_EQ(Files::get().readText(folder + "copy"), "a.txt");
    EXPECT_FALSE(QzUtils::copyFile(folder + "missing", folder + "copy"));
    EXPECT_EQ(QzUtils::deleteFile(folder + "copy"), 0);
    EXPECT_FALSE(QzUtils::fileExists(folder + "copy"));
}

TEST_F(Phone, KnowsItsScenesAndProducts)
{
    EXPECT_EQ(Common::getGameName(GameNumber::FreeDressRoom), "P013");
    EXPECT_EQ(Common::getGameName(GameNumber::RatingNewScene), "RatingNewScene");
    EXPECT_EQ(Common::getGameNumber("P013"), GameNumber::FreeDressRoom);
    EXPECT_EQ(Common::getGameNumber("Store"), GameNumber::DressStore);
    EXPECT_EQ(Common::getGameNumber(""), GameNumber::None);
    EXPECT_EQ(CommonTemplate::find("Google:THIS_APP_ID")->Value, settings().application.id);
    EXPECT_EQ(CommonTemplate::find("Google:NOTHING"), nullptr);

    // The store's own list takes the place of the packaged one.
    const ValueList products = {Value(ValueMap{{"productID", "gems"}, {"productPrice", 0.99}})};
    PropertyList::write(products, QzUtils::getCachesFolderPath("store") + "productInfo.plist");
    EXPECT_EQ(Common::getProductInfoArray(), products);
}

TEST_F(Phone, ChangesScenesThroughBlack)
{
    // Held by a Ref, so the old scene can't be freed and the comparison stays valid.
    const Ref<Scene> first = player.scene();
    auto* next = create<Scene>();
    QzUtils::showScene(next, 1);
    player.wait(0.4);
    EXPECT_EQ(player.scene(), first);
    player.wait(0.7);
    EXPECT_EQ(player.scene(), next);
}

TEST_F(Phone, CapturesTheScreen)
{
    auto* red = create<ColorLayer>(Color4{255, 0, 0, 255}, Size{100, 100});
    red->setPosition(50, 50);
    player.scene()->addChild(red);
    player.step();
    // With nothing captured yet there is nothing to save, and the path is empty.
    EXPECT_EQ(QzUtils::saveLastScreenShot(true), "");
    Texture* whole = QzUtils::captureScreen(player.scene(), false);
    ASSERT_TRUE(whole);
    EXPECT_EQ(whole->size(), View::get().visibleSize());

    Texture* part = QzUtils::captureScreen(player.scene(), {40, 40, 20, 20}, false);
    EXPECT_EQ(QzUtils::getLastScreenShotTexture(), part);
    EXPECT_EQ(part->size(), (Size{20, 20}));
    Image* picture = QzUtils::getLastScreenShotImage();
    // The cut begins at 40 and the red at 50, so column 15 lies at 55, inside, and column 5 at 45,
    // outside. Row 5 is red too because rows count from the top: it lies near 55, not 45.
    EXPECT_EQ(picture->pixel(15, 5)[0], 255);
    EXPECT_EQ(picture->pixel(5, 5)[0], 0);
    EXPECT_EQ(player.scene()->position(), Vec2());

    const std::string saved = QzUtils::saveLastScreenShot(true);
    EXPECT_TRUE(saved.ends_with("screenshot.jpg"));
    EXPECT_TRUE(QzUtils::saveLastScreenShotToSystemAlbum("My/Pics", false));
    const std::string inAlbum = android.last(17).text;
    // The slash is dropped from the name, so it can't lead into another folder.
    EXPECT_TRUE(inAlbum.starts_with(android.albumFolder() + "MyPics20"));
    EXPECT_TRUE(Files::get().exists(inAlbum));
    EXPECT_EQ(android.count(34), 1);

    android.setAnswer(5, "/no/such/folder");
    EXPECT_FALSE(QzUtils::saveLastScreenShotToSystemAlbum("a", false));
    android.setAnswer(5, "");
    EXPECT_FALSE(QzUtils::saveLastScreenShotToSystemAlbum("a", false));
    // Both saves failed, one with a folder that doesn't exist and one with none named, so Android
    // wasn't told of a picture: the count is still that of the first save.
    EXPECT_EQ(android.count(17), 1);

    // A picture from a file is turned into what the new file says.
    QzUtils::captureScreenFromFile(inAlbum);
    // A picture taken from a file isn't held as an image, yet it can be saved.
    EXPECT_EQ(QzUtils::getLastScreenShotImage(), nullptr);
    const std::string converted = QzUtils::saveLastScreenShot(true);
    EXPECT_EQ(Files::get().readRaw(converted).at(0), 0xff) << "a JPEG";
    QzUtils::releaseLastScreenShot();
    EXPECT_EQ(QzUtils::getLastScreenShotTexture(), nullptr);
}

TEST_F(Phone, MovesNodesAlongDrawnPaths)
{
    const std::string file = Files::get().writablePath() + "path.plist";
    // Each point is its place, the handle on the way in and the handle on the way out. The handles
    // of the first curve lie at thirds of the line, so a node moves along it evenly.
    PropertyList::write(ValueMap{{"points", ValueList{"{0,0}|{0,0}|{33.33,0}", "{100,0}|{66.67,0}|{100,30}",
                                                      "{100,100}|{100,70}|{100,100}"}},
                                 {"curves", ValueList{"0,1", "0,1,2", "0", "7"}}},
                        file);
    const auto points = QzUtils::readBezierPonitsFromPlist(file, 10, 10);
    ASSERT_EQ(points.size(), 4u);
    EXPECT_EQ(points[0].size(), 10u); // nine on the way and the end
    // The first nine points are a ninth of the curve apart, beginning at its start: 100 / 9 =
    // 11.1.
    EXPECT_NEAR(points[0][1].x, 11.1f, 0.1f);
    EXPECT_EQ(points[0].back(), Vec2(100, 0));
    // One point makes no curve. Its entry stays in the result, empty, so that indexes keep
    // matching the file.
    EXPECT_THAT(points[2], IsEmpty());

    auto* node = create<Node>();
    player.scene()->addChild(node);
    for (const bool closed : {false, true}) {
        node->runAction(QzUtils::readBezierActionPlist(file, 1, closed).at(1));
        player.wait(1);
        // The middle point is passed after one second, also in the second round, where the node
        // sets out from 100,100: the path is absolute, not relative to the node.
        EXPECT_NEAR(node->position().distance({100, 0}), 0, 3);
        player.wait(1.1);
        // A closed path ends where it began, an open one at its last point.
        EXPECT_EQ(node->position(), closed ? Vec2(0, 0) : Vec2(100, 100));
    }
}
