#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace zr {

// Parses texts that consist of a name and typed fields, each introduced by a prefix character. The fields are declared
// first:
//
//   auto parser = StringParser::Create({"#count:int=1", "%weight:float"});
//   if (parser->Parse("box#3%0.5")) parser->GetInt("count");
//
// A declaration is a prefix, a variable's name, optionally ":float", ":int" or ":string" (text without it), optionally
// "=" and a default. Several variables may share a prefix and are filled in their order.
class StringParser {
 public:
  // None, after logging why, when a declaration is malformed.
  static std::optional<StringParser> Create(const std::vector<std::string_view>& declarations);

  // False, after logging why, when a field can't be read or there are too many.
  bool Parse(std::string_view text);

  // The results of the last parse. Asking for a variable that has no value, or has another type, throws.
  std::string Name() const { return GetString("name"); }
  std::string GetString(std::string_view variable) const { return Get<std::string>(variable); }
  int GetInt(std::string_view variable) const { return Get<int>(variable); }
  float GetFloat(std::string_view variable) const { return Get<float>(variable); }

 private:
  enum class VariableType { Float, Integer, String };
  using Value = std::variant<std::monostate, float, int, std::string>;
  struct Variable {
    char prefix = 0;  // 0: the name before the first prefix
    std::string name;
    VariableType type = VariableType::String;
    Value defaultValue;
    Value value;
    bool filled = false;
  };

  static Value Read(VariableType type, std::string_view text);  // empty when it can't be read
  bool Declare(std::string_view declaration);
  bool Store(char prefix, std::string_view word);
  const Value& Find(std::string_view variable) const;
  template <class T>
  T Get(std::string_view variable) const {
    return std::get<T>(Find(variable));
  }

  std::vector<Variable> _variables;
};

}  // namespace zr
