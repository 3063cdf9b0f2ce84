/*
 * Builds layouts from JSON, in files or written in the tests, and checks their nodes, touches,
 * timelines, preloading and skeletons. The Layouts fixture points the file system at a test
 * package; open loads a file from it, and with wraps a few nodes in a root and builds them
 * directly. Both put the layout in the player's scene, so that waiting moves its animations.
 * Preloading empties the caches first and counts notifications to know when the work is done, and
 * Skeletons adds one animated figure to the scene.
 */
#include "engine/core/Events.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "engine/nodes/TileMap.h"
#include "framework/layouts/QzActionTimeline.h"
#include "framework/layouts/QzLayerJson1x.h"
#include "framework/layouts/QzLayerJson2x.h"
#include "framework/layouts/QzLayerJsonPreload.h"
#include "framework/lists/QzScrollLayer.h"
#include "framework/nodes/QzSkeletonAnimation.h"
#include "framework/nodes/QzSkeletonDataCache.h"
#include "tests/framework/Stage.h"
#include "tests/support/Canvas.h"
#include "tests/support/TestPackage.h"

using testing::ElementsAre;

namespace {

class Layouts : public Stage {
protected:
    Layouts() { Files::get().setPackageRoot(testPackage()); }

    template <class T = QzLayerJson>
    T* open(const std::string& file)
    {
        // Null both when the file can't be built and when the layout is of another class than the
        // test asked for, so callers that go on with it should check.
        auto* layout = dynamic_cast<T*>(QzLayerJson::create(file));
        EXPECT_TRUE(layout) << file;
        if (layout) player.scene()->addChild(layout);
        return layout;
    }
    // A layout of the newer format with these nodes in its root.
    QzLayerJson* with(const std::string& children, const std::string& animation = R"("Animation": {})")
    {
        // The animation text goes in beside ObjectData and not inside it. It may therefore bring
        // further keys of that level, as the timeline tests do with AnimationList.
        const auto root = Json::parse(R"({"Content": {"Content": {"ObjectData": {"ctype": "LayerObjectData",
            "Name": "root", "Size": {"X": 400, "Y": 300}, "Children": [)" +
                                      children + "]}, " + animation + "}}}");
        EXPECT_TRUE(root);
        auto* layout = create<QzLayerJson2x>();
        EXPECT_TRUE(layout->initFromJson(root.get(), "own.json"));
        player.scene()->addChild(layout);
        return layout;
    }
};

TEST_F(Layouts, FindNodesByName)
{
    QzLayerJson* layout = with(R"(
        {"ctype": "PanelObjectData", "Name": "twice", "Tag": 1, "Children": [
            {"ctype": "SpriteObjectData", "Name": "inner"}]},
        {"ctype": "NobodyKnows", "Name": "unknown", "Children": [{"ctype": "PanelObjectData", "Name": "lost"}]},
        {"ctype": "SpriteObjectData", "Name": "hint", "EditorOnly": true},
        {"ctype": "SpriteObjectData", "Name": "place", "LayoutOnly": true},
        {"ctype": "ButtonObjectData", "Name": "twice", "Tag": 2})");
    // Counted are the panel, the sprite inside it, the place and the button, in this order, a
    // parent before its children. The unknown type is dropped with its child, and so is the node
    // for the editor.
    EXPECT_EQ(layout->getSubNodeCount(), 4);
    // Two nodes share this name. The search gives the first, and the second can be reached by its
    // index.
    EXPECT_EQ(layout->getSubNode("twice")->tag(), 1);
    EXPECT_EQ(layout->getSubNodeByIndex(3)->tag(), 2);
    for (const char* missing : {"unknown", "lost", "hint", "Inner"}) EXPECT_FALSE(layout->getSubNode(missing));
    EXPECT_FALSE(layout->getSubNodeByIndex(-1));
    EXPECT_FALSE(layout->getSubNodeByIndex(4));
    EXPECT_FALSE(layout->getSubBase("place")) << "a bare place takes no touches";
    // The node exists, but it is a sprite and no button, so the typed getter gives null.
    EXPECT_FALSE(layout->getSubButton("inner"));
    // The order is ten times the index, counted through the whole layout: panel 0, inner 10, place
    // 20, button 30.
    EXPECT_EQ(layout->getSubNodeByIndex(2)->zOrder(), 20) << "skipped nodes take no order";
    EXPECT_EQ(layout->getSubNodeByIndex(3)->zOrder(), 30);

    Node* old = layout->getSubNode("inner");
    old->setScale(3);
    QzSprite* other = QzSprite::create();
    layout->replaceSubNode("inner", other, true);
    // The newcomer had neither name, scale nor order of its own set. It takes over those of the
    // node it replaces, so later searches and the drawing order still hold.
    EXPECT_EQ(layout->getSubNode("inner"), other);
    EXPECT_EQ(other->name(), "inner");
    EXPECT_EQ(other->scale(), 3);
    EXPECT_EQ(other->zOrder(), 10);
    layout->removeSubNode("twice");
    // With the first of the two gone, the same name now leads to the second.
    EXPECT_EQ(layout->getSubNode("twice")->tag(), 2);
    EXPECT_FALSE(QzLayerJson::create("no such.json"));
}

TEST_F(Layouts, ThatCanNotBeBuiltDoNotHoldUpTheGame)
{
    // The path must be known before the cases are written, since one of them names this very file
    // as its child. The loop overwrites the file for each case.
    const std::string file = Files::get().writablePath() + "own.json";
    const struct {
        const char* what;
        std::string root, animation;
        bool isBuilt;
    } cases[] = {
        {"a sprite as the root", R"("ctype": "SpriteObjectData", "FileData": {"Path": "test/star.png"})", "", false},
        {"nested in itself",
         R"("Children": [{"ctype": "ProjectNodeObjectData", "FileData": {"Path": ")" + file + R"("}}])", "", true},
        {"an early frame", R"("Children": [{"ctype": "PanelObjectData", "ActionTag": 1}])",
         R"("Duration": 9, "Timelines": [{"ActionTag": 1, "Property": "Position", "Frames": [
            {"FrameIndex":-2147483648}, {"FrameIndex": 9}]}])",
         true},
    };
    auto* preload = QzLayerJsonPreload::getInstance();
    for (const auto& [what, root, animation, isBuilt] : cases) {
        Files::get().writeText(
            R"({"Content": {"Content": {"ObjectData": {)" + root + R"(}, "Animation": {)" + animation + "}}}}", file);
        preload->asyncPreload(file);
        player.wait(0.5);
        // A layout that can't be built must still leave the list of tasks, or whoever waits for
        // the count to reach zero would wait for good.
        EXPECT_EQ(preload->getTaskCount(), 0) << what;
        EXPECT_EQ(QzLayerJson::create(file) != nullptr, isBuilt) << what;
    }
}

