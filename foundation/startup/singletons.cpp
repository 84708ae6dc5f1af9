/*
 * Writes the error lines for the singleton templates, which pass in the name of their type.
 */
#include "foundation/startup/singletons.h"

#include "platform/core/log.h"

namespace zr::detail {

void LogMissingInstance(std::string_view type) { LogError("{0}.  Instance should not be null!", type); }

void LogSecondInstance(std::string_view type) {
  LogError("{0}. Only 1 instance of singleton is allowed!", type);
}

}  // namespace zr::detail
