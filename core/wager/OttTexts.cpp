/*
 * Puts the model into one line for the player, written here as Unicode literals and converted by
 * Tcvn3. StatusText tests the most pressing condition first, so the order of its lines decides
 * what is read.
 */
#include "core/wager/OttTexts.h"

#include "base/text/Literals.h"

namespace ZqOtt {

std::string ErrorText(OttStatus status) {
    // Indexed by the value of OttStatus, so the order here must match the enum.
    static constexpr std::string_view kTexts[] = {
        "OTT",
        "Yêu cầu không hợp lệ.",
        "OTT chưa được bật.",
        "Người chơi đang bận.",
        "Không thể mời người chơi này.",
        "Đang đồng bộ dữ liệu...",
        "Đã khóa.",
        "Vật phẩm không hợp lệ.",
        "Số tiền không hợp lệ.",
        "Hành trang không đủ chỗ trống.",
        "Lời mời đã hết hạn.",
        "Giao dịch không thành công.",
    };
    // A value past the last status, such as 12, reads as InvalidRequest, which keeps the index
    // inside the table.
    return Tcvn3(kTexts[size_t(status <= OttStatus::TradeFailed ? status : OttStatus::InvalidRequest)]);
}

std::string CancelledText() { return Tcvn3("Phiên OTT đã hủy."); }

static std::string ResultText(OttResult result) {
    switch (result) {
        case OttResult::Win: return Tcvn3("Chiến thắng");
        case OttResult::Lose: return Tcvn3("Thất bại");
        case OttResult::Draw: return Tcvn3("Hòa");
        default: return CancelledText();
    }
}

std::string StatusText(const Model& model, bool isPresented) {
    const State& state = model.state;
    if (state.phase == OttPhase::Finished) return ResultText(state.result);
    if (model.awaiting) return Tcvn3("Đang chờ xác nhận từ máy chủ...");
    if (model.pending) return Tcvn3("Đang gửi yêu cầu...");
    // May differ from the state's own status, because an answer that was not taken over can also
    // set it.
    if (model.status != OttStatus::Ok) return ErrorText(model.status);
    if (state.status != OttStatus::Ok) return ErrorText(state.status);
    if (state.own.locked) return Tcvn3("Đã khóa - chờ đối thủ.");
    if (!model.HasAllStakes() || !isPresented) return Tcvn3("Đang đồng bộ vật phẩm...");
    return Tcvn3(state.takesMoney ? "Chọn Kéo / Búa / Bao." : "GS chưa hỗ trợ tiền cược chính xác.");
}

}  // namespace ZqOtt
