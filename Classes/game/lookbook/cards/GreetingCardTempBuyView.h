#pragma once

class PBase;
class QzLayer;

// All card templates, to be bought or to begin a new look with; a free one is claimed as it opens. It lies over a page
// whose layout is hidden meanwhile, and raises "EVENT_CLOSEGREETINGCARDTEMPBUYVIEW" when it ends.
QzLayer* createGreetingCardTempBuyView(PBase* page);
