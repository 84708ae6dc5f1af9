/*
 * Finds the text for a challenge and fills in its figures. GetDescription prefers the text of the
 * settings, falls back on the library entry that GetInfo finds for the type, translates it and
 * then replaces the markers. The library is loaded on first use and kept in the world state.
 */
#include "race/session/challenges/chalenge_settings.h"

#include <algorithm>
#include <ranges>

#include "foundation/localization/localization.h"
#include "foundation/text/text.h"
#include "platform/core/format.h"
#include "platform/core/world_state.h"

namespace zr {

const ChalengeInfo& ChalengeInfo::Instance() {
  std::shared_ptr<ChalengeInfo>& library = WorldState<std::shared_ptr<ChalengeInfo>>();
  if (!library) library = Resources::Load<ChalengeInfo>("ChalengeInfoLibrary");
  // An empty library stands in when loading yields nothing. It is kept too, so the load is not
  // tried again, and GetInfo then returns null for each type.
  if (!library) library = std::make_shared<ChalengeInfo>();
  return *library;
}

const ChalengeInfo::Info* ChalengeInfo::GetInfo(ChalengeType type) const {
  // Searching backwards makes a later entry win over an earlier one of the same type. The result
  // points into chalengeInfos and is valid until that vector changes.
  const auto found = std::ranges::find(chalengeInfos | std::views::reverse, type, &Info::type);
  return found == chalengeInfos.rend() ? nullptr : &*found;
}

std::string ChalengeSettings::GetDescription(const ChalengeInfo& library) const {
  constexpr float mphPerKmh = 0.621371f;
  const ChalengeInfo::Info* info = library.GetInfo(chalengeType);
  // A challenge of type None shows the library text as it is, without overrides or figures.
  if (chalengeType == ChalengeType::None) return info ? Localize(info->description) : "";
  // The timed and untimed texts do not stand in for each other. With a limit of 30 and only
  // overridedDescription set, the library's timeLimitedDescription is used.
  std::string pattern = timeLimit != 0 ? overridedTimeLimitedDescription : overridedDescription;
  if (pattern.empty() && info) pattern = timeLimit != 0 ? info->timeLimitedDescription : info->description;
  // Markers are replaced after translation, so they have to survive in the translated texts.
  // Speeds are rounded up: 100 km/h is 62.14 mph and shows as 63.
  return ComposeStringWithVariables(Localize(pattern),
                                    {{"#time_limit#", ToText(timeLimit)},
                                     {"#damage_amount#", ToText(damageAmount)},
                                     {"#speed_mph#", ToText(std::ceil(speedInKmh * mphPerKmh))},
                                     {"#speed_kph#", ToText(std::ceil(speedInKmh))},
                                     {"#activation_ammount#", std::to_string(activationAmmount)},
                                     {"#required_time#", ToText(requiredTime)}});
}

void ChalengeInfo::Info::Describe(FieldTable& table) {
  table.Field("type", &Info::type).Field("description", &Info::description);
  table.Field("timeLimitedDescription", &Info::timeLimitedDescription);
}

void ChalengeInfo::Describe(FieldTable& table) { table.Field("chalengeInfos", &ChalengeInfo::chalengeInfos); }
template struct Registered<ChalengeInfo>;

void ChalengeSettings::Describe(FieldTable& table) {
  using Self = ChalengeSettings;
  table.Field("chalengeType", &Self::chalengeType).Field("challengeId", &Self::challengeId);
  table.Field("damageAmount", &Self::damageAmount).Field("speedInKmh", &Self::speedInKmh);
  table.Field("activationAmmount", &Self::activationAmmount).Field("requiredTime", &Self::requiredTime);
  table.Field("timeLimit", &Self::timeLimit).Field("prioritySortOrder", &Self::prioritySortOrder);
  table.Field("overridedDescription", &Self::overridedDescription);
  table.Field("overridedTimeLimitedDescription", &Self::overridedTimeLimitedDescription);
}
template struct Registered<ChalengeSettings>;

}  // namespace zr
