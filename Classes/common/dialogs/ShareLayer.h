#pragma once

#include "Classes/common/scene/Screen.h"
#include "framework/nodes/QzLayer.h"

#include <functional>
#include <string>

class QzLayerJson;
class QzSprite;
namespace engine {
class Texture;
} // namespace engine

// The page on which a picture of an outfit or a result is shared or kept. It takes the picture, shows it over the whole
// screen and slides its menu in; a tap beside the menu closes it.
class ShareLayer : public QzLayer, public Screen {
public:
    static ShareLayer* create(const std::string& background);
    ShareLayer();
    ~ShareLayer() override;
    bool init(const std::string& background);

    // What lies behind the node in the next picture; an empty name is nothing.
    void setBgSprite(const std::string& file);
    void setOnClosed(std::function<void()> callback) { onClosed_ = std::move(callback); }

    // An empty rectangle is the whole screen; in design units, or in the pixels of the screen. When no picture can be
    // taken the page closes.
    void showSnapshot(Node* node, const Rect& rect, bool withLogo, bool inFrameSize);
    void showTexture(Texture* texture);
    void showShareMenu();
    void hideShareMenu();

    // What the next share brings.
    void initShareBonus();

    void onEnter() override;
    void onLeave() override;

private:
    QzLayerJson* screenLayout() const override { return layout_; }
    void adaptOnResolution();
    void close();
    void sharePicture();
    void keepPicture();

    QzLayerJson* layout_ = nullptr; // child
    Ref<QzSprite> background_;
    Ref<Node> picture_;
    std::function<void()> onClosed_;
    Vec2 hiddenPlace_; // of the menu
    bool menuRests_ = false;
};
