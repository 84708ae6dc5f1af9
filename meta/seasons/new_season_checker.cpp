#include "meta/seasons/new_season_checker.h"

#include "meta/seasons/season_progress.h"
#include "server/profile/profile.h"

namespace zr {

void NewSeasonChecker::UpdateState(const SeasonProgress& progress) {
  _progress = &progress;
  if (progress.IsActive()) return;
  schema::Field<std::string>& known = Profile::Client().currentSeasonId;
  if (!known.empty()) _finishedSeasonId = known;
  known.Clear();
}

bool NewSeasonChecker::IsNewSeason() const {
  return _progress && _progress->IsActive() && _progress->SeasonId() != *Profile::Client().currentSeasonId;
}

void NewSeasonChecker::ClearNewStatus() {
  if (_progress) Profile::Client().currentSeasonId = _progress->SeasonId();
}

}  // namespace zr
