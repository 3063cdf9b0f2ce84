/*
 * Declares one factory function for each kind of page, so that a caller can build a page without
 * seeing its class. PageMaker is a function type and not a pointer, so the names declared with it
 * are ordinary functions. A definition with other parameters would count as a separate overload
 * and leave the declared one unresolved at link time.
 */
#pragma once

#include "events/dialog/ActivityLayerBase.h"

// Each kind of page is private to its source file, which has one of these.
using PageMaker = ActivityLayerBase*(QzLayerJson* pageLayout, const ActivityTemplate& row);

// PlainLayers.cpp
PageMaker createExchangeActivityLayer, createReceiveActivityLayer, createBPExchangeActivityLayer,
    createLimitTimeGiveFlowerActivityLayer;
// EntryLayers.cpp
PageMaker createMysteryShopLimitTimeActivityLayer, createWorldBossActivityLayer, createProbabilityUPActivityLayer,
    createBoutiqueDiscountActivityLayer;
// RechargeLayers.cpp
PageMaker createRechargeRewardOfOneActivityLayer, createAccumulatedRechargeActivityLayer;
// TreasureLayers.cpp
PageMaker createMapFindTreasureActivityLayer, createNewFavorPointLayerActivityLayer;

PageMaker createBargainActivityLayer;
PageMaker createEventActivityLayer;
PageMaker createFavorPointActivityLayer;
PageMaker createFullServerEventActivityLayer;
PageMaker createGreetingCardsActivityLayer;
PageMaker createLimitClothingActivityLayer;
PageMaker createLoginRewardActivityLayer;
PageMaker createLotteryLimitTimeActivityLayer;
PageMaker createRecallFriendActivityLayer;
PageMaker createTask9BoxActivityLayer;
PageMaker createTransformationActivityLayer;
