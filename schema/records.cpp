/*
 * Turns records into Thrift bytes and back, and merges, compares, hashes and prints them, knowing
 * their layout only from TypeInfo tables. A field is a value at a fixed offset with its state
 * right behind it, and that state, together with the type's bit mask of required fields, decides
 * whether the field takes part. Encode sends a record through Writer into a memory buffer, Decode
 * runs one Reader over the caller's bytes, and Merge is the first followed by the second. The work
 * alternates between two levels: a record function goes over the fields, a value function switches
 * on the kind and calls the record function again for nested records.
 */
#include "schema/records.h"

#include <thrift/protocol/TBinaryProtocol.h>
#include <thrift/protocol/TCompactProtocol.h>
#include <thrift/transport/TBufferTransports.h>

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <cstring>

#include "platform/core/format.h"

namespace zr::schema::detail {
namespace {

using apache::thrift::protocol::TProtocolException;
using apache::thrift::protocol::TType;
using apache::thrift::transport::TMemoryBuffer;
using CompactProtocol = apache::thrift::protocol::TCompactProtocolT<TMemoryBuffer>;
using BinaryProtocol = apache::thrift::protocol::TBinaryProtocolT<TMemoryBuffer>;

// Nothing checks the cast: the kind in the field's ValueType must match the type that really lies
// at the address.
template <class T>
const T& As(const void* value) {
  return *static_cast<const T*>(value);
}

// Copies the number out instead of casting the pointer, since the real enumeration type is unknown
// here and reading it as int32_t would break the aliasing rules. Enumerations in records must
// therefore be four bytes wide.
int32_t EnumValue(const void* value) {
  int32_t number;
  std::memcpy(&number, value, sizeof(number));
  return number;
}

const void* ValueOf(const void* record, const FieldInfo& field) {
  return static_cast<const std::byte*>(record) + field.offset;
}

// The state lies directly behind the value: for a field at offset 16 with a value of 8 bytes it is
// read at offset 24. Reader::Record writes it at the same place, so the two must change together.
FieldState StateOf(const void* record, const FieldInfo& field) {
  return As<FieldState>(static_cast<const std::byte*>(record) + field.offset + field.type->size);
}

// Bit i of the mask belongs to the i-th entry of the table, and i comes from the address of
// `field`. It must therefore be a reference into type.fields, not a copy. A type with required
// fields must not have more than 64 fields, because a wider shift is undefined.
bool IsRequired(const TypeInfo& type, const FieldInfo& field) {
  return type.required && (type.required >> (&field - type.fields.data()) & 1);
}

// Leaves out Unset and None, whose value bytes say nothing about the record.
bool HoldsValue(FieldState state) { return state == FieldState::Set || state == FieldState::Default; }

TType WireType(ValueKind kind) {
  using namespace apache::thrift::protocol;
  // Built at compile time and indexed by kind. A kind without an entry, such as Custom, keeps 0,
  // which is T_STOP. Enum shares its wire type with Int32 and Bytes with Text, so the type check
  // in Reader cannot tell these apart.
  static constexpr auto types = [] {
    std::array<TType, static_cast<size_t>(ValueKind::Custom) + 1> table{};
    for (auto [kind, type] : {std::pair(ValueKind::Bool, T_BOOL),
                              {ValueKind::Int8, T_BYTE},
                              {ValueKind::Int16, T_I16},
                              {ValueKind::Int32, T_I32},
                              {ValueKind::Enum, T_I32},
                              {ValueKind::Int64, T_I64},
                              {ValueKind::Double, T_DOUBLE},
                              {ValueKind::Text, T_STRING},
                              {ValueKind::Bytes, T_STRING},
                              {ValueKind::List, T_LIST},
                              {ValueKind::Set, T_SET},
                              {ValueKind::Map, T_MAP},
                              {ValueKind::Shared, T_STRUCT}})
      table[static_cast<size_t>(kind)] = type;
    return table;
  }();
  return types[static_cast<size_t>(kind)];
}

template <class P>
class Writer {
 public:
  explicit Writer(P& out) : _out(out) {}

