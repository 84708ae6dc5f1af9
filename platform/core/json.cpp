/*
 * Reads, holds and writes JSON on top of RapidJSON, which doesn't show outside. Json::Parse lets
 * the reader send its events to a Builder, which keeps the open arrays and objects on a stack and
 * puts each finished value into the one that holds it. Write goes the other way, with WriteValue
 * descending through the tree. The reading methods answer a wrong kind or a missing member with a
 * shared empty value, so lookups can be chained, while Set and Append turn the value into the
 * container they need.
 */
#include "platform/core/json.h"

#include <rapidjson/document.h>
#include <rapidjson/error/en.h>
#include <rapidjson/prettywriter.h>
#include <rapidjson/reader.h>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

#include <algorithm>
#include <cmath>
#include <utility>

#include "platform/maths/maths.h"

namespace zr {
namespace {

// Besides comments and trailing commas, the reader takes NaN and the infinities, which WriteValue
// can produce. Numbers are read at full precision, and text that isn't valid UTF-8 is an error.
constexpr unsigned readFlags = rapidjson::kParseCommentsFlag | rapidjson::kParseTrailingCommasFlag |
                               rapidjson::kParseFullPrecisionFlag | rapidjson::kParseIterativeFlag |
                               rapidjson::kParseNanAndInfFlag | rapidjson::kParseValidateEncodingFlag;

// Builds the value from the reader's events. The iterative reader and the explicit stack keep hostile nesting off the
// call stack; the depth limit keeps it off the destructor's.
class Builder : public rapidjson::BaseReaderHandler<rapidjson::UTF8<>, Builder> {
 public:
  static constexpr size_t deepest = 200;

  bool Null() { return Add({}); }
  bool Bool(bool value) { return Add(value); }
  bool Int(int value) { return Add(int64_t{value}); }
  bool Uint(unsigned value) { return Add(int64_t{value}); }
  bool Int64(int64_t value) { return Add(value); }
  // The reader passes every positive number above 32 bits here.
  bool Uint64(uint64_t value) {
    // Up to 9223372036854775807 the number stays an integer. A larger one becomes a double, which
    // may lose its last digits.
    return std::in_range<int64_t>(value) ? Add(static_cast<int64_t>(value)) : Add(static_cast<double>(value));
  }
  bool Double(double value) { return Add(value); }
  bool String(const char* text, rapidjson::SizeType size, bool) { return Add(std::string(text, size)); }
  bool Key(const char* text, rapidjson::SizeType size, bool) {
    // Kept until the member's value is complete, which may be many events later. Each level has
    // its own key, so nested objects don't overwrite it.
    _open.back().key.assign(text, size);
    return true;
  }
  bool StartObject() { return Open(Json::Object()); }
  bool StartArray() { return Open(Json::Array()); }
  bool EndObject(rapidjson::SizeType) { return Close(); }
  bool EndArray(rapidjson::SizeType) { return Close(); }

  Json result;

 private:
  struct Level {
    std::variant<Json::Array, Json::Object> items;
    std::string key;  // of the member that comes next
  };

  bool Open(std::variant<Json::Array, Json::Object> items) {
    // Returning false stops the reader with a termination error, which Parse reports as nesting
    // too deep. No other event returns false by itself.
    if (_open.size() >= deepest) return false;
    _open.push_back({std::move(items), {}});
    return true;
  }

  bool Close() {
    // The level has to leave the stack before Add runs, because Add puts the value into whatever
    // is then on top, and that must be the parent.
    Level level = std::move(_open.back());
    _open.pop_back();
    return std::visit([&](auto& items) { return Add(std::move(items)); }, level.items);
  }

  bool Add(Json value) {
    // With nothing open, this is the outermost value and so the result.
    if (_open.empty()) {
      result = std::move(value);
    } else if (auto* array = std::get_if<Json::Array>(&_open.back().items)) {
      array->push_back(std::move(value));
    } else {
      // A repeated key is stored again, not merged. Lookups then find the first one.
      std::get<Json::Object>(_open.back().items).emplace_back(std::move(_open.back().key), std::move(value));
    }
    return true;
  }

