/*
 * Builds one-step actions that act on a node or on sound when a sequence reaches them, and a delay
 * whose length is drawn by chance.
 */
#include "framework/nodes/QzActions.h"

#include "framework/bridge/QzUtils.h"
#include "framework/nodes/QzBase.h"

namespace {

class RandomDelay : public DelayAction {
public:
    bool init(float minDuration, float maxDuration)
    {
        min_ = minDuration;
        max_ = maxDuration;
        return DelayAction::init(draw());
    }
    void start(Node* target) override
    {
        // Drawing again here gives each run of a repeated action its own length; the one from init
        // serves only until the first start.
        setDuration(draw());
        DelayAction::start(target);
    }

private:
    // Between 1 and 3 seconds the bound is 20000, and a draw of 5000 gives 1.5 seconds.
    float draw() const { return min_ + QzUtils::randomInt(static_cast<int>((max_ - min_) * 10000)) / 10000.f; }
    float min_ = 0, max_ = 0;
};

} // namespace

Action* actionShow(Node* node)
{
    // The weak reference lets the node go away before the action runs, which then does nothing.
    return act::call([node = Weak<Node>(node)] {
        if (node) node->setVisible(true);
    });
}

Action* actionHide(Node* node)
{
    return act::call([node = Weak<Node>(node)] {
        if (node) node->setVisible(false);
    });
}

Action* actionSetZOrder(int zOrder)
{
    return act::callWithNode([zOrder](Node* node) { node->setZOrder(zOrder); });
}

Action* actionSetEnabled(bool enabled, bool withChildren)
{
    return act::callWithNode([=](Node* node) {
        if (QzBase* base = QzBase::convertToQzBase(node)) base->setEnabled(enabled, withChildren);
    });
}

Action* actionSetUserTag(float tag)
{
    return act::callWithNode([tag](Node* node) {
        if (QzBase* base = QzBase::convertToQzBase(node)) base->setUserTag(tag);
    });
}

Action* actionStopEffect(unsigned effectId)
{
    return act::call([effectId] { QzUtils::stopEffect(effectId); });
}

Action* actionDelayRandom(float minDuration, float maxDuration)
{
    return create<RandomDelay>(minDuration, maxDuration);
}
