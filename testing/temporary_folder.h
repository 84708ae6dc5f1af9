#pragma once

#include <filesystem>
#include <string_view>

namespace zr {

// A new, empty folder that is removed with all its content when this goes.
class TemporaryFolder {
 public:
  TemporaryFolder();
  TemporaryFolder(const TemporaryFolder&) = delete;
  ~TemporaryFolder();

  const std::filesystem::path& Path() const { return _path; }
  void Write(const std::filesystem::path& file, std::string_view text) const;  // makes the folders on the way

 private:
  std::filesystem::path _path;
};

}  // namespace zr
