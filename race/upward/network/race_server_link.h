#pragma once

#include "foundation/upward.h"

namespace zr {

// What the HUD asks of a client's connection to the race server.
class RaceServerLink {
 public:
  class Absent;
  virtual ~RaceServerLink() = default;
  virtual int RoundTripTime() const = 0;        // milliseconds
  virtual int LostIncomingPackets() const = 0;  // since the connection was made
  virtual int LostOutgoingPercent() const = 0;
  virtual bool IsReadyToStart() const = 0;  // and the server has been told
  virtual bool IsCanSkipStartTimer() const = 0;
  virtual void SendSkipStartTimer() = 0;
  virtual void SendEmotion(int type) = 0;  // the server relays it to everybody
};

class RaceServerLink::Absent : public RaceServerLink {
  int RoundTripTime() const override { return 0; }
  int LostIncomingPackets() const override { return 0; }
  int LostOutgoingPercent() const override { return 0; }
  bool IsReadyToStart() const override { return false; }
  bool IsCanSkipStartTimer() const override { return false; }
  void SendSkipStartTimer() override {}
  void SendEmotion(int) override {}
};

}  // namespace zr
