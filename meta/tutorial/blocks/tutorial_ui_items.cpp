/*
 * Keeps track of the interface items that tutorial steps refer to. An item registers itself on
 * creation with the steps it serves and unregisters on destruction, and GetItems finds items by
 * block and step. Two maps hold the state, items by class and steps by item address, and they must
 * change together.
 */
#include "meta/tutorial/blocks/tutorial_ui_items.h"

#include "foundation/objects/object_extensions.h"
#include "meta/tutorial/tutorial_manager.h"
#include "platform/core/format.h"

namespace zr {

std::string DynamicTutorialStepReference::ToString() const {
  return Format("DynamicTutorialStepReference: {0}{1}{2}", block, step, optionalId);
}

void DynamicTutorialStepReference::Describe(FieldTable& table) {
  using Self = DynamicTutorialStepReference;
  table.Field("block", &Self::block).Field("step", &Self::step).Field("optionalId", &Self::optionalId);
}

void SetDesiredStateAll(const DynamicTutorialUIItems& items) {
  // Items can be gone by the time the list is used, so empty references are passed over.
  for (const Ref<IDynamicTutorialUIItem>& item : items)
    if (item) item->SetDesiredState();
}

void SetInitialStateAll(const DynamicTutorialUIItems& items) {
  for (const Ref<IDynamicTutorialUIItem>& item : items)
    if (item) item->SetInitialState();
}

std::string DynamicTutorialUIItemAbstract::ToString() const { return GetFullPath(Object()); }

void DynamicTutorialUIItemAbstract::OnCreated() {
  // Comes first so that Steps() is asked of an initialized item.
  Initialize();
  if (Ref<TutorialManager> manager = TutorialManager::Instance())
    manager->UIItemService().RegisterItem({this, Life()}, Steps());
}

void DynamicTutorialUIItemAbstract::OnDestroyed() {
  if (Ref<TutorialManager> manager = TutorialManager::Instance())
    manager->UIItemService().UnRegisterItem(*this);
}

void DynamicTutorialUIItemService::RegisterItem(Ref<IDynamicTutorialUIItem> item,
                                                std::vector<DynamicTutorialStepReference> steps) {
  const IDynamicTutorialUIItem& registered = *item;
  // Registering an item again replaces its steps and leaves a single entry in its class's list.
  UnRegisterItem(registered);
  _itemsByType[typeid(registered)].push_back(item);
  _stepsByItem[&registered] = std::move(steps);
}

void DynamicTutorialUIItemService::UnRegisterItem(const IDynamicTutorialUIItem& item) {
  if (!_stepsByItem.erase(&item)) return;
  // typeid gives the item's full class, so the item must still be whole: within a base destructor
  // it would name the base and miss the list. Dead references are swept out as well.
  std::erase_if(_itemsByType[typeid(item)],
                [&](const auto& other) { return !other || other.Get() == &item; });
}

DynamicTutorialUIItems DynamicTutorialUIItemService::GetItems(DynamicTutorialBlockType block,
                                                              std::string_view step,
                                                              std::string_view optionalId) const {
  const DynamicTutorialStepReference query{block, std::string(step), std::string(optionalId)};
  DynamicTutorialUIItems found;
  for (const auto& [type, items] : _itemsByType)
    for (const Ref<IDynamicTutorialUIItem>& item : items) {
      if (!item) continue;
      // An empty step matches on the block alone and ignores optionalId. An item that refers to
      // steps "a" and "b" of the block is then listed twice.
      for (const DynamicTutorialStepReference& reference : _stepsByItem.at(item.Get()))
        if (step.empty() ? reference.block == block : reference == query) found.push_back(item);
    }
  return found;
}

}  // namespace zr
