#pragma once

#include "base/data/KResourceIniFile.h"
#include "engine/node/Types.h"

#include <optional>
#include <string>
#include <string_view>

// The assistant's window is drawn entirely from "\ui\ui3\auto.ini". Section "AutoUI" names its pages and footer buttons, a page
// its modules, a module its controls. All places are in the panel's space, from its lower left corner.

inline constexpr engine::Size kAutoPanelSize{1328, 800};
inline constexpr int kMostAutoPages = 6, kMostAutoFooters = 16, kMostAutoModules = 16, kMostModuleControls = 64;

/// The file is read once in a run of the program, and checked once.
struct AutoLayoutFile {
    std::optional<KResourceIniFile> values;  ///< empty when the file is missing
    std::optional<bool> valid;
};
inline AutoLayoutFile g_ruAutoUiIni;

/// Whether it has every key that the window cannot do without. What builds the window relies on it.
bool AutoLayoutIsValid();

/// One section of the file. Texts are cut to so many bytes; a number is what its value begins with.
class AutoSection {
public:
    explicit AutoSection(std::string_view name) : m_name(name) {}
    const std::string& name() const { return m_name; }

    bool Has(std::string_view key) const { return Value(key) != nullptr; }  ///< perhaps empty
    bool HasText(std::string_view key) const;

    std::string Text(std::string_view key, size_t longest = 255, std::string_view fallback = {}) const;
    int Int(std::string_view key, int fallback = 0) const;
    float Float(std::string_view key, float fallback = 0) const;  ///< the fallback for an empty value too
    engine::Vec2 Point(std::string_view xKey, std::string_view yKey, engine::Vec2 fallback = {}) const;
    engine::Size SizeOf(std::string_view widthKey, std::string_view heightKey, engine::Size fallback = {}) const;
    /// From the keys `prefix` + "R", "G" and "B".
    engine::Color Color(std::string_view prefix = {}, engine::Color fallback = {}) const;

    /// The section that a key such as "Page2" names; nothing when it is missing or empty.
    std::optional<AutoSection> Indexed(std::string_view prefix, int index) const;

    /// Of "Label", "Box", "Value", "Arrow" or "Hit": by its own X and Y, or else by its offsets from the control.
    std::optional<engine::Vec2> ElementPosition(const std::string& element, engine::Vec2 control = {}) const;
    std::string Provider() const;  ///< of a field's value: "ValueProvider", else "Provider"

private:
    const std::string* Value(std::string_view key) const;

    std::string m_name;
};

inline const AutoSection kAutoUi{"AutoUI"}, kAutoMain{"Main"};

inline bool IsAutoStyleA() { return kAutoMain.Int("StyleA") != 0; }
inline float AutoContentFontSize() { return kAutoMain.Float("ContentFontSize", 15); }
engine::Rect AutoViewport();  ///< in which a page is seen