TEST_F(Layouts, ShowTiledMaps)
{
    const std::string folder = Files::get().writablePath();
    // Two tiles of 2 x 2 side by side: the first is rg over bw, so that a turn or a mirroring
    // shows, the second is white.
    ASSERT_TRUE(Canvas::image("rgww\nbwww")->save(folder + "tiles.png"));
    const auto mapOf = [&](const std::string& layers) {
        Files::get().writeText(R"(<map orientation="orthogonal" width="2" height="2" tilewidth="2" tileheight="2">
            <tileset firstgid="1" tilewidth="2" tileheight="2"><image source="tiles.png"/></tileset>)" +
                                   layers + "</map>",
                               folder + "garden.tmx");
        // The map file is rewritten and loaded anew for each call. A map that can't be read leaves
        // no such node, and the result is null.
        return with(R"({"ctype": "GameMapObjectData", "Name": "map", "FileData": {"Path": ")" + folder +
                    R"(garden.tmx"}})")
            ->getSub<TileMap>("map");
    };
    // As it is, mirrored, turned clockwise, and an empty cell that the layer behind shows through.
    TileMap* map = mapOf(R"(<layer name="ground"><data><tile/><tile/><tile/><tile gid="2"/></data></layer>
        <layer name="beds"><data encoding="csv">1,2147483649,
            2684354561,0</data></layer>
        <layer name="snow" visible="0"><data encoding="csv">2,2,2,2</data></layer>)");
    ASSERT_TRUE(map);
    // The top bits of a tile number turn it. 2147483649 is tile 1 with bit 31, mirrored to gr over
    // wb; 2684354561 has bits 31 and 29, a clockwise turn to br over wg. The 0 lets the white of
    // the ground through. The hidden layer would have made it all white.
    EXPECT_EQ(Canvas(4, 4).draw(map).rows(), "rggr\nbwwb\nbrww\nwgww");
    // Tile data in this encoding isn't read, so the map is refused and not shown half empty.
    EXPECT_FALSE(mapOf(R"(<layer><data encoding="base64">AQAAAA==</data></layer>)"));
}

