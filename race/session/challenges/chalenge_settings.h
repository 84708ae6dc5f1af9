#pragma once

#include <string>
#include <vector>

#include "platform/content/resources.h"

namespace zr {

enum class ChalengeType {
  None,
  CoverACertainRoute,
  CauseAmountOfDamage,
  ActivateTrapsOnTrack,
  LeadForSetTime,
  PerformNumberOfJumps,
  DestroyNumberOfOpponents,
  ReachSpeedMarkerInSection,
  VisitCertainPoints,
};

// The texts that describe each type of challenge, content/ChalengeInfoLibrary.json.
class ChalengeInfo : public Asset {
 public:
  struct Info {
    ChalengeType type = ChalengeType::None;
    std::string description, timeLimitedDescription;
    static void Describe(FieldTable& table);
  };

  std::vector<Info> chalengeInfos;

  static const ChalengeInfo& Instance();
  const Info* GetInfo(ChalengeType type) const;  // the last of that type; null when there is none
  static void Describe(FieldTable& table);
};

// The figures of one challenge. Each type reads those that concern it.
class ChalengeSettings : public Asset {
 public:
  ChalengeType chalengeType = ChalengeType::None;
  float damageAmount = 0;
  float speedInKmh = 0;
  int activationAmmount = 0;  // traps, jumps or takedowns
  float timeLimit = 0;        // seconds; 0: none
  float requiredTime = 0;     // seconds in the lead
  std::string challengeId;
  std::string overridedDescription, overridedTimeLimitedDescription;  // replace the library's unless empty
  int prioritySortOrder = -1;

  // With the figures filled in. Empty when neither the settings nor the library have a text.
  std::string GetDescription(const ChalengeInfo& library) const;
  static void Describe(FieldTable& table);
};

}  // namespace zr
