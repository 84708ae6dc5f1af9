#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "foundation/startup/singletons.h"
#include "schema/enumerations/common.h"
#include "server/rules/currencies.h"
#include "server/upward/skin_shop_updates.h"

namespace zr {

class ShopItemCost;

struct SkinShopItem {
  schema::CarBaseId carId = schema::CarBaseId::None;
  int slotIndex = 0;  // by which it is bought
  std::string priceItem;
  bool isBought = false;  // also when the player got the skin elsewhere
  std::shared_ptr<ShopItemCost> itemCost = {};

  std::string Id() const { return "Skin_" + ToText(carId); }
  std::optional<CashAmount> Price() const { return Currencies::GetCashFromItem(priceItem, false); }
};

// The skins that the shop offers this player. The game server draws them and says when it will draw again; this asks
// for the new ones at that time and buys them. It stands in the garage.
class BuySkinsManager : public SingletonWhileEnabled<BuySkinsManager> {
 public:
  Notification<> onStateUpdated;

  static void ListenToServer();  // once, at the start of the program
  // Stores the section in the profile, also while the manager is away.
  static void UpdateSection(std::shared_ptr<schema::TSkinShopSection> section);

  const std::vector<SkinShopItem>& SkinItems() const { return _skinItems; }
  static bool IsStateExists();
  static bool IsRefreshAdsEnabled();
  int SecondsToUpdate() const;  // may be negative
  bool IsTimeToUpdate() const { return SecondsToUpdate() < 1; }

  // Nothing happens when the server refuses.
  void TryToPurchaseSkin(int slotIndex, std::function<void()> onSuccess);

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void GetStateFromServer();
  void InitInternal();
  void UpdatePurchasedCars();  // and the whole list, if the profile brings other skins
  void StartWaitingForUpdateTime();
  Routine WaitForUpdateTime();
  Routine AskAgainLater();

  std::vector<SkinShopItem> _skinItems;
  int _drawTimestamp = 0;        // Unix seconds: when these skins were drawn
  int _nextUpdateTimestamp = 0;  // Unix seconds; 0 until a section has been taken
  int _askedForTimestamp = -1;   // the renewal for which the server was asked last
};

}  // namespace zr
