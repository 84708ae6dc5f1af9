/*
 * Turns the text of a shader into lines that each know their stage, file and number, and notes on
 * the way which values, keywords and tags the text names. Parse reads the common file and then the
 * text through Read, which calls itself for includes; one `stage` variable runs through all of
 * these calls. Faults found here join the lines as #error, so that Parse still returns a shader.
 * Names are kept as ShaderId numbers, so that later questions compare integers.
 */
#include "platform/drawing/shader.h"

#include <algorithm>
#include <cctype>

#include "platform/content/pictures.h"
#include "platform/core/world_state.h"
#include "platform/drawing/backend/gpu.h"

namespace zr {
namespace {

constexpr std::string_view shaderFolder = "shaders/";
constexpr size_t mostKeywords = 64;  // one bit each
constexpr size_t mostFiles = 32;     // ends a file that includes itself

struct GlobalShaderValues {
  ShaderValues values;
};

// The names and numbers of a line, up to a comment.
std::vector<std::string_view> WordsOf(std::string_view line) {
  line = line.substr(0, line.find("//"));
  // The unsigned char matters: std::isalnum is undefined for negative values, which a plain char
  // may hold.
  const auto isLetter = [](unsigned char c) { return std::isalnum(c) || c == '_'; };
  std::vector<std::string_view> words;
  for (auto at = line.begin(); (at = std::find_if(at, line.end(), isLetter)) != line.end();) {
    const auto end = std::find_if_not(at, line.end(), isLetter);
    words.emplace_back(at, end);
    at = end;
  }
  return words;
}

// Digits and underscores pass too: CAR_SHIELD is a keyword, Shield isn't.
bool IsKeywordName(std::string_view word) {
  return std::ranges::none_of(word, [](unsigned char c) { return std::islower(c); }) && word != "VERTEX" &&
         word != "FRAGMENT";
}

// Because of the &&, the loader is added only if AddType answers true.
const bool loadsShaders =
    Pictures::AddType(TypeOf<Shader>()) &&
    Resources::AddLoader<Shader>(
        ".glsl", [](std::string_view text) -> std::shared_ptr<Asset> { return Shader::Parse(text); });

}  // namespace

// Both are defined here because the header only declares DeviceProgram, and destroying its
// unique_ptrs needs the whole type.
Shader::Shader() = default;
Shader::~Shader() = default;

std::shared_ptr<Shader> Shader::Find(std::string_view name) {
  return Resources::Load<Shader>(std::string(shaderFolder).append(name));
}

std::shared_ptr<Shader> Shader::Parse(std::string_view text) {
  auto shader = std::make_shared<Shader>();
  Stage stage = Stage::Both;
  // Read as an include line, so that the common file gets its own name and line numbers in
  // `_files` and `_lines`.
  if (Resources::Exists("shaders/common.glsl")) shader->Read("#include \"common.glsl\"", "", stage);
  shader->Read(text, "", stage);
  // Such faults are left to the compiler, which then reports them like any other.
  const auto fail = [&](std::string_view fault) {
    shader->_lines.push_back({std::string("#error ").append(fault), Stage::Both, 0, 1});
  };
  if (stage != Stage::Fragment) fail("a #vertex and then a #fragment part are needed");
  if (shader->_keywords.size() > mostKeywords) {
    fail("there are too many keywords");
    // Keeps the 64 that were named first, so that each still has its bit.
    shader->_keywords.resize(mostKeywords);
  }
  return shader;
}

void Shader::Read(std::string_view text, const std::string& file, Stage& stage) {
  const size_t fileIndex = _files.size();
  _files.push_back(file);
  for (int number = 1; !text.empty(); ++number) {
    const std::string_view line = text.substr(0, text.find('\n'));
    // The last line may lack its newline: for "ab" this removes 2 characters, not 3.
    text.remove_prefix(std::min(line.size() + 1, text.size()));
    if (line == "#vertex" || line == "#fragment") {
      stage = line == "#vertex" ? Stage::Vertex : Stage::Fragment;
    } else if (line.starts_with("#tag ")) {
      _tags.emplace_back(line.substr(line.find(' ') + 1));
    } else if (line.starts_with("#include \"")) {
      const size_t first = line.find('"') + 1;
      const std::string name(line.substr(first, line.find('"', first) - first));
      const std::string includedPath = std::string(shaderFolder) + name;
      const bool exists = Resources::Exists(includedPath);
      // Each inclusion adds an entry, repeated ones as well, so a file that includes itself stops
      // here instead of recursing without end.
      if (exists && _files.size() < mostFiles)
        Read(Resources::ReadFile(includedPath).value_or(""), name, stage);
      else
        _lines.push_back({exists ? "#error there are too many includes" : "#error there is no " + name,
                          Stage::Both, fileIndex, number});
    } else {
      NoteNames(line);
      _lines.push_back({std::string(line), stage, fileIndex, number});
    }
  }
}

void Shader::NoteNames(std::string_view line) {
  const bool declares = line.starts_with("uniform ");
  if (!declares && line.find('#') == line.npos) return;
  const std::vector<std::string_view> words = WordsOf(line);
  // Of "#if defined(CAR_SHIELD) && PASS == 1" only CAR_SHIELD is noted, as it alone follows one of
  // the three words. Of a uniform line all words after the first are noted, the type included.
  for (size_t i = 1; i < words.size(); ++i) {
    const std::string_view before = words[i - 1];
    const bool isAskedFor = before == "ifdef" || before == "ifndef" || before == "defined";
    if (!declares && !(isAskedFor && IsKeywordName(words[i]))) continue;
    std::vector<int>& names = declares ? _values : _keywords;
    if (const int id = ShaderId(words[i]); std::ranges::find(names, id) == names.end()) names.push_back(id);
  }
}

std::string_view Shader::Name() const {
  // Undoes what Find puts in front. The view points into `path` and holds only while that is
  // unchanged.
  return std::string_view(path).substr(path.starts_with(shaderFolder) ? shaderFolder.size() : 0);
}

// One that was left out may declare anything.
bool Shader::Declares(ShaderId value) const {
  return _lines.empty() || std::ranges::find(_values, static_cast<int>(value)) != _values.end();
}

bool Shader::HasTag(std::string_view tag) const { return std::ranges::find(_tags, tag) != _tags.end(); }

ShaderId Shader::MainColorId() {
  static const ShaderId id("_Color");
  return id;
}

ShaderId Shader::MainTextureId() {
  static const ShaderId id("_MainTex");
  return id;
}

ShaderValues& Shader::Globals() { return WorldState<GlobalShaderValues>().values; }

}  // namespace zr
