/*
 * Moves a position along the frames, has key frames write their values into nodes, and blends
 * towards the next key frame. advance() drives the timelines with moveTo(), which enters all key
 * frames passed, while play() and pauseAt() use jumpTo(), which enters just one for each timeline.
 * Handlers run in the middle of such a step and may start or stop a play; plays_ counts these
 * calls, so the interrupted step notices and gives up. A key frame needs its index before it is
 * added, since timelines sort on insertion and not again.
 */
#include "engine/animation/Timeline.h"

#include "engine/animation/Easing.h"
#include "engine/core/Lookup.h"
#include "engine/data/Files.h"
#include "engine/nodes/Sprite.h"
#include "engine/platform/Mix.h"

#include <cmath>

namespace engine {

// --- key frames ---

KeyFrame* KeyFrame::likeThis(KeyFrame* copy) const
{
    copy->setIndex(index_);
    copy->setTweens(tweens_);
    copy->setTween(tweenType_, parameters_);
    return copy;
}

namespace {

// Holds a value and the function that writes it into a node. The function is a plain pointer, so
// just lambdas without captures fit.
template <class T>
class ValueFrame : public KeyFrame {
public:
    using Set = void (*)(Node&, T);
    bool init(T value, Set set)
    {
        value_ = value;
        set_ = set;
        return true;
    }
    void enter(TimelineAction&, Node& node, int) override { set_(node, value_); }
    void approach(Node& node, const KeyFrame& next, float progress) override
    {
        // Flags and orders jump.
        if constexpr (!std::is_same_v<T, bool> && !std::is_same_v<T, int>) {
            // A neighbour with another value type isn't blended. Scale, skew and anchor all use
            // Vec2 and can't be told apart here, so a timeline must keep to one property.
            const auto* other = dynamic_cast<const ValueFrame*>(&next);
            if (other) set_(node, mix(value_, other->value_, progress));
        }
    }
    KeyFrame* copy() const override { return likeThis(create<ValueFrame>(value_, set_)); }

private:
    T value_{};
    Set set_ = nullptr;
};

// Set can't be deduced from a lambda, nor T from braces such as {x, y}; the factories therefore
// name T.
template <class T>
KeyFrame* valueFrame(T value, typename ValueFrame<T>::Set set)
{
    return create<ValueFrame<T>>(value, set);
}

class EventFrame : public KeyFrame {
public:
    bool init(std::string name)
    {
        name_ = std::move(name);
        return true;
    }
    void enter(TimelineAction& action, Node&, int currentIndex) override
    {
        // moveTo() passes the frame's own index, so a frame passed in play fires. jumpTo() passes
        // the target: a jump to 45 picks the event at 30 as the latest, but 45 is not 30 and it
        // stays silent.
        if (currentIndex == index()) action.emitFrameEvent(name_);
    }
    KeyFrame* copy() const override { return likeThis(create<EventFrame>(name_)); }

private:
    std::string name_;
};

} // namespace

namespace frame {

KeyFrame* visibility(bool visible)
{
    return valueFrame<bool>(visible, [](Node& node, bool value) { node.setVisible(value); });
}

KeyFrame* scale(float x, float y)
{
    return valueFrame<Vec2>({x, y}, [](Node& node, Vec2 value) { node.setScale(value.x, value.y); });
}

KeyFrame* rotationSkew(float x, float y)
{
    return valueFrame<Vec2>({x, y}, [](Node& node, Vec2 value) { node.setRotationSkew(value.x, value.y); });
}

KeyFrame* color(Color3 color)
{
    return valueFrame<Color3>(color, [](Node& node, Color3 value) { node.setColor(value); });
}

// Opacity is a uint8_t and not one of the types that jump, so it is blended.
KeyFrame* opacity(uint8_t opacity)
{
    return valueFrame<uint8_t>(opacity, [](Node& node, uint8_t value) { node.setOpacity(value); });
}

KeyFrame* anchor(Vec2 anchor)
{
    return valueFrame<Vec2>(anchor, [](Node& node, Vec2 value) { node.setAnchor(value); });
}

// As an int, the order changes when its key frame is entered and isn't blended.
KeyFrame* zOrder(int z)
{
    return valueFrame<int>(z, [](Node& node, int value) { node.setZOrder(value); });
}

KeyFrame* event(std::string name) { return create<EventFrame>(std::move(name)); }

} // namespace frame

bool PositionFrame::init(Vec2 position)
{
    position_ = position;
    return true;
}

void PositionFrame::enter(TimelineAction&, Node& node, int) { node.setPosition(position_); }

void PositionFrame::approach(Node& node, const KeyFrame& next, float progress)
{
    if (const auto* other = dynamic_cast<const PositionFrame*>(&next))
        node.setPosition(mix(position_, other->position_, progress));
}

KeyFrame* PositionFrame::copy() const { return likeThis(create<PositionFrame>(position_)); }

bool TextureFrame::init(std::string file)
{
    file_ = std::move(file);
    return true;
}

void TextureFrame::enter(TimelineAction&, Node& node, int)
{
    // An empty name leaves the node's picture as it is.
    if (!file_.empty()) show(node);
}

void TextureFrame::show(Node& node)
{
    // What exists as a file is loaded as one; any other name is taken for a sprite frame.
    const bool isFile = Files::get().exists(file_);
    if (auto* sprite = dynamic_cast<Sprite*>(&node)) {
        if (isFile)
            sprite->init(file_);
        else
            sprite->initWithFrameName(file_);
    } else if (auto* slices = dynamic_cast<NineSlice*>(&node)) {
        // The size is put back after the change of picture, so a stretched node keeps its size.
        const Size size = slices->contentSize();
        if (isFile)
            slices->init(file_, slices->capInsets());
        else
            slices->initWithFrameName(file_, slices->capInsets());
        slices->setContentSize(size);
    }
}

KeyFrame* TextureFrame::copy() const { return likeThis(create<TextureFrame>(file_)); }

// --- one timeline ---

bool Timeline::init(int actionTag)
{
    actionTag_ = actionTag;
    return true;
}

void Timeline::add(KeyFrame* frame)
{
    // A frame goes behind those with the same index. jumpTo() takes the last of them, so the one
    // added later wins.
    const auto place = std::ranges::upper_bound(frames_, frame->index(), {}, [](const auto& f) { return f->index(); });
    frames_.insert(place, frame);
}

void Timeline::remove(KeyFrame* frame) { std::erase(frames_, frame); }

Timeline* Timeline::copy() const
{
    Timeline* copy = create<Timeline>(actionTag_);
    // The frames are already in order and can be appended directly. The copy has no node until
    // setNode() is called.
    for (const Ref<KeyFrame>& frame : frames_) copy->frames_.emplace_back(frame->copy());
    return copy;
}

void Timeline::jumpTo(TimelineAction& action, double position)
{
    // The reference keeps the node alive while a handler runs.
    const Ref<Node> node = node_.get();
    if (!node || frames_.empty()) return;
    const int index = static_cast<int>(position);
    // Finds the last frame at or before the position, or the first if there is none. With frames
    // at 10, 20 and 30, a jump to 25 enters 20 and then blends halfway to 30; a jump to 5 enters
    // 10.
    auto next = std::ranges::upper_bound(frames_, index, {}, [](const auto& frame) { return frame->index(); });
    const Ref<KeyFrame> frame = next == frames_.begin() ? *next : *std::prev(next);
    frame->enter(action, *node, index);
    approachNext(position);
}

void Timeline::moveTo(TimelineAction& action, double from, double to)
{
    const Ref<Node> node = node_.get();
    if (!node) return;
    // Goes by index and asks for the size each time, because a handler may change the list.
    for (std::size_t i = 0; i < frames_.size(); ++i) {
        const Ref<KeyFrame> frame = frames_[i];
        // `from` is excluded, as the step before has entered it. Steps from 10 to 20 and from 20
        // to 30 enter a frame at 20 once.
        if (frame->index() > from && frame->index() <= to) frame->enter(action, *node, frame->index());
    }
    approachNext(to);
}

// Looks for the pair of frames around the position. Between frames at 10 and 30, position 15 gives
// a progress of 0.25. Before the first frame and from the last one on nothing is blended, and the
// entered value stays.
void Timeline::approachNext(double position)
{
    for (std::size_t i = 1; i < frames_.size(); ++i) {
        KeyFrame& frame = *frames_[i - 1];
        const KeyFrame& next = *frames_[i];
        if (frame.index() > position) return;
        if (next.index() <= position) continue;
        // `next` lies beyond the position and `frame` doesn't, so the divisor is above 0 even if
        // frames share an index.
        const float progress = static_cast<float>((position - frame.index()) / (next.index() - frame.index()));
        if (frame.tweens() && node_)
            frame.approach(*node_, next, Easing::apply(frame.tweenType(), progress, frame.tweenParameters()));
        return;
    }
}

// --- the action ---

void TimelineAction::addTimeline(Timeline* timeline) { timelines_.emplace_back(timeline); }

void TimelineAction::removeTimeline(Timeline* timeline) { std::erase(timelines_, timeline); }

const TimelineAction::Range* TimelineAction::range(const std::string& name) const { return lookUp(ranges_, name); }

// A handler may stop the action or play something else; then the rest of the step is void.
template <class Step>
bool TimelineAction::forTimelines(Step step)
{
    // Compared after each timeline; false tells the caller that its step no longer counts.
    const int play = plays_;
    for (std::size_t i = 0; i < timelines_.size(); ++i) {
        const Ref<Timeline> timeline = timelines_[i];
        step(*timeline);
        if (play != plays_) return false;
    }
    return true;
}

void TimelineAction::play(const std::string& rangeName, bool loop)
{
    if (const Range* named = range(rangeName)) play(named->start, named->end, loop);
}

void TimelineAction::play(int start, int end, bool loop)
{
    // Counted first, so that a step of the former play, if a handler has called this, ends on
    // return.
    ++plays_;
    position_ = start_ = start;
    end_ = end;
    loop_ = loop;
    // Set before the jump, as a handler called by it may pause; set afterwards, it would undo
    // that.
    playing_ = true;
    forTimelines([&](Timeline& timeline) { timeline.jumpTo(*this, start); });
}

void TimelineAction::pauseAt(int frame)
{
    ++plays_;
    position_ = start_ = frame;
    // After resume() the play goes on from here to the end of all frames, looping or not as
    // before.
    end_ = frameCount_;
    playing_ = false;
    forTimelines([&](Timeline& timeline) { timeline.jumpTo(*this, frame); });
}

void TimelineAction::emitFrameEvent(const std::string& name)
{
    // Called through a copy, because the handler may replace itself with setOnFrameEvent().
    const auto handler = frameEvent_;
    if (handler) handler(name);
}

void TimelineAction::stop()
{
    ++plays_;
    Action::stop();
}

// Returns the seconds it had no use for: all of them when the play is already over, none when it
// is paused.
float TimelineAction::advance(float elapsed)
{
    if (!playing_) return isDone() ? elapsed : 0;
    const double from = position_;
    position_ += elapsed * 60.0 * speed_;
    // Frame times are rounded; a key frame that is due with a frame must not need another one.
    if (const double whole = std::round(position_); std::abs(position_ - whole) < 0.01) position_ = whole;

    const double beyond = position_ - end_;
    if (beyond >= 0) {
        // State is settled before any handler runs: in the last step of a play without a loop,
        // isPlaying() is already false.
        position_ = end_;
        playing_ = loop_;
    }
    if (!forTimelines([&](Timeline& timeline) { timeline.moveTo(*this, from, position_); }) || beyond < 0) return 0;

    const int play = plays_;
    if (const auto handler = lastFrame_) handler();
    if (play != plays_) return 0;
    // Turns the surplus frames back into seconds: 6 frames at speed 2 are 0.05 s. The test for the
    // speed keeps the division from a zero.
    if (!loop_) return speed_ > 0 ? static_cast<float>(beyond / 60 / speed_) : 0;

    const int length = end_ - start_;
    // Carries the surplus into the next round: with start 10, end 40 and 35 frames beyond, the
    // position is 15. An empty range stays at its start.
    position_ = start_ + (length > 0 ? std::fmod(beyond, length) : 0);
    forTimelines([&](Timeline& timeline) {
        // moveTo() leaves out the frame at its start, so the jump enters it and sets the values
        // back first.
        timeline.jumpTo(*this, start_);
        timeline.moveTo(*this, start_, position_);
    });
    return 0;
}

Action* TimelineAction::copy() const
{
    auto* other = create<TimelineAction>();
    copyInto(*other);
    return other;
}

// Appends to the target's timelines without clearing them. The copies aren't bound to nodes yet.
void TimelineAction::copyInto(TimelineAction& other) const
{
    other.frameCount_ = frameCount_;
    other.speed_ = speed_;
    other.ranges_ = ranges_;
    for (const Ref<Timeline>& timeline : timelines_) other.timelines_.emplace_back(timeline->copy());
}

} // namespace engine
