#ifndef ZR_PLATFORM_PRELUDE_H
#define ZR_PLATFORM_PRELUDE_H

// Precompiled for every source of the program: the standard library and the platform's core.
// No source may rely on it for names that it uses; it only saves time.
//
// The headers in here have include guards in place of #pragma once, which goes by a file's time stamp: a precompiled
// header that the compiler cache brings from another work tree would not be recognised.

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <cstring>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

#include "platform/enumeration.h"
#include "platform/fields.h"
#include "platform/maths.h"
#include "platform/notification.h"
#include "platform/object.h"
#include "platform/routine.h"

#endif  // ZR_PLATFORM_PRELUDE_H
