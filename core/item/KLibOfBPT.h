#pragma once

#include "core/item/KBasicPropertyTable.h"
#include "core/shell/Series.h"

#include <array>
#include <vector>

/// The rows of "magicattrib.txt" that one slot may draw, as indexes in rising order.
using KBPT_ClassMAIT = std::vector<int>;

/// All item tables of one version. Rows are asked for by index, from 0; null outside the table.
class KLibOfBPT {
public:
    bool Init(int version);  ///< false at the first table that fails to load

    const KBASICPROP_EQUIPMENT* GetEquipmentRecord(EquipmentKind, int index) const;
    const KBASICPROP_EQUIPMENT* FindEquipment(EquipmentKind, int particular, int level) const;  ///< by its place

    const KBASICPROP_EQUIPMENT_GOLD* GetGoldItemRecord(int index) const { return m_gold.GetRecord(index); }
    const KBASICPROP_EQUIPMENT_PLATINA* GetPlatinaRecord(int index) const { return m_platina.GetRecord(index); }
    const KBASICPROP_MEDICINE* GetMedicineRecord(int index) const { return m_medicine.GetRecord(index); }
    const KBASICPROP_QUEST* GetQuestRecord(int index) const { return m_quest.GetRecord(index); }
    const KBASICPROP_MAGICSCRIPT* GetMagicScriptRecord(int index) const { return m_script.GetRecord(index); }
    const KBASICPROP_FUSION* GetFusionRecord(int index) const { return m_fusion.GetRecord(index); }
    const KBASICPROP_TOWNPORTAL* GetTownPortalRecord(int index) const { return m_portal.GetRecord(index); }
    const KBASICPROP_MINE* GetMine(int index) const;  ///< -1 draws one
    const KBASICPROP_MAGICATTRIB* GetMARecord(int index) const { return m_magic.GetRecord(index); }
    const KBASICPROP_MAGICATTRIB* GetGoldMARecord(int index) const { return m_goldMagic.GetRecord(index); }
    const KBASICPROP_MAGICATTRIBLEVEL* GetMagicAttribLevelRecord(int index) const { return m_levels.GetRecord(index); }

    /// The first row of that kind; with a particular type below 0, of that detail type.
    const KBASICPROP_MAGICSCRIPT* FindMagicScriptRecord(int detail, int particular) const;

    int GetPlatinaNumber() const { return m_platina.GetCount(); }

    /// Null outside position 0..1, kind 0..11, series 0..4 and level 1..10.
    const KBPT_ClassMAIT* GetCMIT(int position, int kind, int series, int level) const;

private:
    static constexpr int kPositions = 2, kLevels = 10;

    bool LoadEquipment(int version);
    void InitMAIT();

    std::array<KBPT_Equipment, kEquipmentKinds> m_equipment;
    KBPT_Equipment_Gold m_gold;
    KBPT_Equipment_Platina m_platina;
    KBPT_Medicine m_medicine;
    KBPT_Quest m_quest;
    KBPT_MagicScript m_script;
    KBPT_TownPortal m_portal;
    KBPT_Mine m_mine;
    KBPT_Fusion m_fusion;
    KBPT_MagicAttrib_TF m_magic, m_goldMagic;
    KBPT_MagicAttribLevelInfo m_levels;
    KBPT_ClassMAIT m_index[kPositions][kMagicKinds][kSeriesCount][kLevels];

    // Nothing calls these yet.
public:
    int GetEquipmentRecordNumber(EquipmentKind) const;
    int GetGoldItemNumber() const { return m_gold.GetCount(); }
    int GetMedicineRecordNumber() const { return m_medicine.GetCount(); }
    int GetQuestRecordNumber() const { return m_quest.GetCount(); }
    int GetMagicScriptRecordNumber() const { return m_script.GetCount(); }
    int GetFusionRecordNumber() const { return m_fusion.GetCount(); }
    int GetTownPortalRecordNumber() const { return m_portal.GetCount(); }
    int GetMineRecordNumber() const { return m_mine.GetCount(); }
    int GetMARecordNumber() const { return m_magic.GetCount(); }
};
