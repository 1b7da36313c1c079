/*
 * Checks that stop waits for a running task and that queue refuses work afterwards.
 */
#include "host/base/threadpool.h"

#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <thread>

TEST(ThreadPool, stopWaitsForRunningWorkAndRefusesMore)
{
    ovolite::KThreadPool pool;
    std::atomic<int> done = 0;
    std::atomic<bool> running = false;
    ASSERT_TRUE(pool.queue([&] {
        running = true;
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
        ++done;
    }));
    // Without this wait, stop could drop the task before it starts, and done would stay 0.
    while (!running)
        std::this_thread::yield();

    EXPECT_TRUE(pool.stop());
    EXPECT_EQ(done, 1);
    EXPECT_FALSE(pool.queue([&] { ++done; }));
    EXPECT_EQ(done, 1);
}
