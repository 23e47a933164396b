/*
 * Finds the rule for a magic attribute and applies it to a character. The rule tables and then the
 * synonyms fill one array indexed by attribute id, which is built at the first call and kept.
 * ModifyAttrib runs the rule on a copy of the attribute and hands back only the first value.
 */
#include "core/npc/KNpcAttribModify.h"

#include "core/npc/AttribRules.h"

#include <array>

namespace {

using enum MagicAttribId;

/// Further names of an attribute: they have its rule, and add to its total.
constexpr struct {
    MagicAttribId name, meaning;
} kSynonyms[] = {
    {adddefense_v, armordefense_v},
    {steallifeenhance_p, steallife_p},
    {stealmanaenhance_p, stealmana_p},
    {stealstaminaenhance_p, stealstamina_p},
    {knockbackenhance_p, knockback_p},
    {fatallystrike_p, deadlystrike_p},
    {deadlystrikeenhance_p, deadlystrike_p},
    {fatallystrikeenhance_p, deadlystrike_p},
    {poisondamagereduce, poisondamagereduce_v},
    {attackspeed_p, attackspeed_v},
    {castspeed_p, castspeed_v},
    {damage2addmana_p, damagetomana_p},
    {exp_enhance1_p, expenhance_p},
    {damagerate_p, add_alldamage_p},
    {add_damage_p, add_alldamage_p},
    {addzhuabu_v, addcreatnpc_v},
};

struct Handler {
    MagicAttribId id = Empty;
    decltype(AttribRule::apply) apply = nullptr;  // null: it matters only to the server, to items or to missiles
};
using Handlers = std::array<Handler, static_cast<size_t>(normal_end)>;

Handlers MakeHandlers() {
    Handlers handlers;
    const auto of = [&](MagicAttribId id) -> Handler& { return handlers[static_cast<size_t>(id)]; };
    for (const auto table : {FigureRules(), TotalRules(), StateAndSkillRules()})
        for (const AttribRule& rule : table)
            for (const MagicAttribId id : rule.ids) of(id) = {id, rule.apply};
    // Copies id and rule together, so attackspeed_p is handled just as attackspeed_v. It must
    // follow the loop above, which fills the entries copied here.
    for (const auto& synonym : kSynonyms) of(synonym.name) = of(synonym.meaning);
    return handlers;
}

}  // namespace

void KNpcAttribModify::ModifyAttrib(KNpc& npc, KMagicAttrib& attrib) const {
    static const Handlers handlers = MakeHandlers();
    // As an unsigned number a negative id becomes huge, so one comparison covers both ends.
    const auto number = static_cast<uint32_t>(attrib.attribId);
    if (number >= handlers.size() || !handlers[number].apply) return;

    KMagicAttrib meant = attrib;
    meant.attribId = handlers[number].id;
    handlers[number].apply(npc, meant);
    // The caller's attribute keeps its own id, even for a synonym.
    attrib.value1 = meant.value1;
}
