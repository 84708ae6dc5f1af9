#pragma once

#include <optional>
#include <string>

#include "schema/enumerations/common.h"
#include "services/ads/ad_network.h"
#include "services/analytics/base_analytic_event.h"

namespace zr {

// Sends "ad_start" and "ad_end" for every rewarded video, and tells the attribution service and the game server of it.
class AnalyticEventAdEnd : public BaseAnalyticEvent<AnalyticEventAdEnd> {
 public:
  void OnCreated() override;

 private:
  void OnVideoAdStart(const std::string& placement, std::optional<schema::UniqueEvent> uniqueEvent,
                      const std::string& source);
  void OnVideoAdEnd(const AdVideoResult& result);

  int _runningVideos = 0;  // a request during a video fails at once, and must not take that video's event
};

}  // namespace zr
