#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/core/notification.h"
#include "platform/scene/object.h"

namespace zr {

class Achievement;
class Animator;
class Button;
class Image;
class Label;

// A row for one chain of achievements. Once the game server has paid its reward, it shows the next of the chain.
class AchievementListItem : public Component {
 public:
  struct CoinsAndXp {
    int coins = 0, xp = 0;
  };

  Notification<>
      onCollect;  // for lists that want to be rebuilt; the row moves on by itself and doesn't raise it

  void SetAchievement(std::shared_ptr<Achievement> achievement);
  void SetState(bool canBeCollected);
  static CoinsAndXp GetCoinsAndXpCount(const Achievement& achievement);  // No achievement gives experience.
  void SwitchToNextLevelAchievement();
  void Collect();

  void OnEnabled() override;

  static void Describe(FieldTable& table);

 private:
  void OnCollected();

  // --- settings ---
  Ref<Image> _icon, _progress;
  Ref<Label> _nameLabel, _progressLabel, _coins, _xpLabel;
  Ref<SceneObject> _groupDone, _progressGlow, _rewardIcon;
  Ref<SceneObject> _background, _backgroundDone;  // may be missing; they stay as the layout has them
  Ref<Button> _btnCollect;
  Ref<Animator> _btnAnimator, _animator;
  float _fillSpeed = 0;  // layouts may set it; the bar jumps to its value

  // --- state ---
  std::shared_ptr<Achievement> _achievement;
  std::string _achievementId;
  int _rewardCoinsCount = 0;
  float _progressAmount = 0;
  bool _canBeCollected = false;
  bool _waitToCollect = false;  // for the game server's answer
};

using ChainAchievements = std::vector<std::shared_ptr<Achievement>>;
ChainAchievements ActiveAchievementsReachedFirst();
// Destroys `rows` and makes one for each achievement beside the prototype. `onCollect` dies with `owner`.
void RebuildAchievementRows(std::vector<Ref<AchievementListItem>>& rows, Ref<AchievementListItem> prototype,
                            const ChainAchievements& achievements, const Living* owner,
                            const std::function<void()>& onCollect);

}  // namespace zr
