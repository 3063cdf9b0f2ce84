#pragma once

class PBase;
class PackageDialog;
class TipDialog;

// The boxes that the player owns, a page for each kind. There she opens them.
class RandomBoxDialog {
public:
    static TipDialog* showView(PBase* scene);
};

// What one box may hold, whether she has it or not.
class RandomBoxDetailDialog {
public:
    static TipDialog* showView(int boxId, PBase* scene);
};

// Sells the packages whose first item is a box, which is opened at once. Empty and not shown yet.
PackageDialog* createRandomBoxGiftBuyDialog(PBase* scene);
