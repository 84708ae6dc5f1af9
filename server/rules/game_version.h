#pragma once

#include <string_view>

#include "foundation/text/text.h"
#include "platform/core/application.h"

// Which games and race servers can take part on a game server: those of whose version the first two numbers are its own.
namespace zr {

// Negative for an older one than this program, 0 for one that can take part.
inline int CompareWithOwnVersion(std::string_view version) {
  constexpr int comparedNumbers = 2;
  return CompareVersion(version, Application::version, comparedNumbers);
}

// With this a game server refuses a newer game, which tells by it that the server has to be updated.
inline constexpr const char* serverIsTooOld = "This game server is too old";

}  // namespace zr
