/*
 * Works out, on demand, what a lootbox slot holds and how far its box has come, from the server
 * profile, the remote prefabs and the unbiased clock. Nothing is kept between calls, so a Status
 * is a snapshot that ages as time passes. The questions about slots are answered through
 * StatusFor, which looks up the configuration with ConfigFor. Apart from them stands the ranking
 * of league boxes, which needs just the box ids and the weights of LeagueManager.
 */
#include "meta/lootboxes/lootbox_status.h"

#include <algorithm>

#include "foundation/containers/lists.h"
#include "foundation/text/text.h"
#include "foundation/time/calendar.h"
#include "meta/leagues/league_manager.h"
#include "schema/find_record.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "server/rules/lootbox_prices.h"

namespace zr {

// The price follows the time that is left, so it has to be asked of a fresh Status. The 0 for an
// unknown box makes GetCheapLootbox pass over it.
int LootboxStatus::Status::SpeedUpCost() const {
  if (!cfg) return 0;
  return GetLootboxSpeedUpPrice(RemotePrefabsManager::Prefabs(), {cfg->openingTimeSeconds, cfg->tutorial},
                                TotalSeconds(timeLeft), schema::TCashType::Coin);
}

std::shared_ptr<schema::TLootbox> LootboxStatus::ConfigFor(std::string_view boxId) {
  if (boxId.empty()) return nullptr;
  const schema::Prefabs& prefabs = RemotePrefabsManager::Prefabs();
  if (auto box = FindRecord(prefabs.lootboxTemplates, &schema::TLootbox::boxId, boxId)) return box;
  const auto fixed = FindRecord(prefabs.lootboxProfiles, &schema::LootboxInfo::id, boxId);
  if (!fixed) return nullptr;
  // Built anew on each call, so two results for the same fixed box are equal in content but are
  // different objects.
  return std::make_shared<schema::TLootbox>(schema::TLootbox{.boxId = fixed->id,
                                                             .boxName = fixed->infoId,
                                                             .openingTimeSeconds = fixed->openingTimeSeconds,
                                                             .iconId = fixed->iconId,
                                                             .tutorial = true});
}

int LootboxStatus::GetBoxSpeedUpCost(const schema::TLootbox& box) {
  return GetAuxiliaryLootboxPrice(RemotePrefabsManager::Prefabs(), {box.openingTimeSeconds, box.tutorial});
}

std::optional<LootboxStatus::LeagueBox> LootboxStatus::IsLeagueBox(std::string_view boxId) {
  const WeightedId<int>* box = FindEntry(LeagueManager::GetAllBoxesWithWeight(), &WeightedId<int>::id, boxId);
  if (!box || box->value <= 0) return std::nullopt;
  return LeagueBox{box->value, boxId.starts_with("mvp")};
}

// Takes what follows the last underscore: "mvp_box_7" gives 7, and an id that ends in a word gives
// -1, which ranks below the real leagues.
int LootboxStatus::GetLeague(std::string_view boxId) {
  return ParseInt(Split(boxId, "_").back()).value_or(-1);
}

bool LootboxStatus::CheckingForMvp(std::string_view a, std::string_view b, bool isMvpA, bool isMvpB) {
  return isMvpA != isMvpB ? isMvpA : GetLeague(a) > GetLeague(b);
}

// The lower weight wins, and CheckingForMvp settles a tie. Since it holds both ways for boxes
// outside the leagues, it is no valid ordering for std::sort unless both boxes are known to be
// league boxes.
bool LootboxStatus::LootboxABetterThanB(const schema::TLootbox& a, const schema::TLootbox& b) {
  const std::optional<LeagueBox> first = IsLeagueBox(a.boxId), second = IsLeagueBox(b.boxId);
  if (!first || !second) return true;
  if (first->weight != second->weight) return first->weight < second->weight;
  return CheckingForMvp(a.boxId, b.boxId, first->isMvp, second->isMvp);
}

std::shared_ptr<schema::LootboxSlot> LootboxStatus::LootboxInventorySlotAt(int index) {
  return At(*Profile::Server().lootboxInventory->slots, index);
}

std::string LootboxStatus::LootboxIconAt(int index) {
  const Status status = StatusFor(index);
  return status.cfg ? *status.cfg->iconId : std::string();
}

LootboxStatus::Status LootboxStatus::StatusFor(const std::shared_ptr<schema::LootboxSlot>& slot) {
  // The two clocks differ a little: a start may lie this far ahead.
  constexpr std::chrono::seconds startTolerance(3);
  if (!slot || slot->type.empty()) return {};
  Status status{.state = State::NewBox, .slot = slot, .cfg = ConfigFor(slot->type)};
  // A box without configuration counts as opening in no time, so it is ready as soon as it has
  // been started.
  const TimeSpan openingTime = status.cfg ? FromSeconds(status.cfg->openingTimeSeconds) : TimeSpan(0);
  status.timeLeft = openingTime;
  if (slot->startTime <= 0) return status;
  status.timeLeft = std::max(
      FromUnixTimeStampMilliseconds(slot->startTime) + openingTime - UnbiasedTime::Now(), TimeSpan(0));
  // With 600 seconds to open, a start 2 seconds ahead leaves 602, within the 603 allowed, but one
  // 5 seconds ahead leaves 605 and the box stays new. The check for readiness must come second,
  // because a finished box passes this one too.
  if (status.timeLeft <= openingTime + startTolerance) status.state = State::InProgress;
  if (status.timeLeft <= readyEarlyBy) status.state = State::ReadyToLoot;
  return status;
}

std::array<LootboxStatus::Status, LootboxStatus::slotsNumber> LootboxStatus::GetAllSlots() {
  std::array<Status, slotsNumber> slots;
  for (int i = 0; i < slotsNumber; i++) slots[size_t(i)] = StatusFor(i);
  return slots;
}

int LootboxStatus::GetFilledSlotsCount() {
  // Counts what is not Empty, so a box that the configuration lacks still takes up its slot.
  return slotsNumber - int(std::ranges::count(GetAllSlots(), State::Empty, &Status::state));
}

LootboxStatus::FoundSlot LootboxStatus::GetLootboxWithState(State state) {
  for (int i = 0; i < slotsNumber; i++)
    if (Status status = StatusFor(i); status.state == state) return {status, i};
  return {};
}

LootboxStatus::FoundSlot LootboxStatus::GetCheapLootbox() {
  FoundSlot cheapest;
  for (int i = 0; i < slotsNumber; i++) {
    const Status status = StatusFor(i);
    if ((status.state != State::NewBox && status.state != State::InProgress) || status.SpeedUpCost() <= 0)
      continue;
    // The index is tested first because an unset FoundSlot costs 0, which no candidate could beat.
    // Of equal prices the lower slot wins.
    if (cheapest.index < 0 || status.SpeedUpCost() < cheapest.status.SpeedUpCost()) cheapest = {status, i};
  }
  return cheapest;
}

}  // namespace zr
