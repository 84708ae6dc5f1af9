#pragma once

#include <memory>

#include "platform/core/life.h"

namespace zr {

class CollectionAchievement;

// Turns the game's events into the count of one achievement of the collections, by its mechanic and its filter. It
// listens for as long as it lives. Mechanics that count in races are in race_processor.cpp, those that read the
// profile in profile_processor.cpp.
class BaseAchievementProcessor : public Living {
 public:
  // None, with an error, for a mechanic that the collections don't count. The achievement owns the result.
  static std::unique_ptr<BaseAchievementProcessor> Create(CollectionAchievement& achievement);

 protected:
  explicit BaseAchievementProcessor(CollectionAchievement& achievement) : _achievement(achievement) {}

  // The player has enough friends, and the current car is the one that the filter asks for.
  bool IsPassFilter(int friendsCount) const;

  CollectionAchievement& _achievement;

 private:
  // None for a mechanic of the other kind.
  static std::unique_ptr<BaseAchievementProcessor> CreateForRaces(CollectionAchievement& achievement);
  static std::unique_ptr<BaseAchievementProcessor> CreateForProfile(CollectionAchievement& achievement);
};

}  // namespace zr
