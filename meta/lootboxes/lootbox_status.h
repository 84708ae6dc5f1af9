#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "foundation/time/unbiased_time.h"
#include "schema/types/lootboxes.h"

namespace zr {

// Reads the player's timed lootbox slots from the profile and the server's clock. Only the game server changes them.
class LootboxStatus {
 public:
  static constexpr int slotsNumber = 5;
  static constexpr std::chrono::seconds readyEarlyBy{1};  // because the two clocks differ a little

  enum class State { Empty = 0, NewBox = 2, InProgress = 3, ReadyToLoot = 4 };
  struct Status {
    State state = State::Empty;
    TimeSpan timeLeft{};                        // the whole opening time until the box is started
    std::shared_ptr<schema::LootboxSlot> slot;  // null in an empty slot
    std::shared_ptr<schema::TLootbox> cfg;      // also null for a box that the configuration lacks

    int SpeedUpCost() const;  // in Coin, for opening it now
  };
  struct FoundSlot {
    Status status;
    int index = -1;  // -1: there is none
  };
  struct LeagueBox {
    int weight = 0;  // the lower, the rarer
    bool isMvp = false;
  };

  // --- boxes ---
  // A box with fixed contents is given a template, and counts as a tutorial box.
  static std::shared_ptr<schema::TLootbox> ConfigFor(std::string_view boxId);
  static int GetBoxSpeedUpCost(const schema::TLootbox& box);  // of a box that has found no slot
  static std::optional<LeagueBox> IsLeagueBox(std::string_view boxId);
  static int GetLeague(std::string_view boxId);  // the number at the end of the id, or -1
  // Of two league boxes of equal weight, whether the first ranks before the second.
  static bool CheckingForMvp(std::string_view a, std::string_view b, bool isMvpA, bool isMvpB);
  // True both ways when either is no league box.
  static bool LootboxABetterThanB(const schema::TLootbox& a, const schema::TLootbox& b);

  // --- slots, from 0 ---
  static std::shared_ptr<schema::LootboxSlot> LootboxInventorySlotAt(int index);
  static std::string LootboxIconAt(int index);
  static Status StatusFor(const std::shared_ptr<schema::LootboxSlot>& slot);
  static Status StatusFor(int index) { return StatusFor(LootboxInventorySlotAt(index)); }
  static TimeSpan GetTimeLeft(const std::shared_ptr<schema::LootboxSlot>& slot) {
    return StatusFor(slot).timeLeft;
  }
  static TimeSpan GetTimeLeft(int index) { return StatusFor(index).timeLeft; }
  static std::array<Status, slotsNumber> GetAllSlots();
  static int GetFilledSlotsCount();
  static int GetMaxAvailableSlotsCount() { return slotsNumber; }
  static bool HasFreeSlots() { return GetFilledSlotsCount() < GetMaxAvailableSlotsCount(); }
  static FoundSlot GetLootboxWithState(State state);  // the first
  static bool HasLootboxWithState(State state) { return GetLootboxWithState(state).index >= 0; }
  static FoundSlot GetCheapLootbox();  // the cheapest to open now of those that cost something
};

}  // namespace zr
