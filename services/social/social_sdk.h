#pragma once

#include <string>
#include <vector>

#include "services/outside.h"

namespace zr {

// The social network's SDK, as far as it measures the use of the game and serves advertising.
class SocialSdk {
 public:
  struct DataProcessingOptions {
    std::vector<std::string> options;
    int country = 0, state = 0;
  };

  class Local;
  virtual ~SocialSdk() = default;
  virtual bool IsInitialized() const = 0;
  virtual void SetUserId(const std::string& id) = 0;
  virtual void SetAutoLogAppEvents(bool enabled) = 0;
  virtual void SetAdvertiserIdCollection(bool enabled) = 0;
  virtual void SetAdvertiserTracking(bool enabled) = 0;
  virtual void SetDataProcessingOptions(const DataProcessingOptions& options) = 0;
  virtual void ActivateApp() = 0;
};

// The social network is not available: its SDK never starts.
class SocialSdk::Local : public SocialSdk {
 public:
  bool IsInitialized() const override { return false; }
  void SetUserId(const std::string&) override {}
  void SetAutoLogAppEvents(bool) override {}
  void SetAdvertiserIdCollection(bool) override {}
  void SetAdvertiserTracking(bool) override {}
  void SetDataProcessingOptions(const DataProcessingOptions&) override {}
  void ActivateApp() override {}
};

}  // namespace zr
