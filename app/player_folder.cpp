#include "app/player_folder.h"

#include <fcntl.h>
#include <sys/file.h>

#include <algorithm>
#include <cctype>
#include <cerrno>
#include <filesystem>
#include <fstream>
#include <functional>
#include <iterator>
#include <map>
#include <stdexcept>

#include "app/options.h"
#include "platform/core/json.h"

namespace zr {

namespace fs = std::filesystem;

namespace {

constexpr const char* preferencesFile = "preferences.json";
constexpr const char* accountFile = "secrets.json";

// False when another game has it. The lock ends with the process.
bool Lock(const fs::path& folder) {
  std::error_code ignored;
  fs::create_directories(folder, ignored);
  const int lock = open((folder / "lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, S_IRUSR | S_IWUSR);
  if (lock < 0)  // without an account of his own, every start would make a new player
    throw std::runtime_error(folder.string() + " can't be written; --data FOLDER keeps your files elsewhere");
  return flock(lock, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}

// Of the player's settings, those that belong to the device.
void TakeOverDeviceSettings(const fs::path& from, const fs::path& to) try {
  constexpr const char* settings[] = {"savedSoundVolume", "savedMusicVolume", "savedInput",
                                      "steeringSensivity", "ZRQualitySettings.current"};
  std::ifstream file(from, std::ios::binary);
  if (!file || fs::exists(to)) return;
  const Json all = Json::Parse(std::string(std::istreambuf_iterator<char>(file), {}));
  Json taken = Json::Object();
  for (const char* name : settings)
    if (all.Has(name)) taken.Set(name, all[name]);
  std::ofstream(to) << taken.Write(true);
} catch (const JsonError&) {  // a damaged file is told of when the game starts in its own folder
}

}  // namespace

PlayerFolder::PlayerFolder(const Options& options)
    : _path(options.DataFolder()), _server(_path.empty() ? "" : options.ServerFolder()) {
  if (_path.empty()) return;
  if (!Lock(_path)) throw std::runtime_error("Already running; for a second player use --data FOLDER");
  if (_server.empty()) return;
  const fs::path usual = fs::path(_path).parent_path().parent_path();
  TakeOverDeviceSettings(usual / preferencesFile, fs::path(_path) / preferencesFile);
}

std::vector<std::string> PlayerFolder::KnownServers() const {
  if (_server.empty() || fs::exists(fs::path(_path) / accountFile)) return {};
  std::multimap<fs::file_time_type, std::string, std::greater<>> servers;
  for (const fs::directory_entry& folder : fs::directory_iterator(fs::path(_path).parent_path()))
    if (fs::exists(folder.path() / accountFile))
      servers.emplace(fs::last_write_time(folder.path()), folder.path().filename());
  std::vector<std::string> names;
  for (const auto& [time, name] : servers) names.push_back(name);
  return names;
}

bool PlayerFolder::TakeOver(const std::string& server) {
  const fs::path from = fs::path(_path).parent_path() / server;
  if (!Lock(from)) return false;
  fs::remove_all(_path);
  fs::rename(from, _path);
  return true;
}

std::string PlayerFolder::AddressOf(std::string server) {
  const size_t port = server.find_last_not_of("0123456789");
  if (port != std::string::npos && port + 1 < server.size() && server[port] == '_') server[port] = ':';
  return server;
}

}  // namespace zr
