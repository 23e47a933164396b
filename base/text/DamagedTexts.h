#pragma once

#include <string_view>

/// Texts that were damaged in an old change of encoding and are shown, or looked for in tables, just so. They are written as
/// escapes on purpose: no editor may mend them.
namespace DamagedTexts {

// --- Shell ---
inline constexpr std::string_view kNobody = "\xEF\xBF\xBD\xEF\xBF\xBD\xEF\xBF\xBD\xEF\xBF\xBD";  ///< holds a city

// --- Windows ---
inline constexpr std::string_view kGoldenPouch = "C\357\277\275m nang ho\357\277\275ng kim";  ///< is never picked up
inline constexpr std::string_view kArranging = "?ang t? ?\?ng s?p x?p...";
inline constexpr std::string_view kLevelUnit = "\xEF\xBF\xBD\xEF\xBF\xBD";  ///< of a ranking by level

// --- The player ---
inline constexpr std::string_view kTeamIsClosed =
    "\345\257\271\346\226\271\347\273\204\351\230\237\345\205\263\351\227\255\357\277\275?,\357\277\275?\357\277\275?"
    "\350\256\270\346\267\273\345\212\240\351\230\237\357\277\275?!";

// Of the walk to loot: no room; automatic play gives up for that; the same two with a partner bag; too many attempts.
inline constexpr std::string_view kPickupBagFull = "T\357\277\275\357\277\275i ?\? ch?a m?!";
inline constexpr std::string_view kPickupLeavesItems =
    "<c=pink>T\357\277\275\357\277\275i ?\? ?\? ?\?y, v?t ph?m s? b? b? l?i!<c>";
inline constexpr std::string_view kPickupBothFull =
    "T\357\277\275\357\277\275i ?\? kh?ng c\357\277\275\357\277\275n ch? tr?ng!";
inline constexpr std::string_view kPickupBothLeaveItems =
    "<c=pink>T\357\277\275\357\277\275i ?\? kh?ng c\357\277\275\357\277\275n ch? tr?ng, v?t ph?m s? b? b? l?i!<c>";
inline constexpr std::string_view kPickupTooOften = "T? ?\?ng: Nh?t ?\? v?\?t th?i gian gi?i h?n!!";

// The same of an object that is used where it lies.
inline constexpr std::string_view kObjectBagFull = "H\303\240nh trang h\341\272\277t ch\357\277\275? tr\341\273\221ng";
inline constexpr std::string_view kObjectLeavesItems =
    "<c=pink>H\303\240nh trang \304\221\341\272\247y, kh\303\264ng th\357\277\275? nh\341\272\267t th\303\252m!<c>";
inline constexpr std::string_view kObjectBothFull = "Kh\303\264ng \304\221\357\277\275? ch\357\277\275?";
inline constexpr std::string_view kObjectBothLeaveItems =
    "<c=pink>Kh\303\264ng \304\221\357\277\275? ch\357\277\275?!<c>";
inline constexpr std::string_view kObjectTooOften =
    "\345\212\251\346\211\213:\346\213\276\357\277\275?\357\277\275\350\266\205\357\277\275?!!";
inline constexpr std::string_view kMoneyTooOften =
    "\345\212\251\346\211\213:\346\213\276\357\277\275?\357\277\275\350\266\205\357\277\275?!";

// --- Items ---
inline constexpr std::string_view kNoThrowingInTrade =
    "\077\077\077\357\277\275\077:\344\272\244\346\230\223\344\270\255\357\274\214\357\277\275\077"
    "\346\255\242\344\270\242\357\277\275\077!";
inline constexpr std::string_view kNoThrowingBound =
    "\077\077\077\357\277\275\077:(\357\277\275\077\357\277\275\077/\347\273\221\345\256\232"
    ")\357\277\275\077\346\255\242\344\270\242\357\277\275\077!";
inline constexpr std::string_view kSameSkillOnBar =
    "\345\267\262\357\277\275\077\077\345\255\230\345\234\250\347\233\270\357\277\275\077\357\277\275"
    "\347\232\204\346\212\200\350\203\275\357\277\275\077";

// --- Scripts ---
inline constexpr std::string_view kNoSuchScript =
    "---\350\204\232\346\234\254\357\277\275?\345\255\230\357\277\275?\?:%s--";  ///< its path

// --- Files of the HUD ---
inline constexpr std::string_view kHeadPictureStrip =
    "\\Spr\\Ui3\\\357\277\275\357\277\275\357\277\275\357\277\275\357\277\275\357\277\275\\\357\277\275\357\277\275\357"
    "\277\275\357\277\275\357\277\275\357\277\275.spr";
inline constexpr std::string_view kMinimapLayout = "\\ui\\ui3\\\335\241\357\277\275\357\277\275\335\274_\335\241.ini";

}  // namespace DamagedTexts
