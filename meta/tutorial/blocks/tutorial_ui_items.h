#pragma once

#include <map>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

#include "meta/tutorial/tutorial_block_type.h"
#include "platform/scene/object.h"

// Steps act on screens without knowing them: the layouts carry items that are tagged with the steps they serve, and a
// running step asks the registry for its items.

namespace zr {

struct DynamicTutorialStepReference {
  DynamicTutorialBlockType block = DynamicTutorialBlockType::None;
  std::string step;        // the step's uid
  std::string optionalId;  // tells several places of one step apart

  static DynamicTutorialStepReference Default() { return {DynamicTutorialBlockType::None, "None", {}}; }
  bool operator==(const DynamicTutorialStepReference&) const = default;
  std::string ToString() const;
  static void Describe(FieldTable& table);
};

class IDynamicTutorialUIItem {
 public:
  virtual ~IDynamicTutorialUIItem() = default;
  virtual void SetDesiredState() = 0;  // while its step runs
  virtual void SetInitialState() = 0;
};

// An item may be destroyed with its screen while a step still lists it; these pass over such items.
using DynamicTutorialUIItems = std::vector<Ref<IDynamicTutorialUIItem>>;
void SetDesiredStateAll(const DynamicTutorialUIItems& items);
void SetInitialStateAll(const DynamicTutorialUIItems& items);

// An item that registers itself for as long as its object exists.
class DynamicTutorialUIItemAbstract : public Component, public IDynamicTutorialUIItem {
 public:
  virtual const std::vector<DynamicTutorialStepReference>& Steps() const = 0;
  virtual void SetActive(bool state) = 0;
  virtual void Initialize() = 0;  // before it registers
  std::string ToString() const;

  void OnCreated() override;
  void OnDestroyed() override;
};

class IDynamicTutorialUIItemService {
 public:
  virtual ~IDynamicTutorialUIItemService() = default;
  virtual void RegisterItem(Ref<IDynamicTutorialUIItem> item,
                            std::vector<DynamicTutorialStepReference> steps) = 0;
  virtual void UnRegisterItem(const IDynamicTutorialUIItem& item) = 0;

  // An item is listed once for each of its references that matches. An empty step matches the whole block.
  virtual DynamicTutorialUIItems GetItems(DynamicTutorialBlockType block, std::string_view step,
                                          std::string_view optionalId = {}) const = 0;
  // Only the items of exactly that class, in the order of their registration.
  template <class T>
  std::vector<Ref<T>> GetItems(DynamicTutorialBlockType block, std::string_view step,
                               std::string_view optionalId = {}) const {
    std::vector<Ref<T>> items;
    for (const Ref<IDynamicTutorialUIItem>& item : GetItems(block, step, optionalId))
      if (IDynamicTutorialUIItem* found = item.Get(); typeid(*found) == typeid(T))
        items.emplace_back(static_cast<T*>(found), item.Life());
    return items;
  }
};

class DynamicTutorialUIItemService : public IDynamicTutorialUIItemService {
 public:
  using IDynamicTutorialUIItemService::GetItems;
  void RegisterItem(Ref<IDynamicTutorialUIItem> item,
                    std::vector<DynamicTutorialStepReference> steps) override;
  void UnRegisterItem(const IDynamicTutorialUIItem& item) override;
  DynamicTutorialUIItems GetItems(DynamicTutorialBlockType block, std::string_view step,
                                  std::string_view optionalId = {}) const override;

 private:
  std::map<std::type_index, DynamicTutorialUIItems> _itemsByType;
  std::map<const IDynamicTutorialUIItem*, std::vector<DynamicTutorialStepReference>> _stepsByItem;
};

}  // namespace zr
