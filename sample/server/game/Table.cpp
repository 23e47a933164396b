#include "sample/server/game/Table.h"

#include "engine/io/Files.h"

#include <stdexcept>

namespace practice {

std::string ReadWorldFile(const std::string& world, const std::string& path) {
    const engine::Bytes bytes = engine::readFile(world + "/" + path);
    if (bytes.empty()) throw std::runtime_error("the world has no " + path);
    return std::string(engine::asText(bytes));
}

Table::Table(const std::string& world, const std::string& path) {
    if (!m_file.LoadText(ReadWorldFile(world, path))) throw std::runtime_error(path + " is no table");
}

}  // namespace practice
