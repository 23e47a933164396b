// Nothing calls these yet.

#include "base/common/KStrBase.h"
#include "base/file/KPakFile.h"
#include "scene/sound/SoundManager.h"

#include <algorithm>

// Fills the sound manager's table of names by number and plays from it. LoadSoundList cuts the
// text into lines, and each line into number and name, with the same NextPiece. PlaySound goes on
// by name through PlayFileSound; a number that the table lacks is silent, as all are before a list
// is loaded.
static constexpr int kHighestNumber = 99'999;

/// In the order of their numbers.
static constexpr const char* kCommonSounds[] = {
    "newysound1.ogg",     "newysound2.ogg",     "newysound-mix.ogg", "HeroLogin.ogg",      "HeroLogout.ogg",
    "S1-1.ogg",           "S1-2.ogg",           "S1-3.ogg",          "Openbox.ogg",        "SelectBoxFlash.ogg",
    "Flashbox.ogg",       "hero-shield.ogg",    "powerup.ogg",       "M56-0.ogg",          "M56-3.ogg",
    "cboZs1_start_m.ogg", "cboZs1_start_w.ogg", "cboZs2_start.ogg",  "cboZs3_start_m.ogg", "cboZs3_start_w.ogg",
    "cboZs4_start.ogg",   "cboFs1_start.ogg",   "cboFs1_target.ogg", "cboFs2_start.ogg",   "cboFs2_target.ogg",
    "cboFs3_start.ogg",   "cboFs3_target.ogg",  "cboFs4_start.ogg",  "cboFs4_target.ogg",  "cboDs1_start.ogg",
    "cboDs1_target.ogg",  "cboDs2_start.ogg",   "cboDs2_target.ogg", "cboDs3_start.ogg",   "cboDs3_target.ogg",
    "cboDs4_start.ogg",   "cboDs4_target.ogg"};

/// What lies before the next of these signs; signs that stand together count as one. Empty at the end.
static std::string_view NextPiece(std::string_view& text, std::string_view signs) {
    // With nothing but signs left the search gives npos; `min` makes that the whole length, as
    // remove_prefix must not go past the end.
    text.remove_prefix(std::min(text.find_first_not_of(signs), text.size()));
    const auto piece = text.substr(0, text.find_first_of(signs));
    text.remove_prefix(piece.size());
    return piece;
}

bool SoundManager::LoadSoundList(std::string_view path) {
    const auto text = KPakFile::ReadText(path);
    if (!text) return false;
    // Cleared only once the file is read, so a missing one leaves the former list in use.
    m_list.clear();
    int next = 0;
    std::string_view rest = *text;
    for (auto line = NextPiece(rest, "\r\n"); !line.empty(); line = NextPiece(rest, "\r\n")) {
        const int number = g_Atoi(NextPiece(line, ":\t"));
        // The upper limit also keeps `number + 1` from overflowing.
        if (number < 0 || number > kHighestNumber) continue;
        m_list.emplace(number, NextPiece(line, ":\t"));  // the first line of a number counts
        next = std::max(next, number + 1);
    }
    // With 41 as the highest number these get 42 to 78; with an empty list they start at 0.
    for (const char* name : kCommonSounds) m_list.emplace(next++, name);
    return true;
}

void SoundManager::PlaySound(int number) {
    if (const auto found = m_list.find(number); found != m_list.end()) PlayFileSound(found->second);
}
