/*
 * Declares the text helpers and the missing-service message shared by the console and the log
 * collector.
 */
#pragma once

#include "engine/log/log.h"

#include <string>
#include <string_view>

namespace Dunmere {

inline constexpr const char* NoLogService = "There is no server to take the log";

const char* LogTypeName(Engine::Log::Type type);
std::string_view FirstCharacters(std::string_view text, size_t count); // never half of one

} // namespace Dunmere
