#ifndef ZR_PLATFORM_FIELDS_H
#define ZR_PLATFORM_FIELDS_H

#include <array>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "platform/core/enumeration.h"
#include "platform/core/life.h"
#include "platform/maths/maths.h"

// One kind of table describes the stored fields of every component, settings asset, plain record and schema record.
// Loading, copying, tools, the interface's templates and the network read it at run time, so no code is generated per
// type. A type lists its fields once:
//
//   class Spinner : public Component {
//    public:
//     static void Describe(FieldTable& table) {
//       table.Field("speed", &Spinner::speed);
//       table.Field("target", &Spinner::_target, "header");  // the hint is free text for the reader of the table
//     }
//     float speed = 90;  // degrees per second
//    private:
//     Ref<SceneObject> _target;
//   };
//   template struct zr::Registered<Spinner>;  // in the source file; the type can now be named in content files
//
// A class that derives from a described one calls Base::Describe(table) first. `Component` has to be the first base.

namespace zr {

struct TypeInfo;
template <class T>
const TypeInfo& TypeOf();

enum class ValueKind : uint8_t {
  Bool,
  Int8,
  UInt8,
  Int16,
  UInt16,
  Int32,
  UInt32,
  Int64,
  UInt64,
  Float,
  Double,
  Text,       // std::string
  Enum,       // stored in `size` bytes
  Floats,     // a vector or colour: size / 4 floats
  Rotation,   // a Quat
  Record,     // a plain record by value
  List,       // std::vector or std::array
  Reference,  // Ref<T> to a scene object or component; redirected to the copy when a tree is copied
  Asset,      // std::shared_ptr<T>: shared by copies, stored as a path
  // Only in schema records (schema/record.h):
  Bytes,   // std::vector<uint8_t>, never shown
  Shared,  // std::shared_ptr to a record, stored in its place
  Set,
  Map,
  Custom,  // read by its own layer: `custom` describes it
};

// Whether a schema record's field is set. It is stored directly after the field's value (schema/record.h).
enum class FieldState : uint8_t {
  Unset,
  Default,  // given by the record's creation: counts as set, but a merge passes over it
  None,     // set to no value: counts as set and is not written
  Set,
};

// Type-erased access to a list.
struct ListAccess {
  size_t (*count)(const void* list);
  void* (*data)(void* list);
  bool (*resize)(void* list, size_t count);  // false where the count is fixed and differs
};

// Type-erased access to a shared record.
struct SharedAccess {
  void* (*get)(const void* pointer);  // null when there is none
  void* (*create)(void* pointer);     // a new record in place of the old one
  // Creates `count` records for adjacent pointers in one allocation.
  void (*createMany)(void* pointers, size_t count);
};

// Type-erased access to a set or map. Entries keep the order in which they were added.
struct KeyedAccess {
  size_t (*count)(const void* container);
  const void* (*key)(const void* container, size_t index);
  const void* (*value)(const void* container, size_t index);  // of a map
  // Returns the address of the key's value in a map, whether old or new; for a set, the container.
  void* (*insert)(void* container, const void* key);
  void (*clear)(void* container);
};

// Type-erased access to a shared asset.
struct AssetAccess {
  std::shared_ptr<Living> (*get)(const void* field);
  bool (*set)(void* field, const std::shared_ptr<Living>& asset);  // false where the asset is of another type
  void (*copy)(void* to, const void* from);
};

struct ValueType {
  ValueKind kind;
  uint32_t size;                               // bytes
  const EnumInfo& (*enumeration)() = nullptr;  // of an Enum
  const TypeInfo& (*record)() = nullptr;       // of a Record, or what a Reference, Asset or Shared points at
  const ValueType* element = nullptr;          // of a List or Set; a Map's values
  const ListAccess* list = nullptr;
  const AssetAccess* asset = nullptr;  // of an Asset
  const void* custom = nullptr;
  const ValueType* key = nullptr;  // of a Map
  const SharedAccess* shared = nullptr;
  const KeyedAccess* keyed = nullptr;
};

struct FieldInfo {
  std::string_view name;
  const ValueType* type;
  uint32_t offset;  // bytes from the start of the object
  std::string_view hint = {};
  int16_t id = 0;         // on the wire; 0 where the field has none
  bool stateful = false;  // has a FieldState
};

struct TypeInfo {
  std::string_view name;              // without the namespace: "CarController", "CarNetwork::State"
  uint32_t size = 0;                  // bytes
  std::span<const FieldInfo> fields;  // a base's fields come first
  void* (*create)() = nullptr;        // on the heap; null for abstract types
  void (*destroy)(void*) = nullptr;
  void* (*from)(Living*) = nullptr;  // a dynamic cast to this type; null if the object is of another type
  bool living = false;               // a component, an asset or another Living
  int priority = 0;                  // components: lower numbers run their hooks first
  uint32_t hooks = 0;                // components: which hooks the class overrides, see Component::Hook
  bool inOrderOfIds = true;  // for a schema record: whether the fields are declared in the order of their ids
  uint64_t required = 0;     // of a schema record: the required fields, one bit by position