  // `withDefaults` applies to the fields of this record only: Value calls Record for nested ones
  // without it, so they are written with their defaults even during a Merge.
  void Record(const void* record, const TypeInfo& type, bool withDefaults = true) {
    // Counts the nesting for as long as it lives and throws DEPTH_LIMIT when the protocol's limit
    // is passed. This also ends the recursion for records that point back to themselves.
    apache::thrift::protocol::TOutputRecursionTracker depth(_out);
    _out.writeStructBegin(type.name.data());
    if (type.inOrderOfIds) {
      for (const FieldInfo& field : type.fields) Field(record, type, field, withDefaults);
    } else {
      // Pointers rather than copies, because IsRequired works out a field's position from its
      // address in the table.
      std::vector<const FieldInfo*> fields;
      for (const FieldInfo& field : type.fields) fields.push_back(&field);
      // Ascending ids keep the compact form short: it packs a step of 1 to 15 from the previous id
      // into the field's header byte, while other steps need the id written out.
      std::sort(fields.begin(), fields.end(), [](auto a, auto b) { return a->id < b->id; });
      for (const FieldInfo* field : fields) Field(record, type, *field, withDefaults);
    }
    _out.writeFieldStop();
    _out.writeStructEnd();
  }

 private:
  void Field(const void* record, const TypeInfo& type, const FieldInfo& field, bool withDefaults) {
    FieldState state = StateOf(record, field);
    // Set fields are written in either mode. With defaults, Default fields follow, and required
    // ones in whatever state, since a reader refuses a record without them. Without defaults, a
    // required field that is not Set is left out too.
    if (state != FieldState::Set &&
        !(withDefaults && (state == FieldState::Default || IsRequired(type, field))))
      return;
    _out.writeFieldBegin(field.name.data(), WireType(field.type->kind), field.id);
    Value(ValueOf(record, field), *field.type);
    _out.writeFieldEnd();
  }

  void Value(const void* value, const ValueType& type) {
    switch (type.kind) {
      case ValueKind::Bool: _out.writeBool(As<bool>(value)); break;
      case ValueKind::Int8: _out.writeByte(As<int8_t>(value)); break;
      case ValueKind::Int16: _out.writeI16(As<int16_t>(value)); break;
      case ValueKind::Int32: _out.writeI32(As<int32_t>(value)); break;
      case ValueKind::Enum: _out.writeI32(EnumValue(value)); break;
      case ValueKind::Int64: _out.writeI64(As<int64_t>(value)); break;
      case ValueKind::Double: _out.writeDouble(As<double>(value)); break;
      case ValueKind::Text: _out.writeString(As<std::string>(value)); break;
      case ValueKind::Bytes: {
        auto& bytes = As<Bytes>(value);
        // writeBinary takes a std::string, hence the copy.
        _out.writeBinary(std::string(bytes.begin(), bytes.end()));
        break;
      }
      case ValueKind::Shared:
        if (const void* record = type.shared->get(value)) {
          Record(record, type.record());
        } else {
          // A struct cannot be absent inside a list or map, so a null pointer becomes a lone stop
          // byte, the form of a record without fields. Reading it back gives a created record, not
          // null.
          _out.writeFieldStop();
        }
        break;
      case ValueKind::List: {
        size_t count = type.list->count(value);
        // The elements lie side by side, element->size bytes apart. The const_cast only satisfies
        // the signature of `data`; nothing is changed through the pointer.
        auto* element = static_cast<const std::byte*>(type.list->data(const_cast<void*>(value)));
        _out.writeListBegin(WireType(type.element->kind), static_cast<uint32_t>(count));
        for (size_t i = 0; i < count; ++i) Value(element + i * type.element->size, *type.element);
        _out.writeListEnd();
        break;
      }
      case ValueKind::Set: {
        size_t count = type.keyed->count(value);
        _out.writeSetBegin(WireType(type.element->kind), static_cast<uint32_t>(count));
        // Sets keep their elements as keys, but their type stands in type.element; type.key is for
        // maps.
        for (size_t i = 0; i < count; ++i) Value(type.keyed->key(value, i), *type.element);
        _out.writeSetEnd();
        break;
      }
      default: {
        size_t count = type.keyed->count(value);
        _out.writeMapBegin(WireType(type.key->kind), WireType(type.element->kind),
                           static_cast<uint32_t>(count));
        // Key and value take turns on the wire, in the order the container holds them, so two maps
        // with the same entries in another order give different bytes.
        for (size_t i = 0; i < count; ++i) {
          Value(type.keyed->key(value, i), *type.key);
          Value(type.keyed->value(value, i), *type.element);
        }
        _out.writeMapEnd();
      }
    }
  }

  P& _out;
};

template <class P>
class Reader {
 public:
  Reader(P& in, TMemoryBuffer& buffer) : _in(in), _buffer(buffer) {}

