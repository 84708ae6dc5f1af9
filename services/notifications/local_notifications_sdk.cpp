/*
 * Holds the schedule as one list in order of time and writes the whole list to a JSON file when it
 * changes. Cancelling an id goes through Schedule with no repetitions, so replacing and removing
 * share one path.
 */
#include "services/notifications/local_notifications_sdk.h"

#include <algorithm>
#include <fstream>

#include "foundation/time/calendar.h"
#include "platform/content/storage.h"
#include "platform/core/json.h"

namespace zr {

LocalTime LocalNotificationsSdk::Local::Now() const {
  const auto now = std::chrono::floor<std::chrono::seconds>(std::chrono::system_clock::now());
  // The zone's offset at this instant is added to the system time: 12:00 with an offset of 3600
  // seconds becomes 13:00 local.
  return LocalTime(now.time_since_epoch() + std::chrono::seconds(ToLocalTime(now).tm_gmtoff));
}

void LocalNotificationsSdk::Local::Schedule(int id, std::vector<Request> repetitions) {
  const size_t cancelled =
      std::erase_if(_scheduled, [id](const Request& request) { return request.id == id; });
  // Cancelling an id that has nothing scheduled leaves the file untouched.
  if (cancelled == 0 && repetitions.empty()) return;
  _scheduled.insert(_scheduled.end(), repetitions.begin(), repetitions.end());
  std::ranges::stable_sort(_scheduled, {}, &Request::moment);
  WriteFile();
}

void LocalNotificationsSdk::Local::CancelAll() {
  _scheduled.clear();
  WriteFile();
}

// The game never reads the file, so it needs no write that waits for the disk.
void LocalNotificationsSdk::Local::WriteFile() const {
  Json::Array list;
  for (const Request& request : _scheduled) {
    // The local count is passed on as a DateTime without conversion, so the text shows the
    // device's wall clock.
    list.push_back(Json::Object{{"id", request.id},
                                {"at", ToDateTimeText(DateTime(request.moment.time_since_epoch()))},
                                {"title", request.title},
                                {"text", request.text}});
  }
  std::ofstream(DataFiles::FullPath(file)) << Json(std::move(list)).Write(true) << '\n';
}

}  // namespace zr
