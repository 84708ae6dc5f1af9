/*
 * Splits a field's hint at its commas and answers questions about it by finding the first word of
 * some kind. Small predicates decide the kind, and First takes one of them together with a
 * fallback. IsKnownHint joins the same predicates, so that UnknownWords can report what no
 * question would find. Which words are box or text styles depends on the theme.
 */
#include "ui/framework/templates/field_hint.h"

#include <algorithm>
#include <cctype>

#include "foundation/text/text.h"
#include "ui/framework/templates/skeleton.h"
#include "ui/framework/templates/theme.h"

namespace zr {
namespace {

// "x12" is a count, but "xl" is not, as a number has to follow.
bool IsCountHint(std::string_view word) { return word.starts_with('x') && ParseInt(word.substr(1)); }
bool IsPieceHint(std::string_view word) { return word.starts_with("ui/"); }
bool IsBoxHint(std::string_view word) { return Theme::Instance().FindBox(word) != nullptr; }
bool IsTextHint(std::string_view word) { return Theme::Instance().FindText(word) != nullptr; }

// A new kind of hint has to be added here as well, or UnknownWords reports it.
bool IsKnownHint(std::string_view word) {
  static constexpr std::string_view flags[] = {"none", "runtime", "hidden", "here",   "wide",
                                               "bare", "row",     "column", "spinner"};
  // The words are trimmed, so a bare "in" lacks the space and stays unknown.
  static constexpr std::string_view starts[] = {"in ", "of ", "as ", "="};
  return std::ranges::count(flags, word) > 0 ||
         std::ranges::any_of(starts, [word](std::string_view start) { return word.starts_with(start); }) ||
         IsCountHint(word) || IsPieceHint(word) || IsBoxHint(word) || IsTextHint(word) ||
         Skeleton::IsRegionOfAnyKind(word);
}

// The words of a field's name in small letters, split at capitals and underscores.
std::vector<std::string> WordsOfField(std::string_view field) {
  std::vector<std::string> words;
  // Starting with an underscore makes the first letter open a word, so words.back() below has
  // something to refer to.
  unsigned char last = '_';
  for (unsigned char c : field) {
    if (c != '_') {
      // A run of capitals stays together: "playerID" gives "player" and "id", but "HTMLText"
      // becomes the single word "htmltext".
      if (last == '_' || (std::isupper(c) && !std::isupper(last))) words.emplace_back();
      words.back() += static_cast<char>(std::tolower(c));
    }
    last = c;
  }
  return words;
}

bool NamesAControl(const std::string& word) {
  static constexpr std::string_view kinds[] = {"btn",  "button", "label",  "text",   "txt",      "image",
                                               "icon", "root",   "holder", "toggle", "proto",    "prefab",
                                               "obj",  "panel",  "single", "input",  "dropdown", "slider"};
  return std::ranges::count(kinds, word) > 0;
}

}  // namespace

FieldHint::FieldHint(std::string_view text) {
  // Commas part the words wherever they stand, so a text after "=" can't contain one.
  for (std::string_view word : Split(text, ","))
    if (word = Trim(word); !word.empty()) _words.push_back(word);
}

bool FieldHint::Has(std::string_view word) const { return std::ranges::count(_words, word) > 0; }

std::string_view FieldHint::After(std::string_view start) const {
  // The first match wins. A word with nothing after its start gives the same empty result as no
  // match.
  for (std::string_view word : _words)
    if (word.starts_with(start)) return Trim(word.substr(start.size()));
  return {};
}

std::string_view FieldHint::First(bool (*fits)(std::string_view), std::string_view otherwise) const {
  const auto found = std::ranges::find_if(_words, fits);
  return found == _words.end() ? otherwise : *found;
}

// The dereference holds because First returns either a word that IsCountHint has parsed or "x3".
// Thus "x12" gives 12, and a hint without a count gives 3.
int FieldHint::Count() const { return *ParseInt(First(&IsCountHint, "x3").substr(1)); }
std::string_view FieldHint::Region() const { return First(&Skeleton::IsRegionOfAnyKind); }
std::string_view FieldHint::BoxStyle(std::string_view otherwise) const {
  return First(&IsBoxHint, otherwise);
}
std::string_view FieldHint::TextStyle(std::string_view otherwise) const {
  return First(&IsTextHint, otherwise);
}
std::string_view FieldHint::Piece() const { return First(&IsPieceHint); }

std::string FieldHint::FirstText(std::string_view fieldName) const {
  if (const std::string_view given = After("="); !given.empty()) return std::string(given);
  std::vector<std::string> words = WordsOfField(fieldName);
  // "titleLabel" loses "label" and becomes "Title". In "iconLabel" both words name controls, so
  // both stay, or no text would be left: "Icon label".
  if (!std::ranges::all_of(words, &NamesAControl)) std::erase_if(words, &NamesAControl);
  std::string text;
  for (const std::string& word : words) text += (text.empty() ? "" : " ") + word;
  // A name such as "_" has no words and leaves the text empty.
  if (!text.empty()) text[0] = static_cast<char>(std::toupper(text[0]));
  return text;
}

std::vector<std::string_view> FieldHint::UnknownWords() const {
  std::vector<std::string_view> unknown = _words;
  std::erase_if(unknown, &IsKnownHint);
  return unknown;
}

}  // namespace zr
