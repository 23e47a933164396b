/*
 * Holds the core's Vietnamese notices as views of string literals, so they cost no allocation and
 * stay valid as long as the program runs. Most are whole sentences; those that end in a colon and
 * a blank are openings for a value to follow. Figures inside a sentence are mere words: changing
 * one here changes no limit.
 */
#pragma once

#include <string_view>

/// What the core tells the player in words of its own, not from a table. UTF-8: pass them through `Tcvn3`.
namespace Texts {

// --- Shell ---
inline constexpr std::string_view kNoticeTitle = "Thông báo";
// The three texts of this group share the opening "Tự động: ", which tells the player where the
// notice comes from.
inline constexpr std::string_view kAssistantStoredMoney = "Tự động: đã gửi tiền vào rương.";
inline constexpr std::string_view kAssistantHasNoSettings = "Tự động: nhân vật này chưa có thiết lập.";
inline constexpr std::string_view kAssistantHasNoLeftSkill = "Tự động: chưa chọn kỹ năng tay trái.";
// The bounds 1 and 250 are spelled out, so this sentence must change together with the limit it
// describes.
inline constexpr std::string_view kPointsOutOfRange = "Mỗi lần chỉ được cộng từ 1 đến 250 điểm.";
inline constexpr std::string_view kNoSittingOnHorse = "Không thể ngồi khi đang cưỡi ngựa.";
inline constexpr std::string_view kExpansionsClosed = "Chức năng rương mở rộng chưa được mở.";
inline constexpr std::string_view kExpansion2Closed = "Rương mở rộng 2 chưa được mở.";
inline constexpr std::string_view kExpansion3Closed = "Rương mở rộng 3 chưa được mở.";
// Names level 80 in words, which must agree with the level that really opens the bag.
inline constexpr std::string_view kPartnerBagClosed = "Túi đồng hành chưa được mở. Hãy đạt cấp 80 để mở.";
inline constexpr std::string_view kMallOnlyInSafeArea = "Chỉ có thể mở cửa hàng bảo vật ở khu vực an toàn.";
inline constexpr std::string_view kNoFriendRequests = "Máy chủ này không nhận yêu cầu hảo hữu.";
// One sentence for three reasons: the item is locked, has a time limit or belongs to a quest.
inline constexpr std::string_view kCannotBeSold = "Không thể bán vật phẩm khóa, có thời hạn hoặc vật phẩm nhiệm vụ.";
inline constexpr std::string_view kNoMoneyForRepair = "Không đủ tiền để sửa chữa.";
inline constexpr std::string_view kNeedsNoRepair = "Vật phẩm này không cần sửa chữa.";
inline constexpr std::string_view kAlreadyOnQuickUseBar = "Vật phẩm này đã có trên thanh phím tắt.";
inline constexpr std::string_view kNotEnoughSpace = "Không đủ chỗ trống.";
inline constexpr std::string_view kNoStallOnHorse = "Không thể bày bán khi đang cưỡi ngựa.";
inline constexpr std::string_view kNoStallInFight = "Không thể bày bán khi đang chiến đấu.";
inline constexpr std::string_view kNotEnoughCoins = "Không đủ tiền xu.";
// The tag with a value opens the colour and the bare one at the end closes it. Both are part of
// the text, so whatever shows it has to understand markup.
inline constexpr std::string_view kCannotBeDismantled =
    "<color=yellow>Chỉ có thể phân giải trang bị xanh từ cấp 3 trở lên.<color>";
inline constexpr std::string_view kForgingCostsMoney = "Không đủ tiền, cần: ";
inline constexpr std::string_view kForgingCostsFragments = "Không đủ mảnh trang bị, cần: ";
inline constexpr std::string_view kMeridianCost = "Chân nguyên cần: ";
inline constexpr std::string_view kMeridianSecondCost = "Vật phẩm hộ mạch cần: ";
// Begins with a blank so that it can stand right behind a number: kMeridianCost, 120 and this read
// "Chân nguyên cần: 120 điểm".
inline constexpr std::string_view kMeridianUnit = " điểm";
inline constexpr std::string_view kMeridianLoss = "Tiêu hao khi thất bại: ";
inline constexpr std::string_view kMeridianChance = "Tỉ lệ thành công: ";
inline constexpr std::string_view kRecordingRoute = "Đang ghi lộ trình. Bỏ chọn mục ghi lộ trình để dừng.";

// --- Scripts ---
inline constexpr std::string_view kPlainAnswer = "Ta biết rồi";
inline constexpr std::string_view kNoWalkInAutoPlay = "Không thể tự tìm đường khi đang tự động chơi.";
inline constexpr std::string_view kAlreadyWalking = "Nhân vật đang tự tìm đường.";
inline constexpr std::string_view kPathMapNotReady = "Bản đồ tìm đường chưa sẵn sàng.";

}  // namespace Texts
