// Nothing calls these yet.

#include "ui/social/unopened/KuiTongDelegateVN.h"

// The posts must stay in this order: the base dialog drops the first, post 1, unless the player is
// the guild's master.
bool KuiTongDelegateVN::init(std::string_view name, int post) {
    static constexpr ChoiceRow::Choice kPosts[] = {
        {"\\ui\\tong\\tongdelegate\\thuatuong.spr", 1},
        {"\\ui\\tong\\tongdelegate\\nguyensoai.spr", 2},
        {"\\ui\\tong\\tongdelegate\\tienphong.spr", 3},
    };
    return TongPostDialog::init("\\ui\\tong\\tongdelegate\\daithanbox.spr", kPosts, name, post);
}