TEST_F(Layouts, ListsBeginAtTheirTop)
{
    const QzLayerJson* layout = with(R"({"ctype": "ListViewObjectData", "Name": "list", "DirectionType": "Vertical",
        "Size": {"X": 100, "Y": 100}, "Children": [
            {"ctype": "PanelObjectData", "Name": "first", "Position": {"Y": 120}, "Size": {"X": 100, "Y": 60}},
            {"ctype": "PanelObjectData", "Name": "second", "Position": {"Y": 60}, "Size": {"X": 100, "Y": 60}}]})");
    // The window is 100 high and the two rows need 120. The first ends at the upper edge and
    // reaches down to 40; the second goes from there to -20, partly out of sight.
    EXPECT_EQ(layout->getSubNode("first")->boundingBox().top(), 100);
    EXPECT_EQ(layout->getSubNode("second")->boundingBox().top(), 40);
}

TEST_F(Layouts, KeepTwoDecimals)
{
    // Numbers such as 0.58 have no exact binary form: 0.58 * 100 is a little under 58 in double
    // precision, and plain cutting would make it 0.57. The comparison is exact, so such a slip
    // would show.
    for (const std::string value : {"0.58", "1.05", "1.14", "2.1", "-0.29", "1363.57"}) {
        const QzLayerJson* layout =
            with(R"({"ctype": "PanelObjectData", "Name": "panel", "Position": {"X": )" + value + "}}");
        EXPECT_EQ(layout->getSubNode("panel")->x(), std::stof(value));
    }
}

TEST_F(Layouts, ReadValuesAsTheEditorWritesThem)
{
    QzLayerJson* layout = with(R"(
        {"ctype": "PanelObjectData", "Name": "panel", "Position": {"X": 12.349, "Y": -0.129}, "RotationSkewX": 30,
         "RotationSkewY": 30.2, "Size": {"X": 60, "Y": 40}, "CallBackName": "", "UserData": "12"},
        {"ctype": "PanelObjectData", "name": "skewed", "scale": {"scalex": 2}, "RotationSkewX": 30,
         "RotationSkewY": 30.25, "AnchorPoint": {"ScaleX": 0.5}, "CallBackName": null},
        {"ctype": "TextObjectData", "Name": "text", "CColor": {"R": 10, "G": 20, "B": 30}, "LabelText": "Hello",
         "FontSize": 30, "VisibleForFrame": 1})");
    const QzLayer *panel = layout->getSubLayer("panel"), *skewed = layout->getSubLayer("skewed");
    // Further decimals are cut off and not rounded, towards zero on both sides: 12.349 becomes
    // 12.34 and -0.129 becomes -0.12.
    EXPECT_EQ(panel->position(), (Vec2{12.34f, -0.12f}));
    // The two skews differ by just 0.2, and the second is taken to equal the first. A difference
    // of 0.25, as in the other panel, is kept.
    EXPECT_EQ(panel->rotationSkewY(), 30);
    EXPECT_EQ(panel->anchor(), Vec2());
    EXPECT_EQ(panel->scale(), 1);
    EXPECT_EQ(panel->tag(), -1);
    EXPECT_TRUE(panel->isClickAble());
    EXPECT_EQ(panel->getCustomizeTouchRect(), (Rect{0, 0, 60, 40}));
    EXPECT_EQ(skewed->rotationSkewY(), 30.25f);
    // This goes for the keys of the file, here name and scalex. Names of nodes are compared
    // exactly, as the search for "Inner" in another test shows.
    EXPECT_EQ(skewed->scaleX(), 2) << "letter case doesn't matter";
    EXPECT_FALSE(skewed->ignoresAnchor());
    EXPECT_FALSE(skewed->isClickAble());
    const Label* text = layout->getSubLabel("text");
    // The colour of the file goes to the letters, while the colour of the node stays white and
    // doesn't tint them a second time.
    EXPECT_EQ(text->textColor(), (Color4{10, 20, 30, 255}));
    EXPECT_EQ(text->color(), White);
    EXPECT_FALSE(text->isVisible()) << "only the word true is true";
}

