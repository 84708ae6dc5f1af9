#include "platform/drawing/material.h"

#include "platform/drawing/texture.h"

namespace zr {

template struct Registered<Material>;

void Material::Set(int id, const Vec4& value) { ShaderValue::Make(_values, id).value = value; }
void Material::Set(int id, std::shared_ptr<Texture> texture) {
  ShaderValue::Make(_values, id).texture = std::move(texture);
}

Vec4 Material::Get(int id) const {
  const ShaderValue* value = Find(id);
  return value ? value->value : Vec4();
}

Color Material::GetColor(std::string_view name) const {
  const Vec4 value = Get(Shader::ValueId(name));
  return {value.x, value.y, value.z, value.w};
}

std::shared_ptr<Texture> Material::GetTexture(std::string_view name) const {
  const ShaderValue* value = Find(Shader::ValueId(name));
  return value ? value->texture : nullptr;
}

void Material::OnRestored() {
  for (StoredValue& stored : _stored) {
    ShaderValue& value = ShaderValue::Make(_values, Shader::ValueId(stored.name));
    float numbers[4] = {0, 0, 0, 1};
    std::copy_n(stored.numbers.begin(), std::min<size_t>(stored.numbers.size(), 4), numbers);
    value.value = {numbers[0], numbers[1], numbers[2], numbers[3]};
    value.texture = std::move(stored.texture);
  }
  _stored.clear();
}

void Material::StoredValue::Describe(FieldTable& table) {
  table.Field("name", &StoredValue::name);
  table.Field("numbers", &StoredValue::numbers);
  table.Field("texture", &StoredValue::texture);
}

void Material::Describe(FieldTable& table) {
  table.Field("shader", &Material::shader);
  table.Field("blend", &Material::blend);
  table.Field("cull", &Material::cull);
  table.Field("writesDepth", &Material::writesDepth);
  table.Field("testsDepth", &Material::testsDepth);
  table.Field("castsShadow", &Material::castsShadow);
  table.Field("order", &Material::order);
  table.Field("values", &Material::_stored);
}

}  // namespace zr
