#pragma once

#include <functional>
#include <string>

#include "meta/rewards/drop_items_info.h"
#include "platform/animation/tween.h"
#include "platform/scene/object.h"

namespace zr {

// Shows the counts of reward items.
struct DropItemsUtils {
  struct CountLabel {
    std::string text;  // the count in the bold font, a blank, and a currency's sprite
    bool hasSprite = false;
  };
  static CountLabel TryGetUIStringForDropItem(const DropItem& item, bool withPlusSign);

  // Counts from one number to the other. The callbacks may be empty.
  static Tween AnimateCounter(const Living* owner, int from, int to, std::function<void(int)> setCount,
                              float seconds, std::function<void()> onStart = {},
                              std::function<void()> onComplete = {});
  // Counts for one second, during which the counter is larger by `scale`. It grows and shrinks in a third of `seconds`.
  static Tween AnimateCounterWithScale(SceneObject& counter, int from, int to,
                                       std::function<void(int)> setCount, float seconds, float scale);
};

}  // namespace zr
