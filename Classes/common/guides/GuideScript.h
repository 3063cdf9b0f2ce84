#pragma once

#include "Classes/common/guides/GuideLayer.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/items/Owned.h"
#include "framework/nodes/ZvModalDialog.h"

#include <functional>
#include <optional>
#include <string_view>

// A scripted guide is a list of steps, of which a scene's showGuideLayer() plays the one that its command has reached:
//
//     play(map, {
//         say("300050").after(0.25f),
//         pointAt([map] { return map->getDrawBtn(); }).untilDone(),
//     });
//
// A step whose target isn't there ends its guide, which then doesn't count as finished.
//
// Nothing in the game calls these: no scene asks checkGuideLayerStatus(), which begins them.
namespace guides {

// Asked when the step is drawn, and again at each tap.
using Target = std::function<QzBase*()>;
using Deed = std::function<void()>;

struct Finger {
    Vec2 offset; // from the target's middle
    float rotation = 0;
    Vec2 stroke{-15, 15};
    float time = 0.5f;
};
constexpr char Sparkle[] = "particles/hint_glitter.plist", Glitter[] = "particles/hint_glitter001.plist";

// Made by the functions below it. Without further words it is drawn at once, hears taps 0.3 s later, and a tap leads to
// the next one.
class Step {
public:
    // --- when ---

    // Before anything else, without waiting.
    Step& first(Deed deed) { return set(first_, std::move(deed)); }
    // It is drawn so much later.
    Step& after(float seconds) { return set(wait_, seconds); }
    // Asked when it is to be drawn: the next step comes instead.
    Step& skippedIf(std::function<bool()> isOver) { return set(isOver_, std::move(isOver)); }
    // From the step's beginning.
    Step& deafFor(float seconds) { return set(deaf_, seconds); }

    // --- what is seen ---

    Step& saying(const char* textId) { return set(text_, textId); }
    // In a bubble, at this distance from the target's middle; the second one is for short screens.
    Step& saying(const char* textId, Vec2 offset, std::optional<Vec2> onShortScreens = {});
    Step& withFinger(const Finger& finger = {}) { return set(finger_, finger); }
    Step& framed(float margin = 0) { return set(frame_, margin); }
    Step& glittering(const char* file = Glitter) { return set(glitter_, file); }
    Step& dimmed(uint8_t opacity) { return set(opacity_, opacity); }
    // Whatever else, given the target's box.
    Step& drawing(std::function<void(GuideLayer&, const Rect&)> draw) { return set(draw_, std::move(draw)); }

    // --- the tap ---

    Step& takingTaps(std::function<bool(Vec2)> where) { return set(counts_, std::move(where)); }
    // In place of passing it on to the target.
    Step& doing(Deed deed) { return set(action_, std::move(deed)); }
    // What follows comes so much later.
    Step& pausing(float seconds) { return set(pause_, seconds); }
    // In place of the next step.
    Step& then(Deed deed) { return set(then_, std::move(deed)); }
    // The tap asks the server or leaves the scene, and either may be refused: the step stays, and takes taps whenever
    // the scene does. A reply moves the guide on by itself. When the scene is left at once, this runs.
    Step& untilDone(Deed onLeft = {});

    void show(PBase* scene) const;

private:
    friend Step lookAt(Target target);
    friend Step pointAt(Target target, const Finger& finger);
    friend Step wait(float seconds);
    friend Step run(Deed deed);

    template <class Member, class Value>
    Step& set(Member& member, Value&& value)
    {
        member = std::forward<Value>(value);
        return *this;
    }
    void draw(PBase* scene, GuideLayer& layer) const;
    void onTap(PBase* scene, Vec2 point) const;
    void goOn(PBase* scene) const;

