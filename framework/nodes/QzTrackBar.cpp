/*
 * Builds a row of dots and a mark, and shows the choice by hiding one dot and putting the mark in
 * its place. Each change of count or pictures rebuilds the children and leaves the mark hidden
 * until setSelectIndex is called again. Dots carry their index as their tag.
 */
#include "framework/nodes/QzTrackBar.h"

#include "framework/nodes/QzSprite.h"

QzTrackBar* QzTrackBar::create() { return engine::create<QzTrackBar>(); }

bool QzTrackBar::init()
{
    useAnchor(0.5f, 0.5f);
    return true;
}

void QzTrackBar::setSpriteFile(const std::string& normalFile, const std::string& selectedFile, float scale,
                               float spacing)
{
    normalFile_ = normalFile;
    selectedFile_ = selectedFile;
    scale_ = scale;
    spacing_ = spacing;
    recreateSprites();
}

void QzTrackBar::setCount(int count)
{
    if (count <= 0) return;
    count_ = count;
    recreateSprites();
}

void QzTrackBar::recreateSprites()
{
    removeAllChildren();
    mark_ = nullptr;
    if (count_ < 1 || normalFile_.empty()) return;
    mark_ = QzSprite::create(selectedFile_);
    if (!mark_) return;
    mark_->setScale(scale_);
    mark_->setAnchor(0, 0);
    mark_->setVisible(false);
    // The tag -1 keeps the mark apart from the dots, whose tags start at 0.
    addChild(mark_, 1, -1);

    // The mark's scaled size is the slot for each dot: 5 slots of 20 with gaps of 10 make 140.
    const Size slot = mark_->boundingBox().size();
    setContentSize({count_ * slot.width + (count_ - 1) * spacing_, slot.height});
    for (int i = 0; i < count_; ++i) {
        QzSprite* dot = QzSprite::create(normalFile_);
        if (!dot) return;
        dot->setScale(scale_);
        dot->setAnchor(0, 0);
        dot->setPosition(i * (slot.width + spacing_), 0);
        addChild(dot, 0, i);
    }
}

void QzTrackBar::setSelectIndex(int index)
{
    if (index < 0 || index >= count_) return;
    if (Node* former = selectedIndex_ >= 0 ? childByTag(selectedIndex_) : nullptr) former->setVisible(true);
    selectedIndex_ = index;
    Node* dot = childByTag(index);
    // Dots are made only after the mark, so past this line mark_ isn't null.
    if (!dot) return;
    mark_->setVisible(true);
    mark_->setPosition(dot->position());
    dot->setVisible(false);
}

QzBase* QzTrackBar::clone(bool, bool)
{
    QzTrackBar* copy = create();
    copyProperties(this, copy, true);
    // Set directly, so that setSpriteFile builds the row just once.
    copy->count_ = count_;
    copy->setSpriteFile(normalFile_, selectedFile_, scale_, spacing_);
    copy->setSelectIndex(selectedIndex_);
    return copy;
}
