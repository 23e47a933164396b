// Nothing calls these yet.

#pragma once

#include "ui/social/TongMemberDialogs.h"

/// Offers the posts of delegates, 1 to 3. There is no request for them, and no button opens it.
class KuiTongDelegateVN : public TongPostDialog {
public:
    static KuiTongDelegateVN* create(std::string_view name, int post) {
        return engine::make<KuiTongDelegateVN>(name, post);
    }
    bool init(std::string_view name, int post);
};
