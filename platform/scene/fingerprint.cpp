/*
 * Feeds a component's fields into a running hash by walking its field table, going down through
 * records and lists to the plain values.
 */
#include "platform/scene/fingerprint.h"

#include "platform/scene/object.h"

namespace zr {

namespace {

void AddValue(Fingerprint& fingerprint, const ValueType& type, const void* value) {
  switch (type.kind) {
    case ValueKind::Text: fingerprint.Add(std::string_view(*static_cast<const std::string*>(value))); break;
    case ValueKind::Record:
      for (const FieldInfo& field : type.record().fields)
        AddValue(fingerprint, *field.type, static_cast<const char*>(value) + field.offset);
      break;
    case ValueKind::List: {
      size_t count = type.list->count(value);
      auto data = static_cast<const char*>(type.list->data(const_cast<void*>(value)));
      // The count separates neighbouring lists: without it, {1, 2} followed by {3} would add the
      // same elements as {1} followed by {2, 3}.
      fingerprint.Add(count);
      for (size_t i = 0; i < count; ++i) AddValue(fingerprint, *type.element, data + i * type.element->size);
      break;
    }
    // Only the pointer counts: another asset changes the hash, a change inside the same asset
    // doesn't.
    case ValueKind::Asset: fingerprint.AddBytes(value, sizeof(void*)); break;
    case ValueKind::Custom: break;
    default: fingerprint.AddBytes(value, type.size);
  }
}

}  // namespace

Fingerprint& Fingerprint::AddFields(const Component& component) {
  for (const FieldInfo& field : component.Type().fields)
    AddValue(*this, *field.type, reinterpret_cast<const char*>(&component) + field.offset);
  return *this;
}

}  // namespace zr
