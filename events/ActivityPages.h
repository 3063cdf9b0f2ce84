#pragma once

#include "config/ActivityType.h"

class ActivityViewBase;
struct PageRequest;

// Null for a type without a page, and when the page can't be built. The types are the rows of ActivityPages.def.
ActivityViewBase* createActivityPage(const PageRequest& request);

using PageFactory = ActivityViewBase* (*)(const PageRequest&);
// Puts another page in the place of one, as tests do. Gives the former one.
PageFactory exchangeActivityPage(ActivityType type, PageFactory factory);
