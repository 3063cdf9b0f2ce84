/*
 * Measures letters and provides their pictures. One kind of font lets FreeType draw a letter when
 * its picture is first asked for and packs it on texture pages shared with its like; the other
 * cuts letters from a ready picture described by a text file. Loaded fonts stay in a table, so
 * that asking twice for a file gives the same object. Glyphs point straight into the pages, so
 * dropping these raises a shared counter, and each TrueType font empties its own glyphs before it
 * hands out another.
 */
#include "engine/text/Font.h"

#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "engine/graphics/Texture.h"
#include "engine/graphics/View.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_STROKER_H

#include <charconv>
#include <optional>
#include <unordered_map>

namespace engine {
namespace {

FT_Library library()
{
    static FT_Library instance = [] {
        FT_Library created = nullptr;
        FT_Init_FreeType(&created);
        return created;
    }();
    return instance;
}

ObjectMap<std::string, Font>& fonts()
{
    static auto* all = new ObjectMap<std::string, Font>;
    return *all;
}

// --- letter pictures lie side by side on pages that all TrueType fonts share ---

class Pages {
public:
    static constexpr int PageSize = 1024, Enough = 3;

    struct Place {
        Texture* page;
        int x, y;
    };

    // Fills rows from left to right, on the newest page only. On a page of 1024, a picture of 600
    // x 40 goes to (0, 0); one of 500 x 30 would end at 1100, so it opens a row at (0, 40).
    Place put(Image* picture)
    {
        const int width = picture->width(), height = picture->height();
        if (x_ + width > size_) {
            x_ = 0;
            y_ += row_;
            row_ = 0;
        }
        // After clear() the old position is still set; the empty list leads here, where it starts
        // over. A picture larger than 1024 gets a page as wide and high as its longer side.
        if (pages_.empty() || x_ + width > size_ || y_ + height > size_) {
            size_ = std::max({PageSize, width, height});
            pages_.emplace_back(create<Texture>(size_, size_));
            x_ = y_ = row_ = 0;
        }
        const Place place{pages_.back(), x_, y_};
        place.page->paste(picture, x_, y_);
        x_ += width;
        row_ = std::max(row_, height);
        return place;
    }

    std::size_t count() const { return pages_.size(); }
    void clear() { pages_.clear(); }

private:
    ObjectList<Texture> pages_;
    int size_ = 0, x_ = 0, y_ = 0, row_ = 0;
};

Pages& pages()
{
    static auto* all = new Pages;
    return *all;
}

// Rises when all letter pictures are dropped.
int pictureAge = 0;
float pixelsPerUnit = 1;

void dropPictures()
{
    // Both belong together: fonts hold bare pointers to these pages and learn only from the age
    // that they are gone.
    pages().clear();
    ++pictureAge;
}

// --- TrueType ---

// Fonts lack most of what can't be seen, and would show their empty box: blanks of any width are plain ones (stores
// write "1 990 Ft" with a narrow one), and marks of direction, joining and variants are none at all, here 0.
char32_t inPlainLetters(char32_t letter)
{
    const auto isIn = [letter](char32_t first, char32_t last) { return first <= letter && letter <= last; };
    if (isIn(0x2000, 0x200A) || letter == 0x202F || letter == 0x205F) return U' ';
    const bool isMark = isIn(0x200B, 0x200F) || isIn(0x202A, 0x202E) || isIn(0x2060, 0x206F) || isIn(0xFE00, 0xFE0F) ||
                        letter == 0xFEFF;
    return isMark ? 0 : letter;
}

class TrueTypeFont : public Font {
public:
    ~TrueTypeFont() override
    {
        if (face_) FT_Done_Face(face_);
    }

    bool init(Bytes file)
    {
        // FreeType doesn't copy the bytes, so they must stay here, unchanged, as long as the face
        // is open.
        file_ = std::move(file);
        return !file_.empty() &&
               FT_New_Memory_Face(library(), file_.data(), static_cast<FT_Long>(file_.size()), 0, &face_) == 0 &&
               FT_IS_SCALABLE(face_);
    }

    float lineHeight(float size) const override { return inUnits(face_->height, size); }
    float ascent(float size) const override { return inUnits(face_->ascender, size); }

    float advance(char32_t letter, float size) override
    {
        letter = inPlainLetters(letter);
        if (letter == 0) return 0;
        // Kept in the font's own units, so one entry serves all sizes. A letter that no other font
        // can supply gets the width of glyph 0, the empty box.
        const auto [known, isNew] = advances_.try_emplace(letter, 0);
        if (isNew) {
            const FT_UInt index = FT_Get_Char_Index(face_, letter);
            if (index == 0 && fallback())
                known->second = -1;
            else if (FT_Load_Glyph(face_, index, FT_LOAD_NO_SCALE) == 0)
                known->second = face_->glyph->advance.x;
        }
        return known->second < 0 ? fallback()->advance(letter, size) : inUnits(known->second, size);
    }

