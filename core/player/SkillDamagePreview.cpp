// The damage that the character sheet promises for a skill: the sum of a share for each kind of damage that it deals.

#include "core/Wrapping.h"
#include "core/npc/KNpc.h"
#include "core/npc/skill/KSkillManager.h"
#include "core/player/KPlayer.h"

#include <algorithm>

namespace {

using enum MagicAttribId;

// The product comes before the division so that small values keep their precision, and the
// quotient is cut toward zero: 50 percent of 7 is 350 / 100 = 3.
int Percent(int value, int percent) { return WrapMul(value, percent) / 100; }
// 200 raised by 25 percent is 200 + 50 = 250. The addend is cut to a whole number before it is
// added.
int Raised(int value, int percent) { return WrapAdd(value, Percent(value, percent)); }

struct Range {
    int min = 0, max = 0;

    // The ends of the range are the first and the third value of the attribute; the second is not
    // read.
    static Range Of(const KMagicAttrib& attrib) { return {attrib.value1, attrib.value3}; }
    Range operator+(Range other) const { return {WrapAdd(min, other.min), WrapAdd(max, other.max)}; }
    Range operator+(int amount) const { return *this + Range{amount, amount}; }
    // The member hides the free function of the same name, hence the `::`.
    Range Percent(int percent) const { return {::Percent(min, percent), ::Percent(max, percent)}; }
    Range Raised(int percent) const { return *this + Percent(percent); }
};

/// So much `damage` every `interval` frames for `duration` frames.
struct Poison {
    // The timing of a poison whose source gives only its damage: 60 frames at one hit in 10 make
    // six hits.
    static constexpr int kUsualDuration = 60, kUsualInterval = 10;

    int damage = 0, duration = 0, interval = 0;

    // Multiplying first lets a broken interval count in part: 5 every 10 frames for 65 frames
    // gives 325 / 10 = 32. The test also keeps a zero interval out of the division.
    int Total() const { return duration > 0 && interval > 0 ? WrapMul(damage, duration) / interval : 0; }

    /// One poison that does about as much as the two.
    Poison MergedWith(const Poison& other) const {
        // A poison without damage or interval adds nothing. Leaving here also keeps zero intervals
        // out of the divisions below.
        if (!damage || !interval) return other;
        if (!other.damage || !other.interval) return *this;

        // The quotient is taken in 64 bits because the lowest int divided by -1 does not fit into
        // an int.
        const auto divide = [](int64_t dividend, int divisor) { return Wrap(int64_t{Wrap(dividend)} / divisor); };
        const int intervals = WrapAdd(interval, other.interval);
        // Each damage times the other's interval compares damage per frame without fractions. 10
        // every 10 frames for 60 and 20 every 20 for 120 weigh 200 each, so the duration becomes
        // 36000 / 400 = 90.
        const int weight = WrapMul(other.interval, damage), otherWeight = WrapMul(interval, other.damage);
        const int weights = WrapAdd(weight, otherWeight);
        const int weighted = WrapAdd(WrapMul(weight, duration), WrapMul(otherWeight, other.duration));
        // Both damages are scaled to the summed interval, then damage and interval are halved
        // together. The example above gives 30 every 15 frames for 90, in total 180, just as 60
        // and 120 apart. Weights of opposite sign can cancel to 0, and the duration then stays
        // that of this poison.
        return {
            .damage = WrapAdd(divide(int64_t{intervals} * damage, interval),
                              divide(int64_t{intervals} * other.damage, other.interval)) /
                      2,
            .duration = weights ? divide(weighted, weights) : duration,
            .interval = intervals / 2,
        };
    }
};

/// A physical skill takes the bonuses that go with the weapon, any other those of magic, and the player's energy.
class Preview {
public:
    // Keeps references only, so player and skill must outlive the preview. The player must have a
    // character, since the pointer is followed at once.
    Preview(const KPlayer& player, const ISkill& skill, int enhancement)
        : m_player(player), m_own(*player.Character()), m_skill(skill), m_enhancement(enhancement) {}

