#pragma once

#include <string>
#include <vector>

struct OutfitsNameTemplate;

// Outfits of the album, and the special models that show some of them in clothes of their own.
class OutfitConfigHelper {
public:
    static std::vector<const OutfitsNameTemplate*> getOutfitPageList();
    static std::string getOutfitPageName(int pageId);

    static bool haveSpecailModel(int outfitId);
    static bool haveSpecailModelDyeing(int outfitId);
    // Dyed outfits, too.
    static std::vector<int> getOutfitSpecailModelClothes(int outfitId);
    // The item that the outfit is about, if its special model wears it; 0 otherwise.
    static int getSepcialModelItemId(int outfitId);

    struct ItemPair {
        int inOutfit = 0, onModel = 0;

        bool operator==(const ItemPair&) const = default;
    };

    // Nothing in the game calls these.
    static const OutfitsNameTemplate* getOutfitsNameTemplateByPageId(int pageId);
    static std::string getOutfitPageIconFilename(int pageId);
    static bool haveGotAllClothesBySpecailModel(int outfitId);
    // The first piece in whose place the special model wears another one.
    static ItemPair getDiffrentItemByOutfit(int outfitId);
};
