#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace zr {

// Small values that outlive the process, in one file of the data folder. Kept in memory until Save writes them; the
// program saves them some seconds after a change, when it loses the focus and when it ends.
class Preferences {
 public:
  static std::string GetText(std::string_view key, std::string_view otherwise = {});
  static int GetInteger(std::string_view key, int otherwise = 0);
  static float GetNumber(std::string_view key, float otherwise = 0);
  static void Set(std::string_view key, std::string_view value);
  static void Set(std::string_view key, int value);
  static void Set(std::string_view key, float value);
  static bool Has(std::string_view key);
  static void Remove(std::string_view key);
  static void Save();
};

// Files in the data folder. Paths are relative to it; one that would leave it is refused.
class DataFiles {
 public:
  static std::string FullPath(std::string_view path);             // throws std::invalid_argument
  static std::optional<std::string> Read(std::string_view path);  // none when missing
  // Atomic: the file is written whole or not at all.
  static bool Write(std::string_view path, std::string_view bytes);
  static bool Exists(std::string_view path);
  static bool Remove(std::string_view path);
  static bool Rename(std::string_view from, std::string_view to);  // replaces `to`
};

// Credentials. An owner-only file where the device has no protected store.
class SecretStore {
 public:
  static std::optional<std::string> Read(std::string_view key);
  static void Write(std::string_view key, std::string_view secret);
  static void Remove(std::string_view key);
  static std::vector<std::string> Keys();  // in the order in which they were first written
};

}  // namespace zr
