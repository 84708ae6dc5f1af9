#pragma once

#include <string>

namespace zr::schema {
struct TGameEventPrefab;
}

namespace zr {

// What a championship pays for a place, counted from 1, that is `percent` down the field; empty when it pays nothing.
// Each bracket of a championship names the best place or percentage in it, and percentages count only behind the
// last of the places. (Those of the weekly challenge name the worst.)
std::string GetChampionshipReward(const schema::TGameEventPrefab& event, int place, int percent);

}  // namespace zr