    Deed first_, action_, then_;
    Target target_;
    float wait_ = 0, pause_ = 0;
    std::optional<float> deaf_, frame_;
    const char *text_ = nullptr, *glitter_ = nullptr;
    std::optional<Vec2> bubble_;
    std::optional<Finger> finger_;
    uint8_t opacity_ = 0;
    std::function<void(GuideLayer&, const Rect&)> draw_;
    std::function<bool(Vec2)> counts_;
    std::function<bool()> isOver_;
    bool isGuarded_ = false, isPause_ = false, stays_ = false, hasOverlay_ = true;
};

// --- the kinds of steps ---

// A comment along the lower edge; a tap anywhere goes on.
Step say(const char* textId);
// Marks something that isn't to be tapped; a tap anywhere goes on.
Step lookAt(Target target);
// Only a tap on the target counts, and is passed on to it.
Step pointAt(Target target, const Finger& finger = {});
// Each tap closes the detail of an item, until there are no more.
Step closeDetails(PBase* scene);
// Nothing can be touched meanwhile.
Step wait(float seconds);
// Draws nothing, and doesn't go on by itself.
Step run(Deed deed);

// Steps beyond the list draw nothing.
void play(PBase* scene, const std::vector<Step>& steps);

// --- beginning and ending ---

void begin(PBase* scene, const std::string& name, int lastStep);
// What analytics call a guide. The partner's name is the same unless it is given.
struct Tracking {
    const char *name = nullptr, *partner = nullptr;
};
void trackStart(const Tracking& tracking);
// Overlay and command go. Flag and tracking may be null.
void finish(PBase* scene, const char* flag = nullptr, const Tracking& tracking = {});
void setFinished(const char* flag);
bool isFinished(const char* flag);

// A guide that goes on in another scene.
void handOver(GameNumber number, const std::string& name);
// True once, when just this one waits.
bool takeOver(GameNumber number, const std::string& name);

// --- what guides and their checks ask ---

// At this step, or at any.
bool isInGuide(const PBase* scene, std::string_view name, std::optional<int> step = {});
// For a step that waits for the server: its request has been granted. Nothing happens in other guides.
void goOnIn(PBase* scene, std::initializer_list<std::string_view> names, std::optional<int> step = {});

bool isPassed(int taskId);
bool isNextPassed(int taskId);
// The kinds of tasks whose achievements tell whether she has been there.
enum class Done { Dyeing = 1, Design = 19, Exchange = 41, Draw = 53 };
bool hasDone(Done task);
// Level 204 is passed, and she has neither designed anything nor got the dress of the first recipe.
bool isNewToDesigning();
constexpr int FirstRecipe = 1320019;

// A node of the scene's layout.
Target nodeOf(PBase* scene, const char* name);
// Of a dialog's; null without either.
QzBase* partOf(const Node* dialog, const char* name);

// The topmost of this kind that is open in the scene, or null.
template <class Dialog>
Dialog* openDialog(const PBase* scene)
{
    Dialog* found = nullptr;
    for (const Ref<Node>& child : scene->children())
        if (const auto* host = dynamic_cast<ZvModalDialog*>(child.get()); host && host->isShowing())
            if (auto* dialog = dynamic_cast<Dialog*>(host->getContentNode())) found = dialog;
    return found;
}

// What a getter of such a dialog gives.
template <class Dialog, class Getter, class... Arguments>
Target inDialog(const PBase* scene, Getter getter, Arguments... arguments)
{
    return [=]() -> QzBase* {
        Dialog* dialog = openDialog<Dialog>(scene);
        return dialog ? std::invoke(getter, dialog, arguments...) : nullptr;
    };
}

template <class Dialog>
Deed closing(const PBase* scene)
{
    return [scene] {
        if (Dialog* dialog = openDialog<Dialog>(scene)) dialog->closeDialog();
    };
}

std::string textOf(const char* textId);
Vec2 onThisScreen(Vec2 usual, Vec2 onShortScreens);
constexpr char FingerPicture[] = "game/ui/system/guide/guide_finger.png";

} // namespace guides
