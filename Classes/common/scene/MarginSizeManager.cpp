#include "Classes/common/scene/MarginSizeManager.h"

#include "Classes/game/util/text/StringUtils4Me.h"
#include "engine/graphics/View.h"
#include "framework/bridge/QzUtils.h"

#include <cstdlib>

namespace {

constexpr int AskSafeArea = 1502;
std::unique_ptr<MarginSizeManager> instance;

} // namespace

MarginSizeManager* MarginSizeManager::getInstance()
{
    if (!instance) instance.reset(new MarginSizeManager);
    return instance.get();
}

void MarginSizeManager::destoryInstance() { instance.reset(); }

// The answer is a list of numbers in pixels; the fourth is what lies above the safe area.
MarginSizeManager::MarginSizeManager()
{
    const std::vector<std::string> insets = StringUtils4Me::split(QzUtils::callaction_retstr(AskSafeArea, ""), ",");
    if (insets.size() >= 4) top_ = std::strtof(insets[3].c_str(), nullptr) / View::get().pixelsPerUnitX();
}
