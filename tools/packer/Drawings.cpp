/*
 * Turns the SVG sources below pictures/ into complete drawings, with variables and inclusions
 * replaced by text. The constructor reads the palette first, because values fall back on it, then
 * takes the files and the rows of variants.tsv through add, read and fillIn, which asks valueOf
 * for variables. load reads a single file on demand. Sources and complaints are kept as references
 * and must outlive the object, because load still uses both.
 */
#include "tools/packer/Drawings.h"

#include "engine/core/Lookup.h"

#include <algorithm>

using namespace std::literals;

namespace packer {

namespace {

constexpr int deepest = 8; // inclusions and variables within each other

// Value of an attribute of the svg element itself.
float attribute(const std::string& svg, const std::string& name)
{
    const std::size_t start = svg.find("<svg"), end = svg.find('>', start);
    // The space in front keeps stroke-width from passing for width. Without the attribute the
    // result is 0, which read refuses as a size.
    const std::size_t at = svg.find(" " + name + "=", start);
    if (start == svg.npos || at == svg.npos || at > end) return 0;
    // Skips the space, the name, the equals sign and the opening quote. strtof stops at the first
    // character that can't belong to a number, so 64px gives 64.
    return std::strtof(svg.c_str() + at + name.size() + 3, nullptr);
}

// What stands within the svg element.
std::string contentOf(const std::string& svg)
{
    const std::size_t start = svg.find('>', svg.find("<svg")), end = svg.rfind("</svg>");
    return start == svg.npos || end == svg.npos || end <= start ? "" : svg.substr(start + 1, end - start - 1);
}

// The drawing with names of its own: two drawings in one may call different things the same.
std::string withOwnNames(std::string svg, const std::string& prefix)
{
    // Ids and the references to them get the same prefix, so they still match: with the prefix
    // left, the id a becomes left-a and url(#a) becomes url(#left-a).
    for (const std::string& before : {R"( id=")"s, R"(href="#)"s, "url(#"s}) {
        for (std::size_t at = svg.find(before); at != svg.npos; at = svg.find(before, at + before.size()))
            svg.insert(at + before.size(), prefix + "-");
    }
    return svg;
}

// Position of the bracket that closes the one before `start`.
std::size_t closingBracket(std::string_view text, std::size_t start)
{
    int open = 1;
    for (std::size_t i = start; i < text.size(); ++i) {
        if (text[i] == '(') ++open;
        if (text[i] == ')' && --open == 0) return i;
    }
    return text.npos;
}

} // namespace

Drawings::Drawings(const Sources& sources, Complaints& complaints) : sources_(sources), complaints_(complaints)
{
    for (const Sheet::Row& row : sources.sheet("pictures/colors.tsv", complaints).rows)
        if (row.cells.size() == 2) palette_[row.cells[0]] = row.cells[1];

    for (const std::string& file : sources.list("pictures/", ".svg")) {
        // Cuts off "pictures/" (9 characters) and ".svg" (4): pictures/game/page.svg makes
        // game/page.png.
        const std::string path = file.substr(9, file.size() - 9 - 4);
        // A leading underscore marks a file that makes no picture by itself but can still be
        // included, loaded or named by a variant.
        if (!stemOf(file).starts_with('_')) add(path + ".png", file, {}, sources.place(file));
    }
    for (const Sheet::Row& row : sources.sheet("pictures/variants.tsv", complaints).rows) {
        if (row.cells.size() != 3) {
            complaints.add(row.place, "the columns are: output, source, values");
            break;
        }
        Variables variables;
        for (const Block& block : readOutline(row.place.file, row.cells[2], complaints)) {
            for (const Word& word : block.words) {
                if (word.key.empty()) complaints.add(row.place, "'" + word.text + "' is no name=value");
                variables[word.key] = word.text;
            }
        }
        const auto withoutEnding = [](std::string path, const std::string& ending) {
            return path.ends_with(ending) ? path.substr(0, path.size() - ending.size()) : path;
        };
        add(withoutEnding(row.cells[0], ".png") + ".png", "pictures/" + withoutEnding(row.cells[1], ".svg") + ".svg",
            variables, row.place);
    }
}

const Drawing* Drawings::find(const std::string& path) const { return engine::lookUp(all_, path); }

const Drawing* Drawings::load(const std::string& file, const Place& place)
{
    // An empty optional stays in the map after a failure, so a file that can't be used is tried
    // and complained about once, at the first place that asks for it.
    const auto [found, isNew] = others_.try_emplace(file);
    if (isNew) found->second = read(file, {}, place);
    return found->second ? &*found->second : nullptr;
}

void Drawings::add(const std::string& path, const std::string& file, const Variables& variables, const Place& place)
{
    std::optional<Drawing> drawing = read(file, variables, place);
    // emplace leaves an existing entry alone, so the first drawing keeps the path.
    if (drawing && !all_.emplace(path, std::move(*drawing)).second) complaints_.add(place, "two drawings make " + path);
}

std::optional<Drawing> Drawings::read(const std::string& file, const Variables& variables, const Place& place)
{
    if (!sources_.has(file)) {
        complaints_.add(place, "there is no drawing " + file);
        return {};
    }
    Drawing drawing{fillIn(file, variables, 0), place, {}};
    // Taken from the filled-in text, so width and height may come from variables too.
    drawing.size = {attribute(drawing.svg, "width"), attribute(drawing.svg, "height")};
    if (drawing.size.width >= 1 && drawing.size.height >= 1 && drawing.size.width <= 4096 &&
        drawing.size.height <= 4096)
        return drawing;
    complaints_.add(place, "the drawing needs width and height, from 1 to 4096");
    return {};
}

std::string Drawings::fillIn(const std::string& file, const Variables& variables, int depth)
{
    // The reference below stays valid while inclusions add further texts, because std::map doesn't
    // move its entries.
    if (!texts_.contains(file)) texts_[file] = sources_.read(file);
    const std::string& text = texts_[file];

    std::string result;
    std::size_t at = 0;
    const auto placeOf = [&](std::size_t position) {
        return sources_.place(file, 1 + static_cast<int>(std::count(text.begin(), text.begin() + position, '\n')));
    };
    while (at < text.size()) {
        // npos is the largest value, so min picks whichever comes first and is npos only when
        // neither is left; append then takes the rest of the text.
        const std::size_t next = std::min(text.find("var(--", at), text.find("<?include ", at));
        result.append(text, at, next - at);
        if (next == text.npos) break;

        const bool isVariable = text[next] == 'v';
        const std::size_t start = next + (isVariable ? 6 : 10);
        const std::size_t end = isVariable ? closingBracket(text, start) : text.find("?>", start);
        if (end == text.npos) {
            complaints_.add(placeOf(next), isVariable ? "var( isn't closed" : "<?include isn't closed");
            break;
        }
        std::string inner = text.substr(start, end - start), name;
        at = end + (isVariable ? 1 : 2);
        if (const std::size_t as = inner.find(" as "); !isVariable && as != inner.npos) {
            name = inner.substr(as + 4);
            inner.resize(as);
        }
        // The file to include may itself be a variable: var(--icon) has 11 characters, so 11 - 7 =
        // 4 of them from position 6 give icon.
        if (!isVariable && inner.starts_with("var(--") && inner.ends_with(')'))
            inner = valueOf(inner.substr(6, inner.size() - 7), variables, placeOf(next), 0);
        if (isVariable) {
            result += valueOf(inner, variables, placeOf(next), 0);
        } else if (depth == deepest || !sources_.has("pictures/" + inner + ".svg")) {
            complaints_.add(placeOf(next), "pictures/" + inner + ".svg can't be included");
        } else {
            // The included file sees the same variables and loses its own svg element. The growing
            // depth puts an end to files that include each other.
            const std::string content = contentOf(fillIn("pictures/" + inner + ".svg", variables, depth + 1));
            result += name.empty() ? content : withOwnNames(content, name);
        }
    }
    return result;
}

// `variable` is "name" or "name, default". Values may name further variables.
std::string Drawings::valueOf(std::string_view variable, const Variables& variables, const Place& place, int depth)
{
    const std::size_t comma = variable.find(',');
    std::string name(variable.substr(0, comma));
    name.erase(name.find_last_not_of(" \n\t") + 1);

    std::string value;
    const auto own = variables.find(name);
    const auto shared = palette_.find(name);
    // A value of the variant wins over the default, and the default over the palette: with "ink,
    // #333" the palette isn't asked for ink.
    if (own != variables.end()) {
        value = own->second;
    } else if (comma != variable.npos) {
        variable.remove_prefix(std::min(variable.find_first_not_of(" \n\t", comma + 1), variable.size()));
        value = variable;
    } else if (shared != palette_.end()) {
        value = shared->second;
    } else {
        complaints_.add(place, "the drawing needs a value for " + name);
        return "";
    }

    // Without an inner variable, inner is npos and inner + 6 wraps round to 5; what that search
    // finds is dropped, as npos is tested first. The depth puts an end to values that name each
    // other.
    const std::size_t inner = value.find("var(--"), end = closingBracket(value, inner + 6);
    if (inner == value.npos || end == value.npos || depth == deepest) return value;
    return value.substr(0, inner) + valueOf(value.substr(inner + 6, end - inner - 6), variables, place, depth + 1) +
           value.substr(end + 1);
}

} // namespace packer
