#pragma once

#include <string>

struct DressUpScore;

// What somebody says about a scored outfit, and the picture of who says it.
struct RatingComment {
    std::string text, picture;

    // By level: nobody judges a result without one (0), the pet comments on the first five.
    static RatingComment of(int levelId, const DressUpScore& score);
};
