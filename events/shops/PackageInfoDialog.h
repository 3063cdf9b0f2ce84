#pragma once

#include "Classes/common/dialogs/TipDialog.h"

class IapGiftPackageItem;

// What is in a gift package, beside a figure in its clothes or under its picture. A tap on an item tells about it.
class PackageInfoDialog : public TipDialog {
public:
    // Without a price. A tap beside it closes it.
    static void showView(IapGiftPackageItem& package, PBase* scene);

    // A layout with "outfit_model" has the contents at its side.
    bool init(const std::string& layout, IapGiftPackageItem& package, PBase* scene);
};

// Null for an id that names none. Don't keep it: the next save builds the packages anew.
IapGiftPackageItem* packageById(int id);
// False for those, too.
bool canBuyPackage(int id);
