#pragma once

#include <concepts>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "platform/content/fields.h"
#include "schema/record.h"

// What can be done with any record. One runtime walks the record's field table; nothing is generated per
// record.

namespace zr::schema {

// Server calls, pushes and the cached configuration use the compact protocol; the profile file and real-time
// packets the binary one.
enum class Protocol { Compact, Binary };

template <class R>
concept RecordType = std::derived_from<R, Record>;

namespace detail {
std::string Encode(const void* record, const TypeInfo& type, Protocol protocol);
size_t Decode(std::string_view bytes, void* record, const TypeInfo& type, Protocol protocol);
bool Equal(const void* a, const void* b, const TypeInfo& type);
int32_t Hash(const void* record, const TypeInfo& type);
std::string ToText(const void* record, const TypeInfo& type);
void Merge(const void* partial, void* record, const TypeInfo& type);
}  // namespace detail

// Throws std::exception for records nested deeper than 64.
template <RecordType R>
std::string Encode(const R& record, Protocol protocol = Protocol::Compact) {
  return detail::Encode(&record, TypeOf<R>(), protocol);
}

// Reads the record at the start of `bytes` and returns how many it took. Fields that the input carries
// replace the record's own, the others stay. Throws std::exception for damaged input; what was read until
// then stays.
template <RecordType R>
size_t Decode(std::string_view bytes, R& record, Protocol protocol = Protocol::Compact) {
  return detail::Decode(bytes, &record, TypeOf<R>(), protocol);
}
template <RecordType R>
R Decode(std::string_view bytes, Protocol protocol = Protocol::Compact) {
  R record;
  Decode(bytes, record, protocol);
  return record;
}

// A copy that shares nothing with the original.
template <RecordType R>
std::shared_ptr<R> Copy(const R& record) {
  auto copy = std::make_shared<R>();
  Decode(Encode(record), *copy);
  return copy;
}

// Replaces the fields that `partial` was given or has read. The defaults that every new record holds change
// nothing.
template <RecordType R>
void Merge(const R& partial, R& record) {
  detail::Merge(&partial, &record, TypeOf<R>());
}

// Set fields and their values, containers in order; nested records by value.
template <RecordType R>
bool operator==(const R& a, const R& b) {
  return detail::Equal(&a, &b, TypeOf<R>());
}

// For hash tables within one run.
template <RecordType R>
int32_t Hash(const R& record) {
  return detail::Hash(&record, TypeOf<R>());
}

// "TClientInfo(Version: 1.2.3, Platform: android)", for logs: bytes and the content of containers are left
// out.
template <RecordType R>
std::string ToText(const R& record) {
  return detail::ToText(&record, TypeOf<R>());
}

}  // namespace zr::schema
