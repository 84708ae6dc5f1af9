#pragma once

#include <atomic>
#include <memory>
#include <string>

#include "platform/scene/routine.h"

// Questions about this machine's place in the network. The slow ones run on a thread of their own:
//
//   const auto lookup = HostLookup::Start("example.org");
//   co_await For(lookup);
namespace zr {

std::string LocalIPv4Address();  // of the first wired or wireless interface; empty without one
std::string LocalHostName();

class HostLookup : public WaitObject {
 public:
  static std::shared_ptr<HostLookup> Start(const std::string& host);  // done at once for a dotted number

  bool KeepWaiting() override { return !_isDone; }
  const std::string& Address() const { return _address; }  // the first IPv4 one; empty when there is none

 private:
  std::string _address;
  std::atomic<bool> _isDone = false;
};

// One ICMP echo. It fails after two seconds, and at once where the system doesn't let programs send one.
class Ping : public WaitObject {
 public:
  static std::shared_ptr<Ping> Start(const std::string& address);

  bool KeepWaiting() override { return !_isDone; }
  int Milliseconds() const { return _milliseconds; }  // rounded up; -1 after a failure

 private:
  int _milliseconds = -1;
  std::atomic<bool> _isDone = false;
};

}  // namespace zr
