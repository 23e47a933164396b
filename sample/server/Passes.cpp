/*
 * Keeps one pass of 16 random bytes for each character and trades it back for the name.
 */
#include "sample/server/Passes.h"

#include <algorithm>
#include <random>

namespace practice {

const Passes::Pass& Passes::Issue(const std::string& character) {
    std::random_device random;
    Pass& pass = m_passes[character];
    std::ranges::generate(pass, [&] { return static_cast<uint8_t>(random()); });
    return pass;
}

std::string Passes::Take(std::span<const uint8_t> pass) {
    const auto found =
        std::ranges::find_if(m_passes, [&](const auto& entry) { return std::ranges::equal(entry.second, pass); });
    // extract() removes the entry and hands over its key, so a second try with the same pass finds
    // nothing.
    return found == m_passes.end() ? "" : m_passes.extract(found).key();
}

}  // namespace practice
