#include "server/config/config_text.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <vector>

#include "platform/content/field_io.h"
#include "platform/core/format.h"
#include "platform/core/json.h"

namespace zr {
namespace {

// None for a text that is no moment.
std::optional<int64_t> ReadMoment(std::string_view text, DateTime today) {
  if (!text.starts_with('@')) return std::nullopt;
  text.remove_prefix(1);
  bool milliseconds = text.starts_with("ms");
  if (milliseconds) text.remove_prefix(2);
  int64_t seconds = std::chrono::duration_cast<std::chrono::seconds>(today.time_since_epoch()).count();
  if (text != "0") {
    if (text.size() < 3) return std::nullopt;
    std::optional<int64_t> count =
        ParseInteger(text.substr(text[0] == '+' ? 1 : 0, text.size() - (text[0] == '+' ? 2 : 1)));
    int64_t unit = text.back() == 'd' ? 86400 : text.back() == 'h' ? 3600 : text.back() == 'm' ? 60 : 0;
    if (!count || !unit) return std::nullopt;
    seconds += *count * unit;
  }
  return milliseconds ? seconds * 1000 : seconds;
}

Json WithMoments(const Json& json, DateTime today) {
  if (json.IsText()) {
    std::optional<int64_t> moment = ReadMoment(json.AsText(), today);
    return moment ? Json(*moment) : json;
  }
  if (json.IsArray()) {
    Json::Array items;
    for (const Json& item : json.Items()) items.push_back(WithMoments(item, today));
    return items;
  }
  if (json.IsObject()) {
    Json::Object members;
    for (const auto& [name, value] : json.Members()) members.emplace_back(name, WithMoments(value, today));
    return members;
  }
  return json;
}

}  // namespace

schema::Prefabs ReadPrefabs(const std::string& contentFolder, DateTime today) {
  std::vector<std::filesystem::path> files;
  for (const auto& entry : std::filesystem::directory_iterator(contentFolder + "/prefabs"))
    if (entry.path().extension() == ".json") files.push_back(entry.path());
  std::ranges::sort(files);
  schema::Prefabs prefabs;
  for (const auto& file : files) {
    std::ifstream in(file, std::ios::binary);
    std::string text{std::istreambuf_iterator<char>(in), {}};
    FieldReader reader(file.string());
    try {
      reader.Read(WithMoments(Json::Parse(text), StartOfDay(today)), prefabs);
    } catch (const JsonError& error) {
      throw std::runtime_error(file.string() + ": " + error.what());
    }
    if (reader.Errors() > 0) throw std::runtime_error(file.string() + " has values that don't fit");
  }
  return prefabs;
}

}  // namespace zr