    const Glyph& glyph(char32_t letter, float size, float outline) override
    {
        static const Glyph none;
        letter = inPlainLetters(letter);
        if (letter == 0) return none;
        // This comes before the age check: dropping pictures raises the age, and a font that
        // missed it would hand out pointers to dropped pages.
        if (const float density = View::get().pixelsPerUnitX(); density != pixelsPerUnit) {
            pixelsPerUnit = density;
            dropPictures();
        }
        if (age_ != pictureAge) glyphs_.clear();
        age_ = pictureAge;
        const auto pixels64 = [](float units) {
            return static_cast<uint64_t>(std::lround(units * pixelsPerUnit * 64));
        };
        // A letter takes 21 bits, as Unicode ends at 0x10FFFF. Above it lie size, with 23 bits,
        // and outline, both in 64ths of a pixel: size 24 at density 2 is 24 * 2 * 64 = 3072.
        const uint64_t key = letter | pixels64(size) << 21 | pixels64(outline) << 44;
        const auto [known, isNew] = glyphs_.try_emplace(key);
        if (isNew) {
            // A glyph from the fallback is copied into this map, which works because both fonts
            // share the pages and their age. Empty glyphs are kept too, so a failed letter isn't
            // tried again each frame.
            const FT_UInt index = FT_Get_Char_Index(face_, letter);
            known->second =
                index == 0 && fallback() ? fallback()->glyph(letter, size, outline) : draw(index, size, outline);
        }
        return known->second;
    }

private:
    // With 2048 units to the em, a height of 2400 at size 20 gives 2400 * 20 / 2048 = 23.4.
    float inUnits(FT_Pos design, float size) const { return static_cast<float>(design) * size / face_->units_per_EM; }

    // Who draws letters that this font lacks.
    Font* fallback()
    {
        // Null for the system font itself, or a letter that it lacks would make it ask itself
        // without end.
        Font* system = Font::system();
        return system == this ? nullptr : system;
    }

    Glyph draw(FT_UInt index, float size, float outline)
    {
        constexpr float largest = 1024; // pixels. A few of them would take all memory.
        if (std::max(size, outline) * pixelsPerUnit > largest) return {};
        // The face holds one size at a time, so it is set before each drawing. Resolution 0 means
        // 72 dots per inch, which makes a point one pixel.
        FT_Set_Char_Size(face_, 0, std::lround(size * pixelsPerUnit * 64), 0, 0);
        FT_Glyph shape = nullptr;
        if (FT_Load_Glyph(face_, index, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP) != 0 ||
            FT_Get_Glyph(face_->glyph, &shape) != 0)
            return {};
        if (outline > 0) {
            FT_Stroker stroker = nullptr;
            FT_Stroker_New(library(), &stroker);
            FT_Stroker_Set(stroker, std::lround(outline * pixelsPerUnit * 64), FT_STROKER_LINECAP_ROUND,
                           FT_STROKER_LINEJOIN_ROUND, 0);
            // Replaces the shape by its outer border alone and frees the former one. Filled, that
            // is the whole fat letter, not a ring.
            FT_Glyph_StrokeBorder(&shape, stroker, false, true);
            FT_Stroker_Done(stroker);
        }
        Glyph glyph;
        if (FT_Glyph_To_Bitmap(&shape, FT_RENDER_MODE_NORMAL, nullptr, true) == 0)
            glyph = put(reinterpret_cast<FT_BitmapGlyph>(shape));
        FT_Done_Glyph(shape);
        return glyph;
    }

    static Glyph put(FT_BitmapGlyph drawn)
    {
        const int width = static_cast<int>(drawn->bitmap.width), height = static_cast<int>(drawn->bitmap.rows);
        if (width == 0 || height == 0) return {};
        // An empty border keeps neighbours on the page apart.
        const auto picture = Ref<Image>::adopt(new Image);
        picture->init(width + 2, height + 2);
        // Coverage goes into all four channels, which is white with premultiplied alpha, so the
        // vertex colour can tint it.
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x)
                std::fill_n(picture->pixel(x + 1, y + 1), 4, drawn->bitmap.buffer[y * drawn->bitmap.pitch + x]);
        const auto [page, x, y] = pages().put(picture);
        // Pages are square, so one scale serves both axes. The box includes the border: left 2,
        // top 20 and a bitmap of 10 x 24 give (1, -5, 12, 26) in pixels, where -5 is 20 - 24 - 1.
        const float scale = 1.f / static_cast<float>(page->pixelWidth());
        return {page,
                {x * scale, y * scale, (width + 2) * scale, (height + 2) * scale},
                {(drawn->left - 1) / pixelsPerUnit, (drawn->top - height - 1) / pixelsPerUnit,
                 (width + 2) / pixelsPerUnit, (height + 2) / pixelsPerUnit}};
    }

