/*
 * Fills the widgets of the weekly challenge screen and turns their events into the callbacks it
 * was given. Init binds the buttons and toggles and sets up the row pools, so it has to run before
 * Repaint. Repaint fills the parts common to all tabs, then the lists and panels of the selected
 * tab; a tap on a toggle goes out through the callback, and the screen answers with another
 * Repaint.
 */
#include "ui/screens/challenges/weekly/weekly_challenge_screen_view.h"

#include "foundation/localization/label_localizator.h"
#include "ui/framework/lists/pooled_rows.h"
#include "ui/framework/lists/toggles.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/widgets/reward_data/car_tiers.h"

namespace zr {

template struct Registered<WeeklyChallengeScreenView>;

void WeeklyChallengeScreenView::Init(Actions actions) {
  InitRace(actions.goToCars, actions.onCollectionBonucesCityInfo, actions.onRace, actions.onRaceLocked);
  if (_autoraceButton) UIHelper::SetAction(_autoraceButton, this, actions.onAutorace);
  _rentalView->Init(actions.onOffer);
  _rankRewardsView->Init(actions.onRankReward);
  // By then the shared widgets stand on the screen, and the help has to cover them too.
  constexpr float widgetsDelay = 1;  // seconds
  CoroutineStarter::InvokeAfterDelay(
      this, widgetsDelay, [this] { _infoPopoup->SetSiblingIndex(_infoPopoup->Parent()->ChildCount()); });

  // Init runs again whenever the screen is shown, while the pools and their rows are kept from the
  // first time.
  InitPoolOnce(_bestScoreViewPool, _bestScoreViewPrefab);
  InitPoolOnce(_pointsViewPool, _goalViewPrefab);
  InitPoolOnce(_instantRewardViewPool, _instantRewardViewPrefab);
  _onSwitchTab = std::move(actions.onSwitchTab);
  for (const TabData& tab : _tabs) {
    // The toggle hands this value back when it is tapped. It must hold exactly a TabTypes, or the
    // any_cast below throws.
    tab.toggle->ToggleData = tab.tabType;
    // Without this, a second Init would leave two handlers on the toggle and report each tap
    // twice.
    tab.toggle->OnToggle.RemoveAll();
    tab.toggle->OnToggle.Add(
        this, [this](bool, const std::any& data) { _onSwitchTab(std::any_cast<TabTypes>(data)); });
  }
}

void WeeklyChallengeScreenView::Repaint(const WeeklyChallengeViewModel& model) {
  // Started anew with each repaint, so that the analytics carry the present tickets and car and
  // not those of an earlier model.
  _analyticsContext.Reset();
  _analyticsContext.InitForWeeklyChallenge(model.enoughTickets, model.playerCarViewModel.isAvailable);
  RepaintRace(model, model.playerCarViewModel);
  SetActiveSafe(_tierLabel, model.tier != schema::CarTier::None);
  _tierLabel->SetText(TierNumber(model.tier));
  SetActiveSafe(_carBonusIcon, model.bonusForCar);
  for (const TabData& tab : _tabs) {
    tab.toggle->SetIsOn(tab.tabType == model.selectedTab);
    tab.holder->SetActive(tab.tabType == model.selectedTab);
  }
  RepaintSelectedTab(model);
}

// Rows of the other tabs keep their old content while their holders are off. That does no harm,
// since a change of tab repaints before they are seen.
void WeeklyChallengeScreenView::RepaintSelectedTab(const WeeklyChallengeViewModel& model) {
  switch (model.selectedTab) {
    case TabTypes::Points:
      // Rows go under the parent of their prefab, so the prefab's place in the layout decides
      // where the list appears.
      RepaintRows(_pointsViewPool, _goalViewPrefab->Object().Parent(), model.scoreModels);
      return _rentalView->Repaint(model.carsPanel);
    case TabTypes::Rewards:
      return RepaintRows(_instantRewardViewPool, _instantRewardViewPrefab->Object().Parent(),
                         model.instantRewardsModels);
    case TabTypes::BestScore:
      RepaintRows(_bestScoreViewPool, _bestScoreViewPrefab->Object().Parent(), model.bestScoreModels);
      return _rankRewardsView->Repaint(model.rankReward);
  }
}

void WeeklyChallengeScreenView::TabData::Describe(FieldTable& table) {
  table.Field("tabType", &TabData::tabType)
      .Field("toggle", &TabData::toggle)
      .Field("holder", &TabData::holder);
}

void WeeklyChallengeScreenView::Describe(FieldTable& table) {
  using T = WeeklyChallengeScreenView;
  ChallengeView::Describe(table);
  table.Field("tierLabel", &T::_tierLabel)
      .Field("carBonusIcon", &T::_carBonusIcon)
      .Field("infoPopoup", &T::_infoPopoup);
  table.Field("autoraceButton", &T::_autoraceButton, "none")
      .Field("bestScoreViewPrefab", &T::_bestScoreViewPrefab);
  table.Field("goalViewPrefab", &T::_goalViewPrefab)
      .Field("instantRewardViewPrefab", &T::_instantRewardViewPrefab);
  table.Field("rankRewardsView", &T::_rankRewardsView)
      .Field("rentalView", &T::_rentalView)
      .Field("tabs", &T::_tabs);
}

}  // namespace zr
