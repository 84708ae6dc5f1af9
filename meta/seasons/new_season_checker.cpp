/*
 * Compares the running season with the id kept in the client profile. UpdateState must come first,
 * as IsNewSeason and ClearNewStatus read the progress that it keeps.
 */
#include "meta/seasons/new_season_checker.h"

#include "meta/seasons/season_progress.h"
#include "server/profile/profile.h"

namespace zr {

const std::string& NewSeasonChecker::ClientSeasonId() { return *Profile::Client().currentSeasonId; }

void NewSeasonChecker::SetClientSeasonId(const std::string& id) {
  schema::Field<std::string>& stored = Profile::Client().currentSeasonId;
  if (*stored == id) return;
  if (id.empty())
    stored.Clear();
  else
    stored = id;
  Profile::Instance()->SaveProfile();
}

void NewSeasonChecker::UpdateState(const SeasonProgress& progress) {
  _progress = &progress;
  if (progress.IsActive()) return;
  // Taken before the next line clears the stored id. With nothing stored, an earlier finished id
  // stays until ClearFinishStatus.
  if (!ClientSeasonId().empty()) _finishedSeasonId = ClientSeasonId();
  SetClientSeasonId({});
}

bool NewSeasonChecker::IsNewSeason() const {
  return _progress && _progress->IsActive() && _progress->SeasonId() != ClientSeasonId();
}

void NewSeasonChecker::ClearNewStatus() {
  if (_progress) SetClientSeasonId(_progress->SeasonId());
}

}  // namespace zr
