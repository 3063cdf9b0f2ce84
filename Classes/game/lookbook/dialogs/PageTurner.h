#pragma once

#include <functional>

class Screen;
namespace engine {
class Node;
}

// The two buttons and "pagenum_label" below a list of players that the server sends a page at a time.
class PageTurner {
public:
    static constexpr int PageSize = 6;

    // `ask` gets the page that is wanted, from 1 on. Nothing changes before show().
    void init(Screen& screen, const char* previousButton, const char* nextButton, std::function<void(int)> ask);
    // That page has come, of a list of so many players.
    void show(int page, int players);
    int page() const { return page_; }

private:
    Screen* screen_ = nullptr; // holds the turner
    engine::Node *previous_ = nullptr, *next_ = nullptr;
    int page_ = 1;
};
