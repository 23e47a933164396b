#include "core/world/KObjSet.h"

#include "base/data/KIniFile.h"
#include "core/FreshAtStart.h"
#include "core/npc/KNpc.h"
#include "core/shell/CoreTables.h"
#include "core/world/KSubWorld.h"
#include "core/world/RegionFile.h"
#include "core/world/TouchProbe.h"
#include "net/PacketReader.h"

#include <algorithm>

KObjSet ObjSet;
static const FreshAtStart l_fresh(ObjSet);

namespace {

/// Of the object table, where data id n stands in row n + 1.
enum Column {
    kName = 1,
    kKind = 3,
    kScript = 4,
    kImage = 5,
    kSound = 6,
    kLifeTime = 7,
    kLayer = 8,
    kHeight = 9,
    kLightRadius = 16,
    kLightColor = 17,  // four
    kLightKind = 21,
    kImageValues = 22,  // as in ImageValues
    kBar = 29,          // fifteen
    kSecondImage = 44,
    kSecondImageValues = 45,
    kHidden = 52,
};

struct ImageValues {
    int frames = 1, frame = 0, directions = 1, direction = 0, interval = 0, centreX = 0, centreY = 0;

    /// Seven columns in this order; where one is empty the value stays.
    void Read(const KTabFile& table, int row, int column) {
        for (int* value : {&frames, &frame, &directions, &direction, &interval, &centreX, &centreY})
            *value = table.GetInteger(row, column++, *value);
    }

    void SetUp(KSprControl& image, std::string_view file) const {
        image.SetSprFile(file, frames, directions, interval);
        image.SetCurFrame(frame);
        image.SetCurDir(direction);
        image.SetCenterPos(centreX, centreY);
    }
};

constexpr size_t kLongestName = 79;
constexpr size_t kObjectListHead = 12, kLeastObjectElement = 8;  // bytes; the head begins with the count
constexpr int kProtectFrames = 100800;

}  // namespace

// --- Tables ----------------------------------------------------------------------------------------------------------

bool KObjSet::Init() {
    m_free.Init(kMaxObject);
    m_used.Init(kMaxObject);
    for (int index = kMaxObject - 1; index > 0; index--) m_free.Insert(index);
    m_showName = false;
    LoadNameColors();
    const bool hasObjects = m_objectTable.Load("\\settings\\obj\\ObjData.txt");
    return m_moneyTable.Load("\\settings\\obj\\MoneyObj.txt") && hasObjects;
}

/// The file decides only those that are not built in.
void KObjSet::LoadNameColors() {
    constexpr int kBuiltIn = 5;
    m_nameColors = {{{255, 255, 255}, {0, 255, 0}, {234, 189, 11}, {100, 100, 255}, {188, 64, 255}}};
    KIniFile file;
    file.Load("\\settings\\obj\\ObjNameColor.ini");
    const int count = std::min(file.GetInteger("List", "Count"), kNameColors);
    for (int i = kBuiltIn; i < count; i++) {
        const auto part = [&](const char* key) {
            return static_cast<uint8_t>(file.GetInteger(std::to_string(i), key, 255));
        };
        m_nameColors[i] = {part("R"), part("G"), part("B")};
    }
}

ObjNameColor KObjSet::NameColor(int index) const { return m_nameColors[index >= 0 && index < kNameColors ? index : 0]; }

bool KObjSet::IsDataId(int dataId) const { return dataId >= 1 && dataId < m_objectTable.GetHeight(); }

std::optional<ObjKind> KObjSet::GetDataIDKind(int dataId) const {
    static constexpr std::string_view kNames[] = {"MapObj",    "Body",  "Box",  "Item", "Money", "LoopSound",
                                                  "RandSound", "Light", "Door", "Trap", "Prop"};
    constexpr size_t kLettersThatCount = 4;
    const auto name = IsDataId(dataId) ? m_objectTable.GetValue(dataId + 1, int{kKind}) : std::nullopt;
    for (int kind = 0; name && kind < std::ssize(kNames); kind++)
        if (name->substr(0, kLettersThatCount) == kNames[kind].substr(0, kLettersThatCount)) return ObjKind{kind};
    return {};
}

bool KObjSet::CheckClientKind(ObjKind kind) {
    using enum ObjKind;
    return kind == MapObj || kind == Body || kind == LoopSound || kind == RandSound || kind == Light;
}

void KObjSet::FillFromTable(KObj& object) const {
    const int row = object.m_nDataId + 1;
    const auto number = [&](int column, int fallback = 0) { return m_objectTable.GetInteger(row, column, fallback); };
    const auto text = [&](int column) { return m_objectTable.GetValue(row, column).value_or(""); };

    object.m_Kind = GetDataIDKind(object.m_nDataId).value_or(ObjKind::MapObj);
    object.m_Name = text(kName).substr(0, kLongestName);
    object.m_OtherName = g_ObjChangeName.GetString(row, 2).substr(0, kLongestName);
    object.SetScriptFile(text(kScript));
    object.m_SoundFile = text(kSound);
    object.m_nLifeTime = number(kLifeTime);
    object.m_nLayer = number(kLayer, 1);
    object.m_nHeight = number(kHeight);
    object.m_nLightRadius = number(kLightRadius);
    for (int column = kLightColor; int& part : object.m_LightColor) part = number(column++, 255);
    object.m_nLightKind = number(kLightKind);
    for (int column = kBar; uint8_t & part : object.m_Bar) part = static_cast<uint8_t>(number(column++));
    object.m_bHidden = number(kHidden) > 0;

    ImageValues image;
    image.Read(m_objectTable, row, kImageValues);
    image.SetUp(object.m_Image, text(kImage));
    object.SetImageDir(image.direction);
    image.Read(m_objectTable, row, kSecondImageValues);
    image.SetUp(object.m_SecondImage, text(kSecondImage).empty() ? text(kImage) : text(kSecondImage));
}

