#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "meta/upward/item_icons.h"
#include "schema/enumerations/common.h"
#include "server/cars/car_info.h"
#include "server/items/item_registry.h"

namespace zr::schema {
struct CarsPack;
struct CollectionCard;
struct TCashPack;
struct TGameEventPrefab;
}  // namespace zr::schema

namespace zr {

// Tells what the items of one kind are called and what they look like. Asking for something that the kind doesn't
// have throws std::logic_error. DropItemsInfo::GetHandler finds the handler of an item.
class IDropItems {
 public:
  virtual ~IDropItems() = default;
  virtual DropType Type() const = 0;
  // The game server has granted the item already, so most kinds have nothing left to do.
  virtual void Add(std::string_view /*id*/, int /*countDelta*/, std::string_view /*productId*/) {}
  virtual std::string GetName(std::string_view id) const;
  virtual std::string GetDescription(std::string_view id) const;
  virtual std::shared_ptr<Sprite> GetIcon(std::string_view id) const;
  virtual std::shared_ptr<Sprite> GetIconByItemId(std::string_view id) const { return GetIcon(id); }

 protected:
  static constexpr const char* unknownName = "Unknown";
};

// Also serves the items that nobody has registered.
class ShopItemsHandler : public IDropItems {
 public:
  DropType Type() const override { return DropType::ShopItem; }
  void Add(std::string_view id, int countDelta, std::string_view productId) override;
  std::shared_ptr<Sprite> GetIcon(std::string_view id) const override;
};

// A currency's item id is the name of its cash type.
class CurrencyItemsHandler : public IDropItems {
 public:
  static bool IsCurrency(std::string_view id) {
    return ItemRegistry::GetDropItemType(id) == DropType::Currency;
  }
  static schema::TCashType CurrencyIdToCashType(std::string_view id);  // throws for another name
  static std::string LocalizeCurrency(std::string_view item);          // empty for another item

  DropType Type() const override { return DropType::Currency; }
  std::shared_ptr<Sprite> GetIcon(std::string_view id) const override;
};

class CollectionItemsHandler : public IDropItems {
 public:
  static std::shared_ptr<schema::CollectionCard> GetCard(std::string_view id);

  DropType Type() const override { return DropType::CollectionCard; }
  std::string GetName(std::string_view id) const override;
  std::shared_ptr<Sprite> GetIcon(std::string_view) const override { return nullptr; }
};

class UpgradeItemsHandler : public IDropItems {
 public:
  static bool IsCarPart(std::string_view name);
  static bool IsClassPart(std::string_view name);

  DropType Type() const override { return DropType::UpgradePart; }
  std::string GetName(std::string_view id) const override;
  std::shared_ptr<Sprite> GetIcon(std::string_view id) const override;
};

class CashPackHandler : public IDropItems {
 public:
  static std::shared_ptr<schema::TCashPack> GetPack(std::string_view id);

  DropType Type() const override { return DropType::CashPack; }
  std::shared_ptr<Sprite> GetIcon(std::string_view id) const override;
  // The picture that the pack names.
  std::shared_ptr<Sprite> GetIconByItemId(std::string_view id) const override;
};

class CarsPackHandler : public IDropItems {
 public:
  static std::shared_ptr<schema::CarsPack> GetPack(std::string_view id);

  DropType Type() const override { return DropType::CarsPack; }
  // Adds those of the pack's cars that the profile lacks. The id must be bare, without a count.
  void Add(std::string_view id, int countDelta, std::string_view productId) override;
};

class BoosterItemHandler : public IDropItems {
 public:
  DropType Type() const override { return DropType::Booster; }
};

class CarItemHandler : public IDropItems {
 public:
  static schema::CarBaseId GetCarBaseId(std::string_view id);  // in any letter case; throws for another name
  static CarInfo::DataPtr GetCarData(std::string_view id) { return CarInfo::GetDataById(GetCarBaseId(id)); }

  DropType Type() const override { return DropType::Car; }
  std::string GetName(std::string_view id) const override;
  std::string GetDescription(std::string_view id) const override { return GetName(id); }
  std::shared_ptr<Sprite> GetIcon(std::string_view id) const override;
};

class UniversalPartHandler : public IDropItems {
 public:
  static schema::CarTier UniversalPartsTierToRegular(std::string_view id);  // None for parts of every tier
  static std::string GetIdForTier(schema::CarTier tier);                    // empty for None

  DropType Type() const override { return DropType::UniversalPart; }
  std::string GetName(std::string_view) const override { return {}; }
  std::string GetDescription(std::string_view) const override { return {}; }
  std::shared_ptr<Sprite> GetIcon(std::string_view id) const override;          // small
  std::shared_ptr<Sprite> GetIconByItemId(std::string_view id) const override;  // full size
};

class EventDropHandler : public IDropItems {
 public:
  static std::shared_ptr<schema::TGameEventPrefab> GetEvent(std::string_view id);

  DropType Type() const override { return DropType::Event; }
  std::string GetName(std::string_view id) const override;
  std::string GetDescription(std::string_view id) const override;
  std::shared_ptr<Sprite> GetIcon(std::string_view id) const override;
};

}  // namespace zr
