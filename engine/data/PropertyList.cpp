/*
 * Converts XML property lists to Value trees and back by way of pugixml, and reads points, sizes
 * and rectangles from short texts. Reading goes through rootOf, which limits size and depth before
 * valueFrom descends through dictionaries and arrays by recursion. A missing file or an unexpected
 * root element ends as an empty container, since a null pugixml node has no children. Writing
 * builds a document with append and saves it as text.
 */
#include "engine/data/PropertyList.h"

#include "engine/core/Log.h"
#include "engine/data/Files.h"

#include <array>
#include <cstdlib>
#include <cstring>
#include <pugixml.hpp>
#include <sstream>

namespace engine::PropertyList {
namespace {

// Declared ahead because containers and values call each other.
Value valueFrom(const pugi::xml_node& node);

// The node right behind a key is its value, whatever its tag. emplace keeps the first of two equal
// keys, and a key with nothing behind it gets an empty text.
ValueMap mapFrom(const pugi::xml_node& dictionary)
{
    ValueMap map;
    for (pugi::xml_node key = dictionary.child("key"); key; key = key.next_sibling("key"))
        map.emplace(key.text().get(), valueFrom(key.next_sibling()));
    return map;
}

ValueList listFrom(const pugi::xml_node& array)
{
    ValueList list;
    for (const pugi::xml_node& element : array.children()) list.push_back(valueFrom(element));
    return list;
}

Value valueFrom(const pugi::xml_node& node)
{
    const std::string_view kind = node.name();
    if (kind == "dict") return mapFrom(node);
    if (kind == "array") return listFrom(node);
    if (kind == "integer") return node.text().as_int();
    if (kind == "real") return node.text().as_double();
    if (kind == "true") return true;
    if (kind == "false") return false;
    // Any other tag, not just "string", gives its text; a null node gives "".
    return node.text().get();
}

// Each level takes a call to read and another one to forget.
struct Shallow : pugi::xml_tree_walker {
    // False ends the walk and makes traverse return false. Depth counts from 0 at the top
    // elements, so a node at depth 256 is refused.
    bool for_each(pugi::xml_node&) override { return depth() < 256; }
};

// Empty for a text that can't be read. A tree takes many times the memory of its text.
pugi::xml_node rootOf(pugi::xml_document& document, std::string_view text)
{
    constexpr std::size_t mostBytes = 16 << 20;
    if (text.size() <= mostBytes) document.load_buffer(text.data(), text.size());
    Shallow levels;
    // The size is tested again because a text that was not loaded leaves an empty document, which
    // would pass the walk without the warning.
    if (text.size() <= mostBytes && document.traverse(levels)) return document.child("plist");
    Log::write(Log::Warning, "data", "a property list is too long or has too many levels");
    return {};
}

// Not every kind comes back as it was: a byte returns as an int, a float as a double, and a value
// of kind None as an empty text.
void append(pugi::xml_node parent, const Value& value)
{
    switch (value.kind()) {
    case Value::Kind::Map: {
        pugi::xml_node dictionary = parent.append_child("dict");
        for (const auto& [key, member] : value.map()) {
            // The key must come directly before its value, since mapFrom pairs them by position.
            dictionary.append_child("key").text().set(key.c_str());
            append(dictionary, member);
        }
        break;
    }
    case Value::Kind::List: {
        pugi::xml_node array = parent.append_child("array");
        for (const Value& member : value.list()) append(array, member);
        break;
    }
    case Value::Kind::Bool:
        parent.append_child(value.asBool() ? "true" : "false");
        break;
    case Value::Kind::Byte:
    case Value::Kind::Int:
        parent.append_child("integer").text().set(value.asInt());
        break;
    case Value::Kind::Float:
    case Value::Kind::Double:
        // Written through asText, so that the float 0.1 appears as 0.1 and not with the long tail
        // of its double.
        parent.append_child("real").text().set(value.asText().c_str());
        break;
    default:
        parent.append_child("string").text().set(value.asText().c_str());
    }
}

// The numbers in a text such as "{{1,2},{3,4}}"; missing ones are 0.
std::array<float, 4> numbersFrom(std::string_view text)
{
    std::array<float, 4> numbers{};
    // strtof needs a final zero, which a string_view doesn't promise.
    const std::string copy(text);
    const char* position = copy.c_str();
    for (float& number : numbers) {
        // In "{{1,2},{3,4}}" this skips "{{", then ",", then "},{" and again ",", which leaves 1,
        // 2, 3 and 4.
        position += std::strspn(position, "{}, \t\n");
        char* end = nullptr;
        number = std::strtof(position, &end);
        // No progress means the end or something that is no number, and the rest stay 0: "{5,x}"
        // gives 5, 0, 0, 0.
        if (end == position) break;
        position = end;
    }
    return numbers;
}

} // namespace

ValueMap parseMap(std::string_view text)
{
    // Nodes are only handles into the document, so it has to outlive the conversion, which copies
    // the texts.
    pugi::xml_document document;
    return mapFrom(rootOf(document, text).child("dict"));
}

ValueMap readMap(const std::string& file) { return parseMap(Files::get().readText(file)); }

ValueList readList(const std::string& file)
{
    pugi::xml_document document;
    return listFrom(rootOf(document, Files::get().readText(file)).child("array"));
}

std::string toText(const Value& value)
{
    pugi::xml_document document;
    pugi::xml_node root = document.append_child("plist");
    root.append_attribute("version") = "1.0";
    append(root, value);
    std::ostringstream text;
    document.save(text, "  ");
    return text.str();
}

bool write(const ValueMap& values, const std::string& fullPath)
{
    return Files::get().writeText(toText(values), fullPath);
}

bool write(const ValueList& values, const std::string& fullPath)
{
    return Files::get().writeText(toText(values), fullPath);
}

Vec2 pointFrom(std::string_view text)
{
    const auto n = numbersFrom(text);
    return {n[0], n[1]};
}

Size sizeFrom(std::string_view text)
{
    const auto n = numbersFrom(text);
    return {n[0], n[1]};
}

Rect rectFrom(std::string_view text)
{
    const auto n = numbersFrom(text);
    return {n[0], n[1], n[2], n[3]};
}

} // namespace engine::PropertyList