TEST_F(Layouts, TheirPartsReactToFingers)
{
    auto* layout = open("test/kinds.json");
    layout->playAnimation("appear", true, false);
    // Gives the appearing animation time to end, so that the parts are in their places when they
    // are tapped.
    player.wait(1.1);
    layout->setSubNodeOnClick("ok", note("ok"));
    layout->setSubNodeOnClick("frame", note("frame"), 0);
    // Setting a callback on a name that isn't there is answered with false and does no harm.
    EXPECT_FALSE(layout->setSubNodeOnClick("nobody", note("nobody")));
    EXPECT_FALSE(layout->getSubBase("frame")->getClickEffect());
    for (const char* name : {"ok", "frame"}) player.tap(name);
    EXPECT_THAT(taken(), ElementsAre("ok", "frame"));

    QzScrollLayer* rows = layout->getSubScrollLayer("rows");
    ASSERT_EQ(rows->getItemCount(), 3);
    EXPECT_EQ(rows->getItem(0)->getContentNode()->name(), "row_a");
    const Vec2 place = rows->position();
    player.drag(Vec2{200, 200}, {200, 240});
    // The finger moves up by 40. The list follows it upwards and stays where it is sideways.
    EXPECT_GT(rows->position().y, place.y);
    EXPECT_EQ(rows->position().x, place.x);

    QzScrollLayer* pages = layout->getSubScrollLayer("pages");
    EXPECT_TRUE(pages->isPageMode);
    player.drag(Vec2{650, 200}, {500, 200});
    player.wait(0.5);
    EXPECT_EQ(pages->getCurrentPage(), 1);
    // A drag of 150 to the left is enough to turn the page, which then slides on to its full width
    // of 330.
    EXPECT_EQ(pages->position().x, 400 - 330);
}

// --- timelines ---

constexpr char Animated[] = R"({"ctype": "PanelObjectData", "Name": "a", "ActionTag": 5},
                               {"ctype": "SpriteObjectData", "Name": "b", "LayoutOnly": true, "ActionTag": 6})";
// Half speed makes 30 frames a second: "go" has 60 frames and takes 2 seconds, the whole 120 take
// 4. The alpha of 0 doesn't blend into the next but holds until frame 30. The name "go" appears
// twice on purpose of the tests below, which expect the first range.
constexpr char Animation[] = R"("Animation": {"Duration": 120, "Speed": 0.5, "Timelines": [
        {"ActionTag": 5, "Property": "Position", "Frames": [{"FrameIndex": 0, "X": 10}, {"FrameIndex": 60, "X": 70},
            {"FrameIndex": 120, "X": 10}]},
        {"ActionTag": 6, "Property": "Alpha", "Frames": [{"FrameIndex": 0, "Value": 0, "Tween": false},
            {"FrameIndex": 30, "Value": 200}]},
        {"ActionTag": 5, "Property": "FrameEvent", "Frames": [{"FrameIndex": 90, "Value": "late"}]}]},
    "AnimationList": [{"Name": "go", "StartIndex": 0, "EndIndex": 60}, {"Name": "back", "StartIndex": 60, "EndIndex": 120},
        {"Name": "go", "StartIndex": 7, "EndIndex": 8}])";

TEST_F(Layouts, PlayTheNamedRangesOfTheirTimeline)
{
    QzLayerJson* layout = with(Animated, Animation);
    const Node *a = layout->getSubNode("a"), *b = layout->getSubNode("b");
    EXPECT_EQ(a->x(), 10);
    EXPECT_EQ(b->opacity(), 0) << "frame 0 is applied when the layout is built";
    EXPECT_FLOAT_EQ(layout->getAnimationDuration("go"), 2);
    EXPECT_FLOAT_EQ(layout->getAnimationDuration(""), 4);
    EXPECT_EQ(layout->getAnimationDuration("none"), 0);

    int ready = 0;
    layout->playAnimation("go", true, false, nullptr, [&](QzActionTimeline* timeline) {
        ++ready;
        EXPECT_FALSE(timeline->isPlaying());
    });
    // The callback has come before playAnimation returned, while the timeline wasn't playing yet.
    // This is the moment to change it before it starts.
    EXPECT_EQ(ready, 1);
    player.wait(1);
    // One second is frame 30, halfway from 10 to 70.
    EXPECT_NEAR(a->x(), 40, 1.5f);
    player.wait(1.1);
    EXPECT_EQ(a->x(), 70);
    EXPECT_EQ(b->opacity(), 200);
    EXPECT_EQ(layout->runningActionCount(), 0) << "a play that is over leaves its node";

    layout->playAnimation("back", true, true)->setOnFrameEvent([this](const std::string& name) {
        notes.push_back(name);
    });
    player.wait(4.1);
    // The range lasts 2 seconds and the event lies at frame 90, its middle. Repeated, it comes
    // after 1 and 3 seconds, so twice in 4.1.
    EXPECT_THAT(taken(), ElementsAre("late", "late"));
    layout->stopAllAnimation();
    const float rest = a->x();
    player.wait(0.5);
    EXPECT_EQ(a->x(), rest);
    layout->playAnimation("", true, false, nullptr, [&](QzActionTimeline*) { ++ready; });
    EXPECT_EQ(ready, 1) << "without a name nobody is called";
}

