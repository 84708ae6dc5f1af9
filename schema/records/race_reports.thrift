// What a game keeps on its device until the game server has answered.

namespace * zr.schema

struct RaceReport {
  1: optional binary account,  // that has driven the race
  2: optional i32 method,  // the TRpcMethod that reports it
  3: optional binary request,
}

struct RaceReports {
  1: optional list<RaceReport> reports,  // oldest first
}