  // Reads over an existing record: fields that the input does not carry keep their value and
  // state. On an exception the fields read so far remain changed.
  void Record(void* record, const TypeInfo& type) {
    apache::thrift::protocol::TInputRecursionTracker depth(_in);
    // An empty record takes one byte of input and up to some kilobytes of memory.
    if (type.size > _memory) throw TProtocolException(TProtocolException::SIZE_LIMIT);
    _memory -= type.size;
    _in.readStructBegin(_name);
    // Starts with a bit for every required field; reading a field clears its bit, and what is left
    // at the end is missing.
    uint64_t missing = type.required;
    size_t expected = 0;
    while (true) {
      TType wireType;
      int16_t id;
      _in.readFieldBegin(_name, wireType, id);
      if (wireType == apache::thrift::protocol::T_STOP) break;
      size_t position = FindField(type, id, expected);
      // A known id with another wire type is treated like an unknown id: the value is passed over,
      // the field keeps what it had, and a required one still counts as missing.
      if (position < type.fields.size() && WireType(type.fields[position].type->kind) == wireType) {
        const FieldInfo& field = type.fields[position];
        auto* value = static_cast<std::byte*>(record) + field.offset;
        // Marked before the value is read, so if reading fails halfway the field is already Set
        // and holds whatever had arrived.
        value[field.type->size] = static_cast<std::byte>(FieldState::Set);
        Value(value, *field.type);
        // The mask has no bits for positions from 64 on, and shifting that far would be undefined.
        if (position < 64) missing &= ~(uint64_t{1} << position);
        // With ids 1, 2 and 5, reading id 2 at position 1 makes position 2 the next guess, and id
        // 5 is found at the first look. After the last field this equals the field count, and
        // FindField starts over from the front.
        expected = position + 1;
      } else {
        _in.skip(wireType);
      }
      _in.readFieldEnd();
    }
    _in.readStructEnd();
    // Checked only after the whole struct is read. A nested record that lacks a required field
    // fails the entire input, since the exception passes through all outer records.
    if (missing) throw TProtocolException(TProtocolException::INVALID_DATA);
  }

 private:
  // Writers send fields in order of their ids, so the wanted one is mostly the expected one or soon after it.
  static size_t FindField(const TypeInfo& type, int16_t id, size_t expected) {
    size_t count = type.fields.size();
    for (size_t i = expected; i < count; ++i)
      if (type.fields[i].id == id) return i;
    // Reached for ids out of order, repeated or unknown. A repeated id finds its field again, and
    // the later value replaces the earlier one.
    for (size_t i = 0; i < expected; ++i)
      if (type.fields[i].id == id) return i;
    return count;
  }

  // Every element takes at least a byte: a count beyond the input's rest is refused before anything is
  // allocated.
  void CheckCount(uint32_t count) const {
    if (count > _buffer.available_read()) throw TProtocolException(TProtocolException::SIZE_LIMIT);
  }

