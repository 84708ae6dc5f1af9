#pragma once

#include <string_view>

#include "foundation/upward.h"

namespace zr {

class Participant;

// What the race session asks of the connection between the race server and its clients.
class RaceNetwork {
 public:
  class Absent;
  virtual ~RaceNetwork() = default;

  virtual bool IsPreWarm() const = 0;      // the race scene is loaded ahead of any race
  virtual bool IsClockInited() const = 0;  // of a client: in step with the server
  virtual Ref<Participant> LocalPlayer() const = 0;
  virtual void SendDelayAuth() = 0;  // to the connections that waited for the opponents to be created
  virtual void SendRaceParam() = 0;  // to all clients
  virtual void UpdateScore() = 0;    // to all clients
  virtual void Finish(Participant& participant) = 0;
  virtual void FinishAll(std::string_view reason) = 0;
  virtual void ServerOpponentRespawn(Participant& participant) = 0;
  virtual void ServerUpdateCarRespawn(Participant& participant) = 0;
  virtual void ClearPlayers() = 0;  // at the end of the race scene
  virtual void Shutdown() = 0;
};

class RaceNetwork::Absent : public RaceNetwork {
  bool IsPreWarm() const override { return false; }
  bool IsClockInited() const override { return false; }
  Ref<Participant> LocalPlayer() const override { return {}; }
  void SendDelayAuth() override {}
  void SendRaceParam() override {}
  void UpdateScore() override {}
  void Finish(Participant&) override {}
  void FinishAll(std::string_view) override {}
  void ServerOpponentRespawn(Participant&) override {}
  void ServerUpdateCarRespawn(Participant&) override {}
  void ClearPlayers() override {}
  void Shutdown() override {}
};

}  // namespace zr
