#include "platform/drawing/shader.h"

#include "platform/drawing/gpu.h"
#include "platform/drawing/texture.h"

namespace zr {

namespace {

struct ShaderNames {
  std::unordered_map<std::string, int> ids;
  std::vector<const std::string*> names;
};

ShaderNames& Names() {
  static ShaderNames names;
  return names;
}

std::vector<ShaderValue>& Globals() {
  static std::vector<ShaderValue> globals{{Shader::ValueId("color"), {1, 1, 1, 1}, {}},
                                          {Shader::ValueId("uvScale"), {1, 1, 0, 0}, {}}};
  return globals;
}

std::shared_ptr<Asset> LoadShader(std::string_view text) {
  constexpr std::string_view vertexMark = "#vertex\n", fragmentMark = "#fragment\n";
  const size_t vertex = text.find(vertexMark), fragment = text.find(fragmentMark);
  if (fragment == text.npos || vertex > fragment)
    throw std::runtime_error("a #vertex and then a #fragment part are needed");
  auto shader = std::make_shared<Shader>();
  const std::string both(text.substr(0, vertex));
  shader->vertex = both + std::string(text.substr(0, fragment).substr(vertex + vertexMark.size()));
  shader->fragment = both + std::string(text.substr(fragment + fragmentMark.size()));
  return shader;
}

const bool loadsShaders = Resources::AddLoader<Shader>(".glsl", &LoadShader);

}  // namespace

Shader::Shader() = default;
Shader::~Shader() = default;

int Shader::ValueId(std::string_view name) {
  ShaderNames& names = Names();
  const auto [entry, isNew] = names.ids.try_emplace(std::string(name), static_cast<int>(names.names.size()));
  if (isNew) names.names.push_back(&entry->first);
  return entry->second;
}

std::string_view Shader::ValueName(int id) { return *Names().names.at(static_cast<size_t>(id)); }

void Shader::SetGlobal(int id, const Vec4& value) { ShaderValue::Make(Globals(), id).value = value; }
void Shader::SetGlobal(int id, std::shared_ptr<Texture> texture) {
  ShaderValue::Make(Globals(), id).texture = std::move(texture);
}
const ShaderValue* Shader::FindGlobal(int id) { return ShaderValue::Find(Globals(), id); }

const ShaderValue* ShaderValue::Find(const std::vector<ShaderValue>& values, int id) {
  for (const ShaderValue& value : values)
    if (value.id == id) return &value;
  return nullptr;
}

ShaderValue& ShaderValue::Make(std::vector<ShaderValue>& values, int id) {
  if (const ShaderValue* found = Find(values, id)) return const_cast<ShaderValue&>(*found);
  return values.emplace_back(ShaderValue{id, {}, {}});
}

}  // namespace zr
