// How a kind of figure is read from its tables.

#include "base/data/KTabFile.h"
#include "base/text/CoreStrings.h"
#include "base/text/Literals.h"
#include "base/text/Translate.h"
#include "engine/app/Alert.h"
#include "scene/npc/KNpcResNode.h"

#include <algorithm>
#include <cstdlib>

namespace {

/// Empty when there is no such file.
KTabFile LoadTable(std::string_view file) {
    KTabFile table;
    if (!file.empty()) table.Load(NpcTablePath(file));
    return table;
}

// A table finds what begins with a name: by itself it would answer "wolf" with an earlier "wolfking", and "" with anything.

int FindRow(const KTabFile& table, std::string_view name) {
    const int first = name.empty() ? -1 : table.FindRow(name);
    // The first hit is only where the search starts: from there on whole names are compared. When
    // none is equal the first hit is still returned, so "wolf" gets the row of "wolfking" if the
    // table has nothing closer.
    for (int row = first; row > 0 && row <= table.GetHeight(); row++)
        if (table.GetString(row, 1) == name) return row;
    return first;
}

int FindColumn(const KTabFile& table, std::string_view name) {
    const int first = name.empty() ? -1 : table.FindColumn(name);
    // The same search along the title row.
    for (int column = first; column > 0 && column <= table.GetWidth(); column++)
        if (table.GetString(1, column) == name) return column;
    return first;
}

/// `numbers` is "frames,directions,interval"; any of them may be missing.
SpriteEntry Describe(std::string_view path, std::string_view numbers, int usualInterval) {
    if (path.empty()) return {};
    // Values that are missing keep these defaults: "24,4" gives 24 frames in 4 directions at the
    // usual interval, and an empty text gives 16 frames in 8 directions.
    SpriteEntry sprite{SpriteName(path), 16, 8, usualInterval};
    const std::vector<std::string> texts = split_str(numbers, ",");
    size_t i = 0;
    for (int* number : {&sprite.frames, &sprite.directions, &sprite.interval}) {
        if (i < texts.size() && !texts[i].empty()) *number = std::atoi(texts[i].c_str());
        i++;
    }
    return sprite;
}

/// The name with another end in place of its first ".txt"; empty when it has none.
std::string WithEnding(const std::string& table, const std::string& ending) {
    // "head.txt" with "_effect.txt" becomes "head_effect.txt". A name without ".txt" gives an
    // empty one, for which LoadTable returns an empty table.
    const size_t end = table.find(".txt");
    return end == table.npos ? "" : table.substr(0, end) + ending;
}

}  // namespace

/// A kind's row of "NpcResKind.txt", whose columns have Chinese or English titles.
struct KNpcResNode::KindRow {
    KTabFile table;
    int row = -1;

    std::string Cell(std::string_view title) const { return table.GetString(row, FindColumn(table, title)); }
    // The Chinese title is tried first, in the GBK bytes of the table; an empty cell counts as a
    // missing column and leads to the English one.
    std::string Cell(std::string_view chinese, std::string_view english) const {
        const std::string cell = Cell(Gbk(chinese));
        return cell.empty() ? Cell(english) : cell;
    }
};

// Clears the node first, so nothing of an earlier kind survives. The row of the kind decides which
// of the two readers runs, and both rely on the name and folder set here.
bool KNpcResNode::Init(std::string_view kind, const CActionName& playerActions, const CActionName& npcActions) {
    *this = {};
    if (kind.empty()) return false;
    m_name = kind;
    m_man = kind.find("MainMan") != kind.npos;
    m_lady = kind.find("MainLady") != kind.npos;

    KindRow found{LoadTable("NpcResKind.txt")};
    if (found.table.GetHeight() == 0) {
        engine::alert("KindFile is Error", "KindFile");
        return false;
    }
    found.row = FindRow(found.table, kind);
    if (found.row < 0) {
        engine::alert(m_name, "KNpcResNode::Init");
        return false;
    }
    // Only the exact word "SpecialNpc" makes a composed kind; an empty or unknown type is read as
    // an ordinary one.
    m_ordinary = found.Cell("人物类型", "CharacterType") != "SpecialNpc";
    m_folder = found.Cell("资源文件路经", "ResFilePath");
    return m_ordinary ? ReadOrdinary(npcActions) : ReadComposed(found, playerActions);
}

