#pragma once

#include "base/data/KTabFile.h"
#include "core/item/ItemEnums.h"

/// The look that a worn piece gives its part of the body. Level 0 asks for the look without a piece.
class KItemChangeRes {
public:
    bool Init();  ///< false at the first table that is missing

    int GetWeaponRes(EquipmentKind, int particular, int level) const;
    int GetArmorRes(int particular, int level) const;
    int GetHelmRes(int particular, int level) const;
    int GetHorseRes(int particular, int level) const;  ///< -1 without a horse
    int GetPifengRes(int particular, int level) const;

    // 0: the piece looks like an ordinary one of its kind.
    int GetGoldItemRes(int goldId) const;
    int GetPlatinaRes(int goldId) const;

private:
    KTabFile m_melee, m_range, m_armor, m_helm, m_horse, m_gold, m_pifeng, m_chiBang, m_platina;

    // Nothing calls these yet.
public:
    int GetChiBangRes(int particular, int level) const;  ///< wings
};

extern KItemChangeRes g_ItemChangeRes;
