#pragma once

#include "Classes/game/util/text/UILabelHelper.h"
#include "framework/nodes/QzLayer.h"

#include <string>

class QzLayerJson;
class QzSprite;

// An entry of a list: a background that gives it its size, a highlight, an icon and a name, each optional. An entry is
// designed once in a layout file; the template operations place its parts exactly like the nodes of that file.
class MenuItemBase : public QzLayer {
public:
    // What they look like is up to the kind of entry.
    virtual bool getSelectStatus() const { return selected_; }
    virtual void setSelectStatus(bool selected) { selected_ = selected; }
    virtual bool getLockStatus() const { return locked_; }
    virtual void setLockStatus(bool locked) { locked_ = locked; }

    // --- parts at a place of their own ---
    // Nothing in the game calls these.
    void initBgSprite(const std::string& file, Vec2 position, float scale = 1, float rotation = 0);
    // Hidden at first.
    void initSelectedSprite(const std::string& file, Vec2 position, float scale = 1, float rotation = 0);
    void initIconSprite(const std::string& file, Vec2 position, float scale = 1, float rotation = 0);
    void initNameLabel(const std::string& text, const std::string& font, int size, Vec2 position);

    // --- parts in the place of a node of the template; one that the template lacks is left out ---
    void loadSpriteFromTemplate(const QzLayerJson* layout, const std::string& name, QzSprite* sprite);
    // These take the place of what the slot held before.
    void loadSpriteFromTemplate(const QzLayerJson* layout, const std::string& name, const std::string& file,
                                QzSprite** slot);
    // The template's own sprite once more, added nowhere.
    static QzSprite* copyJsonSprite(const QzLayerJson* layout, const std::string& name);

    // A button that still lets its list be dragged.
    static void initButtonClickEvent(QzSprite* sprite, TouchCallback onClick);

    // Nothing in the game calls these.
    void loadLabelFromTemplate(const QzLayerJson* layout, const std::string& name, const std::string& text,
                               const std::string& font, float size, Color4 color, Label** slot);
    void loadLabelFromTemplate(const QzLayerJson* layout, const std::string& name, const std::string& text,
                               UILabelConfig style, Label** slot);

protected:
    QzSprite* bgSprite = nullptr;
    QzSprite* selectedSprite = nullptr;
    QzSprite* iconSprite = nullptr;
    Label* nameLabel = nullptr;

private:
    QzSprite* addSprite(const std::string& file, Vec2 position, float scale, float rotation, int zOrder);
    void putLabel(const QzLayerJson* layout, const std::string& name, Label* label, Label** slot);

    bool selected_ = false, locked_ = false;
};
