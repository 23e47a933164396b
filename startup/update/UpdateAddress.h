#pragma once

#include <string>
#include <string_view>

/// An address as a person writes it ("host:port/folder/ ") as the base of file addresses: with "http://" unless it names
/// another scheme of the web, and one "/" at the end. `fallback` stands in for an empty one.
std::string NormalizeUpdateBase(std::string_view text, std::string_view fallback);
