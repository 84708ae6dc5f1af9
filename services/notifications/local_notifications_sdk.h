#pragma once

#include <chrono>
#include <string>
#include <vector>

#include "platform/core/notification.h"
#include "services/outside.h"

namespace zr {

// A moment on the device's own clock and calendar.
using LocalTime = std::chrono::local_seconds;

// The device's service that shows notifications while the game is not running.
class LocalNotificationsSdk {
 public:
  struct Request {
    LocalTime moment;
    std::string title, text;
    int id = 0;
  };

  class Local;
  virtual ~LocalNotificationsSdk() = default;
  virtual void Initialize() = 0;
  virtual bool IsInitialized() const = 0;
  virtual LocalTime Now() const = 0;
  // Takes the place of everything that was scheduled under the id.
  virtual void Schedule(int id, std::vector<Request> repetitions) = 0;
  virtual void Cancel(int id) = 0;
  virtual void CancelAll() = 0;

  Notification<int /*id*/> onTapped;
  Notification<const std::vector<int>& /*ids*/> onReceived;  // while the game runs
};

// Shows nothing, and keeps the schedule where it can be looked at: here, and as a file in the data folder.
class LocalNotificationsSdk::Local : public LocalNotificationsSdk {
 public:
  static constexpr std::string_view file = "notifications.json";

  const std::vector<Request>& Scheduled() const { return _scheduled; }  // the earliest first

  void Initialize() override { _isInitialized = true; }
  bool IsInitialized() const override { return _isInitialized; }
  LocalTime Now() const override;
  void Schedule(int id, std::vector<Request> repetitions) override;
  void Cancel(int id) override { Schedule(id, {}); }
  void CancelAll() override;

 private:
  void WriteFile() const;

  bool _isInitialized = false;
  std::vector<Request> _scheduled;
};

}  // namespace zr
