#include "services/analytics/analytics_journal.h"

#include <filesystem>
#include <fstream>

#include "platform/content/storage.h"
#include "services/analytics/analytic_settings.h"

namespace zr {

// A line that can't be written is lost without a word: a full disk must not fill the log as well.
void AnalyticsJournal::Append(std::string_view table, const Json& event) {
  const std::string line = Json(Json::Object{{"table", table}, {"event", event}}).Write() + '\n';
  const std::filesystem::path path = DataFiles::FullPath(file);
  std::error_code error;
  const uintmax_t size = std::filesystem::file_size(path, error);
  if (error)
    std::filesystem::create_directories(path.parent_path(), error);
  else if (std::cmp_greater(size + line.size(), AnalyticSettings::Instance().journalBytes))
    DataFiles::Rename(file, previousFile);
  std::ofstream(path, std::ios::app | std::ios::binary) << line;
}

}  // namespace zr
