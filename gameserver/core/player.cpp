/*
 * Holds one account's profile and ledger for the length of a call, decoded from their stored
 * bytes. Reload fills both from `_stored`; Store encodes them again and writes only if the bytes
 * differ. `_stored` thus stays the picture of the last saved state, against which
 * ChangedServerFields finds what a reply must carry, so the changes must be asked for before Store
 * renews it.
 */
#include "gameserver/core/player.h"

#include "foundation/containers/lists.h"
#include "gameserver/goods/tickets.h"

namespace zr {

Player::Player(Call& call, std::string id, Accounts::Stored stored)
    : call(call),
      catalogue(*call.services.catalogue),
      prefabs(catalogue.prefabs),
      rules(catalogue.rules),
      random(call.services.random),
      now(call.now),
      timestamp(ToUnixTimestamp(now)),
      today(DayOf(now)),
      id(std::move(id)),
      _stored(std::move(stored)) {
  Reload();
}

void Player::Reload() {
  profile = schema::Decode<schema::Profile>(_stored.profile);
  ledger = _stored.ledger.empty() ? schema::Ledger() : schema::Decode<schema::Ledger>(_stored.ledger);
}

void Player::Store() {
  // Writes the ticket curve into the profile first, so that the comparison and the saved bytes
  // include it.
  WholeServerProfile();
  Accounts::Stored changed{schema::Encode(profile), schema::Encode(ledger)};
  if (changed == _stored) return;
  call.accounts.Save(id, changed);
  call.accounts.SaveStanding(id, Server());
  _stored = std::move(changed);
}

const std::shared_ptr<schema::ServerProfile>& Player::WholeServerProfile() {
  WriteTicketCurve(*this);
  return profile.serverPart;
}

schema::ServerProfile Player::ChangedServerFields() {
  const auto before = schema::Decode<schema::Profile>(_stored.profile);
  const schema::ServerProfile& after = *WholeServerProfile();
  schema::ServerProfile changes = after;
  TypeInfo oneField = TypeOf<schema::ServerProfile>();
  for (const FieldInfo& field : TypeOf<schema::ServerProfile>().fields) {
    oneField.fields = {&field, 1};
    // The state of a field lies directly behind its value: a value of 4 bytes at offset 8 has its
    // state at 12.
    auto& state =
        *reinterpret_cast<FieldState*>(reinterpret_cast<char*>(&changes) + field.offset + field.type->size);
    if (schema::detail::Equal(&*before.serverPart, &after, oneField)) state = FieldState::Unset;
  }
  // A reader takes the default for these when they are missing, so they always travel.
  changes.completedRaces = *after.completedRaces;
  changes.totalCompletedRaces = *after.totalCompletedRaces;
  changes.lastRaceAdRewardReceived = *after.lastRaceAdRewardReceived;
  return changes;
}

void Player::ContinueOrStartSession() {
  constexpr int32_t longestBreakSeconds = 10 * 60;
  // With `lastOnline` at 1000, a call at 1600 goes on with the session and one at 1601 starts
  // anew. A clock set back by more than ten minutes starts anew too.
  if (std::abs(timestamp - ledger.lastOnline) > longestBreakSeconds) ledger.sessionStart = timestamp;
}

bool Player::HasTaken(const std::string& rewardId) const {
  return Contains(*Server().achievementRewardReceived, rewardId);
}

bool Player::TakeOnce(const std::string& rewardId) {
  return AddOnce(Server().achievementRewardReceived.Edit(), rewardId);
}

}  // namespace zr
