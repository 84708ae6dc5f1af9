/*
 * Stores each icon's pixels as one LZ4 block in a folder named after the version of the program
 * and its content. The constructor settles that folder, and Read and Write then derive the same
 * file name from the recipe. Errors of the file system are ignored, since a failed Read leads the
 * caller to paint.
 */
#include "ui/framework/icons/icon_cache.h"

#include <lz4.h>
#include <sys/stat.h>

#include <fstream>
#include <utility>

#include "platform/content/storage.h"
#include "platform/scene/fingerprint.h"
#include "platform/scene/world.h"

namespace zr {
namespace {

namespace files = std::filesystem;

uint64_t VersionOfFile(const files::path& file) {
  struct stat facts {};
  // If this fails, the facts stay zero and the version rests on the path alone.
  stat(file.c_str(), &facts);
  return Fingerprint().Add(std::string_view(file.native())).Add(facts.st_size).Add(facts.st_mtim).Value();
}

// A sum, because a folder lists its files in any order.
uint64_t VersionOfProgramAndContent() {
  // stat follows this link to the running program, so a new build changes the size or the time.
  uint64_t version = VersionOfFile("/proc/self/exe");
  std::error_code ignored;
  for (const auto& entry :
       files::recursive_directory_iterator(World::Current().GetSettings().contentFolder, ignored))
    if (entry.is_regular_file(ignored)) version += VersionOfFile(entry.path());
  return version;
}

}  // namespace

IconCache::IconCache() {
  const files::path allVersions = DataFiles::FullPath("icons");
  _folder = allVersions / std::to_string(VersionOfProgramAndContent());
  std::error_code ignored;
  // A folder for this version means that its icons are still valid. Otherwise those of all
  // versions go, so old ones don't pile up.
  if (files::exists(_folder, ignored)) return;
  files::remove_all(allVersions, ignored);
  files::create_directories(_folder, ignored);
}

files::path IconCache::FileOf(std::string_view recipe) const {
  // A recipe may contain characters that a file name can't, so its fingerprint serves as the name.
  return _folder / std::to_string(Fingerprint().Add(recipe).Value());
}

bool IconCache::Read(std::string_view recipe, std::span<uint32_t> pixels) const {
  const int size = static_cast<int>(pixels.size_bytes());
  const files::path path = FileOf(recipe);
  std::error_code missing;
  const uintmax_t length = files::file_size(path, missing);
  // No block for this many pixels can be longer. For 160 x 160 pixels, 102400 bytes, the bound is
  // 102817. The check comes before the memory is reserved.
  if (missing || std::cmp_greater(length, LZ4_compressBound(size))) return false;
  std::string packed(length, '\0');
  std::ifstream file(path, std::ios::binary);
  file.read(packed.data(), std::ssize(packed));
  // The result must match exactly, so a block that unpacks to fewer pixels is refused too. It gets
  // the number of bytes really read, not the length expected.
  return LZ4_decompress_safe(packed.data(), reinterpret_cast<char*>(pixels.data()),
                             static_cast<int>(file.gcount()), size) == size;
}

// Unlike DataFiles::Write it doesn't wait for the disk, which would stall the frame. Read refuses a file that is cut short.
void IconCache::Write(std::string_view recipe, std::span<const uint32_t> pixels) const {
  // With room for the worst case, pixels that don't compress still fit.
  const int size = static_cast<int>(pixels.size_bytes()), room = LZ4_compressBound(size);
  std::string packed(static_cast<size_t>(room), '\0');
  const int length =
      LZ4_compress_default(reinterpret_cast<const char*>(pixels.data()), packed.data(), size, room);
  std::ofstream(FileOf(recipe), std::ios::binary).write(packed.data(), length);
}

}  // namespace zr
