#include "startup/role/RolePictures.h"

#include "base/ClientState.h"
#include "base/common/Formatter.h"
#include "base/text/CXmlStream.h"

#include <iterator>

namespace {
struct Series {
    const char *fileWord, *textKey;
};
}  // namespace

static constexpr Series kSeries[] = {
    {"jin", "CLIENT_UI_SK_METAL"}, {"mu", "CLIENT_UI_SK_MOOD"},  {"shui", "CLIENT_UI_SK_WATER"},
    {"huo", "CLIENT_UI_SK_FIRE"},  {"tu", "CLIENT_UI_SK_EARTH"},
};

std::string GetRoleImageName(RoleLook look, RolePictureKind kind) {
    if (look.series >= std::size(kSeries)) return {};
    return t_sprintf("\\spr\\Ui3\\loginui\\saverole\\role_%s_%s_%d.spr", kSeries[look.series].fileWord,
                     look.sex == 0 ? "man" : "girl", static_cast<int>(kind));
}

std::string RoleSexText(RoleLook look) {
    return CXmlStream::GetStringByKeyFromFile(language_mobile,
                                              look.sex == 0 ? "CLIENT_UI_DE_SEX_1" : "CLIENT_UI_DE_SEX_2");
}

std::string RoleSeriesText(RoleLook look) {
    if (look.series >= std::size(kSeries)) return {};
    return CXmlStream::GetStringByKeyFromFile(language_mobile, kSeries[look.series].textKey);
}
