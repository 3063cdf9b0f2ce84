/*
 * Swaps a config table for a long one, puts a scene on the stage and times the frames of a scroll.
 * A table has to be swapped before whatever shows it is opened.
 */
#pragma once

#include "Classes/common/scene/PBase.h"
#include "benches/Bench.h"
#include "config/ConfigTableWriter.h"
#include "engine/data/Files.h"
#include "engine/graphics/Renderer.h"
#include "tests/support/Player.h"

#include <chrono>
#include <filesystem>

// For measuring scenes that show long tables.

template <class Row>
void useTable(const std::vector<Row>& rows)
{
    const std::string folder = Files::get().writablePath() + "tables/";
    const auto bytes = writeConfigTable(rows);
    std::filesystem::create_directories(folder + "configXml");
    Files::get().writeBytes(bytes.data(), bytes.size(), folder + Row::table.file());
    Files::get().addSearchPath(folder, true);
    // Comes last: the next load of the rows should find the new file in place.
    Row::Release();
}

inline PBase* enter(Player& player, PBase* scene, SceneEnterCommand* command = nullptr)
{
    // Set before addChild, so that the scene has its command by the time it is on the stage.
    scene->setEnterCommand(command);
    player.scene()->addChild(scene);
    player.step();
    return scene;
}

// Frames are drawn, but nothing reaches the graphics card.
inline void measureScrolling(Player& player, const std::string& name, Vec2 from, Vec2 to)
{
    constexpr int Drags = 20, FramesOfDrag = 30;
    player.setDrawing(true);
    Renderer::get().setDropsCalls(true);
    const auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < Drags; ++i) player.drag(from, to, FramesOfDrag / 60.);
    const std::chrono::duration<double, std::milli> took = std::chrono::steady_clock::now() - start;
    // The mean over 20 * 30 = 600 frames, in time passed rather than time worked, so one slow
    // frame hardly shows.
    figure(name, took.count() / (Drags * FramesOfDrag), bench::Goal::AtMost, 4, "ms");
    Renderer::get().setDropsCalls(false);
    player.setDrawing(false);
}
