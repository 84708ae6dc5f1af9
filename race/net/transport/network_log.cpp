/*
 * Keeps the race network's recent lines in memory and writes the server log file. Both halves hold
 * their data in WorldState. A line enters through AddText, which stamps, escapes and stores it,
 * and then passes it on to the server log and the program's log as the two switches say.
 * LogManager appends each text to a file whose name is fixed when its state is made.
 */
#include "race/net/transport/network_log.h"

#include <unistd.h>

#include <chrono>
#include <fstream>

#include "foundation/text/text.h"
#include "foundation/time/calendar.h"
#include "platform/canvas/text/label.h"
#include "platform/core/world_state.h"

namespace zr {

namespace {

struct NetworkLogState {
  std::deque<std::string> listMsg;
  size_t size = 0;
  bool verbose = false, isDebug = true, isCopiedToServerLog = false;
};

auto WallClock() { return std::chrono::floor<std::chrono::milliseconds>(std::chrono::system_clock::now()); }

std::string ServerLogFileIn(std::string_view folder) {
  return Format("{0}/build{1}_{2}.log", folder, WallClock().time_since_epoch().count(), getpid());
}

struct ServerLogState {
  std::string file = ServerLogFileIn("/local/game");
  bool hasFailed = false;
};

}  // namespace

void NetworkLog::AddText(std::string_view text) {
  NetworkLogState& log = WorldState<NetworkLogState>();
  const auto now = WallClock();
  const std::string line =
      Format("<color=white>[{0}.{1:000}] {2}</color>", ReplaceAll(ToDateTimeText(DateTime(now)), ".", "-"),
             now.time_since_epoch().count() % 1000, EscapeRichText(text));
  // The size is a running sum of the stored lines, tags included, so whatever is pushed or popped
  // must change it too. The 101st line pushes out the first.
  log.size += log.listMsg.emplace_back(line).size();
  if (log.listMsg.size() > maxLogs) {
    log.size -= log.listMsg.front().size();
    log.listMsg.pop_front();
  }
  if (log.isCopiedToServerLog) LogManager::AddServerLog(line);
  if (log.isDebug) LogInfo("<color=yellow>NetworkLog:</color> {0}", line);
}

bool NetworkLog::Verbose() { return WorldState<NetworkLogState>().verbose; }
void NetworkLog::SetVerbose(bool isOn) { WorldState<NetworkLogState>().verbose = isOn; }
void NetworkLog::SetCopyToServerLog(bool isOn) { WorldState<NetworkLogState>().isCopiedToServerLog = isOn; }
void NetworkLog::SetDebug(bool isOn) { WorldState<NetworkLogState>().isDebug = isOn; }
const std::deque<std::string>& NetworkLog::Lines() { return WorldState<NetworkLogState>().listMsg; }
size_t NetworkLog::Size() { return WorldState<NetworkLogState>().size; }

// Shows the first eighth: 32 characters leave 4 and "...", fewer than 8 leave only "...". An empty
// value stays empty, so the log shows that there was none.
std::string NetworkLog::Masked(std::string_view secret) {
  return secret.empty() ? "" : Format("{0}...", secret.substr(0, secret.size() / 8));
}

// Replaces the whole state, so the new file gets a fresh time in its name and may warn once again.
void LogManager::SetFolder(const std::string& folder) {
  WorldState<ServerLogState>() = {ServerLogFileIn(folder)};
}

const std::string& LogManager::LogFile() { return WorldState<ServerLogState>().file; }

void LogManager::HandleLog(std::string_view text, std::string_view stackTrace, LogLevel) {
  std::ofstream file(LogFile(), std::ios::app);
  // The flag is raised before the warning is logged, so a warning that found its way back here
  // could not cause another.
  if (!(file << text << ' ' << stackTrace << std::endl) &&
      !std::exchange(WorldState<ServerLogState>().hasFailed, true))
    LogWarning("Can't write to {0}", LogFile());
}

}  // namespace zr
