#pragma once

#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/json.h"
#include "platform/maths/maths.h"

namespace zr {

// One object of a layout file, split into words but not yet understood. content/ui/README.md describes the format.
struct LayoutLine {
  // `hidden` or `size=100,40`.
  struct Word {
    std::string key;
    Json value;  // null without an equals sign
    int line = 0;

    // The value as up to four numbers. Throws LayoutError unless their count is one of `counts`.
    std::vector<float> Numbers(std::initializer_list<size_t> counts) const;
    float Number() const { return Numbers({1})[0]; }
    Vec2 Pair() const;  // one number stands for both
  };
  // `+Type` and the words after it.
  struct ComponentWords {
    Word type;
    std::vector<Word> fields;
  };

  int line = 0;
  std::string kind;
  std::optional<std::string> text;
  std::vector<std::string> bindings;  // `@field`, without the sign
  std::vector<Word> words;
  std::vector<ComponentWords> components;
  std::vector<LayoutLine> children;

  const Word* Find(std::string_view key) const;

  // The file's one top object. Throws LayoutError.
  static LayoutLine Parse(std::string_view file);
};

class LayoutError : public std::runtime_error {
 public:
  LayoutError(int line, const std::string& what) : std::runtime_error(what), line(line) {}
  int line;
};

}  // namespace zr
