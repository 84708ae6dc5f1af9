#pragma once

#include <vector>

#include "schema/enumerations/common.h"
#include "ui/screens/results/common/race_result_screen.h"

namespace zr {

class Animator;
class AnimatorFinishClipListenerComponent;
class Button;
class CanvasGroup;
class ResultScreenCarDeckList;
class UIPerformanceController;
class UIResultTaskProgressController;

// The classic result, which no mode opens at present. One showing runs:
//
// 1. the intro;
// 2. a card for each car, while the bars count the race's statistics;
// 3. the tasks, unless the player has scored nothing at all;
// 4. the buttons: collect when all tasks are complete, and continue.
//
// A tap skips what is running, a double tap also all cars that follow.
class ResultScreen : public RaceResultScreen<ResultScreen> {
 public:
  void StartAnimation();
  void OnCompleteMainAnimation();
  schema::CarBaseId GetCarName() const;  // of the car being presented; None after the last
  void SetCarShowOrder();
  void OnCarDeckAnimationFinished() {}
  void OnPerformanceAnimationFinished();
  void OnAllPerformanceAnimationFinished();
  void OnTaskProgressAnimationFinished();

  void OnScreenClick();
  void OnCollectButtonClick();
  void OnGearsCollected();
  void GotoGarage();

  void OnCreated() override;
  void OnShow() override;
  static void Describe(FieldTable& table);

 private:
  void OnBackKey() override { GotoGarage(); }
  void PresentCar();

  // --- settings ---
  Ref<AnimatorFinishClipListenerComponent> _animatorMainFinish;
  Ref<ResultScreenCarDeckList> _carDeckList;
  Ref<UIPerformanceController> _performanceController;
  Ref<UIResultTaskProgressController> _progressController;
  Ref<Button> _continueButton, _collectButton;
  Ref<Button> _screenButton;  // covers the whole screen
  Ref<Button> _addCoins;      // with an animator; always switched off here
  Ref<SceneObject> _buttonContainer, _fx;
  Ref<CanvasGroup> _buttonCanvas;

  // --- state ---
  Ref<Animator> _animator;  // the screen's own, if it has one
  int _selectedCarIndex = 0;
  std::vector<schema::CarBaseId> _carsToShow;
  bool _skipAllAnimation = false;
  double _skipClickTime = -1;  // game time of the last tap
};

}  // namespace zr
