#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "platform/content/fields.h"
#include "platform/core/enumeration.h"
#include "schema/containers.h"

// Records are plain structs made from schema/{records,calls}/*.thrift; every field knows whether it was given. How to use them:
//
//   TSocialNetwork account{.type = TSocialNetworkType::Facebook, .id = userId};
//   request.level = 3;                        // assigning sets the field: only set fields are sent
//   if (response.ok && reply.level > 2)       // reads as the plain value; an absent one as zero or empty
//   if (response.cars.IsSet())                // tells an absent list from an empty one
//   request.name.Clear();                     // absent again; so does `= {}`
//
//   for (const auto& car : profile.cars)      // lists, sets and maps: size(), empty(), iteration, [index or key]
//   profile.cars.Edit().push_back(car);       // Edit() sets the field and gives the value to change in place
//   std::max(*reply.level, 1)                 // *field is the value itself, where a template or ?: needs its type
//   reply.name->substr(1)                     // field->x is a member of the value
//
// Nested records are shared: std::shared_ptr, in fields and as elements of lists and maps.
//
//   profile.fund->values                      // an absent record reads as an empty one
//   if (reply.serverProfile)                  // is there one?
//   std::shared_ptr<TFund> fund = profile.fund;   // keeps it, also after the profile was replaced; may be none
//   profile.settings.Edit().sound = true;     // makes the record when there is none; all holders see the change
//   request.clientInfo = TClientInfo{...};    // takes a record or a std::shared_ptr
//
// The headers are schema/types/<interface file>.h. Each declares the records and enumerations of others that its own
// ones hold; include the header that defines a record to look into it, and schema/enumerations/<interface file>.h to
// name an enumeration's members. A record's header brings the enumerations of its own interface file.
//
// Copying a record copies the struct and shares what is nested in it. Copy() in schema/records.h copies
// everything.

namespace zr::schema {

// Base of every record.
struct Record {};

// An empty record: a new one, and the one that is read where there is none. Both are made in the source with the record's
// field table, since to compile the making of a profile in every unit that touches one takes a second each time.
template <class R>
std::shared_ptr<R> NewRecord();
template <class R>
const R& EmptyRecord();

// A scalar, an enumeration, text, bytes or a container. The value stands first and its state right behind it,
// which the tables rely on.
template <class T>
class Field {
 public:
  using FieldValue = T;

  Field() = default;
  template <class U>
  requires(!std::same_as<std::remove_cvref_t<U>, Field> && std::convertible_to<U, T>) Field(U&& value)
      : _value(std::forward<U>(value)), _state(FieldState::Set) {}
  Field(std::nullptr_t) requires(!std::is_scalar_v<T>) : _state(FieldState::None) {}
  template <class U = T>
  Field(std::initializer_list<typename U::value_type> values) requires(!std::same_as<T, std::string>)
      : _value(values), _state(FieldState::Set) {}

  // What a new record starts with.
  static Field Default(T value) {
    Field field(std::move(value));
    field._state = FieldState::Default;
    return field;
  }

  operator const T&() const { return _value; }
  operator std::string_view() const requires std::same_as<T, std::string> { return _value; }
  const T& operator*() const { return _value; }
  const T* operator->() const { return &_value; }

  T& Edit() {
    _state = FieldState::Set;
    return _value;
  }
  bool IsSet() const { return _state != FieldState::Unset; }
  void Clear() { *this = Field(); }

  auto begin() const requires(!std::is_scalar_v<T>) { return _value.begin(); }
  auto end() const requires(!std::is_scalar_v<T>) { return _value.end(); }
  auto size() const requires(!std::is_scalar_v<T>) { return _value.size(); }
  bool empty() const requires(!std::is_scalar_v<T>) { return _value.empty(); }
  template <class Key>
  decltype(auto) operator[](const Key& key) const {
    return _value[key];
  }

 private:
  T _value{};
  FieldState _state = FieldState::Unset;
};

template <class R>
class Field<std::shared_ptr<R>> {
 public:
  using FieldValue = std::shared_ptr<R>;

  Field() = default;
  Field(std::nullptr_t) : _state(FieldState::None) {}
  Field(std::shared_ptr<R> record)
      : _value(std::move(record)), _state(_value ? FieldState::Set : FieldState::None) {}
  template <class U>
  requires std::same_as<std::remove_cvref_t<U>, R> Field(U&& record)
      : Field(std::make_shared<R>(std::forward<U>(record))) {}

  operator const std::shared_ptr<R>&() const { return _value; }
  explicit operator bool() const { return _value != nullptr; }
  const R& operator*() const {  // an absent record reads as an empty one
    return _value ? *_value : EmptyRecord<R>();
  }
  const R* operator->() const { return &**this; }

  R& Edit() {
    if (!_value) _value = NewRecord<R>();
    _state = FieldState::Set;
    return *_value;
  }
  bool IsSet() const { return _state != FieldState::Unset; }
  void Clear() { *this = Field(); }

 private:
  std::shared_ptr<R> _value;
  FieldState _state = FieldState::Unset;
};

template <class T>
requires std::is_enum_v<T> std::string ToText(const Field<T>& field) { return zr::ToText(*field); }

// Compares the values; of nested records, whether they are the same one. Scalars compare by themselves.
template <class T, class U>
requires(!std::is_scalar_v<T>) bool operator==(const Field<T>& field, const U& other) {
  const T& value = field;
  if constexpr (requires { typename U::FieldValue; })
    return value == static_cast<const typename U::FieldValue&>(other);
  else
    return value == other;
}

// The table entry for a field's value.
template <class F>
inline constexpr const ValueType& FieldType = ValueTypeOf<typename F::FieldValue>::value;

template <class R>
constexpr TypeInfo DescribeRecord(std::string_view name, std::span<const FieldInfo> fields, bool inOrderOfIds,
                                  uint64_t required) {
  return {.name = name,
          .size = sizeof(R),
          .fields = fields,
          .create = []() -> void* { return new R; },
          .destroy = [](void* record) { delete static_cast<R*>(record); },
          .inOrderOfIds = inOrderOfIds,
          .required = required};
}

// Ids, secrets and other data that isn't text. Never printed.
struct Bytes : std::vector<uint8_t> {
  using vector::vector;
};

}  // namespace zr::schema

namespace zr {

template <>
struct ValueTypeOf<schema::Bytes> : detail::PlainValue<ValueKind::Bytes, schema::Bytes> {};

template <std::derived_from<schema::Record> R>
struct ValueTypeOf<std::shared_ptr<R>> {
  using Pointer = std::shared_ptr<R>;
  static constexpr SharedAccess access{
      [](const void* pointer) -> void* { return static_cast<const Pointer*>(pointer)->get(); },
      [](void* pointer) -> void* {
        auto& shared = *static_cast<Pointer*>(pointer);
        shared = schema::NewRecord<R>();
        return shared.get();
      },
      [](void* pointers, size_t count) {
        std::shared_ptr<R[]> records(new R[count]);
        for (size_t i = 0; i < count; ++i) static_cast<Pointer*>(pointers)[i] = Pointer(records, &records[i]);
      }};
  static constexpr ValueType value{
      .kind = ValueKind::Shared, .size = sizeof(Pointer), .record = &TypeOf<R>, .shared = &access};
};

}  // namespace zr
