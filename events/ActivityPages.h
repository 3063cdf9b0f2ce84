#pragma once

#include "config/ActivityType.h"

class ActivityViewBase;
struct PageRequest;

// Null for a type without a page, and when the page can't be built. The types are the rows of ActivityPages.def.
ActivityViewBase* createActivityPage(const PageRequest& request);

// Whether the event scene has a page for it; or the dialog over the map, when it has none.
bool hasActivityPage(int event);
bool hasPageOverMap(int event);

using PageFactory = ActivityViewBase* (*)(const PageRequest&);
// Puts another page in the place of one, as tests do. Gives the former one.
PageFactory exchangeActivityPage(ActivityType type, PageFactory factory);
