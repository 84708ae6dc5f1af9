#pragma once

#include <vector>

#include "schema/enumerations/common.h"

// These turn the claims of the collections into "objective_completed" events with readable ids. CompleteBefore is called
// when a claim is sent, and Complete when it was accepted.

namespace zr::schema {
struct AchievementFilter;
struct AchievementsTableItem;
}  // namespace zr::schema

namespace zr {

struct AnalyticEventObjectiveCollectionCar {
  static void CompleteBefore(schema::CarModel model);
  static void Complete();
};

struct AnalyticEventObjectiveCollectionSkin {
  static void CompleteBefore(schema::CarBaseId skin);
  static void Complete();
};

struct AnalyticEventObjectiveCollectionCarSet {
  // `pointsToGain` are those of the set's next level, or 0 for a set without levels.
  static void CompleteBefore(const std::vector<schema::CarModel>& cars, int nextLevelIndex, int pointsToGain);
  static void Complete();
};

struct AnalyticEventObjectiveCollectionLevelUp {
  static void CompleteBefore();
  static void Complete();
};

struct AnalyticEventObjectiveCollectionAchievement {
  // `filter` may be null; `stageCount` is the count that the current stage asks for.
  static void CompleteBefore(const schema::AchievementsTableItem& achievement,
                             const schema::AchievementFilter* filter, int stageIndex, int stageCount);
  static void Complete(const schema::AchievementsTableItem& achievement);
};

}  // namespace zr
