#pragma once

#include <string>

#include "platform/canvas/text/label.h"
#include "platform/controls/button.h"

namespace zr {

class Achievement;

// A row of the achievements' list: the progress, the prize in coins, and a button once it can be collected.
class AchievementRecord : public Component {
 public:
  Ref<Label> title, description, progressValue, coinsValue, expValue;
  Ref<Image> progress;
  Ref<SceneObject> prizeLabel;
  Ref<Button> collectPrizes;
  std::string achievementId;

  void SetAchievement(const Achievement& achievement);
  void CollectPrizes();

  void OnCreated() override { collectPrizes->onClick.Add(this, &AchievementRecord::CollectPrizes); }
  static void Describe(FieldTable& table);
};

}  // namespace zr
