#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "meta/timers/timer_abstract.h"
#include "schema/enumerations/lootboxes.h"

namespace zr::schema {
struct LootboxInfo;
struct MonthlyPack;
struct TDailySection;
}  // namespace zr::schema

namespace zr {

// The timer of no particular kind. It logs everything that happens to it.
class TimerBase : public TimerAbstract {
 public:
  TimerBase() : TimerAbstract(schema::TimerType::Unknown) {}
  static std::string Time();  // of the device

 private:
  void InternalStart() override;
  void InternalFinsih() override;
  void InternalTimeElapsed() override;
  schema::Bytes Serialize() override;
  void Deserialize(const schema::Bytes& bytes) override;

  std::string _name = "BaseTimer";
};

// Marks the configuration's record of the box in a slot as opening, and at the end as ready to loot.
class TimerLootBox : public TimerAbstract {
 public:
  static inline Notification<schema::LootboxInfo&> onUpdateLootBox;

  TimerLootBox() : TimerAbstract(schema::TimerType::Lootbox) {}
  static std::shared_ptr<schema::LootboxInfo> GetLootBoxByIndex(int slot);  // null when there is none

 private:
  void InternalStart() override;
  void InternalFinsih() override;
  schema::Bytes Serialize() override;
  void Deserialize(const schema::Bytes& bytes) override;
  void SetState(schema::LootBoxState state);

  int _lootBoxIndex = -1;
  std::shared_ptr<schema::LootboxInfo> _loot;
};

// Runs for as long as a special pack is on offer.
class TimerShopCustomPack : public TimerAbstract {
 public:
  TimerShopCustomPack() : TimerAbstract(schema::TimerType::ShopCustomPack) {}
  // Finished or not; may be null.
  static std::shared_ptr<TimerShopCustomPack> GetTimer(std::string_view packId);
  void SetPack(std::string packId);

 private:
  schema::Bytes Serialize() override { return {_packId.begin(), _packId.end()}; }
  void Deserialize(const schema::Bytes& bytes) override { _packId.assign(bytes.begin(), bytes.end()); }

  std::string _packId;
};

// Runs until midnight, when the shop has new daily deals.
class TimerShopDailyPack : public TimerAbstract {
 public:
  TimerShopDailyPack() : TimerAbstract(schema::TimerType::ShopDailyPack) {}
  static std::shared_ptr<TimerShopDailyPack> GetTimer();     // the running one, or null
  static std::shared_ptr<TimerShopDailyPack> CreateTimer();  // unless one runs
  static float GetDefaultDuration();
  static const schema::TDailySection& CurrentPack();
};

// Runs until the first of the next month. Then a new one starts with the configuration's next monthly pack.
class TimerShopMonthlyPack : public TimerAbstract {
 public:
  TimerShopMonthlyPack();
  static std::shared_ptr<TimerShopMonthlyPack> GetTimer();     // the running one, or null
  static std::shared_ptr<TimerShopMonthlyPack> CreateTimer();  // unless one runs
  void SetIndex(int index);                                    // one outside the list is the first
  // Null without packs.
  const std::shared_ptr<schema::MonthlyPack>& CurrentPack() const { return _currentPack; }

 private:
  void InternalFinsih() override;
  schema::Bytes Serialize() override;
  void Deserialize(const schema::Bytes& bytes) override;
  void Revalidate();

  int _index = 0;
  std::shared_ptr<schema::MonthlyPack> _currentPack;
};

}  // namespace zr
