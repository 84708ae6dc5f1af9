#pragma once

#include <string_view>

#include "foundation/upward/scene_load_analytics.h"
#include "foundation/upward/tutorial_state.h"
#include "services/analytics/base_analytic_event.h"

namespace zr {

// Sends "debug" events from the places where players wait or get stuck: scene loads, the unpack screen, tutorial steps
// that find unexpected data, and the reconnect window. The scene loader reports through SceneLoadAnalytics.
class AnalyticEventDebug : public BaseAnalyticEvent<AnalyticEventDebug>, public SceneLoadAnalytics {
 public:
  static void UnpackTapFirstTap(std::string_view comment = {});
  static void UnpackTapFinalTap(std::string_view comment = {});
  static void SendTutorialDebug(TutorialStepName step, std::string_view message,
                                std::string_view comment = {});
  static void SendShowReconnect(std::string_view issue);  // the name of the window's TypeIssue

  void OnCreated() override { Upward<SceneLoadAnalytics>::Offer(this); }

 private:
  void SceneLoadingStarted(std::string_view scene, std::string_view comment) override;
  void SceneLoadingHalfwayFinished(std::string_view scene, std::string_view comment) override;
  void SceneLoadingBeforeActivation(std::string_view scene, std::string_view comment) override;
  void SceneLoadingFinished(std::string_view scene, std::string_view comment) override;

  // `since` is the real time from which a timed step is measured.
  static void Send(std::string_view step, std::string_view scene, std::string_view comment,
                   std::optional<double> since = {});

  double _startLoadingTime = 0, _firstTapTime = 0;  // real seconds
};

}  // namespace zr
