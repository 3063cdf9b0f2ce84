/*
 * Holds two benches of the layout framework. The first compares a frame of a moving list of 1 000
 * entries with one of 20, and the second builds a layout of 100 nodes from a JSON file written
 * just before. Both add Picture to the texture cache first, since the sprites ask for it by that
 * name.
 */
#include "benches/Bench.h"
#include "engine/data/Files.h"
#include "engine/graphics/Renderer.h"
#include "framework/layouts/QzLayerJson.h"
#include "framework/lists/QzScrollLayer.h"
#include "tests/support/Player.h"

namespace {

// In memory already.
constexpr char Picture[] = "bench.png";

QzScrollLayer* list(int count)
{
    ObjectList<QzScrollItem> items;
    for (int i = 0; i < count; ++i) {
        auto* entry = engine::create<QzLayer>();
        entry->setContentSize({600, 100});
        // Three sprites in each entry, so the long list holds 3 000 of them.
        for (const float x : {50.f, 300.f, 550.f}) {
            QzSprite* sprite = QzSprite::create(Picture);
            sprite->setPosition(x, 50);
            entry->addChild(sprite);
        }
        items.emplace_back(QzScrollItem::create(entry, 600, 100));
    }
    QzScrollLayer* layer = QzScrollLayer::create(false);
    // The view is 1 000 high and an entry 100, so about ten fit and even the list of 20 has more
    // than can be seen.
    layer->initWithItems(std::move(items), {50, 100, 600, 1000}, {});
    return layer;
}

std::string layoutText(int nodes)
{
    // The kinds take turns, so 100 nodes have 25 of each.
    static constexpr const char* kinds[] = {"PanelObjectData", "SpriteObjectData", "ImageViewObjectData",
                                            "ButtonObjectData"};
    std::string children;
    for (int i = 0; i < nodes; ++i) {
        children += std::string(i ? "," : "") + R"({"ctype": ")" + kinds[i % 4] + R"(", "Name": "node_)" +
                    std::to_string(i) + R"(", "Position": {"X": 10, "Y": 20}, "AnchorPoint": {"ScaleX": 0.5})";
        // Every fourth node is a panel and gets no picture: node_4 has none, while node_5 is a
        // sprite with one.
        if (i % 4 != 0) children += std::string(R"(, "FileData": {"Path": ")") + Picture + "\"}";
        children += "}";
    }
    return R"({"Content": {"Content": {"ObjectData": {"ctype": "LayerObjectData", "Name": "root", "Children": [)" +
           children + "]}}}}";
}

} // namespace

BENCH(lists)
{
    Player player;
    TextureCache::get().add(create<Image>(64, 64), Picture);
    QzScrollLayer *few = list(20), *many = list(1000);
    player.scene()->addChild(few);
    player.scene()->addChild(many);
    player.setDrawing(true);
    Renderer::get().setDropsCalls(true);
    int frames = 0;
    const auto frameOf = [&](QzScrollLayer* shown) {
        // Both lists hang in the same scene, so the other one is hidden to keep its drawing out of
        // the frame.
        few->setVisible(shown == few);
        many->setVisible(shown == many);
        // The place changes with each frame, running from 1 to 899 and then back to 0, so the list
        // is never measured at rest.
        shown->setY(static_cast<float>(++frames % 900));
        player.step();
    };
    // The long list has 50 times the entries, so a cost that grew with their number would be far
    // above 1.5.
    ratio(
        "A frame of a moving list of 1 000 entries, against one of 20", 1.5, [&] { frameOf(many); },
        [&] { frameOf(few); });
    Renderer::get().setDropsCalls(false);
}

BENCH(layouts)
{
    Player player;
    TextureCache::get().add(create<Image>(64, 64), Picture);
    const std::string file = Files::get().writablePath() + "layout.json";
    Files::get().writeText(layoutText(100), file);
    milliseconds("Building a layout of 100 nodes", 1, [&] {
        QzLayerJson::create(file);
        // Nothing holds the layout, so draining the pool frees it within the run; otherwise the
        // layouts would pile up from run to run.
        ReleasePool::drain();
    });
}
