#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace zr {

// Scripted input: what a player would do, by frame, for pictures and tests without one. Lines in any order:
//
//   120 key Up down              # keys as in Input's Key
//   150 touch 0 began 320 40     # pixels, y up; began, moved, ended
//   600 screenshot bend.png
//   900 quit
class Script {
 public:
  static Script Parse(std::string_view text);  // throws std::invalid_argument with the line

  // Before each frame. False once the script quits.
  bool Play(int frame);
  // After it has been drawn: screenshots that are due.
  void Save(int frame) const;

 private:
  struct Entry {
    int frame;
    std::vector<std::string> words;
  };
  std::vector<Entry> _entries;  // by frame
};

void SaveScreenshot(const std::string& file);  // throws std::runtime_error when it can't be written

}  // namespace zr
