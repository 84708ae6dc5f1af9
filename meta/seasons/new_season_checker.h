#pragma once

#include <string>

namespace zr {

class SeasonProgress;

// Remembers, in the profile's client half, the last season to which the player was welcomed. By that it tells when a
// season is new and when the one that the player knew has ended.
class NewSeasonChecker {
 public:
  void UpdateState(const SeasonProgress& progress);  // keeps a reference

  static const std::string& ClientSeasonId();
  static void SetClientSeasonId(const std::string& id);  // an empty one clears it

  bool IsNewSeason() const;
  void ClearNewStatus();  // the player has seen it

  bool IsSeasonFinished() const { return !_finishedSeasonId.empty(); }
  const std::string& FinishedSeasonId() const { return _finishedSeasonId; }
  void ClearFinishStatus() { _finishedSeasonId.clear(); }

 private:
  const SeasonProgress* _progress = nullptr;
  std::string _finishedSeasonId;
};

}  // namespace zr
