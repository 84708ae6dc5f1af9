#pragma once

#include <vector>

#include "meta/events/active_game_event.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

namespace schema {
struct TGameEventPrefab;
struct TGameEventRaceGoal;
}  // namespace schema
class ActiveGameEvent;
class Button;
class CarListCardView;
class EventDetailsLimits;
class EventDetailsTitle;
class EventImageBack;
class EventRewardItem;
class Label;
class OwnedCar;
class ToggleBase;

// One game event before its race: what it pays for goals, ranks and places, which cars it admits, and the way in. A deep
// link may hand the event over as its context; without any, the screen shows the championship.
class EventDetailsScreen : public SimpleScreen<EventDetailsScreen> {
 public:
  enum class FilterTypes { Solo, Rank, Position };

  static void Open(GameEventPtr event);  // none opens nothing
  static void OpenChampionshipEvent();

  static GameEventPtr& SelectedGameEvent();
  static bool& WaitForCarSelect();      // the car list or the entry popup is open for this screen
  static bool& NeedToShowOfferPopup();  // the player comes back from a race with goals still open

  static bool CanObtainReward(const ActiveGameEvent& event);  // in the current car
  static bool CarIsValidForGoal(const OwnedCar& car, const schema::TGameEventRaceGoal& goal);

  void StartRace();  // without further checks; ignored while a start is under way

  void OnEnabled() override;
  void OnShow() override;
  void OnFrame() override;
  void OnPop() override { ClearSelection(); }
  void HandleBackPressed(OnComplete onComplete) override;
  void OnDisabled() override;
  void OnDestroyed() override { ClearSelection(); }
  static void Describe(FieldTable& table);

 private:
  static void ClearSelection();
  std::vector<Ref<ToggleBase>> Tabs() const { return {_soloToggle, _rankToggle, _posToggle}; }
  void InitTabs(const schema::TGameEventPrefab& record);
  void OnTabToggled(bool isOn, const std::any& filter);

  void RepaintRewards();
  void RepaintSoloRewards(const GameEventPtr& event);
  void RepaintRankRewards(const ActiveGameEvent& event);
  void RepaintPositionRewards(const ActiveGameEvent& event);
  EventRewardItem& AddReward(Ref<EventRewardItem> prefab, Ref<SceneObject> holder);
  Routine RepaintCar();
  void RepaintTickets();

  static void ChooseCar();
  void OnRaceButton();
  Routine RecoverFromRefusal();

  // --- settings ---
  Ref<Button> _raceButton;
  Ref<Button> _offerButton;  // may be missing
  Ref<CarListCardView> _carItemV2;
  Ref<EventImageBack> _picture;
  Ref<EventDetailsTitle> _title;
  Ref<EventDetailsLimits> _limits;
  Ref<ToggleBase> _soloToggle, _rankToggle, _posToggle;
  Ref<EventRewardItem> _rewardSoloItemPrefab, _rewardRankItemPrefab, _rewardPositionItemPrefab;
  Ref<SceneObject> _rewardsSoloHolder, _rewardsRankHolder, _rewardsPositionHolder;
  std::vector<Ref<SceneObject>> _contentHolders;  // of the templates, hidden
  int _maxSpecificPlace = 3;                      // the last place that always has a reward of its own
  Ref<Label> _ticketsLabel;

  // --- state ---
  bool _isStartingRace = false;
  std::vector<Ref<EventRewardItem>> _rewards;
  FilterTypes _filter = FilterTypes::Solo;
  int _ticketsCount = 0;  // as last shown
  float _timer = 0;       // seconds since the last look at tickets and clock
};

// Warns that a race of the selected event can earn nothing more.
class EventNoRewardWarning : public SimpleScreen<EventNoRewardWarning> {
 public:
  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  Ref<Button> _nextBtn, _cancelBtn;
  std::vector<Ref<Button>> _closeBtns;
};

}  // namespace zr
