#pragma once

#include <string>
#include <vector>

#include "platform/content/resources.h"
#include "schema/enumerations/common.h"
#include "schema/enumerations/events.h"

namespace zr {

namespace schema {
struct TGameEventPrefab;
}

class ActiveCampaignRace;
class ActiveGameEvent;
class RaceGoal;
struct ActiveDailyChallengeRace;

// Turns the main goal of a finished race into one line of its result: a position, a count, a distance or a time. The
// game's own is content/ui/results/race_result_texts.json.
class RaceResultLocaleData : public Asset {
 public:
  struct GoalResultTextData {
    std::string textTemplate;            // {0} is the value
    bool isTemplateOverridable = false;  // by the one that an event's record names
    std::string value;

    std::string Text() const;
  };

  const std::string& StatsText() const { return _statsText; }
  const std::string& ShowCarText() const { return _showCarText; }

  // Without `usePlayer`, whatever would be read from the local player is 0.
  GoalResultTextData GetGoalDataResultTextData(schema::UniqueEvent uniqueEvent,
                                               schema::TRaceGoalType mainGoal,
                                               const std::vector<int32_t>& scoreMask,
                                               schema::TRaceGoalType firstGoal, bool localize, bool usePlayer,
                                               bool colored, const std::string& haveValue) const;
  std::string GetEventMainGoalText(const ActiveGameEvent& event, bool colored) const;
  std::string GetEventMainGoalText(const schema::TGameEventPrefab& event, const RaceGoal& firstGoal,
                                   bool colored) const;
  std::string GetDailyChallengeMainGoalText(const ActiveDailyChallengeRace& race, bool colored) const;
  std::string GetCampaignMainGoalText(const ActiveCampaignRace& race, bool colored) const;

  static void Describe(FieldTable& table);

 private:
  std::string _statsText = "STATS", _showCarText = "SHOW CAR";
  std::string _pumpkinText, _collectedText, _collectedCombinedText, _collectedTokensText, _positionText,
      _raceTime;
  std::string _raceDistanceText;  // a caption, without {0}
};

}  // namespace zr
