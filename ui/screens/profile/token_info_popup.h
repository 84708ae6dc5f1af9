#pragma once

#include <functional>
#include <string_view>

#include "platform/animation/tween.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

class Button;
class CanvasGroup;

struct TarnelTokenInfoViewModel : ScreenViewModel {
  float delayButtonOkAnimateSeconds = 0, durationButtonOkAnimateSeconds = 0;
};

struct TarnelTokenInfoViewModelHelper {
  static void UpdateModel(TarnelTokenInfoViewModel& model, float delay, float duration);
};

// Fades the popup's button in after a moment, so that the player reads before tapping.
class TarnelTokenInfoView : public Component {
 public:
  void Init(const std::function<void()>& onOk);
  void Repaint(const TarnelTokenInfoViewModel& model);
  void ResetView() { ResetButtonOkAnimate(); }
  void ResetButtonOkAnimate();
  void SetButtonOkInteractable(bool interactable);

  static void Describe(FieldTable& table);

 private:
  Ref<Button> _buttonFade, _buttonOk;
  Ref<CanvasGroup> _buttonOkCanvasGroup;

  Tween _buttonOkAnimateTween;
  bool _isButtonOkAnimated = false;  // in this showing
};

// Introduces the Tarnel token, once on a device, and pays a small one-time reward.
class TarnelTokenInfoPopup : public SimpleScreen<TarnelTokenInfoPopup> {
 public:
  static constexpr std::string_view rewardForToket = "tutorial_comics_Token";

  static bool NeedShow();
  // The only way to open it. The calling screen takes no input from now until the popup closes.
  static Ref<TarnelTokenInfoPopup> Show(Ref<BaseScreen> callingScreen);
  static void Open() = delete;

  Routine RepaintAsync() override;
  void HandleBackPressed(OnComplete onComplete) override;
  void OnShow() override;
  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void OnOk();

  Ref<TarnelTokenInfoView> _view;
  float _delayShowSeconds = 0.5f, _delayButtonOkAnimateSeconds = 1, _durationButtonOkAnimateSeconds = 0.4f;

  TarnelTokenInfoViewModel _model;
  Ref<BaseScreen> _callingScreen;
};

}  // namespace zr
