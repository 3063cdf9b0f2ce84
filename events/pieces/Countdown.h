#pragma once

#include <functional>
#include <string>

class QzLayer;
struct ActivityTemplate;

// The bargain and the camp fight end in hours of their own; their pages count down to those first.
enum class CountTo { End, NextPhase };

// "Ends in 2d 3h", or that it is over.
std::string countdownText(const ActivityTemplate& event, CountTo target = CountTo::End);
// Keeps that text in a placeholder until the event is over, in the place of a countdown that it had before. An event
// without an end has none: then the label is hidden, and the answer is false.
bool startCountdown(QzLayer* place, const ActivityTemplate& event, CountTo target = CountTo::End,
                    std::function<void()> onOver = {});