// --- Adding and removing ---------------------------------------------------------------------------------------------

int KObjSet::AddData(int dataId, const Place& place) {
    const int index = FindFree();
    if (!IsDataId(dataId) || !place.IsPlaced() || !index) return -1;
    m_free.Remove(index);
    m_used.Insert(index);

    KObj& object = Object_[index];
    object.Release();
    object.SetIndex(index);
    object.m_nDataId = dataId;
    object.m_Place = place;
    object.m_nRegionId = SubWorld.m_Region[place.region].Id();
    FillFromTable(object);
    return index;
}

int KObjSet::ClientAdd(const NewObject& wanted) {
    const int index = AddData(wanted.dataId, Place::At(wanted.point));
    if (index < 0) return index;
    KObj& object = Object_[index];
    const KCObjItemInfo& info = wanted.info;

    object.SetWorldID(wanted.serverId);
    if (wanted.direction >= 0)
        object.SetDir(wanted.direction);
    else if (wanted.frame > 0)
        object.m_Image.SetCurFrame(wanted.frame);
    object.SetState(wanted.state, info.sound);
    if (object.m_Kind == ObjKind::Item && info.secondImage) {
        object.m_Playing = KObj::Playing::SecondImage;
        if (wanted.frame > 0) object.m_SecondImage.SetCurFrame(wanted.frame);
    }

    object.m_Item = info.item;
    object.m_nColorIndex = info.colorIndex;
    object.m_NameColor = NameColor(info.colorIndex);
    object.m_bProtected = info.isProtected;
    object.m_nProtectFrames = info.isProtected ? kProtectFrames : 0;
    object.m_dwOwnerId = wanted.ownerId;
    object.m_OtherName.clear();
    if (!info.name.empty()) object.m_Name = info.name.substr(0, kLongestName);

    SubWorld.m_Region[object.m_Place.region].AddObj(index);
    return index;
}

bool KObjSet::ClientAddRegionObj(std::span<const uint8_t> element) {
    if (element.size() < kLeastObjectElement) return false;
    PacketReader in(element);
    uint32_t count = in.u32();
    for (in.skip(kObjectListHead - sizeof count); count > 0; count--) {
        NewObject object;
        object.dataId = in.i32();
        object.state = in.i16();
        object.point = {in.skip(2).i32(), in.i32()};
        object.direction = in.skip(4).i8();
        const size_t nameLength = in.skip(1).u16();
        if (!in.skip(nameLength).ok()) break;
        if (const auto kind = GetDataIDKind(object.dataId); kind && CheckClientKind(*kind)) ClientAdd(object);
    }
    return true;
}

void KObjSet::Remove(int index) {
    if (!m_used.Contains(index)) return;
    KObj& object = Object_[index];
    if (object.m_Place.IsPlaced()) SubWorld.m_Region[object.m_Place.region].RemoveObj(index);
    if (KNpc* const own = OwnNpc(); own && own->m_nObjectTarget == index) own->m_nObjectTarget = 0;
    object.Release();
    m_used.Remove(index);
    m_free.Insert(index);
}

// --- Finding ---------------------------------------------------------------------------------------------------------

int KObjSet::FindID(uint32_t serverId) const {
    if (serverId < kFirstServerId) return 0;
    int index = m_used.GetFirst();
    while (index && Object_[index].m_dwId != serverId) index = m_used.GetNext(index);
    return index;
}

int KObjSet::SearchObjAt(int screenX, int screenY, int maxDistance) const {
    constexpr int kProbeHeight = 120, kReach = 80;
    TouchProbe probe(screenX, screenY, kProbeHeight, maxDistance);
    for (int index = m_used.GetFirst(); index; index = m_used.GetNext(index)) {
        const KObj& object = Object_[index];
        const bool usable =
            object.m_Kind == ObjKind::Box || object.m_Kind == ObjKind::Door || object.m_Kind == ObjKind::Prop;
        if (object.m_Place.IsPlaced() && (usable || object.IsLoot()))
            probe.Offer(index, object.GetMpsPos(), int64_t{object.m_nHeight} + kReach);
    }
    return probe.Best();
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

uint32_t KObjSet::GetNameColor(int index) const {
    const ObjNameColor color = NameColor(index);
    return color.blue << 16 | color.green << 8 | color.red;
}

bool KObjSet::ClientLoadRegionObj(std::string_view mapPath, int regionX, int regionY) {
    const auto file = KPakFile::ReadBytes(RegionFile::PathOf(mapPath, regionX, regionY, "Obj_C.dat"));
    return file && file->size() >= kObjectListHead && ClientAddRegionObj(*file);
}

void KObjSet::RemoveIfClientOnly(int index) {
    if (m_used.Contains(index) && CheckClientKind(Object_[index].m_Kind)) Remove(index);
}

int KObjSet::FindName(std::string_view name) const {
    int index = m_used.GetFirst();
    while (index && Object_[index].m_Name != name) index = m_used.GetNext(index);
    return index;
}
