#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/core/life.h"
#include "schema/enumerations/rpc.h"
#include "schema/types/race_reports.h"
#include "server/facade/server_method.h"

namespace zr {

template <schema::TRpcMethod number, class... Rules>
constexpr schema::TRpcMethod NumberOf(const server::ServerMethod<number, Rules...>&) {
  return number;
}

// The campaign refuses a report by a code, the others by an error.
bool IsCounted(const auto& reply) {
  if constexpr (requires { reply.code; })
    return int(*reply.code) == 0;
  else
    return true;
}

// The reports of races that the game server hasn't answered yet. They lie in the data folder, so that a race counts also if
// the game ends before the answer comes. One that got no answer goes out again when the player is in the garage and
// connected, and before he starts another race. Each is only for the account that has driven the race.
class UnansweredReports : public Living {
 public:
  using Report = std::shared_ptr<schema::RaceReport>;

  static UnansweredReports& Current();
  UnansweredReports();  // with those of earlier runs of the game

  // For ReportRace, which sends the report itself and then tells what came of it.
  Report Keep(schema::TRpcMethod method, const std::string& request);
  void Settle(const Report& report);
  void SendLater(const Report& report);

  bool AreDue() const { return !Due().empty(); }
  // Those that are due. One that the server has answered may be due still: it couldn't count the race at that moment.
  void Send(const std::function<void(bool areAnswered)>& onEnd = {});

  static void TellOfLateRace(bool counts);

 private:
  std::vector<Report> Due() const;
  void SendInGarage();
  void Save() const;

  schema::RaceReports _kept;
  std::vector<Report> _unsent;  // those of `_kept` for whose answer nobody waits
};

}  // namespace zr
