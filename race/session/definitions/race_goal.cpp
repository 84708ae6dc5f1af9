/*
 * Measures how far the local player is with a race goal, decides whether that is enough, and words
 * the goal for the HUD and the result screens. The table in KindOf ties a goal type to its
 * scoring, its measuring function and its traits, and Have, IsReached and the progress texts are
 * driven by it. The measuring functions read the running race through the player context, the
 * statistics and the end controller, so the same goal can give another answer a moment later.
 * Templates come from the gameplay settings and pass through Compose, which translates them and
 * fills in the numbers.
 */
#include "race/session/definitions/race_goal.h"

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "foundation/localization/numbers.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/score_settings.h"
#include "foundation/text/text.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/scoring/race_score_manager.h"
#include "race/session/scoring/race_stats.h"
#include "race/session/standings/race_leader_board.h"
#include "race/traps/bosses/boss_nyc_controller.h"
#include "server/cars/car_limitations.h"

namespace zr {
namespace {

using GoalType = schema::TRaceGoalType;
using GoalScoring = RaceGoal::ScoringType;

// --- ways to measure the local player's progress ---

bool IsModeRace() {
  using enum schema::TRaceMode;
  // Decides in three places: whether a single gate race shows percent or place, whether the
  // player's own stopping time counts, and where the limit of a time trial comes from.
  const schema::TRaceMode mode = RaceEndController::CurrentMode();
  return mode == Event || mode == Campaign || mode == DailyChallenge;
}

// An instantiation per statistic gives a plain function that fits the `have` column of the table.
// The goal parameter is there for that signature alone.
template <RaceStatsType stat>
float CountOf(const RaceGoal&) {
  return static_cast<float>(RaceStats::GetCountByAllCars(PlayerContext::PlayerId(), stat));
}

template <RaceStatsType stat>
float ValueOf(const RaceGoal&) {
  return static_cast<float>(RaceStats::GetValueByAllCars(PlayerContext::PlayerId(), stat));
}

// IsReached compares a row's function with the address of this one to learn that a lower number is
// better. A wrapper around it in the table would lose that rule.
float FinishingPosition(const RaceGoal&) {
  return static_cast<float>(PlayerContext::Player().positionOnFinish);
}

// Gives 0 without a leader board or while the player has no position on it. Rounding down keeps
// 99.9 percent at 99, so 100 is not shown early.
float PercentCovered(const RaceGoal&) {
  const Ref<RaceLeaderBoard> board = RaceLeaderBoard::Current();
  const Participant& player = PlayerContext::Player();
  return board && board->GetPosition(player) > 0 ? std::floor(board->GetTotalDistancePercent(player)) : 0;
}

float PercentOrPosition(const RaceGoal& goal) {
  return IsModeRace() ? PercentCovered(goal) : FinishingPosition(goal);
}

// A race that was abandoned has no time.
float SecondsDriven(const RaceGoal&) {
  // A time trial wants a time above 0, so this also keeps an abandoned race from winning it.
  if (RaceEndController::IsAbandoned()) return 0;
  const float stopped = PlayerContext::Player().stoppedTime;
  // In these modes the player's own stopping time counts once there is one; until then, and in the
  // other modes, it is the race clock.
  return IsModeRace() && stopped != 0 ? stopped : RaceEndController::RaceTime();
}

// Abandoning the race is no way to stay whole.
float TimesDestroyed(const RaceGoal& goal) {
  // One is enough to spoil the goal, as TakedownAvoid is reached at exactly 0.
  return CountOf<RaceStatsType::Destroyed>(goal) + (RaceEndController::IsAbandoned() ? 1 : 0);
}

float SecondsInTheAir(const RaceGoal& goal) {
  const float multiplier = GameplaySettings::Score().GetScoreStatData(RaceStatsType::JumpDuration).multiplier;
  // The count is in score units and is converted back to seconds: 600 with a multiplier of 2 gives
  // 600 * 0.01 / 2 = 3. A multiplier of 0 would divide by zero.
  return multiplier == 0 ? 0 : CountOf<RaceStatsType::JumpDuration>(goal) * 0.01f / multiplier;
}

float AggregatedScore(const RaceGoal&) {
  return static_cast<float>(RaceScoreManager::AggregateStats(PlayerContext::PlayerId()));
}

float MaskedScore(const RaceGoal& goal) {
  // The goal keeps its mask as plain numbers, which are turned back into statistics here. Goals
  // from the factories carry a mask only when their type is CustomizableScoreTrial.
  std::vector<RaceStatsType> mask;
  for (const int stat : goal.scoreMask) mask.push_back(static_cast<RaceStatsType>(stat));
  return static_cast<float>(RaceScoreManager::AggregateStats(PlayerContext::PlayerId(), mask));
}

float BossHits(const RaceGoal&) {
  const Ref<BossNYCController> encounter = BossNYCController::Instance();
  // Without a boss in the race there are no hits.
  return encounter ? static_cast<float>(encounter->GetCurrentHits()) : 0;
}

// Lies below a need of 0 or more, so such a goal is not reached by measuring.
float NoProgress(const RaceGoal&) { return -1; }

// --- the goal types ---

struct GoalKind {
  // The traits are combined with |, so a new one needs a bit of its own.
  enum Trait { Plain = 0, Counter = 1, Multiplayer = 2, Teams = 4 };  // a Counter shows "have/need"
  GoalType type;
  GoalScoring scoring;
  // Null for the row None, where Have throws.
  float (*have)(const RaceGoal&);
  int traits;
};

// A new goal type needs a row here to get a scoring and a way to be measured. The table is static,
// so the returned reference stays valid after the call.
const GoalKind& KindOf(GoalType type) {
  using enum GoalKind::Trait;
  using Stat = RaceStatsType;
  // clang-format off
  static constexpr GoalKind kinds[] = {
    {GoalType::None,                    GoalScoring::Unknown,         nullptr,                               Plain},
    {GoalType::FinishFirst,             GoalScoring::FinishFirst,     FinishingPosition,                     Plain},
    {GoalType::FinishTopNth,            GoalScoring::FinishTopNth,    FinishingPosition,                     Plain},
    {GoalType::TimeTrial,               GoalScoring::Time,            SecondsDriven,                         Plain},
    {GoalType::TakedownTrial,           GoalScoring::DestructedCars,  CountOf<Stat::DestroyCar>,             Counter},
    {GoalType::DriftTrial,              GoalScoring::Drift,           CountOf<Stat::DriftScore>,             Counter},
    {GoalType::NitroFlash,              GoalScoring::Nitro,           CountOf<Stat::NitroFlash>,             Counter},
    {GoalType::NitroTriple,             GoalScoring::Nitro,           CountOf<Stat::TripleNitro>,            Counter},
    {GoalType::AirTrial,                GoalScoring::Air,             SecondsInTheAir,                       Counter},
    {GoalType::ScoreTrial,              GoalScoring::CollectedPoints, ValueOf<Stat::Coin>,                   Counter},
    {GoalType::BossTrial,               GoalScoring::Unknown,         BossHits,                              Plain},
    {GoalType::TakedownCompetition,     GoalScoring::DestructedCars,  CountOf<Stat::DestroyCar>,             Counter},
    {GoalType::ScoreCompetition,        GoalScoring::CollectedPoints, AggregatedScore,                       Counter},
    {GoalType::RaceCup_MP,              GoalScoring::FinishFirst,     FinishingPosition,                     Multiplayer | Teams},
    {GoalType::TakedownCup_MP,          GoalScoring::DestructedCars,  FinishingPosition,                     Multiplayer | Teams},
    {GoalType::ScoreCup_MP,             GoalScoring::CollectedPoints, FinishingPosition,                     Multiplayer | Teams},
    {GoalType::GateCup_MP,              GoalScoring::CollectedPoints, FinishingPosition,                     Multiplayer | Teams},
    {GoalType::GateTimeCup_MP,          GoalScoring::Time,            FinishingPosition,                     Multiplayer | Teams},
    {GoalType::GateTimeCup_Single,      GoalScoring::Time,            PercentOrPosition,                     Teams},
    {GoalType::TutorialRace,            GoalScoring::FinishFirst,     PercentCovered,                        Plain},
    {GoalType::LastCoilerStandingGates, GoalScoring::Time,            FinishingPosition,                     Multiplayer},
    {GoalType::Vaultbreak,              GoalScoring::Time,            NoProgress,                            Plain},
    {GoalType::CustomizableScoreTrial,  GoalScoring::CollectedPoints, MaskedScore,                           Counter},
    {GoalType::RaceCup,                 GoalScoring::Time,            FinishingPosition,                     Multiplayer},
    {GoalType::NitroCollect,            GoalScoring::Nitro,           ValueOf<Stat::Nitro>,                  Counter},
    {GoalType::TakedownAvoid,           GoalScoring::DestructedCars,  TimesDestroyed,                        Counter},
    {GoalType::DestructSimpleObstacle,  GoalScoring::Broken,          CountOf<Stat::DestructSimpleObstacle>, Counter},
    {GoalType::ScoreTakedown,           GoalScoring::CollectedPoints, ValueOf<Stat::Takedown>,               Counter},
    {GoalType::DriveThroughVolume,      GoalScoring::Volume,          CountOf<Stat::GoalVolume>,             Counter},
    {GoalType::CollectHiddenObject,     GoalScoring::HiddenObject,    CountOf<Stat::HiddenObject>,           Counter},
    {GoalType::ScoreGate,               GoalScoring::CollectedPoints, ValueOf<Stat::GateScore>,              Counter},
    {GoalType::TopSpeed,                GoalScoring::Speed,           ValueOf<Stat::TopSpeed>,               Counter},
    {GoalType::NitroTripleCollect,      GoalScoring::Nitro,           CountOf<Stat::TripleNitroCollect>,     Counter},
    {GoalType::StartPerfect,            GoalScoring::Unknown,         CountOf<Stat::StartPerfect>,           Counter},
  };
  // clang-format on
  const auto found = std::ranges::find(kinds, type, &GoalKind::type);
  // A type without a row is treated as None, which therefore has to stay the first row.
  return found == std::end(kinds) ? kinds[0] : *found;
}

// A non-zero result converts to true: for TakedownCup_MP the traits are 2 | 4 = 6, and 6 & 4
// leaves 4.
bool HasTrait(GoalType type, GoalKind::Trait trait) { return KindOf(type).traits & trait; }
// The scoring Time would not do as a test: the gate time cups have it too, but their progress is a
// place or a percentage.
bool IsMeasuredInSeconds(GoalType type) { return type == GoalType::TimeTrial || type == GoalType::AirTrial; }

}  // namespace

// The other two factories go through this one too, so the clean-up in Impl applies to whichever is
// used.
RaceGoal RaceGoal::CreateEventRaceGoal(Type type, float need, bool showLeaderboard,
                                       std::vector<int> scoreMask, std::string objectiveTemplate,
                                       std::string objectiveTemplateTimed) {
  RaceGoal goal;
  goal.type = type;
  goal.need = need;
  goal.showLeaderboard = showLeaderboard;
  goal.scoreMask = std::move(scoreMask);
  goal.customObjectiveTemplate = std::move(objectiveTemplate);
  goal.customObjectiveTemplateTimed = std::move(objectiveTemplateTimed);
  return goal.Impl();
}

RaceGoal RaceGoal::CreateEventRaceRewardGoal(Type type, float need, std::vector<int> scoreMask,
                                             std::string objectiveTemplate,
                                             std::string objectiveTemplateTimed) {
  return CreateEventRaceGoal(type, need, false, std::move(scoreMask), std::move(objectiveTemplate),
                             std::move(objectiveTemplateTimed));
}

// The need of 1 is a starting value that a caller may replace, as the generator for server records
// does.
RaceGoal RaceGoal::CreateEventRaceGeneralGoal(Type type, std::vector<int> scoreMask) {
  return CreateEventRaceGoal(type, 1, true, std::move(scoreMask));
}

// Works on a copy and leaves this goal as it is. The copy has no car limitation, so it matches
// every car and uses the unlimited wordings.
RaceGoal RaceGoal::Impl() const {
  RaceGoal goal = *this;
  goal._carLimitation = nullptr;
  // A mask means something to MaskedScore alone, which serves just this type.
  if (type != Type::CustomizableScoreTrial) goal.scoreMask.clear();
  return goal;
}

RaceGoal::ScoringType RaceGoal::Scoring() const { return KindOf(type).scoring; }
bool RaceGoal::IsMultiplayer() const { return HasTrait(type, GoalKind::Multiplayer); }
bool RaceGoal::IsTeamRace() const { return HasTrait(type, GoalKind::Teams); }

// --- progress ---

float RaceGoal::Have() const {
  const GoalKind& kind = KindOf(type);
  // Happens for None and, through the fallback in KindOf, for types without a row. IsReached and
  // the texts that show the progress pass the exception on.
  if (!kind.have)
    throw std::logic_error(Format("The progress of the goal type {0} is not implemented", type));
  return kind.have(*this);
}

bool RaceGoal::IsReached() const {
  const float have = Have();
  switch (type) {
    // `need` plays no part here. A player without a place has 0, which is not 1.
    case Type::FinishFirst: return have == 1;
    case Type::TimeTrial: {
      const Ref<RaceEndController> flow = RaceEndController::Instance();
      // With a limit of 60, a time of 59.5 is reached, while 0 and 60.5 are not. Outside the
      // event, campaign and daily-challenge modes the limit is that of the running timer, and
      // `need` serves only if there is no end controller.
      return have > 0 && have <= (IsModeRace() || !flow ? need : flow->Timer().TimeLimit());
    }
    case Type::TakedownAvoid: return have == 0;
    case Type::StartPerfect: return have >= 1;
    // The remaining types are compared with `need`. If that is 3, place 2 is enough but place 4 is
    // not, and neither is 0; a count has to be 3 or more.
    default: break;
  }
  // The lower a place the better, and there is none before the finish.
  return KindOf(type).have == &FinishingPosition ? have > 0 && have <= need : have >= need;
}

// A missing limitation and one that restricts nothing count the same.
bool RaceGoal::HasCarLimitation() const { return _carLimitation && _carLimitation->IsHaveLimitations(); }

bool RaceGoal::IsCarMatch(schema::CarBaseId car) const {
  return !_carLimitation || IsCarAllowed(*_carLimitation, car);
}

// --- texts ---

const RaceGoalSetting::GoalData& RaceGoal::Setting() const {
  return GameplaySettings::RaceGoal().GetGoalData(type);
}

const std::string& RaceGoal::TypeToText(Type type) {
  return GameplaySettings::RaceGoal().GetGoalData(type).name;
}

// An empty pattern gives an empty text. Placeholders for which there is no value, such as the time
// limit of an untimed goal, stay in the text as they are.
std::string RaceGoal::Compose(const std::string& pattern, std::string_view timeLimit) const {
  if (pattern.empty()) return {};
  // The text table may have a wording for none and for just one.
  const int count = ToInt(need);
  const std::string special = pattern + (count == 0 ? ".none" : ".one");
  // Localize gives back the key itself when the table has no entry, so an equal result means that
  // there is no special wording. A need of 1 tries the pattern with ".one" and a need of 0 the one
  // with ".none"; from 2 on the plain pattern is used without a lookup.
  const bool isSpecial = count <= 1 && Localize(special) != special;
  std::string text = ReplaceAll(Localize(isSpecial ? special : pattern), "#need#", Format("{0}", count));
  if (!timeLimit.empty()) text = ReplaceAll(text, "#timelimit#", timeLimit);
  return HasCarLimitation() ? ReplaceAll(text, "#carlimit#", DescriptionCarAllowed(*_carLimitation)) : text;
}

std::string RaceGoal::GoalName() const { return Localize(Setting().name); }

std::string RaceGoal::GoalText() const { return Compose(Setting().hudGoal); }

// The order of the cases sets their rank: a time trial first, then a combined score, then a car
// limitation, then the goal's own template, and the one from the settings last.
std::string RaceGoal::ObjectiveText() const {
  // The need of a time trial is its time in seconds.
  if (type == Type::TimeTrial) return ObjectiveTextTimed(need);
  // A mask of coins alone is worded like an ordinary goal. One with further or other statistics,
  // or an empty one, gets the combined wording.
  const bool countsOnlyCoins = scoreMask == std::vector{static_cast<int>(RaceStatsType::Coin)};
  if (type == Type::CustomizableScoreTrial && !countsOnlyCoins) return ObjectiveTextCombined();
  if (HasCarLimitation()) return Compose(Setting().objectiveCarLimitedTemplate);
  return Compose(customObjectiveTemplate.empty() ? Setting().objectiveTemplate : customObjectiveTemplate);
}

std::string RaceGoal::ObjectiveTextTimed(float timeLimitSeconds) const {
  const std::string time = GetMinutesSecondsText(timeLimitSeconds);
  // The limited wording outranks the goal's own template, as it does in the untimed text.
  if (HasCarLimitation()) return Compose(Setting().objectiveCarLimitedTemplateTimed, time);
  return Compose(
      customObjectiveTemplateTimed.empty() ? Setting().objectiveTemplateTimed : customObjectiveTemplateTimed,
      time);
}

// Chooses no special template for a car limitation, although Compose still fills in its
// placeholder if the text has one.
std::string RaceGoal::ObjectiveTextCombined() const {
  if (!Setting().objectiveTemplateCombined.empty()) return Compose(Setting().objectiveTemplateCombined);
  return Compose(customObjectiveTemplate.empty() ? Setting().objectiveTemplate : customObjectiveTemplate);
}

std::string RaceGoal::ProgressNumbers() const {
  // An empty result tells HudText to show nothing at all, not even the goal's name. TakedownAvoid
  // is a Counter for the win screen, but is left out here.
  if (!HasTrait(type, GoalKind::Counter) || type == Type::TakedownAvoid) return {};
  // Air time is shown in hundredths, as in "1.50/3.00"; the others look like "5/10". The progress
  // is measured at the moment of the call.
  return LocalizeNumber(Format(type == Type::AirTrial ? "{0:0.00}/{1:0.00}" : "{0}/{1}", Have(), need));
}

std::string RaceGoal::HudText() const {
  const std::string numbers = ProgressNumbers();
  return numbers.empty() ? numbers : GoalText() + " " + numbers;
}

std::string RaceGoal::GetMinutesSecondsText(float seconds) {
  return Format(Localize(GameplaySettings::RaceGoal().secondsTextTemplate), FormatRaceTime(seconds));
}

std::optional<RaceGoal::ScreenLine> RaceGoal::WinScreenLineHave() const {
  // Has to be tested before the Counter trait, which AirTrial has as well; otherwise its seconds
  // would appear as a bare number. Types with neither, such as those decided by place, get no
  // line.
  if (IsMeasuredInSeconds(type)) return ScreenLine{Setting().screenLineHave, FormatRaceTime(Have())};
  if (HasTrait(type, GoalKind::Counter)) return ScreenLine{Setting().screenLineHave, ToText(Have())};
  return {};
}

// Gives a line for more types than WinScreenLineHave does, so a screen may have the need without
// the progress.
std::optional<RaceGoal::ScreenLine> RaceGoal::WinScreenLineNeed() const {
  if (type == Type::BossTrial || type == Type::Vaultbreak) return {};
  return ScreenLine{Setting().screenLineNeed,
                    IsMeasuredInSeconds(type) ? FormatRaceTime(need) : ToText(need)};
}

const std::string& RaceGoal::WinText() { return GameplaySettings::RaceGoal().winText; }

// If the player stopped at 80 seconds under a limit of 90 and the clock ran out later, 80 is below
// 90 and the ordinary text is used. Without an end controller that text is used too.
const std::string& RaceGoal::LoseText() {
  const Ref<RaceEndController> flow = RaceEndController::Instance();
  // Time may also run out behind the finish line, where it doesn't matter any more.
  const bool isOutOfTime = flow && flow->IsTimeLimited() && flow->IsTimeOver() &&
                           PlayerContext::Player().stoppedTime >= flow->Timer().TimeLimit();
  return isOutOfTime ? GameplaySettings::RaceGoal().loseTextByTime : GameplaySettings::RaceGoal().loseText;
}

// The car limitation is not part of the table, so a goal that is filled from it has to get its
// limitation separately.
void RaceGoal::Describe(FieldTable& table) {
  table.Field("type", &RaceGoal::type).Field("need", &RaceGoal::need);
  table.Field("showLeaderboard", &RaceGoal::showLeaderboard).Field("scoreMask", &RaceGoal::scoreMask);
  table.Field("customObjectiveTemplate", &RaceGoal::customObjectiveTemplate);
  table.Field("customObjectiveTemplateTimed", &RaceGoal::customObjectiveTemplateTimed);
}

std::string FormatRaceTime(float seconds) {
  // Rounding to milliseconds before splitting lets the carry reach the minutes: 59.9996 becomes
  // 60000 and reads 1:00.000, not 0:60.000. 75.25 reads 1:15.250 before it is localized, and a
  // negative time reads as zero.
  const int milliseconds = std::max(RoundToInt(seconds * 1000), 0);
  return LocalizeNumber(
      Format("{0}:{1:D2}.{2:D3}", milliseconds / 60'000 % 60, milliseconds / 1000 % 60, milliseconds % 1000));
}

}  // namespace zr
