/*
 * Runs the game's program in a child process and gives a test its output and its end. The
 * constructor writes the input to a temporary folder, then forks a child that reads and writes
 * files there. Once Status has reaped the child, the kept status stops Signal and the destructor
 * from using the process number again.
 */
#pragma once

#include <fcntl.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>
#include <fstream>
#include <optional>
#include <string>
#include <vector>

#include "testing/temporary_folder.h"

namespace zr {

// A file that can't be opened reads as empty text.
inline std::string TextOfFile(const std::filesystem::path& path) {
  std::ifstream file(path);
  return {std::istreambuf_iterator<char>(file), {}};
}

// The real game as a process of its own, which is killed without warning when this goes.
class GameProcess {
 public:
  static std::string Program() {
    return std::filesystem::read_symlink("/proc/self/exe").replace_filename("game");
  }

  explicit GameProcess(std::vector<std::string> options, const std::string& input = {}) {
    _folder.Write("input", input);
    options.insert(options.begin(), Program());
    std::vector<char*> arguments;
    for (std::string& option : options) arguments.push_back(option.data());
    arguments.push_back(nullptr);
    const std::string in = _folder.Path() / "input", out = _folder.Path() / "output";
    _process = fork();
    // The parent is done here; the rest runs only in the child, which leaves by _exit if execv
    // fails, without the test's own cleanup.
    if (_process != 0) return;
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    dup2(open(in.c_str(), O_RDONLY), STDIN_FILENO);
    dup2(open(out.c_str(), O_WRONLY | O_CREAT, 0600), STDOUT_FILENO);
    execv(arguments[0], arguments.data());
    _exit(1);
  }
  ~GameProcess() {
    Signal(SIGKILL);
    if (!_status) waitpid(_process, nullptr, 0);
  }

  std::string Output() const { return TextOfFile(_folder.Path() / "output"); }
  void Signal(int signal) const {
    if (!_status) kill(_process, signal);
  }
  // None while it runs; 0 when it has ended well.
  std::optional<int> Status() {
    // waitpid reports an end only once, so it is kept. This is the raw wait status: exit code 1
    // reads as 256.
    if (int status; !_status && waitpid(_process, &status, WNOHANG) == _process) _status = status;
    return _status;
  }

 private:
  TemporaryFolder _folder;
  pid_t _process;
  std::optional<int> _status;
};

}  // namespace zr
