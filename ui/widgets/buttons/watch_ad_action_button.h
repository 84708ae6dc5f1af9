#pragma once

#include <functional>
#include <limits>
#include <string>
#include <vector>

#include "platform/animation/tween.h"
#include "platform/canvas/canvas.h"
#include "platform/canvas/text/label.h"
#include "platform/controls/button.h"
#include "services/ads/ads_manager.h"

namespace zr {

// Lets one press a second through, so that a double tap starts one ad.
class AdClickGuard {
 public:
  bool Accept();

 private:
  double _lastClickAdTime = -std::numeric_limits<double>::infinity();  // game time
};

// The button of reward and result screens that multiplies the reward for an ad. The way to decline fades in a little
// later. The reward itself is granted by the success action.
class WatchAdActionButton : public Component {
 public:
  struct Actions {
    std::function<void()> onAdShow;  // just before the ad is asked for
    AdsManager::OnAdShown onAdShown;
    AdsManager::OnAdSuccessShown onAdSuccessShown;
    std::function<void()> onAdCancel;
  };

  float cancelAnimateDelay = 0, cancelAnimateDuration = 0;  // seconds; Init takes them from the configuration

  void Init(Actions actions);
  void ResetView();  // also drops the actions
  void SetActionButtonLabel(const std::string& key, bool withPostfix);
  void SetInteractable(bool interactable);
  void Repaint(bool showCancel);

  void OnEnabled() override;
  static void Describe(FieldTable& table);

 private:
  void PlayAd(const std::string& source);
  void ResetCancelFade();

  // --- settings ---
  Ref<Button> _actionButton, _cancelButton;
  Ref<SceneObject> _actionButtonIcon;
  Ref<Label> _actionButtonLabel;
  std::vector<Ref<Button>> _additionalActionButtons;  // artwork that starts the ad too
  Ref<CanvasGroup> _cancelCanvasGroup;
  AdsManager::Placement _placement = AdsManager::Placement::None;
  std::string _actionButtonLabelText = "CLAIM";  // a text key
  std::string _actionButtonLabelPostfixText = " <font=\"Oswald Bold SDF\">X<size=135%>2</size></font>";

  // --- state ---
  Actions _actions;
  Tween _cancelAnimateTween;
  bool _isCancelAnimated = false;
  AdClickGuard _clicks;
};

}  // namespace zr
