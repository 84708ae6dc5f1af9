#include "server/config/config_text.h"

#include <algorithm>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <regex>
#include <vector>

#include "foundation/text/reward_strings.h"
#include "foundation/text/text.h"
#include "foundation/time/calendar.h"
#include "platform/content/field_io.h"
#include "platform/core/format.h"
#include "platform/core/json.h"
#include "schema/enumerations/common.h"
#include "schema/types/cars.h"
#include "schema/types/prefabs.h"

namespace zr {
namespace {

// One round of a file that repeats.
struct ConfigRound {
  DateTime start;
  Json words;  // that stand in the texts for their names in braces; `round` is the round's number, from 1
};

// `pattern` is written as for strftime.
std::string WriteConfigDate(DateTime time, const std::string& pattern) {
  std::time_t seconds = ToUnixTimestamp(time);
  std::tm calendar{};
  gmtime_r(&seconds, &calendar);
  char text[64];
  return {text, std::strftime(text, sizeof text, pattern.c_str(), &calendar)};
}

std::string FillInRound(std::string text, const ConfigRound& round) {
  static const std::regex date(R"(@([+-]\d+)d (.+))");
  if (std::smatch parts; text.starts_with('@') && std::regex_match(text, parts, date))
    return WriteConfigDate(round.start + std::chrono::days(std::stoi(parts[1])), parts[2]);
  for (const auto& [name, word] : round.words.Members())
    text = ReplaceAll(std::move(text), "{" + name + "}", word.AsText());
  return text;
}

Json FillInRound(const Json& json, const ConfigRound& round) {
  if (json.IsText()) return FillInRound(json.AsText(), round);
  Json filled = json.IsArray() ? Json(Json::Array()) : json;
  for (const Json& item : json.Items()) filled.Append(FillInRound(item, round));
  for (const auto& [name, value] : json.Members()) filled.Set(name, FillInRound(value, round));
  return filled;
}

// The file once for the running round and for each one that it wants ahead, or the file itself if it doesn't repeat. A
// file with `months` has only the rounds that begin in one of them.
std::vector<Json> RoundsOf(Json file, DateTime now) {
  if (!file.Has("repeat")) return {file};
  const Json repeat = file["repeat"];
  file.Remove("repeat");
  std::optional<DateTime> from = ParseDate(repeat["from"].AsText());
  std::chrono::days length(repeat["days"].AsInteger());
  if (!from || length.count() < 1)
    throw std::runtime_error("repeat needs a date in from and a number of days");
  DateTime first = *from;
  int64_t running = (now - first) / length;
  if (first + running * length > now) running--;
  const Json months = repeat["months"];
  std::vector<Json> rounds;
  for (int64_t index = running; index <= running + repeat["ahead"].AsInteger(); index++) {
    ConfigRound round{first + index * length, Json::Object()};
    if (const int64_t count = std::ssize(repeat["turns"].Items()); count > 0)
      round.words = repeat["turns"][size_t((index % count + count) % count)];
    round.words.Set("round", std::to_string(index + 1));
    const std::chrono::year_month_day date(std::chrono::floor<std::chrono::days>(round.start));
    const auto isMonth = [&](const Json& month) { return month.AsInteger() == unsigned(date.month()); };
    if (months.Items().empty() || std::ranges::any_of(months.Items(), isMonth))
      rounds.push_back(FillInRound(file, round));
  }
  return rounds;
}

Json WithRowDefaults(const Json& rows) {
  Json complete = Json::Array(), defaults;
  for (const Json& row : rows.Items()) {
    if (row.Has("defaults")) {
      defaults = row["defaults"];
      continue;
    }
    Json filled = row;
    for (const auto& [name, value] : defaults.Members())
      if (!row.Has(name)) filled.Set(name, value);
    complete.Append(std::move(filled));
  }
  return complete;
}

// Lists grow by the new rows; other fields are replaced.
void AddFields(Json& all, const Json& fields) {
  for (const auto& [name, value] : fields.Members()) {
    Json joined = value.IsArray() && all.Has(name) ? all[name] : value;
    if (value.IsArray() && all.Has(name))
      for (const Json& row : value.Items()) joined.Append(row);
    all.Set(name, std::move(joined));
  }
}

Json ReadConfigFile(const std::filesystem::path& file, DateTime now) {
  std::ifstream in(file, std::ios::binary);
  Json fields = Json::Object();
  for (Json& round : RoundsOf(Json::Parse(std::string(std::istreambuf_iterator<char>(in), {})), now)) {
    for (const auto& [name, value] : Json::Object(round.Members()))
      if (value.IsArray()) round.Set(name, WithRowDefaults(value));
    AddFields(fields, round);
  }
  return fields;
}

}  // namespace

void ReadConfigFolder(const std::string& folder, DateTime now, const TypeInfo& type, void* record,
                      const ConfigInspector& inspect) {
  std::vector<std::filesystem::path> files;
  for (const auto& entry : std::filesystem::directory_iterator(folder))
    if (entry.path().extension() == ".json") files.push_back(entry.path());
  std::ranges::sort(files);

  Json all = Json::Object();
  for (const auto& file : files) {
    try {
      Json fields = ReadConfigFile(file, now);
      // Each file is also read by itself, so that an error names the file and the row within it.
      FieldReader reader(file.string());
      reader.Read(type, fields, std::shared_ptr<void>(type.create(), type.destroy).get());
      if (reader.Errors() > 0) throw std::runtime_error("it has values that don't fit");
      if (inspect) inspect(file.string(), fields);
      AddFields(all, fields);
    } catch (const std::runtime_error& error) {
      throw std::runtime_error(file.string() + ": " + error.what());
    }
  }
  FieldReader(folder).Read(type, all, record);
}

schema::Prefabs ReadPrefabs(const std::string& contentFolder, DateTime now, const ConfigInspector& inspect) {
  schema::Prefabs prefabs;
  ReadConfigFolder(contentFolder + "/prefabs", now, TypeOf<schema::Prefabs>(), &prefabs, inspect);
  // Displays, achievements and analytics find the gears of a level's price in a field of their own.
  for (const auto& level : prefabs.upgradeCarCommonLevels)
    for (const std::string& cost : level->upgradeCost)
      if (const auto item = TryToParseIdCountString(cost);
          item && item->id == ToText(schema::TCashType::Gear))
        level->levelUpSoftCurrency = item->count;
  return prefabs;
}

}  // namespace zr