TEST_F(Layouts, AnimateANodeThatIsNotTheirOwn)
{
    QzLayerJson* layout = with(Animated, Animation);
    QzSprite* guest = square({500, 20});
    layout->playAnimationRelative(guest, "go", false, false);
    // The positions of the timeline are added to the place of the guest: 500 + 10 at frame 0, and
    // 500 + 70 at frame 60. The node that the timeline was made for stays at 10.
    EXPECT_EQ(guest->x(), 510);
    player.wait(2.1);
    EXPECT_EQ(guest->position(), (Vec2{570, 20}));
    EXPECT_EQ(layout->getSubNode("a")->x(), 10);
    EXPECT_EQ(guest->runningActionCount(), 0);

    // In a range that doesn't touch them, other timelines leave their nodes alone.
    layout->getSubNode("b")->setOpacity(99);
    layout->playAnimationOnly("back", true, false);
    player.wait(2.1);
    // The alpha frames lie at 0 and 30, outside the range from 60 to 120, so the 99 set by hand
    // survives.
    EXPECT_EQ(layout->getSubNode("b")->opacity(), 99);
}

TEST_F(Layouts, ATimelinePlaysThatOfANestedLayout)
{
    auto* layout = open("test/kinds.json");
    const Node* inner = layout->getSubLayerJson("badge")->getSubNode("star");
    layout->playAllAnimation(true, false);
    player.wait(0.9);
    // The star belongs to the nested layout and is still at rest after 0.9 seconds. By 1.25 it is
    // about half turned, so the outer timeline has started the inner one in between.
    EXPECT_EQ(inner->rotationSkewX(), 0);
    player.wait(0.35);
    EXPECT_NEAR(inner->rotationSkewX(), 180, 30);
}

TEST_F(Layouts, SayHowAButtonWritesATitleThatComesLater)
{
    const QzLayerJson* layout = with(R"({"ctype": "ButtonObjectData", "Name": "ok", "FontSize": 30,
        "TextColor": {"R": 10, "G": 20, "B": 30}})");
    QzButton* button = layout->getSubButton("ok");
    // The file has no text, but the title exists, hidden, and already carries size and colour. A
    // later setTitle therefore needs no font.
    ASSERT_TRUE(button->getTitleControl());
    EXPECT_FALSE(button->getTitleControl()->isVisible());
    button->setTitle("Yes");
    EXPECT_TRUE(button->getTitleControl()->isVisible());
    EXPECT_EQ(button->getTitleControl()->systemFontSize(), 30);
    EXPECT_EQ(button->getTitleControl()->color(), Color3(10, 20, 30));
}

// --- the older format ---

TEST_F(Layouts, OfTheOlderFormatPlaceNodesByTheAnchorOfTheirParents)
{
    // Both files hold the same nodes at the same places. One takes its pictures from files, the
    // other from a sheet.
    for (const char* file : {"test/older.json", "test/older_sheet.json"}) {
        auto* layout = open<QzLayerJson1x>(file);
        ASSERT_TRUE(layout);
        EXPECT_EQ(layout->contentSize(), (Size{400, 300}));
        EXPECT_EQ(layout->getSubNodeCount(), 4);
        EXPECT_EQ(layout->getSubNode("panel")->position(), (Vec2{200, 150}));
        // Children are placed from the anchor of their parent in this format, so the position that
        // is read back differs in kind from that of the newer one.
        EXPECT_EQ(layout->getSubNode("left")->position(), (Vec2{50, 50}));
        EXPECT_GT(layout->getSubSprite("left")->contentSize().width, 0) << "a file, or a frame of a sheet";
        QzButton* button = layout->getSubButton("right");
        EXPECT_FALSE(button->getClickEffect()) << "it has another picture while it is pressed";
        const std::string normal = button->getSpriteFileName();
        button->setIsSelected(true);
        EXPECT_NE(button->getSpriteFileName(), normal);
        button->setIsSelected(false);
        EXPECT_EQ(button->getSpriteFileName(), normal);
        EXPECT_EQ(layout->getSubLabel("text")->text(), "Older");
    }
}

