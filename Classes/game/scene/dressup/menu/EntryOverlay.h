#pragma once

#include "framework/nodes/QzLayer.h"

class RoomScrollItem;

// What a wardrobe menu lays over one entry of its list. The menu keeps it and moves it from entry to entry; its parts
// are copies of those in a layer of the room's layout.
class EntryOverlay : public QzLayer {
public:
    // As large as the source; false without it.
    bool init(QzLayer* source);

    void layOver(RoomScrollItem* entry);
    // The entry that it lies on, or null.
    RoomScrollItem* entry() const;

protected:
    // Null when the source lacks it.
    template <class T>
    T* copyPart(const char* name)
    {
        return dynamic_cast<T*>(copyPart(name));
    }

private:
    Node* copyPart(const char* name);

    Ref<QzLayer> source_;
};
