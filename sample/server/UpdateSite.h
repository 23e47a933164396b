#pragma once

#include "sample/server/HttpServer.h"

#include <string>

/// The update server of the sample world: publishes the folder that make_world calls "update", at an address of its own.
class UpdateSite {
public:
    explicit UpdateSite(const std::string& folder);

    HttpServer& Web() { return m_web; }
    std::string Address() const { return m_web.Address(); }

private:
    HttpServer m_web;
};
