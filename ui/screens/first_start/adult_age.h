#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace zr::schema {
struct AgeByCountry;
struct TCountry;
}  // namespace zr::schema

namespace zr {

// The age from which a player counts as an adult. The server's configuration gives it for each country.
struct AdultAge {
  using Countries = std::vector<std::shared_ptr<schema::AgeByCountry>>;

  static constexpr int unknown = -1;

  static int
  GetAdultAge();  // the default age without a country; `unknown` without a configuration or profile
  static int DefaultAge();
  static bool PrefabsAndProfileAreValid();  // logs what is missing
  static const schema::TCountry& ProfileCountry();
  static const Countries& AgeByCountryPrefab();
  static std::shared_ptr<schema::AgeByCountry> GetCountryAge(const Countries& countries,
                                                             std::string_view isoCode);
  static bool CountriesListContainsCode(const std::vector<std::string>& codes, std::string_view code);
};

}  // namespace zr
