/*
 * Draws clipping nodes on a canvas of 4 by 2 pixels and compares the result as text, one letter a
 * pixel with a dot where nothing was drawn and the top row first. Stencils are pictures written in
 * the same letters, so each expected text can be worked out from them by hand.
 */
#include "engine/nodes/Clipping.h"
#include "tests/support/Canvas.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

class ClippingNodes : public testing::Test {
protected:
    // Puts the node's lower left corner on its position, so that the pixels of a picture fall on
    // those of the canvas.
    static Node* bottomLeft(Node* node)
    {
        node->setAnchor(0, 0);
        return node;
    }
    static ColorLayer* fill(Color4 color) { return create<ColorLayer>(color, Size{4, 2}); }
    static ClippingNode* clip(const std::string& stencil, float threshold = 0)
    {
        auto* node = create<ClippingNode>(bottomLeft(create<Sprite>(Canvas::picture(stencil))));
        node->setAlphaThreshold(threshold);
        return node;
    }
    static std::string drawn(Node* node) { return Canvas(4, 2).draw(node).rows(); }

    Player player;
};

} // namespace

TEST_F(ClippingNodes, CutByThePictureOfTheStencil)
{
    ClippingNode* node = clip("r..r\n.rr.");
    node->addChild(fill({0, 0, 255}));
    EXPECT_EQ(drawn(node), "b..b\n.bb.");
    node->setInverted(true);
    EXPECT_EQ(drawn(node), ".bb.\nb..b");
    node->setInverted(false);
    node->setAlphaThreshold(1); // the whole rectangle
    EXPECT_EQ(drawn(node), "bbbb\nbbbb");
    // Without a stencil nothing passes, and inverted everything does.
    node->setStencil(nullptr);
    EXPECT_EQ(drawn(node), "....\n....");
    EXPECT_EQ(node->contentSize(), Size());
    node->setInverted(true);
    EXPECT_EQ(drawn(node), "bbbb\nbbbb");

    // The stencil lives on stage with its node.
    player.scene()->addChild(node);
    // The references keep both layers alive after the node lets go of them, so they can still be
    // asked whether they run.
    const Ref<Node> first = fill({}), second = fill({});
    node->setStencil(first);
    EXPECT_TRUE(first->isRunning());
    node->setStencil(second);
    EXPECT_TRUE(second->isRunning() && !first->isRunning());
}

TEST_F(ClippingNodes, CutEachOther)
{
    ClippingNode* outer = clip("rrr.\nrrr.");
    ClippingNode* inner = clip(".rrr\n....");
    inner->addChild(fill({0, 255, 0}));
    outer->addChild(inner);
    outer->addChild(bottomLeft(create<Sprite>(Canvas::picture("wwww"))));
    // In the top row the stencils share only the two middle pixels. The white row is drawn after
    // the inner node and reaches its left pixel, so by then only the outer stencil may cut.
    EXPECT_EQ(drawn(outer), ".gg.\nwww.");
}

TEST_F(ClippingNodes, StayInsideARectangleAndLeaveNothingBehind)
{
    // A scissor clip around a stencil clip around a scissor clip, and a plain neighbour after them.
    class Cut : public Node {
    public:
        explicit Cut(Rect area) : area(area) {}
        void visit(Renderer& renderer, const Transform& parentToWorld, bool moved) override
        {
            // The renderer takes the area in world coordinates. Push and pop must enclose the
            // visit, or the clip would miss the children or stay for later nodes.
            renderer.pushClip(parentToWorld.apply(area));
            Node::visit(renderer, parentToWorld, moved);
            renderer.popClip();
        }
        Rect area;
    };
    const auto outer = Ref<Cut>::adopt(new Cut({1, 0, 3, 2}));
    const auto inner = Ref<Cut>::adopt(new Cut({0, 1, 3, 1}));
    ClippingNode* stencil = clip("rr.r\nrrrr");
    stencil->addChild(inner);
    inner->addChild(fill({255, 0, 0}));
    outer->addChild(stencil);
    const auto root = Ref<Node>::adopt(new Node);
    root->addChild(outer);
    // In the top row the outer area leaves columns 1 to 3, the inner one 0 to 2 and the stencil 0,
    // 1 and 3, so only column 1 is left.
    EXPECT_EQ(drawn(root), ".r..\n....");
    root->addChild(bottomLeft(create<Sprite>(Canvas::picture("wwww"))));
    // The neighbour fills its whole row, which it can do only if all three clips are undone.
    EXPECT_EQ(drawn(root), ".r..\nwwww");
}
