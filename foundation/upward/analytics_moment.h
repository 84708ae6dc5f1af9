#pragma once

#include <string_view>

#include "platform/core/json.h"
#include "platform/core/notification.h"

namespace zr {

// Lower layers report here what happened: a name and whatever belongs to it. Analytics listens and makes its events of
// them; nobody does until then.
//
//   onAnalyticsMoment.SafetyInvoke("Intro.End", Json::Object{{"choice", "Skip"}});
inline Notification<std::string_view, const Json&> onAnalyticsMoment;

}  // namespace zr
