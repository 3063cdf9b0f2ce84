#pragma once

#include <map>

class LookBookHelper {
public:
    // Why a post can be taken down: the text of each reason. (The name is spelt as everybody spells it.)
    static inline const std::map<int, int> s_lookbookWithDrawResonTextIds{{1, 700152}, {2, 700153}};
};
