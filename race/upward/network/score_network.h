#pragma once

#include <optional>
#include <string>

#include "foundation/upward.h"

namespace zr {

// How gates and scores are shared between the race server and its clients.
class ScoreNetwork {
 public:
  class Absent;
  virtual ~ScoreNetwork() = default;

  virtual void SendCollectGate(int gateId, int count) = 0;  // to all clients
  // None without a network player.
  virtual std::optional<int> GetServerIdByParticipantId(const std::string& participantId) const = 0;
};

class ScoreNetwork::Absent : public ScoreNetwork {
  void SendCollectGate(int, int) override {}
  std::optional<int> GetServerIdByParticipantId(const std::string&) const override { return {}; }
};

}  // namespace zr
