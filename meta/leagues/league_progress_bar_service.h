#pragma once

#include <memory>
#include <string>

#include "platform/core/life.h"

namespace zr {

class Sprite;

// The league's daily reward: wins and best-player titles fill a bar once in each period. The game server counts the
// points; this mirrors them for the widgets, which call Update before they read. During a league race it also tells
// what that race is about to add. ServicesManager owns it.
class LeagueProgressBarService : public Living {
 public:
  bool needUpdate = false;  // set after the reward was claimed, cleared by the bar

  void Init();
  void Update();

  // --- points ---
  int CurrentWinsCount() const { return _currentWinsCount; }
  int MaxWinsCount() const { return _maxWinsCount; }
  int RaceIncrement() const { return _raceIncrement; }
  float Progress() const { return ShareOfBar(_currentWinsCount); }
  float AfterRaceProgress() const { return ShareOfBar(_currentWinsCount + _raceIncrement); }  // may exceed 1
  bool IsCompleted() const { return _currentWinsCount >= _maxWinsCount; }
  static bool IsOnRace();
  static bool HideBar() { return false; }

  // --- the period ---
  int RemainTimeSeconds() const;  // negative once it is over
  bool TimeIsUp() const { return RemainTimeSeconds() < 1; }
  std::string RefreshTimeText() const;

  // --- the reward ---
  const std::string& CurrentReward() const { return _currentReward; }
  const std::string& GetPartId() const { return _partId; }
  int GetRewardAmount() const { return _amount; }
  const std::shared_ptr<Sprite>& GetRewardSprite() const { return _icon; }
  bool IsCollected() const;  // in this period
  bool HasReward() const { return IsCompleted() && !IsCollected(); }

 private:
  float ShareOfBar(int points) const { return _maxWinsCount > 0 ? float(points) / float(_maxWinsCount) : 0; }
  void CheckIncrementAfterRace();

  int _maxWinsCount = 0;
  int _periodSec = 0;
  int _currentWinsCount = 0;
  int _raceIncrement = 0;
  std::string _currentReward, _partId;
  int _amount = 0;
  std::shared_ptr<Sprite> _icon;
};

}  // namespace zr
