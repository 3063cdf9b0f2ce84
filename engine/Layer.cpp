/*
 * Sets up the starting size, anchor and colours of layers and scenes, which take the window's size
 * unless a colour layer is given its own. A colour's alpha is kept apart, as the node's opacity.
 */
#include "engine/Layer.h"

#include "engine/View.h"

namespace engine {

Layer::Layer()
{
    setIgnoresAnchor(true);
    setAnchor(0.5f, 0.5f);
    setContentSize(View::get().windowSize());
}

bool ColorLayer::init(Color4 color) { return init(color, View::get().windowSize()); }

bool ColorLayer::init(Color4 color, Size size)
{
    setColor(Color3(color));
    setOpacity(color.a);
    setContentSize(size);
    return true;
}

bool GradientLayer::init(Color4 start, Color4 end, Vec2 direction)
{
    setColors(start, end);
    setDirection(direction);
    // White at full opacity leaves the gradient's own colours unchanged when draw multiplies by
    // them.
    return ColorLayer::init({255, 255, 255, 255});
}

void GradientLayer::setColors(Color4 start, Color4 end)
{
    start_ = start;
    end_ = end;
}

void GradientLayer::setDirection(Vec2 direction) { direction_ = direction; }

bool Scene::init()
{
    setIgnoresAnchor(true);
    setAnchor(0.5f, 0.5f);
    setContentSize(View::get().windowSize());
    return true;
}

} // namespace engine
