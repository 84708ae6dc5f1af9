/*
 * Keeps the tables that describe stored fields and finds them by type name. Registering only
 * stores a signature and a function pointer, in any order. The first FindType() turns that list
 * into a map once, so a type registered after it is not found. A table is built when its function
 * is first called, which ends in KeepType().
 */
#include "platform/content/fields.h"

#include <unordered_map>

#include "platform/core/log.h"

namespace zr {
namespace {

struct RegisteredType {
  std::string_view signature;
  const TypeInfo& (*type)();
};

// A static inside a function is made on first use, so initializers in other source files can
// register before this file's own have run.
std::vector<RegisteredType>& RegisteredTypes() {
  static std::vector<RegisteredType> types;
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

void RegisterType(std::string_view signature, const TypeInfo& (*type)()) {
  RegisteredTypes().push_back({signature, type});
}

const TypeInfo* FindType(std::string_view name) {
  static const auto byName = [] {
    std::unordered_map<std::string_view, const TypeInfo& (*)()> types;
    for (const RegisteredType& registered : RegisteredTypes()) {
      const std::string_view typeName = detail::TypeName(registered.signature);
      const auto [known, isNew] = types.emplace(typeName, registered.type);
      // The same function may be registered twice; only a different one under the same name stops
      // the program.
      if (!isNew && known->second != registered.type) StopForDuplicate(typeName);
    }
    return types;
  }();
  const auto found = byName.find(name);
  return found == byName.end() ? nullptr : &found->second();
}

FieldTable& FieldTable::Add(std::string_view name, const ValueType& type, ptrdiff_t offset,
                            std::string_view hint) {
  fields.push_back({name, &type, static_cast<uint32_t>(offset), hint});
  return *this;
}

namespace detail {

std::string_view TypeName(std::string_view signature) {
  // "[with T = zr::Spinner; ...]" and "[T = zr::Spinner]" both give "Spinner". Each prefix is
  // removed once, in this order, so "zr::schema::State" gives "State". The result points into
  // `signature`, which has to outlive it.
  std::string_view name = signature.substr(signature.find("T = ") + 4);
  name = name.substr(0, name.find_first_of(";]"));
  for (std::string_view space : {"zr::", "{anonymous}::", "schema::"})
    if (name.starts_with(space)) name.remove_prefix(space.size());
  return name;
}

const TypeInfo& KeepType(TypeInfo type, std::string_view signature, void (*describe)(FieldTable&)) {
  struct Kept {
    FieldTable table;
    TypeInfo type;
  };
  // Never deleted: callers keep references to the type, and its `fields` is a span over the table
  // beside it.
  Kept& kept = *new Kept{.type = type};
  if (describe) describe(kept.table);
  // Has to come before the span is taken, since it may move the fields.
  kept.table.fields.shrink_to_fit();
  kept.type.name = TypeName(signature);
  kept.type.fields = kept.table.fields;
  kept.type.priority = kept.table.priority;
  return kept.type;
}

}  // namespace detail
}  // namespace zr
