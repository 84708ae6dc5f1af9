#ifndef ZR_PLATFORM_PRELUDE_H
#define ZR_PLATFORM_PRELUDE_H

// Precompiled for every source of the program: the standard library and the platform's core.
// No source may rely on it for names that it uses; it only saves time.
//
// The headers in here have include guards in place of #pragma once, which goes by a file's time stamp: a precompiled
// header that the compiler cache brings from another work tree would not be recognised.

#include <algorithm>
#include <any>
#include <array>
#include <atomic>
#include <chrono>
#include <cmath>
#include <cstdint>
#include <cstring>
#include <deque>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <numeric>
#include <optional>
#include <ranges>
#include <set>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>
#include <utility>
#include <variant>
#include <vector>

#include "platform/content/fields.h"
#include "platform/core/enumeration.h"
#include "platform/core/notification.h"
#include "platform/maths/maths.h"
#include "platform/scene/object.h"
#include "platform/scene/routine.h"

#endif  // ZR_PLATFORM_PRELUDE_H
