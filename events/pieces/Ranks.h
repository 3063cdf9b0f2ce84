#pragma once

#include <vector>

// What follows two rows that share the first rank: the third, or the second.
enum class AfterTie { Skip, Next };

// Gives rows that stand best first their `rank` by their `score`. Equal scores share one.
template <class Row>
void rankWithTies(std::vector<Row>& rows, AfterTie after = AfterTie::Skip)
{
    for (std::size_t i = 0; i < rows.size(); ++i) {
        if (i > 0 && rows[i].score == rows[i - 1].score)
            rows[i].rank = rows[i - 1].rank;
        else
            rows[i].rank = i > 0 && after == AfterTie::Next ? rows[i - 1].rank + 1 : static_cast<int>(i) + 1;
    }
}
