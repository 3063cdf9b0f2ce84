#pragma once

#include <string>

class ClothesSet;
class DressItem;

// Which file shows a piece of clothing on somebody with these looks. Default hair, dress and makeup exist in several
// variants, faces once for each skin.
namespace DressPictures {

std::string pieceFile(const DressItem& item, bool secondPiece, const ClothesSet& looks);
// A face that a line of a story names.
std::string storyFaceFile(const std::string& picture, const ClothesSet& looks);
// A part of the body, named without its ending.
std::string bodyFile(const std::string& part, int skin);

} // namespace DressPictures
