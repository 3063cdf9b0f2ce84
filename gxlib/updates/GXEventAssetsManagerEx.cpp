#include "gxlib/updates/GXEventAssetsManagerEx.h"

namespace gxlib {

GXEventListenerAssetsManagerEx::GXEventListenerAssetsManagerEx(const GXAssetsManagerEx* manager, Handler handler)
    : EventListener(LISTENER_ID, {}, engine::Events::DefaultPriority), manager_(manager), handler_(std::move(handler))
{
}

GXEventListenerAssetsManagerEx* GXEventListenerAssetsManagerEx::create(const GXAssetsManagerEx* manager,
                                                                       Handler handler)
{
    using Listener = GXEventListenerAssetsManagerEx;
    return engine::Ref<Listener>::adopt(new Listener(manager, std::move(handler))).handOver();
}

void GXEventListenerAssetsManagerEx::handle(engine::Event& event)
{
    const auto* update = dynamic_cast<const GXEventAssetsManagerEx*>(&event);
    if (update && checkAvailable()) handler_(*update);
}

} // namespace gxlib
