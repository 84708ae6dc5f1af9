/*
 * Splits the video offer into a plain model, a stateless helper that fills it, a view that paints
 * it and a screen that owns the model and talks to the ad button. Data flows one way, from helper
 * to model to view, while the button's events come back to the screen's handlers.
 */
#pragma once

#include <functional>
#include <string>

#include "server/items/item_registry.h"
#include "ui/framework/screens/base_screen.h"
#include "ui/widgets/buttons/watch_ad_action_button.h"

namespace zr {

class UIIconCurrency;
class UIIconLootbox;

// Filled in two steps: level and reward when the screen is shown, the two flags again at each
// repaint.
struct CollectionsProfileLevelUpAdsViewModel : ScreenViewModel {
  int level = 0;
  std::string rewardId;
  DropType dropType = DropType::Unknown;  // only currencies and boxes are shown
  bool needShowTarnelTokenInfoPopup = false, needShowAdsCancel = false;
};

struct CollectionsProfileLevelUpAdsViewModelHelper {
  static void InitModel(CollectionsProfileLevelUpAdsViewModel& model);
  static void UpdateModel(CollectionsProfileLevelUpAdsViewModel& model);
};

class CollectionsProfileLevelUpAdsView : public Component {
 public:
  void Init(WatchAdActionButton::Actions actions);  // only the first call after ResetView counts
  void ResetView();
  void Repaint(const CollectionsProfileLevelUpAdsViewModel& model);
  void RepaintReward(const CollectionsProfileLevelUpAdsViewModel& model);

  static void Describe(FieldTable& table);

 private:
  Ref<Label> _levelLabel;
  Ref<UIIconLootbox> _uiLootbox;
  Ref<UIIconCurrency> _uiCurrency;
  Ref<WatchAdActionButton> _watchAdActionButton;

  // True from Init until ResetView.
  bool _isInitialized = false;
};

// Follows the claim of a collector level, and offers one more reward for a video.
class CollectionsProfileLevelUpAdsScreen : public SimpleScreen<CollectionsProfileLevelUpAdsScreen> {
 public:
  using OnScreen = std::function<void(CollectionsProfileLevelUpAdsScreen&)>;

  // The only way to open it. Both callbacks may be empty.
  static Ref<CollectionsProfileLevelUpAdsScreen> Show(OnScreen onOpened, std::function<void()> onExit);
  // Makes opening the screen without its callbacks a compile error.
  static void Open() = delete;

  void OnAdShow() { SetAcceptInput(false); }
  // The result is ignored on purpose: input was switched off for the video and must return however
  // it ended.
  void OnAdShown(const AdVideoResult&) { SetAcceptInput(true); }
  void OnAdSuccessShown(const AdsManager::Done& done);
  // Shares the way out with a collected reward, so the exit callback runs in both cases.
  void OnAdCancel() { ExitScreen(); }
  void ExitScreen();

  IScreenEntityViewModel* GetViewModel() override { return &_viewModel; }
  Routine RepaintAsync() override;
  void HandleBackPressed(OnComplete onComplete) override;  // stays open
  void OnShow() override;
  void OnHide() override;

  static void Describe(FieldTable& table);

 private:
  static void OnOpened(const OnScreen& onOpened);
  void PresentReward();

  Ref<CollectionsProfileLevelUpAdsView> _view;

  CollectionsProfileLevelUpAdsViewModelHelper _viewModelHelper;
  CollectionsProfileLevelUpAdsViewModel _viewModel;
  // Emptied by ExitScreen just before it is called, and by OnHide once the screen is off the
  // stack.
  std::function<void()> _onExit;
};

}  // namespace zr
