#pragma once

#include <mutex>
#include <set>
#include <string>

/// While it stands it sees each file that the process opens, makes, renames or removes through the C library, and keeps it from
/// connecting to anything new: a forged order to switch servers names any address of the world. One at a time.
class Fence {
public:
    /// Both folders end with "/". The second may only be read.
    Fence(std::string storage, std::string packaged);
    ~Fence();

    void CloseGate();  ///< from now on only the addresses that were connected so far can be

    struct Log {
        int filesInside = 0, refusedConnections = 0;
        std::set<std::string> filesOutside;
    };
    Log TakeLog();

    // For the functions of the C library, on any thread.
    static void SeeFile(const char* path, bool changes);
    static bool LetsConnect(const std::string& address);

private:
    inline static std::mutex s_mutex;  ///< guards all below
    inline static Fence* s_standing = nullptr;

    const std::string m_storage, m_packaged;
    std::set<std::string> m_knownAddresses;
    bool m_isGateClosed = false;
    Log m_log;
};
