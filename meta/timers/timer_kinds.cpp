/*
 * Holds the kinds' reactions to their start and end, and turns their own state into the bytes of
 * the record and back. The shop's kinds look through the manager's list for a timer of their own
 * type; the daily and monthly ones make a new one only if none is still running, and take its
 * length from the calendar. The lootbox and monthly kinds store an index and look it up again on
 * loading, in the profile and the configuration, which have to be available by then.
 */
#include "meta/timers/timer_kinds.h"

#include "foundation/containers/lists.h"
#include "foundation/time/calendar.h"
#include "meta/timers/timer_manager.h"
#include "platform/core/log.h"
#include "schema/find_record.h"
#include "schema/types/economy.h"
#include "schema/types/lootboxes.h"
#include "schema/types/prefabs.h"
#include "schema/types/shop.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"

namespace zr {

namespace {

constexpr float shopTimerStepSeconds = 1;

// Four bytes, the lowest first.
schema::Bytes EncodeTimerIndex(int index) {
  // Through unsigned, so that -1 becomes four bytes of 255 and is read back as -1; 258 becomes 2,
  // 1, 0, 0.
  const auto bits = uint32_t(index);
  return {uint8_t(bits), uint8_t(bits >> 8), uint8_t(bits >> 16), uint8_t(bits >> 24)};
}

int DecodeTimerIndex(const schema::Bytes& bytes) {
  // A record too short for an index gives -1, which stands for no slot in one caller and falls
  // back to the first pack in the other.
  if (bytes.size() < sizeof(int32_t)) return -1;
  return int(uint32_t(bytes[0]) | uint32_t(bytes[1]) << 8 | uint32_t(bytes[2]) << 16 |
             uint32_t(bytes[3]) << 24);
}

template <class Kind, class Test>
std::shared_ptr<Kind> FindTimer(Test test) {
  // The first match in the order of registration wins.
  for (const auto& timer : TimerManager::Instance().GetTimers())
    if (auto found = std::dynamic_pointer_cast<Kind>(timer); found && test(*found)) return found;
  return nullptr;
}

bool IsTimerRunning(const TimerAbstract& timer) { return !timer.IsFinished(); }

}  // namespace

// --- no particular kind ---

std::string TimerBase::Time() {
  // The device's clock, not the one the timers run on, so the logged times may differ from the
  // timers' own moments.
  const auto now = std::chrono::time_point_cast<TimeSpan>(std::chrono::system_clock::now());
  const std::tm local = ToLocalTime(now);
  return Format("{0:00}::{1:00}::{2:00}.{3:000}", local.tm_hour, local.tm_min, local.tm_sec,
                ToUnixTimestampMilliseconds(now) % 1000);
}

void TimerBase::InternalStart() { LogInfo("[{0}] InternalStart: {1}", Time(), *Data().id); }

void TimerBase::InternalFinsih() { LogInfo("[{0}] InternalFinsih: {1}", Time(), *Data().id); }

void TimerBase::InternalTimeElapsed() {
  LogInfo("[{0}] InternalTimeElapsed: {1}, passed: {2}", Time(), *Data().id, TimePassed());
}

schema::Bytes TimerBase::Serialize() {
  LogInfo("[{0}] Serialize: {1}, name: {2}, bytes: {3}", Time(), *Data().id, _name, _name.size());
  return {_name.begin(), _name.end()};
}

void TimerBase::Deserialize(const schema::Bytes& bytes) {
  _name.assign(bytes.begin(), bytes.end());
  LogInfo("[{0}] Deserialize: {1}, name: {2}, bytes: {3}", Time(), *Data().id, _name, bytes.size());
}

// --- lootboxes ---

std::shared_ptr<schema::LootboxInfo> TimerLootBox::GetLootBoxByIndex(int slot) {
  const auto box = At(*Profile::Server().lootboxInventory->slots, slot);
  // The slot names the type of its box, and that type is the id to look up in the configuration.
  return box ? FindRecord(RemotePrefabsManager::Prefabs().lootboxProfiles, &schema::LootboxInfo::id,
                          box->type)
             : nullptr;
}

void TimerLootBox::InternalStart() { SetState(schema::LootBoxState::InProgress); }

void TimerLootBox::InternalFinsih() { SetState(schema::LootBoxState::Loot); }

void TimerLootBox::SetState(schema::LootBoxState state) {
  // Without a box found by Deserialize there is nothing to mark, so nothing is saved or announced
  // either.
  if (!_loot) return;
  _loot->state = state;
  Profile::Instance()->SaveProfile();
  onUpdateLootBox.SafetyInvoke(*_loot);
}

schema::Bytes TimerLootBox::Serialize() { return EncodeTimerIndex(_lootBoxIndex); }

void TimerLootBox::Deserialize(const schema::Bytes& bytes) {
  _lootBoxIndex = DecodeTimerIndex(bytes);
  _loot = GetLootBoxByIndex(_lootBoxIndex);
}

// --- the shop's special pack ---

std::shared_ptr<TimerShopCustomPack> TimerShopCustomPack::GetTimer(std::string_view packId) {
  return FindTimer<TimerShopCustomPack>(
      [&](const TimerShopCustomPack& timer) { return timer._packId == packId; });
}

void TimerShopCustomPack::SetPack(std::string packId) {
  _packId = std::move(packId);
  // Renews the record at once, so that Data() carries the new id without waiting for the start.
  Save();
}

// --- the shop's daily deals ---

std::shared_ptr<TimerShopDailyPack> TimerShopDailyPack::GetTimer() {
  return FindTimer<TimerShopDailyPack>(IsTimerRunning);
}

std::shared_ptr<TimerShopDailyPack> TimerShopDailyPack::CreateTimer() {
  if (auto running = GetTimer()) return running;
  return TimerManager::Instance().AddTimer<TimerShopDailyPack>(shopTimerStepSeconds, GetDefaultDuration());
}

// Rounded up: a timer that ended just before midnight would ask for the new deals twice.
float TimerShopDailyPack::GetDefaultDuration() {
  // Near 86400 neighbouring floats lie 1/128 s apart, so the conversion may fall up to 1/256 s
  // short; the next float up makes up for that.
  return std::nextafter(float(TotalSeconds(GetTimeToMidnight())), std::numeric_limits<float>::max());
}

const schema::TDailySection& TimerShopDailyPack::CurrentPack() { return *Profile::Server().dailyItems; }

// --- the shop's monthly pack ---

TimerShopMonthlyPack::TimerShopMonthlyPack() : TimerAbstract(schema::TimerType::ShopMonthlyPack) {
  // Chooses the first pack right away, so CurrentPack() can be asked before SetIndex or Load.
  Revalidate();
}

std::shared_ptr<TimerShopMonthlyPack> TimerShopMonthlyPack::GetTimer() {
  return FindTimer<TimerShopMonthlyPack>(IsTimerRunning);
}

std::shared_ptr<TimerShopMonthlyPack> TimerShopMonthlyPack::CreateTimer() {
  if (auto running = GetTimer()) return running;
  const DateTime now = UnbiasedTime::Now();
  const std::chrono::year_month_day today(std::chrono::floor<std::chrono::days>(now));
  // Leaving out the day before adding the month turns 31 January into 1 February, and December
  // carries over into January of the next year.
  const std::chrono::sys_days nextMonth = (today.year() / today.month() + std::chrono::months(1)) / 1;
  // Rounded up: a timer that ended just before the month would make the packs rotate twice.
  const float seconds =
      std::nextafter(float(TotalSeconds(nextMonth - now)), std::numeric_limits<float>::max());
  return TimerManager::Instance().AddTimer<TimerShopMonthlyPack>(shopTimerStepSeconds, seconds);
}

void TimerShopMonthlyPack::SetIndex(int index) {
  _index = index;
  Revalidate();
  Save();
}

// Keeps _index and _currentPack in step: with three packs an index of 3 or -1 becomes 0. An empty
// list leaves both as they were.
void TimerShopMonthlyPack::Revalidate() {
  const auto& packs = *RemotePrefabsManager::Prefabs().monthlyPacks;
  if (packs.empty()) return;
  if (!At(packs, _index)) _index = 0;
  _currentPack = At(packs, _index);
}

// Finish has already moved this timer to its end, so CreateTimer doesn't return it but makes a new
// one, unless another still runs. SetIndex wraps the raised index: of three packs the last, 2,
// gives 3 and then 0. This timer's own _currentPack stays, so its onFinish listeners still see the
// old pack.
void TimerShopMonthlyPack::InternalFinsih() { CreateTimer()->SetIndex(++_index); }

schema::Bytes TimerShopMonthlyPack::Serialize() { return EncodeTimerIndex(_index); }

void TimerShopMonthlyPack::Deserialize(const schema::Bytes& bytes) {
  _index = DecodeTimerIndex(bytes);
  Revalidate();
}

}  // namespace zr
