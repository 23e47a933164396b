#pragma once

#include "core/item/ItemRows.h"

#include <initializer_list>
#include <string_view>
#include <vector>

class KTabFile;

/// One item table: finds its file and has its subclass read the rows.
class KBasicPropertyTable {
public:
    /// Reads the first of the files that the version's folder holds. False: none is there, it has no data row, a text
    /// cell is empty, or the table is loaded already.
    bool Load(int version, std::initializer_list<std::string_view> names);

protected:
    ~KBasicPropertyTable() = default;

private:
    virtual bool IsLoaded() const = 0;
    virtual bool LoadRecords(const KTabFile&) = 0;
};

// The column layouts, one for each kind of row. They append the data rows, and stop with false at the first that fails.
bool ReadRows(const KTabFile&, std::vector<KBASICPROP_EQUIPMENT>&);
bool ReadRows(const KTabFile&, std::vector<KBASICPROP_EQUIPMENT_GOLD>&);
bool ReadRows(const KTabFile&, std::vector<KBASICPROP_EQUIPMENT_PLATINA>&);
bool ReadRows(const KTabFile&, std::vector<KBASICPROP_MEDICINE>&);
bool ReadRows(const KTabFile&, std::vector<KBASICPROP_QUEST>&);
bool ReadRows(const KTabFile&, std::vector<KBASICPROP_MAGICSCRIPT>&);
bool ReadRows(const KTabFile&, std::vector<KBASICPROP_TOWNPORTAL>&);
bool ReadRows(const KTabFile&, std::vector<KBASICPROP_MINE>&);
bool ReadRows(const KTabFile&, std::vector<KBASICPROP_FUSION>&);
bool ReadRows(const KTabFile&, std::vector<KBASICPROP_MAGICATTRIB>&);
bool ReadRows(const KTabFile&, std::vector<KBASICPROP_MAGICATTRIBLEVEL>&);

template <class Row>
class PropertyTable final : public KBasicPropertyTable {
public:
    int GetCount() const { return static_cast<int>(m_rows.size()); }
    const Row* GetRecord(int index) const { return index >= 0 && index < GetCount() ? &m_rows[index] : nullptr; }
    const std::vector<Row>& Rows() const { return m_rows; }

private:
    bool IsLoaded() const override { return !m_rows.empty(); }
    bool LoadRecords(const KTabFile& table) override { return ReadRows(table, m_rows); }

    std::vector<Row> m_rows;

    // Nothing calls these yet.
public:
    /// The first row of that kind and level, or null.
    const Row* FindRecord(int detail, int particular, int level) const {
        for (const Row& row : m_rows)
            if (row.DetailType == detail && row.ParticularType == particular && row.Level == level) return &row;
        return nullptr;
    }
};

using KBPT_Equipment = PropertyTable<KBASICPROP_EQUIPMENT>;
using KBPT_Equipment_Gold = PropertyTable<KBASICPROP_EQUIPMENT_GOLD>;
using KBPT_Equipment_Platina = PropertyTable<KBASICPROP_EQUIPMENT_PLATINA>;
using KBPT_Medicine = PropertyTable<KBASICPROP_MEDICINE>;
using KBPT_Quest = PropertyTable<KBASICPROP_QUEST>;
using KBPT_MagicScript = PropertyTable<KBASICPROP_MAGICSCRIPT>;
using KBPT_TownPortal = PropertyTable<KBASICPROP_TOWNPORTAL>;
using KBPT_Mine = PropertyTable<KBASICPROP_MINE>;
using KBPT_Fusion = PropertyTable<KBASICPROP_FUSION>;
using KBPT_MagicAttrib_TF = PropertyTable<KBASICPROP_MAGICATTRIB>;
using KBPT_MagicAttribLevelInfo = PropertyTable<KBASICPROP_MAGICATTRIBLEVEL>;

// Nothing calls these yet.
bool ReadRows(const KTabFile&, std::vector<KBASICPROP_EQUIPMENT_UNIQUE>&);
bool ReadRows(const KTabFile&, std::vector<KBASICPROP_MEDMATERIAL>&);
using KBPT_Equipment_Unique = PropertyTable<KBASICPROP_EQUIPMENT_UNIQUE>;
using KBPT_MedMaterial = PropertyTable<KBASICPROP_MEDMATERIAL>;
