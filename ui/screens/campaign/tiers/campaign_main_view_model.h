#pragma once

#include <functional>
#include <string>
#include <vector>

#include "schema/enumerations/common.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

// The campaign's totals and its tiers. The totals count main races only, those of locked tiers too.
struct CampaignMainScreenViewModel : ScreenViewModel {
  static constexpr int none = -1;

  struct Chapter {
    std::string id;
    schema::CarClass carClass = schema::CarClass::None;
    std::string backSprite;  // "Tier2_Muscle"
    int starsCount = 0, maxStarsCount = 0;
    int tricksCount = 0, maxTricksCount = 0;
    int hiddenObjectCount = 0, maxHiddenObjectCount = 0;
    bool unlocked = false;
    bool unlockEffect = false;  // it was unlocked just now
    int chapterNum = 0;         // within its tier, from 1
    bool notification = false;
    schema::CarTier chapterCarTier = schema::CarTier::None;
  };

  // One tier.
  struct Block {
    int index = 0;
    schema::CarTier carTier = schema::CarTier::None;
    std::string backSprite;
    float progress = 0;
    bool unlocked = false;
    std::string icon;     // the base id of a car
    int unlockValue = 0;  // stars
    std::vector<Chapter> smallChapters;
    bool closedOnStart = false;  // it snaps shut before it opens or closes
    bool notification = false;
    bool unlockEffect = false;
    int starsToUnlock = 0;
    std::string sectionIcon;
  };

  int starsCount = 0;
  float progress = 0;  // towards the next locked tier; may exceed 1
  int tricksCount = 0, hiddenObjectCount = 0;
  int startsToNextTier = 0;
  schema::CarTier nextTier = schema::CarTier::None;  // None: all are unlocked
  std::string nextTierComplexityIcon;
  int maxStarsCount = 0, maxTricksCount = 0, maxHiddenObjectCount = 0;
  int openedChapter = none;                         // the index of the open block
  int unlockedTier = none, unlockedChapter = none;  // the indices of what was unlocked just now
  std::vector<Block> chapters;
};

// The message is empty unless the tier or chapter is locked.
using OnSelectCampaignTier = std::function<void(int index, const std::string& lockedMessage)>;
using OnSelectCampaignChapter = std::function<void(const std::string& id, const std::string& lockedMessage)>;

}  // namespace zr
