/*
 * Looks up a country's adult age by its ISO code, ignoring letter case; the first row that lists
 * the code wins, and an empty code goes straight to the general setting.
 */
#include "server/rules/adult_age.h"

#include <strings.h>

#include "schema/types/common.h"
#include "schema/types/prefabs.h"
#include "schema/types/settings.h"

namespace zr {

int GetAdultAge(const schema::Prefabs& prefabs, const schema::TCountry& country) {
  if (!country.isoCode.empty())
    for (const auto& row : prefabs.childAgeByCountry)
      for (const std::string& code : row->countryIsoCodes)
        if (!strcasecmp(code.c_str(), country.isoCode->c_str())) return row->adultAge;
  const auto& settings = *prefabs.settingsGameplay;
  return settings.adultAge.IsSet() ? *settings.adultAge : 18;
}

}  // namespace zr
