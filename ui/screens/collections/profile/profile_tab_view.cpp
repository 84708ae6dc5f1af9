/*
 * Shows the collector profile from a view model: the level and its progress, five bonus
 * categories, and one of two leaderboards. Init connects the taps to the caller's actions once,
 * and Repaint can then run as often as the model changes. Repaint sets the level and the bonuses
 * at once and then waits for the visible leaderboard to finish. Nothing from the model is kept
 * here, so what is shown depends on the last model passed in.
 */
#include "ui/screens/collections/profile/profile_tab_view.h"

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "ui/framework/lists/toggles.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/collections/profile/profile_shield_view.h"
#include "ui/widgets/display/ui_radial_diagram.h"

namespace zr {

template struct Registered<CollectionsProfileTabView>;

void CollectionsProfileTabView::Init(const Actions& actions) {
  // Later calls return here, so their actions are ignored. Without this, a second call would add
  // another listener to the tabs and one tap would switch the leaderboard twice.
  if (std::exchange(_initialized, true)) return;
  _leaderboradTabs->OnSelected.Add(
      this, [onSwitch = actions.onSwitchLeaderboard](int index, const std::any&) { onSwitch(index); });
  _friendsLeaderboard->Init(actions.onSelectItem);
  _worldLeaderboard->Init(actions.onSelectItem);
  UIHelper::SetAction(_addFriendsButton, this, actions.onAddFriends);
  UIHelper::SetAction(_levelUpButton, this, actions.onLevelUp);
  UIHelper::SetAction(_nextLevelButton, this, actions.onNextLevel);
}

// The model is passed by reference into a coroutine, so the caller must keep it alive until the
// routine has finished.
Routine CollectionsProfileTabView::Repaint(const ProfileTabViewModel& model) {
  _leaderboradTabs->Select(model.selectedLeaderboard);
  // Shown for exactly one row. An empty list hides it, as do two rows or more.
  _addFriendsHolder->SetActive(model.friends.size() == 1);
  RepaintLevel(model);
  RepaintBonuses(model);

  const bool showsFriends = model.selectedLeaderboard == 0;
  SetActiveSafe(_friendsLeaderboard, showsFriends);
  SetActiveSafe(_worldLeaderboard, !showsFriends);
  // Only the visible list is repainted. The hidden one keeps its old rows until a repaint selects
  // it.
  const Ref<CollectionsProfileLeaderboardView> list = showsFriends ? _friendsLeaderboard : _worldLeaderboard;
  co_await list->Repaint(showsFriends ? model.friends : model.world, model.selectedLeaderbordItem);
}

void CollectionsProfileTabView::RepaintLevel(const ProfileTabViewModel& model) {
  // With 80 of 100 points the progress is shown, with 120 of 100 the level-up. At the highest
  // level the goal is 0, which any non-negative score reaches, so hasNextLevel has to be tested
  // too.
  const bool canLevelUp =
      model.hasNextLevel && model.currentCollectorPoints >= model.nextLevelCollectorPoints;
  _playerLevelLabel->text = std::to_string(model.playerLevel);
  _levelupProgressHolder->SetActive(canLevelUp);
  _defaultProgressHolder->SetActive(!canLevelUp);
  // The button, label and bar below keep their old values while a level-up is offered. The next
  // repaint without one sets all three again.
  if (canLevelUp) return;
  const bool isHighest = model.nextLevelCollectorPoints == 0;
  SetActiveSafe(_nextLevelButton, !isHighest);
  _progressLabel->text = isHighest ? Localize(_highestLevelText)
                                   : CollectorPointsText(_progressText, model.currentCollectorPoints,
                                                         model.nextLevelCollectorPoints);
  _progressBarImage->fillAmount = model.levelProgress;
}

void CollectionsProfileTabView::RepaintBonuses(const ProfileTabViewModel& model) {
  // The position in this list decides which corner a category gets, and it differs from the order
  // of the shields below. With the default linear curve a share of 0.5 stays 0.5.
  _diagram->Set({GetDiagramValue(model.economyValue, model.economyMaxValue),
                 GetDiagramValue(model.speedValue, model.speedMaxValue),
                 GetDiagramValue(model.driftValue, model.driftMaxValue),
                 GetDiagramValue(model.nitroValue, model.nitroMaxValue),
                 GetDiagramValue(model.accelerationValue, model.accelerationMaxValue)});
  _economyShield->Repaint(BonusCategoryType::Economy, model.economyValue, model.economyMaxValue);
  _accelerationShield->Repaint(BonusCategoryType::Acceleration, model.accelerationValue,
                               model.accelerationMaxValue);
  _nitroShield->Repaint(BonusCategoryType::Nitro, model.nitroValue, model.nitroMaxValue);
  _driftShield->Repaint(BonusCategoryType::Drift, model.driftValue, model.driftMaxValue);
  _speedShield->Repaint(BonusCategoryType::Speed, model.speedValue, model.speedMaxValue);
}

void CollectionsProfileTabView::Describe(FieldTable& table) {
  using T = CollectionsProfileTabView;
  // The names are plain strings that the compiler can't check against the members, and this one
  // repeats the member's unusual spelling.
  table.Field("leaderboradTabs", &T::_leaderboradTabs).Field("friendsLeaderboard", &T::_friendsLeaderboard);
  table.Field("worldLeaderboard", &T::_worldLeaderboard).Field("economyShield", &T::_economyShield);
  table.Field("accelerationShield", &T::_accelerationShield).Field("nitroShield", &T::_nitroShield);
  table.Field("driftShield", &T::_driftShield).Field("speedShield", &T::_speedShield);
  table.Field("addFriendsHolder", &T::_addFriendsHolder).Field("addFriendsButton", &T::_addFriendsButton);
  table.Field("defaultProgressHolder", &T::_defaultProgressHolder);
  table.Field("levelupProgressHolder", &T::_levelupProgressHolder);
  table.Field("progressBarImage", &T::_progressBarImage).Field("progressLabel", &T::_progressLabel);
  table.Field("playerLevelLabel", &T::_playerLevelLabel).Field("progressText", &T::_progressText);
  table.Field("levelUpButton", &T::_levelUpButton).Field("nextLevelButton", &T::_nextLevelButton);
  table.Field("highestLevelText", &T::_highestLevelText);
  table.Field("diagram", &T::_diagram).Field("diagramScaleCurve", &T::_diagramScaleCurve);
}

}  // namespace zr
