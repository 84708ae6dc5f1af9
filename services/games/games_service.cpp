/*
 * Keeps achievement progress in a text file that is read again for each request, so nothing is
 * held in memory between calls. A progress report rewrites the whole file with one percentage
 * replaced. The callbacks are called before the request returns.
 */
#include "services/games/games_service.h"

#include <sstream>

#include "platform/content/storage.h"
#include "platform/core/format.h"

namespace zr {

std::vector<GamesService::Achievement> GamesService::Local::Read() {
  std::vector<Achievement> achievements;
  std::istringstream lines(DataFiles::Read(fileName).value_or(""));
  for (Achievement entry; lines >> entry.id >> entry.percentCompleted;) achievements.push_back(entry);
  return achievements;
}

bool GamesService::Local::IsSignedIn() const { return DataFiles::Exists(fileName); }

void GamesService::Local::LoadAchievements(LateCallback<const std::vector<Achievement>&> onLoaded) {
  onLoaded(Read());
}

void GamesService::Local::ReportProgress(const std::string& id, double percent, LateCallback<bool> onDone) {
  std::string text;
  bool isKnown = false;
  for (const Achievement& entry : Read()) {
    isKnown |= entry.id == id;
    text += Format("{0} {1}\n", entry.id, entry.id == id ? percent : entry.percentCompleted);
  }
  // With an unknown id the write is skipped, the file stays as it was and the caller gets false.
  onDone(isKnown && DataFiles::Write(fileName, text));
}

}  // namespace zr
