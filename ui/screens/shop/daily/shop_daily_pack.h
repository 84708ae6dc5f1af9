#pragma once

#include <memory>
#include <vector>

#include "meta/shop/daily_deals.h"
#include "ui/screens/shop/daily/shop_daily_items.h"
#include "ui/screens/shop/items/shop_pack.h"

namespace zr {

class TimerAbstract;
class UITimer;

// The section with the deals of the day. The game server draws and prices them; this counts down to midnight, asks for
// the new ones then, and buys one at a time.
class ShopDailyPack : public Component, public IShopPack {
 public:
  static std::vector<DailyDeal> GetDailyPacks();  // in the server's order, but with the special deal last

  // `onComplete` is set for a deal that was paid by watching an ad.
  void OnBuy(ShopDailyItem& cell, const ShopDailyPackModel::DailyItem& deal, AdsManager::Done onComplete,
             bool isAdReward, AdsManager::Placement placement);
  void OnViewed();

  bool NeedNotificationsUpdate() const override { return _needNotificationsUpdate; }
  void Repaint() override;
  void RepaintAvailability() override {}
  std::vector<ShopItemPtr> GetItems() const override { return {}; }

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override { DropTimer(); }
  static void Describe(FieldTable& table);

 private:
  void TakeTimer();
  void DropTimer();
  void AskForNewDeals();
  void OnTick(TimerAbstract& timer);
  void OnFinish(TimerAbstract& timer);
  static void RewardProcessing(ShopDailyItem& cell, const std::string& rewardId);

  // --- settings ---
  Ref<UITimer> _timerWidget;
  std::vector<Ref<ShopDailyItem>> _items;
  Ref<ShopDailySpecialItem> _specialItem;

  // --- state ---
  bool _needNotificationsUpdate = false;
  bool _isRenewing = false;  // a midnight has passed, and the server hasn't sent the new deals yet
  std::shared_ptr<TimerAbstract> _timer;  // null while hidden, and until the server's time is known
  ShopDailyPackModel _model;
};

}  // namespace zr