    // Each share applies the skill's enhancement itself; what is added to all damage comes
    // afterwards and is not enhanced.
    Range Damage() const {
        Range sum = WeaponShare() + PhysicalShare() + ColdShare() + FireShare() + LightningShare() + PoisonShare();
        if (const KMagicAttrib* const magic = Find(magicdamage_v)) sum = sum + Range::Of(*magic).Raised(m_enhancement);

        // The flat bonus goes in before the percentage and is raised by it: 100 to 150 with 10
        // more and 20 percent gives 132 to 192.
        sum = sum + Total(add_alldamage_v);
        return Total(add_alldamage_p) ? sum.Percent(WrapAdd(Total(add_alldamage_p), 100)) : sum;
    }

    // A percentage of the base rating wins over a fixed amount; the amount counts only if the
    // skill has no percentage.
    int AddedAttackRating() const {
        if (const KMagicAttrib* const percent = Find(attackrating_p))
            return Percent(percent->value1, m_own.m_nBaseAttackRating);
        const KMagicAttrib* const amount = Find(attackrating_v);
        return amount ? amount->value1 : 0;
    }

private:
    // Yields the first attribute of that kind, so a second one would be ignored, or null if the
    // skill has none.
    const KMagicAttrib* Find(MagicAttribId id) const {
        const auto& attribs = m_skill.Data().m_DamageAttribs;
        const auto found = std::ranges::find(attribs, id, &KMagicAttrib::attribId);
        return found == attribs.end() ? nullptr : &*found;
    }
    // An attribute whose first value is zero or negative counts as missing.
    const KMagicAttrib* FindPositive(MagicAttribId id) const {
        const KMagicAttrib* const attrib = Find(id);
        return attrib && attrib->value1 > 0 ? attrib : nullptr;
    }
    int Total(MagicAttribId id) const { return m_own.m_Totals[id]; }
    int Energy() const { return m_own.IsPlayerKind() ? m_player.m_BaseAttributes.energy : 0; }

    // For melee weapons the particular is the index, hence the range test; outside it the bonus is
    // 0. Ranged weapons share one slot, and whatever else is held takes another.
    int WeaponPercent() const {
        const auto& percents = m_own.m_nWeaponDamagePercent;
        const int particular = m_player.m_ItemList.GetWeaponParticular();
        switch (static_cast<EquipmentKind>(m_player.m_ItemList.GetWeaponType())) {
            case EquipmentKind::MeleeWeapon:
                return particular >= 0 && particular <= KNpc::kRangedWeaponSlot ? percents[particular] : 0;
            case EquipmentKind::RangeWeapon: return percents[KNpc::kRangedWeaponSlot];
            default: return percents[KNpc::kOtherWeaponSlot];
        }
    }

    // Only a skill that is not physical, and whose share is at least 1 at its lower end, gets the
    // magic on top. With an enhancement of 20 and a total of 30, magic of 10 to 20 counts at 150
    // percent and adds 15 to 30.
    Range WithPhysicalMagic(Range share) const {
        if (m_skill.IsPhysical() || share.min < 1) return share;
        const int percent = Wrap(int64_t{m_own.m_PhysicsEnhance.value1} + Total(addphysicsmagic_p) + 100);
        return share + (Range::Of(m_own.m_PhysicsMagic) + Total(addphysicsmagic_v)).Percent(percent);
    }

    // The weapon counts only if the skill has `physicsenhance_p`. It then enters twice: scaled by
    // the skill, and again by the bonus for the weapon type, which is not enhanced. A weapon of
    // 100 with 50 percent, enhancement 10 and bonus 20 gives 150, then 165, then 185.
    Range WeaponShare() const {
        const KMagicAttrib* const enhance = Find(physicsenhance_p);
        if (!enhance) return {};
        const Range weapon = Range::Of(m_own.m_PhysicsDamage) + Total(addphysicsdamage_v);
        const Range bySkill = weapon.Percent(WrapAdd(enhance->value1, 100)).Raised(m_enhancement);
        return WithPhysicalMagic(bySkill + weapon.Percent(WeaponPercent()));
    }

    Range PhysicalShare() const {
        const KMagicAttrib* const physical = Find(physicsdamage_v);
        return physical ? WithPhysicalMagic(Range::Of(*physical).Raised(m_enhancement)) : Range{};
    }

