/*
 * Writes the count of a reward item as rich text and animates counters between two numbers. The
 * scaled variant builds on the plain one and uses its start and end callbacks to grow and shrink
 * the counter.
 */
#include "ui/framework/rewards/drop_items_utils.h"

#include "ui/framework/rewards/rich_text.h"

namespace zr {

DropItemsUtils::CountLabel DropItemsUtils::TryGetUIStringForDropItem(const DropItem& item,
                                                                     bool withPlusSign) {
  const std::string number =
      UIColor::GetOswaldString((withPlusSign ? "+" : "") + std::to_string(item.count)) + " ";
  const std::optional<schema::TCashType> type = CurrencyNameToType::GetTypeByName(item.id);
  // Both must hold: the item is a currency and its id names a known one. Otherwise the text is the
  // number and a blank.
  if (item.type != DropType::Currency || !type) return {number, false};
  return {number + UIFontSprite::GetCurrencySpriteTag(*type), true};
}

Tween DropItemsUtils::AnimateCounter(const Living* owner, int from, int to, std::function<void(int)> setCount,
                                     float seconds, std::function<void()> onStart,
                                     std::function<void()> onComplete) {
  Tween tween = Tween::Run(owner, float(from), float(to), seconds,
                           [setCount](float value) { setCount(RoundToInt(value)); });
  tween.OnStart([=] {
    // Shows the first number before the caller's callback runs.
    setCount(from);
    if (onStart) onStart();
  });
  if (onComplete) tween.OnComplete(std::move(onComplete));
  return tween;
}

Tween DropItemsUtils::AnimateCounterWithScale(SceneObject& counter, int from, int to,
                                              std::function<void(int)> setCount, float seconds, float scale) {
  constexpr float countingSeconds = 1;
  auto scaleTo = [&counter, seconds](Vec3 target) {
    return [&counter, seconds, target] {
      // Starts from the scale at that moment, so shrinking goes on from wherever growing has got
      // to. With `seconds` 0.6 each takes 0.2.
      Tween::Run(&counter, counter.LocalScale(), target, seconds / 3,
                 [&counter](Vec3 value) { counter.SetLocalScale(value); });
    };
  };
  // Read before the counter grows, as this is the size it returns to. It must have its usual size
  // when this is called.
  const Vec3 normal = counter.LocalScale();
  return AnimateCounter(&counter, from, to, std::move(setCount), countingSeconds, scaleTo(normal * scale),
                        scaleTo(normal));
}

}  // namespace zr
