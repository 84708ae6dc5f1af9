/*
 * Parses layout text into a tree of LayoutLine, nested by indentation. Each line is cut into
 * tokens, whose first characters sort them into text, bindings, components and words, and values
 * become Json on the way. Kinds and keys aren't checked here, and a word's numbers only when a
 * caller asks for them. The first mistake in form throws a LayoutError with its line and ends the
 * parse.
 */
#include "ui/framework/templates/layout_file.h"

#include <algorithm>
#include <span>

#include "foundation/text/text.h"
#include "platform/core/format.h"

namespace zr {
namespace {

// Splits at blanks that stand outside quotes and brackets, and stops at a comment.
std::vector<std::string_view> TokensOf(std::string_view text, int line) {
  std::vector<std::string_view> tokens;
  for (text = Trim(text); !text.empty() && !text.starts_with("//");) {
    size_t end = 0;
    int depth = 0;
    bool isQuoted = false;
    for (; end < text.size() && (isQuoted || depth > 0 || text[end] != ' '); ++end) {
      const char c = text[end];
      // A backslash in a quote takes the next character with it, so that `\"` doesn't end the
      // text.
      if (isQuoted && c == '\\') ++end;
      if (c == '"') isQuoted = !isQuoted;
      if (!isQuoted) depth += (c == '[' || c == '{') - (c == ']' || c == '}');
    }
    if (isQuoted || depth != 0) throw LayoutError(line, "a quote or a bracket is not closed");
    tokens.push_back(text.substr(0, end));
    text = Trim(text.substr(end));
  }
  return tokens;
}

// JSON as it stands, a list with commas and no brackets, or a bare word as a text.
Json ValueOfToken(std::string_view token, int line) {
  if (token.empty()) throw LayoutError(line, "a value is needed after the equals sign");
  const bool isJson = token[0] == '"' || token[0] == '[' || token[0] == '{';
  if (!isJson && token.find(',') != std::string_view::npos) {
    Json::Array items;
    for (std::string_view item : Split(token, ",")) items.push_back(ValueOfToken(item, line));
    return items;
  }
  try {
    // A bare `5` or `true` parses and keeps its JSON type, while `bottom` fails and becomes a
    // text.
    return Json::Parse(token);
  } catch (const JsonError&) {
    if (isJson) throw LayoutError(line, Format("{0} is not JSON", token));
    return token;
  }
}

// Words belong to the object until the first `+Type`, and from then on to the latest component. A
// text or a binding goes to the object wherever it stands.
void ReadTokens(std::span<const std::string_view> tokens, int line, LayoutLine& object) {
  std::vector<LayoutLine::Word>* words = &object.words;
  for (std::string_view token : tokens) {
    const size_t equals = token.find('=');
    if (token[0] == '"') {
      object.text = ValueOfToken(token, line).AsText();
    } else if (token[0] == '@') {
      object.bindings.emplace_back(token.substr(1));
    } else if (token[0] == '+') {
      object.components.push_back({{std::string(token.substr(1)), {}, line}, {}});
      // Set anew after each push_back, which may move the components and their fields.
      words = &object.components.back().fields;
    } else if (equals == std::string_view::npos) {
      words->push_back({std::string(token), {}, line});
    } else {
      words->push_back(
          {std::string(token.substr(0, equals)), ValueOfToken(token.substr(equals + 1), line), line});
    }
  }
}

}  // namespace

std::vector<float> LayoutLine::Word::Numbers(std::initializer_list<size_t> counts) const {
  // A word without an equals sign holds null, which counts as one item here and fails the number
  // test.
  const Json::Array items = value.IsArray() ? value.Items() : Json::Array{value};
  if (!std::ranges::count(counts, items.size()) || !std::ranges::all_of(items, &Json::IsNumber))
    throw LayoutError(line, Format("'{0}' can't be {1}", key, value.Write()));
  std::vector<float> numbers;
  for (const Json& item : items) numbers.push_back(static_cast<float>(item.AsNumber()));
  return numbers;
}

Vec2 LayoutLine::Word::Pair() const {
  const std::vector<float> numbers = Numbers({1, 2});
  return {numbers.front(), numbers.back()};
}

const LayoutLine::Word* LayoutLine::Find(std::string_view key) const {
  const auto found = std::ranges::find(words, key, &Word::key);
  return found == words.end() ? nullptr : &*found;
}

LayoutLine LayoutLine::Parse(std::string_view file) {
  constexpr size_t indentStep = 2;
  LayoutLine top;
  std::vector<LayoutLine*> open{&top};  // the latest object of each depth
  int line = 0;
  for (size_t start = 0, end = 0; start < file.size(); start = end + 1) {
    end = std::min(file.find('\n', start), file.size());
    const std::string_view text = file.substr(start, end - start);
    // Blank and comment lines are counted before they are skipped, so that errors name the right
    // line.
    const std::vector<std::string_view> tokens = TokensOf(text, ++line);
    if (tokens.empty()) continue;

    const size_t indent = text.find_first_not_of(' '), depth = indent / indentStep;
    const bool addsComponents = tokens[0][0] == '+';
    // The parent of a line at depth d is open[d], so a line goes at most one step deeper than the
    // object before it.
    if (indent % indentStep != 0 || depth >= open.size() || (addsComponents && depth == 0))
      throw LayoutError(line, "a line stands two blanks further in than its parent");
    // The deeper entries must go before a child is added: that can move its siblings in memory,
    // and pointers to them would dangle.
    open.resize(depth + 1);
    // Adds to the object one step further out and opens no depth, so nothing can stand beneath a
    // component line.
    if (addsComponents) {
      ReadTokens(tokens, line, *open.back());
      continue;
    }
    if (depth == 0 && !top.children.empty()) throw LayoutError(line, "a file has only one top object");
    LayoutLine& object = open.back()->children.emplace_back();
    object.line = line;
    object.kind = tokens[0];
    ReadTokens(std::span(tokens).subspan(1), line, object);
    open.push_back(&object);
  }
  if (top.children.empty()) throw LayoutError(1, "the file is empty");
  return std::move(top.children[0]);
}

}  // namespace zr
