#pragma once

#include "Classes/common/dialogs/TipDialog.h"

#include <functional>
#include <vector>

class ItemBase;
enum class ItemBaseAccess : int;
struct ItemWay;

// Where an item can be got: a list of its ways. A tap on one leads there, clears its level at once, or says why not.
//
// Scenes open it with PBase::showItemAccess().
class ItemAccess : public TipDialog {
public:
    // Told of every tap on a way, before the player goes.
    using Chosen = std::function<void(ItemBase*, ItemBaseAccess)>;

    // Null for an item that the catalogue doesn't know.
    static ItemAccess* create(int itemId, PBase* scene, Chosen onChosen = {});
    bool init(int itemId, PBase* scene, Chosen onChosen);

    // False, and nothing changes, for an unknown item.
    bool reloadContent(int itemId, Chosen onChosen);
    std::string getItemTypeString() const;

    // For guides. The first entry of a kind, given as its number; all levels that drop the item count as one kind.
    QzBase* getAccessBtn(const std::string& kind) const;
    QzBase* getBgSprite() const;

    void onEnter() override;
    void onLeave() override;

private:
    void onShow() override;
    void showCount();
    void initAccessMenu();
    void fitTo(std::size_t ways);
    QzLayer* createEntry(const ItemWay& way);
    void onAccessMenuEntryClick(const ItemWay& way);
    void clearTask(int levelId);

    ItemBase* item_ = nullptr;
    Chosen onChosen_;
    std::vector<std::pair<ItemBaseAccess, QzLayer*>> entries_; // children
    float spareHeight_ = 0;                                    // that the panel lacks
};
