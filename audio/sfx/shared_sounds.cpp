/*
 * Compares each changed balance with the one last seen and plays a sound for a rise or a fall.
 * SaveFund notes the first balances once the profile has arrived, and OnChangedCash keeps them
 * current. A gain sounds at once, but a loss waits in PlaySpend until the frame ends.
 */
#include "audio/sfx/shared_sounds.h"

#include "schema/types/economy.h"
#include "server/profile/profile.h"

namespace zr {

void SharedSounds::OnEnabled() {
  Profile::onChangedCash.Add(this, &SharedSounds::OnChangedCash);
  // Stopped first so that enabling again doesn't leave two routines waiting for the profile.
  _saveFundRoutine.Stop();
  _saveFundRoutine = StartRoutine(SaveFund());
}

void SharedSounds::OnDisabled() { Profile::onChangedCash.Remove(this, &SharedSounds::OnChangedCash); }

Routine SharedSounds::SaveFund() {
  while (!Profile::Instance() || !Profile::IsServerProfileExists()) co_await NextFrame();
  const schema::Map<schema::TCashType, int64_t>& balances = Profile::Server().fund->values;
  for (const auto& [type, balance] : balances) _fundSave[type] = balance;
}

void SharedSounds::OnChangedCash(schema::TCashType type) {
  const schema::Map<schema::TCashType, int64_t>& balances = Profile::Server().fund->values;
  const int64_t* found = balances.Find(type);
  // A currency without an entry counts as zero.
  const int64_t balance = found ? *found : 0;
  // For a currency not seen before, try_emplace stores the new balance, so old equals it and
  // nothing plays. Otherwise the stored value is kept and handed out: 100 before and 95 now gives
  // an old of 100, a loss.
  const int64_t old = std::exchange(_fundSave.try_emplace(type, balance).first->second, balance);
  if (old < balance) addCurrency.Play();
  if (balance < old) {
    // Several losses in one frame restart the routine and so give one sound.
    _soundSpendRoutine.Stop();
    _soundSpendRoutine = StartRoutine(PlaySpend());
  }
}

Routine SharedSounds::PlaySpend() {
  co_await EndOfFrame();
  // By now gains from the whole frame have started, whichever came first. A gain still ringing
  // from an earlier frame also hides the loss.
  if (!addCurrency.IsPlaying()) spendCurrency.Play();
}

void SharedSounds::Describe(FieldTable& table) {
  table.Field("addCurrency", &SharedSounds::addCurrency).Field("spendCurrency", &SharedSounds::spendCurrency);
}
template struct Registered<SharedSounds>;

}  // namespace zr
