#pragma once

#include <any>

// What a cell of a list shows. The kind of cell says what it expects.
struct CusLoadData {
    int key = -1;
    std::any record, more; // a value, or the address of one that outlives the list
    int value = 0;

    // An empty one when the record is of another type.
    template <class T>
    T as() const
    {
        const T* found = std::any_cast<T>(&record);
        return found ? *found : T{};
    }
};

using CusTableLoadData = CusLoadData;
