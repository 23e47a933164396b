#include "scene/tree/KIpoTree.h"
#include "tests/bench/Bench.h"

#include <memory>
#include <random>

namespace {

/// Leaves that drift about in one view. There is one fence and nothing else, so nearly all share a list and no walk over
/// buildings hides what they cost.
class Swarm {
public:
    explicit Swarm(int count) : m_leaves(count) {
        m_tree.SetPermanentBranchPos(0, kSize, -1);
        m_tree.AddLeafLine(KIpotBuildinObj(m_fence));
        for (KIpotRuntimeObj& leaf : m_leaves) leaf.key = {int(m_random() % kSize), int(m_random() % kSize)};
    }

    void MoveAndWalk() {
        for (KIpotRuntimeObj& leaf : m_leaves) {
            m_tree.PluckRto(leaf);
            leaf.key.y = (leaf.key.y + m_random() % 40) % kSize;
            m_tree.AddLeafPoint(leaf);
        }
        m_tree.EnumerateObjects(*this);
    }

    void Wall(const KIpotBuildinObj&) {}
    void Leaf(const KIpotBuildinObj&) {}
    void Object(const KIpotRuntimeObj& leaf) { m_sum += leaf.key.y; }

private:
    static constexpr int kSize = 1200;

    std::minstd_rand m_random;
    KBuildinObj m_fence{.flags = KBuildinObj::kLineBase, .anchor = {500, 500}, .baseEnd = {600, 600}};
    std::vector<KIpotRuntimeObj> m_leaves;
    KIpoTree m_tree;
    int64_t m_sum = 0;
};

}  // namespace

static const Bench leaves("scene: move 2,500 leaves and walk the tree / the same with 250", 15, [] {
    const auto many = std::make_shared<Swarm>(2500), few = std::make_shared<Swarm>(250);
    return BenchPair{[=] { many->MoveAndWalk(); }, [=] { few->MoveAndWalk(); }};
});
