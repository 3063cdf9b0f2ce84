#pragma once

#include "framework/nodes/QzLayer.h"

#include <string>
#include <string_view>

namespace engine {
class Label;
class ProgressNode;
} // namespace engine
class QzSprite;

// A part of a layout, or a copy of one as the cells of lists show it. Its nodes are found by name below it. What it
// lacks is skipped, so that one kind of cell serves layouts with more or fewer parts. It holds nothing.
class LayoutPart {
public:
    // One without any node.
    LayoutPart() = default;
    explicit LayoutPart(Node* root) : root_(root) {}
    // A visible copy in the lower left corner of `parent`.
    static LayoutPart copy(QzLayer* design, Node* parent);

    Node* root() const { return root_; }
    explicit operator bool() const { return root_; }

    template <class T = Node>
    T* find(std::string_view name) const
    {
        return root_ ? dynamic_cast<T*>(root_->findByName(name)) : nullptr;
    }
    QzSprite* sprite(std::string_view name) const;

    // With the text that stands in its place.
    void show(std::string_view name, bool visible) const;
    // Shrunk to its placeholder. An empty text clears the label.
    Label* write(std::string_view name, const std::string& text) const;
    // The words that the layout has for it.
    Label* writeOwnText(std::string_view name) const;
    // A stretched one keeps its size.
    void showPicture(std::string_view name, const std::string& file) const;
    // Without a look while it is pressed.
    void onClick(std::string_view name, const QzBase::TouchCallback& onClick, bool swallows) const;
    // The bar that stands in place of this sprite and fills its picture from the left.
    ProgressNode* bar(std::string_view name) const;

private:
    Node* root_ = nullptr;
};
