#pragma once

#include "base/common/KLinkArray.h"
#include "base/data/KTabFile.h"
#include "core/world/KObj.h"

#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>

/// What a new ground object takes beyond its row of the table. As it is, it stands for no item.
struct KCObjItemInfo {
    GroundItem item;
    int colorIndex = 0;
    bool secondImage = false;  ///< an item that begins with its flash
    bool sound = false;
    bool isProtected = false;
    std::string name;  ///< empty: that of the table
};

struct NewObject {
    int serverId = 0;
    int dataId = 0;
    int state = 0;       ///< negative: none
    int direction = -1;  ///< 0..63; negative: `frame` counts
    int frame = 0;
    MapPoint point;
    KCObjItemInfo info;
    uint32_t ownerId = 0;
};

/// The register of the ground objects in the pool `Object_`, and the tables from which they are made.
class KObjSet {
public:
    static constexpr int kNameColors = 16;
    static constexpr int kFirstServerId = 1000;

    bool Init();  ///< false: a table is missing

    /// Its index; -1: no such data id, outside the window, or the pool is full.
    int ClientAdd(const NewObject& object);
    int AddData(int dataId, const Place& place);  ///< the same from its row alone, in no region's list yet
    /// The decoration that the object element of a region file lists. False: too short for a head.
    bool ClientAddRegionObj(std::span<const uint8_t> element);

    /// Frees the record; it leaves its region if it has not yet. KObj::Remove also tells the scene.
    void Remove(int index);

    // Searches give an index, or 0.
    int FindID(uint32_t serverId) const;  ///< never one below kFirstServerId
    int FindFree() const { return m_free.GetFirst(); }
    int SearchObjAt(int screenX, int screenY, int maxDistance) const;  ///< as KNpcSet::SearchNpcAt
    int GetCount() const { return m_used.GetCount(); }

    std::optional<ObjKind> GetDataIDKind(int dataId) const;  ///< nothing: the table names no kind
    static bool CheckClientKind(ObjKind kind);               ///< the client makes these itself

    bool CheckShowName() const { return m_showName; }

private:
    void LoadNameColors();
    bool IsDataId(int dataId) const;
    ObjNameColor NameColor(int index) const;
    void FillFromTable(KObj& object) const;

    KTabFile m_objectTable, m_moneyTable;
    std::array<ObjNameColor, kNameColors> m_nameColors;
    KLinkArray m_free, m_used;
    bool m_showName = false;

    // Nothing calls these yet.
public:
    /// As ClientAddRegionObj, from a file.
    bool ClientLoadRegionObj(std::string_view mapPath, int regionX, int regionY);
    void RemoveIfClientOnly(int index);
    int FindName(std::string_view name) const;
    int GetID() { return m_nextId++; }
    uint32_t GetNameColor(int index) const;  ///< 0xBBGGRR
    void SetShowNameFlag(bool show) { m_showName = show; }

private:
    int m_nextId = kFirstServerId;
};
extern KObjSet ObjSet;
