/*
 * Builds an action that takes a progress node from its present percentage to a given one, and an
 * action that shows picture files in turn on a sprite; both check the node's type while running.
 */
#include "engine/animation/Action.h"

#include "engine/nodes/ProgressNode.h"
#include "engine/nodes/Sprite.h"
#include "engine/platform/Mix.h"

// Actions for one kind of node; any other stays as it is.
namespace engine::act {
namespace {

class ProgressTo : public IntervalAction {
public:
    bool init(float duration, float percentage)
    {
        end_ = percentage;
        return IntervalAction::init(duration);
    }
    void begin() override
    {
        node_ = dynamic_cast<ProgressNode*>(target());
        start_ = node_ ? node_->percentage() : 0;
    }
    void update(float t) override
    {
        // The end is set exactly, without the rounding of a mix.
        if (node_) node_->setPercentage(t == 1 ? end_ : mix(start_, end_, t));
    }

private:
    ProgressNode* node_ = nullptr;
    float start_ = 0, end_ = 0;
};

} // namespace

Action* progressTo(float duration, float percentage) { return create<ProgressTo>(duration, percentage); }

Action* pictures(const std::vector<std::string>& files, float each)
{
    std::vector<Action*> steps;
    for (const std::string& file : files) {
        // The function keeps its own copy of the name, since it runs after this loop is over.
        steps.push_back(callWithNode([file](Node* node) {
            if (auto* sprite = dynamic_cast<Sprite*>(node)) sprite->init(file);
        }));
        steps.push_back(delay(each));
    }
    return sequence(steps);
}

} // namespace engine::act
