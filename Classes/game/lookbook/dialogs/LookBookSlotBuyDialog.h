#pragma once

class PBase;
class TipDialog;

// Sells further places for posts, any number of those that are left. Open it only while there are some.
TipDialog* showLookBookSlotBuyDialog(PBase* scene, int zOrder);