  const FieldInfo* Find(std::string_view fieldName) const;
};

// Finds a type that content files can name. Types register before main(); two with the same name stop the program. Their
// tables are built as they are found: a race server never asks for those of the menus.
const TypeInfo* FindType(std::string_view name);
void RegisterType(std::string_view signature, const TypeInfo& (*type)());

namespace detail {

std::string_view TypeName(std::string_view signature);

template <class T>
constexpr std::string_view TypeSignature() {
  return __PRETTY_FUNCTION__;
}

}  // namespace detail

template <class T>
struct Registered {
  static const bool done;
};
template <class T>
const bool Registered<T>::done = (RegisterType(detail::TypeSignature<T>(), &TypeOf<T>), true);

template <class T>
struct ValueTypeOf;

class FieldTable {
 public:
  template <class C, class M>
  FieldTable& Field(std::string_view name, M C::*member, std::string_view hint = {}) {
    alignas(C) static std::byte place[sizeof(C)];
    auto* object = reinterpret_cast<C*>(place);
    return Add(name, ValueTypeOf<M>::value, reinterpret_cast<std::byte*>(&(object->*member)) - place, hint);
  }

  // Order of the hooks among all components; 0 when unset.
  FieldTable& Priority(int value) {
    priority = value;
    return *this;
  }

  std::vector<FieldInfo> fields;
  int priority = 0;

