#pragma once

#include <map>

#include "schema/enumerations/common.h"
#include "sound/sound_event.h"

namespace zr {

// Plays the coin sounds whenever a balance of the profile rises or falls. When both happen together, only the gain is
// heard.
class SharedSounds : public Component {
 public:
  SoundEvent addCurrency{"menu_add_coins"}, spendCurrency{"menu_remove_coins"};

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  Routine SaveFund();
  Routine PlaySpend();
  void OnChangedCash(schema::TCashType type);

  std::map<schema::TCashType, int64_t> _fundSave;  // the balances last seen
  Routine _saveFundRoutine, _soundSpendRoutine;
};

}  // namespace zr
