/*
 * Maps each remote call's method to the function that answers it.
 */
#include "gameserver/handlers.h"

#include <unordered_map>

namespace zr {
namespace {

std::unordered_map<schema::TRpcMethod, Handler>& Handlers() {
  // Created on first use, because initializers of globals in other files may add to it, in no
  // fixed order.
  static std::unordered_map<schema::TRpcMethod, Handler> handlers;
  return handlers;
}

}  // namespace

Handler FindHandler(schema::TRpcMethod method) {
  auto found = Handlers().find(method);
  return found == Handlers().end() ? nullptr : found->second;
}

bool AddHandler(schema::TRpcMethod method, Handler handler) {
  return Handlers().emplace(method, handler).second;
}

}  // namespace zr
