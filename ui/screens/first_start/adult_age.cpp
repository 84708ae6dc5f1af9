/*
 * Finds the adult age for the country in the player's profile by searching the configured country
 * list, and falls back to the general age from the gameplay settings. Both the remote prefabs and
 * the profile's client part must be loaded for a real answer.
 */
#include "ui/screens/first_start/adult_age.h"

#include <algorithm>

#include "foundation/text/text.h"
#include "platform/core/log.h"
#include "schema/types/common.h"
#include "schema/types/prefabs.h"
#include "schema/types/settings.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"

namespace zr {
namespace {

bool HasAgeSettings() { return bool(RemotePrefabsManager::Prefabs().settingsGameplay); }
bool HasClientProfile() { return Profile::Instance() && Profile::Instance()->profile.clientPart; }

}  // namespace

int AdultAge::GetAdultAge() {
  // The check also fails when just the country code is empty. Settings and profile are there in
  // that case, so the default age still holds; if either is absent, the result is `unknown`.
  if (!PrefabsAndProfileAreValid()) return HasAgeSettings() && HasClientProfile() ? DefaultAge() : unknown;
  const auto country = GetCountryAge(AgeByCountryPrefab(), ProfileCountry().isoCode);
  return country ? *country->adultAge : DefaultAge();
}

int AdultAge::DefaultAge() { return RemotePrefabsManager::Prefabs().settingsGameplay->adultAge; }

bool AdultAge::PrefabsAndProfileAreValid() {
  // The order protects the last test: ProfileCountry dereferences the client part, so it may run
  // only after the profile was found.
  if (!HasAgeSettings())
    LogError("Remote prefabs are not initialized!");
  else if (!HasClientProfile())
    LogError("Profile is not initialized!");
  else if (ProfileCountry().isoCode->empty())
    LogError("Profile country is not set (profile hasn't been initialized properly?)");
  else
    return true;
  return false;
}

const schema::TCountry& AdultAge::ProfileCountry() { return *Profile::Client().country; }

const AdultAge::Countries& AdultAge::AgeByCountryPrefab() {
  return RemotePrefabsManager::Prefabs().childAgeByCountry;
}

std::shared_ptr<schema::AgeByCountry> AdultAge::GetCountryAge(const Countries& countries,
                                                              std::string_view isoCode) {
  // The first matching entry wins if a code is listed twice; an empty pointer means that the
  // country has no age of its own.
  for (const auto& entry : countries)
    if (CountriesListContainsCode(entry->countryIsoCodes, isoCode)) return entry;
  return {};
}

bool AdultAge::CountriesListContainsCode(const std::vector<std::string>& codes, std::string_view code) {
  // Case is ignored, so "de" matches "DE". An empty list matches nothing.
  return std::ranges::any_of(codes,
                             [&](const std::string& listed) { return ToLower(listed) == ToLower(code); });
}

}  // namespace zr
