#pragma once

#include "engine/data/Json.h"
#include "engine/text/Label.h"
#include "framework/nodes/QzButton.h"
#include "framework/nodes/QzLayer.h"
#include "framework/nodes/QzSprite.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace engine {
class Particles;
}
class QzActionTimeline;
class QzScrollLayer;
class QzSkeletonAnimation;

enum class JsonNodeType {
    Unknown,
    Layer,
    Sprite,
    Button,
    Label,
    Skeleton,
    BitmapFontLabel,
    ScrollView,
    ListView,
    PageView,
    ImageView,
    Particles,
    NestedLayout,
    TiledMap,
};

// A screen built from a layout file. Its named nodes are found by name, the first one in file order wins; names inside
// a nested layout belong to that layout.
class QzLayerJson : public QzLayer {
public:
    using TimelineCallback = std::function<void(QzActionTimeline*)>;

    // Tells the file's format by itself. A missing or unreadable file gives none, with a log line.
    static QzLayerJson* create(const std::string& file);

    static Bytes readJsonFileData(const std::string& file);
    static std::unique_ptr<Json> readJsonFromFile(const std::string& file);
    static bool isJson1x(const Json* root) { return root->find("widgetTree"); }

    // --- nodes by name; null for an unknown name or another kind ---
    int getSubNodeCount() const { return static_cast<int>(nodes_.size()); }
    int getSubNodeIndexByKey(std::string_view name) const;
    Node* getSubNodeByIndex(int index) const;
    Node* getSubNode(std::string_view name) const { return getSubNodeByIndex(getSubNodeIndexByKey(name)); }
    template <class T>
    T* getSub(std::string_view name) const
    {
        return dynamic_cast<T*>(getSubNode(name));
    }
    QzBase* getSubBase(std::string_view name) const { return convertToQzBase(getSubNode(name)); }
    // Image views and buttons are sprites, buttons are image views, scroll layers and nested layouts are layers.
    QzSprite* getSubSprite(std::string_view name) const { return getSub<QzSprite>(name); }
    QzSpriteImageView* getSubImageView(std::string_view name) const { return getSub<QzSpriteImageView>(name); }
    QzLayer* getSubLayer(std::string_view name) const { return getSub<QzLayer>(name); }
    Label* getSubLabel(std::string_view name) const { return getSub<Label>(name); }
    const std::string& getJsonFileName() const { return fileName_; }

    void addSubNode(std::string name, Node* node) { nodes_.push_back({std::move(name), node}); }
    // The first node of that name is exchanged in the list, or a new entry made; the tree stays as it is.
    void setSubNode(const std::string& name, Node* node);

    // Nothing in the game calls these.
    const std::string* getSubKeyByNode(const Node* node) const;
    const std::string& getSubKeyByIndex(int index) const { return nodes_[index].name; }
    QzButton* getSubButton(std::string_view name) const { return getSub<QzButton>(name); }
    QzSkeletonAnimation* getSubSkeleton(std::string_view name) const;
    QzScrollLayer* getSubScrollLayer(std::string_view name) const;
    Particles* getSubParticle(std::string_view name) const;
    QzLayerJson* getSubLayerJson(std::string_view name) const { return getSub<QzLayerJson>(name); }
    // In the tree and in the list; optionally with place, scale, rotation, opacity and colour of the old node.
    void replaceSubNode(const std::string& name, Node* node, bool copyProperties);
    void removeSubNode(const std::string& name, bool cleanup = true);
    // Effect type 0: no press look, 1: the default one, others leave it as it is.
    QzBase* setSubNodeOnClick(const std::string& name, TouchCallback onClick, int effectType = 1, int touchPriority = 0,
                              bool swallowsTouches = true);

    // --- animations of the file; null when nothing was started ---
    virtual QzActionTimeline* playAllAnimation(bool stopOthers, bool loop, Node* target = nullptr,
                                               TimelineCallback done = {}) = 0;
    virtual QzActionTimeline* playAnimation(const std::string& name, bool stopOthers, bool loop, Node* target = nullptr,
                                            TimelineCallback done = {}) = 0;
    virtual QzActionTimeline* playAnimationOnly(const std::string&, bool, bool, Node* = nullptr, TimelineCallback = {})
    {
        return nullptr;
    }
    virtual void stopAllAnimation() = 0;
    virtual float getAnimationDuration(const std::string& name) = 0;
    virtual QzActionTimeline* getActionTimeline() { return nullptr; }

    // Fills the layout anew from a parsed file.
    virtual bool initFromJson(const Json* root, const std::string& file);
    bool initFromJsonFile(const std::string& file);

    // Nothing in the game calls these.
    virtual QzActionTimeline* playAnimationFramesOnly(const std::string&, bool, bool, Node* = nullptr,
                                                      TimelineCallback = {})
    {
        return nullptr;
    }
    virtual QzActionTimeline* playAnimationRelative(Node*, const std::string&, bool, bool, TimelineCallback = {})
    {
        return nullptr;
    }

protected:
    virtual Node* createJsonNodeByType(const std::string& name, JsonNodeType type, const std::string& file,
                                       const std::string& atlasFile, bool horizontal);
    // Called for every node but the root, after its subtree has been read and before its parent adds it.
    virtual void readJsonNodeCompleted(const std::string&, Node*) {}

private:
    struct Entry {
        std::string name;
        Node* node;
    };
    std::vector<Entry> nodes_;
    std::string fileName_;
};
