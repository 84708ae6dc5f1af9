#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>

#include "gameserver/config/catalogue.h"
#include "gameserver/config/days.h"
#include "gameserver/config/rows.h"
#include "gameserver/core/call.h"
#include "gameserver/store/accounts.h"
#include "schema/enumerations/rpc.h"
#include "schema/types/ads.h"
#include "schema/types/cars.h"
#include "schema/types/challenges.h"
#include "schema/types/collections.h"
#include "schema/types/common.h"
#include "schema/types/economy.h"
#include "schema/types/friends.h"
#include "schema/types/game_server.h"
#include "schema/types/leagues.h"
#include "schema/types/lootboxes.h"
#include "schema/types/profile.h"
#include "schema/types/progress.h"
#include "schema/types/settings.h"
#include "schema/types/shop.h"

namespace zr {

// Thrown by handlers: the call fails as a whole and nothing of it stays.
class Refusal : public std::runtime_error {
 public:
  explicit Refusal(const std::string& message,
                   schema::TRpcErrorCode code = schema::TRpcErrorCode::INVALID_REQUEST)
      : std::runtime_error(message), code(code) {}
  schema::TRpcErrorCode code;
};

// One account during one call, with the rules and the time that hold for it. Whatever a handler changes in `profile`
// and `ledger` is stored when the call commits.
class Player {
 public:
  Player(Call& call, std::string id, Accounts::Stored stored);
  Player(const Player&) = delete;

  Call& call;
  const Catalogue& catalogue;
  const schema::Prefabs& prefabs;
  const schema::ServerRules& rules;
  Random& random;
  const DateTime now;
  const int32_t timestamp;  // `now` in Unix seconds
  const int32_t today;      // see days.h

  const std::string id;
  schema::Profile profile;  // without its client half, which `call.accounts` loads on request
  schema::Ledger ledger;
  std::string seasonExpSource;  // the daily or trial task whose reward is being given; empty otherwise

  schema::ServerProfile& Server() { return profile.serverPart.Edit(); }
  const schema::ServerProfile& Server() const { return *profile.serverPart; }

  // For replies: the whole server half with the values that are computed for the client, or only those of its fields
  // that the call has changed.
  const std::shared_ptr<schema::ServerProfile>& WholeServerProfile();
  schema::ServerProfile ChangedServerFields();

  // A player who is back within minutes, as after a lost connection, goes on with the session.
  void ContinueOrStartSession();
  int32_t SessionSeconds() const { return timestamp - ledger.sessionStart; }

  // Sends the push after the call's reply, if the player is online.
  template <schema::RecordType Record>
  void Push(schema::TEventType type, const Record& record) {
    call.Push(id, type, record);
  }

  // One list in the profile holds the ids of all rewards that are given once. Taking is false the second time.
  bool HasTaken(const std::string& rewardId) const;
  bool TakeOnce(const std::string& rewardId);

 private:
  friend class Call;
  void Reload();
  void Store();

  Accounts::Stored _stored;
};

}  // namespace zr
