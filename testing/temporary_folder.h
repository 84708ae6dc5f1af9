#pragma once

#include <filesystem>
#include <string_view>

namespace zr {

// A new, empty folder that is removed with all its content when this goes.
class TemporaryFolder {
 public:
  TemporaryFolder();
  // Beside the test program, because some systems start nothing from their folder for temporary files.
  static TemporaryFolder ForScripts();
  TemporaryFolder(const TemporaryFolder&) = delete;
  ~TemporaryFolder();

  const std::filesystem::path& Path() const { return _path; }
  void Write(const std::filesystem::path& file, std::string_view text) const;  // makes the folders on the way

 private:
  explicit TemporaryFolder(const std::filesystem::path& parent);

  std::filesystem::path _path;
};

}  // namespace zr
