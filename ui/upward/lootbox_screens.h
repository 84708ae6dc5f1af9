#pragma once

#include <functional>
#include <string>

#include "foundation/upward.h"
#include "schema/enumerations/lootboxes_calls.h"

namespace zr {

class SceneObject;

// The screens on which boxes are looked at, unlocked and opened.
class LootboxScreens {
 public:
  class Absent;
  virtual ~LootboxScreens() = default;

  // Does nothing unless the player has a box that opens at once and the top screen allows it.
  virtual void OpenIfHaveInstantBox(bool canBuyMore) = 0;

  virtual void OpenScene(bool selectNonEmptySlot) = 0;  // the screen of the slots
  virtual void OpenOpening(int slot, schema::TLootboxSlotType slotType, bool disableBuyMore) = 0;
  virtual void OpenInfo(const std::string& lootboxId, bool hideMvp, bool disableSwitchMvp) = 0;

  virtual void ShowLeagueNewLootbox(SceneObject& lootboxButton) = 0;  // plays the arrival of a won box there

  // Pays for the rest of the slot's time. With too little money it opens the shop and calls neither; both may be empty.
  virtual void SpeedUp(int slot, std::function<void()> onSuccess, std::function<void()> onFail) = 0;
};

class LootboxScreens::Absent : public LootboxScreens {
  void OpenIfHaveInstantBox(bool) override {}
  void OpenScene(bool) override {}
  void OpenOpening(int, schema::TLootboxSlotType, bool) override {}
  void OpenInfo(const std::string&, bool, bool) override {}
  void ShowLeagueNewLootbox(SceneObject&) override {}
  void SpeedUp(int, std::function<void()>, std::function<void()>) override {}
};

}  // namespace zr
