#pragma once

#include "engine/Action.h"
#include "engine/Node.h"

#include <functional>
#include <map>
#include <memory>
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

    // Playback enters this frame; `next` is the following key frame or this one.
    virtual void enter(Node* node, const KeyFrame* next, int currentIndex) = 0;
    // `percent` of the way to the next key frame, the tween already applied.
    virtual void tween(Node*, const KeyFrame*, float) {}
    virtual KeyFrame* copy() const = 0;

private:
    int index_ = 0, tweenType_ = 0;
    bool tweens_ = true;
    std::vector<float> parameters_;
};

// Factories for all kinds of frames.
namespace frame {
KeyFrame* visibility(bool visible);
KeyFrame* position(Vec2 position);
KeyFrame* scale(float x, float y);
KeyFrame* rotationSkew(float x, float y);
KeyFrame* color(Color3 color);
KeyFrame* opacity(uint8_t opacity);
KeyFrame* anchor(Vec2 anchor);
KeyFrame* zOrder(int z);
KeyFrame* event(std::string name);
// A full path or the name of a sprite frame. On nodes with a nine-slice picture that one changes.
KeyFrame* texture(std::string file);
// Plays the timeline of a nested layout. "-- ALL --" is everything.
enum class Inner { Loop, Once, SingleFrame };
KeyFrame* inner(Inner type, std::string animation, int singleFrame);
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
    void gotoFrame(float index, TimelineAction* action);
    // As gotoFrame, but key frames passed on the way are entered.
    void stepTo(float index, TimelineAction* action);
    Timeline* copy() const;

private:
    friend class TimelineAction;
    void apply(float index, TimelineAction* action, bool jumped);
    int actionTag_ = 0, current_ = -1;
    Weak<Node> node_;
    ObjectList<KeyFrame> frames_;
};

class TimelineAction : public Action {
public:
    struct Range {
        std::string name;
        int start = 0, end = 0;
    };

    bool init();
    int frameCount() const { return duration_; }
    void setFrameCount(int frames) { duration_ = frames; }
    float speed() const { return speed_; }
    void setSpeed(float speed) { speed_ = speed; }

    void addTimeline(Timeline* timeline);
    void removeTimeline(Timeline* timeline);
    const ObjectList<Timeline>& timelines() const { return timelines_; }

    // Of two ranges with one name the first stays.
    void addRange(const Range& range);
    const Range* range(const std::string& name) const;
    const std::map<std::string, Range>& ranges() const { return ranges_; }

    // An unknown name plays nothing and answers false.
    virtual bool play(const std::string& rangeName, bool loop);
    void play(int start, int end, bool loop);
    void playAll(bool loop) { play(0, duration_, loop); }
    void pauseAt(int index);
    void pause() { playing_ = false; }
    void resume() { playing_ = true; }
    bool isPlaying() const { return playing_; }
    int startFrame() const { return start_; }
    int endFrame() const { return end_; }
    int currentFrame() const { return static_cast<int>(time_ * 60 + 0.001f); }

    void setOnFrameEvent(std::function<void(const std::string&)> handler) { frameEvent_ = std::move(handler); }
    void setOnLastFrame(std::function<void()> handler) { lastFrame_ = std::move(handler); }
    void emitFrameEvent(const std::string& name);

    // Finds the nodes of the timelines below the target by their action tag (Node::userData).
    void start(Node* target) override;
    float advance(float elapsed) override;
    // A play that does not loop is removed at its end; a looping or paused one never ends.
    bool isDone() const override;
    float duration() const override { return duration_ / 60.f; }
    Action* copy() const override;

protected:
    void copyInto(TimelineAction& other) const;

private:
    ObjectList<Timeline> timelines_;
    std::map<std::string, Range> ranges_;
    int duration_ = 0, start_ = 0, end_ = 0;
    float speed_ = 1, time_ = 0;
    bool playing_ = false, loop_ = false, finished_ = false;
    std::function<void(const std::string&)> frameEvent_;
    std::function<void()> lastFrame_;
};

} // namespace engine
