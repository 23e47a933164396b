#include "scene/place/PlaceObjects.h"

#include "base/DisplaySettings.h"
#include "core/Pools.h"
#include "scene/npc/KNpcBlur.h"
#include "scene/place/RegionWindow.h"
#include "scene/tree/TreePaint.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <ranges>

namespace {

std::vector<KIpotRuntimeObj> MakeLeaves(SceneObjectKind kind, int count) {
    std::vector<KIpotRuntimeObj> leaves(count);
    for (int index = 0; index < count; index++) {
        leaves[index].kind = kind;
        leaves[index].index = index;
    }
    return leaves;
}

KIpotRuntimeObj* At(std::vector<KIpotRuntimeObj>& leaves, int index) {
    return index >= 0 && index < std::ssize(leaves) ? &leaves[index] : nullptr;
}

int64_t LengthSquare(const BaseLine& line) { return DistanceSquare(line.start, line.end); }

/// The pieces of one wall, from left to right. They get the same keys, by which a branch knows its own.
struct Chain {
    ChainKeys keys;
    BaseLine whole;
    std::vector<KIpotBuildinObj> pieces;

    bool Fits(const KIpotBuildinObj& piece) const {
        return std::abs(piece.keys.first - keys.first) < 0.01f && std::abs(piece.keys.second - keys.second) < 16;
    }
    void Add(KIpotBuildinObj piece) {
        piece.keys = keys;
        const auto left = [](const KIpotBuildinObj& of) { return of.base.start.x; };
        pieces.insert(std::ranges::upper_bound(pieces, left(piece), {}, left), piece);
        if (piece.base.start.x < whole.start.x) whole.start = piece.base.start;
        if (piece.base.end.x > whole.end.x) whole.end = piece.base.end;
    }
};

// Of walls and of lines the longest come first: they part the most, and are cut the least.

void PlantBranches(KIpoTree& tree, const std::vector<KIpotBuildinObj>& pieces) {
    std::vector<Chain> chains;  // the newest first
    for (const KIpotBuildinObj& piece : pieces) {
        auto chain = std::ranges::find_if(chains, [&](const Chain& known) { return known.Fits(piece); });
        if (chain == chains.end()) chain = chains.insert(chains.begin(), {piece.keys, piece.base});
        chain->Add(piece);
    }
    std::ranges::stable_sort(chains, std::greater(), [](const Chain& chain) { return LengthSquare(chain.whole); });
    for (const Chain& chain : chains)
        for (const KIpotBuildinObj& piece : chain.pieces) tree.AddBranch(piece);
}

void PlantLines(KIpoTree& tree, std::vector<KIpotBuildinObj>& lines) {
    std::ranges::stable_sort(lines, std::greater(),
                             [](const KIpotBuildinObj& line) { return LengthSquare(line.base); });
    for (const KIpotBuildinObj& line : lines) tree.AddLeafLine(line);
}

void PlantPoints(KIpoTree& tree, const std::vector<KIpotBuildinObj>& points) {
    for (KIpotBuildinObj point : points) {
        point.base.start.y = WrapAdd(point.base.start.y, kPointSortShift);
        tree.AddLeafPoint(point);
    }
}

}  // namespace

// --- Moving objects -------------------------------------------------------------------------------------------------------------

PlaceObjects::PlaceObjects(KIpoTree& tree, const RegionWindow& regions)
    : m_tree(tree),
      m_regions(regions),
      m_npcs(MakeLeaves(SceneObjectKind::Npc, kMaxNpc)),
      m_blurs(kMaxNpc * KNpcBlur::kSlots),
      m_missles(MakeLeaves(SceneObjectKind::Missle, kMaxMissle)),
      m_objects(MakeLeaves(SceneObjectKind::Object, kMaxObject)) {
    for (int number = 0; KIpotRuntimeObj & leaf : m_blurs) {
        leaf.index = number / KNpcBlur::kSlots;
        leaf.blurSlot = number++ % KNpcBlur::kSlots;
    }
}

KIpotRuntimeObj* PlaceObjects::LeafOf(SceneObjectKind kind, int index) {
    return At(kind == SceneObjectKind::Npc ? m_npcs : kind == SceneObjectKind::Missle ? m_missles : m_objects, index);
}

KIpotRuntimeObj* PlaceObjects::BlurLeafOf(int npc, int slot) {
    return IsNpcIndex(npc) && slot >= 0 && slot < KNpcBlur::kSlots ? &m_blurs[npc * KNpcBlur::kSlots + slot] : nullptr;
}

void PlaceObjects::MoveObject(KIpotRuntimeObj& leaf, MapPoint point, int layers) {
    const RegionIndex region = RegionIndex::At({point.x & -kRegionWidth, point.y & -kRegionHeight});  // rounded down
    const auto focus = m_regions.Focus();
    if (layers == 0 || !focus || focus->StepsTo(region) > RegionWindow::kTreeReach) return m_tree.PluckRto(leaf);

    leaf.layers = layers;
    const MapPoint key{point.x, WrapAdd(point.y, kPointSortShift)};
    if (leaf.IsInTree() && leaf.key == key) return;
    m_tree.PluckRto(leaf);
    leaf.key = key;
    m_tree.AddLeafPoint(leaf);
}

// --- Buildings --------------------------------------------------------------------------------------------------------------------

void PlaceObjects::Fell() {
    m_aboveHead.clear();
    m_tree.Fell();
    m_outdated = true;
}

void PlaceObjects::Clear() {
    m_aboveHead.clear();
    m_tree.Clear();
    m_outdated = false;
}

void PlaceObjects::Preprocess(MapPoint focus) {
    Fell();
    m_outdated = false;
    m_tree.SetPermanentBranchPos(WrapSub(focus.x, kRegionWidth), WrapAdd(focus.x, kRegionWidth),
                                 WrapSub(focus.y, kRegionHeight));

    std::vector<KIpotBuildinObj> branches, lines, points;
    for (KScenePlaceRegionC* region : m_regions.RegionsInTree()) {
        for (KBuildinObj& building : region->buildings.Branches()) branches.emplace_back(building);
        for (KBuildinObj& building : region->buildings.Lines()) lines.emplace_back(building);
        for (KBuildinObj& building : region->buildings.Points()) points.emplace_back(building);
        for (KBuildinObj& building : region->buildings.AboveHead() | std::views::reverse)
            m_aboveHead.push_back(&building);
    }
    std::ranges::stable_sort(m_aboveHead, {},
                             [](const KBuildinObj* of) { return std::pair(of->anchor.y, of->anchor.z); });
    PlantBranches(m_tree, branches);
    PlantLines(m_tree, lines);
    PlantPoints(m_tree, points);
    m_tree.StrewRtoLeafs();
}

void PlaceObjects::Paint(const tagRECT& view, MapPoint focus) {
    if (m_outdated) Preprocess(focus);
    m_tree.Paint(view, kLyingLayer);
    m_tree.Paint(view, kSortedLayer);
    if (!nIsHideTreeAndBuilding)
        for (KBuildinObj* building : m_aboveHead) PaintAboveHeadObj_old(*building, view);
    m_tree.Paint(view, kTopLayer);
}
