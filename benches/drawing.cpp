/*
 * Measures what the engine itself costs per frame, with the calls to the graphics card dropped:
 * moving sprites, a scene at rest, and allocations that grow with the number of nodes. A last
 * bench compares loading a picture through the texture cache with bare decoding. The first three
 * share DryStage, whose fill() adds sprites to those already there.
 */
#include "benches/Bench.h"
#include "engine/data/Files.h"
#include "engine/graphics/Renderer.h"
#include "engine/nodes/Sprite.h"
#include "tests/support/Player.h"

#include <benchmark/benchmark.h>

#include <SDL_image.h>

#include <numbers>

using namespace engine;

namespace {

// A stage where frames are drawn, but nothing reaches the graphics card.
struct DryStage {
    DryStage()
    {
        player.setDrawing(true);
        Renderer::get().setDropsCalls(true);
    }
    // Runs before the members are destroyed. The switch belongs to the shared Renderer, not to the
    // player, so it has to be put back here.
    ~DryStage() { Renderer::get().setDropsCalls(false); }

    Player player;
    Ref<Texture> texture = create<Texture>(create<Image>(64, 64));
    std::vector<Sprite*> sprites;

    void fill(int count)
    {
        for (int i = 0; i < count; ++i) {
            // The list holds bare pointers: the scene keeps the sprites alive, so they are valid
            // only while they remain its children.
            sprites.push_back(create<Sprite>(texture));
            player.scene()->addChild(sprites.back());
            sprites.back()->setPosition(static_cast<float>(i % 100), static_cast<float>(i / 100.));
        }
        // The first frames of the new sprites pass here, outside what the benches measure.
        player.step(2);
    }
};

// The same vertices, computed and written by a loop that knows nothing else.
void writeQuads(std::vector<Vertex>& vertices, float turn)
{
    constexpr float half = 32;
    for (std::size_t i = 0; i < vertices.size(); i += 4) {
        const float angle = (turn + static_cast<float>(i)) * std::numbers::pi_v<float> / 180;
        // Both are already scaled by half of the texture's 64. At an angle of 0, c is 32 and s is
        // 0, which puts the corners at -32 and 32 around the middle.
        const float c = std::cos(angle) * half, s = std::sin(angle) * half;
        const Vec2 middle{static_cast<float>(i % 100) + turn, static_cast<float>(i / 100)};
        vertices[i] = {middle + Vec2{-c - s, s - c}, {}, {0, 1}};
        vertices[i + 1] = {middle + Vec2{c - s, -s - c}, {}, {1, 1}};
        vertices[i + 2] = {middle + Vec2{-c + s, s + c}, {}, {0, 0}};
        vertices[i + 3] = {middle + Vec2{c + s, -s + c}, {}, {1, 0}};
    }
    benchmark::DoNotOptimize(vertices.data());
}

} // namespace

BENCH(movingSprites)
{
    DryStage stage;
    stage.fill(10'000);
    // Four vertices for each of the 10 000 sprites.
    std::vector<Vertex> vertices(40'000);
    float turn = 0;
    ratio(
        "10 000 moving and turning sprites, against writing their vertices", 10,
        [&] {
            turn += 1;
            for (Sprite* sprite : stage.sprites) {
                sprite->setPosition(sprite->x() + 1, sprite->y());
                sprite->setRotation(turn);
            }
            stage.player.step();
        },
        [&] { writeQuads(vertices, turn += 1); });
}

BENCH(stillScene)
{
    DryStage stage;
    stage.fill(1000);
    milliseconds("A frame of a still scene of 1 000 nodes", 0.2, [&] { stage.player.step(); });
}

BENCH(frameAllocations)
{
    DryStage stage;
    const auto perFrame = [&] {
        const long before = bench::allocations();
        // A hundred frames, so that a rare allocation shows as a fraction.
        stage.player.step(100);
        return static_cast<double>(bench::allocations() - before) / 100;
    };
    stage.fill(500);
    const double few = perFrame();
    stage.fill(4500);
    // Only the difference counts: what a frame allocates whatever the number of nodes cancels out.
    figure("Allocations in a frame that 4 500 further nodes at rest add", perFrame() - few, bench::Goal::AtMost, 0);
}

BENCH(pictures)
{
    Player player;
    const std::string file = Files::get().writablePath() + "picture.png";
    Image* image = create<Image>(1024, 1024);
    for (int i = 0; i < 1024 * 1024; ++i) {
        // A gradient that stays within a byte: the last pixel gives 1023 * 1023 / 4096 = 255.
        const auto shade = static_cast<unsigned char>((i % 1024) * (i / 1024) / 4096);
        std::fill_n(image->pixels() + i * 4, 4, shade);
    }
    image->save(file);
    const Bytes encoded = Files::get().read(file);
    ratio(
        "Loading a picture, against decoding it", 1.2,
        [&] {
            TextureCache::get().load(file)->name();
            // Otherwise the next run would find the texture in the cache and load nothing.
            TextureCache::get().removeAll();
        },
        [&] { SDL_FreeSurface(IMG_Load_RW(SDL_RWFromConstMem(encoded.data(), static_cast<int>(encoded.size())), 1)); });
}
