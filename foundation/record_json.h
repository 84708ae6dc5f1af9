#pragma once

#include "platform/fields.h"
#include "platform/json.h"

namespace zr {

namespace detail {
Json RecordToJson(const TypeInfo& type, const void* record);
void JsonToRecord(const Json& json, const TypeInfo& type, void* record);
}  // namespace detail

// Plain records as JSON objects, by their field tables: for what the game itself stores and reads back. Enumerations
// are written as numbers. Reading leaves alone what the JSON lacks or has as another kind.
template <class T>
Json ToJson(const T& record) {
  return detail::RecordToJson(TypeOf<T>(), &record);
}
template <class T>
void FromJson(const Json& json, T& record) {
  detail::JsonToRecord(json, TypeOf<T>(), &record);
}

}  // namespace zr
