#pragma once

#include "engine/animation/Action.h"

#include <string>

// Counts the number that a label shows from one value to another: scores, percentages, experience.
//
//     label->runAction(LabelChange::create(1.5f, 0, 20400, "%.0f"));
class LabelChange : public engine::IntervalAction {
public:
    // The format is that of printf for one floating-point number.
    static LabelChange* create(float duration, float from, float to, const char* format);
    bool init(float duration, float from, float to, const std::string& format);

    engine::Action* copy() const override { return create(duration(), from_, to_, format_.c_str()); }
    engine::Action* reversed() const override { return create(duration(), to_, from_, format_.c_str()); }
    void start(engine::Node* target) override;
    void update(float progress) override;

private:
    std::string format_;
    float from_ = 0, to_ = 0;
};
