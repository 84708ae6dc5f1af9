/*
 * Collects the words and quoted texts of the sources, so that tests can ask whether anything uses
 * a name. Each line loses the name that it defines, then ReadLine walks through it and sorts each
 * word by the signs before and after it. Start values of fields wait until all folders are read,
 * because the use of a field may come later than its declaration. The paths are relative, so the
 * working folder must be the one that holds tools/layers.txt.
 */
#include "app/tests/unused/source_words.h"

#include <cctype>
#include <filesystem>
#include <fstream>

namespace zr {
namespace {

bool IsOfWord(char sign) {
  return std::isalnum(static_cast<unsigned char>(sign)) || sign == '_' || sign == ':';
}

// A line at the margin that goes on with a body in braces begins a definition.
std::string_view WithoutDefinedName(std::string_view line) {
  // "void Lamp::Show() {" leaves just "{", so a definition is no use of itself. Without a brace
  // nothing is left of the line.
  const bool isDefinition = !line.empty() && std::isalpha(static_cast<unsigned char>(line[0])) &&
                            line.find('(') != line.npos && !line.starts_with("template");
  return isDefinition ? line.substr(std::min(line.find('{'), line.size())) : line;
}

// As in {&first, &second}, which sounds are stopped by. A list may go on at the beginning of a line.
bool IsInList(std::string_view between, std::string_view previous) {
  if (!between.ends_with('&')) return false;
  // For "second" in {&first, &second} the text between is ", &", and the comma decides.
  const size_t before = between.find_last_not_of(" &");
  return before == between.npos ? previous.empty() : between[before] == '{' || between[before] == ',';
}

}  // namespace

SourceWords::SourceWords() {
  std::ifstream layers("tools/layers.txt");
  for (std::string layer; std::getline(layers, layer);) ReadFolder(layer);
  ReadFolder("gameserver");
  for (const auto& [field, text] : _startValues)
    if (_usedFields.contains(field)) texts.insert(text);
}

bool SourceWords::HasUse(std::string_view beginning) const {
  // In a sorted set the first word not below the beginning is one that starts with it, if there is
  // any.
  const auto found = uses.lower_bound(beginning);
  return found != uses.end() && found->starts_with(beginning);
}

void SourceWords::ReadFolder(const std::string& folder) {
  const std::set<std::string> aside = {"tests", "examples", "benchmarks", "tools"};
  std::filesystem::recursive_directory_iterator file(folder);
  for (; file != end(file); ++file) {
    const std::filesystem::path& path = file->path();
    // This must come before the iterator moves on, as that is when it would enter the folder.
    if (aside.contains(path.filename())) file.disable_recursion_pending();
    if (path.extension() != ".cpp" && path.extension() != ".h") continue;
    std::ifstream in(path);
    for (std::string line; std::getline(in, line);) ReadLine(WithoutDefinedName(line));
  }
}

void SourceWords::ReadLine(std::string_view line) {
  std::string_view previous;
  for (size_t start = 0, end = 0; start < line.size(); start = end) {
    while (start < line.size() && !IsOfWord(line[start]) && line[start] != '"') ++start;
    // Here "end" is still the end of the previous word or text, so this is all that separates the
    // two. Slashes within quotes never get here.
    const std::string_view between = line.substr(end, start - end);
    if (between.find("//") != between.npos) return;
    if (start < line.size() && line[start] == '"') {
      const std::string_view text = line.substr(start + 1, line.find('"', start + 1) - start - 1);
      if (between == "{")
        _startValues.emplace(previous, text);
      else
        texts.emplace(text.substr(0, text.find('{')));
      // The 2 stands for both quotes. If the closing one is missing, "end" passes the line's end
      // and the loop stops.
      end = start + text.size() + 2;
      continue;
    }
    for (end = start; end < line.size() && IsOfWord(line[end]);) ++end;
    const std::string_view word = line.substr(start, end - start);

    if (const size_t colon = word.rfind(':'); colon != word.npos) {
      uses.emplace(word);
      members.emplace(word.substr(colon + 1));
    }
    if (between == "<") uses.insert(std::string(previous) + "<" + std::string(word));
    if (between.ends_with('.') || between.ends_with("->")) members.emplace(word);
    // Neither _nitro{"car_nitro"} nor _nitro.Stop() makes the field used, since a sound that is
    // only declared and stopped is never heard.
    if (!IsInList(between, previous) && !line.substr(end).starts_with("{\"") &&
        !line.substr(end).starts_with(".Stop("))
      _usedFields.emplace(word);
    previous = word;
  }
}

}  // namespace zr
