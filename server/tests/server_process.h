/*
 * Starts the "gameserver" program that lies beside the test's own executable, reads the port from
 * its first output and kills it on destruction.
 */
#pragma once

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <filesystem>
#include <string>

namespace zr {

// The server as its own process, which can be killed at any moment.
class ServerProcess {
 public:
  ServerProcess(const std::string& folder, uint16_t port) {
    int output[2];
    EXPECT_EQ(pipe(output), 0);
    _process = fork();
    if (_process == 0) {
      dup2(output[1], STDOUT_FILENO);
      std::string program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "gameserver";
      execl(program.c_str(), program.c_str(), "--port", std::to_string(port).c_str(), "--data",
            folder.c_str(), nullptr);
      // Reached only when execl fails.
      _exit(1);
    }
    // Without closing this copy of the writing end, a server that dies early would give no end of
    // file, and the read below would wait forever.
    close(output[1]);
    FILE* said = fdopen(output[0], "r");
    int listening = 0;
    EXPECT_EQ(std::fscanf(said, "Listening on port %d", &listening), 1);
    fclose(said);
    this->port = uint16_t(listening);
  }
  ~ServerProcess() {
    kill(_process, SIGKILL);
    waitpid(_process, nullptr, 0);
  }
  uint16_t port = 0;

 private:
  pid_t _process = 0;
};

}  // namespace zr
