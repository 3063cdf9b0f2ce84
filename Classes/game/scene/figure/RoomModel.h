#pragma once

#include "Classes/game/util/items/ClothesSet.h"
#include "framework/nodes/QzLayer.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

class DressItem;
class QzSkeletonAnimation;
class QzSprite;

// The dressed figure. It always shows its outfit: whatever changes the outfit or the looks, only what differs is drawn
// anew.
//
// Pictures that aren't on the device are fetched while the busy cover is up; then the change is made. When they don't
// come, a placeholder shows and turns into the picture whenever it arrives. What still waits is forgotten when the
// figure is given another outfit meanwhile.
//
//     auto* figure = RoomModel::create();
//     figure->loadClothesSet(outfit, true, true);
//     figure->onModelItemChange(DressType::Top, 330004, true, true);
class RoomModel : public QzLayer {
public:
    static constexpr Size ModelSize{330, 857};

    RoomModel();
    ~RoomModel() override;
    // With the player's looks, in default clothes.
    static RoomModel* create();
    // Hair without a head, for previews. What lies behind the head shows only outside the mask picture.
    static RoomModel* createWithTips(const std::string& maskPicture);
    bool init();

    const ClothesSet& outfit() const { return outfit_; }

    // --- dressing ---

    // Puts an item on; item 0 takes off what the slot holds. Clothes that don't go with it are taken off.
    void onModelItemChange(DressType slot, int itemId, bool checkNudity, bool waitForImages);
    // Shows an outfit as it is. Items that the catalogue doesn't know are left out. Until its pictures are there she
    // wears what she wore; what depends on the new outfit belongs into `onWorn`.
    void loadClothesSet(const ClothesSet& outfit, bool takeSkin, bool waitForImages, std::function<void()> onWorn = {});
    // Only what a picture of the upper body shows. As long as pictures are missing: default clothes.
    void loadClothesSetInAvatar(const ClothesSet& outfit);
    void initDefault();
    void clear();
    void resetToDefault();
    void checkNudity();

    // A set of the collection over default clothes.
    // Nothing in the game calls this.
    void loadClothesByOutfitId(int outfitId);

    // --- looks ---

    void setSkin(int skin) { setLook(outfit_.skin, skin); }
    // Variants of the default hair, dress and makeup.
    void setHair(int hair) { setLook(outfit_.hairType, hair); }
    void setDress(int dress) { setLook(outfit_.dressType, dress); }
    void setMakeup(int makeup) { setLook(outfit_.makeupType, makeup); }
    // The face that a line of a story asks for, by the name of its picture. It stays until the makeup changes or
    // another outfit is loaded.
    void setModelDialogueExpression(const std::string& picture);
    void setFlippedX(bool flipped);
    bool isFlippedX() const { return flippedX_; }
    // Pieces that the player doesn't own are grey from now on.
    void setNotOwnedGray() { setGrays(Grays::NotOwned); }

    // --- undo and redo ---

    void saveDressRecord();
    void prevDressRecord() { showRecord(record_ - 1); }
    void nextDressRecord() { showRecord(record_ + 1); }
    void clearDressRecord();
    bool hasPrevDressRecord() const { return record_ > 0; }
    bool hasNextDressRecord() const { return record_ + 1 < records_.size(); }

    // --- questions ---

    bool isItemOnModel(DressType slot) const { return pieces_.contains(slot); }
    // The origin is the middle of the hair, in the space of its sprite; nothing without hair.
    Rect getHairSpriteRect() const;
    // Adds the pictures that an item needs with the looks of this outfit and that aren't on the device.
    static void checkItemMissRes(const ClothesSet& outfit, int itemId, std::vector<std::string>& missing);

    // A sparkle where the item sits, and a beam of light over the whole figure. Without an item only the beam.
    void playItemChangeParticle(int itemId);
    void releaseTextures();

    // Nothing in the game calls these.
    Size getHairContentSizeInWorld() const;
    // The main piece, or null.
    QzSprite* getDressItem(DressType slot) const;

protected:
    // With the player's looks and no clothes.
    bool initBare();
    enum class Grays { None, NotOwned, NeverObtained };
    void setGrays(Grays grays);

private:
    // What is drawn of one slot. Some clothes have a second piece, which lies behind the body.
    struct Piece {
        int itemId = 0;
        std::string file;
        Ref<QzSprite> front, back;

        void remove() const;
    };

    bool initTips(const std::string& maskPicture);
    bool initLooks();
    void setLook(int& look, int value);
    static std::vector<std::string> missingFor(const ClothesSet& outfit);
    // Makes a change when its pictures are there, unless the figure has got another outfit by then.
    void whenLoaded(const std::vector<std::string>& missing, std::function<void()> change);
    void wear(const ClothesSet& outfit);
    void showRecord(std::size_t record);

    // Draws what differs from the outfit.
    void showOutfit();
    void showPiece(DressType slot, const DressItem& item);
    QzSprite* addSprite(const DressItem& item, bool secondPiece);
    void showBody();
    void showFace();
    int shownMakeup() const;
    void showGray(const Piece& piece) const;
    void place(QzSprite* sprite, Vec2 position) const;
    Vec2 mirrored(Vec2 position) const { return flippedX_ ? Vec2{ModelSize.width - position.x, position.y} : position; }

    ClothesSet outfit_;
    std::string expression_; // of a story line, "" for none
    int bodyItem_ = 0;       // gives the body a shape beside those of the clothes
    bool onlyAvatar_ = false, flippedX_ = false;
    Grays grays_ = Grays::None;
    unsigned outfitNumber_ = 0; // grows with every other outfit

    std::map<DressType, Piece> pieces_;
    struct {
        Ref<QzSprite> head, upper, lower, face;
    } body_;
    Ref<Node> mask_; // in previews, for what lies behind the head
    Ref<QzSkeletonAnimation> beam_;

    std::vector<std::vector<int>> records_;
    std::size_t record_ = 0;
};
