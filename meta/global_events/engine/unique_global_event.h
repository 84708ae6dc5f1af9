#pragma once

#include <memory>

#include "meta/global_events/engine/global_event_controller.h"
#include "platform/core/life.h"
#include "schema/enumerations/common.h"

namespace zr::schema {
struct TGEShopItem;
}

namespace zr {

class GlobalEventBazaar;
class GlobalEventBingo;
class GlobalEventInvestController;
class GlobalEventRouletteController;
class GlobalEventShopController;

// One running event: its row of the schedule, its five parts and its daily reward. The parts are made before the row
// is known, learn of it in Init, and live as long as the event.
class UniqueGlobalEvent : public Living {
 public:
  UniqueGlobalEvent();
  ~UniqueGlobalEvent() override;

  void Init(GlobalEventRow row);
  void Update();
  void Destroy();

  const GlobalEventRow& Data() const { return _eventData; }
  schema::GlobalEvent Id() const;
  GlobalEventBingo& Bingo() const { return *_bingo; }
  GlobalEventBazaar& Bazaar() const { return *_bazaar; }
  GlobalEventInvestController& Invest() const { return *_invest; }
  GlobalEventRouletteController& Roulette() const { return *_roulette; }
  GlobalEventShopController& Shop() const { return *_shop; }

  bool IsActive() const;
  bool IsActiveOnlyShop() const;
  float TimeToStart() const;  // seconds
  float TimeToLeft() const;   // seconds until the present phase ends

  std::shared_ptr<const schema::TGEShopItem> DailyReward() const;  // may be none
  bool CanCollectDailyReward() const;

 private:
  GlobalEventRow _eventData;
  std::unique_ptr<GlobalEventBingo> _bingo;
  std::unique_ptr<GlobalEventBazaar> _bazaar;
  std::unique_ptr<GlobalEventInvestController> _invest;
  std::unique_ptr<GlobalEventRouletteController> _roulette;
  std::unique_ptr<GlobalEventShopController> _shop;
};

}  // namespace zr
