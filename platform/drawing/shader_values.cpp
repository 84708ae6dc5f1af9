/*
 * Stores shader values and keywords under small numbers instead of names. A table for the whole
 * process gives each new name the next number, and ShaderValues searches its short lists for that
 * number. All setters go through Make, which finds or adds the entry; the getters go through Find
 * and fall back to a default when there is none.
 */
#include "platform/drawing/shader_values.h"

#include <algorithm>
#include <cstring>
#include <deque>
#include <string>
#include <unordered_map>

namespace zr {
namespace {

// It only ever grows, so an id holds for the whole process.
struct ShaderNames {
  // A deque, because adding to its end leaves the other strings where they are: the keys of `ids`
  // are views of them. In a vector they would move and the keys would dangle.
  std::deque<std::string> names;
  std::unordered_map<std::string_view, int> ids;
};

ShaderNames& Names() {
  static ShaderNames names;
  return names;
}

}  // namespace

ShaderId::ShaderId(std::string_view name) {
  ShaderNames& table = Names();
  const auto known = table.ids.find(name);
  // The count so far is the next index: the first name gets 0, the second 1.
  _number = known != table.ids.end() ? known->second : static_cast<int>(table.names.size());
  // The key has to view the stored copy, not `name`, whose text may be gone after the call.
  if (known == table.ids.end()) table.ids.emplace(table.names.emplace_back(name), _number);
}

std::string_view ShaderId::Name() const { return Names().names.at(static_cast<size_t>(_number)); }

const ShaderValue* ShaderValues::Find(ShaderId id) const {
  for (const ShaderValue& value : _values)
    if (value.id == id) return &value;
  return nullptr;
}

// The reference holds only until an entry is added or removed, since the vector may then move its
// elements.
ShaderValue& ShaderValues::Make(ShaderId id) {
  if (const ShaderValue* found = Find(id)) return const_cast<ShaderValue&>(*found);
  return _values.emplace_back(ShaderValue{id, {}, {}, {}});
}

void ShaderValues::SetNumbers(ShaderId id, std::span<const std::byte> floats) {
  std::vector<float>& numbers = Make(id).numbers;
  // Two Vec4 of four floats are 32 bytes and become 8 numbers.
  numbers.resize(floats.size() / sizeof(float));
  std::ranges::copy(floats, reinterpret_cast<std::byte*>(numbers.data()));
}

void ShaderValues::SetArray(ShaderId id, std::span<const float> values) {
  SetNumbers(id, std::as_bytes(values));
}
void ShaderValues::SetArray(ShaderId id, std::span<const Vec4> values) {
  SetNumbers(id, std::as_bytes(values));
}
void ShaderValues::SetArray(ShaderId id, std::span<const Color> values) {
  SetNumbers(id, std::as_bytes(values));
}
void ShaderValues::SetArray(ShaderId id, std::span<const Matrix> values) {
  SetNumbers(id, std::as_bytes(values));
}

void ShaderValues::Remove(ShaderId id) {
  std::erase_if(_values, [id](const ShaderValue& value) { return value.id == id; });
}

Vec4 ShaderValues::Get(ShaderId id) const {
  const ShaderValue* value = Find(id);
  return value ? value->value : Vec4();
}

Color ShaderValues::GetColor(ShaderId id) const {
  const Vec4 value = Get(id);
  return {value.x, value.y, value.z, value.w};
}

Matrix ShaderValues::GetMatrix(ShaderId id) const {
  Matrix matrix;
  const ShaderValue* value = Find(id);
  // With too few numbers, or none, the answer is a default Matrix.
  if (value && value->numbers.size() * sizeof(float) >= sizeof matrix.m)
    std::memcpy(matrix.m, value->numbers.data(), sizeof matrix.m);
  return matrix;
}

std::shared_ptr<Texture> ShaderValues::GetTexture(ShaderId id) const {
  const ShaderValue* value = Find(id);
  return value ? value->texture : nullptr;
}

void ShaderValues::SetKeyword(ShaderId keyword, bool on) {
  // Erasing first keeps a keyword from being listed twice when it is switched on again.
  std::erase(_keywords, static_cast<int>(keyword));
  if (on) _keywords.push_back(keyword);
}

bool ShaderValues::HasKeyword(ShaderId keyword) const {
  return std::ranges::find(_keywords, static_cast<int>(keyword)) != _keywords.end();
}

void ShaderValues::Clear() {
  _values.clear();
  _keywords.clear();
}

}  // namespace zr
