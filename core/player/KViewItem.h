#pragma once

#include "core/item/ItemEnums.h"
#include "net/PacketReader.h"

#include <array>
#include <cstdint>
#include <string>

/// The equipment of another player at which the client's player looks. Its items are pool records that it owns.
class KViewItem {
public:
    void ApplyViewEquip(int npcIndex) const;  ///< asks the server
    void UpdateItem(uint32_t npcId) const;    ///< the same by the character's id

    /// Takes the server's answer, read from its id byte, and tells the windows. False: too short, and ignored.
    bool GetData(PacketReader message);
    void DeleteAll();

    const std::array<int, kEquipParts>& GetItems() const { return m_items; }  ///< by EquipPart; 0: nothing worn
    int GetLevel() const { return m_level; }                                  ///< 1 when the character was out of view
    const std::string& GetName() const { return m_name; }                     ///< empty then

private:
    uint32_t m_viewedId = 0;
    int m_level = 1;
    std::string m_name;
    std::array<int, kEquipParts> m_items{};

    // Nothing calls these yet.
public:
    uint32_t GetViewedId() const { return m_viewedId; }
};

extern KViewItem g_cViewItem;
