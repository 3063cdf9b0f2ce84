/*
 * Plays the game as a person would, but in simulated time: the clock is manual and moves on by one
 * interval per frame, so waiting means running frames. Touches and keys go in through the engine's
 * input, and what is on stage is found by walking the running scene's tree. The constructor
 * prepares clock, screen, an own folder and an empty scene; start() then launches an application.
 * The destructor shuts all down and turns certain log lines into test failures.
 */
#include "tests/support/Player.h"

#include "Classes/common/scene/Screen.h"
#include "engine/core/Background.h"
#include "engine/core/Clock.h"
#include "engine/core/Director.h"
#include "engine/core/Log.h"
#include "engine/core/Touch.h"
#include "engine/data/Files.h"
#include "engine/data/UserDefaults.h"
#include "engine/graphics/DeferredImage.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/View.h"
#include "engine/platform/Window.h"
#include "engine/text/Keyboard.h"
#include "engine/text/Label.h"
#include "engine/text/TextEntry.h"
#include "tests/support/Flaws.h"
#include "tests/support/Wish.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <optional>

#include <unistd.h>

using namespace engine;

namespace {

constexpr Size Design{768, 1363};
constexpr int TapFrames = 4;

// Decoding took a third of the time, and few screens are ever drawn.
const bool decodesOnlyWhatIsSeen = (DeferredImage::setDecodingAhead(false), true);

// SCREEN=wide or SCREEN=tall puts another screen in the place of the usual one, to look at the pictures there, which go
// into a folder of that name. A test that taps at fixed places may fail.
std::string otherScreen() { return wishedWord("SCREEN", {"wide", "tall"}).value_or(""); }

// One for all players of a process: a graphics context is slow to make.
Window* window()
{
    // Released from its owner on purpose, so it stays open until the process ends. It can be null,
    // which is why the users check it.
    static Window* opened = Window::open({"", Design, true}).release();
    return opened;
}

// Calls for each node that can be seen, from back to front.
void forEachVisible(Node* node, const std::function<void(Node*)>& visit)
{
    // A hidden node hides all below it. Being covered or off the screen doesn't count as hidden.
    if (!node || !node->isVisible()) return;
    bool drawn = false;
    for (const Ref<Node>& child : node->children()) {
        // Children with a negative order lie behind their parent. With children at -1, 0 and 2 the
        // visits are: child -1, the node itself, child 0, child 2. If no child has an order of 0
        // or more, the node comes after the loop.
        if (child->zOrder() >= 0 && !std::exchange(drawn, true)) visit(node);
        forEachVisible(child, visit);
    }
    if (!drawn) visit(node);
}

HasText* textOf(Node* node)
{
    // The node itself comes first, then the object attached to it, then the children in depth.
    // Hidden children are searched too.
    if (auto* text = dynamic_cast<HasText*>(node)) return text;
    if (auto* text = dynamic_cast<HasText*>(node->userObject())) return text;
    for (const Ref<Node>& child : node->children())
        if (HasText* text = textOf(child)) return text;
    return nullptr;
}

// What one sees of it: a plain layer is as large as what lies on it.
Rect areaOf(const Node* node)
{
    // Two visible children spanning 0 to 100 and 300 to 400 give a layer from 0 to 400, whose
    // middle is 200. A layer without visible children falls back on its own content size, as other
    // nodes use theirs.
    std::optional<Rect> area;
    if (dynamic_cast<const Layer*>(node) && !dynamic_cast<const ColorLayer*>(node))
        for (const Ref<Node>& child : node->children())
            if (child->isVisible()) area = area ? area->united(areaOf(child)) : areaOf(child);
    return area.value_or(node->toWorldTransform().apply(Rect({}, node->contentSize())));
}

// The built package, and a folder for what the player leaves behind.
void useFolders(const std::string& own)
{
    // Relative to the working directory, and set just once per process.
    if (Files::get().packageRoot().empty())
        Files::get().setPackageRoot(std::filesystem::absolute("build/package").string());
    Files::get().setWritablePath(own);
    // After the path is set, so that the stored values come from the new folder and not from the
    // previous player's.
    UserDefaults::reload();
}

} // namespace

