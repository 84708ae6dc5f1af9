/*
 * Runs a function in a forked child and passes the turn between the two processes over a socket
 * pair. The child works until it calls EndTurn, which sends its news and blocks until an order
 * comes. The parent reads the news with AwaitTurnEnd, then lets the child go on with StartTurn. It
 * begins with AwaitTurnEnd, since the first turn starts in the constructor.
 */
#include "testing/lockstep_process.h"

#include <signal.h>
#include <sys/prctl.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <system_error>
#include <utility>

namespace zr {

namespace {

// A message has a leading byte, so that an empty one differs from the end of the connection.
void SendTurnMessage(int socket, const std::string& text) {
  const std::string message = ">" + text;
  send(socket, message.data(), message.size(), MSG_NOSIGNAL);
}

std::optional<std::string> ReceiveTurnMessage(int socket) {
  // Peeking with MSG_TRUNC gives the whole length of the next packet and leaves it queued, so the
  // buffer fits exactly.
  const ssize_t size = recv(socket, nullptr, 0, MSG_PEEK | MSG_TRUNC);
  if (size <= 0) return {};
  std::string message(static_cast<size_t>(size), '\0');
  recv(socket, message.data(), message.size(), 0);
  return message.substr(1);
}

}  // namespace

LockstepProcess::LockstepProcess(const std::function<void(const EndTurn&)>& run) {
  int ends[2];
  // Text still in the stdio buffers would be copied by the fork and written by both processes.
  std::fflush(nullptr);
  if (socketpair(AF_UNIX, SOCK_SEQPACKET | SOCK_CLOEXEC, 0, ends) != 0 || (_process = fork()) < 0)
    throw std::system_error(errno, std::generic_category(), "can't fork the test");
  const bool isChild = _process == 0;
  _socket = ends[isChild];
  close(ends[!isChild]);
  if (!isChild) return;

  prctl(PR_SET_PDEATHSIG, SIGKILL);
  try {
    run([this](const std::string& news) {
      SendTurnMessage(_socket, news);
      const std::optional<std::string> order = ReceiveTurnMessage(_socket);
      if (!order) _exit(1);
      return *order;
    });
  } catch (const std::exception& error) {
    std::fprintf(stderr, "A forked part of the test has failed: %s\n", error.what());
  }
  std::fflush(nullptr);
  _exit(0);  // never back into the test
}

std::optional<std::string> LockstepProcess::AwaitTurnEnd() { return ReceiveTurnMessage(_socket); }

void LockstepProcess::StartTurn(const std::string& order) { SendTurnMessage(_socket, order); }

void LockstepProcess::Kill() {
  if (_process <= 0) return;
  kill(_process, SIGKILL);
  // Reaps the child, and the -1 makes a second Kill, such as the destructor's, do nothing.
  waitpid(std::exchange(_process, -1), nullptr, 0);
  close(std::exchange(_socket, -1));
}

}  // namespace zr
