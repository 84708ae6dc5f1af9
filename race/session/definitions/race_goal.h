#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "foundation/settings/race_settings.h"

namespace zr {

struct InternalCarLimitation;

// What the player has to achieve in a race. Every race definition has one main goal; campaign races, events and
// challenges add reward goals with their own thresholds. A goal reads the local player's progress live from the race,
// tells whether it is reached, and composes the texts of the entry screens, the HUD and the result screens. What differs
// between the goal types stands in one table in race_goal.cpp.
class RaceGoal {
 public:
  using Type = schema::TRaceGoalType;
  enum class ScoringType {
    Unknown,
    CollectedPoints,
    DestructedCars,
    Broken,
    FinishFirst,
    FinishTopNth,
    Drift,
    Air,
    Nitro,
    Time,
    Volume,
    HiddenObject,
    Speed
  };
  struct ScreenLine {
    std::string label;  // a key of the language tables
    std::string value;
  };

  Type type = Type::FinishFirst;
  float need = 1;               // a count, points, a position or seconds
  bool showLeaderboard = true;  // false for reward goals
  std::vector<int> scoreMask;   // the RaceStatsType values that count for a CustomizableScoreTrial
  // Replace those of the settings unless empty.
  std::string customObjectiveTemplate, customObjectiveTemplateTimed;

  static RaceGoal CreateEventRaceGoal(Type type, float need, bool showLeaderboard, std::vector<int> scoreMask,
                                      std::string objectiveTemplate = {},
                                      std::string objectiveTemplateTimed = {});
  static RaceGoal CreateEventRaceRewardGoal(Type type, float need, std::vector<int> scoreMask,
                                            std::string objectiveTemplate = {},
                                            std::string objectiveTemplateTimed = {});
  static RaceGoal CreateEventRaceGeneralGoal(Type type, std::vector<int> scoreMask);
  // The goal to race for: a copy without the car limitation and without an unused score mask.
  RaceGoal Impl() const;

  // --- its kind ---
  ScoringType Scoring() const;
  bool IsMultiplayer() const;
  bool IsTeamRace() const;

  // --- progress; Have throws std::logic_error for the type None ---
  float Have() const;
  bool IsReached() const;

  // --- which cars count ---
  void SetCarLimitation(std::shared_ptr<const InternalCarLimitation> limitation) {
    _carLimitation = std::move(limitation);
  }
  bool IsCarMatch(schema::CarBaseId car) const;

  // --- texts in the player's language ---
  std::string GoalName() const;
  std::string GoalText() const;
  std::string ObjectiveText() const;
  std::string ObjectiveTextTimed(float timeLimitSeconds) const;
  std::string ObjectiveTextCombined() const;
  std::string HudText() const;          // empty for goals without a counter
  std::string ProgressNumbers() const;  // "2/5"; empty likewise
  static std::string GetMinutesSecondsText(float seconds);

  // --- keys of the language tables ---
  std::optional<ScreenLine> WinScreenLineHave() const;
  std::optional<ScreenLine> WinScreenLineNeed() const;
  static const std::string& WinText();
  static const std::string& LoseText();
  static const std::string& TypeToText(Type type);
  const RaceGoalSetting::GoalData& Setting() const;

  static void Describe(FieldTable& table);

 private:
  std::string Compose(const std::string& pattern, std::string_view timeLimit = {}) const;
  bool HasCarLimitation() const;

  std::shared_ptr<const InternalCarLimitation> _carLimitation;
};

// A race time as the result screens show it: 83.456 seconds read "1:23.456". Hours are not shown.
std::string FormatRaceTime(float seconds);

}  // namespace zr