  std::vector<Level> _open;
};

// Calls itself for each level. For parsed values Builder::deepest bounds that depth; a value put
// together in code has no such bound.
template <class Writer>
void WriteValue(Writer& writer, const Json& value) {
  if (value.IsBool()) {
    writer.Bool(value.AsBool());
  } else if (value.IsInteger()) {
    writer.Int64(value.AsInteger());
  } else if (value.IsNumber()) {
    if (double number = value.AsNumber(); std::isfinite(number)) {
      writer.Double(number);
    } else {  // the reader takes these words too
      // Written raw, because the writer's Double refuses numbers that aren't finite.
      std::string_view word = std::isnan(number) ? "NaN" : number < 0 ? "-Infinity" : "Infinity";
      writer.RawValue(word.data(), word.size(), rapidjson::kNumberType);
    }
  } else if (value.IsText()) {
    writer.String(value.AsText().data(), static_cast<rapidjson::SizeType>(value.AsText().size()));
  } else if (value.IsArray()) {
    writer.StartArray();
    for (const Json& item : value.Items()) WriteValue(writer, item);
    writer.EndArray();
  } else if (value.IsObject()) {
    writer.StartObject();
    for (const auto& [key, member] : value.Members()) {
      writer.Key(key.data(), static_cast<rapidjson::SizeType>(key.size()));
      WriteValue(writer, member);
    }
    writer.EndObject();
  } else {
    writer.Null();
  }
}

// What operator[] returns for anything missing. It has no members or items itself, so a further
// lookup in it gives null again.
const Json null;

}  // namespace

Json Json::Parse(std::string_view text) {
  rapidjson::MemoryStream bytes(text.data(), text.size());
  // This stream skips a UTF-8 byte order mark at the start. The text needs no terminating zero, as
  // its size is given.
  rapidjson::EncodedInputStream<rapidjson::UTF8<>, rapidjson::MemoryStream> stream(bytes);
  rapidjson::Reader reader;
  Builder builder;
  // A member isn't moved by a plain return; without std::move the whole tree would be copied.
  if (reader.Parse<readFlags>(stream, builder)) return std::move(builder.result);

  std::string_view before = text.substr(0, std::min(reader.GetErrorOffset(), text.size()));
  size_t lineStart = before.rfind('\n') + 1;  // npos + 1 is 0
  std::string reason = reader.GetParseErrorCode() == rapidjson::kParseErrorTermination
                           ? "Nested too deeply."
                           : rapidjson::GetParseError_En(reader.GetParseErrorCode());
  throw JsonError("line " + std::to_string(std::count(before.begin(), before.end(), '\n') + 1) + ", column " +
                  std::to_string(before.size() - lineStart + 1) + ": " + reason);
}

std::string Json::Write(bool indented) const {
  rapidjson::StringBuffer buffer;
  if (indented) {
    rapidjson::PrettyWriter writer(buffer);
    writer.SetIndent(' ', 2);
    WriteValue(writer, *this);
  } else {
    rapidjson::Writer writer(buffer);
    WriteValue(writer, *this);
  }
  return {buffer.GetString(), buffer.GetSize()};
}

bool Json::AsBool() const {
  const bool* value = std::get_if<bool>(&_value);
  return value && *value;
}

int64_t Json::AsInteger() const {
  if (const int64_t* value = std::get_if<int64_t>(&_value)) return *value;
  const double* value = std::get_if<double>(&_value);
  return value ? ToInteger<int64_t>(*value) : 0;
}

double Json::AsNumber() const {
  // Integers beyond 2^53 may be rounded here.
  if (const int64_t* value = std::get_if<int64_t>(&_value)) return static_cast<double>(*value);
  const double* value = std::get_if<double>(&_value);
  return value ? *value : 0;
}

const std::string& Json::AsText() const {
  // Static, so that the returned reference stays valid. One to real text points into this value
  // and lasts only as long as that text does.
  static const std::string none;
  const std::string* value = std::get_if<std::string>(&_value);
  return value ? *value : none;
}

const Json::Array& Json::Items() const {
  static const Array none;
  const Array* value = std::get_if<Array>(&_value);
  return value ? *value : none;
}

const Json::Object& Json::Members() const {
  static const Object none;
  const Object* value = std::get_if<Object>(&_value);
  return value ? *value : none;
}

const Json& Json::operator[](std::string_view member) const {
  // Searches from the front, so the cost grows with the number of members.
  for (const auto& [key, value] : Members())
    if (key == member) return value;
  return null;
}

const Json& Json::operator[](size_t index) const { return index < Items().size() ? Items()[index] : null; }

bool Json::Has(std::string_view member) const {
  return std::any_of(Members().begin(), Members().end(),
                     [&](const auto& entry) { return entry.first == member; });
}

void Json::Set(std::string member, Json value) {
  // Any other kind, not only null, is dropped here and replaced by an empty object.
  if (!IsObject()) _value = Object();
  auto& members = std::get<Object>(_value);
  auto found =
      std::find_if(members.begin(), members.end(), [&](const auto& entry) { return entry.first == member; });
  if (found != members.end())
    found->second = std::move(value);
  else
    members.emplace_back(std::move(member), std::move(value));
}

void Json::Remove(std::string_view member) {
  // Removes every member of that name, and leaves other kinds of value untouched.
  if (IsObject())
    std::erase_if(std::get<Object>(_value), [&](const auto& entry) { return entry.first == member; });
}

void Json::Append(Json value) {
  // As in Set, a value of another kind is lost.
  if (!IsArray()) _value = Array();
  std::get<Array>(_value).push_back(std::move(value));
}

}  // namespace zr
