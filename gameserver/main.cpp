#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <memory>
#include <string>
#include <string_view>

#include "gameserver/game_server.h"
#include "platform/network/web_server.h"

namespace {

constexpr std::string_view help = R"(The game server for one machine.

  --port NUMBER     to listen on, 8080 when not given
  --data FOLDER     for the players' accounts; while a file "maintenance" lies there, nobody gets in
  --stand-by        waits while another one listens on the port, and takes over when it ends
  --content FOLDER  with the game's configuration, "content" when not given
)";

std::string DataFolder() {
  const char* data = std::getenv("XDG_DATA_HOME");
  const char* home = std::getenv("HOME");
  if (data && *data) return std::string(data) + "/zoomrails/gameserver";
  return home ? std::string(home) + "/.local/share/zoomrails/gameserver" : "data/gameserver";
}

struct Options : zr::GameServer::Settings {
  bool standBy = false;
};

Options ReadOptions(int count, char** arguments) {
  Options settings;
  settings.dataFolder = DataFolder();
  for (int i = 1; i < count; i++) {
    std::string_view name = arguments[i];
    if (name == "--stand-by") {
      settings.standBy = true;
      continue;
    }
    std::string_view value = ++i < count ? arguments[i] : "";
    if (name == "--port" && !value.empty())
      settings.port = static_cast<uint16_t>(std::stoi(std::string(value)));
    else if (name == "--data" && !value.empty())
      settings.dataFolder = value;
    else if (name == "--content" && !value.empty())
      settings.contentFolder = value;
    else
      throw std::invalid_argument(std::string(help));
  }
  return settings;
}

}  // namespace

int main(int count, char** arguments) {
  try {
    // Before any other thread starts, so that all leave these signals to this one.
    sigset_t signals;
    sigemptyset(&signals);
    sigaddset(&signals, SIGINT);
    sigaddset(&signals, SIGTERM);
    pthread_sigmask(SIG_BLOCK, &signals, nullptr);

    Options settings = ReadOptions(count, arguments);
    std::filesystem::create_directories(settings.dataFolder);
    std::filesystem::permissions(settings.dataFolder, std::filesystem::perms::owner_all);
    const timespec second{1, 0};
    for (std::unique_ptr<zr::GameServer> server; !server;) {
      try {
        server = std::make_unique<zr::GameServer>(settings);
      } catch (const zr::PortTaken&) {
        if (!settings.standBy) throw;
        if (sigtimedwait(&signals, nullptr, &second) > 0) return 0;
        continue;
      }
      std::printf("Listening on port %d\n", server->Port());
      std::fflush(stdout);
      int signal = 0;
      sigwait(&signals, &signal);
    }
    return 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
