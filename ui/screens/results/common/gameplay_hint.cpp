/*
 * Chooses a hint text and keeps the latest choices as list indices in the preferences. A candidate
 * has to be in the list, be of use and pass the history check, which records it at once. Advice
 * for a lost race is tried first, in its own order, and chance decides when none of it is
 * accepted.
 */
#include "ui/screens/results/common/gameplay_hint.h"

#include <algorithm>

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "foundation/text/text.h"
#include "meta/registry/services_manager.h"
#include "meta/registry/text_service.h"
#include "platform/content/storage.h"
#include "platform/core/log.h"
#include "ui/framework/rewards/rich_text.h"

namespace zr {

template struct Registered<GameplayHint>;

std::string GameplayHint::GetHintText() const {
  const auto text = Resources::Load<GameplayHintsText>("settings/GameplayHintsText");
  const std::vector<std::string>& hints = hintData.hints.empty() ? text->hints : hintData.hints;
  const auto isOfUse = [&](const std::string& hint) { return text->IsOfUse(hint); };
  // There must be more usable hints than the history can bar, or the random search below might
  // never end: with a period of 3 and 3 usable hints all could be barred.
  if (hints.empty() || hintData.uniqueShowPeriod >= std::ranges::count_if(hints, isOfUse)) {
    LogError("{0}",
             hints.empty() ? "hint list is empty" : "not enough hints in list to generate unique hint");
    return {};
  }
  const auto isAccepted = [&](const std::string& hint) {
    const auto found = std::ranges::find(hints, hint);
    // ValidateHint comes last because it records what it accepts; a useless hint must not enter
    // the history.
    return found != hints.end() && isOfUse(hint) && ValidateHint(int(found - hints.begin()));
  };
  // What would have helped in a lost race comes before what chance brings.
  const Ref<TextService> service = ServicesManager::GetTextService();
  const std::vector<std::string> advice = service ? service->HintsForLostRace() : std::vector<std::string>();
  const auto best = std::ranges::find_if(advice, isAccepted);
  std::string hint = best == advice.end() ? AtRandom(hints) : *best;
  while (best == advice.end() && !isAccepted(hint)) hint = AtRandom(hints);
  return UIColor::GetColoredString(Localize(hintData.hintTitle), UIColor::LightBlue) + " " + Localize(hint);
}

bool GameplayHint::ValidateHint(int index) const {
  const std::string stored = Preferences::GetText(HintKey());
  std::vector<int> latest;  // oldest first
  for (const std::string_view number : Split(stored, ","))
    if (const std::optional<int> shown = ParseInt(number)) latest.push_back(*shown);
  const auto keepNewest = [&latest](int count) {
    latest.erase(latest.begin(), latest.end() - std::clamp(count, 0, int(latest.size())));
  };

  // With a period of 2 a stored "4,7,1" is cut to 7,1, so index 4 is accepted and "1,4" is stored.
  keepNewest(hintData.uniqueShowPeriod);
  if (std::ranges::count(latest, index) > 0) return false;
  latest.push_back(index);
  // A period of 0 bars nothing, yet the latest index is still kept.
  keepNewest(std::max(hintData.uniqueShowPeriod, 1));
  Preferences::Set(HintKey(), Join(latest, ","));
  return true;
}

void GameplayHint::SourceHint::Describe(FieldTable& table) {
  table.Field("source", &SourceHint::source);
  table.Field("uniqueShowPeriod", &SourceHint::uniqueShowPeriod);
  table.Field("hintTitle", &SourceHint::hintTitle);
  table.Field("hints", &SourceHint::hints);
}

}  // namespace zr
