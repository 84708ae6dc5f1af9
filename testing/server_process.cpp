#include "testing/server_process.h"

#include <gtest/gtest.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <stdexcept>
#include <utility>

namespace zr {
namespace {

// With --gtest_brief=1, as ctest runs the tests, what the servers log is held back like the test's own log: only a test
// that fails prints it. An error of a server fails the test, since no call may tell of it.
class HeldServerLog : public testing::EmptyTestEventListener {
 public:
  void OnTestEnd(const testing::TestInfo& test) override {
    std::ifstream held("/proc/self/fd/" + std::to_string(fileno(file)));
    const std::string log(std::istreambuf_iterator<char>(held), {});
    if (("\n" + log).find("\nERROR ") != std::string::npos)
      ADD_FAILURE() << "In " << test.test_suite_name() << '.' << test.name()
                    << " the game server logged an error, see below.";
    if (test.result()->Failed()) std::fputs(log.c_str(), stderr);
    // Race servers live a little longer than the game server that started them. What they still log is no fault of the
    // next test.
    std::fclose(std::exchange(file, std::tmpfile()));
  }

  std::FILE* file = std::tmpfile();
};

HeldServerLog* const heldLog = [] {
  auto* log = new HeldServerLog;
  testing::UnitTest::GetInstance()->listeners().Append(log);
  return log;
}();

}  // namespace

ServerProcess::ServerProcess(const std::string& folder, uint16_t wantedPort,
                             std::vector<std::string> options) {
  const std::string program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "gameserver";
  options.insert(options.begin(), {program, "--port", std::to_string(wantedPort), "--data", folder});
  std::vector<char*> arguments;
  for (std::string& option : options) arguments.push_back(option.data());
  arguments.push_back(nullptr);

  int output[2];
  if (pipe(output) != 0) throw std::runtime_error("no pipe for the game server");
  _process = fork();
  if (_process == 0) {
    prctl(PR_SET_PDEATHSIG, SIGKILL);  // a test that crashes leaves no server behind
    // When a shell ends that had started the tests in the background, the kernel hangs up on the stopped processes of its
    // group, so a server on hold would end.
    setpgid(0, 0);
    dup2(output[1], STDOUT_FILENO);
    if (testing::GTEST_FLAG(brief)) dup2(fileno(heldLog->file), STDERR_FILENO);
    execv(program.c_str(), arguments.data());
    _exit(1);
  }
  close(output[1]);
  FILE* said = fdopen(output[0], "r");
  const bool listens = std::fscanf(said, "Listening on port %hu", &port) == 1;
  std::fclose(said);
  if (!listens) throw std::runtime_error("the game server did not start");
}

void ServerProcess::SetOnHold(bool isOnHold) const {
  kill(_process, isOnHold ? SIGSTOP : SIGCONT);
  // On a busy machine its other threads go on for a while after the signal.
  siginfo_t stopped;
  if (isOnHold) waitid(P_PID, id_t(_process), &stopped, WSTOPPED | WEXITED | WNOWAIT);
}

ServerProcess::~ServerProcess() {
  kill(_process, SIGKILL);
  int status = 0;
  waitpid(_process, &status, 0);
  if (!WIFSIGNALED(status) || WTERMSIG(status) != SIGKILL)
    ADD_FAILURE() << "The game server ended by itself.";
}

}  // namespace zr
