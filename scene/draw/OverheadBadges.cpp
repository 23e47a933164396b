/*
 * Gives a player's overhead node its honour and fortune badges, whose sprites are looked up in
 * settings files. Each function first searches the node for the badge under its own tag and hands
 * that back untouched. The file is read and the number counts only when a badge has to be made.
 */
#include "scene/draw/OverheadBadges.h"

#include "base/data/KIniFile.h"
#include "base/data/KTabFile.h"
#include "scene/draw/KuiShowSprite.h"
#include "scene/draw/OverheadNode.h"

#include <algorithm>

KuiShowSprite* PaintHonor(int honour, OverheadNode& node) {
    if (auto* known = node.Part<KuiShowSprite>(OverheadTag::Honour)) return known;
    constexpr size_t kLongestName = 63;
    KTabFile table;
    table.Load("\\Settings\\HonorSetting.txt");
    const std::string name = table.GetString(honour, "HONORLINK").substr(0, kLongestName);
    auto* badge = KuiShowSprite::create("\\spr\\skill\\others\\" + name, table.GetFloat(honour, "HONORX", 10),
                                        table.GetFloat(honour, "HONORY", 10));
    node.Put(badge, OverheadTag::Honour);
    return badge;
}

KuiShowSprite* PaintPifeng(int fortune, OverheadNode& node) {
    if (auto* known = node.Part<KuiShowSprite>(OverheadTag::Fortune)) return known;
    constexpr size_t kLongestPath = 127;
    KIniFile file;
    file.Load("\\Ui\\npcbobo.ini");
    // Fortunes above the count share the last sprite: with a count of 11, a fortune of 14 reads
    // Spr_11.
    const int number = std::min(fortune, file.GetInteger("FortuneRank", "count", 11));
    const std::string path = file.GetString("FortuneRank", "Spr_" + std::to_string(number)).substr(0, kLongestPath);
    auto* badge = KuiShowSprite::create(path, 0, 0);
    badge->setPosition(-20, 0);
    node.Put(badge, OverheadTag::Fortune);
    return badge;
}