// Builds a sprite grid of a single row, with one cell for each action. That is why GetSprite sets
// the style to 0 for such a kind. Sprites, shadows and sounds are pushed together, so the action
// number is the index into all three.
bool KNpcResNode::ReadOrdinary(const CActionName& actions) {
    const KTabFile sprites = LoadTable("NpcNormalRes.txt");
    const int row = FindRow(sprites, m_name);  // the kinds stand in the same rows of all three
    if (row < 0) return false;
    const KTabFile infos = LoadTable("NpcNormalSprInfo.txt"), sounds = LoadTable(Gbk("npc动作声音表.txt"));

    m_exists[kOrdinaryPart] = true;
    CRESINFO& body = m_sprites[0][kOrdinaryPart];
    body.columns = actions.GetActionCount();
    for (int action = 0; action < actions.GetActionCount(); action++) {
        const auto cell = [&](const KTabFile& table) {
            return table.GetString(row, FindColumn(table, actions.GetActionName(action)));
        };
        const std::string path = ComposePathAndName(m_folder, cell(sprites)), numbers = cell(infos);
        body.cells.push_back(Describe(path, numbers, 0));
        // An ordinary kind has no shadow table: the file name is derived from that of the body,
        // and the shadow takes over its frames and directions so that both can run alike.
        m_shadows.push_back(Describe(GetShadowName(path), numbers, 0));
        m_sounds.push_back(ComposePathAndName("sound", cell(sounds)));
    }
    return true;
}

// Only a missing list of parts makes this fail. A missing weapon, order, shadow or sound table
// leaves its own data empty, and the kind still counts as read.
bool KNpcResNode::ReadComposed(const KindRow& kind, const CActionName& actions) {
    const std::string partFile = kind.Cell("部件说明文件名", "PartFileName");
    if (partFile.empty()) return false;
    const KTabFile partNames = LoadTable(partFile);
    if (partNames.GetHeight() == 0) {
        engine::alert(translate(strCoreInfo["G_ERROR_LOAD_FILE"]), "00000");
        return false;
    }

    int parts = 0;
    for (int part = 0; part < kParts; part++) {
        // Each group of parts has a row, from row 2 on, and its parts stand from column 3 on. The
        // name found there is also the title of the column, in the row of the kind, that names the
        // sprite table of the part.
        const std::string name = partNames.GetString(2 + part / kPartsPerGroup, 3 + part % kPartsPerGroup);
        if (name.empty()) continue;
        // Counts the named parts only, not the gaps; the order table is read with this number.
        parts++;
        m_exists[part] = true;
        ReadPart(part, kind.Cell(name), actions.GetActionCount());
    }
    m_onFoot = ReadWeaponActions(kind.Cell("武器行为关联表1", "WeaponActionTab1"), actions);
    m_riding = ReadWeaponActions(kind.Cell("武器行为关联表2", "WeaponActionTab2"), actions);
    if (const std::string order = kind.Cell("动作贴图顺序表", "ActionRenderOrderTab"); !order.empty())
        m_order.GetcTable(order, actions, parts);
    ReadShadows(actions.GetActionCount());
    ReadSounds(actions);
    return true;
}

// One file name leads to all four tables: "head.txt" has its numbers in "head信息.txt", and the
// effect layer uses "head_effect.txt" and "head信息_effect.txt".
void KNpcResNode::ReadPart(int part, const std::string& spriteTable, int actions) {
    const std::string infoTable = WithEnding(spriteTable, Gbk("信息.txt"));
    m_sprites[0][part] = ReadLayer(spriteTable, infoTable, actions);
    m_sprites[1][part] =
        ReadLayer(WithEnding(spriteTable, "_effect.txt"), WithEnding(infoTable, "_effect.txt"), actions);
}

