#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/startup/singletons.h"
#include "meta/shop/shop_items.h"
#include "schema/enumerations/cars.h"

namespace zr::schema {
struct BoosterPrefab;
}

namespace zr {

using BoosterPtr = std::shared_ptr<schema::BoosterPrefab>;

// Answers questions about boosters, the timed bonuses that the shop sells, for the shop and the reward screens. The
// game server grants them and keeps their ends in the profile.
class BoostersHelper : public SingletonDontdestroy<BoostersHelper> {
 public:
  enum class BoosterRaceTypes { Leagues, Events };

  // The rules. Each question about a list is answered with no for an empty one.
  struct BoosterManager {
    static bool IsBoosterActivated(schema::BoosterType type);
    static bool IsBoosterCanBePurchased(schema::BoosterType type);  // the shop sells it today
    static std::vector<BoosterPtr> GetBoostersFromShopItem(const ShopItemPtr& item);
    static BoosterPtr GetBoosterPrefabById(std::string_view id);               // null when there is none
    static bool CanBuyBoostersByDay(const std::vector<BoosterPtr>& boosters);  // by the device's calendar
    static bool AnyBoostersActive(const std::vector<BoosterPtr>& boosters);
    static bool AllBoostersActive(const std::vector<BoosterPtr>& boosters);
  };

  // The three shop items. One is null before UpdateBoosters, and when the configuration lacks it.
  class ShopItemsManager {
   public:
    void UpdateBoosters();
    const ShopItemPtr& AllBox() const { return _allBoostersBox; }
    const ShopItemPtr& Vaziruru() const { return _vaziruru; }
    const ShopItemPtr& Ticket() const { return _ticket; }
    std::vector<ShopItemPtr> GetItems() const { return {_allBoostersBox, _vaziruru, _ticket}; }
    static ShopItemPtr GetShopItem(std::string_view id) { return zr::ShopItems::GetItem(id); }

    static void Describe(FieldTable& table);

   private:
    std::string _allBoostersBoxId, _vaziruruId, _ticketId;
    ShopItemPtr _allBoostersBox, _vaziruru, _ticket;
  };

  // Writes the line that tells what a booster adds, or would add.
  class TextGenerator {
   public:
    // With `forceState`, `isActivated` counts in place of the profile. `avaliable` adds the boosted races left today.
    // Empty for a booster that the configuration lacks.
    std::string GetBoostersText(schema::BoosterType boosterType, BoosterRaceTypes boosterRaceType,
                                bool forceState, bool isActivated, bool avaliable) const;

    static void Describe(FieldTable& table);

   private:
    std::string TicketText(bool isActive) const;
    std::string RacesLeftText(const schema::BoosterPrefab& booster) const;

    // Text keys.
    std::string _victoryBonusText = "Victory bonus", _avaliableText = "avaliable";
    std::string _vaziruruBoostText = "Glintgold Boost", _ticketsBoostText = "Ticket booster";
    std::string _activateText = "Activate", _additionalyGetText = "to additionally get";
    std::string _tooSpeedupTicketsRecoveryText = "to speed up tickets recovery";
    std::string _isActiveText = "is active";
    std::string _ticketsRecoveryTimeDecreased = "(tickets recovery time decreased)";
  };

  static bool IsInitializeOnServer() { return false; }
  static const TextGenerator& TextGen() { return Instance()->_textGenerator; }
  static ShopItemsManager& ShopItems() { return Instance()->_shopItems; }

  static void Describe(FieldTable& table);

 private:
  TextGenerator _textGenerator;
  ShopItemsManager _shopItems;
};

// Shows its objects while a kind of booster is active.
class ShowIfBoosterActive : public Component {
 public:
  void Repaint();

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  schema::BoosterType _type = {};
  std::vector<Ref<SceneObject>> _objects;
};

}  // namespace zr
