#pragma once

#include "framework/nodes/QzSprite.h"

// A sprite that is added to what lies under it, as usual, or from which that is subtracted, or the other way round. Its
// children are drawn the same way.
class QzSpriteBlendEquation : public QzSprite {
public:
    // Also when the picture is missing.
    static QzSpriteBlendEquation* create(const std::string& file);

    void visit(Renderer& renderer, const Transform& parentToWorld, bool parentMoved) override;

    // Nothing in the game calls these.
    void setBlendGlFuncAdd() { mode_ = Add; }
    void setBlendGlFuncSubtract() { mode_ = Subtract; }
    void setBlendGlFuncReverseSutract() { mode_ = ReverseSubtract; }

private:
    // As the graphics card numbers them.
    enum Equation { Add = 0x8006, Subtract = 0x800A, ReverseSubtract = 0x800B } mode_ = Add;
};
