#pragma once

#include <string>
#include <vector>

#include "services/analytics/base_analytic_event.h"

namespace zr::schema {
struct TDailyTaskProgress;
}

namespace zr {

// Reports the start, the levels and the end of a season, and the life of its daily and trial tasks. It keeps in the
// preferences which tasks it has reported as active, and compares them with the profile at every update.
class AnalyticEventSeasons : public BaseAnalyticEvent<AnalyticEventSeasons> {
 public:
  void OnStarted() override;

 private:
  using Ids = std::vector<std::string>;
  struct Tasks {
    std::string seasonId;
    int refreshTime = 0;        // of the set of daily tasks that is followed; 0: none
    Ids ids;                    // reported as active and not yet as ended
    int refreshTimeTrials = 0;  // Unix seconds of the last look at the trials; 0: none
    Ids idsTrials;
    static void Describe(FieldTable& table);
  };

  static void SendSeasonEvent(std::string_view name, const std::string& seasonId);
  void OnProfileUpdate();
  // These tell whether the record has changed.
  bool UpdateDailyTasks(bool isActive);
  bool UpdateTrialTasks(bool isActive);

  void Activate(Ids& ids, const std::string& id) const;
  bool EndCompleted(Ids& ids,
                    const std::vector<std::shared_ptr<schema::TDailyTaskProgress>>& progresses) const;
  void FailAll(Ids& ids) const;
  void SendTaskEnd(const std::string& id, std::string_view how) const;

  Tasks _tasksData;
};

}  // namespace zr
