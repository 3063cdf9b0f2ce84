/*
 * Keeps the purchases in memory and rewrites the whole JSON file after each change; apart from
 * that it picks the asked products out of the packaged price list and writes them for the game.
 */
#include "outside/android/Store.h"

#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "engine/data/PropertyList.h"
#include "outside/JsonFile.h"

#include <random>

using namespace engine;

namespace outside {

// A file that can't be read gives an empty list. It is read through file_, which therefore has to
// be declared before purchases_.
Store::Store(std::string file)
    : file_(std::move(file)), purchases_(readJsonFile<std::vector<Purchase>>(file_).value_or(std::vector<Purchase>()))
{
}

const Store::Purchase& Store::buy(const std::string& product, const std::string& accountTag)
{
    // No other phone may have the same: a server honours each order once.
    std::random_device random;
    purchases_.push_back({{product, "order-" + std::to_string(random()) + std::to_string(random()), accountTag}});
    save();
    // The reference holds until the next purchase, which may move the vector's elements.
    return purchases_.back();
}

void Store::finish(const std::string& order)
{
    // An unknown order changes nothing, and finishing one twice does no harm.
    for (Purchase& purchase : purchases_)
        if (purchase.order == order || purchase.id() == order) purchase.finished = true;
    save();
}

void Store::save() const
{
    if (!Files::get().writeText(toJson(purchases_), file_))
        Log::write(Log::Error, "outside", "the store can't keep its purchases");
}

void Store::writePrices(const std::string& products)
{
    ValueList prices;
    // The separators on both sides make only whole ids match: "gem1" isn't found in "gem10||coin".
    for (const Value& product : PropertyList::readList("store/productInfo.plist")) {
        const auto id = product.map().find("productID");
        if (id != product.map().end() &&
            ("||" + products + "||").find("||" + id->second.asText() + "||") != std::string::npos)
            prices.push_back(product);
    }
    const std::string folder = Files::get().writablePath() + "store/";
    Files::get().createFolder(folder);
    PropertyList::write(prices, folder + "productInfo.plist");
}

} // namespace outside
