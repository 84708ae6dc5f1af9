/*
 * Checks the order in which GetAdultAge falls back: a row for the country, then the gameplay
 * settings, then a built-in 18.
 */
#include "server/rules/adult_age.h"

#include <gtest/gtest.h>

#include "schema/types/common.h"
#include "schema/types/prefabs.h"
#include "schema/types/settings.h"

namespace zr {
namespace {

TEST(AdultAge, IsTheCountrysElseTheGeneralOneElseASafeOne) {
  auto row = std::make_shared<schema::AgeByCountry>(
      schema::AgeByCountry{.countryIsoCodes = {"US", "CA"}, .adultAge = 13});
  schema::Prefabs missing,
      prefabs{.settingsGameplay = schema::SettingsGameplay{.adultAge = 16}, .childAgeByCountry = {row}};
  // Canada's code is in lower case here and in upper case in the row, so the match has to ignore
  // case.
  schema::TCountry canada{.isoCode = "ca"}, france{.isoCode = "FR"}, unknown;
  EXPECT_EQ(GetAdultAge(prefabs, canada), 13);
  EXPECT_EQ(GetAdultAge(prefabs, france), 16);
  EXPECT_EQ(GetAdultAge(prefabs, unknown), 16);
  EXPECT_EQ(GetAdultAge(missing, canada), 18);
}

}  // namespace
}  // namespace zr
