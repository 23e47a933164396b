// Nothing calls these yet.

#pragma once

#include "engine/widget/Widget.h"

#include <string>
#include <string_view>
#include <vector>

class LegacyBitmapLabel;

/// Files of pictures that are stretched; a missing one is left out.
struct ComboBoxLook {
    std::string background, buttonNormal, buttonPressed, listBackground;
    int fontSize = 20;
    float inset = 0;  ///< the edges of button and rows that keep their size
};

/// A text with a drop button. A tap anywhere on it opens a list over the whole scene, and the row chosen there becomes the text.
class ComboBox : public engine::Widget {
public:
    static ComboBox* create(std::string_view text, const ComboBoxLook& look);  ///< as large as this first text needs
    bool init(std::string_view text, const ComboBoxLook& look);

    const std::string& getLabel() const;
    void setLabel(std::string_view text);

    const std::vector<std::string>& dataList() const { return m_list; }
    void setComboBoxDataList(std::vector<std::string> list) { m_list = std::move(list); }
    // These append from, from + step and so on up to `to`; nothing unless the step is above 0.
    void setComboBoxDataFromContinuousInt(int from, int to, int step);
    void setComboBoxDataFromContinuousFloat(float from, float to, float step);
    void clearDataList() { m_list.clear(); }

    void touchUpInside();  ///< opens the list

private:
    void touched(engine::TouchPhase, const engine::Touch&) override;
    void clicked(const engine::Touch&) override { touchUpInside(); }

    ComboBoxLook m_look;
    std::vector<std::string> m_list;
    LegacyBitmapLabel* m_label = nullptr;
    engine::Node *m_normal = nullptr, *m_pressed = nullptr;  ///< the faces of the button
};
