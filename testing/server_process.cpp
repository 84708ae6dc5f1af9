#include "testing/server_process.h"

#include <fcntl.h>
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
      ADD_FAILURE() << "The game server logged an error, see below.";
    if (test.result()->Failed()) std::fputs(log.c_str(), stderr);
    if (ftruncate(fileno(file), 0) != 0) std::perror("The held log of the servers");
  }

  // Servers that outlive a test go on writing at the file's end, wherever that is.
  std::FILE* const file = [] {
    std::FILE* opened = std::tmpfile();
    fcntl(fileno(opened), F_SETFL, O_APPEND);
    return opened;
  }();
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

ServerProcess::~ServerProcess() {
  kill(_process, SIGKILL);
  waitpid(_process, nullptr, 0);
}

}  // namespace zr
