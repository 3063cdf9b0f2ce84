/*
 * Turns the animation part of a layout file into timelines of key frames and binds them to the
 * layout's nodes. createActionTimeline reads frames through a table that maps a property name to
 * its reader; the timelines hold only action tags until start looks for the descendants that carry
 * them. A key frame on a nested layout runs a copy of that layout's own timeline. Functions that
 * go by a timeline's node therefore need a start or gotoFrame beforehand.
 */
#include "framework/layouts/QzActionTimeline.h"

#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "framework/layouts/LayoutReading.h"
#include "framework/layouts/QzLayerJson.h"
#include "framework/nodes/QzSprite.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr char WholeTimeline[] = "-- ALL --";

int actionTagOf(const Node& node)
{
    // A framework node carries its tag itself, a plain engine node in its user data. Tag 0 counts
    // as untagged in forEachAnimated.
    const QzBase* base = QzBase::convertToQzBase(&node);
    return base ? base->getAnimationActionTag() : static_cast<int>(node.userData());
}

// Framework sprites remember their file, and image views hold their picture in a nine-slice sprite.
class QzTextureFrame : public TextureFrame {
public:
    void show(Node& node) override
    {
        if (auto* view = dynamic_cast<QzSpriteImageView*>(&node))
            view->initWithFile(file());
        else
            TextureFrame::show(node);
    }
    KeyFrame* copy() const override { return likeThis(create<QzTextureFrame>(file())); }
};

// Plays a range of a nested layout's own timeline.
class QzInnerActionFrame : public KeyFrame {
public:
    enum Type { Loop, Once, SingleFrame };

    bool init(Type type, std::string animation, int singleFrame)
    {
        type_ = type;
        animation_ = std::move(animation);
        singleFrame_ = singleFrame;
        return true;
    }

    void enter(TimelineAction& outer, Node& node, int currentIndex) override
    {
        auto* layout = dynamic_cast<QzLayerJson*>(&node);
        // Only the exact frame starts the inner play: when the outer timeline is at another index,
        // say after a jump past this one, the nested layout is left alone.
        if (!layout || currentIndex != index() || !layout->getActionTimeline()) return;
        auto* inner = static_cast<QzActionTimeline*>(layout->getActionTimeline()->copy());
        layout->runAction(inner);
        if (type_ == SingleFrame) return inner->pauseAt(singleFrame_);

        // An unknown animation name leaves both at 0, so the range given to play is empty.
        int start = 0, end = 0;
        if (animation_ == WholeTimeline) {
            end = inner->frameCount();
        } else if (const TimelineAction::Range* range = inner->range(animation_)) {
            start = range->start;
            end = range->end;
        }
        // The inner play doesn't outlast the outer timeline.
        end = std::min(end, start + outer.frameCount() - index());
        // With 60 outer frames, this frame at 40 and an inner range of 10 to 50, the end is cut to
        // 10 + 60 - 40 = 30.
        inner->play(start, end, type_ == Loop);
    }

    KeyFrame* copy() const override { return likeThis(create<QzInnerActionFrame>(type_, animation_, singleFrame_)); }

private:
    Type type_ = Loop;
    std::string animation_;
    int singleFrame_ = 0;
};

// --- reading ---

float truncated(float value) { return std::trunc(value * 100) / 100; }
Vec2 pointOf(const Json& frame) { return {truncated(frame.getFloat("X")), truncated(frame.getFloat("Y"))}; }

KeyFrame* visibilityFrame(const Json& json) { return frame::visibility(json.getBool("Value", true)); }
KeyFrame* positionFrame(const Json& json) { return create<PositionFrame>(pointOf(json)); }
KeyFrame* scaleFrame(const Json& json) { return frame::scale(pointOf(json).x, pointOf(json).y); }
KeyFrame* rotationFrame(const Json& json) { return frame::rotationSkew(pointOf(json).x, pointOf(json).y); }
KeyFrame* eventFrame(const Json& json) { return frame::event(json.getText("Value")); }
KeyFrame* colorFrame(const Json& json) { return frame::color(layout::colorOf(json.get("Color"))); }
KeyFrame* opacityFrame(const Json& json) { return frame::opacity(static_cast<uint8_t>(json.getInt("Value", 255))); }
KeyFrame* anchorFrame(const Json& json) { return frame::anchor(pointOf(json)); }
KeyFrame* zOrderFrame(const Json& json) { return frame::zOrder(json.getInt("Value")); }

