#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "foundation/text/text.h"
#include "platform/core/json.h"
#include "services/outside.h"

namespace zr {

// The event-upload service. It owns the analytics sessions and the device's ids, and buffers its own automatic events;
// the game's events don't pass through it.
class EventUploadSdk {
 public:
  struct Configuration {
    std::string writeOnlyApiKey, database, table, encryptionKey;
    bool appLifecycleEvents = false, customEvents = false;
    bool appendDeviceModel = false, appendAppInformation = false, appendLocale = false;
    std::string uploadTimeColumn;  // where the server writes the time of the upload
  };
  using OnError = std::function<void(const std::string& code, const std::string& detail)>;

  class Local;
  virtual ~EventUploadSdk() = default;
  virtual void Configure(const Configuration& configuration) = 0;
  virtual void SetAppendDeviceId(bool append) = 0;  // off at first
  virtual std::string DeviceId() = 0;
  virtual void RequestAdvertisingId(std::function<void(const std::string&)> onAnswer) = 0;
  virtual void StartGlobalSession() = 0;
  virtual void EndGlobalSession() = 0;
  virtual std::optional<std::string> GlobalSessionId() const = 0;
  virtual void SendAppStartEvent() = 0;
  virtual void UploadEvents(OnError onError) = 0;
};

// Makes up the ids itself and uploads into the journal. This machine has no advertising id, so that is never answered.
class EventUploadSdk::Local : public EventUploadSdk {
 public:
  void Configure(const Configuration& configuration) override { _table = configuration.table; }
  void SetAppendDeviceId(bool append) override { _appendDeviceId = append; }
  std::string DeviceId() override;
  void RequestAdvertisingId(std::function<void(const std::string&)>) override {}
  void StartGlobalSession() override { _sessionId = NewGuid(); }
  void EndGlobalSession() override { _sessionId.reset(); }
  std::optional<std::string> GlobalSessionId() const override { return _sessionId; }
  void SendAppStartEvent() override;
  void UploadEvents(OnError onError) override;

 private:
  std::string _table;
  bool _appendDeviceId = false;
  std::optional<std::string> _sessionId;
  std::vector<Json> _buffer;
};

}  // namespace zr
