#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/animation/tween.h"
#include "ui/screens/campaign/chapter/campaign_chapter_view_model.h"

namespace zr {

class Button;
class Image;
class Label;
class UICarIcon;
class UIGrayscale;
class UIIconCurrency;
class UIResourcesIcon;

// One race on the chapter's map: locked, new or won, with its stars and its next reward.
class CampaignChapterRaceView : public Component {
 public:
  using Model = CampaignChapterScreenViewModel::RaceViewModel;
  using OnSelect = std::function<void(const std::string& raceId)>;

  void Init(OnSelect onSelect);
  void Repaint(const Model& model,
               bool isDefaultRace);  // the default race is the first, which no road leads to

  static void Describe(FieldTable& table);

 private:
  void RepaintNonDefault(const Model& model);
  void RepaintUnlocked(bool isNew, bool unlockVfx);
  void PlayNewRoadEffect();
  void RepaintMainRace(const Model& model);
  void RepaintReward(const std::string& reward);
  void SetTrigger(std::string_view trigger);

  // --- settings ---
  Ref<Button> _button;
  Ref<SceneObject> _activeBack, _newState;
  Ref<Label> _lockStateLabel, _numberLabel;
  std::vector<Ref<SceneObject>> _stars;
  Ref<SceneObject> _mainRaceHolder, _optionalRaceHolder, _rewardHolder;
  Ref<SceneObject> _doneMark;  // on an optional race that was won: it isn't raced again
  Ref<UICarIcon> _rewardCar;
  Ref<UIIconCurrency> _rewardCurrency;
  Ref<UIResourcesIcon> _rewardResource;
  Ref<UIGrayscale> _tricksIconGrayscale, _hiddenObjectIconGrayscale;
  Ref<Image> _rings;
  std::vector<Color> _colorByStarsCount;  // from one star on
  Ref<SceneObject> _newVfxHolder, _unlockVfxHolder, _tricksVfxHolder, _hiddenObjectVfxHolder;
  std::vector<Ref<SceneObject>> _starVfxHolders;
  Ref<Image> _roadForNewEffect;         // that leads here
  float _roadNewEffectDuration = 0.8f;  // seconds
  Ease _roadNewEffectEase = Ease::Linear;
  float _newVfxDelay = 0.5f;  // seconds
  Ref<Animator> _animator;
  Ref<ClipPlayer> _animation;

  // --- state ---
  std::string _raceId;
};

}  // namespace zr
