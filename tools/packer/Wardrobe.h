#pragma once

#include "tools/packer/Drawings.h"
#include "tools/packer/Package.h"
#include "tools/packer/Pixels.h"
#include "tools/packer/Tables.h"

#include <functional>
#include <vector>

namespace packer {

// Everything that is drawn on the whole figure: body, faces and clothes. Each picture is cut to what is visible, and
// where it belongs on the figure is written into the tables. Icons of clothes that have no drawing of their own are
// made from the pieces.
class Wardrobe {
public:
    static constexpr int figureWidth = 330, figureHeight = 857;
    using Jobs = std::vector<std::function<void()>>;

    Wardrobe(const Drawings& drawings, const Tables& tables, Complaints& complaints);

    // First measure() runs, then the tables get their points, then make() fills the package.
    Jobs measure(Cache& cache);
    void place(Tables& tables) const;
    Jobs make(Cache& cache, Package& package) const;

    // Whether make() adds this picture.
    bool makes(const std::string& path) const { return made_.contains(path); }
    // Pictures of clothes that nobody has drawn.
    const std::vector<std::string>& undrawn() const { return undrawn_; }

private:
    struct Picture {
        std::string path;
        const Drawing* drawing;
        Box visible;
    };
    // Pictures that take each other's place on the figure (a face in several skins): they need one common box.
    struct Piece {
        std::vector<Picture> pictures;
        engine::Vec2 middle; // of body parts, which the game puts on fixed points

        Box box() const;
    };
    // Where a table keeps the middle of a piece.
    struct Point {
        std::string table, key, xColumn, yColumn;
        Place place;
        const Piece* piece;
    };
    struct Icon {
        std::string path;
        const Drawing* drawing;               // to be recoloured; or none, and the icon shows the pieces
        std::vector<const Picture*> pictures; // back piece first
        engine::ColorShift shift;
    };
    // A piece as an item wears it.
    struct Worn {
        const Piece* piece;
        std::string path; // without the ending for a look
    };

    void findBody();
    void findClothes(const Tables& tables);
    void findBodyClothes(const Tables& tables);
    const Piece* findPiece(const std::string& folder, const std::string& stem, const std::string& looks,
                           const Box& usual);
    void addIcons(const Table::Row& row, const std::string& icon, const std::string& shift, int id,
                  const std::vector<Worn>& pieces);
    static engine::Bytes draw(const Icon& icon);

    const Drawings& drawings_;
    Complaints& complaints_;
    std::map<std::string, Piece> pieces_;     // by folder, stem and kind of variants
    std::map<std::string, Drawing> standIns_; // for pieces that nobody has drawn
    std::vector<Point> points_;
    std::vector<Icon> icons_;
    std::set<std::string> made_;
    std::vector<std::string> undrawn_;
};

} // namespace packer