  void Value(void* value, const ValueType& type) {
    switch (type.kind) {
      case ValueKind::Bool: _in.readBool(*static_cast<bool*>(value)); break;
      case ValueKind::Int8: _in.readByte(*static_cast<int8_t*>(value)); break;
      case ValueKind::Int16: _in.readI16(*static_cast<int16_t*>(value)); break;
      case ValueKind::Int32: _in.readI32(*static_cast<int32_t*>(value)); break;
      case ValueKind::Enum: {
        // Read into a real int32_t and copied over, for the same reason as in EnumValue. Numbers
        // without a name are kept as they are.
        int32_t number;
        _in.readI32(number);
        std::memcpy(value, &number, sizeof(number));
        break;
      }
      case ValueKind::Int64: _in.readI64(*static_cast<int64_t*>(value)); break;
      case ValueKind::Double: _in.readDouble(*static_cast<double*>(value)); break;
      case ValueKind::Text: _in.readString(*static_cast<std::string*>(value)); break;
      case ValueKind::Bytes: {
        std::string bytes;
        _in.readBinary(bytes);
        static_cast<Bytes*>(value)->assign(bytes.begin(), bytes.end());
        break;
      }
      case ValueKind::Shared: Record(type.shared->create(value), type.record()); break;
      case ValueKind::List: {
        TType wireType;
        uint32_t count;
        _in.readListBegin(wireType, count);
        CheckCount(count);
        // Emptying the list first makes resize build new elements; otherwise the old ones would be
        // read over and fields absent from the input would keep their former values.
        type.list->resize(value, 0);
        type.list->resize(value, count);
        auto* element = static_cast<std::byte*>(type.list->data(value));
        const ValueType& elementType = *type.element;
        for (uint32_t i = 0; i < count; ++i, element += elementType.size) {
          // For 40 records, createMany runs at i = 0, 16 and 32 for 16, 16 and 8 of them. Record
          // charges each against the memory budget only when its turn comes, so at most 15 are
          // created ahead of that check.
          if (elementType.kind == ValueKind::Shared) {
            // By the dozen: that is much faster, and never far ahead of the input.
            if (i % 16 == 0) elementType.shared->createMany(element, std::min<uint32_t>(count - i, 16));
            Record(elementType.shared->get(element), elementType.record());
          } else {
            Value(element, elementType);
          }
        }
        _in.readListEnd();
        break;
      }
      case ValueKind::Set: {
        TType elementType;
        uint32_t count;
        _in.readSetBegin(elementType, count);
        CheckCount(count);
        // The input replaces the container's content; without this the new entries would join the
        // old ones.
        type.keyed->clear(value);
        for (uint32_t i = 0; i < count; ++i) type.keyed->insert(value, Key(*type.element));
        _in.readSetEnd();
        break;
      }
      default: {
        TType keyType, valueType;
        uint32_t count;
        _in.readMapBegin(keyType, valueType, count);
        CheckCount(count);
        type.keyed->clear(value);
        // The arguments are evaluated before the outer call, so the key is read before its value,
        // as on the wire. The insert has to keep its own copy of the key, because a map inside the
        // value uses the same scratch key.
        for (uint32_t i = 0; i < count; ++i) Value(type.keyed->insert(value, Key(*type.key)), *type.element);
        _in.readMapEnd();
      }
    }
  }

  // Keys and elements of sets are numbers, enumerations and texts; the result holds until the next one.
  const void* Key(const ValueType& type) {
    // The eight aligned bytes of _numberKey take any number or enumeration. A smaller kind fills
    // only the first of them and leaves the others from an earlier key, so the result must be read
    // with the key's own type.
    void* place = type.kind == ValueKind::Text ? static_cast<void*>(&_textKey) : &_numberKey;
    Value(place, type);
    return place;
  }

