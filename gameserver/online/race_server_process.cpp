#include "gameserver/online/race_server_process.h"

#include <spawn.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cerrno>
#include <csignal>
#include <cstring>
#include <utility>

#include "platform/core/application.h"
#include "platform/core/log.h"
#include "server/rules/game_version.h"

namespace zr {

namespace {

// The program gets none of this server's connections, and none of its blocked signals. In a process group of its own it
// doesn't get the terminal's Ctrl+C either, after which this server waits for it. Gives the system's error.
int SpawnOnSocket(pid_t& process, std::vector<std::string>& commandLine, int socket) {
  std::vector<char*> arguments;
  for (std::string& argument : commandLine) arguments.push_back(argument.data());
  arguments.push_back(nullptr);

  posix_spawn_file_actions_t files;
  posix_spawn_file_actions_init(&files);
  posix_spawn_file_actions_adddup2(&files, socket, STDIN_FILENO);
  posix_spawn_file_actions_adddup2(&files, socket, STDOUT_FILENO);
  posix_spawn_file_actions_addclosefrom_np(&files, STDERR_FILENO + 1);
  posix_spawnattr_t attributes;
  posix_spawnattr_init(&attributes);
  sigset_t noSignals;
  sigemptyset(&noSignals);
  posix_spawnattr_setsigmask(&attributes, &noSignals);
  posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSIGMASK | POSIX_SPAWN_SETPGROUP);

  const int error = posix_spawn(&process, arguments[0], &files, &attributes, arguments.data(), environ);
  posix_spawnattr_destroy(&attributes);
  posix_spawn_file_actions_destroy(&files);
  return error;
}

}  // namespace

RaceServerProcess::RaceServerProcess(std::vector<std::string> commandLine, const RaceAssignment& assignment)
    : _secret(assignment.secret) {
  int ends[2];
  if (socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, ends) != 0) return;
  _socket = ends[0];
  Tell(assignment.Write());
  if (const int error = SpawnOnSocket(_process, commandLine, ends[1])) {
    LogWarning("The race server {0} can't be started: {1}", commandLine[0], std::strerror(error));
    _process = 0;
  }
  close(ends[1]);
}

RaceServerProcess::~RaceServerProcess() {
  if (_socket >= 0) close(_socket);
  if (_process == 0) return;
  kill(_process, SIGKILL);
  waitpid(_process, nullptr, 0);
}

void RaceServerProcess::Tell(std::string line) const {
  line += '\n';  // far less than the socket holds
  if (!HasEnded()) send(_socket, line.data(), line.size(), MSG_DONTWAIT | MSG_NOSIGNAL);
}

void RaceServerProcess::Listen() {
  constexpr size_t mostAtOnce = 64 << 10;  // bytes; also the longest line
  if (HasEnded()) return;
  std::string received(mostAtOnce, '\0');
  const ssize_t size = recv(_socket, received.data(), received.size(), MSG_DONTWAIT);
  if (size < 0 && (errno == EAGAIN || errno == EINTR)) return;
  if (size <= 0 || _unread.size() > mostAtOnce) {
    close(std::exchange(_socket, -1));
    return;
  }
  _unread.append(received, 0, static_cast<size_t>(size));
  for (size_t end; (end = _unread.find('\n')) != std::string::npos; _unread.erase(0, end + 1))
    TakeLine(std::string_view(_unread).substr(0, end));
}

void RaceServerProcess::TakeLine(std::string_view line) {
  const std::optional<RaceServerReport> report = RaceServerReport::Read(line);
  if (!report || report->secret != _secret) return;
  // Built anew since this server started, or older than it: its roads are others than those of the players.
  if (CompareWithOwnVersion(report->version) != 0) {
    LogError("The race server has version {0} in place of {1}: build both, and start the game server anew",
             report->version, Application::version);
    _isOfOtherVersion = true;
    close(std::exchange(_socket, -1));
    return;
  }
  if (_port == 0) _port = report->readyOnPort;
  if (!report->arrived.empty()) _arrived.insert(report->arrived);
  if (report->result) _results.push_back(*report->result);
}

}  // namespace zr
