/*
 * Rethrows a stored exception to learn its type, then logs its text, or a fixed line for other
 * types.
 */
#include "platform/core/promise.h"

#include "platform/core/log.h"

namespace zr::detail {

void LogLostError(const std::exception_ptr& error) noexcept {
  try {
    std::rethrow_exception(error);
  } catch (const std::exception& known) {
    LogError("handler of a promise: {0}", known.what());
  } catch (...) {
    LogError("handler of a promise: unknown error");
  }
}

}  // namespace zr::detail
