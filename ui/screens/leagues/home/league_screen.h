#pragma once

#include <memory>
#include <string>
#include <vector>

#include "race/session/definitions/race_event.h"
#include "ui/framework/screens/base_screen.h"

namespace zr::schema {
struct TLeagueStatusResponse;
}

namespace zr {

class Button;
class CarCardPartsView;
class CarRankView;
class Image;
class Label;
class LeagueScreenRewardItem;
class LeaguesScreenRoadReward;
class UICarClassIcon;
class UICarSlot;
class UIRaceGoal;
class UIStarsView;

// Where league races start: the player's league, the way to the next milestone of the trophy road, the car, the party
// and what a race may bring. It waits for the game server's status of the league before it offers a race.
class LeagueScreenV4 : public SimpleScreen<LeagueScreenV4> {
 public:
  // The one way into a league race: the tutorial's, an online one, or one against bots.
  static void GoToMatch(bool group);

  static bool IsOnlineLeaguesEnabled();
  static bool HasNewLootbox();  // a league race has just given one
  static void SetHasNewLootbox(bool hasNew);
  static void ForgetPlayer();  // another account follows

  // Switches off every button below `root` but those excepted, until they are unlocked or the screen is hidden.
  void LockButtons(SceneObject& root, const std::vector<Ref<Button>>& except);
  void UnlockButtons();

  void Repaint(const schema::TLeagueStatusResponse& leagueStatus);
  void OnClickRace();
  void OpenLeaderboard();
  void GotoTrophyRoad();
  void ChangeCar();

  using SimpleScreen::OnShow;
  void OnShow() override { LootboxUpdate(); }
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  static bool IsTutorialLeague();

  // --- waiting for the status ---
  void StartWaitingForStatusUpdate();
  void StopWaitingForStatusUpdate();
  Routine WaitForStatusUpdate();

  // --- painting ---
  void RepaintTutorial();
  void RepaintLeague(const std::string& name, bool isKnown);
  void RepaintProgressBar();
  void SetNameAndDescription();
  void FollowRotation();
  void RepaintCurrentPlayerInfo();
  void RepaintRewards();
  static std::vector<std::string> GetSortedBoxes();
  static void CheckAndShowPromotionPopup();

  void LootboxUpdate();
  Routine ShowNewLootbox();
  void CheckInstantBoxesAfter(float seconds);
  void CheckAndStartRace();

  // --- settings ---
  Ref<Label> leagueName, trophiesCollected, playerName, cups;
  Ref<Image> leagueLogo, _progressBar;
  Ref<UIRaceGoal> raceGoal;
  Ref<Button> playBtn, leaderboardBtn, gotoTrophyRoadBtn, changeCarButton;
  Ref<SceneObject> noLeagueLabel, _buttonFrameTutorial;
  std::vector<Ref<LeagueScreenRewardItem>> possibleRewards;
  Ref<LeaguesScreenRoadReward> _nextReward;
  Ref<SceneObject> _lootboxButton;  // the garage's widget of the boxes; may be missing
  Ref<UICarSlot> playerCar;
  Ref<UIStarsView> playerCarStars;
  Ref<CarRankView> carRank;
  Ref<UICarClassIcon> carClass;
  Ref<CarCardPartsView> carUpgradeAvailable;
  float waitingForStatusUpdateTimeout = 15;  // seconds

  // --- state ---
  RaceEventPtr _race;  // whose goal is shown
  Routine waitingForStatusUpdateCoroutine;
  double _nextSeasonCheck = 0;  // game time before which an ended season asks for no further status
  Routine _coroutine;           // shows a new box, then looks for instant ones
  std::vector<Ref<Button>> lockedButtons;
};

}  // namespace zr
