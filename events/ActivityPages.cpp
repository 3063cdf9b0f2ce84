/*
 * Builds a table from event type to page factory, and a list of types shown over the map, out of
 * the rows of one definition file. Each include defines the row macros differently, so a new row
 * reaches the declarations and the table together.
 */
#include "events/ActivityPages.h"

#include "config/tables/Events.h"
#include "engine/core/Lookup.h"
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

constexpr ActivityType typesOverMap[] = {
#define PAGE(type, factory)
#define PAGE_OVER_MAP(type) ActivityType::type,
#include "events/ActivityPages.def"
#undef PAGE
};

ActivityType typeOf(int event) { return ActivityType{ActivityTemplate::get(event).ActivityType}; }

} // namespace

ActivityViewBase* createActivityPage(const PageRequest& request)
{
    // For a type without a row this stores a null factory. That does no harm to hasActivityPage,
    // which takes null as no page.
    const PageFactory factory = factories[ActivityType{request.event.ActivityType}];
    return factory ? factory(request) : nullptr;
}

bool hasActivityPage(int event) { return engine::valueOr(factories, typeOf(event)); }

bool hasPageOverMap(int event) { return std::ranges::count(typesOverMap, typeOf(event)) > 0; }

PageFactory exchangeActivityPage(ActivityType type, PageFactory factory)
{
    return std::exchange(factories[type], factory);
}
