/*
 * Lets code that loads scenes report its progress through an interface, with an Absent
 * implementation that discards the reports.
 */
#pragma once

#include <string_view>

#include "foundation/upward.h"

namespace zr {

// The four moments of a scene load, which the debug analytics report with their times.
class SceneLoadAnalytics {
 public:
  class Absent;
  virtual ~SceneLoadAnalytics() = default;
  // The views own nothing, so an implementation that keeps the text beyond the call has to copy
  // it. `comment` can be left out only in calls through this base, as the overrides in Absent
  // declare no default.
  virtual void SceneLoadingStarted(std::string_view scene, std::string_view comment = {}) = 0;
  virtual void SceneLoadingHalfwayFinished(std::string_view scene, std::string_view comment = {}) = 0;
  virtual void SceneLoadingBeforeActivation(std::string_view scene, std::string_view comment = {}) = 0;
  virtual void SceneLoadingFinished(std::string_view scene, std::string_view comment = {}) = 0;
};

class SceneLoadAnalytics::Absent : public SceneLoadAnalytics {
  void SceneLoadingStarted(std::string_view, std::string_view) override {}
  void SceneLoadingHalfwayFinished(std::string_view, std::string_view) override {}
  void SceneLoadingBeforeActivation(std::string_view, std::string_view) override {}
  void SceneLoadingFinished(std::string_view, std::string_view) override {}
};

}  // namespace zr
