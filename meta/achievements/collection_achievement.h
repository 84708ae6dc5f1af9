#pragma once

#include <memory>
#include <string>
#include <vector>

#include "meta/achievements/achievement_processor.h"
#include "meta/bonuses/bonus_manager.h"
#include "meta/collections/claimable.h"
#include "schema/enumerations/achievements.h"

namespace zr::schema {
struct AchievementFilter;
struct AchievementStage;
struct AchievementsTableItem;
}  // namespace zr::schema

namespace zr {

// One achievement of the collections: a count, and stages of rising targets that are claimed in order. The game counts
// and keeps the count in the profile's client half; only the server grants stages. AchievementsManager sends the claims.
class CollectionAchievement : public IClaimable {
 public:
  using StagePtr = std::shared_ptr<schema::AchievementStage>;

  // Reads its state from the profile, enrols the bonuses of its claimed stages and starts counting. It needs at least
  // one stage; `filter` may be none.
  CollectionAchievement(std::shared_ptr<schema::AchievementsTableItem> prefab, std::vector<StagePtr> stages,
                        std::shared_ptr<schema::AchievementFilter> filter);
  void Reset();  // stops counting

  const schema::AchievementsTableItem& Prefab() const { return *_prefab; }
  const std::string& Id() const;
  schema::AchievementMechanicType MechanicType() const;
  const schema::AchievementFilter* Filter() const { return _filter.get(); }

  // --- the count; it goes on after the last stage ---
  int Count() const { return _count; }
  void IncreaseCount(int delta) { SetCount(_count + delta); }
  void SetCount(int count);  // and saves it, during a race at its end
  void KeepCount();          // in a profile that a login has replaced, unless that has a higher one

  // --- stages, from 0 ---
  int StagesCount() const { return int(_stages.size()); }
  const schema::AchievementStage& GetStage(int index) const { return *_stages.at(size_t(index)); }
  BonusReward BonusOfStage(int index) const;
  int ClaimedStageIndex() const { return _lastClaimedStageIndex; }  // -1 before the first
  int AvailableStageIndex() const { return std::min(_lastClaimedStageIndex + 1, StagesCount() - 1); }
  const schema::AchievementStage& Stage() const { return GetStage(AvailableStageIndex()); }
  StagePtr PrevStage() const;          // the one claimed last; none before the first
  StagePtr NextStageForClaim() const;  // none after the last
  bool CanBeClaimed() const override;
  void MarkClaimedUpTo(int stageIndex);  // enrols the bonuses that are new

 private:
  void EnrolUpTo(int stageIndex);
  void GrantStageBonus(int index) const;
  void SaveState() const;

  std::shared_ptr<schema::AchievementsTableItem> _prefab;
  std::vector<StagePtr> _stages;
  std::shared_ptr<schema::AchievementFilter> _filter;
  std::unique_ptr<BaseAchievementProcessor> _processor;  // none for a mechanic that isn't counted
  int _count = 0;
  int _lastClaimedStageIndex = -1;
};

using AchievementPtr = std::shared_ptr<CollectionAchievement>;
using AchievementList = std::vector<AchievementPtr>;

}  // namespace zr