KeyFrame* textureFrame(const Json& json)
{
    // Without the member there is no frame, and readTimeline leaves it out. A picture of type
    // "Normal" is named by its full path, another kind by its "Plist" text.
    const Json* file = json.find("TextureFile");
    if (!file) return nullptr;
    const bool isFile = file->getText("Type") == "Normal";
    return create<QzTextureFrame>(isFile ? Files::get().fullPath(file->getText("Path")) : file->getText("Plist"));
}

KeyFrame* innerActionFrame(const Json& json)
{
    // Any type other than the two named ones counts as a single frame, and a frame without an
    // animation name takes the whole timeline.
    const std::string type = json.getText("InnerActionType");
    return create<QzInnerActionFrame>(type == "LoopAction"     ? QzInnerActionFrame::Loop
                                      : type == "NoLoopAction" ? QzInnerActionFrame::Once
                                                               : QzInnerActionFrame::SingleFrame,
                                      json.getText("CurrentAniamtionName", WholeTimeline),
                                      layout::frameOf(json, "SingleFrameIndex"));
}

KeyFrame* readFrame(const std::string& property, const Json& json)
{
    struct Reader {
        std::string_view property;
        KeyFrame* (*read)(const Json&);
    };
    static constexpr Reader readers[] = {
        {"VisibleForFrame", visibilityFrame},
        {"Position", positionFrame},
        {"Scale", scaleFrame},
        {"RotationSkew", rotationFrame},
        {"CColor", colorFrame},
        {"FrameEvent", eventFrame},
        {"FileData", textureFrame},
        {"Alpha", opacityFrame},
        {"AnchorPoint", anchorFrame},
        {"ZOrder", zOrderFrame},
        {"ActionValue", innerActionFrame},
    };
    // An unknown property gives null instead of an error, so the rest of the file still loads.
    const auto* reader = std::ranges::find(readers, property, &Reader::property);
    return reader == std::end(readers) ? nullptr : reader->read(json);
}

void readEasing(KeyFrame* frame, const Json& json)
{
    const Json* easing = json.find("EasingData");
    if (!easing) return;
    std::vector<float> parameters;
    // The points stand beside the easing, not inside it.
    for (const Json& point : json.get("Points")) {
        parameters.push_back(point.getFloat("X"));
        parameters.push_back(point.getFloat("Y"));
    }
    frame->setTween(easing->getInt("Type"), std::move(parameters));
}

Timeline* readTimeline(const Json& json)
{
    auto* timeline = create<Timeline>(json.getInt("ActionTag"));
    const std::string property = json.getText("Property");
    for (const Json& one : json.get("Frames")) {
        // A timeline whose frames are all left out is still returned, so its tag goes on marking a
        // node as animated.
        KeyFrame* frame = readFrame(property, one);
        if (!frame) continue;
        frame->setIndex(layout::frameOf(one, "FrameIndex"));
        frame->setTweens(one.getBool("Tween", true));
        readEasing(frame, one);
        timeline->add(frame);
    }
    return timeline;
}

template <class Function>
void forPositionFrames(const Timeline& timeline, Function function)
{
    for (const Ref<KeyFrame>& frame : timeline.frames())
        if (auto* position = dynamic_cast<PositionFrame*>(frame.get())) function(*position);
}

} // namespace

QzActionTimeline* QzActionTimeline::createActionTimeline(const Json& content)
{
    const Json& animation = content.get("Animation");
    if (layout::frameOf(animation, "Duration") < 1) return nullptr;
    auto* action = create<QzActionTimeline>();
    action->setFrameCount(layout::frameOf(animation, "Duration"));
    action->setSpeed(animation.getFloat("Speed", 1));
    for (const Json& range : content.get("AnimationList"))
        action->addRange(
            {range.getText("Name"), layout::frameOf(range, "StartIndex"), layout::frameOf(range, "EndIndex")});
    for (const Json& timeline : animation.get("Timelines")) action->addTimeline(readTimeline(timeline));
    return action;
}

// --- binding ---

// A nested layout is visited itself, but not its inside, which has a timeline of its own.
template <class Function>
void QzActionTimeline::forEachAnimated(Node* root, Function function) const
{
    // A copy of the list, whose references keep the children alive, so the function may change the
    // tree during the walk.
    const ObjectList<Node> children = root->children();
    for (const Ref<Node>& child : children) {
        const int tag = actionTagOf(*child);
        if (tag != 0 && std::ranges::find(timelines(), tag, [](const Ref<Timeline>& t) { return t->actionTag(); }) !=
                            timelines().end())
            function(*child, tag);
        if (!dynamic_cast<QzLayerJson*>(child.get())) forEachAnimated(child, function);
    }
}