KNpcResNode::CRESINFO KNpcResNode::ReadLayer(const std::string& spriteTable, const std::string& infoTable,
                                             int actions) const {
    const KTabFile sprites = LoadTable(spriteTable), infos = LoadTable(infoTable);
    // Without the table of numbers the whole layer stays empty, even if its sprites are listed.
    if (infos.GetHeight() == 0) return {};

    // A style that is marked so borrows the sprites of the other sex.
    const int borrowed = sprites.FindColumn(Gbk("内部调用"));
    // For a kind that is neither man nor lady this is its own folder, so the mark changes nothing.
    const std::string otherFolder = m_man ? "spr\\npcres\\woman" : m_lady ? "spr\\npcres\\man" : m_folder;

    CRESINFO layer{actions};
    // Row 1 and column 1 hold titles, so style 3 is row 5 and action 0 is column 2. Each row must
    // add exactly as many cells as there are actions, empty ones included, because Grid::Find
    // computes the place as row * columns + column.
    for (int row = 2; row <= sprites.GetHeight(); row++) {
        const std::string& folder = sprites.GetInteger(row, borrowed) == 1 ? otherFolder : m_folder;
        for (int column = 2; column < 2 + actions; column++)
            layer.cells.push_back(
                Describe(ComposePathAndName(folder, sprites.GetString(row, column)), infos.GetString(row, column), 1));
    }
    return layer;
}

// Turns the action names in the table into numbers once, so that GetActNo only has to look up a
// cell. Weapon style 0 is row 2 and doing 0 is column 2.
KNpcResNode::CEquipStyleTable KNpcResNode::ReadWeaponActions(const std::string& file, const CActionName& actions) {
    const KTabFile table = LoadTable(file);
    // The first column holds titles and is not counted; the cap limits how many doings are read
    // from a wide table.
    CEquipStyleTable result{std::min(table.GetWidth() - 1, CActionName::kMostActions)};
    for (int row = 2; row <= table.GetHeight(); row++)
        for (int doing = 0; doing < result.columns; doing++)
            result.cells.push_back(actions.GetActionNo(table.GetString(row, 2 + doing)));
    return result;
}

void KNpcResNode::ReadShadows(int actions) {
    KTabFile table = LoadTable(Gbk("主角动作阴影对应表.txt"));
    // The second table is tried only for the two main figures, and only when the first has no row
    // for them.
    if (FindRow(table, m_name) < 0 && (m_man || m_lady)) table = LoadTable("PlayerResShadow.txt");
    const int row = FindRow(table, m_name);
    for (int action = 0; action < actions; action++) {
        // Two columns belong to each action, the file and then its numbers: action 3 uses columns
        // 8 and 9.
        const std::string file = table.GetString(row, 2 + 2 * action);  // all kinds may share one, by its whole path
        const std::string path = file.starts_with('\\') ? file : ComposePathAndName(m_folder, file);
        m_shadows.push_back(Describe(path, table.GetString(row, 3 + 2 * action), 1));
    }
}

void KNpcResNode::ReadSounds(const CActionName& actions) {
    KTabFile table = LoadTable("PlayerSound.txt");
    const bool inActionOrder = table.GetHeight() > 0;
    if (!inActionOrder) table = LoadTable(Gbk("主角动作声音表.txt"));
    // Here the kinds are columns and the actions rows, the other way round than in the shadow
    // table.
    const int column = FindColumn(table, m_name);
    for (int action = 0; action < actions.GetActionCount(); action++) {
        int row = FindRow(table, actions.GetActionName(action));
        // An action that is not listed by name is taken by its place, action 0 from row 2. Only
        // "PlayerSound.txt" is read this way; in the other table such an action has no row.
        if (row < 0 && inActionOrder) row = action + 2;
        m_sounds.push_back(ComposePathAndName("sound", table.GetString(row, column)));
    }
}
