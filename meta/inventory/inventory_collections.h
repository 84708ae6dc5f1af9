#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "schema/containers.h"
#include "schema/enumerations/common.h"

namespace zr::schema {
struct ServerProfile;
}

namespace zr {

class InventoryCollectionAbstract;

struct InventoryItem {
  std::string id;
  int count = 0;
  const InventoryCollectionAbstract* collection = nullptr;  // the one that owns it
  schema::CarBaseId carId = schema::CarBaseId::None;        // the car on a collection card
  float sellPrice = 0;
  bool stackable = true;
};

// The player's stock of one kind of item. Ids are compared exactly.
class InventoryCollectionAbstract {
 public:
  virtual ~InventoryCollectionAbstract() = default;
  virtual void Load(const schema::ServerProfile& profile) = 0;
  virtual int GetCount(std::string_view id) const = 0;

  const std::vector<InventoryItem>& Items() const { return _items; }
  const InventoryItem* GetItem(std::string_view id) const;  // null when there is none

 protected:
  std::vector<InventoryItem> _items;
};

// Parts of models and classes, materials, blueprints and tools, by the names of their enumerations' members.
class UpgradePartsCollection : public InventoryCollectionAbstract {
 public:
  void Load(const schema::ServerProfile& profile) override;
  int GetCount(std::string_view id) const override;
};

// Loading it also hands the cards to the card collections and registers them as reward items.
class CardsCollection : public InventoryCollectionAbstract {
 public:
  void Load(const schema::ServerProfile& profile) override;
  int GetCount(std::string_view id) const override;

 private:
  std::optional<schema::Map<std::string, int32_t>> _counts;  // null until it is loaded
};

}  // namespace zr
