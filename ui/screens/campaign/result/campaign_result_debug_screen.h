/*
 * Declares a results screen that holds its labels, its text templates and the race being shown.
 * RepaintAsync does the painting and is the one place that sets _race; the private helpers it
 * calls fill in parts of the text.
 */
#pragma once

#include <memory>
#include <string>

#include "server/rules/currencies.h"
#include "ui/screens/results/common/race_result_screen.h"

namespace zr::schema {
// A forward declaration is enough, as this header handles the response only by reference.
struct TCampaignRaceResultResponse;
}

namespace zr {

class ActiveCampaignRace;
class Button;
class Label;

// For developers: the game server's answer to the last campaign race, as plain text.
class CampaignResultDebugScreen : public RaceResultScreen<CampaignResultDebugScreen> {
 public:
  static void Open() { OpenAsync(); }

  void Next();
  void Restart();
  std::string RaceTimeText(float seconds) const;

  // The completion is moved on to Close, which leaves the caller's function empty.
  void HandleBackPressed(OnComplete onComplete) override { Close(true, std::move(onComplete)); }
  void OnEnabled() override;
  void OnDisabled() override;
  Routine RepaintAsync() override;
  static void Describe(FieldTable& table);

 private:
  using Response = schema::TCampaignRaceResultResponse;

  // The back key takes the same way out as HandleBackPressed, with no completion to call.
  void OnBackKey() override { HandleBackPressed({}); }
  void RepaintStars(const Response& response);
  void RepaintGoal(Label& goal, const std::string& goalTemplate, bool isReached, Label& rewards,
                   const std::string& rewardsTemplate, const ItemList& items) const;
  std::string RewardsText(const ItemList& rewards) const;

  // --- settings ---
  Ref<Button> _button, _buttonRestart;
  Ref<Label> _titleLabel, _raceTimeLabel, _starsGoalLabel, _starsRewards, _hiddenGoalLabel, _hiddenRewards,
      _tricksGoalLabel, _tricksRewards, _additionalGoal, _additionalRewards;
  Ref<SceneObject> _mainRaceBlock, _additionalRaceBlock;

  // In these defaults {0}, {1} and {2} are filled by Format. The texts for rewards have no slot,
  // because the list is appended to them.
  std::string _noStarsText = "Stars: No stars received", _starsReceivedTemplate = "Stars received: {0}";
  std::string _starRewardsText = "Rewards for stars: ";
  std::string _noneText = "None", _completeText = "Complete", _notCompleteText = "Not complete";
  std::string _raceTimeTextTemplate = "RaceTime: {0}:{1}.{2}";
  std::string _hiddenObjectGoalTemplate = "Hidden object goal: {0}";
  std::string _hiddenObjectRewardsTemplate = "Rewards for hidden goal: ";
  std::string _tricksGoalTemplate = "Tricks goal: {0}", _tricksRewardsTemplate = "Rewards for tricks: ";
  std::string _additionalRaceGoalTemplate = "Goal: {0}", _additionalRaceRewardsTemplate = "Rewards: ";
  std::string _raceCompletedText = "RACE COMPLETED", _raceFailedText = "RACE FAILED";

  // Shared ownership keeps the race, and the response read from it, alive while this screen refers
  // to it.
  std::shared_ptr<ActiveCampaignRace> _race;
};

}  // namespace zr
