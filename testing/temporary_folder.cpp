/*
 * Creates a folder with a unique name, in the system's temporary folder or beside the running
 * program, and deletes the whole tree in its destructor.
 */
#include "testing/temporary_folder.h"

#include <cstdlib>
#include <fstream>
#include <stdexcept>

namespace zr {

TemporaryFolder::TemporaryFolder() : TemporaryFolder(std::filesystem::temp_directory_path()) {}

TemporaryFolder TemporaryFolder::ForScripts() {
  return TemporaryFolder(std::filesystem::read_symlink("/proc/self/exe").parent_path());
}

TemporaryFolder::TemporaryFolder(const std::filesystem::path& parent) {
  std::string pattern = parent / "zoomrails-test-XXXXXX";
  // mkdtemp replaces the X's in place, so pattern then holds the real path.
  if (!mkdtemp(pattern.data())) throw std::runtime_error("no temporary folder: " + pattern);
  _path = pattern;
}

TemporaryFolder::~TemporaryFolder() {
  // With an error code, remove_all doesn't throw a filesystem error, which would end the program
  // in a destructor.
  std::error_code ignored;
  std::filesystem::remove_all(_path, ignored);
}

void TemporaryFolder::Write(const std::filesystem::path& file, std::string_view text) const {
  std::filesystem::create_directories((_path / file).parent_path());
  std::ofstream(_path / file) << text;
}

}  // namespace zr
