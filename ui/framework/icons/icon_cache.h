#pragma once

#include <cstdint>
#include <filesystem>
#include <span>
#include <string_view>

namespace zr {

// Keeps the pixels of painted icons in the data folder, so that the next start need not paint them again. An icon is
// found by its recipe. What a recipe yields also depends on models, fonts and the painting code, so the cache is emptied
// whenever the program or any file of the content has changed. A file that is missing or damaged only costs the painting.
class IconCache {
 public:
  IconCache();

  // False if there is no such icon with as many pixels; they may then have been overwritten.
  bool Read(std::string_view recipe, std::span<uint32_t> pixels) const;
  void Write(std::string_view recipe, std::span<const uint32_t> pixels) const;

 private:
  std::filesystem::path FileOf(std::string_view recipe) const;

  std::filesystem::path _folder;
};

}  // namespace zr
