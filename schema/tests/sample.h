/*
 * Writes random values into a record through its TypeInfo alone, so that tests can cover types
 * they don't name. Fill walks the fields and finds each by its offset; Value chooses by kind and
 * calls itself for elements and keys, or Fill for a nested record. One generator serves the whole
 * walk, so a seed stands for one sequence of values.
 */
#pragma once

#include <cstring>
#include <random>

#include "platform/content/fields.h"
#include "schema/record.h"

namespace zr::schema {

// Fills a record of any type with random values: every field, its containers with `length` entries, those of nested
// records with `nestedLength`.
class Sample {
 public:
  Sample(uint32_t seed, int length, int nestedLength)
      : _random(seed), _length(length), _nestedLength(nestedLength) {}

  void Fill(void* record, const TypeInfo& type) {
    ++_depth;
    for (const FieldInfo& field : type.fields) {
      auto* value = static_cast<std::byte*>(record) + field.offset;
      Value(value, *field.type);
      // The state of a field lies in the byte right after its value; without this line the value
      // would be there but not count as set.
      value[field.type->size] = static_cast<std::byte>(FieldState::Set);
    }
    --_depth;
  }
  template <class R>
  void Fill(R& record) {
    Fill(&record, TypeOf<R>());
  }

 private:
  int Number(int first, int last) { return std::uniform_int_distribution<int>(first, last)(_random); }
  // The outermost Fill makes the depth 1 and only records raise it, so a list within a list of the
  // top record still gets _length entries.
  int Length() const { return _depth > 1 ? _nestedLength : _length; }

  void Value(void* value, const ValueType& type) {
    switch (type.kind) {
      case ValueKind::Bool: *static_cast<bool*>(value) = Number(0, 1); break;
      case ValueKind::Int8: *static_cast<int8_t*>(value) = static_cast<int8_t>(Number(-128, 127)); break;
      case ValueKind::Int16:
        *static_cast<int16_t*>(value) = static_cast<int16_t>(Number(-32768, 32767));
        break;
      case ValueKind::Int32: *static_cast<int32_t*>(value) = Number(-5, 100) * Number(0, 30000); break;
      // The shift spreads the values over small and huge numbers, and 5 << 60 still fits in 64
      // bits.
      case ValueKind::Int64: *static_cast<int64_t*>(value) = int64_t{Number(-5, 5)} << Number(0, 60); break;
      case ValueKind::Double: *static_cast<double*>(value) = Number(-1000, 1000) / 8.0; break;
      case ValueKind::Enum: {
        auto& members = type.enumeration().Members();
        int32_t number = members[Number(0, static_cast<int>(members.size()) - 1)].value;
        std::memcpy(value, &number, sizeof(number));
        break;
      }
      case ValueKind::Text: {
        static const char* words[] = {"",          "id",   "Vaziruru#500",
                                      "coin#10@3", "Очки", "a longer text that is allocated"};
        *static_cast<std::string*>(value) = words[Number(0, 5)] + std::to_string(Number(0, 999));
        break;
      }
      case ValueKind::Bytes:
        *static_cast<Bytes*>(value) = {0, 0xff, static_cast<uint8_t>(Number(0, 255))};
        break;
      // No length limits this kind, so a type whose shared fields lead back to itself would never
      // finish.
      case ValueKind::Shared: Fill(type.shared->create(value), type.record()); break;
      case ValueKind::List:
        type.list->resize(value, Length());
        for (size_t i = 0; i < type.list->count(value); ++i)
          Value(static_cast<std::byte*>(type.list->data(value)) + i * type.element->size, *type.element);
        break;
      default: {
        const ValueType& keyType = type.kind == ValueKind::Map ? *type.key : *type.element;
        // A text key is built in the string, another one in the eight bytes of the number. Equal
        // keys can be drawn, so Length() counts insertions, not entries.
        for (int i = Length(); i > 0; --i) {
          std::string text;
          int64_t number = 0;
          void* key = keyType.kind == ValueKind::Text ? static_cast<void*>(&text) : &number;
          Value(key, keyType);
          void* entry = type.keyed->insert(value, key);
          if (type.kind == ValueKind::Map) Value(entry, *type.element);
        }
      }
    }
  }

  std::mt19937 _random;
  int _length, _nestedLength;
  int _depth = 0;
};

}  // namespace zr::schema