 private:
  FieldTable& Add(std::string_view name, const ValueType& type, ptrdiff_t offset, std::string_view hint);
};

namespace detail {

template <ValueKind kind, class T>
struct PlainValue {
  static constexpr ValueType value{kind, sizeof(T)};
};

template <class T, size_t fixed = 0>
inline constexpr ListAccess listAccess{[](const void* list) { return static_cast<const T*>(list)->size(); },
                                       [](void* list) -> void* { return static_cast<T*>(list)->data(); },
                                       [](void* list, size_t count) {
                                         if constexpr (fixed == 0) static_cast<T*>(list)->resize(count);
                                         return fixed == 0 || count == fixed;
                                       }};

template <class T>
std::shared_ptr<Living> GetAsset(const void* field) {
  return *static_cast<const std::shared_ptr<T>*>(field);
}
template <class T>
bool SetAsset(void* field, const std::shared_ptr<Living>& asset) {
  auto typed = std::dynamic_pointer_cast<T>(asset);
  if (asset && !typed) return false;
  *static_cast<std::shared_ptr<T>*>(field) = std::move(typed);
  return true;
}
template <class T>
void CopyAsset(void* to, const void* from) {
  *static_cast<std::shared_ptr<T>*>(to) = *static_cast<const std::shared_ptr<T>*>(from);
}
template <class T>
inline constexpr AssetAccess assetAccess{&GetAsset<T>, &SetAsset<T>, &CopyAsset<T>};

}  // namespace detail

// A plain record with a Describe function, unless one of the cases below fits.
template <class T>
struct ValueTypeOf {
  static constexpr ValueType Make() {
    if constexpr (std::is_enum_v<T>)
      return {ValueKind::Enum, sizeof(T), &EnumOf<T>};
    else
      return {ValueKind::Record, sizeof(T), nullptr, &TypeOf<T>};
  }
  static constexpr ValueType value = Make();
};
template <>
struct ValueTypeOf<bool> : detail::PlainValue<ValueKind::Bool, bool> {};
template <>
struct ValueTypeOf<int8_t> : detail::PlainValue<ValueKind::Int8, int8_t> {};
template <>
struct ValueTypeOf<uint8_t> : detail::PlainValue<ValueKind::UInt8, uint8_t> {};
template <>
struct ValueTypeOf<int16_t> : detail::PlainValue<ValueKind::Int16, int16_t> {};
template <>
struct ValueTypeOf<uint16_t> : detail::PlainValue<ValueKind::UInt16, uint16_t> {};
template <>
struct ValueTypeOf<int32_t> : detail::PlainValue<ValueKind::Int32, int32_t> {};
template <>
struct ValueTypeOf<uint32_t> : detail::PlainValue<ValueKind::UInt32, uint32_t> {};
template <>
struct ValueTypeOf<int64_t> : detail::PlainValue<ValueKind::Int64, int64_t> {};
template <>
struct ValueTypeOf<uint64_t> : detail::PlainValue<ValueKind::UInt64, uint64_t> {};
template <>
struct ValueTypeOf<float> : detail::PlainValue<ValueKind::Float, float> {};
template <>
struct ValueTypeOf<double> : detail::PlainValue<ValueKind::Double, double> {};
template <>
struct ValueTypeOf<Vec2> : detail::PlainValue<ValueKind::Floats, Vec2> {};
template <>
struct ValueTypeOf<Vec3> : detail::PlainValue<ValueKind::Floats, Vec3> {};
template <>
struct ValueTypeOf<Vec4> : detail::PlainValue<ValueKind::Floats, Vec4> {};
template <>
struct ValueTypeOf<Quat> : detail::PlainValue<ValueKind::Rotation, Quat> {};
template <>
struct ValueTypeOf<Color> : detail::PlainValue<ValueKind::Floats, Color> {};
template <>
struct ValueTypeOf<Rect> : detail::PlainValue<ValueKind::Floats, Rect> {};
template <>
struct ValueTypeOf<Bounds> : detail::PlainValue<ValueKind::Floats, Bounds> {};
template <>
struct ValueTypeOf<std::string> : detail::PlainValue<ValueKind::Text, std::string> {};

template <class T>
struct ValueTypeOf<std::vector<T>> {
  static_assert(!std::is_same_v<T, bool>, "a list of bool has no addressable elements: use uint8_t");
  static constexpr ValueType value{
      ValueKind::List, sizeof(std::vector<T>), nullptr,
      nullptr,         &ValueTypeOf<T>::value, &detail::listAccess<std::vector<T>>};
};
template <class T, size_t count>
struct ValueTypeOf<std::array<T, count>> {
  static constexpr ValueType value{
      ValueKind::List, sizeof(std::array<T, count>), nullptr,
      nullptr,         &ValueTypeOf<T>::value,       &detail::listAccess<std::array<T, count>, count>};
};
template <class T>
struct ValueTypeOf<Ref<T>> {
  static constexpr ValueType value{ValueKind::Reference, 16, nullptr, &TypeOf<T>};
};
template <class T>
struct ValueTypeOf<std::shared_ptr<T>> {
  static constexpr ValueType value{ValueKind::Asset, sizeof(std::shared_ptr<T>), nullptr, &TypeOf<T>, nullptr,
                                   nullptr,          &detail::assetAccess<T>};
};

namespace detail {
// Adds the name and the described fields, and keeps the result for as long as the program runs.
const TypeInfo& KeepType(TypeInfo type, std::string_view signature, void (*describe)(FieldTable&));
}  // namespace detail

// The table of a type, built when it is first asked for.
template <class T>
const TypeInfo& TypeOf() {
  static const TypeInfo& info = []() -> const TypeInfo& {
    TypeInfo type{.size = sizeof(T), .living = std::is_base_of_v<Living, T>};
    if constexpr (std::is_default_constructible_v<T> && !std::is_abstract_v<T>) {
      type.create = []() -> void* { return new T; };
      type.destroy = [](void* object) { delete static_cast<T*>(object); };
    }
    if constexpr (std::is_polymorphic_v<T>)
      type.from = [](Living* object) -> void* { return dynamic_cast<T*>(object); };
    if constexpr (requires { T::template HooksOf<T>(); }) type.hooks = T::template HooksOf<T>();
    void (*describe)(FieldTable&) = nullptr;
    if constexpr (requires(FieldTable & table) { T::Describe(table); })
      describe = [](FieldTable& table) { T::Describe(table); };
    return detail::KeepType(type, detail::TypeSignature<T>(), describe);
  }();
  return info;
}

}  // namespace zr

#endif  // ZR_PLATFORM_FIELDS_H
