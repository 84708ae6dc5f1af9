#pragma once

#include <functional>
#include <vector>

#include "ui/screens/race_pass/seasons_screen_model.h"

namespace zr {

class Button;
class Image;
class Label;
class UIUniversalReward;

// One reward on the race pass, with its piece of the line of levels: ui/race_pass/bar_item. The items stand in one row.
// Free rewards hang above the line and those of the pass below it, and an item that shares its level's column takes no
// room in the row.
class SeasonsScreenBarItem : public Component {
 public:
  using OnCollect = std::function<void(int level, int rewardIndex, bool canCollect)>;

  void Init(std::function<void()> onGetLevel, OnCollect onCollect);
  void Repaint(const SeasonsScreenModel::ProgressItemModel& cell);

  bool Selected() const { return _selected; }
  int Level() const { return _level; }
  int RewardIndex() const { return _rewardIndex; }
  Ref<SceneObject> RewardHolder() const;
  void SetGrayTint(bool locked);
  void ResetGrayTint();

  static void Describe(FieldTable& table);

 private:
  void TakePlace(const SeasonsScreenModel::ProgressItemModel& cell);

  // --- settings ---
  Ref<UIUniversalReward> _reward;
  Ref<SceneObject> _levelHolder, _bigHolder, _smallHolder, _bigProgress;
  Ref<Button> _buttonGet, _buttonCollect;
  Ref<Label> _levelLabel;
  std::vector<Ref<Image>> _progressBars;
  Ref<Image> _bigIcon, _smallIcon, _smallProgress;
  Color _notReachedColor;
  Ref<AnchoredRect> _column, _card;  // all that the item shows, and the reward within that
  Ref<SceneObject> _collectMark;
  float _trackOffset = 190;  // canvas units from the line to the middle of a reward

  // --- state ---
  int _rewardIndex = 0, _level = 0;
  bool _canCollect = false, _selected = false;
};

}  // namespace zr
