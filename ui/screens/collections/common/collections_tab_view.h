#pragma once

#include <algorithm>
#include <functional>
#include <string>
#include <vector>

#include "schema/enumerations/common.h"
#include "ui/framework/lists/ui_pool.h"

// What the views of the collections' tabs share.

namespace zr {

class BaseScreen;
class CanvasGroup;
class OwnedCar;
class ScrollView;
class UIShaderStateController;

// An item that celebrates its claim once the game server has confirmed it. It calls back exactly once.
class IActionWithCallback {
 public:
  virtual ~IActionWithCallback() = default;
  virtual void PlayAction(std::function<void()> onComplete) = 0;
};

// The base of every tab's view. It takes touches only while its screen does.
class CollectionsTabView : public Component {
 public:
  void UpdateCanvasRaycaster();
  void DisableInputWhenCheatMenu();

  void OnCreated() override;
  void OnFrame() override { UpdateCanvasRaycaster(); }

 private:
  Ref<CanvasGroup> _raycaster;
  Ref<BaseScreen> _parentBaseScreen;  // may be missing
};

// The place of the first entry that passes the test, or -1.
template <class List, class Test>
int IndexWhere(const List& list, Test test) {
  const auto found = std::ranges::find_if(list, test);
  return found == list.end() ? -1 : int(found - list.begin());
}

template <class List, class Member, class Value>
int IndexOf(const List& list, Member member, const Value& value) {
  return IndexWhere(list, [&](const auto& entry) { return std::invoke(member, entry) == value; });
}

// Hides the prototype and lets the pool copy it beside itself. Only the first call counts.
template <class T>
void InitPoolBeside(UIPool<T>& pool, Ref<T> prototype) {
  if (pool.IsInitialized()) return;
  pool.Init(prototype, prototype->Object().Parent());
  prototype->Object().SetActive(false);
}

// Exactly `count` items, shown in this order. While the count stays the same, so does the item at each place.
template <class T>
std::vector<Ref<T>> TakeInOrder(UIPool<T>& pool, size_t count, Ref<SceneObject> parent) {
  std::vector<Ref<T>> items = pool.ReleaseAllExtraAndGetRangeIncludingActive(int(count), parent);
  for (const Ref<T>& item : items) {
    item->Object().SetActive(true);
    item->Object().SetSiblingIndex(parent->ChildCount());
  }
  return items;
}

// The item at the index or at the nearest end; null for an empty list.
template <class T>
Ref<T> NearestItem(const std::vector<Ref<T>>& items, int index) {
  return items.empty() ? Ref<T>() : items[size_t(std::clamp(index, 0, int(items.size()) - 1))];
}

Vec2 GetScrollShift(const Component& item);  // from its middle to its top
// Stops the list and lets it glide to the item, once the layout has settled.
void GlideToItem(Ref<ScrollView> scroll, const Component& item);

// Lets icons fly from `start` to the counter of that type. `onEnd` runs once, at once for nothing, and may be empty.
void LaunchFrom(SceneObject& start, const std::string& type, int count, std::function<void()> onEnd);
inline constexpr const char* collectorPointType = "collector_point";

// The two looks of a car's tile, ui/collections/tile, and the trigger that lets it react to its claim.
void ShowInColor(UIShaderStateController& tile, bool inColor);
inline constexpr const char* clickTrigger = "Click";

std::shared_ptr<OwnedCar> FindOwnedCar(schema::CarModel model);  // the player's first of that model, or null

float ShareOf(int value, int total);      // 0 for a total of 0
std::string PercentText(float progress);  // rounded down, at most "100%"
// "30/50", or only the points where no further level needs any.
std::string CollectorPointsText(const std::string& format, int points, int needed);

}  // namespace zr
