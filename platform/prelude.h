#pragma once

// Precompiled for every source of the program: the standard library and the platform's core.
// No source may rely on it for names that it uses; it only saves time.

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
