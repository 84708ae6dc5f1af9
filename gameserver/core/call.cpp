/*
 * Carries one unit of work from its opening transaction to its commit. Players are loaded on
 * demand and written back by Store, while edited memory, presence and pushes wait in the call
 * until Commit hands them on. Store has to come first, since Commit itself writes no player.
 */
#include "gameserver/core/call.h"

#include "gameserver/core/player.h"

namespace zr {

Call::Call(Services& services, DateTime now)
    : services(services), database(services.database), accounts(database), leaderboards(database), now(now) {
  // There is nothing to take back yet; this opens the first transaction and takes the first change
  // count.
  Undo();
}

Call::~Call() = default;

Player* Call::FindPlayer(const std::string& account) {
  if (auto loaded = _players.find(account); loaded != _players.end()) return loaded->second.get();
  std::optional<Accounts::Stored> stored = accounts.Load(account);
  if (!stored) return nullptr;
  return _players.emplace(account, std::make_unique<Player>(*this, account, std::move(*stored)))
      .first->second.get();
}

Player& Call::PlayerOf(const std::string& account) {
  if (Player* player = FindPlayer(account)) return *player;
  throw Refusal("Failed to find player", schema::TRpcErrorCode::TECHNICAL_ERROR);
}

void Call::Undo() {
  _transaction.emplace(database);  // the one before it rolls back first
  _changesAtStart = database.TotalChanges();
  for (auto& [account, player] : _players) player->Reload();
  _editedMemory.clear();
  _presence.clear();
  _pushes.clear();
}

bool Call::Store() {
  for (auto& [account, player] : _players) player->Store();
  // A change of presence alone doesn't count as an effect.
  return database.TotalChanges() != _changesAtStart || !_editedMemory.empty() || !_pushes.empty();
}

std::vector<Call::PendingPush> Call::Commit() {
  // This goes first, so that if it throws, the server's shared memory and presence are still
  // untouched.
  _transaction->Commit();
  for (auto& [type, state] : _editedMemory) services.memory[type] = std::move(state);
  _editedMemory.clear();
  for (const auto& [account, online] : _presence) {
    if (online)
      services.online.insert(account);
    else
      services.online.erase(account);
  }
  _presence.clear();
  return std::move(_pushes);
}

}  // namespace zr
