/*
 * Workers draw numbers from one shared counter until none is left, so slow tasks do not hold up
 * the rest.
 */
#include "sample/world/Parallel.h"

#include <algorithm>
#include <atomic>
#include <future>
#include <thread>
#include <vector>

void InParallel(size_t count, const std::function<void(size_t)>& work) {
    const size_t processors = std::max(1u, std::thread::hardware_concurrency());
    std::atomic<size_t> next = 0;
    std::vector<std::future<void>> workers;
    while (workers.size() < std::min(count, processors))
        workers.push_back(std::async(std::launch::async, [&] {
            for (size_t number; (number = next++) < count;) work(number);
        }));
    for (auto& worker : workers) worker.wait();
    // Rethrows by order of workers, not of time.
    for (auto& worker : workers) worker.get();
}
