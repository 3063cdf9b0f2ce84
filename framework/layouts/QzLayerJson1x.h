#pragma once

#include "engine/animation/Action.h"
#include "framework/layouts/QzLayerJson.h"

#include <map>

struct PreloadJsonResourceInfo;

// Layouts of the editor's older format: a tree of widgets placed relative to their parents' anchors, perhaps with
// sprite sheets, and simple key-frame animations that play by name.
class QzLayerJson1x : public QzLayerJson {
public:
    bool initFromJson(const Json* root, const std::string& file) override;
    // Finds what the layout needs without building it; workers call it.
    static void parseJsonPreloadRoot(PreloadJsonResourceInfo& resources, const Json& root);

    // --- animations; the file says which ones loop, and they never give a timeline ---
    QzActionTimeline* playAllAnimation(bool stopOthers, bool loop, Node* target, TimelineCallback done) override;
    QzActionTimeline* playAnimation(const std::string& name, bool stopOthers, bool loop, Node* target,
                                    TimelineCallback done) override;
    void stopAnimation(const std::string& name);
    void stopAllAnimation() override;
    float getAnimationDuration(const std::string& name) override;

    // Nothing in the game calls these.
    bool isAnimationLoop(const std::string& name) const;
    bool isAnimationPlaying(const std::string& name) const;

protected:
    Node* createJsonNodeByType(const std::string& name, JsonNodeType type, const std::string& file,
                               const std::string& atlasFile, bool horizontal) override;

private:
    // One action for each animated node.
    struct QzJsonAnimation {
        struct Part {
            Weak<Node> node;
            Ref<Action> action;
        };
        std::vector<Part> parts;
        float duration = 0;
        bool loop = false;
    };

    void loadSpriteSheets(const Json& root, const std::string& file);
    // Null skips the widget with its subtree.
    Node* readChild(const Json& widget);
    void readChildren(const Json& widget, Node* node, JsonNodeType type);
    Node* readOptions(const Json& options, Node* node, JsonNodeType type);
    void showPicture(QzSprite* sprite, const std::string& file) const;
    void readSprite(const Json& options, QzSprite* sprite) const;
    void readButton(const Json& options, QzButton* button) const;
    Node* readScrollLayer(const Json& options, JsonNodeType type);
    Node* readSkeleton(const Json& options);
    void readAnimations(const Json& root);
    QzJsonAnimation readAnimation(const Json& animation) const;

    bool usesFrames_ = false; // pictures are frames of the file's sprite sheets
    std::map<std::string, QzJsonAnimation> animations_;
};
