/*
 * Declares the star-up panel and the view that draws it. The panel's state hangs on its model:
 * Open fills it, hiding the object empties it, and IsInitialized tells which of the two holds.
 * Opening with other actions therefore requires a Close first, since the view accepts actions once
 * per showing.
 */
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "ui/screens/garage/upgrade/upgrade_screen_view_model.h"

namespace zr {

class Button;
class FormatLabel;
class UICarParts;
class UIStarsView;

class StarUpPopupView : public Component {
 public:
  using Action = std::function<void()>;

  // Counts once until ResetView.
  void Init(Action onUpgrade, Action onExit, Action onWaysToEarn,
            std::function<void(const std::string&)> wayToEarnStarResource);
  void ResetView() { _isInitialized = false; }
  void Repaint(const UpgradeScreenViewModel& model);

  static void Describe(FieldTable& table);

 private:
  Color _canUpgradeStarColor, _canNotUpgradeStarColor;
  Ref<Button> _buttonExit, _buttonFade, _buttonUpgrade, _buttonWaysToEarn, _starsUpgradePriceButton;
  Ref<FormatLabel> _starsUpgradePriceLabel;
  Ref<UIStarsView> _upgradeStars;
  Ref<UICarParts> _carParts;

  bool _isInitialized = false;
  std::function<void(const std::string&)> _wayToEarnStarResource;
};

// The panel inside the upgrade screen on which a star is confirmed. It forgets its model whenever it is hidden.
class StarUpPopup : public Component {
 public:
  bool IsInitialized() const { return _viewModel.has_value(); }
  void Open(UpgradeScreenViewModel viewModel, std::function<void()> upgradeStars);
  // Only hides the object; the model is dropped in OnDisabled, so hiding it in another way has the
  // same effect.
  void Close() { Object().SetActive(false); }
  void Repaint();
  // Needs an open popup: without a model, value() throws std::bad_optional_access.
  void OpenWaysToEarnPopup() { OpenWaysToEarnStarsForCarModel(_viewModel.value().ModelName()); }
  static void OpenWaysToEarnStarsForCarModel(const std::string& modelId);

  void OnEnabled() override { Repaint(); }
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  Ref<StarUpPopupView> _view;

  std::optional<UpgradeScreenViewModel> _viewModel;
};

}  // namespace zr