    Bytes file_;
    FT_Face face_ = nullptr;
    std::unordered_map<char32_t, FT_Pos> advances_; // in the font's own units, -1 for letters that it lacks
    std::unordered_map<uint64_t, Glyph> glyphs_;
    int age_ = 0;
};

// --- letters cut out of a picture, described by lines of key=value ---

class BitmapFont : public Font {
public:
    // The order of lines matters: letters need the base from "common" and the sheet's size from
    // "page", and those that come before a page are skipped.
    bool init(const std::string& file)
    {
        const std::string text = Files::get().readText(file);
        for (std::size_t start = 0; start < text.size();) {
            const std::size_t end = std::min(text.find('\n', start), text.size());
            readLine(std::string_view(text).substr(start, end - start), file);
            start = end + 1;
        }
        return picture_ && !letters_.empty();
    }

    float lineHeight(float) const override { return lineHeight_; }
    float ascent(float) const override { return base_; }
    float advance(char32_t letter, float) override { return find(letter).advance; }
    const Glyph& glyph(char32_t letter, float, float) override { return find(letter).glyph; }

private:
    struct Letter {
        Glyph glyph;
        float advance = 0;
    };

    const Letter& find(char32_t letter) const
    {
        static const Letter none;
        const auto found = letters_.find(letter);
        return found == letters_.end() ? none : found->second;
    }

    // The blank before the key and the = after it make it match as a whole: x finds x=10 but not
    // xoffset=1. Quoted values may hold blanks; a missing key gives an empty view.
    static std::string_view value(std::string_view line, std::string_view key)
    {
        const std::size_t place = line.find(" " + std::string(key) + "=");
        if (place == std::string_view::npos) return {};
        line.remove_prefix(place + key.size() + 2);
        if (line.starts_with('"')) return line.substr(1, line.find('"', 1) - 1);
        return line.substr(0, line.find_first_of(" \r"));
    }

    static float number(std::string_view line, std::string_view key)
    {
        const std::string_view text = value(line, key);
        // Stays 0 when the key is missing or no number follows it.
        int result = 0;
        std::from_chars(text.data(), text.data() + text.size(), result);
        return static_cast<float>(result);
    }

    void readLine(std::string_view line, const std::string& file)
    {
        if (line.starts_with("common ")) {
            lineHeight_ = number(line, "lineHeight");
            base_ = number(line, "base");
        } else if (line.starts_with("page ")) {
            picture_ = TextureCache::get().load(Files::relativeTo(file, value(line, "file")));
        } else if (line.starts_with("char ") && picture_) {
            const Size sheet = picture_->size();
            const float width = number(line, "width"), height = number(line, "height");
            Letter& letter = letters_[static_cast<char32_t>(number(line, "id"))];
            letter.advance = number(line, "xadvance");
            // yoffset runs down from the top of the line, the box up from the base line: base 26,
            // yoffset 6 and height 20 give 0, a letter standing on the base line.
            letter.glyph = {picture_,
                            {number(line, "x") / sheet.width, number(line, "y") / sheet.height, width / sheet.width,
                             height / sheet.height},
                            {number(line, "xoffset"), base_ - number(line, "yoffset") - height, width, height}};
        }
    }

    Ref<Texture> picture_;
    float lineHeight_ = 0, base_ = 0;
    std::unordered_map<char32_t, Letter> letters_;
};

template <class T, class Source>
Font* cached(const std::string& key, const Source& source)
{
    const auto found = fonts().find(key);
    if (found != fonts().end()) return found->second;
    Font* font = create<T>(source);
    if (!font)
        Log::print(Log::Warning, "Font", "missing or broken: %s", key.c_str());
    else
        fonts()[key] = font;
    return font;
}

Bytes systemFont()
{
    Bytes file = Files::get().read("fonts/system.ttf");
    if (!file.empty()) return file;
    // Without the application package: the same face where Debian installs it.
    for (const std::string& path : Files::get().listRecursively("/usr/share/fonts/"))
        if (path.ends_with("wqy-microhei.ttc")) return Files::get().readRaw(path);
    return {};
}

} // namespace

Font* Font::trueType(const std::string& file)
{
    const std::string path = Files::get().fullPath(file);
    // Looked up here although cached() does it too: the argument below reads the whole file before
    // cached() can find a known font.
    const auto found = fonts().find(path);
    if (found != fonts().end()) return found->second;
    return cached<TrueTypeFont>(path.empty() ? file : path, Files::get().read(file));
}

Font* Font::bitmap(const std::string& file) { return cached<BitmapFont>(file, file); }

Font* Font::system()
{
    // Made once and held here, not in the table, so removeUnused() can't drop it.
    static const Ref<Font> font = create<TrueTypeFont>(systemFont());
    if (!font) Log::write(Log::Error, "Font", "there is no system font");
    return font;
}

void Font::removeUnused()
{
    // Counted before the pages go. Up to 3 pages, only bitmap fonts that nobody but the table
    // holds are removed; from the fourth on, all letter pictures go, and with them the unused
    // fonts of both kinds.
    const bool arePagesFull = pages().count() > Pages::Enough;
    if (arePagesFull) dropPictures();
    // A font stays as long as its letters lie on the pages: it would draw them all again when it comes back.
    std::erase_if(fonts(), [&](const auto& entry) {
        return entry.second->referenceCount() == 1 && (arePagesFull || dynamic_cast<BitmapFont*>(entry.second.get()));
    });
}

} // namespace engine
