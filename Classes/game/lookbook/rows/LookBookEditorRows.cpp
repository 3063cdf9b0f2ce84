/*
 * Shows the editor's rows for models and for items. In both, fill sets the picture that follows
 * from the record, while showState sets the marks, the buttons and their taps.
 */
#include "Classes/game/lookbook/rows/LookBookEditorRows.h"

#include "Classes/game/lookbook/post/LookBookComposition.h"
#include "Classes/game/util/items/CustomTextureManager.h"

// --- models ---

void LookBookModelMenu::setItemEvent(Action click, Action remove, Action add)
{
    // The plain assignments come first, so that all three actions are in place when set deals with
    // the last one.
    onClick_ = std::move(click);
    onRemove_ = std::move(remove);
    set(onAdd_, std::move(add));
}

// The names of the two pictures are the other way round.
void LookBookModelMenu::fill()
{
    const bool isOwn = modelKey <= LookBookComposition::FirstModel;
    parts().showPicture("control_player_01_icon",
                        lookBookPicture(isOwn ? "icon/lb_icon_model_friend" : "icon/lb_icon_model_me"));
}

void LookBookModelMenu::showState()
{
    // Keys below FirstModel are slots: an empty one offers the add button, a taken one the close
    // button, never both. FirstModel itself and keys above it show neither.
    const bool isSlot = modelKey < LookBookComposition::FirstModel;
    parts().show("control_player_01_choose", selected);
    parts().show("control_player_add_icon", isSlot && !active_);
    parts().show("control_player_close_icon", isSlot && active_);
    onRowTap(onClick_);
    onTap("control_player_close_icon", onRemove_);
    onTap("control_player_add_icon", onAdd_);
}

// --- items ---

void LookBookEditMenu::setItemEvent(Action click, Action remove)
{
    onClick_ = std::move(click);
    set(onDelete_, std::move(remove));
}

void LookBookEditMenu::fill()
{
    if (auto* icon = parts().find<Sprite>("control_item_icon"))
        icon->init(CustomTextureManager::getInstance()->addImage(entry.iconPath));
}

void LookBookEditMenu::showState()
{
    // The entry is the row's own copy, so setLocked changes this row but not the record it was
    // loaded from.
    parts().show("control_item_lock", entry.locked);
    parts().show("control_item_choose", selected);
    parts().show("control_item_now", isNew_);
    parts().show("control_item_delete", deleteVisible_);
    onRowTap(onClick_);
    onTap("control_item_delete", onDelete_);
}
