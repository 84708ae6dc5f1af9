/*
 * Keeps two JSON objects in memory, the preferences and the secrets, and writes them back to the
 * data folder of the current world. A getter goes through JsonFile::Content, which reads the file
 * on first use; a change marks the object as unsaved. Preferences wait for the end of a frame, a
 * lost focus, the world's end or an explicit Save, while SecretStore saves with each change. Both
 * JsonFiles are static and outlive a World, so they forget their content when it ends. Paths
 * inside the folder go through DataFiles::FullPath, which asks the current World where the folder
 * is.
 */
#include "platform/content/storage.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <stdexcept>
#include <utility>

#include "platform/core/application.h"
#include "platform/core/json.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/scene/frame.h"
#include "platform/scene/world.h"

namespace zr {
namespace {

constexpr const char* preferencesFile = "preferences.json";
constexpr const char* secretsFile = "secrets.json";
constexpr const char* secretsCopy = "secrets.json.copy";  // is read when the file is damaged
constexpr double longestUnsaved = 5;  // real seconds: a crash loses no older change of the preferences

// One JSON object in one file of the data folder, read when a world first asks for it.
class JsonFile {
 public:
  JsonFile(std::string name, mode_t access, std::string copy = {})
      : _name(std::move(name)), _copy(std::move(copy)), _access(access) {}

  // Missing and damaged files end alike: the copy is tried if there is one, then an empty object
  // takes the place, so callers get an object in any case.
  const Json& Content() {
    if (!_content) _content = Read(_name);
    if (!_content && !_copy.empty() && (_content = Read(_copy))) {
      _changed = true;  // there are two again, before the copy is damaged as well
      // Save calls Content again; that returns at once because _content is filled by now.
      Save();
    }
    if (!_content) _content.emplace();
    return *_content;
  }

  void Set(std::string_view key, Json value) {
    Content();
    _content->Set(std::string(key), std::move(value));
    NoteChange();
  }
  void Remove(std::string_view key) {
    Content();
    _content->Remove(key);
    NoteChange();
  }
  void Save();
  void SaveIfDue() {
    if (_changed && Time::RealNow() >= _dueAt) Save();
  }
  // Drops changes that are not saved yet, too. The next Content reads afresh, from the folder of
  // whichever world is current then.
  void Forget() {
    _content.reset();
    _changed = _hasFailed = false;
  }

 private:
  static std::optional<Json> Read(const std::string& name) {
    const std::optional<std::string> text = DataFiles::Read(name);
    if (!text) return {};
    try {
      Json content = Json::Parse(*text);
      // Valid JSON such as null is no settings object either; the throw sends it the same way as a
      // syntax error, into the catch below.
      if (!content.IsObject()) throw JsonError("it holds no settings");
      return content;
    } catch (const JsonError& error) {
      LogError("{0} can't be read, kept as {0}.broken: {1}", name, error.what());
      // Moved aside, because the next Save would otherwise overwrite what might still be rescued
      // by hand.
      DataFiles::Rename(name, name + ".broken");
      return {};
    }
  }

  void NoteChange() {
    // Only the first unsaved change sets the time: changes at 10 s and 14 s are both due at 15 s.
    // Moving it with each change would let steady changes put off the save without end.
    if (!std::exchange(_changed, true)) _dueAt = Time::RealNow() + longestUnsaved;
  }

