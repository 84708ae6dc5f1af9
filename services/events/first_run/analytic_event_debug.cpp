/*
 * Reports steps of loading, unpacking, the tutorial and reconnecting, some with the time they
 * took. A first step stores the real time in the component, and the later ones pass it to Send,
 * which works out the difference. So SceneLoadingStarted has to come before the other loading
 * steps, and UnpackTapFirstTap before UnpackTapFinalTap.
 */
#include "services/events/first_run/analytic_event_debug.h"

#include "platform/core/format.h"
#include "platform/core/system_info.h"
#include "platform/core/time.h"
#include "platform/scene/world.h"

namespace zr {

namespace {

const std::string& ActiveSceneName() { return World::Current().ActiveScene().Name(); }

}  // namespace

void AnalyticEventDebug::SceneLoadingStarted(std::string_view scene, std::string_view comment) {
  // One start time is kept, so the later steps are measured from the latest start, whichever scene
  // they name.
  _startLoadingTime = Time::RealNow();
  Send("start_loading", scene, comment);
}

void AnalyticEventDebug::SceneLoadingHalfwayFinished(std::string_view scene, std::string_view comment) {
  Send("loaded_50", scene, comment, _startLoadingTime);
}

void AnalyticEventDebug::SceneLoadingBeforeActivation(std::string_view scene, std::string_view comment) {
  Send("loaded_100", scene, comment, _startLoadingTime);
}

void AnalyticEventDebug::SceneLoadingFinished(std::string_view scene, std::string_view comment) {
  Send("finish_loading", scene, comment, _startLoadingTime);
}

void AnalyticEventDebug::UnpackTapFirstTap(std::string_view comment) {
  // Send does not look for the component itself, so the static methods that call it do.
  if (!Instance()) return;
  Instance()->_firstTapTime = Time::RealNow();
  Send("unpacktap_firsttap", ActiveSceneName(), comment);
}

void AnalyticEventDebug::UnpackTapFinalTap(std::string_view comment) {
  if (Instance()) Send("unpacktap_finaltap", ActiveSceneName(), comment, Instance()->_firstTapTime);
}

void AnalyticEventDebug::SendTutorialDebug(TutorialStepName step, std::string_view message,
                                           std::string_view comment) {
  if (Instance()) Send(Format("debug_tutorial {0} {1}", step, message), ActiveSceneName(), comment);
}

void AnalyticEventDebug::SendShowReconnect(std::string_view issue) {
  if (!Instance()) return;
  // The network is asked at the moment of sending. The comment reads "issue = " and the name, with
  // the addition just when there is no connection.
  Send("reconnect", ActiveSceneName(),
       Format("issue = {0}{1}", issue, SystemInfo::IsNetworkReachable() ? "" : ", internet not reachable"));
}

void AnalyticEventDebug::Send(std::string_view step, std::string_view scene, std::string_view comment,
                              std::optional<double> since) {
  // Whole seconds: 2.6 is sent as 3. A step without a starting time sends 0.
  Json::Object fields = {{"time_spent", since ? Json(std::nearbyint(Time::RealNow() - *since)) : Json(0)}};
  if (!comment.empty()) fields.emplace_back("comment", comment);
  fields.insert(fields.end(), {{"build", "live"}, {"step_name", step}, {"scene_name", scene}});
  LogAtOnce("debug", fields, true);
}

template struct Registered<AnalyticEventDebug>;

}  // namespace zr
