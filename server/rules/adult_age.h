#pragma once

namespace zr {

namespace schema {
struct Prefabs;
struct TCountry;
}  // namespace schema

// The age, in years, from which a player of the country counts as an adult: the country's own, else the
// configuration's general one. A child must not pass as an adult because the configuration isn't there yet, so
// without any the answer is 18.
int GetAdultAge(const schema::Prefabs& prefabs, const schema::TCountry& country);

}  // namespace zr
