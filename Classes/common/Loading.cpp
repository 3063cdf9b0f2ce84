/*
 * Keeps the loading layer passive: init() succeeds, gotoScene() answers false, and entering and
 * leaving only go on to QzLayer.
 */
#include "Classes/common/Loading.h"

#include "Classes/common/PBase.h"
#include "engine/Events.h"

Loading* Loading::s_shown = nullptr;

Loading::Loading() = default;
Loading::~Loading() = default;

bool Loading::gotoScene() { return false; }
bool Loading::init() { return true; }
void Loading::onEntered() { QzLayer::onEntered(); }
void Loading::onLeave() { QzLayer::onLeave(); }
