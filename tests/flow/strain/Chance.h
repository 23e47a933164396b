#pragma once

#include <gtest/gtest.h>
#include <iterator>
#include <random>

/// The dice of a strain. They fall the same in each run, and otherwise with GTEST_RANDOM_SEED=7.
class Chance {
public:
    explicit Chance(unsigned stream) : m_engine(1000 * GTEST_FLAG_GET(random_seed) + stream) {}

    size_t Below(size_t limit) { return m_engine() % limit; }
    bool OneIn(size_t cases) { return Below(cases) == 0; }
    float Between(float least, float most) { return std::uniform_real_distribution(least, most)(m_engine); }
    uint32_t Word() { return m_engine(); }
    decltype(auto) Of(auto&& range) { return *std::next(std::begin(range), Below(std::size(range))); }

private:
    std::mt19937 m_engine;
};
