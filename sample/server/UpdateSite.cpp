#include "sample/server/UpdateSite.h"

#include "base/data/KIniFile.h"
#include "engine/io/Files.h"

UpdateSite::UpdateSite(const std::string& folder) {
    m_web.ServeFolder(folder);
    // The manifest names the address of the packs, which is known only now.
    m_web.Handle("/package.ini", [this, folder](const HttpServer::Request&) {
        KIniFile manifest;
        manifest.LoadText(engine::asText(engine::readFile(folder + "/package.ini")));
        manifest.WriteString("Package", "down", Address());
        return HttpServer::Answer{.body = manifest.Text()};
    });
}
