/*
 * Queues three jobs on the worker thread and checks what the main thread hears of them: nothing
 * until it runs a frame, then each job's progress before its end, in queue order.
 */
#include "engine/core/TaskPool.h"

#include "Frames.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <thread>

using namespace engine;
using testing::ElementsAre;

TEST(Tasks, RunInOrderAndEndOnTheMainThread)
{
    std::vector<std::string> notes; // main thread only
    int work = 0;                   // the worker's until its job is done
    const std::thread::id here = std::this_thread::get_id();
    for (int i = 1; i <= 3; ++i) {
        TaskPool::enqueue(
            "unpack",
            [&, i] {
                EXPECT_NE(std::this_thread::get_id(), here);
                // A plain counter will do, because a job starts when the one before it has ended.
                EXPECT_EQ(++work, i);
                Scheduler::get().runOnMainThread([&notes, i] { notes.push_back("progress " + std::to_string(i)); });
            },
            [&, i] {
                EXPECT_EQ(std::this_thread::get_id(), here);
                notes.push_back("done " + std::to_string(i));
            });
    }
    EXPECT_TRUE(notes.empty());
    frames(1);
    EXPECT_THAT(notes, ElementsAre("progress 1", "done 1", "progress 2", "done 2", "progress 3", "done 3"));
}
