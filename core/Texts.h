#pragma once

#include <string_view>

/// What the core tells the player in words of its own, not from a table. UTF-8: pass them through `Tcvn3`.
namespace Texts {

// --- Shell ---
inline constexpr std::string_view kRecordingRoute = "Đang ghi lộ trình. Bỏ chọn mục ghi lộ trình để dừng.";

// --- Messages of the server ---

// --- Characters and skills ---

// --- The player ---

// --- Items ---

// --- Scripts ---

// --- Extension features ---

}  // namespace Texts