TEST_F(Layouts, OfTheOlderFormatPlayAnimationsByName)
{
    auto* layout = open<QzLayerJson1x>("test/older.json");
    ASSERT_TRUE(layout);
    EXPECT_FLOAT_EQ(layout->getAnimationDuration("slide"), 1.25f);
    EXPECT_FALSE(layout->isAnimationLoop("slide"));
    const Node* node = layout->getSubNode("left");
    // The second round must begin at the start again, though the first has left the node at 150.
    for (int round = 0; round < 2; ++round) {
        layout->playAnimation("slide", false, false, nullptr, {});
        EXPECT_TRUE(layout->isAnimationPlaying("slide"));
        player.wait(0.5);
        EXPECT_NEAR(node->x(), 100, 6);
        // 0.5 + 0.85 = 1.35 seconds, a little more than the 1.25 that the animation takes.
        player.wait(0.85);
        EXPECT_EQ(node->position(), (Vec2{150, 50}));
        EXPECT_EQ(node->opacity(), 128);
        EXPECT_FALSE(layout->isAnimationPlaying("slide"));
    }
    layout->playAnimation("unknown", true, false, nullptr, {});
    EXPECT_EQ(layout->getAnimationDuration("unknown"), 0);
}

// --- preloading ---

class Preloading : public Layouts {
protected:
    Preloading()
    {
        // What earlier tests have loaded would hide a preload that brings nothing, so both caches
        // start empty.
        TextureCache::get().removeAll();
        QzSkeletonDataCache::getInstance()->removeAllSkeletonData();
        for (const char* event : {"AsyncPreloadStartNotification", "AsyncPreloadCompleteNotification"}) {
            listeners.emplace_back(Events::get().on(event, [this, event](Event& happened) {
                const bool starts = std::string(event).find("Start") != std::string::npos;
                // Start adds one and completion takes one away, so zero means that nothing is
                // under way. It is zero before the first start as well, so finish makes sense just
                // after a preload has been asked for.
                open_ += starts ? 1 : -1;
                (starts ? started : completed) += 1;
                if (happened.valueOr<void*>(nullptr) == this) ++mine;
            }));
        }
    }
    ~Preloading() override
    {
        // The callbacks hold this fixture, and Events outlives it. Left in place, they would write
        // into a destroyed object.
        for (const Ref<EventListener>& listener : listeners) Events::get().remove(listener);
    }
    bool finish()
    {
        return player.waitUntil([this] { return open_ == 0; });
    }

    QzLayerJsonPreload* preload = QzLayerJsonPreload::getInstance();
    ObjectList<EventListener> listeners;
    int open_ = 0, started = 0, completed = 0, mine = 0;
};

TEST_F(Preloading, BringsAllThatALayoutNeeds)
{
    preload->asyncPreload("test/kinds.json", this, [this](const std::string& file, void* data) {
        EXPECT_EQ(data, this);
        notes.push_back(file);
    });
    // The start is told during the call itself, so finish can't mistake work that has yet to begin
    // for work that is over.
    EXPECT_EQ(started, 1);
    EXPECT_EQ(preload->getTaskCount(), 1);
    ASSERT_TRUE(finish());
    EXPECT_EQ(completed, 2) << "the layout and the one nested in it";
    // Two starts and two completions make four notifications. Two of them carry the pointer that
    // was handed in; the callback comes once, for the file that was asked for.
    EXPECT_EQ(mine, 2);
    EXPECT_THAT(taken(), ElementsAre("test/kinds.json"));
    EXPECT_EQ(preload->getTaskCount(), 0);
    for (const char* file : {"test/star.png", "test/frame.png", "test/figure.png"})
        EXPECT_TRUE(TextureCache::get().find(file)) << file;
    EXPECT_TRUE(QzSkeletonDataCache::getInstance()->getSkeletonData("test/figure.json"));
    const int textures = TextureCache::get().count();
    // With the pictures already cached, building the layout may add one texture at most. More
    // would mean that the preload has missed some.
    open("test/kinds.json")->removeFromParent();
    EXPECT_LE(TextureCache::get().count(), textures + 1) << "only the particles bring a picture of their own";
}

