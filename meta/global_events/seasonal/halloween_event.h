#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "platform/core/life.h"
#include "schema/enumerations/seasonal_event.h"

namespace zr {

class Bingo;
class HalloweenBazaar;
class HalloweenInvestController;
class HalloweenRouletteController;

// The seasonal event, an older sibling of the global events with server calls, currencies and a screen of its own. It
// shares only the schedule with them, where one row is the event proper and another its shop. There is one,
// GlobalEventManager::Halloween(). It drives its bingo and its bazaar; the roulettes and the investment are driven by
// their views.
class HalloweenEvent : public Living {
 public:
  HalloweenEvent();
  ~HalloweenEvent() override;

  zr::Bingo& Bingo() const { return *_bingo; }
  HalloweenBazaar& Bazaar() const { return *_bazaar; }
  HalloweenRouletteController& Roulette() const { return *_roulette; }
  HalloweenInvestController& Invest() const { return *_invest; }

  bool IsInit() const { return _isInit; }  // the server has answered the status request
  void Init();
  void Update();
  void Reset();  // for another account: forgets the card without touching the profile

  static bool IsActive();
  static bool IsActiveShop();
  static float GetTimeToStart();  // seconds
  static float GetTimeToLeft();   // seconds until the event proper ends, and after that until its shop closes

  static int TimeToNextFreeToken();  // seconds; negative once it is due
  static bool HasFreeToken() { return TimeToNextFreeToken() < 1; }
  static int GetCash(schema::THalloweenCurrency currency);
  // Rich text. The colour is written as "#FFFFFF".
  static std::string GetHalloweenCurrencyCost(schema::THalloweenCurrency currency, int count,
                                              std::string_view color);

 private:
  std::unique_ptr<zr::Bingo> _bingo;
  std::unique_ptr<HalloweenBazaar> _bazaar;
  std::unique_ptr<HalloweenRouletteController> _roulette;
  std::unique_ptr<HalloweenInvestController> _invest;
  bool _isInit = false;
  bool _initializing = false;  // the status request is on its way
};

}  // namespace zr
