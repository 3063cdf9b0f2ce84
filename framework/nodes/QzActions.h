#pragma once

#include "engine/animation/Action.h"

using namespace engine;

// Small steps that change framework state in the middle of a sequence. They can't be copied or reversed.

Action* actionSetEnabled(bool enabled, bool withChildren);

// Nothing in the game calls these.
Action* actionSetUserTag(float tag);
Action* actionStopEffect(unsigned effectId);
// The node given, not the one that runs the action.
Action* actionShow(Node* node);
Action* actionHide(Node* node);
Action* actionSetZOrder(int zOrder);
// A new time between the two at each run, in steps of a tenth of a millisecond.
Action* actionDelayRandom(float minDuration, float maxDuration);
