#pragma once

#include "base/data/KIniFile.h"
#include "core/item/KMagicAttrib.h"

#include <string>

/// Turns an attribute into a line of text, by a template for each attribute's name. In a template "#" begins a token of
/// three more characters: what to show, which value, and how to write its sign. "Life #d1+" gives "Life +25".
class KMagicDesc {
public:
    bool Init();  ///< false: the file of templates is missing

    /// In display form, as `translate` gives it; empty for an empty attribute and for one without a template.
    std::string GetDesc(const KMagicAttrib&) const;

    /// The same into `out`, which stays as it is where there is no template.
    void GetDesc_New(std::string& out, const KMagicAttrib&) const;

private:
    KIniFile m_templates;
};

extern KMagicDesc g_MagicDesc;