  P& _in;
  TMemoryBuffer& _buffer;
  std::string _name;  // both protocols leave it empty
  std::string _textKey;
  int64_t _numberKey = 0;
  size_t _memory = 256 << 20;  // bytes that the records of one input may take
};

// The library's own message for this error has another wording.
template <class Action>
void NameDepthLimit(const Action& action) {
  try {
    action();
  } catch (const TProtocolException& error) {
    // Other errors go on unchanged; the plain throw keeps the original exception object.
    if (error.getType() != TProtocolException::DEPTH_LIMIT) throw;
    throw TProtocolException(TProtocolException::DEPTH_LIMIT, "Depth limit exceeded");
  }
}

std::string Encode(const void* record, const TypeInfo& type, Protocol protocol, bool withDefaults) {
  auto buffer = std::make_shared<TMemoryBuffer>();
  // The lambda is generic so that Writer is built for the concrete protocol type of each call. The
  // protocol is only a temporary; the bytes stay in the shared buffer.
  auto write = [&](auto out) { Writer(out).Record(record, type, withDefaults); };
  NameDepthLimit([&] {
    protocol == Protocol::Compact ? write(CompactProtocol(buffer)) : write(BinaryProtocol(buffer));
  });
  return buffer->getBufferAsString();
}

// Calls `action(element type, element)` for a container's elements in order; a map gives key and value by
// turns.
template <class Action>
void ForEachElement(const void* value, const ValueType& type, const Action& action) {
  if (type.kind == ValueKind::List) {
    auto* element = static_cast<const std::byte*>(type.list->data(const_cast<void*>(value)));
    for (size_t i = 0, count = type.list->count(value); i < count; ++i)
      action(*type.element, element + i * type.element->size);
  } else {
    for (size_t i = 0, count = type.keyed->count(value); i < count; ++i) {
      // A set gives its keys with the element type, a map its keys with the key type, followed by
      // the value.
      action(type.kind == ValueKind::Map ? *type.key : *type.element, type.keyed->key(value, i));
      if (type.kind == ValueKind::Map) action(*type.element, type.keyed->value(value, i));
    }
  }
}

bool EqualValues(const void* a, const void* b, const ValueType& type) {
  switch (type.kind) {
    case ValueKind::Double:
      // NaN counts as equal to NaN, so that a record equals its own decoded copy. Zero and
      // negative zero are equal as well.
      return As<double>(a) == As<double>(b) || (std::isnan(As<double>(a)) && std::isnan(As<double>(b)));
    case ValueKind::Text: return As<std::string>(a) == As<std::string>(b);
    case ValueKind::Bytes: return As<Bytes>(a) == As<Bytes>(b);
    case ValueKind::Shared: {
      const void *first = type.shared->get(a), *second = type.shared->get(b);
      // The same object or two nulls are equal at once, a null and a record never are. Nothing
      // limits the depth here or in Hash and ToText, so nested records must not form a cycle.
      return first == second || (first && second && Equal(first, second, type.record()));
    }
    case ValueKind::List:
    case ValueKind::Set:
    case ValueKind::Map: {
      // Two containers cannot be walked together by callback, so the elements of `b` are collected
      // first and `a` is compared against them by position. A map of 2 entries gives 4 pointers.
      // Order counts: the sets 1, 2 and 2, 1 differ.
      std::vector<const void*> elements;
      ForEachElement(b, type, [&](const ValueType&, const void* element) { elements.push_back(element); });
      size_t i = 0;
      bool equal = true;
      ForEachElement(a, type, [&](const ValueType& elementType, const void* element) {
        // The size check comes before the access, for an `a` longer than `b`. After the first
        // difference the walk goes on, but compares nothing more.
        equal = equal && i < elements.size() && EqualValues(element, elements[i], elementType);
        ++i;
      });
      // Catches an `a` that ran out before `b` did.
      return equal && i == elements.size();
    }
    // Only booleans, integers and enumerations get here; they have no padding, so equal bytes mean
    // equal values.
    default: return !std::memcmp(a, b, type.size);
  }
}

uint32_t HashValue(const void* value, const ValueType& type) {
  // Mixes the upper half in, so that numbers that differ only there get different hashes:
  // 0x0000000100000002 gives 2 ^ 1 = 3.
  auto fold64 = [](uint64_t bits) { return static_cast<uint32_t>(bits) ^ static_cast<uint32_t>(bits >> 32); };
  switch (type.kind) {
    case ValueKind::Bool: return As<bool>(value);
    case ValueKind::Int8: return As<int8_t>(value);
    case ValueKind::Int16: return As<int16_t>(value);
    case ValueKind::Int32:
    case ValueKind::Enum: return EnumValue(value);
    case ValueKind::Int64: return fold64(As<int64_t>(value));
    case ValueKind::Double: {
      double number = As<double>(value);
      // Values that EqualValues takes for equal need the same hash, yet 0 and -0 differ in their
      // bits, and NaN has many forms. They get the fixed results 0 and 1.
      return number == 0 ? 0 : std::isnan(number) ? 1 : fold64(std::bit_cast<uint64_t>(number));
    }
    case ValueKind::Text: return fold64(std::hash<std::string>()(As<std::string>(value)));
    case ValueKind::Bytes: {
      auto& bytes = As<Bytes>(value);
      return fold64(
          std::hash<std::string_view>()({reinterpret_cast<const char*>(bytes.data()), bytes.size()}));
    }
    case ValueKind::Shared: {
      const void* record = type.shared->get(value);
      return record ? Hash(record, type.record()) : 0;
    }
    default: {
      uint32_t hash = 0;
      ForEachElement(value, type, [&](const ValueType& elementType, const void* element) {
        // The multiplication makes the order count: elements hashed as 1 and 2 give 1 * 397 ^ 2 =
        // 399, in reverse 2 * 397 ^ 1 = 795. An empty container gives 0.
        hash = hash * 397 ^ HashValue(element, elementType);
      });
      return hash;
    }
  }
}

std::string ValueText(const void* value, const ValueType& type) {
  switch (type.kind) {
    case ValueKind::Bool: return As<bool>(value) ? "True" : "False";
    case ValueKind::Int8: return std::to_string(As<int8_t>(value));
    case ValueKind::Int16: return std::to_string(As<int16_t>(value));
    case ValueKind::Int32: return std::to_string(As<int32_t>(value));
    case ValueKind::Int64: return std::to_string(As<int64_t>(value));
    // Needs its namespace: the ToText for records in `detail` would hide the one for numbers.
    case ValueKind::Double: return zr::ToText(As<double>(value));
    case ValueKind::Enum: return type.enumeration().NameOf(EnumValue(value));
    case ValueKind::Text: return As<std::string>(value);
    case ValueKind::Shared: {
      const void* record = type.shared->get(value);
      return record ? ToText(record, type.record()) : "";
    }
    case ValueKind::Bytes: return "[bytes]";
    case ValueKind::List: return "[list]";
    case ValueKind::Set: return "[set]";
    default: return "[map]";
  }
}

}  // namespace

std::string Encode(const void* record, const TypeInfo& type, Protocol protocol) {
  return Encode(record, type, protocol, true);
}

// The input may be longer than the record; whatever follows it is left unread and does not count
// as an error.
size_t Decode(std::string_view bytes, void* record, const TypeInfo& type, Protocol protocol) {
  // Keeps the casts below from overflowing: the size has to fit the signed limits as well as the
  // buffer's unsigned length.
  if (bytes.size() > INT32_MAX) throw TProtocolException(TProtocolException::SIZE_LIMIT);
  auto* start = reinterpret_cast<uint8_t*>(const_cast<char*>(bytes.data()));
  // Only looks at them.
  auto buffer = std::make_shared<TMemoryBuffer>(start, static_cast<uint32_t>(bytes.size()));
  // No text or container can be longer than the input; 0 would stand for no limit.
  int32_t limit = std::max<int32_t>(static_cast<int32_t>(bytes.size()), 1);
  // Reader gets the buffer besides the protocol because only the buffer knows how much input is
  // left, which CheckCount needs.
  auto read = [&](auto in) { Reader(in, *buffer).Record(record, type); };
  NameDepthLimit([&] {
    if (protocol == Protocol::Compact)
      read(CompactProtocol(buffer, limit, limit));
    else
      read(BinaryProtocol(buffer, limit, limit, false, false));
  });
  // With 100 bytes given and 30 still unread the result is 70, the place where a following record
  // would start.
  return bytes.size() - buffer->available_read();
}

// Only Set fields of `partial` get into the bytes, and the decoder marks them Set in `record`. For
// a type with required fields, `partial` must have all of them Set; otherwise Decode throws, after
// the fields it did carry have been replaced.
void Merge(const void* partial, void* record, const TypeInfo& type) {
  Decode(Encode(partial, type, Protocol::Compact, false), record, type, Protocol::Compact);
}

bool Equal(const void* a, const void* b, const TypeInfo& type) {
  if (a == b) return true;
  for (const FieldInfo& field : type.fields) {
    FieldState first = StateOf(a, field), second = StateOf(b, field);
    // An optional field that is Unset differs from one with a value, even the default. A required
    // field is written in either case, so for it Unset and Default are equal if the values are.
    // Set and Default are not told apart for any field.
    if (!IsRequired(type, field)) {
      if ((first == FieldState::Unset) != (second == FieldState::Unset)) return false;
      if (first == FieldState::Unset) continue;
    }
    if ((first == FieldState::None) != (second == FieldState::None)) return false;
    if (first != FieldState::None && !EqualValues(ValueOf(a, field), ValueOf(b, field), *field.type))
      return false;
  }
  return true;
}

int32_t Hash(const void* record, const TypeInfo& type) {
  uint32_t hash = 0;
  for (const FieldInfo& field : type.fields) {
    // Takes no account of whether a value is Set or Default, as Equal does not either. Optional
    // fields that are Unset or None add 0, but the multiplication still happens, so later fields
    // keep their weight.
    bool counts = HoldsValue(StateOf(record, field)) || IsRequired(type, field);
    hash = hash * 397 ^ (counts ? HashValue(ValueOf(record, field), *field.type) : 0);
  }
  return static_cast<int32_t>(hash);
}

std::string ToText(const void* record, const TypeInfo& type) {
  std::string text;
  for (const FieldInfo& field : type.fields) {
    if (!HoldsValue(StateOf(record, field)) && !IsRequired(type, field)) continue;
    if (!text.empty()) text += ", ";
    text += field.name;
    // Puts a capital at the start of the name just appended: after "A: 1, " with 6 characters and
    // "platform" with 8, the index is 14 - 8 = 6. Field names must not be empty. The cast to
    // unsigned char is needed because toupper is undefined for negative values.
    text[text.size() - field.name.size()] =
        static_cast<char>(std::toupper(static_cast<unsigned char>(field.name[0])));
    text += ": " + ValueText(ValueOf(record, field), *field.type);
  }
  return std::string(type.name) + "(" + text + ")";
}

}  // namespace zr::schema::detail
