/*
 * Turns the typed index list of the rush hour into numbers, names the fields of the extra
 * elements' settings, and applies the bit mask of a race to its scene. ApplyToScene compares the
 * type of each marked object with the mask and switches the object on or off.
 */
#include "race/session/definitions/race_additional_effects.h"

#include "foundation/containers/lists.h"
#include "foundation/text/text.h"
#include "platform/scene/world.h"

namespace zr {

template struct Registered<AdditionalRaceElement>;

// "3, 7;12" gives 3, 7 and 12. A minus sign separates like any other character, so "-4" gives 4.
// Runs that don't parse as a number are left out.
std::vector<int> RaceAdditionalEffectsSettingsContainer::RushHourSettings::IndexesSaved() const {
  std::string digits = indexes;
  std::ranges::replace_if(
      digits, [](char letter) { return letter < '0' || letter > '9'; }, ' ');
  std::vector<int> numbers;
  for (const std::string_view run : Split(digits, " "))
    if (const std::optional<int32_t> number = ParseInt(run)) numbers.push_back(*number);
  return numbers;
}

// "1,2 ; 5" becomes "1 2 5". Normalising that again changes nothing.
void RaceAdditionalEffectsSettingsContainer::RushHourSettings::Normalise() {
  indexes = Join(IndexesSaved(), " ");
}

void RaceAdditionalEffectsSettingsContainer::RushHourSettings::Describe(FieldTable& table) {
  table.Field("activePercentage", &RushHourSettings::activePercentage);
  table.Field("selection", &RushHourSettings::selection).Field("indexes", &RushHourSettings::indexes);
}

void RaceAdditionalEffectsSettingsContainer::LastCarStandingSettings::Describe(FieldTable& table) {
  table.Field("expulsionTime", &LastCarStandingSettings::expulsionTime);
}

void RaceAdditionalEffectsSettingsContainer::Describe(FieldTable& table) {
  using Own = RaceAdditionalEffectsSettingsContainer;
  table.Field("elementsBitMask", &Own::elementsBitMask);
  table.Field("rushHour", &Own::rushHour).Field("lastCarStanding", &Own::lastCarStanding);
}

void AdditionalRaceElement::ApplyToScene(const RaceAdditionalEffectsSettingsContainer& effects) {
  // The state is set both ways: with a mask of 20, which is 16 + 4, objects of Traps and
  // LastCarStanding are switched on and those of RushHour off.
  for (const Ref<AdditionalRaceElement>& element : World::Current().FindAll<AdditionalRaceElement>(true))
    if (element) element->Object().SetActive(effects.IsEffectActive(element->elementType));
}

void AdditionalRaceElement::Describe(FieldTable& table) {
  table.Field("elementType", &AdditionalRaceElement::elementType);
}

}  // namespace zr
