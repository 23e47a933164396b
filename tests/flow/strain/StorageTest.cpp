// The client is killed while it saves, and its storage folder is full or read-only.

#include "assistant/core/DefaultFiles.h"
#include "assistant/core/KAutoPlayCore.h"
#include "base/DisplaySettings.h"
#include "base/file/Path.h"
#include "core/item/KItemSet.h"
#include "core/player/KPlayer.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "engine/io/Files.h"
#include "game/skills/SkillInputMode.h"
#include "game/skills/SkillStore.h"
#include "sample/Ids.h"
#include "startup/login/AccInfo.h"
#include "tests/flow/Road.h"
#include "tests/flow/strain/Length.h"
#include "ui/item/SavedStallName.h"

#include <atomic>
#include <csignal>
#include <filesystem>
#include <linux/capability.h>
#include <map>
#include <random>
#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/resource.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace {

namespace fs = std::filesystem;
using namespace sample;

// --- What is saved ---------------------------------------------------------------------------------------------------

/// Stores one of two values. Answers true when it tells its caller that it has; many tell nothing.
struct Saver {
    const char* what;
    bool (*save)(bool second);
};

int SkillOf(bool second) { return second ? SkillId::Fireball : SkillId::Frost; }

bool SaveShortcut(bool second) {
    int potion = 1;
    while (Item[potion].m_Genre != ItemGenre::Medicine) potion++;
    second ? ClientPlayer().ApplyCreateItemRef(potion, 0) : ClientPlayer().ApplyRemoveItemRef(0);
    return false;
}

bool SaveAssistant(bool second) {
    KAutoPlayCore::getInstance().Settings().Fight.RightHandSkill0 = SkillOf(second);
    return KAutoPlayCore::getInstance().SaveSettings();
}

bool SaveRoute(bool second) {
    ClientPlayer().m_RouteTable.WriteString(1, 1, second ? "5376,10752,18" : "5400,10800,18");
    g_pCoreShell->OperationRequest(OperationKind::AutoRecordRoute{false});
    return false;
}

/// These are written only where they are missing.
bool CopyDefaults(bool second) {
    constexpr const char* kSettings = "du50di/autoset/new_set.ini";
    std::error_code ignored;
    second ? void(fs::remove(g_GetDiskPath(kSettings), ignored)) : InitAuto(kSettings);
    return false;
}

const Saver kSavers[] = {
    {"settings", [](bool second) { return DisplaySettings::Store(&DisplaySettings::renderFps, second ? 90 : 120); }},
    {"shortcuts", SaveShortcut},
    {"attack skill", [](bool second) { return ClientPlayer().SetLeftSkill(SkillOf(second), true), false; }},
    {"skill buttons", [](bool second) { return SkillStore::WriteRing(0, {SkillOf(second)}), false; }},
    {"skill modes", [](bool second) { return ZqSetSkillInputMode(SkillId::Fireball, SkillInputMode(2 + second)); }},
    {"assistant", SaveAssistant},
    {"route", SaveRoute},
    {"defaults", CopyDefaults},
    {"last login", [](bool second) { return AccInfo::RememberRole(0, second ? "Ann" : "Bo"), false; }},
    {"stall name", [](bool second) { return SaveStallName(second ? "Swords" : "Herbs"), false; }},
};

/// In a round all store their first value and then their second, so it ends as it began.
constexpr size_t kSteps = 2 * std::size(kSavers);
const Saver& SaverOf(size_t step) { return kSavers[step % std::size(kSavers)]; }
bool Save(size_t step) { return SaverOf(step).save(step % kSteps >= std::size(kSavers)); }

using Files = std::map<std::string, std::string>;  ///< bytes by path

/// All but what the update brings.
Files StoredFiles() {
    Files files;
    for (fs::recursive_directory_iterator at(engine::storage()), end; at != end; ++at) {
        const fs::path name = at->path().filename();
        if (name == "data" || name == "sound" || name == "music") at.disable_recursion_pending();
        if (at->is_regular_file()) files[at->path()] = engine::asText(engine::readFile(at->path()));
    }
    return files;
}

/// The paths that differ, a line each.
std::string Changes(const Files& before, const Files& after) {
    std::vector<Files::value_type> odd;
    std::ranges::set_symmetric_difference(before, after, std::back_inserter(odd));
    std::string paths;
    for (const auto& [path, bytes] : odd) paths += path + '\n';
    return paths;
}

// --- What is in the way. Each ends with its object -------------------------------------------------------------------

/// A copy of the client's process that saves round after round. It has none of the other threads, and stands still at a lock
/// that one of them held: so nothing waits for it to get anywhere.
class SavingCopy {
public:
    SavingCopy() {
        if (m_process < 0) throw std::runtime_error("no process");
        if (m_process == 0)
            for (prctl(PR_SET_PDEATHSIG, SIGKILL);; m_step++) Save(m_step);
    }
    ~SavingCopy() {
        if (m_lives && kill(m_process, SIGKILL) == 0) waitpid(m_process, nullptr, 0);
        munmap(m_shared, sizeof(Step));
    }

