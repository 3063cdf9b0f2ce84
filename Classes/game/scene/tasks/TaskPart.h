#pragma once

#include "Classes/common/widgets/LayoutPart.h"

#include <functional>
#include <string>

class TextButton;

// A part of a layout that shows a task or a reward: a row, a tab, a box, a page.
class TaskPart : public LayoutPart {
public:
    explicit TaskPart(QzLayer* layer) : LayoutPart(layer) {}
    // A visible copy, in the pattern's place unless it is given another parent.
    static TaskPart copyOf(QzLayer* pattern, Node* parent = nullptr);

    QzLayer* layer() const { return static_cast<QzLayer*>(root()); }
    // As Screen::need().
    template <class T>
    T* need(const std::string& name) const
    {
        if (T* node = find<T>(name)) return node;
        T* standIn = engine::create<T>();
        reportMissing(name, standIn);
        return standIn;
    }

    // In as many lines as it takes.
    Label* writeWrapped(const std::string& name, const std::string& text) const;
    // As large as the sprite is now.
    void fitItem(const std::string& sprite, int itemId) const;
    void fitPicture(const std::string& sprite, const std::string& file) const;
    // In place of "button_" + style, or of the node that is named.
    TextButton* putButton(int style, std::function<void()> action, const std::string& place = {}) const;

    // The sprite as a bar that fills from the left.
    ProgressNode* putBar(const std::string& sprite) const;
    // PREFIX + "_bar" and PREFIX + "_label": "3/5". What takes nothing is full.
    void showProgress(const std::string& prefix, int progress, int target) const;

private:
    void reportMissing(const std::string& name, Node* standIn) const;
};

// Of a button that putButton() has made.
std::string buttonName(int style);
// "x5"
std::string countText(int count);
