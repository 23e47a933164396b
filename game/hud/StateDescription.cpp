#include "game/hud/StateDescription.h"

#include "base/common/Formatter.h"
#include "base/common/KStrBase.h"
#include "base/text/Translate.h"
#include "core/Pools.h"
#include "core/npc/NpcStates.h"
#include "core/npc/skill/KSkillManager.h"
#include "engine/app/App.h"
#include "engine/node/Layer.h"
#include "game/hud/SkillStateTable.h"
#include "scene/text/ZqLinuxBitmapFont.h"

#include <algorithm>

using namespace engine;

static constexpr Size kBox{260, 132};
static constexpr float kTitleY = 114, kLineYs[] = {84, 68, 52, 36, 20};
static constexpr Color kBoxColor{0, 0, 0, 205}, kTitleColor{255, 221, 96}, kLineColor{235, 235, 235};

int SecondsLeft(int frames) { return frames > 0 ? (frames - 1) / kFramesPerSecond + 1 : 0; }

std::string formatStateTimeLeft(int frames) {
    const int seconds = SecondsLeft(frames), minutes = seconds / 60, hours = minutes / 60;
    if (seconds == 0) return "N/A";
    if (minutes == 0) return t_sprintf("%02d", seconds);
    if (hours == 0) return t_sprintf("%d:%02d", minutes, seconds % 60);
    if (seconds <= 100 * 60) return t_sprintf("%d:%02d:%02d", hours, minutes % 60, seconds % 60);
    return t_sprintf("%d:%02d", hours, minutes % 60);
}

static std::string WithoutTags(std::string_view text) {
    std::string plain;
    while (!text.empty()) {
        const size_t end = text.starts_with('<') ? text.find('>') : text.npos;
        const std::string_view piece = text.substr(0, end == text.npos ? 1 : end + 1);
        if (end == text.npos) plain += piece;
        if (piece == "<enter>" || piece == "<ENTER>") plain += '\n';
        text.remove_prefix(piece.size());
    }
    return plain;
}

/// At a blank in the line's second half, else between two letters.
static size_t LengthOfFirstLine(std::string_view text) {
    constexpr size_t kLongest = 38, kShortest = kLongest / 2;
    if (text.size() <= kLongest) return text.size();
    if (const size_t blank = text.rfind(' ', kLongest); blank != text.npos && blank >= kShortest) return blank;
    size_t length = kLongest;
    while (length > kShortest && (text[length] & 0xC0) == 0x80) length--;
    return length;
}

std::vector<std::string> StateDescriptionLines(std::string_view text) {
    std::vector<std::string> lines;
    for (const std::string& paragraph : split_str(WithoutTags(text), "\n")) {
        for (std::string_view rest = TrimCopy(paragraph); !rest.empty();) {
            const size_t length = LengthOfFirstLine(rest);
            lines.emplace_back(TrimCopy(rest.substr(0, length)));
            rest = TrimCopy(rest.substr(length));
        }
    }
    return lines;
}

static std::string DescribeSkill(const KSkill* skill) {
    if (!skill) return {};
    std::string level;
    skill->GetDescAboutLevel(level, true);
    return translate2(skill->Data().LevelDesc) + "\n" + translate2(level);
}

static void addStateDescLine(Node& box, std::string_view text, Color color, float y) {
    Node* line = ZqLinuxBitmapFont::CreateTextNode(text, 14, color);
    if (!line) return;
    line->setAnchor({0.5f, 0.5f});
    line->setPosition(kBox.width / 2, y);
    box.add(line, 1);
}

Node* CreateStateDescription(const KStateNode& state, const SkillStateEntry& entry, Vec2 icon) {
    constexpr Vec2 kMargin{4, 8};
    constexpr float kBelowIcon = 34;
    const Rect& visible = screen().visible;
    const Vec2 wish{icon.x - kBox.width / 2, icon.y - kBelowIcon - kBox.height};
    Node* box = ColorLayer::create(kBoxColor, kBox);
    box->setPosition(std::max(std::min(wish.x, visible.right() - kMargin.x - kBox.width), visible.left() + kMargin.x),
                     std::max(std::min(wish.y, visible.top() - kMargin.y - kBox.height), visible.bottom() + kMargin.y));

    const int level = std::max(state.level, 1);
    const ISkill* skill = g_SkillManager.GetSkill(state.skillId, level);
    const std::string name = translate2(entry.name.empty() && skill ? skill->GetSkillName() : entry.name);
    addStateDescLine(*box, t_sprintf("%s Lv.%d  %s", name.c_str(), level, formatStateTimeLeft(state.time).c_str()),
                     kTitleColor, kTitleY);

    auto lines =
        StateDescriptionLines(entry.desc.empty() ? DescribeSkill(g_SkillManager.GetTableSkill(state.skillId, level))
                                                 : translate2(entry.desc));
    if (lines.empty()) lines = StateDescriptionLines(name);
    for (size_t i = 0; i < std::min(lines.size(), std::size(kLineYs)); i++)
        addStateDescLine(*box, lines[i], kLineColor, kLineYs[i]);
    return box;
}
