#include "app/player_folder.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <filesystem>
#include <fstream>
#include <functional>
#include <iterator>
#include <map>
#include <set>
#include <stdexcept>

#include "app/options.h"
#include "platform/core/json.h"

namespace zr {

namespace fs = std::filesystem;

namespace {

constexpr const char* preferencesFile = "preferences.json";
constexpr const char* lockFile = "lock";
constexpr const char* trialFile = "on-trial";  // is there until a copied account has been let in

// Of a folder that a game uses. It ends with this object, or with the process.
class Lock {
 public:
  explicit Lock(const fs::path& folder) {
    std::error_code ignored;
    fs::create_directories(folder, ignored);
    _file = open((folder / lockFile).c_str(), O_RDWR | O_CREAT | O_CLOEXEC, S_IRUSR | S_IWUSR);
    if (_file < 0)  // without an account of his own, every start would make a new player
      throw std::runtime_error(folder.string() +
                               " can't be written; --data FOLDER keeps your files elsewhere");
    _isOurs = flock(_file, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
  }
  Lock(const Lock&) = delete;
  ~Lock() { close(_file); }

  bool IsOurs() const { return _isOurs; }  // false: another game's

 private:
  int _file;
  bool _isOurs;
};

std::string TextOf(const fs::path& file) {
  std::ifstream in(file, std::ios::binary);
  return {std::istreambuf_iterator<char>(in), {}};
}

// The secrets by which a game server knows the player; empty where he has no account. The copy serves as well as the file.
std::string AccountIn(const fs::path& folder) {
  if (fs::exists(folder / trialFile)) return {};
  const std::string secrets = TextOf(folder / "secrets.json");
  return secrets.empty() ? TextOf(folder / "secrets.json.copy") : secrets;
}

// Of the player's settings, those that belong to the device.
void TakeOverDeviceSettings(const fs::path& folder) try {
  constexpr const char* settings[] = {"savedSoundVolume", "savedMusicVolume", "savedInput",
                                      "steeringSensivity", "ZRQualitySettings.current"};
  const fs::path from = folder.parent_path().parent_path() / preferencesFile, to = folder / preferencesFile;
  if (!fs::exists(from) || fs::exists(to)) return;
  const Json all = Json::Parse(TextOf(from));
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
  const auto lock = std::make_shared<Lock>(_path);
  if (!lock->IsOurs()) throw std::runtime_error("Already running; for a second player use --data FOLDER");
  _lock = lock;
  if (!_server.empty()) TakeOverDeviceSettings(_path);
}

std::vector<std::string> PlayerFolder::KnownServers() const {
  if (_server.empty() || !AccountIn(_path).empty()) return {};
  std::multimap<fs::file_time_type, fs::path, std::greater<>> folders;
  for (const fs::directory_entry& folder : fs::directory_iterator(fs::path(_path).parent_path()))
    folders.emplace(fs::last_write_time(folder.path()), folder.path());
  std::vector<std::string> names;
  std::set<std::string> accounts = {""};
  for (const auto& [time, folder] : folders)
    if (accounts.insert(AccountIn(folder)).second) names.push_back(folder.filename());
  return names;
}

bool PlayerFolder::TakeOver(const std::string& server) {
  const fs::path from = fs::path(_path).parent_path() / server;
  const Lock lock(from);
  if (!lock.IsOurs()) return false;
  std::ofstream(fs::path(_path) / trialFile);  // first, so that half a copy never counts
  Clear();
  for (const fs::directory_entry& entry : fs::directory_iterator(from))
    if (const fs::path name = entry.path().filename(); name != lockFile)
      fs::copy(entry, _path / name, fs::copy_options::recursive | fs::copy_options::overwrite_existing);
  return true;
}

bool PlayerFolder::IsOnTrial() const { return !_path.empty() && fs::exists(fs::path(_path) / trialFile); }

void PlayerFolder::Keep() { fs::remove(fs::path(_path) / trialFile); }

void PlayerFolder::StartAnew() {
  if (!IsOnTrial()) return;
  Clear();
  Keep();
}

void PlayerFolder::Clear() {
  for (const fs::directory_entry& entry : fs::directory_iterator(_path))
    if (const fs::path name = entry.path().filename(); name != lockFile && name != trialFile)
      fs::remove_all(entry);
  TakeOverDeviceSettings(_path);
}

std::string PlayerFolder::AddressOf(std::string server) {
  const size_t port = server.find_last_not_of("0123456789");
  if (port != std::string::npos && port + 1 < server.size() && server[port] == '_') server[port] = ':';
  return server;
}

}  // namespace zr
