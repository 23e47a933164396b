#pragma once

#include "ui/common/TextRuns.h"

/// A guild's announcement, with its colours and emoticons. It keeps its place on the guild window as it grows.
class TongAnnouncement : public TextRuns {
public:
    static TongAnnouncement* create();

    void Show(std::string_view text);  ///< TCVN3, written by another player

private:
    void Append(std::string_view text);
};
