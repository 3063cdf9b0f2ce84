#include "events/ActivityPages.h"

#include "config/tables/Events.h"
#include "events/ActivityViewBase.h"

#define PAGE(type, factory) ActivityViewBase* factory(const PageRequest&);
#include "events/ActivityPages.def"
#undef PAGE

namespace {

std::map<ActivityType, PageFactory> factories = {
#define PAGE(type, factory) {ActivityType::type, factory},
#include "events/ActivityPages.def"
#undef PAGE
};

} // namespace

ActivityViewBase* createActivityPage(const PageRequest& request)
{
    const PageFactory factory = factories[ActivityType{request.event.ActivityType}];
    return factory ? factory(request) : nullptr;
}

PageFactory exchangeActivityPage(ActivityType type, PageFactory factory)
{
    return std::exchange(factories[type], factory);
}