// The process number keeps tests that run side by side apart. Players of one process share the
// name, one after another.
Player::Player(Size pixels) : folder_(std::filesystem::temp_directory_path() / ("player-" + std::to_string(getpid())))
{
    // A test that asks for a size of its own keeps it.
    if (pixels == Design && !otherScreen().empty())
        pixels = otherScreen() == "wide" ? Size{1022, 1363} : Size{768, 1792};
    // Time goes on from test to test: much remembers when it last happened, such as a tap.
    if (!Clock::isManual()) Clock::useManual();
    Clock::advance(1);
    if (window() && View::get().frameSize() != pixels) window()->resize(pixels);
    View::get().setFrameSize(pixels);
    // The side that would otherwise be cut is the one that is fixed. For 1022 x 1363 the result is
    // about 1024, less than 1363, so the height is fixed; for 768 x 1792 it is 1792, so the width
    // is.
    View::get().setDesignSize(Design, pixels.height / pixels.width * Design.width < Design.height
                                          ? DesignPolicy::FixedHeight
                                          : DesignPolicy::FixedWidth);
    useFolders(folder_);
    Log::clearRecent();
    setDrawing(false);
    Director::get().startLoop();
    // Even without an application there is a running scene to search.
    Director::get().replaceScene(create<Scene>());
    step(2);
}

Player::~Player()
{
    // Comes first, so that lines logged during the shutdown are still checked and the folder is no
    // longer in use when it is removed.
    stop();
    for (const Log::Line& line : Log::recent())
        if (line.tag == Screen::LogTag || line.tag == Event::LogTag ||
            (hasPlayed_ && line.text.starts_with("no text: ")))
            ADD_FAILURE() << line.text;
    std::filesystem::remove_all(folder_);
}

void Player::start(std::unique_ptr<Application> application)
{
    application_ = std::move(application);
    hasPlayed_ = true;
    useFolders(folder_); // it may have brought file utilities of its own
    if (!application_->launched()) fail("the application doesn't launch");
    step(2);
}

void Player::stop()
{
    // Background work ends before the stage is taken down, and the application goes last, so that
    // neither of them has to do without it.
    Background::waitUntilIdle();
    Director::get().shutDown();
    application_ = nullptr;
}

// --- time ---

void Player::step(int frames)
{
    for (; frames > 0; --frames) {
        // Waiting before each frame lets finished work show up at the same frame however fast the
        // machine is. While a reply is held back this wait might not end; stepOn() does without
        // it.
        Background::waitUntilIdle();
        stepOn();
    }
}

void Player::stepOn(int frames)
{
    const float interval = Director::get().frameInterval();
    for (; frames > 0; --frames) {
        Clock::advance(interval);
        if (window()) window()->handleEvents();
        Director::get().frame(interval);
        // A driver may keep all that was drawn until somebody wants to see it.
        if (drawing_ && window()) window()->show();
    }
}

// Rounded up to whole frames: 0.05 seconds at an interval of 0.02 are 3 frames. The seconds are
// those of the game.
void Player::wait(double seconds) { step(static_cast<int>(std::ceil(seconds / Director::get().frameInterval()))); }

bool Player::waitUntil(const std::function<bool()>& condition, double atMost)
{
    // The condition is asked before each frame and once more after the last, so with a limit of 0
    // it is still asked once.
    for (double waited = 0; waited < atMost; waited += Director::get().frameInterval()) {
        if (condition()) return true;
        step();
    }
    return condition();
}

void Player::setDrawing(bool on)
{
    // Two switches: this one decides whether the window shows the frames, the Director's whether
    // they are drawn.
    drawing_ = on;
    Director::get().setDrawing(on);
}

// --- looking ---

Scene* Player::scene() const { return Director::get().runningScene(); }

Node* Player::find(const std::string& name) const
{
    Node* found = nullptr;
    forEachVisible(scene(), [&](Node* node) {
        // Later visits lie further in front, so of several nodes with one name the frontmost
        // stays.
        if (node->name() == name) found = node;
    });
    return found;
}

Node* Player::waitFor(const std::string& name, double atMost)
{
    waitUntil([&] { return find(name) != nullptr; }, atMost);
    Node* found = find(name);
    // The failure doesn't end the test, so callers have to expect null.
    if (!found) fail("nothing named " + name);
    return found;
}

std::string Player::read(const std::string& name) const
{
    Node* node = find(name);
    const HasText* text = node ? textOf(node) : nullptr;
    if (!text) fail("no text named " + name);
    return text ? text->text() : "";
}

std::vector<std::string> Player::texts() const
{
    std::vector<std::string> all;
    forEachVisible(scene(), [&](Node* node) {
        // Here the node itself must have the text; unlike read(), this doesn't look at attached
        // objects.
        if (const auto* text = dynamic_cast<HasText*>(node); text && !text->text().empty()) all.push_back(text->text());
    });
    return all;
}

bool Player::sees(const std::string& text) const
{
    // A part of one text is enough, but words spread over two nodes are not found together.
    return std::ranges::any_of(texts(),
                               [&](const std::string& shown) { return shown.find(text) != std::string::npos; });
}

