#pragma once

#include <map>
#include <sstream>
#include <string>

/// A valid layout of the assistant's window, in the plain skin: three empty pages and four footers, named like their actions.
///
///     layout.Add("Toggle", "combat.enabled", "Binding=combat.enabled").Set("Main", "StyleA=1").Drop("Status", "X");
///
/// Keys are separated by blanks; a "~" in a value is a blank.
class TestLayout {
public:
    TestLayout() {
        Set("AutoUI", "SchemaVersion=2 PageCount=3 FooterCount=4");
        Set("Main",
            "MainSpr=ui/Panel.png CheckboxSpr=ui/box.spr OpenListSpr=ui/box.spr InputBg=ui/editbg.png Font=f "
            "Encoding=x "
            "FontSize=14 ContentFontSize=14 TabFontSize=14 EditFontSize=14 SelectBoxScale=1 SelectFontScale=1 "
            "CheckboxScale=1 "
            "MarginX=48 MarginY=32 MaxScale=0.5 PanelScaleFactor=1 DisabledR=9 DisabledG=9 DisabledB=9");
        Set("Status",
            "Visible=1 X=600 Y=760 FontSize=14 R=1 G=1 B=1 Prefix=Auto OnText=on OffText=off Format={prefix}:~{state}");
        for (const char* const list : {"SkillDropdown", "MedicineDropdown"})
            Set(list,
                "X=1 YTop=1 RowW=300 RowH=30 MaxVisible=8 MaxChars=30 FontSize=14 MinX=36 MinY=92 MaxRight=1292 "
                "MaxY=712 EmptyText=none");
        for (const std::string color :
             {"Text", "SelectedText", "NormalBg", "PressedBg", "SelectedBg", "SelectedPressedBg"})
            Set("MedicineDropdown", color + "R=1 " + color + "G=1 " + color + "B=1");

        const std::string button = " Visible=1 Disabled=0 W=150 H=50 FontSize=14 ";
        for (int index = 0; index < 3; index++) {
            const std::string page = "Page" + std::to_string(index);
            Set("AutoUI", page + "=" + page);
            Set(page, "Text=" + page + " X=150 Y=" + std::to_string(650 - 60 * index) + button +
                          "LabelX=75 LabelY=25 R=1 G=1 B=1 SelectedR=2 SelectedG=2 SelectedB=2 ModuleCount=0");
        }
        for (int index = 0; const std::string action : {"ui.save_close", "ui.start_stop", "ui.restore", "ui.offline"}) {
            Set("AutoUI", "Footer" + std::to_string(index) + "=" + action);
            Set(action, "Type=Action Action=" + action + " Y=45 X=" + std::to_string(400 + 200 * index++) + button);
        }
        Module(0);
    }

    /// The controls that follow go into a new module of that page, each a row below the last.
    TestLayout& Module(int page, const std::string& keys = {}) {
        m_module = "Module." + std::to_string(m_sections.size());
        Append("Page" + std::to_string(page), "Module", m_module);
        return Set(m_module,
                   "Visible=1 Enabled=1 OffsetX=0 OffsetY=0 Layout=Rows OriginX=500 OriginY=680 RowHeight=40 RowGap=10 "
                   "ControlCount=0 " +
                       keys);
    }

    /// It gets all the keys that any type asks for. Its name is also its binding and its provider.
    TestLayout& Add(const std::string& type, const std::string& name, const std::string& keys = {}) {
        Set(name, "Type=" + type + " Row=" + m_sections[m_module]["ControlCount"] + " Binding=" + name +
                      " Provider=" + name +
                      " Visible=1 Disabled=0 X=0 Y=0 W=300 H=40 FontSize=14 Text=text AnchorX=0 AnchorY=0.5 MaxW=300 "
                      "R=1 G=1 B=1"
                      " TextW=300 HitW=300 HitH=40 Placeholder= TextR=1 TextG=1 TextB=1 MaxLength=99 Min=10 Max=90"
                      " EmptyText=empty RowH=30 MaxChars=40 ValueFontSize=14 ValueW=300 BoxOpacity=9 "
                      "DisabledBoxOpacity=9 ShowArrow=1"
                      " SingleFormat={item} MultipleFormat={count}:{item} Option0=a Option1=b Option2=c Option3=d");
        for (const std::string element : {"Label", "Box", "Value", "Arrow", "Hit"})
            Set(name, element + "OffsetX=150 " + element + "OffsetY=0");
        Set(name, "BoxOffsetY=-20");
        Append(m_module, "Control", name);
        return Set(name, type == "Action" ? "Action=" + name + " " + keys : keys);
    }

    TestLayout& Set(const std::string& section, const std::string& keys) {
        std::istringstream words(keys);
        for (std::string word; words >> word;) {
            std::ranges::replace(word, '~', ' ');
            m_sections[section][word.substr(0, word.find('='))] = word.substr(word.find('=') + 1);
        }
        return *this;
    }

    TestLayout& Drop(const std::string& section, const std::string& key) {
        m_sections[section].erase(key);
        return *this;
    }

    std::string Text() const {
        std::string text;
        for (const auto& [section, keys] : m_sections) {
            text += "[" + section + "]\n";
            for (const auto& [key, value] : keys) text += key + "=" + value + "\n";
        }
        return text;
    }

private:
    void Append(const std::string& owner, const std::string& prefix, const std::string& section) {
        const std::string count = m_sections[owner][prefix + "Count"];
        Set(owner, prefix + count + "=" + section + " " + prefix + "Count=" + std::to_string(std::stoi(count) + 1));
    }

    std::map<std::string, std::map<std::string, std::string>> m_sections;
    std::string m_module;
};
