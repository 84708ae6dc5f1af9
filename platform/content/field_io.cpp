/*
 * Moves values between JSON and the memory of described types, choosing the conversion by
 * ValueKind. FieldReader::Read looks up each JSON member in a TypeInfo and passes the field's
 * address to ReadValue, which calls Read or itself again for nested values. A value that doesn't
 * fit comes back as false to the nearest caller that knows its place, which reports it and goes
 * on. WriteFields and WriteValue go the opposite way. Short forms, registered in one shared list,
 * let a record be read from something other than braces.
 */
#include "platform/content/field_io.h"

#include <cmath>
#include <cstring>
#include <limits>

#include "platform/content/resources.h"
#include "platform/core/format.h"
#include "platform/core/json.h"
#include "platform/core/log.h"
#include "platform/maths/curve.h"

namespace zr {
namespace {

// Calls `use` with a zero of the number type that the kind stands for.
template <class Use>
auto WithNumberType(ValueKind kind, Use use) {
  // Int64 and every kind without a case end up as int64_t, so callers must have dealt with the
  // kinds that aren't whole numbers.
  switch (kind) {
    case ValueKind::Int8: return use(int8_t());
    case ValueKind::UInt8: return use(uint8_t());
    case ValueKind::Int16: return use(int16_t());
    case ValueKind::UInt16: return use(uint16_t());
    case ValueKind::Int32: return use(int32_t());
    case ValueKind::UInt32: return use(uint32_t());
    case ValueKind::UInt64: return use(uint64_t());
    default: return use(int64_t());
  }
}

bool ReadInteger(ValueKind kind, const Json& json, void* value) {
  if (!json.IsInteger()) return false;
  return WithNumberType(kind, [&](auto number) {
    using Number = decltype(number);
    // Checked before anything is written: 300 for a UInt8 returns false and the field keeps its
    // old value.
    if (!std::in_range<Number>(json.AsInteger())) return false;
    number = static_cast<Number>(json.AsInteger());
    std::memcpy(value, &number, sizeof number);
    return true;
  });
}

// JSON has no word for infinity, which the slopes of curves need.
std::optional<double> ReadNumber(const Json& json) {
  if (json.IsNumber()) return json.AsNumber();
  if (json.AsText() == "Infinity") return std::numeric_limits<double>::infinity();
  if (json.AsText() == "-Infinity") return -std::numeric_limits<double>::infinity();
  return {};
}

Json WriteNumber(double number) {
  if (std::isinf(number)) return number > 0 ? "Infinity" : "-Infinity";
  return number;
}

// A float as the shortest number that reads back as the same float.
Json WriteNumber(float number) {
  if (!std::isfinite(number)) return WriteNumber(static_cast<double>(number));
  // Widening 0.1f directly would write 0.10000000149011612; going through the text gives 0.1.
  return ParseNumber(ToText(number)).value_or(number);
}

// Fills `count` floats in a row from a list of numbers or, for four floats, from a colour text.
// False means that nothing was written, since both forms are checked in full first.
bool ReadFloats(const Json& json, float* values, size_t count) {
  if (json.IsText() && count == 4) {
    const std::string& text = json.AsText();
    // An empty text is refused here too, as its [0] is the terminating zero. The check for hex
    // digits keeps std::stoi from throwing below.
    if (text[0] != '#' || (text.size() != 7 && text.size() != 9) ||
        text.find_first_not_of("0123456789abcdefABCDEF", 1) != std::string::npos)
      return false;
    // Stands when the text has no alpha. "#FF8000" has 7 characters, so the loop ends after three
    // pairs with 1, 128/255 and 0; with 9 characters the fourth pair replaces this 1.
    values[3] = 1;
    for (size_t i = 0; i * 2 + 2 < text.size(); ++i)
      values[i] = static_cast<float>(std::stoi(text.substr(i * 2 + 1, 2), nullptr, 16)) / 255;
    return true;
  }
  if (json.Items().size() != count) return false;
  for (const Json& item : json.Items())
    if (!item.IsNumber()) return false;
  for (size_t i = 0; i < count; ++i) values[i] = static_cast<float>(json[i].AsNumber());
  return true;
}

bool ReadRotation(const Json& json, Quat& rotation) {
  float values[3];
  if (!ReadFloats(json, values, 3)) return false;
  rotation = Quat::Euler(values[0], values[1], values[2]);
  return true;
}

// Takes a member's name or a plain number. The number is not looked up among the members.
bool ReadEnum(const ValueType& type, const Json& json, void* value) {
  const EnumInfo::Member* member = json.IsText() ? type.enumeration().Find(json.AsText()) : nullptr;
  if (!member && !json.IsInteger()) return false;
  int64_t number = member ? member->value : json.AsInteger();
  std::memcpy(value, &number, type.size);  // little-endian everywhere we run
  return true;
}

// Reads through signed types, so that a -1 stored in one byte comes back as -1 and not as 255.
int32_t EnumValue(const void* value, uint32_t size) {
  switch (size) {
    case 1: return *static_cast<const int8_t*>(value);
    case 2: return *static_cast<const int16_t*>(value);
    default: return *static_cast<const int32_t*>(value);
  }
}

// Reads a list of pairs such as [[0, 0], [1, 2]] into a curve made by Curve::Lines. The curve is
// assigned only after every pair was read, so a bad pair leaves it as it was.
bool ReadCurve(const Json& json, Curve& curve) {
  if (!json.IsArray()) return false;
  std::vector<Vec2> points(json.Items().size());
  for (size_t i = 0; i < points.size(); ++i)
    if (!ReadFloats(json[i], &points[i].x, 2)) return false;
  curve = Curve::Lines(points);
  return true;
}

struct ShortForm {
  // Compared by address with the record function of a ValueType, so registering a form doesn't
  // need to call it.
  const TypeInfo& (*type)();
  bool (*read)(const Json&, void*);
};
std::vector<ShortForm>& ShortForms() {
  // Local to the function, so that it is constructed at the first call: registrations run while
  // globals are initialised, in an order that isn't fixed between source files.
  static std::vector<ShortForm> forms;
  return forms;
}
// Exists for its initialiser, which registers the short form.
const bool readsCurves = FieldReader::AddShortForm<Curve, &ReadCurve>();

// The first half of a message; callers add ", not " and the JSON they found. The whole-number
// kinds share the default.
std::string_view Needed(ValueKind kind) {
  switch (kind) {
    case ValueKind::Bool: return "true or false is needed";
    case ValueKind::Float:
    case ValueKind::Double: return "a number is needed";
    case ValueKind::Text: return "a text is needed";
    case ValueKind::Enum: return "no such name in this enumeration";
    case ValueKind::Floats: return "a list of as many numbers as it has parts is needed";
    case ValueKind::Rotation: return "three angles in degrees are needed";
    case ValueKind::Record: return "a record in braces is needed";
    case ValueKind::List: return "a list is needed, of the right length where that is fixed";
    case ValueKind::Reference: return "nothing of the right type is there";
    case ValueKind::Asset: return "no asset of the right type is there";
    case ValueKind::Shared: return "a record in braces is needed";
    case ValueKind::Set: return "a list of its elements is needed";
    case ValueKind::Map: return "braces with a value for each key are needed";
    case ValueKind::Bytes:
    case ValueKind::Custom: return "this field can't be read from here";
    default: return "a whole number within its range is needed";
  }
}

// The object itself or its first component of the type.
Living* PartOf(SceneObject* object, const TypeInfo& type) {
  if (!object || !type.from) return nullptr;
  // `from` gives null for what isn't of the type, so it serves as the test. The object itself is
  // tried before its components.
  if (type.from(object)) return object;
  for (Component* component : object->Components())
    if (type.from(component)) return component;
  return nullptr;
}

}  // namespace

// Only counts and logs. Nothing is thrown, so a caller that can't go on has to return by itself.
void FieldReader::Error(std::string_view text) {
  ++_errors;
  LogError("{0}: {1}", _place, text);
}

// The plain reader knows no tree and resolves only { "template": path }. TreeReader overrides this
// to add paths.
SceneObject* FieldReader::FindObject(const Json& reference) const {
  return Resources::LoadTemplate(reference["template"].AsText()).Get();
}

// `object` must point to the start of an instance of `type`, because fields are found by their
// offsets. The JSON drives the loop, so fields it doesn't mention are left alone.
void FieldReader::Read(const TypeInfo& type, const Json& members, void* object) {
  for (const auto& [name, json] : members.Members()) {
    Step step(*this, ".", name);
    const FieldInfo* field = type.Find(name);
    // A stateful field has its FieldState in the byte right behind its value. It becomes Set only
    // after a successful read. For an unknown name the address is not used.
    auto* value = static_cast<std::byte*>(object) + (field ? field->offset : 0);
    if (!field)
      Error("there is no such field");
    else if (!ReadValue(*field->type, json, value))
      Error(std::string(Needed(field->type->kind)) + ", not " + json.Write().substr(0, 80));
    else if (field->stateful)
      value[field->type->size] = static_cast<std::byte>(FieldState::Set);
  }
}

// Reads the key into a local first, then has the container make the entry and returns where its
// value belongs. A key that isn't text must fit into the eight bytes of `number`. Null means that
// the key couldn't be read or that insert gave null.
void* FieldReader::Insert(const ValueType& type, const ValueType& keyType, const Json& json,
                          void* container) {
  std::string text;
  int64_t number = 0;
  void* key = keyType.kind == ValueKind::Text ? static_cast<void*>(&text) : &number;
  return ReadValue(keyType, json, key) ? type.keyed->insert(container, key) : nullptr;
}

std::optional<Color> ReadColor(const Json& json) {
  Color color;
  return ReadFloats(json, &color.r, 4) ? std::optional(color) : std::nullopt;
}

// Returns true just to have a value with which a global can be initialised.
bool FieldReader::AddShortForm(const TypeInfo& (*type)(), bool (*read)(const Json&, void*)) {
  ShortForms().push_back({type, read});
  return true;
}

// False means that the JSON doesn't suit the type, and leaves the message to the caller. Faults
// inside a record or list are reported where they occur and still give true, so they aren't
// reported twice.
bool FieldReader::ReadValue(const ValueType& type, const Json& json, void* value) {
  switch (type.kind) {
    case ValueKind::Bool:
      if (json.IsBool()) *static_cast<bool*>(value) = json.AsBool();
      return json.IsBool();
    case ValueKind::Float:
    case ValueKind::Double: {
      auto number = ReadNumber(json);
      if (!number) return false;
      if (type.kind == ValueKind::Double)
        *static_cast<double*>(value) = *number;
      else
        *static_cast<float*>(value) = static_cast<float>(*number);
      return true;
    }
    case ValueKind::Text:
      if (json.IsText()) *static_cast<std::string*>(value) = json.AsText();
      return json.IsText();
    case ValueKind::Enum: return ReadEnum(type, json, value);
    case ValueKind::Floats: return ReadFloats(json, static_cast<float*>(value), type.size / sizeof(float));
    case ValueKind::Rotation: return ReadRotation(json, *static_cast<Quat*>(value));
    case ValueKind::Record:
      // Short forms are tried only for JSON that isn't in braces. The first form for the type
      // decides, even when it fails.
      for (const ShortForm& form : ShortForms())
        if (form.type == type.record && !json.IsObject()) return form.read(json, value);
      if (json.IsObject()) Read(type.record(), json, value);
      return json.IsObject();
    case ValueKind::List: {
      if (!json.IsArray()) return false;
      size_t count = json.Items().size();
      type.list->resize(value, 0);  // new elements start from their defaults
      // Only this second result counts; false means that the list can't take that many elements.
      if (!type.list->resize(value, count)) return false;
      for (size_t i = 0; i < count; ++i) {
        Step step(*this, "[", std::to_string(i) + "]");
        void* element = static_cast<std::byte*>(type.list->data(value)) + i * type.element->size;
        // A bad element is reported with its index and the rest are still read, so the list keeps
        // its full length.
        if (!ReadValue(*type.element, json[i], element))
          Error(std::string(Needed(type.element->kind)) + ", not " + json[i].Write().substr(0, 80));
      }
      return true;
    }
    case ValueKind::Reference: {
      // The layout of every Ref.
      struct {
        void* object = nullptr;
        LifeId life;
      } reference;
      if (!json.IsNull()) {
        // When nothing suitable is found, this returns before the copy below and the field keeps
        // its old reference. A JSON null skips the search and stores an empty one.
        Living* found = PartOf(FindObject(json), type.record());
        if (!found) return false;
        // The pointer is stored as the referenced type sees it, while the life comes from the
        // Living that was found.
        reference.object = type.record().from(found);
        reference.life = found->Life();
      }
      std::memcpy(value, &reference, sizeof reference);
      return true;
    }
    case ValueKind::Asset: {
      if (json.IsNull()) return type.asset->set(value, nullptr);
      auto asset = json.IsText() ? Resources::Load(json.AsText(), type.record()) : nullptr;
      return asset && type.asset->set(value, asset);
    }
    case ValueKind::Shared:
      // `create` runs only once braces are certain, so other JSON doesn't touch the present
      // record.
      if (json.IsObject()) Read(type.record(), json, type.shared->create(value));
      return json.IsObject();
    case ValueKind::Set:
      if (!json.IsArray()) return false;
      // Unlike a list, a set stops at the first element that fails: [1, "x", 3] for whole numbers
      // leaves 1 in the set and returns false.
      type.keyed->clear(value);
      for (const Json& element : json.Items())
        if (!Insert(type, *type.element, element, value)) return false;
      return true;
    case ValueKind::Map:
      if (!json.IsObject()) return false;
      type.keyed->clear(value);
      for (const auto& [name, element] : json.Members()) {
        Step step(*this, ".", name);
        // JSON keys are texts, so for other key kinds "12" is turned into the number 12. What
        // doesn't parse, such as the name of an enum member, is passed on as text.
        auto number = type.key->kind == ValueKind::Text ? std::nullopt : ParseInteger(name);
        void* entry = Insert(type, *type.key, number ? Json(*number) : Json(name), value);
        if (!entry) return false;
        // The entry exists by now; a value that can't be read is reported and the entry stays.
        if (!ReadValue(*type.element, element, entry))
          Error(std::string(Needed(type.element->kind)) + ", not " + element.Write().substr(0, 80));
      }
      return true;
    case ValueKind::Bytes:
    case ValueKind::Custom: return false;
    default: return ReadInteger(type.kind, json, value);
  }
}

namespace {

Json WriteValue(const ValueType& type, const void* value, EnumsAs enums) {
  switch (type.kind) {
    case ValueKind::Bool: return *static_cast<const bool*>(value);
    case ValueKind::Float: return WriteNumber(*static_cast<const float*>(value));
    case ValueKind::Double: return WriteNumber(*static_cast<const double*>(value));
    case ValueKind::Text: return *static_cast<const std::string*>(value);
    case ValueKind::Enum: {
      int32_t number = EnumValue(value, type.size);
      // A number that no member has is written as a number even when names are wanted.
      if (auto member = type.enumeration().Find(number); member && enums == EnumsAs::Names)
        return member->name;
      return number;
    }
    case ValueKind::Floats: {
      Json::Array list;
      for (size_t i = 0; i < type.size / sizeof(float); ++i)
        list.push_back(WriteNumber(static_cast<const float*>(value)[i]));
      return list;
    }
    case ValueKind::Rotation: {
      Vec3 angles = static_cast<const Quat*>(value)->EulerAngles();
      return Json::Array{WriteNumber(angles.x), WriteNumber(angles.y), WriteNumber(angles.z)};
    }
    case ValueKind::Record: return WriteFields(type.record(), value, enums);
    case ValueKind::List: {
      Json::Array list;
      auto* element = static_cast<const std::byte*>(type.list->data(const_cast<void*>(value)));
      // `i` only counts down; the pointer moves forward, so the order is kept.
      for (size_t i = type.list->count(value); i > 0; --i, element += type.element->size)
        list.push_back(WriteValue(*type.element, element, enums));
      return list;
    }
    case ValueKind::Asset: {
      // An empty pointer, or one to something that isn't an Asset, is written as null, which reads
      // back as no asset.
      auto asset = std::dynamic_pointer_cast<Asset>(type.asset->get(value));
      return asset ? Json(asset->path) : Json();
    }
    case ValueKind::Shared: {
      const void* record = type.shared->get(value);
      return record ? WriteFields(type.record(), record, enums) : Json();
    }
    case ValueKind::Set: {
      Json::Array list;
      for (size_t i = 0; i < type.keyed->count(value); ++i)
        list.push_back(WriteValue(*type.element, type.keyed->key(value, i), enums));
      return list;
    }
    case ValueKind::Map: {
      Json::Object members;
      for (size_t i = 0; i < type.keyed->count(value); ++i) {
        Json key = WriteValue(*type.key, type.keyed->key(value, i), enums);
        // Member names must be text, so the key 12 becomes "12", which ReadValue parses back into
        // a number.
        members.emplace_back(key.IsText() ? key.AsText() : key.Write(),
                             WriteValue(*type.element, type.keyed->value(value, i), enums));
      }
      return members;
    }
    // WriteFields leaves out fields of these kinds, so this is reached for elements inside
    // containers: a list of three references becomes three nulls.
    case ValueKind::Bytes:
    case ValueKind::Reference:
    case ValueKind::Custom: return {};
    default:
      return WithNumberType(type.kind, [value](auto number) {
        std::memcpy(&number, value, sizeof number);
        return Json(static_cast<int64_t>(number));
      });
  }
}

}  // namespace

Json WriteFields(const TypeInfo& type, const void* object, EnumsAs enums) {
  Json::Object members;
  for (const FieldInfo& field : type.fields) {
    ValueKind kind = field.type->kind;
    auto* value = static_cast<const std::byte*>(object) + field.offset;
    // Fields without a state byte count as Set and are written whatever they hold.
    auto state = field.stateful ? static_cast<FieldState>(value[field.type->size]) : FieldState::Set;
    if (state == FieldState::Unset || state == FieldState::None) continue;
    // Left out instead of written as null: reading a null back would empty a reference, and would
    // be reported as an error for the other two kinds.
    if (kind != ValueKind::Reference && kind != ValueKind::Custom && kind != ValueKind::Bytes)
      members.emplace_back(field.name, WriteValue(*field.type, value, enums));
  }
  return members;
}

}  // namespace zr
