#pragma once

#include "engine/widget/EditBox.h"

#include <map>
#include <optional>
#include <string>
#include <string_view>

struct AutoSettings;

// Boxes that belong to no setting: a button adds their text to a list. They keep it from page to page.
inline constexpr std::string_view kPickNameInput = "loot.pick_name_input", kSkipNameInput = "loot.skip_name_input",
                                  kPartyNameInput = "party.name_input";

bool AutoLayoutIsInputSetting(std::string_view key);  ///< a layout may name it as an edit box's "Binding"

/// The edit boxes of the page that is shown, by the keys of their settings. Of two with one key the later counts.
class EditBindings {
public:
    struct Range {
        int least, most;
    };

    /// Shows the setting in the box. A range takes the place of the number's own. False: no box can stand for that key.
    bool ruAutoBindManifestEdit(std::string_view key, engine::EditBox&, const AutoSettings&, std::optional<Range>);
    void Clear();

    /// Typed numbers are brought into their range; an empty box leaves its number alone, and so does one that still shows what it
    /// was given, which may be only the beginning.
    void ReadInto(AutoSettings&) const;

    engine::EditBox* Box(std::string_view key) const;  ///< null: the page has none

    /// A box shows a name in UTF-8. As long as the player leaves that text, the name keeps the bytes that it came with.
    void ShowName(std::string_view key, std::string_view name);
    std::string TypedName(std::string_view key) const;  ///< empty without the box

private:
    struct Binding {
        engine::Ref<engine::EditBox> box;
        std::optional<Range> range;
        std::string given, givenAsShown;

        bool IsUntouched() const { return box->text() == givenAsShown; }
    };
    const Binding* Find(std::string_view key) const;

    std::map<std::string, Binding, std::less<>> m_bound;
    std::map<std::string, std::string, std::less<>> m_namesToAdd;  // as they were when the last page was cleared
};
