#pragma once

#include "Classes/game/lookbook/LookBookLogKey.h"
#include "Classes/game/util/items/ClothesSet.h"
#include "engine/core/Geometry.h"

#include <map>
#include <optional>
#include <string>
#include <string_view>

class QzLayer;
class QzSprite;
class RoomModel;
namespace engine {
class Node;
}

// A model or an item on the stage.
struct LookBookLogNodeInfo {
    int id = 0; // an item, or the key of a model
    float scale = 1, rotation = 0;
    bool flipX = false;
    engine::Vec2 position;
    int zOrder = 1;
};

// A piece of a card frame. Those between the two named ones are the template's stickers.
struct LookBookLogGreetingCard {
    static constexpr int CardBackground = 0, ContentBackground = 100;

    int templateId = 0;
    int part = -1;
    int zOrder = 1;

    // Of its sprite in the template's layout.
    static std::string spriteName(int part);
};

// What a post shows: models and items on a stage before a background, perhaps in a card frame, with a caption and the
// part of it all that lists show. It travels as a JSON text, the "view".
struct LookBookComposition {
    // The owner's further models count down from her first one, the partner's of a group photo up.
    static constexpr int FirstModel = 101, FirstPartnerModel = 102, LastPartnerModel = 105;
    static constexpr int MostModels = 12;
    enum Type : int { OwnPost = 1, GroupPhoto = 2 };
    enum Crop : int { Square = 0, Upright = 1, Wide = 2 };

    static constexpr engine::Size PictureSize{768, 1363}, StageSize{330, 900};
    static constexpr engine::Vec2 StagePosition{150, 220};

    std::map<int, LookBookLogNodeInfo> nodes;
    std::map<int, LookBookLogGreetingCard> cards; // by part
    std::map<int, ClothesSet> modelOutfits;
    int backgroundId = 0;
    int type = 0;
    std::string text;
    int rectType = 0;
    float rectX = 40, rectY = 800; // the crop's lower left corner in the picture
    LookBookLogKey originKey;      // the partner's post

    // --- reading and writing; what was read is written with the same numbers ---

    // None for a text that is no JSON object. Anybody may have written it: amounts and numbers are bounded, far above
    // what the editor makes.
    static std::optional<LookBookComposition> fromJson(std::string_view view);
    std::string toJson() const;
    // The same, escaped to stand between quotes: the form of requests and of enter commands.
    static std::optional<LookBookComposition> fromEscaped(std::string_view view);
    std::string toEscaped() const;

    // A group photo as a post of its owner alone.
    LookBookComposition withoutPartner() const;

    // --- drawing (LookBookCompositionDrawing.cpp) ---

    // The whole picture, without the caption, at 43,0. Its child "stage" holds all but the background.
    QzLayer* createShowLayer() const;
    // All but the background, as children of a node that lies at StagePosition.
    void putOnStage(engine::Node* stage) const;
    // One thing of the stage, placed as the node says. Null for an item that the catalogue doesn't know.
    static QzSprite* createItem(const LookBookLogNodeInfo& node);
    static RoomModel* createModel(const LookBookLogNodeInfo& node, const ClothesSet& outfit);
    // The crop as one texture on a sprite that fills the placeholder, as its child. When pictures of clothes have to be
    // fetched first, it is taken again once they are there.
    void showCropOn(engine::Node* placeholder) const;
};
