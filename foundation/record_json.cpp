/*
 * Converts records to JSON and back by walking their field tables. A field's address is the
 * record's address plus its offset, and its kind selects the conversion; nested records and list
 * elements go through the same functions again. Writing covers every field of the table, while
 * reading changes only those for which the JSON has a fitting value.
 */
#include "foundation/record_json.h"

#include <cstring>
#include <stdexcept>

namespace zr::detail {

namespace {

// Copies the bytes instead of casting the pointer, which needs no assumption about alignment. T
// must be trivially copyable, so texts are not read this way.
template <class T>
T As(const void* value) {
  T copy;
  std::memcpy(&copy, value, sizeof copy);
  return copy;
}

int64_t ReadWhole(const void* value, uint32_t size, bool isSigned) {
  switch (size) {
    case 1: return isSigned ? As<int8_t>(value) : As<uint8_t>(value);
    case 2: return isSigned ? As<int16_t>(value) : As<uint16_t>(value);
    case 4: return isSigned ? As<int32_t>(value) : As<uint32_t>(value);
    default: return As<int64_t>(value);
  }
}

Json ValueToJson(const ValueType& type, const void* value) {
  switch (type.kind) {
    case ValueKind::Bool: return As<bool>(value);
    case ValueKind::Int8:
    case ValueKind::Int16:
    case ValueKind::Int32:
    case ValueKind::Int64:
    case ValueKind::Enum: return ReadWhole(value, type.size, true);
    case ValueKind::UInt8:
    case ValueKind::UInt16:
    case ValueKind::UInt32:
    case ValueKind::UInt64: return ReadWhole(value, type.size, false);
    case ValueKind::Float: return static_cast<double>(As<float>(value));
    case ValueKind::Double: return As<double>(value);
    case ValueKind::Text: return *static_cast<const std::string*>(value);
    case ValueKind::Record: return RecordToJson(type.record(), value);
    case ValueKind::List: {
      Json::Array items;
      // The list's accessor wants a mutable pointer, but the elements are only read here. They are
      // addressed in bytes: with elements of 4 bytes, the third starts at byte 8.
      auto* elements = static_cast<const std::byte*>(type.list->data(const_cast<void*>(value)));
      for (size_t i = 0; i < type.list->count(value); i++)
        items.push_back(ValueToJson(*type.element, elements + i * type.element->size));
      return items;
    }
    // Kinds such as references and assets have no plain form. Having one in a record is a
    // programming error, not a matter of the data, hence a logic_error.
    default: throw std::logic_error("no plain value");
  }
}

void JsonToValue(const Json& json, const ValueType& type, void* value) {
  switch (type.kind) {
    case ValueKind::Bool:
      if (json.IsBool()) *static_cast<bool*>(value) = json.AsBool();
      break;
    case ValueKind::Float:
      if (json.IsNumber()) *static_cast<float*>(value) = static_cast<float>(json.AsNumber());
      break;
    case ValueKind::Double:
      if (json.IsNumber()) *static_cast<double*>(value) = json.AsNumber();
      break;
    case ValueKind::Text:
      if (json.IsText()) *static_cast<std::string*>(value) = json.AsText();
      break;
    case ValueKind::Record: JsonToRecord(json, type.record(), value); break;
    case ValueKind::List: {
      if (!json.IsArray()) break;
      const Json::Array& items = json.Items();
      // Emptied first, so that the elements are made anew: members that the JSON lacks then have
      // their defaults, not the values of an earlier element.
      type.list->resize(value, 0);
      if (!type.list->resize(value, items.size())) break;
      auto* elements = static_cast<std::byte*>(type.list->data(value));
      for (size_t i = 0; i < items.size(); i++)
        JsonToValue(items[i], *type.element, elements + i * type.element->size);
      break;
    }
    case ValueKind::Floats:
    case ValueKind::Reference:
    case ValueKind::Asset:
    case ValueKind::Custom: throw std::logic_error("no plain value");
    default:  // whole numbers and enumerations; little-endian
      if (!json.IsInteger()) break;
      int64_t whole = json.AsInteger();
      // The low bytes come first, so copying type.size of them fits each width. A number too large
      // for its field keeps only its low bytes: 300 in one byte becomes 44.
      std::memcpy(value, &whole, type.size);
  }
}

}  // namespace

Json RecordToJson(const TypeInfo& type, const void* record) {
  Json::Object members;
  for (const FieldInfo& field : type.fields)
    members.emplace_back(std::string(field.name),
                         ValueToJson(*field.type, static_cast<const std::byte*>(record) + field.offset));
  return members;
}

void JsonToRecord(const Json& json, const TypeInfo& type, void* record) {
  for (const FieldInfo& field : type.fields)
    if (const Json& value = json[field.name]; !value.IsNull())
      JsonToValue(value, *field.type, static_cast<std::byte*>(record) + field.offset);
}

}  // namespace zr::detail
