/*
 * Keeps the standings of one contest, finds its texts and times in the settings, and announces the
 * stages of the player's score. Whoever owns the contest watches its end, as nothing here runs a
 * clock. Scores come in through AddScore, which sorts at once, so places can be read at any
 * moment. The stage counters live apart from the contest and start over when the manager reports a
 * finish.
 */
#include "race/session/modes/competition.h"

#include "foundation/containers/lists.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/race_settings.h"
#include "platform/core/log.h"
#include "race/session/modes/competition_manager.h"
#include "race/session/participants/participant.h"

namespace zr {

Competition::Competition(Participant& player, const std::vector<std::shared_ptr<Participant>>& opponents,
                         CompetitionType type) {
  const Ref<CompetitionNameTypeMatcher> matcher = CompetitionNameTypeMatcher::Instance();
  const CompetitionNameTypeMatcher::NamesType* names = matcher ? matcher->NameByType(type) : nullptr;
  // Leaving here keeps the defaults of the fields: no standings and zero for both times.
  if (!names) {
    LogError("Competition name of type {0} was not found. Check CompetitionNameTypeMatcher.", type);
    return;
  }
  _type = type;
  _name = names->name;
  _slogan = names->slogan;
  const CompetitionSettings& settings = GameplaySettings::Competition();
  using Duration = CompetitionSettings::CompetitionTypeTime;
  // A kind without an entry in the list keeps a duration of 0.
  if (const Duration* duration = FindEntry(settings.durationList, &Duration::competitionType, type))
    _durationSeconds = duration->timeSeconds;
  _coolDownSeconds = settings.cooldownSeconds;
  _standings.push_back({player});
  for (const auto& opponent : opponents) _standings.push_back({*opponent});
}

// The standings are sorted, so the first entry that isn't a bot is the best human. Entries whose
// participant is gone are passed over but still take up a place.
int Competition::PlayerStanding() const {
  const auto found = std::ranges::find_if(_standings, [](const ParticipantScorePair& entry) {
    return entry.participant && !entry.participant->isBot;
  });
  return found == _standings.end() ? -1 : static_cast<int>(found - _standings.begin()) + 1;
}

std::string Competition::GetNiceScoreString(float score) const {
  return _type == CompetitionType::DriveLongestDistance ? Format("{0:F0}", score) : ToText(score);
}

float Competition::AddScore(Participant& participant, float amount) {
  auto entry = std::ranges::find(_standings, Ref(participant), &ParticipantScorePair::participant);
  // A racer who wasn't there at the start joins at the end with a score of 0.
  if (entry == _standings.end()) entry = _standings.insert(entry, {participant});
  // The score is copied before the sort, because afterwards the iterator may point at another
  // racer's entry.
  const float score = entry->score += amount;
  // The strict comparison doesn't put a racer ahead of an equal score: with 50 and 40 in the list,
  // adding 10 to the second leaves the order as it is, and adding 11 swaps them.
  InsertionStableSort(_standings, [](const auto& a, const auto& b) { return a.score > b.score; });
  return score;
}

const CompetitionNameTypeMatcher::NamesType* CompetitionNameTypeMatcher::NameByType(
    CompetitionType type) const {
  return FindEntry(list, &NamesType::type, type);
}

void CompetitionNameTypeMatcher::NamesType::Describe(FieldTable& table) {
  table.Field("type", &NamesType::type).Field("name", &NamesType::name).Field("slogan", &NamesType::slogan);
}

void CompetitionNameTypeMatcher::Describe(FieldTable& table) {
  table.Field("list", &CompetitionNameTypeMatcher::list);
}
template struct Registered<CompetitionNameTypeMatcher>;

void CompetitionAchievements::LateInit() {
  // Needs the manager to exist by now, as its instance is used unchecked.
  CompetitionManager::Instance()->onCompetitionFinish.Add(this, &CompetitionAchievements::Reset);
}

void CompetitionAchievements::Track(Type type, float amount) {
  const CompetitionSettings& settings = GameplaySettings::Competition();
  const std::vector<float>& stages =
      type == Type::CoinsCount ? settings.coinsCountToNotify : settings.distanceTravelledToNotify;
  size_t& reached = _stagesReached[static_cast<size_t>(type)];
  // Stages are taken in list order, one a call: with stages 10 and 20, a jump to 25 reports 10 now
  // and 20 at the next call. The list has to ascend, or a high stage holds back the lower ones
  // after it.
  if (reached == stages.size() || amount < stages[reached]) return;
  // A threshold of 0 or less is passed without a notification.
  if (const float threshold = stages[reached++]; threshold > 0)
    onGetAchievement.SafetyInvoke(type, threshold);
}
template struct Registered<CompetitionAchievements>;

}  // namespace zr
