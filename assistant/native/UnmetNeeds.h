#pragma once

#include "assistant/native/TownServices.h"

#include <string>
#include <vector>

namespace native {

/// What a visit to town could not mend, by its `LogisticReason`. It calls for no other visit until it has been met once. What
/// only cost too much does so again when the money carried reaches its price, and what nobody answered after ten minutes.
class UnmetNeeds {
public:
    void LayAside(const AutoSettings&, const TownServices&);  ///< all that holds when its errands are done
    uint32_t Due(const AutoSettings&);                        ///< the reasons for another visit
    std::string Text(const AutoSettings&) const;              ///< names them with their causes, in UTF-8
    void Pass(Seconds step) { m_patience.Pass(step); }

private:
    struct Need {
        uint32_t reason;
        std::string_view name;
        Trouble trouble;
    };
    std::vector<Need> m_needs;
    Pause m_patience;  ///< with those who have not answered
};

}  // namespace native
