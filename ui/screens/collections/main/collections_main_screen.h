#pragma once

#include <functional>
#include <memory>
#include <string>

#include "ui/framework/screens/base_screen.h"
#include "ui/screens/collections/achievements/achievement_tabs.h"
#include "ui/screens/collections/cars/zr_tab.h"
#include "ui/screens/collections/profile/profile_tab.h"
#include "ui/screens/collections/skins/skins_tab.h"
#include "ui/screens/collections/upgrade_sets/upgrade_tab.h"

namespace zr {

class CollectionsMainScreenView;
struct ClaimCallbacks;

// The player's collections on seven tabs. Each kind of tab is a class that keeps its selection, fills its part of the
// view model and answers its taps; this screen runs the repaints and the claims for all of them.
//
// A claim goes like this:
// 1. BeginClaim takes the lock and the input.
// 2. The game server confirms, and the tapped item plays its effect.
// 3. The lock is released and a popup shows the bonus. A failure skips this and the effect.
// 4. A repaint gives the input back.
class CollectionsMainScreen : public SimpleScreen<CollectionsMainScreen>, public IMultiFrameScreen {
 public:
  using OnScreen = std::function<void(CollectionsMainScreen&)>;

  static void Open(OnScreen onComplete = {}) { Open(CollectorScreenTabs::Profile, std::move(onComplete)); }
  static void Open(CollectorScreenTabs tab, OnScreen onComplete);
  static void OpenZRTab(schema::CarBaseId car);
  static void OpenSkinTab(schema::CarBaseId skin);
  static void OpenUpgradeTab(const std::string& setId, schema::CarModel model, bool showInfo);
  static void OpenAchievementTab(const std::string& achievementId);

  static CollectorScreenTabs CurrentTab();
  std::string CurrentTabName() const override;
  static bool IsTutorial();  // the collections' lesson runs
  static void SetIsTutorial(bool runs);

  // --- for the tabs ---
  CollectionsMainScreenView& View() const { return *_view; }
  const std::shared_ptr<CollectionsMainScreenViewModel>& CurrentViewModel() const {
    return _currentViewModel;
  }
  void Repaint();  // from a new view model
  void UpdateDescription();
  void RepaintCurrentModel() { RepaintCurrentDescription(); }
  void RepaintCurrentDescription(OnComplete onComplete = {});
  Routine RepaintCurrentDescriptionAsync(OnComplete onComplete);
  Routine RepaintAndUpdateLeaderboard();
  OnComplete RepaintLater();  // for callbacks that may outlive the screen

  // --- claims ---
  using OpenPopup = std::function<void(OnComplete onClose)>;
  bool IsClaimingReward() const { return _isClaimingReward; }
  void SetIsClaimingReward(bool claiming) { _isClaimingReward = claiming; }
  void BeginClaim();
  ClaimCallbacks WhenClaimed(OnComplete onSuccess);  // a failure ends the claim and repaints
  // Both of these, for a claim that brings up the wait popup when it takes long.
  void ClaimBehindWaitPopup(const std::function<void(ClaimCallbacks)>& claim, OnComplete onSuccess);
  void FinishClaim(Ref<IActionWithCallback> effect, OpenPopup openPopup);  // `effect` may be null

  Routine RepaintAsync() override;
  void OnBecameTopAfterPop() override { Repaint(); }
  void OnDisabled() override;

  static void Describe(FieldTable& table);

 private:
  static void OnOpened(const OnScreen& onComplete);
  static void RemoveScreensFromStackOnOpened();

  void InitTabViews();
  Routine RepaintCoroutine();
  Routine RepaintCurrentModelCoroutine();
  void SetCollectionNotifications(CollectionsMainScreenViewModel& model) const;
  static void SetCollectionNotificationsCount(CollectionsMainScreenViewModel& model);
  void OnTabSelected(int index);
  void OnRepaintStart();
  void OnRepaintComplete();

  // --- settings ---
  Ref<CollectionsMainScreenView> _view;
  std::vector<SectionsLocalizationItem> _sectionsLocalization;
  std::vector<SubSectionsLocalizationItem> _subSectionsLocalization;

  // --- state ---
  CollectionsProfileTab _profileTab{*this};
  CollectionsZRTab _zrTab{*this};
  CollectionsSkinsTab _skinsTab{*this};
  CollectionsUpgradeTab _upgradeTab{*this};
  CollectionsAchievementTabs _achievementTabs{*this, _sectionsLocalization, _subSectionsLocalization};
  std::shared_ptr<CollectionsMainScreenViewModel>
      _currentViewModel;  // routines keep the one that they began with
  bool _isClaimingReward = false;
};

}  // namespace zr
