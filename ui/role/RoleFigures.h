#pragma once

#include "ui/common/Captions.h"

struct KUiRoleAttributeData;
struct KUiRoleBaseData;
struct KUiRoleStatusData;

/// The names and figures of the character sheet; their captions are part of its frame. A text is laid out only when it changes.
class RoleFigures {
public:
    void AddTo(engine::Node& frame);
    engine::Vec2 PlaceOf(std::string_view label) const { return m_labels[label].position(); }

    void UpdateBaseData(const KUiRoleBaseData&);
    void Show(const KUiRoleStatusData&);
    void Show(const KUiRoleAttributeData&);

private:
    void ShowAttackRatings(int left, int right);
    void ShowRebirths(int count);

    CaptionTable m_labels;
    std::optional<int> m_shownRebirths;
};
