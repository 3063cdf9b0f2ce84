/*
 * An action that writes a number into its target's text at each step, moving evenly from one value
 * to the other.
 */
#include "Classes/common/widgets/LabelChange.h"

#include "engine/text/Label.h"

#include <cstdio>

using namespace engine;

LabelChange* LabelChange::create(float duration, float from, float to, const char* format)
{
    return engine::create<LabelChange>(duration, from, to, std::string(format));
}

bool LabelChange::init(float duration, float from, float to, const std::string& format)
{
    from_ = from;
    to_ = to;
    format_ = format;
    return IntervalAction::init(duration);
}

void LabelChange::start(Node* target)
{
    IntervalAction::start(target);
    // Shows the starting value at once.
    update(0);
}

void LabelChange::update(float progress)
{
    // Targets without text are left alone.
    auto* label = dynamic_cast<HasText*>(target());
    if (!label) return;
    char text[64];
    // From 100 to 300, progress 0.25 gives 150. Text beyond 63 characters is cut.
    std::snprintf(text, sizeof text, format_.c_str(), static_cast<double>(from_ + (to_ - from_) * progress));
    label->setText(text);
}
