#pragma once

#include "engine/nodes/Node.h"

namespace engine {

// Shows its children only where the stencil node has pixels whose alpha lies above the threshold, or, inverted, only
// elsewhere. With the threshold at 1, as at the start, whole rectangles count. Its own content size is (0, 0). It works
// inside clipped lists and render targets.
class ClippingNode : public Node {
public:
    bool init(Node* stencil = nullptr);
    Node* stencil() const { return stencil_; }
    void setStencil(Node* stencil);
    float alphaThreshold() const { return threshold_; }
    void setAlphaThreshold(float threshold) { threshold_ = threshold; }
    void setInverted(bool inverted) { inverted_ = inverted; }

    void onEnter() override;
    void onEntered() override;
    void onLeaving() override;
    void onLeave() override;
    void cleanup() override;
    void visit(Renderer& renderer, const Transform& parentToWorld, bool parentMoved) override;

private:
    Ref<Node> stencil_;
    float threshold_ = 1;
    bool inverted_ = false;
};

} // namespace engine
