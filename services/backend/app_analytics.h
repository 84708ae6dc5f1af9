#pragma once

#include <string>
#include <string_view>

#include "foundation/startup/singletons.h"
#include "services/backend/backend_suite.h"

namespace zr {

// Switches the app analytics of the back-end suite on and passes events to them: screen views and funnel steps.
class AppAnalytics : public SingletonWhileEnabled<AppAnalytics> {
 public:
  static void TrackRichEvent(std::string_view name, const TextValues& values = {});
  static void TrackScreenView(const std::string& screen) {
    TrackRichEvent("screen_view", {{"screen_name", screen}});
  }

  void OnStarted() override;
};

// Keeps the last dynamic link that the back-end suite has received.
class DynamicLinks : public SingletonWhileEnabled<DynamicLinks> {
 public:
  const std::string& LastLink() const { return _lastLink; }

  void OnStarted() override;

 private:
  std::string _lastLink;
};

}  // namespace zr
