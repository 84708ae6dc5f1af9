#include "meta/seasons/new_season_checker.h"

#include "meta/seasons/season_progress.h"
#include "server/profile/profile.h"

namespace zr {

namespace {

// An empty id clears it.
void SetClientSeasonId(const std::string& id) {
  schema::Field<std::string>& stored = Profile::Client().currentSeasonId;
  if (*stored == id) return;
  if (id.empty())
    stored.Clear();
  else
    stored = id;
  Profile::Instance()->SaveProfile();
}

}  // namespace

void NewSeasonChecker::UpdateState(const SeasonProgress& progress) {
  _progress = &progress;
  if (progress.IsActive()) return;
  const std::string& known = Profile::Client().currentSeasonId;
  if (!known.empty()) _finishedSeasonId = known;
  SetClientSeasonId({});
}

bool NewSeasonChecker::IsNewSeason() const {
  return _progress && _progress->IsActive() && _progress->SeasonId() != *Profile::Client().currentSeasonId;
}

void NewSeasonChecker::ClearNewStatus() {
  if (_progress) SetClientSeasonId(_progress->SeasonId());
}

}  // namespace zr
