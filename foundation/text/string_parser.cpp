/*
 * Create turns declarations into a list of variables, and Parse cuts a text at their prefixes and
 * hands each word to Store. Store fills the next free variable of that prefix, and Parse then
 * gives defaults to those left over. An empty variant, index 0, means "no value" throughout, from
 * Read up to the getters. A parser can be used again, but each Parse discards the results of the
 * one before.
 */
#include "foundation/text/string_parser.h"

#include <algorithm>
#include <cctype>

#include "foundation/text/text.h"
#include "platform/core/format.h"
#include "platform/core/log.h"

namespace zr {

std::optional<StringParser> StringParser::Create(const std::vector<std::string_view>& declarations) {
  StringParser parser;
  for (std::string_view declaration : declarations)
    if (!parser.Declare(declaration)) {
      LogError("Error is occured while processing '{0}'", declaration);
      return std::nullopt;
    }
  // Prefix 0 is what Parse passes for the text before the first prefix, so this variable receives
  // the name.
  parser._variables.push_back({.name = "name"});
  return parser;
}

// A string can be read from anything, even an empty word; only numbers can come back empty.
StringParser::Value StringParser::Read(VariableType type, std::string_view text) {
  if (type == VariableType::String) return std::string(text);
  if (type == VariableType::Integer) {
    std::optional<int32_t> number = ParseInt(text);
    return number ? Value(*number) : Value();
  }
  std::optional<double> number = ParseNumber(Trim(text));
  return number ? Value(static_cast<float>(*number)) : Value();
}

bool StringParser::Declare(std::string_view declaration) {
  if (declaration.empty()) {
    LogError("Empty string is provided as variable");
    return false;
  }
  // std::isalnum is undefined for negative values, which a plain char may hold.
  unsigned char prefix = static_cast<unsigned char>(declaration[0]);
  if (std::isalnum(prefix)) {
    LogError("Invalid variable prefix provided '{0}' in '{1}'", declaration.substr(0, 1), declaration);
    return false;
  }
  if (declaration.size() < 2) {
    LogError("Variable name cannot be extracted from '{0}'", declaration);
    return false;
  }

  Variable variable{.prefix = declaration[0]};
  // What introduced the word: nothing for the name, ':' for the type, '=' for the default value.
  char part = 0;
  // "#count:int=1" passes through here as "count", "int" and "1", with part being 0, ':' and '='.
  for (std::string_view rest = declaration.substr(1);;) {
    size_t end = rest.find_first_of(":=");
    std::string_view word = rest.substr(0, end);
    if (word.empty()) {
      LogError("Cannot parse empty lexem for '{0}'", part == 0     ? "Name"
                                                     : part == ':' ? "Type"
                                                                   : "DefaultValue");
      return false;
    }
    if (part == 0) {
      variable.name = word;
    } else if (part == ':') {
      // The order must match VariableType, because the index found is cast to it.
      const std::string_view types[] = {"float", "int", "string"};
      auto type = std::ranges::find(types, word);
      if (type == std::end(types)) {
        LogError("Unsupported variable type '{0}'", word);
        return false;
      }
      variable.type = static_cast<VariableType>(type - types);
    } else {
      // Read by the type known so far, so the type has to stand before the default.
      variable.defaultValue = Read(variable.type, word);
    }
    if (end == std::string_view::npos) break;
    part = rest[end];
    rest.remove_prefix(end + 1);
  }
  _variables.push_back(std::move(variable));
  return true;
}

// Variables with the same prefix are filled in the order of declaration; a word beyond the last of
// them is an error.
bool StringParser::Store(char prefix, std::string_view word) {
  auto next =
      std::ranges::find_if(_variables, [&](const Variable& v) { return v.prefix == prefix && !v.filled; });
  if (next == _variables.end()) {
    LogError("Too much variables for prefix '{0}', should be no more than '{1}'", std::string(1, prefix),
             std::ranges::count(_variables, prefix, &Variable::prefix));
    return false;
  }
  // Set before the word is read, so an unreadable field still uses up its variable and the next
  // one doesn't slip into its place.
  next->filled = true;
  next->value = Read(next->type, word);
  if (next->value.index() != 0) return true;
  LogError("Cannot parse {0} value '{1}'", next->type == VariableType::Integer ? "int" : "float", word);
  return false;
}

bool StringParser::Parse(std::string_view text) {
  for (Variable& variable : _variables) {
    variable.filled = false;
    variable.value = {};
  }
  std::string prefixes;
  // Prefix 0 is left out: it stands for the start of the text, not for a character to cut at.
  for (const Variable& variable : _variables)
    if (variable.prefix != 0) prefixes += variable.prefix;

  bool isRead = true;
  char prefix = 0;
  // "item#100%2.5" is stored as "item" with prefix 0, "100" with '#' and "2.5" with '%'.
  for (std::string_view rest = text;;) {
    size_t end = rest.find_first_of(prefixes);
    // &= calls Store even after a failure, so every bad field is logged.
    isRead &= Store(prefix, rest.substr(0, end));
    if (end == std::string_view::npos) break;
    prefix = rest[end];
    rest.remove_prefix(end + 1);
  }
  if (!isRead) {
    LogError("There is error parsing string '{0}'", text);
    return false;
  }

  // Prefixes of which a variable has neither value nor default: later ones stay empty, too.
  std::string incomplete;
  // With "#a:int" and "#b:int=1" and no '#' in the text, a has nothing to take, so b doesn't get
  // its default either. Parse still succeeds; only asking for them throws.
  for (Variable& variable : _variables) {
    if (variable.filled || incomplete.find(variable.prefix) != std::string::npos) continue;
    variable.value = variable.defaultValue;
    if (variable.value.index() != 0) continue;
    LogError("No value or defaultValue is specified for variable '{0}'", variable.name);
    incomplete += variable.prefix;
  }
  return true;
}

const StringParser::Value& StringParser::Find(std::string_view variable) const {
  // Static because a reference to it is returned. Being empty, it makes std::get in Get throw.
  static const Value none;
  auto found = std::ranges::find(_variables, variable, &Variable::name);
  if (found != _variables.end() && found->value.index() != 0) return found->value;
  LogError("Variable '{0}' not found, please check your variables list", variable);
  return none;
}

}  // namespace zr