void QzActionTimeline::start(Node* target)
{
    TimelineAction::start(target);
    // A given target takes every timeline, whatever its tag. Once that node is gone, the search by
    // tag applies again.
    if (Node* all = animationTarget_) {
        for (const Ref<Timeline>& timeline : timelines()) timeline->setNode(all);
        return;
    }
    // Several timelines can share a tag, say for the position and the scale of one node, so the
    // loop doesn't stop at the first match. Of two nodes with the same tag the one visited later
    // keeps the timelines.
    forEachAnimated(target, [this](Node& node, int tag) {
        for (const Ref<Timeline>& timeline : timelines())
            if (timeline->actionTag() == tag) timeline->setNode(&node);
    });
}

void QzActionTimeline::gotoFrame(Node* node, int frame)
{
    // Binding comes first, because a frame can only be applied to nodes that the timelines already
    // know. This object itself is used here, not a copy.
    start(node);
    pauseAt(frame);
}

void QzActionTimeline::stopAllNodeAction(Node* root)
{
    forEachAnimated(root, [](Node& node, int) { node.stopAllActions(); });
}

Action* QzActionTimeline::copy() const
{
    // copyInto belongs to the base class and can't know animationTarget_, so a copy starts without
    // one; set the target on the copy that is going to play.
    auto* other = create<QzActionTimeline>();
    copyInto(*other);
    return other;
}

// --- ranges ---

float QzActionTimeline::getAnimationDuration(const std::string& name) const
{
    // At speed 1 a second has 60 frames. A range from 30 to 90 at speed 2 takes 60 / 120 = 0.5
    // seconds.
    const float frameTime = 1 / (speed() * 60);
    if (name.empty()) return frameCount() * frameTime;
    const Range* found = range(name);
    return found ? (found->end - found->start) * frameTime : 0;
}

void QzActionTimeline::removeOtherAnimationTimeline(const std::string& name, bool framesOnly)
{
    const Range* kept = range(name);
    if (!kept) return;
    // Copies, here and below, because removing changes the lists that are being walked.
    const ObjectList<Timeline> all = timelines();
    for (const Ref<Timeline>& timeline : all) {
        const ObjectList<KeyFrame> frames = timeline->frames();
        if (frames.empty()) continue;
        // Needs the frames in index order. For a range of 20 to 40 a timeline with frames at 10
        // and 50 stays, since it passes through the range; with framesOnly it then loses both
        // frames and stays as an empty one.
        if (frames.back()->index() < kept->start || frames.front()->index() > kept->end) {
            removeTimeline(timeline);
            continue;
        }
        for (const Ref<KeyFrame>& frame : frames)
            if (framesOnly && (frame->index() < kept->start || frame->index() > kept->end)) timeline->remove(frame);
    }
}

// --- moving an animation ---

void QzActionTimeline::setPositionFrameOffset(Vec2 offset)
{
    for (const Ref<Timeline>& timeline : timelines())
        forPositionFrames(*timeline, [offset](PositionFrame& frame) { frame.setPosition(frame.position() + offset); });
}

void QzActionTimeline::setPositionFrameOffset(const std::string& nodeName, Vec2 offset)
{
    for (const Ref<Timeline>& timeline : timelines()) {
        // Names are compared on the bound nodes, so a timeline that has no node yet is passed
        // over.
        if (!timeline->node() || timeline->node()->name() != nodeName) continue;
        forPositionFrames(*timeline, [offset](PositionFrame& frame) { frame.setPosition(frame.position() + offset); });
    }
}

void QzActionTimeline::setFirstKeyframePosition()
{
    for (const Ref<Timeline>& timeline : timelines()) {
        const Node* node = timeline->node();
        if (!node) continue;
        bool first = true;
        forPositionFrames(*timeline, [&](PositionFrame& frame) {
            // Each bound timeline gives its first position frame the place where the node stands
            // now; the later frames keep theirs.
            if (std::exchange(first, false)) frame.setPosition(node->position());
        });
    }
}

void QzActionTimeline::setLastKeyframePosition(Vec2 position)
{
    for (const Ref<Timeline>& timeline : timelines()) {
        PositionFrame* last = nullptr;
        forPositionFrames(*timeline, [&last](PositionFrame& frame) { last = &frame; });
        if (last) last->setPosition(position);
    }
}

void QzActionTimeline::setKeyframePosition(int index, Vec2 position)
{
    for (const Ref<Timeline>& timeline : timelines()) {
        int count = 0;
        forPositionFrames(*timeline, [&](PositionFrame& frame) {
            // Counting restarts at 0 in each timeline, and an index past its position frames
            // changes nothing there.
            if (count++ == index) frame.setPosition(position);
        });
    }
}
