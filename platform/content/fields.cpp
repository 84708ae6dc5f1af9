#include "platform/content/fields.h"

#include <unordered_map>

#include "platform/core/log.h"

namespace zr {
namespace {

std::vector<const TypeInfo& (*)()>& RegisteredTypes() {
  static std::vector<const TypeInfo& (*)()> types;
  return types;
}

// Content files could mean either type, and which one they got would depend on the order of linking.
[[noreturn]] void StopForDuplicate(std::string_view name) {
  LogError("Two types are registered as {0}", name);
  std::abort();
}

}  // namespace

const FieldInfo* TypeInfo::Find(std::string_view fieldName) const {
  for (const FieldInfo& field : fields)
    if (field.name == fieldName) return &field;
  return nullptr;
}

void RegisterType(const TypeInfo& (*type)()) { RegisteredTypes().push_back(type); }

const TypeInfo* FindType(std::string_view name) {
  // Tables are built here, after start-up, because they may refer to each other across source files.
  static const auto byName = [] {
    std::unordered_map<std::string_view, const TypeInfo*> types;
    for (auto type : RegisteredTypes())
      if (auto [known, isNew] = types.emplace(type().name, &type()); !isNew && known->second != &type())
        StopForDuplicate(type().name);
    return types;
  }();
  auto found = byName.find(name);
  return found == byName.end() ? nullptr : found->second;
}

namespace detail {

std::string_view TypeName(std::string_view signature) {
  std::string_view name = signature.substr(signature.find("T = ") + 4);
  name = name.substr(0, name.find_first_of(";]"));
  for (std::string_view space : {"zr::", "{anonymous}::", "schema::"})
    if (name.starts_with(space)) name.remove_prefix(space.size());
  return name;
}

}  // namespace detail
}  // namespace zr
