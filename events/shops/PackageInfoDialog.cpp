/*
 * Fills a dialog with the contents of one gift package, and looks packages up by id for the shop
 * pages. showView picks one of two layouts by the package's type, and init then arranges picture,
 * figure and contents by the nodes it finds there.
 */
#include "events/shops/PackageInfoDialog.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/purchases/PackageParts.h"
#include "Classes/game/util/purchases/IapGiftPackageManager.h"
#include "framework/layouts/QzLayerJson.h"

void PackageInfoDialog::showView(IapGiftPackageItem& package, PBase* scene)
{
    const std::string layout = std::string("game/json/UI/System/event/event_31_customize/event_31_package_show") +
                               (package.type ? "01.json" : "02.json");
    auto* dialog = engine::create<PackageInfoDialog>(layout, package, scene);
    // Null if init failed, in which case nothing opens.
    if (!dialog) return;
    dialog->show(scene);
    dialog->setClickOutsideCloseByTipModalDialog(true);
}

bool PackageInfoDialog::init(const std::string& layout, IapGiftPackageItem& package, PBase* scene)
{
    if (!TipDialog::init(layout, scene)) return false;
    setDialogTouchRect("popup_bg");
    write("title_text_label", package.packageName);
    writeOwnText("include_label");
    const PackageParts parts(layoutJson, package);
    // The layout decides here, not the type: without a place for a figure there is a large picture
    // above rows of four.
    if (!layoutJson->getSubNode("outfit_model")) {
        PackageParts::showPicture(layoutJson, "sale_item", package.modelFile);
        parts.showContents("item_scroll_rect", {.perRow = 4, .rowSpacing = 30, .opensDetailsOn = scene});
        return true;
    }
    // Figure and picture share this layout. A package with a type gets the figure and an empty
    // picture, one without a type gets its icon.
    PackageParts::showPicture(layoutJson, "sale_item", package.type ? "" : package.iconFile);
    if (package.type) parts.showModel("outfit_model");
    parts.showContents("item_scroll_rect", {.opensDetailsOn = scene});
    return true;
}

IapGiftPackageItem* packageById(int id) { return IapGiftPackageManager::getInstance()->getIapGiftPkgItemById(id); }

bool canBuyPackage(int id)
{
    IapGiftPackageItem* package = packageById(id);
    return package && package->isHavaBuyCount();
}