  std::string _name, _copy;  // the copy is read when the file can't be; empty: there is none
  mode_t _access;
  std::optional<Json> _content;
  bool _changed = false;    // since it was read or saved
  bool _hasFailed = false;  // the last attempt to save it
  double _dueAt = 0;        // when a change has to be saved, by Time::RealNow
};

// Written beside the target, flushed to the disk, then renamed: a crash leaves the old file or the new one.
bool WriteWhole(const std::string& path, std::string_view bytes, mode_t access) {
  // A folder that can't be made shows itself when open fails, so this error needs no handling of
  // its own.
  std::error_code ignored;
  std::filesystem::create_directories(std::filesystem::path(path).parent_path(), ignored);
  std::string temporary = path + ".writing";
  int file = open(temporary.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, access);
  if (file < 0) return false;
  bool written = true;
  // write may take only part of the bytes, so the rest goes round again. A call interrupted by a
  // signal (EINTR) is repeated; another error or a count of 0 ends the loop as a failure.
  while (written && !bytes.empty()) {
    ssize_t count = write(file, bytes.data(), bytes.size());
    if (count > 0)
      bytes.remove_prefix(static_cast<size_t>(count));
    else
      written = count < 0 && errno == EINTR;
  }
  written = written && fsync(file) == 0;
  // close stands first in the expression, so the descriptor is released even when writing has
  // failed.
  written = close(file) == 0 && written;
  if (written && rename(temporary.c_str(), path.c_str()) == 0) return true;
  unlink(temporary.c_str());
  return false;
}

void JsonFile::Save() {
  if (!_changed) return;
  const std::string text = Content().Write(true);
  _changed = !WriteWhole(DataFiles::FullPath(_name), text, _access);
  // The copy follows only once the main file is whole. If that failed, the copy keeps its previous
  // content.
  if (!_changed && !_copy.empty()) WriteWhole(DataFiles::FullPath(_copy), text, _access);
  // _hasFailed takes the new result and hands out the old one: a disk that stays full is logged
  // once, not at each attempt. A successful save clears it, so a later failure is logged again.
  const bool hadFailed = std::exchange(_hasFailed, _changed);
  if (!_changed) return;
  if (!hadFailed) LogError("{0} can't be written", _name);
  // The change is still unsaved; without a new time SaveIfDue would try again in every frame.
  _dueAt = Time::RealNow() + longestUnsaved;
}

JsonFile& PreferencesFile() {
  static JsonFile file(preferencesFile, 0644);
  return file;
}

JsonFile& SecretsFile() {
  static JsonFile file(secretsFile, 0600, secretsCopy);  // without its secret an account is lost
  return file;
}

const bool savesOldChanges = JoinFrame(FramePhase::End, [](World&) { PreferencesFile().SaveIfDue(); });
// Saving has to come before forgetting, which drops unsaved changes. The secrets are only
// forgotten here, since SecretStore saves them with each change.
const bool storageJoined = JoinFrame(FramePhase::WorldEnd, [](World&) {
  PreferencesFile().Save();
  PreferencesFile().Forget();
  SecretsFile().Forget();
});
const auto savesWithoutFocus = Application::onFocusChanged.AddForever([](bool hasFocus) {
  if (!hasFocus) PreferencesFile().Save();  // a phone may end the program without a word
});

}  // namespace

std::string Preferences::GetText(std::string_view key, std::string_view otherwise) {
  // A missing key and a value of another type both give `otherwise`: a number 3 under "laps" is no
  // text.
  const Json& value = PreferencesFile().Content()[key];
  return value.IsText() ? value.AsText() : std::string(otherwise);
}

int Preferences::GetInteger(std::string_view key, int otherwise) {
  const Json& value = PreferencesFile().Content()[key];
  return value.IsNumber() ? static_cast<int>(value.AsInteger()) : otherwise;
}

float Preferences::GetNumber(std::string_view key, float otherwise) {
  const Json& value = PreferencesFile().Content()[key];
  return value.IsNumber() ? static_cast<float>(value.AsNumber()) : otherwise;
}

void Preferences::Set(std::string_view key, std::string_view value) { PreferencesFile().Set(key, value); }
void Preferences::Set(std::string_view key, int value) { PreferencesFile().Set(key, value); }
void Preferences::Set(std::string_view key, float value) {
  PreferencesFile().Set(key, static_cast<double>(value));
}
bool Preferences::Has(std::string_view key) { return PreferencesFile().Content().Has(key); }
void Preferences::Remove(std::string_view key) { PreferencesFile().Remove(key); }
void Preferences::Save() { PreferencesFile().Save(); }

std::string DataFiles::FullPath(std::string_view path) {
  // Normalised first, so that a look at the first part is enough: a/b/../c.txt becomes a/c.txt and
  // passes, while a/../../x becomes ../x and is refused. a/.. becomes ".", the folder itself, and
  // is refused as well.
  std::filesystem::path inside = std::filesystem::path(path).lexically_normal();
  if (inside.empty() || inside.is_absolute() || *inside.begin() == ".." || inside == ".")
    throw std::invalid_argument("not a path in the data folder: " + std::string(path));
  return World::Current().GetSettings().dataFolder + "/" + inside.string();
}

std::optional<std::string> DataFiles::Read(std::string_view path) {
  std::ifstream file(FullPath(path), std::ios::binary);
  if (!file) return std::nullopt;
  std::string bytes{std::istreambuf_iterator<char>(file), {}};
  return file.bad() ? std::nullopt : std::optional(std::move(bytes));
}

bool DataFiles::Write(std::string_view path, std::string_view bytes) {
  return WriteWhole(FullPath(path), bytes, 0644);
}
bool DataFiles::Exists(std::string_view path) { return std::filesystem::is_regular_file(FullPath(path)); }

bool DataFiles::Remove(std::string_view path) {
  std::error_code ignored;
  // False also when there was nothing to remove.
  return std::filesystem::remove(FullPath(path), ignored);
}

bool DataFiles::Rename(std::string_view from, std::string_view to) {
  return std::rename(FullPath(from).c_str(), FullPath(to).c_str()) == 0;
}

std::optional<std::string> SecretStore::Read(std::string_view key) {
  const Json& value = SecretsFile().Content()[key];
  return value.IsText() ? std::optional(value.AsText()) : std::nullopt;
}

void SecretStore::Write(std::string_view key, std::string_view secret) {
  SecretsFile().Set(key, secret);
  SecretsFile().Save();
}

void SecretStore::Remove(std::string_view key) {
  SecretsFile().Remove(key);
  SecretsFile().Save();
}

std::vector<std::string> SecretStore::Keys() {
  std::vector<std::string> keys;
  for (const auto& [key, secret] : SecretsFile().Content().Members()) keys.push_back(key);
  return keys;
}

}  // namespace zr
