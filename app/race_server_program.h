#pragma once

namespace zr {

struct Options;

// The program as the dedicated server of one race: no window, no sound. It reads its assignment from the standard
// input and reports on the standard output (server/rules/race_assignment.h). It returns when the race is over, when
// nobody came, on SIGTERM, and when nobody reads its reports any more; it throws when it can't run the race.
void RunRaceServer(const Options& options);

// Time-outs keep their length on the wall clock, however fast the world runs.
void StretchNetworkTimeouts(int speed);

}  // namespace zr