bool Player::seesSoon(const std::string& text, double atMost)
{
    return waitUntil([&] { return sees(text); }, atMost);
}

static Image* screen()
{
    // Usual frames aren't drawn, so one is drawn now. The image is measured in pixels of the
    // frame, not in design units.
    Director::get().drawScene();
    const Size pixels = View::get().frameSize();
    Image* image = create<Image>(static_cast<int>(pixels.width), static_cast<int>(pixels.height));
    Renderer::get().read(image);
    return image;
}

void Player::takePicture(const std::string& name)
{
    const std::filesystem::path file = std::filesystem::path("build/pictures") / otherScreen() / (name + ".png");
    std::filesystem::create_directories(file.parent_path());
    if (!screen()->save(file, true)) fail("no picture can be written to " + file.string());
    // Each picture is also a check: what flawsOf() finds on stage fails the test, even though the
    // file has been written.
    for (const std::string& flaw : flawsOf(scene())) ADD_FAILURE() << "picture " << name << ", " << flaw;
}

Color4 Player::colorAt(Vec2 point)
{
    const View& view = View::get();
    // Points count upwards from the bottom, rows of the image downwards from the top. At a height
    // of 1363 and one pixel per unit, y = 1000 is row 363.
    const Vec2 pixel{point.x * view.pixelsPerUnitX(), (view.windowSize().height - point.y) * view.pixelsPerUnitY()};
    const unsigned char* color = screen()->pixel(static_cast<int>(pixel.x), static_cast<int>(pixel.y));
    return {color[0], color[1], color[2], color[3]};
}

// --- doing ---

Vec2 Player::middleOf(const Node* node) { return areaOf(node).center(); }

void Player::tap(const std::string& name)
{
    if (Node* node = waitFor(name)) tap(node);
}

// The node must not be null; the versions that take a name check this themselves.
void Player::tap(Node* node) { tap(middleOf(node)); }

// The finger stays down for a few frames, so that the game can notice the touch before it ends.
void Player::tap(Vec2 point) { press(point, TapFrames * Director::get().frameInterval()); }

void Player::press(const std::string& name, double seconds)
{
    if (Node* node = waitFor(name)) press(middleOf(node), seconds);
}

void Player::press(Vec2 point, double seconds)
{
    putFingerOn(point);
    wait(seconds);
    Input::get().touchEnded(0, point);
    // One more frame lets the game react to the lifted finger before the test looks.
    step();
}

// A new scene takes a moment until it feels fingers.
void Player::putFingerOn(Vec2 point)
{
    // At most half a second; after that the finger goes down even if touches are still blocked.
    waitUntil([] { return !Input::get().touchesBlocked(); }, 0.5);
    Input::get().touchBegan(0, point);
}

void Player::drag(Vec2 from, Vec2 to, double seconds)
{
    putFingerOn(from);
    step();
    // At 0.02 seconds a frame, 0.05 seconds make 2 moves, to the halfway point and to the end. At
    // least one is made, so even a drag of 0 seconds reaches its goal.
    const int steps = std::max(1, static_cast<int>(seconds / Director::get().frameInterval()));
    for (int i = 1; i <= steps; ++i) {
        Input::get().touchMoved(0, from + (to - from) * (static_cast<float>(i) / static_cast<float>(steps)));
        step();
    }
    Input::get().touchEnded(0, to);
    step();
}

void Player::drag(const std::string& name, Vec2 by, double seconds)
{
    if (Node* node = waitFor(name)) drag(middleOf(node), middleOf(node) + by, seconds);
}

void Player::type(const std::string& text)
{
    if (!waitUntil([] { return Keyboard::user() != nullptr; }, 1)) return fail("nobody to type to");
    // An open text entry takes precedence over the keyboard's user, who exists in both cases.
    if (TextEntry::current())
        TextEntry::finish(text);
    else
        Keyboard::user()->insertText(text);
    step(2);
}

void Player::pressBack()
{
    // As on a phone, the first press closes the keyboard, and the game gets the key only when none
    // is open.
    if (KeyboardUser* user = Keyboard::user())
        user->dismiss();
    else
        Input::get().keyReleased(KeyListener::Back);
    step();
}

void Player::fail(const std::string& what) const
{
    // Names and texts on stage go into the message, so that one can tell from the log where the
    // player was.
    std::string message = what + "\non stage:";
    forEachVisible(scene(), [&](Node* node) {
        if (!node->name().empty()) message += " " + node->name();
    });
    message += "\ntexts:";
    for (const std::string& text : texts()) message += " \"" + text + "\"";
    ADD_FAILURE() << message;
}
