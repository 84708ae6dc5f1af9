#pragma once

#include <memory>
#include <string>

#include "foundation/pools/scene_object_pool.h"
#include "meta/events/active_game_event.h"
#include "platform/canvas/pointer.h"
#include "ui/framework/popups/wait_popup_screen.h"

namespace zr {

class Animator;
class Button;
class EventImageBack;
class EventImageCar;
class EventImageClass;
class EventImageIcon;
class EventImageRibbon;
class Image;
class Label;
class UIGrayscale;
class WaitPopupScreen;
struct PointerEvent;

namespace schema {
struct Mail;
}

// One card of the row of game events. A fresh event is wrapped up until a tap collects its reward for the first view;
// after that a tap opens its details.
class EventsListItem : public PoolObject, public PointerClickHandler {
 public:
  Notification<EventsListItem&> selectEvent;
  std::shared_ptr<schema::Mail> mail;  // what a finished event's card opens; without one it ignores taps

  void Init(GameEventPtr event);
  void Repaint();
  void TryCollectViewReward();
  void SetSelected(bool isSelected);
  const GameEventPtr& GameEvent() const { return _gameEvent; }
  bool IsViewed() const;

  void Activate() override { Object().SetActive(true); }
  void Deactivate() override;
  bool IsActive() const override { return IsActiveAndEnabled(); }
  void OnPointerClick(PointerEvent&) override { selectEvent.SafetyInvoke(*this); }
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void RepaintPictures();
  void UpdateTime();
  void UpdateProgress();
  void PlayRequestedAnimations();
  Routine ChangeTo(GameEventPtr event);

  void OnClick();
  Routine DissolveAndOpenMail();
  void MarkViewed(std::shared_ptr<WaitPopupScreen::Timeout> wait, bool flyCurrencies);
  void FlyViewReward(const std::string& recordId);

  // --- settings ---
  Ref<Button> _button;
  Ref<SceneObject> _progressBarContainer, _championshipIcon, _lockedState, _completedFrame;
  Ref<Image> _progressBarGold, _progressBarPink, _campaignTierImage;
  Ref<Label> _rewardText, _championshipLabel, _timerText, _lockedTimerLabel, _campaignTierText;
  Ref<Label> _nameLabel;  // may be missing
  std::string _rewardsString = "Rewards: {0}%", _championshipString = "top {0}%";
  std::string _timerString, _lockedTimerString;  // {0} is the time to the end, and to the start
  Ref<SceneObject> _newEventHolder, _timerHolder, _infoHolder, _finishedHolder, _positionHolder, _cardHolder,
      _campaignTierHolder;
  Ref<Animator> _effects;
  float _getFinishedEffectDuration = 0.5f, _updateTimeInterval = 1;  // seconds
  Ref<UIGrayscale> _grayscale;
  Ref<EventImageBack> _imageBack;
  Ref<EventImageCar> _imageCar;
  Ref<EventImageIcon> _imageIcon;
  Ref<EventImageClass> _imageClass;
  Ref<EventImageRibbon> _imageRibbon;

  // --- state ---
  GameEventPtr _gameEvent;
  bool _isGrayed = false;  // the event has not started
  bool _isSelected = false;
  float _updateElapsedTime = 0;  // seconds
};

}  // namespace zr
