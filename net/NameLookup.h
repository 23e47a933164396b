#pragma once

#include <memory>
#include <netinet/in.h>
#include <string>
#include <vector>

/// Asks the name service for the IPv4 addresses of a host. Nothing can break that off, so it has a thread that nobody joins,
/// which knows only the answer's place: whoever loses patience lets go of this object, and the answer is lost.
class NameLookup {
public:
    using Addresses = std::vector<in_addr>;

    explicit NameLookup(std::string host);
    int Event() const;           ///< a file that can be read from once the answer is there
    Addresses Answered() const;  ///< empty: not there yet, or no such host

    static inline Addresses (*s_service)(const std::string& host);  ///< the system's, unless a test sets another

private:
    struct Answer;
    std::shared_ptr<Answer> m_answer;
};
