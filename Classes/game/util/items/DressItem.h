#pragma once

#include "Classes/game/util/items/ItemBase.h"
#include "Classes/game/util/items/ItemKinds.h"
#include "Classes/game/util/items/ParaType.h"
#include "engine/core/Geometry.h"

class OutfitBase;
class RecipeItem;
struct DressLimitStruct;

// A piece of clothing.
class DressItem : public ItemBase {
public:
    struct Piece {
        std::string path;
        engine::Vec2 position;
    };
    struct Para {
        ParaType type;
        int score;
        bool operator==(const Para&) const = default;
    };
    struct Hsl {
        float hue = 0, saturation = 0, lightness = 0;
        bool operator==(const Hsl&) const = default;
    };

    std::string dressName;
    std::vector<Piece> modelPathAndPos; // the main piece and perhaps a second one, behind the body
    int zOrderAdjustType = 0;
    std::vector<std::string> styleTags, partTags, colorTags, materialTags;
    std::vector<Para> paras; // one of each pair, the strongest first
    int rankOrder = 0;
    std::string tipsShadowFile;
    bool isHSL = false; // a recoloured copy of another piece's pictures
    Hsl hslParams;
    int showType = 0;
    std::string eventTag;
    bool isHeadModel = false;
    SideDressType sideDressType{};
    RoomScrollType roomScrollType{};
    OutfitBase* outfit = nullptr;     // that lists this piece
    RecipeItem* recipeItem = nullptr; // that makes it

    // Pieces count from 1. One that isn't there has no path.
    const Piece& getModelPathAndPos(int piece) const;
    const std::string& getModelPath(int piece) const { return getModelPathAndPos(piece).path; }
    engine::Vec2 getModelPos(int piece) const { return getModelPathAndPos(piece).position; }
    bool isSecondPieceOnly() const;
    int getDressZOrder(bool secondPiece) const { return GetDressItemZOrder(id, secondPiece, zOrderAdjustType); }
    std::string getEventPath() const;

    // The two strongest.
    std::pair<ParaType, ParaType> getMainPara() const;
    int getParaScoreByParaType(ParaType type) const;
    bool isHaveParam(ParaType type) const { return getParaScoreByParaType(type) > 0; }
    bool isHaveStyle(const std::string& tag) const;
    bool isHavePart(const std::string& tag) const;
    bool isHaveColorTag(const std::string& tag) const;
    bool isHaveMaterial(const std::string& tag) const;
    // A tag of any kind, or the event's.
    bool isHaveAttrByAllTag(const std::string& tag) const;
    enum class DressTagAttrType : int { Styles = 1, Parts, Colors, Materials };
    std::vector<std::string> getDressTagAttrVec(const std::vector<DressTagAttrType>& kinds) const;
    // Whether it is a colour that the dyeing studio makes.
    bool isDyeingStoreDress() const;
    bool isItemSatisfyDressLimitInfo(const DressLimitStruct& limit) const;

    void changeItemCount(int delta) override;
};
