/*
 * Builds, copies and restores materials. A loaded material first receives its values and keywords
 * as plain lists, and OnRestored moves them into the shader values that drawing reads. Until that
 * has run, the stored values have no effect.
 */
#include "platform/drawing/material.h"

#include <utility>

#include "platform/core/world_state.h"
#include "platform/drawing/textures/texture.h"

namespace zr {

template struct Registered<Material>;

namespace {

struct DefaultShader {
  // Looked up once and then shared by materials that name no shader.
  std::shared_ptr<Shader> lit = Shader::Find("lit");
};

}  // namespace

std::shared_ptr<Material> Material::ForScreen(std::shared_ptr<Shader> shader, Blend blend) {
  auto material = std::make_shared<Material>(std::move(shader));
  material->blend = blend;
  material->cull = Cull::None;
  material->testsDepth = material->writesDepth = material->castsShadow = false;
  return material;
}

// May still be null when the default shader isn't found, which is why Has checks it.
const std::shared_ptr<Shader>& Material::UsedShader() const {
  return shader ? shader : WorldState<DefaultShader>().lit;
}

bool Material::Has(ShaderId value) const {
  return Find(value) || (UsedShader() && UsedShader()->Declares(value));
}

Color Material::MainColor() const {
  // A colour that only the shader declares isn't looked up here; the default Color stands in for
  // it.
  return Find(Shader::MainColorId()) ? GetColor(Shader::MainColorId()) : Color();
}

std::shared_ptr<Material> Material::Clone() const {
  auto copy = std::make_shared<Material>(*this);
  // The copy is no longer the asset that was loaded from that path.
  copy->path.clear();
  return copy;
}

void Material::OnRestored() {
  // "materials/stone" gives "stone". Without a slash, rfind returns npos, adding 1 wraps to 0, and
  // the whole path is the name.
  if (name.empty()) name = path.substr(path.rfind('/') + 1);
  for (StoredValue& stored : std::exchange(_stored, {})) {
    // Fills up short lists: {1, 0.5} becomes (1, 0.5, 0, 1).
    float numbers[4] = {0, 0, 0, 1};
    std::copy_n(stored.numbers.begin(), std::min(stored.numbers.size(), std::size(numbers)), numbers);
    Set(stored.name, Vec4{numbers[0], numbers[1], numbers[2], numbers[3]});
    Set(stored.name, std::move(stored.texture));
    // Five numbers or more are set as an array as well; the first four have already been set as
    // the plain value.
    if (stored.numbers.size() > std::size(numbers)) SetArray(stored.name, stored.numbers);
  }
  for (const std::string& keyword : std::exchange(_storedKeywords, {})) SetKeyword(keyword, true);
}

void Material::StoredValue::Describe(FieldTable& table) {
  table.Field("name", &StoredValue::name);
  table.Field("numbers", &StoredValue::numbers);
  table.Field("texture", &StoredValue::texture);
}

void Material::Stencil::Describe(FieldTable& table) {
  table.Field("test", &Stencil::test).Field("reference", &Stencil::reference);
  table.Field("mask", &Stencil::mask).Field("writes", &Stencil::writes);
}

void Material::Describe(FieldTable& table) {
  table.Field("name", &Material::name).Field("shader", &Material::shader);
  table.Field("blend", &Material::blend).Field("cull", &Material::cull);
  table.Field("writesDepth", &Material::writesDepth).Field("testsDepth", &Material::testsDepth);
  table.Field("writesColor", &Material::writesColor).Field("castsShadow", &Material::castsShadow);
  table.Field("depthOffset", &Material::depthOffset).Field("stencil", &Material::stencil);
  table.Field("addsGlow", &Material::addsGlow).Field("order", &Material::order);
  table.Field("values", &Material::_stored).Field("keywords", &Material::_storedKeywords);
}

}  // namespace zr