    /// Lets it go on for a random while, and stops or kills it. Answers the step of the round that it was at.
    size_t HaltSoon(int signal, std::mt19937& dice) {
        kill(m_process, SIGCONT);
        std::this_thread::sleep_for(1us * (dice() % 10'000));

        int status = 0;
        kill(m_process, signal);
        waitpid(m_process, &status, WUNTRACED);
        m_lives = WIFSTOPPED(status);
        if (!m_lives && (signal != SIGKILL || !WIFSIGNALED(status))) throw std::runtime_error("it has ended by itself");
        return m_step % kSteps;
    }

private:
    using Step = std::atomic<size_t>;

    void* m_shared = mmap(nullptr, sizeof(Step), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    Step& m_step = *new (m_shared) Step;
    pid_t m_process = fork();
    bool m_lives = true;
};

/// A process that is stopped has on the disk what a kill would leave, and making another takes far longer than going on.
constexpr int kMomentsOfACopy = 100;

/// No file grows beyond a few bytes. That holds for this program's own output too, so judge afterwards.
class FullDisk {
public:
    FullDisk() {
        getrlimit(RLIMIT_FSIZE, &m_before);
        const rlimit few{8, m_before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &few);
    }
    ~FullDisk() {
        setrlimit(RLIMIT_FSIZE, &m_before);
        std::signal(SIGXFSZ, m_handler);
    }

private:
    rlimit m_before;
    sighandler_t m_handler = std::signal(SIGXFSZ, SIG_IGN);  // a real disk sends none
};

class ReadOnlyStorage {
public:
    ReadOnlyStorage() { Allow(false); }
    ~ReadOnlyStorage() { Allow(true); }

private:
    static void Allow(bool writing) {
        const auto option = writing ? fs::perm_options::add : fs::perm_options::remove;
        fs::permissions(engine::storage(), fs::perms::owner_write, option);
        for (const auto& entry : fs::recursive_directory_iterator(engine::storage()))
            fs::permissions(entry, fs::perms::owner_write, option);

        // Root writes anywhere, unless it lays down the right to: for this thread and those that it starts.
        __user_cap_header_struct header{_LINUX_CAPABILITY_VERSION_3};
        __user_cap_data_struct rights[_LINUX_CAPABILITY_U32S_3]{};
        syscall(SYS_capget, &header, rights);
        rights->effective = writing ? rights->permitted : rights->effective & ~CAP_TO_MASK(CAP_DAC_OVERRIDE);
        syscall(SYS_capset, &header, rights);
    }
};

// --- The tests -------------------------------------------------------------------------------------------------------

class Storage : public Road {
protected:
    Storage() {
        UseDisplay({1040, 585});
        server.GiveKits();
        server.Calm();
    }

    static void SaveRound() {
        for (size_t step = 0; step < kSteps; step++) Save(step);
    }

    void ExpectOldOrNewAfter(int kills) {
        SaveRound();
        std::vector<Files> before{StoredFiles()};  // each step
        for (size_t step = 0; step < kSteps; step++) {
            Save(step);
            before.push_back(StoredFiles());
            ASSERT_NE(Changes(before[step], before[step + 1]), "") << SaverOf(step).what << " saves nothing";
        }

        for (int kill = 0; kill < kills; kill++) {
            SaveRound();
            ASSERT_EQ(Changes(before[0], StoredFiles()), "") << "a whole round leaves nothing of the last kill";
            SavingCopy copy;
            for (int moment = 1; moment <= kMomentsOfACopy; moment++) {
                const size_t step = copy.HaltSoon(moment < kMomentsOfACopy ? SIGSTOP : SIGKILL, m_dice);
                Files found = StoredFiles();
                halfWritten += std::erase_if(found, [](const auto& file) { return file.first.ends_with(".new"); });
                ASSERT_TRUE(found == before[step] || found == before[step + 1]) << SaverOf(step).what << '\n'
                                                                                << Changes(before[step], found);
            }
        }
    }

    template <class Hindrance>
    void ExpectNothingChangesUnder(const char* name) {
        SaveRound();
        const Files before = StoredFiles();
        std::optional<Hindrance> hindrance(std::in_place);
        std::string claims;
        for (const Saver& saver : kSavers)
            if (saver.save(false)) claims += saver.what + std::string("\n");
        const auto started = StartsAgain();
        hindrance.reset();

        EXPECT_EQ(claims, "") << "these say that they have saved: " << name;
        EXPECT_EQ(Changes(before, StoredFiles()), "") << name;
        ASSERT_TRUE(started) << name;
        EXPECT_EQ(KAutoPlayCore::getInstance().Settings().Fight.RightHandSkill0, SkillOf(true)) << name;
    }

    testing::AssertionResult StartsAgain() {
        if (const auto left = LeaveWorld(); !left) return left;
        if (const auto updated = Update(); !updated) return updated;
        return EnterAgain();
    }

    size_t halfWritten = 0;  ///< files found beside those that they were to replace

private:
    std::mt19937 m_dice{19};
};

}  // namespace

TEST_F(Storage, AKillLeavesEachFileOldOrNew) {
    ASSERT_TRUE(EnterAsNew("Traveller"));
    const int starts = BriefOrLong(1, 10), kills = BriefOrLong(1, 10);
    for (int start = 0; start < starts; start++) {
        ASSERT_NO_FATAL_FAILURE(ExpectOldOrNewAfter(kills));
        ASSERT_TRUE(StartsAgain());
    }
    if (IsLongStrain())
        std::printf("%d moments, %zu of them while a file was written; %d kills, %d starts\n",
                    starts * kills * kMomentsOfACopy, halfWritten, starts * kills, starts);
}

TEST_F(Storage, AFullOrReadOnlyFolderLosesNothing) {
    std::optional<FullDisk> full(std::in_place);
    Launch();
    const auto firstStartSaysSo = Shows("Vui long khoi dong lai game de thu lai.");
    full.reset();
    EXPECT_TRUE(firstStartSaysSo);

    ASSERT_TRUE(EnterAsNew("Traveller"));
    ASSERT_NO_FATAL_FAILURE(ExpectNothingChangesUnder<FullDisk>("full"));
    ExpectNothingChangesUnder<ReadOnlyStorage>("read-only");
}
