#include "app/script.h"

#include <algorithm>
#include <fstream>
#include <sstream>
#include <stdexcept>

#include "platform/core/format.h"
#include "platform/drawing/device.h"
#include "platform/drawing/texture.h"
#include "platform/input/input.h"

namespace zr {

namespace {

void CheckEntry(const std::vector<std::string>& words) {
  const std::string& kind = words[0];
  const bool good =
      kind == "key"
          ? words.size() == 3 && ParseEnum<Key>(words[1]) && (words[2] == "down" || words[2] == "up")
      : kind == "touch"
          ? words.size() == 5 && ParseInteger(words[1]) && ParseNumber(words[3]) && ParseNumber(words[4]) &&
                EnumOf<Touch::Phase>().FindIgnoringCase(words[2])
          : (kind == "screenshot" && words.size() == 2) || (kind == "quit" && words.size() == 1);
  if (!good) throw std::invalid_argument("not understood");
}

}  // namespace

Script Script::Parse(std::string_view text) {
  Script script;
  std::istringstream lines{std::string(text)};
  std::string line;
  for (int number = 1; std::getline(lines, line); ++number) {
    std::istringstream words(line.substr(0, line.find('#')));
    std::vector<std::string> all;
    for (std::string word; words >> word;) all.push_back(word);
    if (all.empty()) continue;
    try {
      const std::optional<int64_t> frame = ParseInteger(all[0]);
      if (!frame || *frame < 0 || all.size() < 2) throw std::invalid_argument("starts with no frame");
      all.erase(all.begin());
      CheckEntry(all);
      script._entries.push_back({static_cast<int>(std::min<int64_t>(*frame, INT32_MAX)), std::move(all)});
    } catch (const std::invalid_argument& error) {
      throw std::invalid_argument(Format("Line {0} of the script: {1}: {2}", number, error.what(), line));
    }
  }
  std::stable_sort(script._entries.begin(), script._entries.end(),
                   [](const Entry& a, const Entry& b) { return a.frame < b.frame; });
  return script;
}

bool Script::Play(int frame) {
  for (const Entry& entry : _entries) {
    const std::vector<std::string>& words = entry.words;
    if (entry.frame != frame) continue;
    if (words[0] == "quit") return false;
    if (words[0] == "key") Input::PushKey(*ParseEnum<Key>(words[1]), words[2] == "down");
    if (words[0] == "touch")
      Input::PushTouch(
          static_cast<int>(*ParseInteger(words[1])),
          static_cast<Touch::Phase>(EnumOf<Touch::Phase>().FindIgnoringCase(words[2])->value),
          {static_cast<float>(*ParseNumber(words[3])), static_cast<float>(*ParseNumber(words[4]))});
  }
  return true;
}

void Script::Save(int frame) const {
  for (const Entry& entry : _entries)
    if (entry.frame == frame && entry.words[0] == "screenshot") SaveScreenshot(entry.words[1]);
}

void SaveScreenshot(const std::string& file) {
  const std::shared_ptr<Texture> picture = Device::ReadScreen();
  std::ofstream out(file, std::ios::binary);
  if (picture) out << picture->EncodePng();
  if (!picture || !out.flush()) throw std::runtime_error("No screenshot could be written to " + file);
}

}  // namespace zr
