/*
 * Animates a bar of collector points and the level beside it. The shown level, _playerPrevLevel,
 * may lag behind the manager's level, and OnFrame closes the gap by playing one full bar per
 * missing level. Enabling the widget or claiming a level sets the label to the real level at once,
 * without that animation.
 */
#include "ui/widgets/kit/collector_points_value.h"

#include "foundation/objects/object_extensions.h"
#include "foundation/text/text.h"
#include "meta/collections/collections_manager.h"
#include "meta/registry/services_manager.h"
#include "platform/core/time.h"

namespace zr {
namespace {

CollectorLevelManager& CollectorLevels() {
  return ServicesManager::GetCollectionsManager()->CollectorLevels();
}

float CollectorProgress(int points) {
  return Clamp01(CollectorLevelManager::GetProgressAtLevel(CollectorLevels().CollectorLevel(), points));
}

}  // namespace

void UIProfileCollectorPointsValue::Describe(FieldTable& table) {
  BaseUIProfileValue::Describe(table);
  table.Field("playerLevelLabel", &UIProfileCollectorPointsValue::_playerLevelLabel);
  table.Field("playerExpBar", &UIProfileCollectorPointsValue::_playerExpBar);
  table.Field("expBarSpeed", &UIProfileCollectorPointsValue::_expBarSpeed);
  table.Field("levelUpFx", &UIProfileCollectorPointsValue::_levelUpFx, "none");
  table.Field("levelCollectFx", &UIProfileCollectorPointsValue::_levelCollectFx, "none");
}
template struct Registered<UIProfileCollectorPointsValue>;

int UIProfileCollectorPointsValue::GetCurrentProfileValue() const {
  return CollectorLevels().CollectorPoints();
}

void UIProfileCollectorPointsValue::OnEnabled() {
  _currentValue = GetCurrentProfileValue();
  _playerExpBar->fillAmount = CollectorProgress(_currentValue);
  ShowLevel(CollectorLevels().CollectorLevel());
  CollectorLevels().onCollectorLevelClaimed.Add(this,
                                                &UIProfileCollectorPointsValue::OnProfileUpdateInternal);
}

void UIProfileCollectorPointsValue::OnDisabled() {
  // The manager may already be gone when the widget is disabled, and CollectorLevels()
  // dereferences it.
  if (ServicesManager::GetCollectionsManager())
    CollectorLevels().onCollectorLevelClaimed.Remove(this,
                                                     &UIProfileCollectorPointsValue::OnProfileUpdateInternal);
}

void UIProfileCollectorPointsValue::OnProfileUpdateInternal() {
  BaseUIProfileValue::OnProfileUpdateInternal();
  ShowLevel(CollectorLevels().CollectorLevel());
}

void UIProfileCollectorPointsValue::Repaint() {
  BaseUIProfileValue::Repaint();
  ShowLevel(_playerPrevLevel);
}

void UIProfileCollectorPointsValue::ShowLevel(int level) {
  _playerPrevLevel = level;
  _playerLevelLabel->text = Get2Digits(level);
}

// With 3 shown and a real level of 5, the bar fills and empties twice while the label goes to 4
// and 5, and then it grows to the share within level 5.
void UIProfileCollectorPointsValue::OnFrame() {
  float& fill = _playerExpBar->fillAmount;
  const bool isLevelUp = _playerPrevLevel < CollectorLevels().CollectorLevel();
  const float target = isLevelUp ? 1 : CollectorProgress(_currentValue);
  // The cap limits growth and also pulls a bar above the target down in one frame: 0.9 with a
  // target of 0.2 becomes 0.2.
  fill = std::min(fill + _expBarSpeed * Time::Delta(), target);
  if (isLevelUp && fill >= 1) {
    fill = 0;
    ShowLevel(_playerPrevLevel + 1);
    if (_levelUpFx) _levelUpFx->SetTrigger("LevelUp");
  }
  // Tested after the reset above, so a bar that was just emptied for a level-up hides the effect.
  SetActiveSafe(_levelCollectFx, fill >= 1);
}

}  // namespace zr
