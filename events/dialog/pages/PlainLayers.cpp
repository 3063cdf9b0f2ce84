// Pages on which the base builds everything, by the event's type, and the dialog claims.
#include "events/dialog/pages/Pages.h"

namespace {

// These four override nothing, so a virtual call on one of them lands in ActivityLayerBase or
// above it. A change there reaches all four pages at once.
class ExchangeActivityLayer : public ActivityLayerBase {};
class ReceiveActivityLayer : public ActivityLayerBase {};
class BPExchangeActivityLayer : public ActivityLayerBase {};
class LimitTimeGiveFlowerActivityLayer : public ActivityLayerBase {};

} // namespace

// The class has internal linkage, so other sources get this page through this function and see it
// as the base type.
ActivityLayerBase* createExchangeActivityLayer(QzLayerJson* layout, const ActivityTemplate& row)
{
    return create<ExchangeActivityLayer>(layout, row);
}

ActivityLayerBase* createReceiveActivityLayer(QzLayerJson* layout, const ActivityTemplate& row)
{
    return create<ReceiveActivityLayer>(layout, row);
}

ActivityLayerBase* createBPExchangeActivityLayer(QzLayerJson* layout, const ActivityTemplate& row)
{
    return create<BPExchangeActivityLayer>(layout, row);
}

ActivityLayerBase* createLimitTimeGiveFlowerActivityLayer(QzLayerJson* layout, const ActivityTemplate& row)
{
    return create<LimitTimeGiveFlowerActivityLayer>(layout, row);
}
