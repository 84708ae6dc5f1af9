#include "testing/server_process.h"

#include <gtest/gtest.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <filesystem>
#include <stdexcept>

namespace zr {
namespace {

// With --gtest_brief=1, as ctest runs the tests, what the servers log is held back like the test's own log: only a test
// that fails prints it. No refusal is missed for that, since the game logs each refused call as an error.
class HeldServerLog : public testing::EmptyTestEventListener {
 public:
  void OnTestEnd(const testing::TestInfo& test) override {
    char text[4096];
    std::rewind(file);
    while (const size_t length = test.result()->Failed() ? std::fread(text, 1, sizeof text, file) : 0)
      std::fwrite(text, 1, length, stderr);
    std::rewind(file);
    if (ftruncate(fileno(file), 0) != 0) std::perror("The held log of the servers");
  }

  std::FILE* const file = std::tmpfile();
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
