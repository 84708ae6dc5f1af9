#pragma once

#include "race/session/challenges/chalenge_abstract.h"

// The challenges that add something up until it reaches the amount of their settings.
namespace zr {

class CountingChalenge : public ChalengeAbstract {
 public:
  float Progress() const override { return _amount; }
  float ProgressMax() const override { return static_cast<float>(chalengeSettings->activationAmmount); }

 protected:
  void Count(float amount);  // reports progress or success

 private:
  float _amount = 0;
};

class CauseCertainDamageController : public CountingChalenge {
 public:
  ChalengeType GetChalengeType() const override { return ChalengeType::CauseAmountOfDamage; }
  float ProgressMax() const override { return chalengeSettings->damageAmount; }
  void OnCreated() override;
};

class ActivateTrapsOnTrackController : public CountingChalenge {
 public:
  ChalengeType GetChalengeType() const override { return ChalengeType::ActivateTrapsOnTrack; }
  void OnCreated() override;
};

// Counts the values of the jump statistics, which have the score multiplier in them.
class PerformNumberOfJumpsController : public CountingChalenge {
 public:
  ChalengeType GetChalengeType() const override { return ChalengeType::PerformNumberOfJumps; }

 protected:
  void SecondaryStart() override;
};

class DestroyNumberOfOpponentsController : public CountingChalenge {
 public:
  ChalengeType GetChalengeType() const override { return ChalengeType::DestroyNumberOfOpponents; }
  void OnCreated() override;
};

// The time in the lead of the score standings has to exceed the required one.
class LeadForSetTimeController : public ChalengeAbstract {
 public:
  ChalengeType GetChalengeType() const override { return ChalengeType::LeadForSetTime; }
  float Progress() const override { return _timeCount; }
  float ProgressMax() const override { return chalengeSettings->requiredTime; }
  void OnCreated() override;

 protected:
  void SecondaryUpdate() override;

 private:
  bool _isTheLeader = false;
  float _timeCount = 0;  // seconds
};

}  // namespace zr
