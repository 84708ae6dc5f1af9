/*
 * Keeps the one table of handlers by method and of hooks by event. Static initialisers in the
 * features' files fill it, and the game server looks up calls and hooks in it.
 */
#include "gameserver/core/handlers.h"

#include <cstdlib>
#include <unordered_map>

#include "platform/core/log.h"

namespace zr {
namespace {

// Filled before main() and only read afterwards.
struct HandlerTable {
  std::unordered_map<schema::TRpcMethod, Handler> handlers;
  Hooks hooks;
};

HandlerTable& Table() {
  // Built on first use, so registrations find it ready in whatever order the files' initialisers
  // run.
  static HandlerTable table;
  return table;
}

}  // namespace

const Handler* FindHandler(schema::TRpcMethod method) {
  auto found = Table().handlers.find(method);
  return found == Table().handlers.end() ? nullptr : &found->second;
}

bool AddHandler(schema::TRpcMethod method, Handler handler) {
  if (Table().handlers.emplace(method, handler).second) return true;
  // Which of the two answered would depend on the order of linking.
  LogError("Two functions answer the call with the number {0}", int(method));
  std::abort();
}

const Hooks& AllHooks() { return Table().hooks; }
// The added pointer converts to true, which lets a registration stand in a table of bools.
bool OnAnswered(void (*hook)(Player&)) { return Table().hooks.answered.emplace_back(hook); }
bool OnLogin(void (*hook)(Call&, const std::string&)) { return Table().hooks.login.emplace_back(hook); }
bool OnDisconnect(void (*hook)(Call&, const std::string&)) {
  return Table().hooks.disconnect.emplace_back(hook);
}
bool OnTick(void (*hook)(Call&)) { return Table().hooks.tick.emplace_back(hook); }

}  // namespace zr
