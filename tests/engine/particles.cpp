/*
 * Runs particle systems for a number of frames and checks how many particles live, where they are
 * drawn and when the system goes. Each test changes the format first and then calls add(), which
 * writes it to a file and loads the system from there, so writer and reader are tested together.
 * The systems live in a stage that has been entered without a running game.
 */
#include "engine/nodes/Particles.h"

#include "engine/data/PropertyList.h"
#include "engine/graphics/Renderer.h"
#include "tests/support/Canvas.h"

#include "Frames.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <unistd.h>

using namespace engine;

namespace {

class ParticleSystems : public testing::Test {
protected:
    ParticleSystems()
    {
        std::filesystem::create_directories(folder);
        Image* picture = create<Image>(4, 8);
        picture->save(folder + "dot.png");
        format.picture = folder + "dot.png";
        format.count = 10;
        stage->onEnter();
    }
    ~ParticleSystems() override
    {
        // The stage was entered by hand, so it has to be left by hand before its children go.
        stage->onLeave();
        stage->removeAllChildren();
        std::filesystem::remove_all(folder);
    }
    Particles* add()
    {
        // The file takes the format as it is now; later changes to it don't reach a system that
        // exists.
        PropertyList::write(format.write(), folder + "system.plist");
        auto* system = create<Particles>(folder + "system.plist");
        stage->addChild(system);
        return system;
    }
    const std::string folder = testing::TempDir() + "particles-" + std::to_string(getpid()) + "/";
    ParticleFormat format;
    Ref<Node> stage = Ref<Node>::adopt(new Node);
};

} // namespace

TEST_F(ParticleSystems, ShowerUntilTheirTimeIsOver)
{
    format.duration = 0.5f;
    format.life = 0.4f;
    Particles* system = add();
    system->setRemovesWhenFinished(true);
    // The finished system removes itself from the stage. This reference keeps it alive so that it
    // can still be asked.
    const Ref<Node> held = system;
    frames(24);
    EXPECT_EQ(system->liveCount(), 10);
    Renderer::get().beginFrame();
    stage->visit(Renderer::get(), {}, false);
    Renderer::get().endFrame();
    // Ten particles with four corners each.
    EXPECT_EQ(Renderer::get().drawnVertices(), 40);
    // At 60 frames a second, 44 frames are 0.73 s. Nothing new has come since 0.5 s, but a
    // particle lives for 0.4 s, so the last ones go at 0.9 s, before frame 56.
    frames(20);
    EXPECT_GT(system->liveCount(), 0);
    EXPECT_EQ(system->parent(), stage.get());
    frames(12);
    EXPECT_EQ(system->liveCount(), 0);
    EXPECT_EQ(system->parent(), nullptr);
}

TEST_F(ParticleSystems, StandStillWhileHidden)
{
    Particles* system = add();
    stage->setVisible(false);
    frames(60);
    EXPECT_EQ(system->liveCount(), 0);
    stage->setVisible(true);
    // The hidden second isn't made up for: half a second in view gives 5 particles, not 15 or the
    // full 10.
    frames(30);
    EXPECT_EQ(system->liveCount(), 5);
}

TEST_F(ParticleSystems, AreNeverTooManyToGoOn)
{
    constexpr struct {
        int count;
        float rate;
    } cases[] = {{10, 1e30f}, {2'000'000'000, 1e9f}, {-1, 60}};
    for (const auto& [count, rate] : cases) {
        format.count = count;
        format.rate = rate;
        Particles* system = add();
        frames(60);
        EXPECT_LE(system->liveCount(), 10'000);
        EXPECT_EQ(system->liveCount() > 0, count > 0);
    }
}

TEST_F(ParticleSystems, StayWhereTheyAreOrFollow)
{
    const Player player;
    format.picture = folder + "red.png";
    Canvas::image("r")->save(format.picture);
    format.startSize = 2;
    format.rate = 60;
    format.count = 1;
    // The only particle outlives the test, so the pictures below all show the same one.
    format.life = 100;
    Particles* system = add();
    system->setPosition(2, 2);
    frames(2);
    // A size of 2 around the point (2, 2) covers columns 1 and 2 and the two middle rows.
    EXPECT_EQ(Canvas(8, 4).draw(stage).rows(), "........\n.rr.....\n.rr.....\n........");
    // Stage and system both move, but the particle that is already out stays where it was born.
    stage->setPosition(1, 0);
    system->setPosition(5, 2);
    EXPECT_EQ(Canvas(8, 4).draw(stage).rows(), "........\n.rr.....\n.rr.....\n........");
    // Now it follows. The stage's 1 and the system's 5 make 6, so it covers columns 5 and 6.
    system->setFollows(true);
    EXPECT_EQ(Canvas(8, 4).draw(stage).rows(), "........\n.....rr.\n.....rr.\n........");
}

TEST_F(ParticleSystems, WithoutFileAreNone) { EXPECT_EQ(create<Particles>(folder + "none.plist"), nullptr); }