    // `own`: what the skill itself deals of the element.
    Range ElementShare(std::optional<Range> own, MagicAttribId weaponAdd, MagicAttribId magicAdd,
                       const KMagicAttrib& magic) const {
        const Range share = own.value_or(Range{}).Raised(m_enhancement);
        // A physical skill gets the weapon's element even if it has none of its own. Any other
        // gets magic and energy only on top of an element it has.
        if (m_skill.IsPhysical()) return share + Total(weaponAdd);
        return own ? share + Range::Of(magic) + Total(magicAdd) + Energy() : share;
    }
    std::optional<Range> OwnRange(MagicAttribId id) const {
        const KMagicAttrib* const attrib = FindPositive(id);
        return attrib ? std::optional(Range::Of(*attrib)) : std::nullopt;
    }

    Range ColdShare() const {
        return ElementShare(OwnRange(colddamage_v), addcolddamage_v, addcoldmagic_v, m_own.m_ColdMagic);
    }

    // Enhanced fire burns hotter at best; enhanced lightning fails less often.
    Range FireShare() const {
        auto own = OwnRange(firedamage_v);
        // Only the upper end moves: 40 to 60 with 50 percent becomes 40 to 90. This precedes the
        // general enhancement in `ElementShare`.
        if (own) own->max = Raised(own->max, Total(fireenhance_p));
        return ElementShare(own, addfiredamage_v, addfiremagic_v, m_own.m_FireMagic);
    }
    Range LightningShare() const {
        auto own = OwnRange(lightingdamage_v);
        // The lower end climbs by a part of the gap: 20 to 100 with 25 percent becomes 40 to 100,
        // and at 100 percent both ends meet.
        if (own) own->min = WrapAdd(own->min, Percent(WrapSub(own->max, own->min), Total(lightingenhance_p)));
        return ElementShare(own, addlightingdamage_v, addlightingmagic_v, m_own.m_LightingMagic);
    }

    // Poison is a single amount, which the sum adds to both of its ends.
    int PoisonShare() const {
        const KMagicAttrib* const attrib = FindPositive(poisondamage_v);
        Poison own;
        // A negative enhancement does not weaken poison. The poison bonus shortens the interval,
        // so 20 frames at 30 percent become 14; at least 1 remains, because an interval of 0 would
        // count as no poison.
        if (attrib)
            own = {Raised(attrib->value1, std::max(m_enhancement, 0)), attrib->value2,
                   std::max(Percent(WrapSub(100, Total(poisonenhance_p)), attrib->value3), 1)};

        // If the skill has no poison, `own` is empty and the merge returns the weapon's poison
        // alone.
        if (m_skill.IsPhysical())
            return own.MergedWith({Total(addpoisondamage_v), Poison::kUsualDuration, Poison::kUsualInterval}).Total();
        if (!attrib) return 0;
        const KMagicAttrib& magic = m_own.m_PoisonMagic;
        const Poison added{Wrap(int64_t{magic.value1} + Energy() + Total(addpoisonmagic_v)),
                           magic.value2 > 0 ? magic.value2 : Poison::kUsualDuration,
                           magic.value3 > 0 ? magic.value3 : Poison::kUsualInterval};
        return own.MergedWith(added).Total();
    }

    const KPlayer& m_player;
    const KNpc& m_own;
    const ISkill& m_skill;
    const int m_enhancement;  // percent
};

}  // namespace

// Although const, this stores the skill's attack rating in the character. Without a character, a
// learned skill on the button or data for its level, it returns zeros and leaves the stored rating
// as it was.
SkillDamage KPlayer::GetEchoDamageEx(AttackButton button) const {
    KNpc* const own = Character();
    const KSkillListItem* const learned = own ? own->m_SkillList.Find(ButtonSkill(button)) : nullptr;
    const ISkill* const skill = learned ? g_SkillManager.GetSkill(learned->SkillId, learned->CurrentLevel) : nullptr;
    if (!skill) return {};

    const Preview preview(*this, *skill, learned->EnChance);
    own->m_nSkillAttackRating = preview.AddedAttackRating();
    const Range damage = preview.Damage();
    return {damage.min, damage.max, WrapAdd(own->m_nCurAttackRating, own->m_nSkillAttackRating)};
}
