#pragma once

#include "engine/animation/Action.h"
#include "engine/nodes/Node.h"

#include <functional>
#include <map>
#include <string>
#include <vector>

// Key-frame animation of the nodes of a layout, in frames of 1/60 s.
namespace engine {

class TimelineAction;

// The value of one property at one moment. Between two frames the value is tweened with the type of the first.
class KeyFrame : public Object {
public:
    int index() const { return index_; }
    void setIndex(int index) { index_ = index; }
    bool tweens() const { return tweens_; }
    void setTweens(bool on) { tweens_ = on; }
    int tweenType() const { return tweenType_; }
    const std::vector<float>& tweenParameters() const { return parameters_; }
    void setTween(int type, std::vector<float> parameters = {})
    {
        tweenType_ = type;
        parameters_ = std::move(parameters);
    }

    // Playback enters this frame. After a jump `currentIndex` may lie elsewhere; then a frame that does something once,
    // instead of holding a value, does nothing.
    virtual void enter(TimelineAction& action, Node& node, int currentIndex) = 0;
    // So far on the way to the next key frame (0 to 1, the tween already applied).
    virtual void approach(Node&, const KeyFrame& /*next*/, float /*progress*/) {}
    virtual KeyFrame* copy() const = 0;

protected:
    // Gives a copy this frame's index and tween.
    KeyFrame* likeThis(KeyFrame* copy) const;

private:
    int index_ = 0, tweenType_ = 0;
    bool tweens_ = true;
    std::vector<float> parameters_;
};

class PositionFrame : public KeyFrame {
public:
    bool init(Vec2 position);
    Vec2 position() const { return position_; }
    void setPosition(Vec2 position) { position_ = position; }
    void enter(TimelineAction& action, Node& node, int currentIndex) override;
    void approach(Node& node, const KeyFrame& next, float progress) override;
    KeyFrame* copy() const override;

private:
    Vec2 position_;
};

// A full path or the name of a sprite frame.
class TextureFrame : public KeyFrame {
public:
    bool init(std::string file);
    const std::string& file() const { return file_; }
    void enter(TimelineAction& action, Node& node, int currentIndex) override;
    // Sprites and nine-slices can do it; derive from this for nodes that hold their picture in another way.
    virtual void show(Node& node);
    KeyFrame* copy() const override;

private:
    std::string file_;
};

// Factories for the other kinds.
namespace frame {
KeyFrame* visibility(bool visible);
KeyFrame* scale(float x, float y);
KeyFrame* rotationSkew(float x, float y);
KeyFrame* color(Color3 color);
KeyFrame* opacity(uint8_t opacity);
KeyFrame* anchor(Vec2 anchor);
KeyFrame* zOrder(int z);
KeyFrame* event(std::string name);
} // namespace frame

// The frames of one property of one node, ordered by index. Before the first frame its value holds, after the last one
// the last.
class Timeline : public Object {
public:
    bool init(int actionTag);
    int actionTag() const { return actionTag_; }
    Node* node() const { return node_; }
    void setNode(Node* node) { node_ = node; }
    const ObjectList<KeyFrame>& frames() const { return frames_; }
    void add(KeyFrame* frame);
    void remove(KeyFrame* frame);
    Timeline* copy() const;

    // For the action that plays it. Positions are frames with their fractions.
    void jumpTo(TimelineAction& action, double position);
    // Enters all key frames on the way.
    void moveTo(TimelineAction& action, double from, double to);

private:
    void approachNext(double position);

    int actionTag_ = 0;
    Weak<Node> node_;
    ObjectList<KeyFrame> frames_;
};

// Plays timelines. Derived classes bind them to nodes when the action starts.
class TimelineAction : public Action {
public:
    struct Range {
        std::string name;
        int start = 0, end = 0;
    };

    bool init() { return true; }
    int frameCount() const { return frameCount_; }
    void setFrameCount(int frames) { frameCount_ = frames; }
    float speed() const { return speed_; }
    void setSpeed(float speed) { speed_ = speed; }

    void addTimeline(Timeline* timeline);
    void removeTimeline(Timeline* timeline);
    const ObjectList<Timeline>& timelines() const { return timelines_; }

    // Of two ranges with one name the first stays.
    void addRange(const Range& range) { ranges_.emplace(range.name, range); }
    // Null for an unknown name.
    const Range* range(const std::string& name) const;
    const std::map<std::string, Range>& ranges() const { return ranges_; }

    // The frame is applied at once, so give the action to its node first. An unknown name plays nothing.
    void play(const std::string& rangeName, bool loop);
    void play(int start, int end, bool loop);
    void pauseAt(int frame);
    void pause() { playing_ = false; }
    void resume() { playing_ = true; }
    bool isPlaying() const { return playing_; }
    int endFrame() const { return end_; }
    int currentFrame() const { return static_cast<int>(position_); }

    void emitFrameEvent(const std::string& name);

    void stop() override;
    float advance(float elapsed) override;
    // A play that does not loop is over at its end frame; a looping or paused one never ends.
    bool isDone() const override { return !playing_ && position_ >= end_; }
    Action* copy() const override;

    // Nothing in the game calls these.
    void setOnFrameEvent(std::function<void(const std::string&)> handler) { frameEvent_ = std::move(handler); }
    // Each time the end frame is reached, also in a loop.
    void setOnLastFrame(std::function<void()> handler) { lastFrame_ = std::move(handler); }

protected:
    // Speed, frame count, ranges and copies of the timelines; neither callbacks nor what is being played.
    void copyInto(TimelineAction& other) const;

private:
    template <class Step>
    bool forTimelines(Step step);

    ObjectList<Timeline> timelines_;
    std::map<std::string, Range> ranges_;
    int frameCount_ = 0, start_ = 0, end_ = 0;
    int plays_ = 0; // tells a handler's new play from the present one
    float speed_ = 1;
    double position_ = 0;
    bool playing_ = false, loop_ = false;
    std::function<void(const std::string&)> frameEvent_;
    std::function<void()> lastFrame_;
};

} // namespace engine