TEST_F(Preloading, CompletesWhateverIsMissing)
{
    preload->asyncPreload("no such.json");
    preload->asyncPreload("test/older.json");
    preload->asyncPreload("test/older_sheet.json");
    preload->asyncPreload("test/older.json");
    QzSkeletonDataCache::addSkeletonDataAsync("none.json", "none.atlas");
    QzSkeletonDataCache::addSkeletonDataAsync("test/figure.json", "test/figure.atlas", this,
                                              [this](const std::string& json, const std::string& atlas, void*) {
                                                  notes = {json, atlas};
                                              });
    ASSERT_TRUE(finish());
    // Six requests give six completions. The missing layout, the missing skeleton and the file
    // asked for twice all count, so somebody who waits for the balance is not left hanging.
    EXPECT_EQ(completed, 6);
    EXPECT_THAT(taken(), ElementsAre("test/figure.json", "test/figure.atlas"));
    EXPECT_TRUE(QzSkeletonDataCache::getInstance()->getSkeletonData("test/figure.json"));
    EXPECT_TRUE(TextureCache::get().find("test/sheet.png"));
}

// --- skeletons ---

class Skeletons : public Layouts {
protected:
    // Members are made after the base class, so the package root is set and the player exists when
    // this runs.
    QzSkeletonAnimation* figure = [this] {
        auto* made = QzSkeletonAnimation::createWithFile("test/figure");
        made->setPosition(200, 100);
        player.scene()->addChild(made);
        return made;
    }();
};

TEST_F(Skeletons, PlayForwardsAndBackwards)
{
    EXPECT_FALSE(figure->playAnimation("none", false));
    figure->playAnimation("walk", false);
    player.wait(1.1);
    EXPECT_TRUE(figure->isSkeletonAniCompleted(0));
    figure->stopAnimation(0);
    EXPECT_EQ(figure->getPlayingAnimationName(0), "");
    // Stopping clears the name of what is playing, but the track still remembers what it played
    // last.
    EXPECT_EQ(figure->getAnimationName(0), "walk");

    SkeletonPlay* play = figure->playAnimationReverse("walk", false);
    ASSERT_TRUE(play);
    // A reversed play starts at the end of the animation and its time counts down.
    const float end = play->time;
    player.wait(0.5);
    EXPECT_NEAR(play->time, end - 0.5f, 0.03f);
    play = figure->playAnimation("walk", true);
    player.wait(0.5);
    EXPECT_NEAR(play->time, 0.5f, 0.03f);
    figure->pauseAnimation(play);
    // A paused play can still be moved. It stays at 0.2 until it is resumed, and 0.3 seconds later
    // it has reached 0.5.
    figure->seekAnimation(play, 0.2f);
    player.wait(0.3);
    EXPECT_EQ(play->time, 0.2f);
    figure->resumeAnimation(play);
    player.wait(0.3);
    EXPECT_NEAR(play->time, 0.5f, 0.03f);
    EXPECT_TRUE(figure->isAnimationLoop(0));
    // Nothing has been played on this track. Asking for it is allowed and gives false.
    EXPECT_FALSE(figure->isAnimationLoop(7));
    EXPECT_EQ(figure->getAnimationEventTime("walk", "step"), 0.5f);
    EXPECT_EQ(figure->getEvent("step")->time, 0.5f);
    EXPECT_EQ(figure->getAnimationEventTime("walk", "jump"), -1);
}

