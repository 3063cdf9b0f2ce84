#pragma once

#include "framework/nodes/QzLayer.h"

#include <functional>
#include <string>

namespace engine {
class Label;
class ProgressNode;
} // namespace engine
class TextButton;

// A part of a layout that shows a task or a reward: a row, a tab, a box, a page. Its nodes are found by name. It only
// looks at the layer, which belongs to its parent.
class TaskPart {
public:
    explicit TaskPart(QzLayer* layer) : layer_(layer) {}
    // A visible copy, in the pattern's place unless it is given another parent.
    static TaskPart copyOf(QzLayer* pattern, Node* parent = nullptr);

    QzLayer* layer() const { return layer_; }
    // As Screen::need().
    template <class T>
    T* need(const std::string& name) const
    {
        if (T* node = dynamic_cast<T*>(layer_->findByName(name))) return node;
        T* standIn = engine::create<T>();
        reportMissing(name, standIn);
        return standIn;
    }

    // A label goes with its placeholder.
    void show(const std::string& name, bool shown) const;
    // Without a text the placeholder's own. One line that shrinks to fit, or as many as it takes.
    Label* write(const std::string& name, const std::string& text = {}) const;
    Label* writeWrapped(const std::string& name, const std::string& text) const;
    // As large as the sprite is now.
    void showItem(const std::string& sprite, int itemId) const;
    void showPicture(const std::string& sprite, const std::string& file) const;
    // In place of "button_" + style, or of the node that is named.
    TextButton* putButton(int style, std::function<void()> action, const std::string& place = {}) const;

    // The sprite as a bar that fills from the left.
    ProgressNode* putBar(const std::string& sprite) const;
    // PREFIX + "_bar" and PREFIX + "_label": "3/5". What takes nothing is full.
    void showProgress(const std::string& prefix, int progress, int target) const;

private:
    void reportMissing(const std::string& name, Node* standIn) const;

    QzLayer* layer_;
};

// Of a button that putButton() has made.
std::string buttonName(int style);
// "x5"
std::string countText(int count);
