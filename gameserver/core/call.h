#pragma once

#include <any>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <typeindex>
#include <unordered_set>
#include <vector>

#include "foundation/time/unbiased_time.h"
#include "gameserver/online/race_hosting.h"
#include "gameserver/store/accounts.h"
#include "gameserver/store/database.h"
#include "gameserver/store/leaderboards.h"
#include "platform/maths/random.h"
#include "schema/enumerations/rpc.h"
#include "schema/records.h"

namespace zr {

class Catalogue;
class Player;

// What all calls of one server share.
struct Services {
  Database database;
  Random random;
  std::shared_ptr<const Catalogue> catalogue;
  std::map<std::type_index, std::any> memory;  // see Call::Memory
  std::unordered_set<std::string> online;      // accounts; see Call::SetOnline
  RaceHosting raceHosting;
  bool isForDevelopers = false;
};

// One unit of the server's work: a player's call, a login, the start of a day. Its changes to the database, to players
// and to the server's memory, and its pushes, take effect together when it commits, or not at all.
class Call {
 public:
  Call(Services& services, DateTime now);
  ~Call();

  Services& services;
  Database& database;
  Accounts accounts;
  Leaderboards leaderboards;
  const DateTime now;
  std::string device;  // of the player whose call this is, as the replies know it

  // Each account is loaded once in a call, so that all who change it change the same copy.
  Player* FindPlayer(const std::string& account);
  Player& PlayerOf(const std::string& account);  // throws a Refusal for an unknown one

  // State that lives only as long as the server, one object of each type. Editing works on a copy until the commit, so
  // this is for what stays small.
  template <class State>
  const State& Memory() {
    auto edited = _editedMemory.find(typeid(State));
    std::any& state = edited != _editedMemory.end() ? edited->second : services.memory[typeid(State)];
    return state.has_value() ? std::any_cast<State&>(state) : state.emplace<State>();
  }
  template <class State>
  State& EditMemory() {
    if (!_editedMemory.contains(typeid(State))) _editedMemory.emplace(typeid(State), Memory<State>());
    return std::any_cast<State&>(_editedMemory[typeid(State)]);
  }

  bool IsOnline(const std::string& account) const {
    auto changed = _presence.find(account);
    return changed != _presence.end() ? changed->second : services.online.contains(account);
  }
  void SetOnline(const std::string& account, bool online) { _presence[account] = online; }

  struct PendingPush {
    std::string account;
    schema::TEventType type;
    std::string body;
  };
  template <schema::RecordType Record>
  void Push(const std::string& account, schema::TEventType type, const Record& record) {
    _pushes.push_back({account, type, schema::Encode(record)});
  }
  void DropPushes(schema::TEventType type) {
    std::erase_if(_pushes, [type](const PendingPush& push) { return push.type == type; });
  }

  // Takes back everything that the call has done so far. References to players stay valid, not those into them.
  void Undo();
  // Writes the changed players, and tells whether the call has any effect.
  bool Store();
  // After Store. Returns the pushes, which the server sends after the reply.
  std::vector<PendingPush> Commit();

 private:
  std::optional<Database::Transaction> _transaction;
  int64_t _changesAtStart = 0;
  std::map<std::string, std::unique_ptr<Player>> _players;
  std::map<std::type_index, std::any> _editedMemory;
  std::map<std::string, bool> _presence;  // of those who have come or gone in this call
  std::vector<PendingPush> _pushes;
};

}  // namespace zr
