#pragma once

#include <map>
#include <string>

namespace practice {

/// The requests that were not answered, each with how often it came.
struct Notes {
    std::map<std::string, int> failedChecks;  ///< "75: length", "77: check word", "110: content"
    std::map<int, int> unknownRequests;
};

}  // namespace practice