TEST_F(Skeletons, TakeNodesAlong)
{
    auto* space = create<QzLayer>();
    // The hat gets another parent than the figure, with another origin. Its place must be carried
    // over through world coordinates and can't just be copied.
    space->setPosition(50, 0);
    player.scene()->addChild(space);
    figure->setScale(2);
    figure->setRotation(10);
    QzSprite *hat = square({}, space), *loose = square({});
    loose->removeFromParent();
    EXPECT_FALSE(figure->bindNodeToBone(hat, "tail", {}));
    EXPECT_TRUE(figure->bindNodeToBone(loose, "body", {}));
    EXPECT_TRUE(figure->bindNodeToBone(hat, "arm", {.offset = {0, 10}, .rotation = true, .scale = true}));
    player.step();
    // The offset is added in the space of the figure, before its scale and rotation. The 10 units
    // thus become 20 on the screen.
    const Vec2 expected = space->toNode(figure->toWorld(figure->getBonePosition("arm") + Vec2{0, 10}));
    EXPECT_NEAR(hat->x(), expected.x, 0.01f);
    EXPECT_NEAR(hat->y(), expected.y, 0.01f);
    EXPECT_NEAR(hat->rotation(), 10 - 20, 0.01f) << "the bone turns the other way";
    EXPECT_NEAR(hat->scaleX(), 2, 0.01f);

    figure->removeBindNode(hat);
    hat->setPosition(1, 1);
    player.step();
    // Once released, the hat keeps the place it was given.
    EXPECT_EQ(hat->position(), (Vec2{1, 1}));
    EXPECT_TRUE(figure->bindNodeToSlotAttachment(hat, "body", "", {}));
    EXPECT_FALSE(figure->bindNodeToSlotAttachment(hat, "nothing", "", {}));
    hat->removeFromParent();
    // The hat was still bound when it left its parent. The figure must get through its next steps
    // without it.
    player.step(2);
}

TEST_F(Skeletons, FadeSingleSlots)
{
    figure->slotFadeTo("arm", 1, 0);
    player.wait(0.5);
    // 80 percent of 255 is 204, and halfway down to 0 that leaves 102.
    EXPECT_NEAR(figure->getSlotOpacity("arm"), 102, 5) << "it began at 80 percent";
    figure->slotFadeIn("arm", 0.1f);
    player.wait(0.2);
    EXPECT_EQ(figure->getSlotOpacity("arm"), 255);
    figure->slotFadeOut("arm", 0);
    figure->slotFadeOut("nothing", 1);
    player.step(2);
    // A fade that takes no time changes nothing, and a slot that doesn't exist counts as fully
    // opaque.
    EXPECT_EQ(figure->getSlotOpacity("arm"), 255);
    EXPECT_EQ(figure->getSlotOpacity("nothing"), 255);
}

TEST_F(Skeletons, ShowOtherPicturesInTheirSlots)
{
    const Rect before = figure->getContentRectInNode();
    EXPECT_TRUE(figure->setSlotTexture("arm", "test/star.png"));
    EXPECT_FALSE(figure->setSlotTexture("arm", "no such.png"));
    EXPECT_EQ(figure->getContentRectInNode(), before) << "it takes the place of the former one";
    const auto info = figure->getSlotInfo("arm");
    ASSERT_TRUE(info);
    EXPECT_EQ(info->anchor, (Vec2{0.5f, 0.5f}));
    // The place is given in the space of the figure's parent: (200, 100) + (30, 80) = (230, 180).
    EXPECT_EQ(info->position, figure->position() + Vec2(30, 80));
    EXPECT_NEAR(info->rotation, 20, 0.01f);
    EXPECT_FALSE(figure->getSlotInfo("nothing"));

    EXPECT_FALSE(figure->setSlotAttachmentTexture("arm", "", create<Image>(1, 1))) << "too small for its place";
    EXPECT_TRUE(figure->setSlotAttachmentTexture("arm", "", create<Image>(200, 200)));
    EXPECT_TRUE(figure->setSlotAttachmentTexture("arm", "", nullptr));
    // No image is accepted for a slot that exists, but an unknown slot is refused even then.
    EXPECT_FALSE(figure->setSlotAttachmentTexture("nothing", "", nullptr));
}

TEST_F(Skeletons, ShareTheirDataWhileSomebodyNeedsIt)
{
    QzSkeletonDataCache* cache = QzSkeletonDataCache::getInstance();
    const QzBase* copy = figure->clone(false, false);
    // The clone points to the same data and makes no copy of its own.
    EXPECT_EQ(dynamic_cast<const QzSkeletonAnimation*>(copy)->data(), figure->data());
    cache->removeUnusedSkeletonData();
    // The figure still uses the data, so clearing out what is unused must leave it.
    EXPECT_TRUE(cache->getSkeletonData("test/figure.json"));
    figure->removeFromParent();
    // The clone was never put in the scene. After these steps neither it nor the figure may hold
    // the data any longer, or the cache would keep it.
    player.step(2);
    cache->removeUnusedSkeletonData();
    EXPECT_FALSE(cache->getSkeletonData("test/figure.json"));
}

} // namespace
