#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "meta/achievements/collection_achievement.h"
#include "schema/enumerations/achievements.h"
#include "schema/enumerations/common.h"

namespace zr {

// The achievements of the collections, their groups and their claims. A common achievement's bonus holds for every car,
// a city achievement's in its city, and that of a car model's, called Coiler, for all cars of its class and tier.
// NONE and None select any.
class AchievementsManager : public Living {
 public:
  using Section = schema::AchievementSection;
  using SubSection = schema::AchievementSubSection;

  AchievementsManager();

  void Init();  // from the configuration and the profile; enrols the bonuses of what is claimed
  void Reset();
  void KeepCounts() const;  // after a login in mid-race, which may have brought older ones
  const AchievementList& Achievements() const { return _achievements; }
  AchievementPtr GetAchievementById(std::string_view id) const;  // may be none

  // Its next stage. When there is nothing to claim, it fails at once and answers false.
  bool Claim(std::string_view achievementId, ClaimCallbacks callbacks);

  // --- sections; the current value counts claimed stages, the maximum all stages ---
  AchievementList GetAchievements(Section section, SubSection subSection = SubSection::NONE) const;
  static std::vector<SubSection> GetAchievementSubSections(Section section);
  int GetAchievementGroupCurrentValue(Section section, SubSection subSection = SubSection::NONE) const;
  int GetAchievementGroupMaxValue(Section section, SubSection subSection = SubSection::NONE) const;
  int GetAchievementGroupCanClaimValue(Section section) const;  // achievements, not stages

  bool HasCommonAchievementToClaim() const { return !GetFirstCommonAchievementIdToClaim().empty(); }
  std::string GetFirstCommonAchievementIdToClaim() const;                 // empty when there is none
  AchievementList GetCityAchievements(std::string_view sceneName) const;  // of all cities for an empty name

  // --- Coiler achievements; the active ones have a filter ---
  AchievementList GetCoilerAchievements(schema::CarTier tier, schema::CarClass carClass) const;
  AchievementList GetCoilerActiveAchievements(schema::CarTier tier, schema::CarClass carClass) const;
  // The player owns one.
  bool HasCoilerActiveAchievementsCars(schema::CarTier tier, schema::CarClass carClass) const;
  int GetCoilerGroupCurrentValue(schema::CarTier tier, schema::CarClass carClass) const;
  int GetCoilerGroupMaxValue(schema::CarTier tier, schema::CarClass carClass) const;
  bool HasCoilerToClaim(schema::CarTier tier, schema::CarClass carClass) const;

 private:
  AchievementList _achievements;
};

}  // namespace zr
