#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

namespace zr {

// A JSON value, and the program's one reader and writer. Content files are JSON with comments and trailing commas.
// Members keep their order. Reading a value as another kind gives that kind's zero, so that optional data reads
// without a test at every step.
class Json {
 public:
  using Array = std::vector<Json>;
  using Object = std::vector<std::pair<std::string, Json>>;

  Json() = default;
  Json(std::nullptr_t) {}
  Json(bool value) : _value(value) {}
  Json(int value) : _value(static_cast<int64_t>(value)) {}
  Json(int64_t value) : _value(value) {}
  Json(double value) : _value(value) {}
  Json(const char* value) : _value(std::string(value)) {}
  Json(std::string value) : _value(std::move(value)) {}
  Json(std::string_view value) : _value(std::string(value)) {}
  Json(Array value) : _value(std::move(value)) {}
  Json(Object value) : _value(std::move(value)) {}

  // Throws JsonError, which tells line and column.
  static Json Parse(std::string_view text);
  std::string Write(bool indented = false) const;

  bool IsNull() const { return std::holds_alternative<std::monostate>(_value); }
  bool IsBool() const { return std::holds_alternative<bool>(_value); }
  bool IsNumber() const {
    return std::holds_alternative<int64_t>(_value) || std::holds_alternative<double>(_value);
  }
  bool IsInteger() const { return std::holds_alternative<int64_t>(_value); }
  bool IsText() const { return std::holds_alternative<std::string>(_value); }
  bool IsArray() const { return std::holds_alternative<Array>(_value); }
  bool IsObject() const { return std::holds_alternative<Object>(_value); }

  bool AsBool() const;
  int64_t AsInteger() const;  // a real number is truncated and held within range
  double AsNumber() const;
  const std::string& AsText() const;
  const Array& Items() const;
  const Object& Members() const;

  const Json& operator[](std::string_view member) const;  // null when missing
  const Json& operator[](const char* member) const { return (*this)[std::string_view(member)]; }
  const Json& operator[](size_t index) const;  // null when missing
  bool Has(std::string_view member) const;
  void Set(std::string member, Json value);  // makes a null an object; replaces an old value in place
  void Remove(std::string_view member);
  void Append(Json value);  // makes a null an array
  bool operator==(const Json&) const = default;

 private:
  std::variant<std::monostate, bool, int64_t, double, std::string, Array, Object> _value;
};

class JsonError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

}  // namespace zr
