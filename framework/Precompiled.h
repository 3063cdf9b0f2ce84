#pragma once

// What nearly every screen needs of engine and framework, compiled once. Files still include what they use.
#include "engine/Standard.h"
#include "engine/animation/Action.h"
#include "engine/core/Events.h"
#include "engine/data/Json.h"
#include "engine/data/Value.h"
#include "engine/text/Label.h"
#include "framework/layouts/QzLayerJson.h"
#include "framework/lists/QzScrollLayer.h"
#include "framework/nodes/QzSprite.h"
