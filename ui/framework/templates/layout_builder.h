#pragma once

#include <string_view>

#include "platform/core/json.h"

namespace zr {

// Turns the text of content/<path>.layout into a template; content/ui/README.md describes the format. Every mistake is
// logged with file and line, and the rest of the file is still built.
Json BuildLayout(std::string_view path, std::string_view text);

}  // namespace zr
