#pragma once

#include <string_view>

/// Texts that were damaged in an old change of encoding and are shown, or looked for in tables, just so. They are written as
/// escapes on purpose: no editor may mend them.
namespace DamagedTexts {

// --- Shell ---

// --- Messages of the server ---

// --- Characters and skills ---

// --- The player ---

// --- Items ---

// --- Scripts ---

}  // namespace DamagedTexts
