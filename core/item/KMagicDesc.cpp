/*
 * Turns a magic attribute into the line of text that describes it. GetDesc looks up a template by
 * the name of the attribute's id, has it translated and passes it to Fill, which copies plain
 * characters and replaces each "#" and the three characters behind it. ValueOf picks the number
 * for such a token and Expand puts it into words or digits. Init must have loaded the templates
 * first.
 */
#include "core/item/KMagicDesc.h"

#include "base/ClientState.h"
#include "base/text/CXmlStream.h"
#include "base/text/Translate.h"
#include "core/FreshAtStart.h"
#include "core/Pools.h"
#include "core/npc/skill/ISkill.h"
#include "core/npc/skill/KSkillManager.h"
#include "core/shell/KFaction.h"
#include "core/shell/Series.h"

#include <cstdlib>

KMagicDesc g_MagicDesc;
static const FreshAtStart l_fresh(g_MagicDesc);

namespace {

/// The three characters behind a "#".
struct Token {
    // The kind selects the form of the output, the digit selects the value and the sign matters
    // only to numbers.
    char kind, digit, sign;

    bool MarksPercent() const { return digit == '2' || digit == '6' || digit == '9'; }
};

}  // namespace

static int ValueOf(const KMagicAttrib& attrib, char digit) {
    switch (digit) {
        case '2':
        case '9': return attrib.value2;
        case '3':
        case '6': return attrib.value3;
        // '4' and '7' read two numbers packed into value1, the low and the high 16 bits:
        // 0x00030005 gives 5 and 3.
        case '4': return attrib.value1 & 0xFFFF;
        case '7': return attrib.value1 >> 16;
        default: return attrib.value1;
    }
}

/// Among percentages -1 stands for all of it.
static std::string Number(int value, char sign, bool percent) {
    // '+' and '-' act alike, as the sign shown follows the value, while '~' drops it. Any other
    // character prints the number as it is, so -1 then stays -1 even among percentages.
    if (sign != '+' && sign != '-' && sign != '~') return std::to_string(value);
    // Widened before abs, because the smallest int has no positive counterpart in 32 bits.
    const std::string magnitude = percent && value == -1 ? "100" : std::to_string(std::abs(int64_t{value}));
    return sign == '~' ? magnitude : (value < 0 ? "-" : "+") + magnitude;
}

static std::string Word(const char* key) { return CXmlStream::GetStringByKeyFromFile(language_mobile, key); }

static std::string SeriesName(int series) {
    static constexpr const char* kKeys[] = {"CLIENT_UI_SK_METAL", "CLIENT_UI_SK_MOOD", "CLIENT_UI_SK_WATER",
                                            "CLIENT_UI_SK_FIRE", "CLIENT_UI_SK_EARTH"};
    return IsSeries(series) ? Word(kKeys[series]) : "null series";
}

static std::string CostName(int kind) {
    switch (kind) {
        case 1: return Word("CLIENT_UI_DE_COST_LIFE");
        case 2: return Word("CLIENT_UI_DE_COST_TILI");
        case 3: return Word("CLIENT_UI_DE_COST_MONEY");
        default: return Word("CLIENT_UI_DE_COST_NEILI");
    }
}

static std::string SkillName(int id) {
    // Ids below 2 name no single skill but stand for all of them.
    if (id < 2) return Word("CLIENT_UI_DE_ALL");
    const ISkill* skill = g_SkillManager.GetSkill(id, 1);
    return skill ? translate(skill->GetSkillName()) : Word("CLIENT_UI_DE_ERROR");
}

static std::string Expand(Token token, int value, bool percent) {
    switch (token.kind) {
        case 'd': return Number(value, token.sign, percent);
        case 'f': return std::to_string(value);
        // Whole seconds only; a remainder of frames is dropped.
        case 't': return std::to_string(value / kFramesPerSecond);
        case 's': return SeriesName(value);
        case 'k': return CostName(value);
        case 'x': return Word(value == 0 ? "CLIENT_UI_DE_SEX_1" : "CLIENT_UI_DE_SEX_2");
        case 'l': return SkillName(value);
        case 'm': return translate2(g_Faction.GetName(value));
        default: return {};
    }
}

static std::string Fill(std::string_view pattern, const KMagicAttrib& attrib) {
    // Reads '\0' past the end, so a token cut short by the end of the pattern is still handled
    // without reading outside it.
    const auto at = [&](size_t place) { return place < pattern.size() ? pattern[place] : '\0'; };
    std::string text;
    bool percent = false;
    for (size_t place = 0; place < pattern.size(); place++) {
        if (pattern[place] != '#') {
            text += pattern[place];
            continue;
        }
        const Token token{at(place + 1), at(place + 2), at(place + 3)};
        // Once set, this holds for the rest of the pattern. It is updated before Expand so that it
        // covers its own token: in "#d1+ #d2+" with both values -1, the first gives -1 and the
        // second -100.
        percent |= token.MarksPercent();
        text += Expand(token, ValueOf(attrib, token.digit), percent);
        // With the loop's own step this passes all four characters of the token.
        place += 3;
    }
    return text;
}

bool KMagicDesc::Init() { return m_templates.Load("\\settings\\MagicDesc_mobile.Ini"); }

// Replaces the text and does not append. An unset attribute or a missing template leaves it
// untouched, which is why GetDesc answers an empty string for those.
void KMagicDesc::GetDesc_New(std::string& out, const KMagicAttrib& attrib) const {
    if (!attrib.IsSet()) return;
    const std::string* pattern = m_templates.GetValue("Descript", g_MagicID2String(attrib.attribId));
    // Translated while the tokens are still in it, so the text to look up does not vary with the
    // values.
    if (pattern && !pattern->empty()) out = Fill(translate(*pattern), attrib);
}

std::string KMagicDesc::GetDesc(const KMagicAttrib& attrib) const {
    std::string text;
    GetDesc_New(text, attrib);
    return text;
}
