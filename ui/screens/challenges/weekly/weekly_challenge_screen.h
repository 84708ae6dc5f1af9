#pragma once

#include <memory>
#include <string>

#include "ui/screens/challenges/weekly/weekly_challenge_view_model.h"

namespace zr {

class WeeklyChallengeScreenView;

// Today's race of the weekly challenge, with three tabs: its goals, the rewards for the day's points, and the week's
// scores.
class WeeklyChallengeScreen : public SimpleScreen<WeeklyChallengeScreen>, public IMultiFrameScreen {
 public:
  using TabTypes = WeeklyChallengeViewModel::TabTypes;

  static void Open();
  // From a change of cars, or the checks before a race, until this screen is shown again.
  static bool WaitForCarSelect();

  std::string CurrentTabName() const override;
  bool CurrentTabIsInstantRewards() const { return _selectedTab == TabTypes::Rewards; }
  bool CurrentTabIsWeeklyScore() const { return _selectedTab == TabTypes::BestScore; }

  using SimpleScreen::OnShow;
  void OnShow(bool backNavigation) override;
  Routine RepaintAsync() override;
  IScreenEntityViewModel* GetViewModel() override;
  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  static void SetWaitForCarSelect(bool waits);
  void GoToCars(bool toWorkshop) const;
  void OnSwitchTab(TabTypes tab);
  void OnRace();
  static void OnAutorace() {}  // the weekly challenge has to be driven
  void OnRaceLocked() const;
  static void OnOffer(const std::string& offerId);
  static void OnRankReward();
  void OnCollectionBonucesCityInfo() const;
  void OnUpdateChallengeState() { StartRepaintAsync(); }

  // --- settings ---
  Ref<WeeklyChallengeScreenView> _view;
  std::shared_ptr<WeeklyChallengeScreenLocalization> _localization;

  // --- state ---
  WeeklyChallengeViewModelHelper _viewModelHelper;
  WeeklyChallengeViewModel _viewModel;
  TabTypes _selectedTab = TabTypes::Points;
  WeeklyChallengeScreenModel _model;
  RaceClickGuard _raceClicks;
};

}  // namespace zr
