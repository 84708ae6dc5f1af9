#pragma once

#include <map>
#include <set>
#include <string>
#include <string_view>

namespace zr {

// The words of the program's sources, without comments, tests and tools. A name such as "Lamp::Show" is one word. What a
// function's own definition is called doesn't count: only uses do.
struct SourceWords {
  using Words = std::set<std::string, std::less<>>;

  Words uses;     // "Lamp::Show", and "Add<Lamp" for what stands in angle brackets
  Words members;  // "price" of row.price, row->price and &Row::price
  Words texts;    // in quotes, up to a placeholder in braces; no start value of a field that nothing uses

  SourceWords();
  bool HasUse(std::string_view beginning) const;

 private:
  void ReadFolder(const std::string& folder);
  void ReadLine(std::string_view line);

  std::multimap<std::string, std::string> _startValues;  // "car_nitro" of _nitro{"car_nitro"}, by the field
  Words _usedFields;                                     // and other words that do more than stand in a list
};

}  // namespace zr
