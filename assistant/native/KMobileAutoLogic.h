#pragma once

#include <cstdint>
#include <memory>
#include <string>

struct AutoSettings;
struct KUiQuestionAndAnswer;

/// The assistant's native rules. At each tick its processes try to act, in a fixed order, until one of them does.
class KMobileAutoLogic {
public:
    /// The bits of a mask of processes, in the order in which they get their turn.
    enum Process : uint32_t {
        kSurvival = 1 << 0,
        kRecovery = 1 << 1,
        kLogistics = 1 << 2,
        kSupport = 1 << 3,
        kParty = 1 << 4,
        kFight = 1 << 5,
        kPick = 1 << 6,
        kNpcAutomation = 1 << 7,
        kMove = 1 << 8,
        kAllProcesses = 0x1FF,
    };

    KMobileAutoLogic();
    ~KMobileAutoLogic();

    // --- A session. All but the last of these forget everything; a town trip ends as failed ---
    void Reset();
    void Start();
    void Stop();  ///< also switches the core's party options off
    void ResetForWorldLeave();
    void ResumeAfterManualMovement();  ///< a town trip has only waited; else it begins anew where it stands

    /// One tick of `step` seconds. True: a process has acted.
    bool Update(float step, const AutoSettings&, uint32_t processMask = kAllProcesses);

    // --- Between ticks ---
    bool RecaptureOrigin();  ///< it fights around where it stands now; false: it is dead, or in a town
    void ClearCombatTarget();
    void CancelLogisticTrip();
    void ObserveSelectDialog(const KUiQuestionAndAnswer&);

    std::string GetLogisticsProgressText() const;  ///< UTF-8; empty when there is nothing to tell

private:
    struct Processes;
    std::unique_ptr<Processes> m_processes;

    // Nothing calls these yet.
public:
    bool IsLogisticTripActive() const;
};
