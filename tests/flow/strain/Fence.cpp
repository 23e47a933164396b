/*
 * Stands in for some file functions of the C library and for connect, and reports their calls to
 * the Fence that stands at the time. File calls are merely noted, by where their path lies, and go
 * on to the usual function. Connections go on too until the gate is closed; then an unknown
 * address is refused. TakeLog empties the log but leaves the gate and the known addresses as they
 * are.
 */
#include "tests/flow/strain/Fence.h"

#include <atomic>
#include <cerrno>
#include <cstdarg>
#include <cstdio>
#include <dlfcn.h>
#include <fcntl.h>
#include <filesystem>
#include <netinet/in.h>
#include <sys/stat.h>
#include <unistd.h>
#include <utility>

static std::atomic<bool> l_stands = false;  // without a fence no lock is taken: a forked child may not find it free

Fence::Fence(std::string storage, std::string packaged)
    : m_storage(std::move(storage)), m_packaged(std::move(packaged)) {
    const std::lock_guard lock(s_mutex);
    s_standing = this;
    l_stands = true;
}

Fence::~Fence() {
    const std::lock_guard lock(s_mutex);
    s_standing = nullptr;
    l_stands = false;
}

void Fence::CloseGate() {
    const std::lock_guard lock(s_mutex);
    m_isGateClosed = true;
}

Fence::Log Fence::TakeLog() {
    const std::lock_guard lock(s_mutex);
    return std::exchange(m_log, {});
}

void Fence::SeeFile(const char* name, bool changes) {
    if (!l_stands || !name || !*name) return;
    // The added slash lets the storage folder itself match, as m_storage ends with one.
    // Normalizing takes out "..", so "/s/../x" counts as "/x/", outside "/s/". Links are not
    // followed.
    const std::string path = (std::filesystem::absolute(name) / "").lexically_normal();
    const std::lock_guard lock(s_mutex);
    if (!s_standing || path.find("/mesa_shader_cache") != path.npos) return;  // the graphics driver's own
    // Inside, reads count like changes. In the packaged folder a mere read goes unnoted.
    if (path.starts_with(s_standing->m_storage))
        s_standing->m_log.filesInside++;
    else if (changes || !path.starts_with(s_standing->m_packaged))
        s_standing->m_log.filesOutside.insert(name);
}

bool Fence::LetsConnect(const std::string& address) {
    if (!l_stands) return true;
    const std::lock_guard lock(s_mutex);
    if (!s_standing) return true;
    if (!s_standing->m_isGateClosed) s_standing->m_knownAddresses.insert(address);
    const bool isKnown = s_standing->m_knownAddresses.contains(address);
    s_standing->m_log.refusedConnections += !isKnown;
    return isKnown;
}

// --- What the program defines goes before the C library's function of that name, also for the other libraries ---------

template <class Function>
static Function* Usual(Function&, const char* name) {
    // Calling by name would come back to the function defined here, without end; RTLD_NEXT looks
    // behind it.
    return reinterpret_cast<Function*>(dlsym(RTLD_NEXT, name));
}

static bool Changes(std::string_view mode) { return mode.find_first_of("wa+") != mode.npos; }

extern "C" {

FILE* fopen(const char* path, const char* mode) {
    Fence::SeeFile(path, Changes(mode));
    return Usual(fopen, "fopen")(path, mode);
}

FILE* fopen64(const char* path, const char* mode) { return fopen(path, mode); }

int open(const char* path, int flags, ...) {
    va_list rest;
    va_start(rest, flags);
    // The third argument is there only when a file may be made. O_TMPFILE shares bits with
    // O_DIRECTORY, so all of its bits must match.
    const mode_t rights = flags & O_CREAT || (flags & O_TMPFILE) == O_TMPFILE ? va_arg(rest, mode_t) : 0;
    va_end(rest);
    Fence::SeeFile(path, flags & (O_WRONLY | O_RDWR | O_CREAT));
    return Usual(open, "open")(path, flags, rights);
}

int mkdir(const char* path, mode_t rights) noexcept {
    Fence::SeeFile(path, true);
    return Usual(mkdir, "mkdir")(path, rights);
}

int rename(const char* from, const char* to) noexcept {
    for (const char* const path : {from, to}) Fence::SeeFile(path, true);
    return Usual(rename, "rename")(from, to);
}

int remove(const char* path) noexcept {
    Fence::SeeFile(path, true);
    return Usual(remove, "remove")(path);
}

int unlink(const char* path) noexcept {
    Fence::SeeFile(path, true);
    return Usual(unlink, "unlink")(path);
}

int connect(int socket, const sockaddr* address, socklen_t size) {
    // The raw bytes are the key, so another port is another address.
    if (Fence::LetsConnect({reinterpret_cast<const char*>(address), size}))
        return Usual(connect, "connect")(socket, address, size);
    errno = ENETUNREACH;
    return -1;
}
}
