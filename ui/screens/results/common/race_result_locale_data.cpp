/*
 * Builds the line that tells what the player achieved in a race, such as a position, a score, a
 * distance or a time. The goal types choose a text key and a value, which travel together as a
 * template and its filling until Text joins them. Events and daily challenges share one path, on
 * which an event may replace the template; campaign races go straight to the choice.
 */
#include "ui/screens/results/common/race_result_locale_data.h"

#include <cmath>

#include "foundation/localization/localization.h"
#include "foundation/localization/numbers.h"
#include "meta/campaign/active_campaign_race.h"
#include "meta/challenges/daily_challenge_table.h"
#include "meta/events/active_game_event.h"
#include "race/session/flow/race_end_utils.h"
#include "race/session/participants/player_context.h"
#include "race/session/scoring/race_stats.h"
#include "schema/types/events.h"
#include "ui/framework/rewards/rich_text.h"

namespace zr {

template struct Registered<RaceResultLocaleData>;

std::string RaceResultLocaleData::GoalResultTextData::Text() const { return Format(textTemplate, value); }

RaceResultLocaleData::GoalResultTextData RaceResultLocaleData::GetGoalDataResultTextData(
    schema::UniqueEvent uniqueEvent, schema::TRaceGoalType mainGoal, const std::vector<int32_t>& scoreMask,
    schema::TRaceGoalType firstGoal, bool localize, bool usePlayer, bool colored,
    const std::string& haveValue) const {
  using enum schema::TRaceGoalType;
  // Without the player the values read from the race become 0, and no player has to exist;
  // haveValue is used as the caller gave it.
  const Participant* player = usePlayer ? &PlayerContext::Player() : nullptr;
  const auto count = [player](RaceStatsType type) {
    return std::to_string(player ? RaceStats::GetCountByAllCars(player->id, type) : 0);
  };
  // The postfix is appended to the text, so it carries the placeholder for texts that have none of
  // their own. Only the value is coloured, not the text around it.
  const auto line = [=](const std::string& key, bool isOverridable, const std::string& value,
                        const char* postfix = "") {
    return GoalResultTextData{(localize ? Localize(key) : key) + LocalizeNumber(postfix), isOverridable,
                              colored ? UIColor::GetColoredString(value, UIColor::LightBlue) : value};
  };

  switch (mainGoal) {
    case FinishFirst:
    case FinishTopNth:
    case RaceCup: return line(_positionText, true, std::to_string(player ? player->positionOnFinish : 0));
    case ScoreTrial:
      // These two events count coins instead of the score, and their text can't be replaced by the
      // event's template.
      if (uniqueEvent == schema::UniqueEvent::Halloween2019 ||
          uniqueEvent == schema::UniqueEvent::NewYear2019)
        return line(_pumpkinText, false, count(RaceStatsType::Coin));
      return line(_collectedText, true, count(RaceStatsType::Score));
    case CustomizableScoreTrial:
      // Only a mask of exactly one 0 means tokens; an empty mask or a longer one gets the combined
      // text.
      if (scoreMask == std::vector<int32_t>{0}) return line(_collectedTokensText, true, haveValue);
      return line(_collectedCombinedText, false, haveValue);
    default:
      // For the other main goals the type of the first goal decides.
      if (firstGoal == GateTimeCup_Single)
        return line(_raceDistanceText, false,
                    std::to_string(ToInt(std::floor(player ? player->coveredDistancePercent : 0))), " {0}%");
      // The hits on a boss are counted, too, but are no statistic.
      if (firstGoal == BossTrial || RaceEndUtils::RaceEndTypeToStat(firstGoal) != RaceStatsType::Unknown) {
        // This goal serves only to look up the text that belongs to its type; the amount comes
        // from haveValue.
        RaceGoal counted;
        counted.type = firstGoal;
        return line(counted.Setting().screenLineHave, true, haveValue, ": {0}");
      }
      return line(_raceTime, true, FormatRaceTime(player ? player->stoppedTime : 0));
  }
}

// The event's main goal chooses the kind of line, while the first goal supplies the amount and
// decides where the main goal doesn't.
std::string RaceResultLocaleData::GetEventMainGoalText(const schema::TGameEventPrefab& event,
                                                       const RaceGoal& firstGoal, bool colored) const {
  GoalResultTextData data =
      GetGoalDataResultTextData(event.globalEvent, event.mainGoal, event.scoreMask, firstGoal.type, true,
                                true, colored, Format("{0}", firstGoal.Have()));
  // The event's template replaces the whole text including an appended postfix, so it needs its
  // own {0} for the value.
  if (data.isTemplateOverridable && !event.mainGoalDataResultTemplate.empty())
    data.textTemplate = Localize(event.mainGoalDataResultTemplate);
  return data.Text();
}

std::string RaceResultLocaleData::GetEventMainGoalText(const ActiveGameEvent& event, bool colored) const {
  // The event must have at least one goal; the first one counts.
  return GetEventMainGoalText(*event.EventPrefab(), event.Goals().at(0).raceGoal, colored);
}

std::string RaceResultLocaleData::GetDailyChallengeMainGoalText(const ActiveDailyChallengeRace& race,
                                                                bool colored) const {
  return GetEventMainGoalText(*race.gameEventPrefab, race.goals.at(0).raceGoal, colored);
}

// The key goal stands for both the main and the first goal. No event is involved, so neither the
// texts of special events nor a replaced template can occur.
std::string RaceResultLocaleData::GetCampaignMainGoalText(const ActiveCampaignRace& race,
                                                          bool colored) const {
  const RaceGoal& goal = race.GetKeyGoal().raceGoal;
  return GetGoalDataResultTextData(schema::UniqueEvent::None, goal.type, race.ScoreMask(), goal.type, true,
                                   true, colored, Format("{0}", goal.Have()))
      .Text();
}

// These fields hold text keys, which are localized when a line is built.
void RaceResultLocaleData::Describe(FieldTable& table) {
  table.Field("statsText", &RaceResultLocaleData::_statsText);
  table.Field("showCarText", &RaceResultLocaleData::_showCarText);
  table.Field("pumpkinText", &RaceResultLocaleData::_pumpkinText);
  table.Field("collectedText", &RaceResultLocaleData::_collectedText);
  table.Field("collectedCombinedText", &RaceResultLocaleData::_collectedCombinedText);
  table.Field("collectedTokensText", &RaceResultLocaleData::_collectedTokensText);
  table.Field("positionText", &RaceResultLocaleData::_positionText);
  table.Field("raceTime", &RaceResultLocaleData::_raceTime);
  table.Field("raceDistanceText", &RaceResultLocaleData::_raceDistanceText);
}

}  // namespace zr
