#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "foundation/settings/race_settings.h"
#include "meta/lootboxes/lootbox_status.h"
#include "ui/screens/race_entry/animated_popup.h"

namespace zr {

class ActiveCampaignRace;
class ActiveGameEvent;
class Button;
class CarRankView;
class Image;
class Label;
class OwnedCar;
class UICarClassIcon;
class UICarSlot;
class UIStarsView;
struct ActiveDailyChallengeRace;
struct CarListCardDesc;

// The player's car against the rank that a race recommends.
class BeforeRacePopupLowRankView : public Component {
 public:
  void Repaint(const CarListCardDesc& carDesc);
  void RepaintCarIcon(schema::CarBaseId carBaseId);
  void RepaintCarRank(int rank, int recommendedRank, RankDeltaSettings::RaceType raceType);
  static void Describe(FieldTable& table);

 private:
  Ref<UICarSlot> _uiCarSlot;
  Ref<CarRankView> _carRankView;
  Ref<Label> _recommendedCarRankLabel;
  Ref<UIStarsView> _starsView;
  Ref<UICarClassIcon> _carCarClassView;
  Ref<SceneObject> _levelUpArrow;
};

// Points out what the player should see to before a race: a box, a slot, a weak car or an upgrade. It only advises: the
// race can be started from it, and once it has shown, races start without a check for five minutes.
class BeforeRacePopup : public AnimatedPopup<BeforeRacePopup> {
 public:
  using Action = std::function<void()>;
  using Lootbox = LootboxStatus::Status;

  static constexpr std::chrono::minutes failedCheckTimeoutTimeSpan{5};

  // --- the checks: before_race_checks.cpp. `onRace` runs at most once: now, or when the player chooses to race. ---
  static void CheckLeagueRace(Action onRace);
  static void CheckEventRace(Action onRace);
  static void CheckCampaignRace(const ActiveCampaignRace& campaignRace, Action onRace);
  static void CheckDailyChallengeRace(const ActiveDailyChallengeRace& dailyChallengeRace, Action onRace);
  static void CheckWeeklyChallengeRace(const ActiveGameEvent& weeklyChallengeRace, Action onRace);

  // --- its states; each opens the popup ---
  void OpenBoxReady(const Lootbox& lootbox, Action onRace);
  void OpenNoEmptySlots(Action onRace);  // needs a box that costs something to open
  void OpenNewBoxIdx(const Lootbox& lootbox, Action onRace);
  void OpenNoBoxes(Action onRace);
  void OpenLowRank(const CarListCardDesc& carDesc, Action onRace);
  void OpenUpgrade(const OwnedCar& car, Action onRace);

  // --- what the buttons do ---
  void OnRace(Action onRace);
  void OnCancel();
  void GoToBoxes();
  void GoToLeagues();
  void CarUpgrade(schema::CarBaseId car);
  void OpenLootbox(const Lootbox& lootbox, int lootboxIdx);

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  // Each check is true when it has found nothing, and false when it has opened the popup.
  static void CheckRace(const std::function<bool()>& checkFunc, const Action& onRace,
                        bool isPrizeAtStake = false);
  static void CheckRankedRace(RankDeltaSettings::RaceType raceType, int recommendedRank,
                              schema::CarClass classFilter, const Action& onRace);
  static bool IsCheckAllowed(DateTime now, bool isPrizeAtStake);
  static bool CheckReadyLootbox(const Action& onRace);
  static bool CheckAnyLootboxSlotEmpty(const Action& onRace);
  static bool CheckNewLootbox(const Action& onRace);
  static bool CheckAllLootboxSlotEmpty(const Action& onRace);
  static bool CheckLowRankCar(RankDeltaSettings::RaceType raceType, int recommendedRank,
                              schema::CarClass classFilter, const Action& onRace);
  static bool CheckUpgradeCar(const Action& onRace);

  void OpenWith(Action onRace, const std::string& firstText, Action firstAction);
  void SetupButton(Button& button, const std::string& text, Action action);
  void SetupLootboxIcon(const std::string& iconId);
  void SetupLootboxIcon(const Lootbox& lootbox);
  void SetupCarIcon(const OwnedCar& car);
  void SetupCarLowRankView(const CarListCardDesc& carDesc);
  void ShowPicture(const Component& picture);
  void SetupTitleAndMessage(const std::string& title, const std::string& message);
  void SetupPrice(int cost);

  Ref<Label> _title, _text, _priceLabel;
  Ref<Image> _carIcon, _lootboxIcon;
  Ref<BeforeRacePopupLowRankView> _carLowRankView;
  Ref<Button> _firstBtn, _secondBtn, _raceBtn;
  std::vector<Ref<Button>> _closeBtns;
  std::string _openStr = "OPEN NOW", _boxesStr = "BOXES", _upgradeCarStr = "UPGRADE",
              _leaguesText = "LEAGUES", _cancelStr = "CANCEL";
  // In a message, {0} is the name of the box or the car.
  std::string _titleNoEmptySlots = "No free slots",
              _messageNoEmptySlots = "There is no room for another box. Open your {0} now to free a slot!";
  std::string _titleUnlockingBox = "Unlock a box",
              _messageUnlockingBox = "Start unlocking your {0}, and its timer runs while you race.";
  std::string _titleBoxReady = "Box ready!", _messageBoxReady = "Your {0} is ready to be opened.";
  std::string _titleLowRankCar = "Tough race ahead",
              _messageLowRankCar = "Your {0} is far below the rank that this race recommends.";
  std::string _titleUpgardeCar = "Upgrade ready",
              _messageUpgardeCar = "You have all it takes to make your {0} faster.";
  std::string _titleNoBoxes = "No boxes",
              _messageNoBoxes = "Your slots are empty. Win boxes in league races!";
  std::string _priceText = "<sprite=\"Atlas_for_tags\" name=\"gold_currency\"> <color={1}>{0}</color>";
};

}  // namespace zr
