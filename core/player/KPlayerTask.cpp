/*
 * Keeps the task values in two maps, one saved and one temporary. Reading never adds an entry, and
 * writing ignores ids outside 0..9999.
 */
#include "core/player/KPlayerTask.h"

#include "core/ports/GameWorldPort.h"

static bool IsTaskId(int id) { return id >= 0 && id <= 9999; }

static int ValueIn(const std::unordered_map<int, int>& values, int id) {
    const auto found = values.find(id);
    return found == values.end() ? 0 : found->second;
}

int KPlayerTask::GetSaveVal(int id) const { return ValueIn(m_saved, id); }

void KPlayerTask::SetSaveVal(int id, int value) {
    if (!IsTaskId(id)) return;
    m_saved[id] = value;
    // Told only after the value is stored, so that whoever reads it back finds the new one.
    g_pGameWorld->upTaskdata(id);
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

int KPlayerTask::GetClearVal(int id) const { return ValueIn(m_temporary, id); }

void KPlayerTask::SetClearVal(int id, int value) {
    if (IsTaskId(id)) m_temporary[id] = value;
}
