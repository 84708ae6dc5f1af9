/*
 * Chooses the hint for a loading screen, and after a lost race prefers the advice that would have
 * saved the most time. Init loads the texts and subscribes to the race's result; JudgeRace then
 * ranks the advice and keeps the ranking until the next result. GetRandomHint reads that ranking
 * and falls back on a random hint when it is empty. Both pass their hints through IsOfUse, so
 * locked features are not spoken of.
 */
#include "meta/registry/text_service.h"

#include <algorithm>
#include <map>
#include <ranges>

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "foundation/settings/race_stats_type.h"
#include "meta/upward/text_tags.h"
#include "platform/core/log.h"
#include "race/car/rating/rating_influence.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/scoring/race_stats.h"
#include "server/profile/profile.h"

namespace zr {

template struct Registered<GameplayHintsText>;

// A hint without a topic is always of use. One with a topic waits for the server's profile, which
// is checked before the features are asked.
bool GameplayHintsText::IsOfUse(std::string_view hint) const {
  const auto topic = std::ranges::find(topics, hint, &Topic::hint);
  return topic == topics.end() || (Profile::IsServerProfileLoaded() && Features().IsUnlocked(topic->feature));
}

void GameplayHintsText::Topic::Describe(FieldTable& table) {
  table.Field("hint", &Topic::hint).Field("feature", &Topic::feature);
}

void GameplayHintsText::Describe(FieldTable& table) {
  table.Field("hintTitle", &GameplayHintsText::hintTitle);
  table.Field("hints", &GameplayHintsText::hints).Field("topics", &GameplayHintsText::topics);
  table.Field("advice", &GameplayHintsText::advice);
}

// With seconds 2 and enough 4, one count loses 2 * (1 - 1/4) = 1.5 seconds, and four or more lose
// none. With enough 0 three counts lose 6.
float GameplayHintsText::Advice::SecondsLost() const {
  if (stats.empty()) return seconds * float(RatingInfluence::MissingRank());
  int count = 0;
  for (const RaceStatsType type : stats)
    count += RaceStats::GetCountByAllCars(PlayerContext::PlayerId(), type);
  return enough == 0 ? seconds * float(count) : seconds * std::max(0.0f, 1 - float(count) / float(enough));
}

void GameplayHintsText::Advice::Describe(FieldTable& table) {
  table.Field("hint", &Advice::hint).Field("stats", &Advice::stats);
  table.Field("enough", &Advice::enough).Field("seconds", &Advice::seconds);
}

void TextService::Init() {
  _hintsText = Resources::Load<GameplayHintsText>("settings/GameplayHintsText");
  // Removed before it is added, so that a second Init does not have each race judged twice.
  RaceEndController::onResultKnown.Remove(this, &TextService::JudgeRace);
  RaceEndController::onResultKnown.Add(this, &TextService::JudgeRace);
}

void TextService::JudgeRace() {
  using enum schema::TRaceGoalType;
  constexpr schema::TRaceGoalType wonBySpeed[] = {FinishFirst, FinishTopNth, TimeTrial, RaceCup, RaceCup_MP};
  constexpr float leastSeconds = 0.5f;  // that are worth a word
  // Cleared before the checks, so that a win or another type of race leaves no old advice behind.
  _hintsForLostRace.clear();
  if (std::ranges::count(wonBySpeed, RaceEndController::GetRaceType()) == 0 ||
      RaceEndController::Instance()->GetRaceResult() != RaceEndController::Result::Lost)
    return;
  // Sorted by the most seconds first; equal ones keep the order of the settings.
  std::multimap<float, std::string, std::greater<>> bySeconds;
  for (const GameplayHintsText::Advice& advice : _hintsText->advice)
    if (const float lost = advice.SecondsLost(); lost >= leastSeconds && _hintsText->IsOfUse(advice.hint))
      bySeconds.emplace(lost, advice.hint);
  std::ranges::copy(bySeconds | std::views::values, std::back_inserter(_hintsForLostRace));
  if (_hintsForLostRace.empty()) return;
  // Whoever makes the same mistakes again hears of the next one.
  if (_hintsForLostRace.size() > 1 && _hintsForLostRace.front() == _latestAdvice)
    std::swap(_hintsForLostRace[0], _hintsForLostRace[1]);
  // With A always ahead of B, lost races in a row lead with A, B, A. A race without advice returns
  // earlier and leaves this as it was.
  _latestAdvice = _hintsForLostRace.front();
}

std::string TextService::GetRandomHint() const {
  std::vector<std::string> hints = _hintsText ? _hintsText->hints : std::vector<std::string>();
  // Without loaded texts the list is empty, so the lambda never runs and _hintsText is not
  // touched.
  std::erase_if(hints, [this](const std::string& hint) { return !_hintsText->IsOfUse(hint); });
  if (hints.empty()) {
    LogError("There are no gameplay hints");
    return {};
  }
  return Upward<TextTags>::Get().GetLightBlueString(Localize(_hintsText->hintTitle)) + " " +
         Localize(_hintsForLostRace.empty() ? AtRandom(hints) : _hintsForLostRace.front());
}

}  // namespace zr
