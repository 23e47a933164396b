#include "sample/world/WorldFiles.h"

#include "base/common/KStrBase.h"
#include "base/data/KIniFile.h"

#include <filesystem>
#include <fstream>
#include <openssl/evp.h>
#include <set>
#include <stdexcept>

static std::string Sha256(const engine::Bytes& bytes) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    EVP_Digest(bytes.data(), bytes.size(), digest, &size, EVP_sha256(), nullptr);
    return g_StrLower(HexDigits({digest, size}));
}

static engine::Bytes ToBytes(const KIniFile& file) {
    const std::string text = file.Text();
    return {text.begin(), text.end()};
}

void WorldFiles::Write(const std::string& name, const engine::Bytes& bytes) {
    const std::filesystem::path path = m_folder + "/" + name;
    if (bytes.empty()) throw std::runtime_error("nothing to write to " + path.string());
    std::filesystem::create_directories(path.parent_path());
    std::ofstream file(path, std::ios::binary);
    file.write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
    if (!file.flush()) throw std::runtime_error("cannot write " + path.string());
}

void WorldFiles::Pack(const std::string& pack, const std::string& gamePath, const engine::Bytes& bytes) {
    PackWriter element;
    if (bytes.empty() || !element.Add(gamePath, engine::asText(bytes)))
        throw std::runtime_error("empty or too large: " + gamePath);
    Keep(pack, gamePath, std::move(element));
}

void WorldFiles::PackSplit(const std::string& pack, const std::string& gamePath, const engine::Bytes& sprite) {
    PackWriter element;
    if (!element.AddSplitSprite(gamePath, engine::asText(sprite)))
        throw std::runtime_error("no sprite or too large: " + gamePath);
    Keep(pack, gamePath, std::move(element));
}

void WorldFiles::Keep(const std::string& pack, const std::string& gamePath, PackWriter element) {
    std::lock_guard lock(m_lock);
    m_packs[pack][gamePath] = std::move(element);
}

void WorldFiles::WritePacks() {
    for (const auto& [pack, elements] : m_packs) {
        PackWriter writer;
        for (const auto& [path, element] : elements) writer.AddAll(element);
        const engine::Bytes archive = writer.Finish();
        Publish("data/" + pack, archive);
        if (pack == "uisetting.pak" || pack == "script.pak") Package(pack, archive);  // the client's first packs
    }
}

void WorldFiles::ListPacks() {
    std::set<std::filesystem::path> archives;
    for (const auto& entry : std::filesystem::directory_iterator(m_folder + "/update/data"))
        if (entry.path().extension() == ".pak") archives.insert(entry.path());

    // The client asks the address of its settings first. This one must be there for a start without a server; in the published
    // manifest the practice server puts the address at which it listens.
    KIniFile manifest, list;
    manifest.WriteString("Package", "Path", "\\data");
    manifest.WriteString("Package", "down", "127.0.0.1:8011");
    list.WriteInteger("list", "count", static_cast<int>(archives.size()));
    int number = 0;
    for (const auto& archive : archives) {
        const engine::Bytes bytes = engine::readFile(archive);
        const std::string pack = archive.filename();
        const std::string key = "pak_" + std::to_string(number);
        manifest.WriteString("Package", std::to_string(number++), pack);
        list.WriteString("list", key, "data/" + pack);
        list.WriteString("list", key + "_r", Sha256(bytes));
        list.WriteString("list", key + "_size", std::to_string(bytes.size()));
    }
    Package("package.ini", ToBytes(manifest));
    Package("paklist.ini", ToBytes(list));
    Publish("data/paklist.ini", ToBytes(list));
    Publish("package.ini", ToBytes(manifest));
}
