#pragma once

#include "framework/layouts/QzLayerJson.h"

struct PreloadJsonResourceInfo;

// Layouts of the editor's newer format, which nearly all screens use: a tree of nodes with their kind in "ctype", and
// key-frame animations with named ranges.
class QzLayerJson2x : public QzLayerJson {
public:
    QzLayerJson2x();
    ~QzLayerJson2x() override;

    bool initFromJson(const Json* root, const std::string& file) override;
    // Finds what the layout needs without building it; workers call it.
    static void parseJsonPreloadRoot(PreloadJsonResourceInfo& resources, const Json& root);

    // --- animations (QzLayerJson2xPlay.cpp) ---
    QzActionTimeline* playAllAnimation(bool stopOthers, bool loop, Node* target, TimelineCallback done) override;
    QzActionTimeline* playAnimation(const std::string& name, bool stopOthers, bool loop, Node* target,
                                    TimelineCallback done) override;
    QzActionTimeline* playAnimationOnly(const std::string& name, bool stopOthers, bool loop, Node* target,
                                        TimelineCallback done) override;
    void stopAllAnimation() override;
    float getAnimationDuration(const std::string& name) override;
    QzActionTimeline* getActionTimeline() override;

    // Nothing in the game calls these.
    QzActionTimeline* playAnimationFramesOnly(const std::string& name, bool stopOthers, bool loop, Node* target,
                                              TimelineCallback done) override;
    QzActionTimeline* playAnimationRelative(Node* target, const std::string& name, bool stopOthers, bool loop,
                                            TimelineCallback done) override;

protected:
    Node* createJsonNodeByType(const std::string& name, JsonNodeType type, const std::string& file,
                               const std::string& atlasFile, bool horizontal) override;

private:
    struct Play;
    QzActionTimeline* start(const Play& play);

    // Each gives the node to use, which may be another one, or null to skip it with its subtree.
    Node* readNode(const Json& json, Node* node, JsonNodeType type);
    Node* readOptions(const Json& json, Node* node, JsonNodeType type);
    void readChildren(const Json& json, Node* node, JsonNodeType type);
    void readGeneral(const Json& json, Node* node, JsonNodeType type);
    Node* readLayer(const Json& json, Node* node);
    Node* readSprite(const Json& json, Node* node);
    Node* readImageView(const Json& json, Node* node);
    Node* readButton(const Json& json, Node* node);
    Node* readLabel(const Json& json, Node* node);
    Node* readBitmapFontLabel(const Json& json, Node* node);
    Node* readSkeleton(const Json& json);
    Node* readScrollLayer(const Json& json, JsonNodeType type);
    Node* readParticles(const Json& json);
    Node* readNestedLayout(const Json& json, Node* node);

    Ref<QzActionTimeline> timeline_;
};
