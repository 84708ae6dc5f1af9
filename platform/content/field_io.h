#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "platform/content/fields.h"
#include "platform/core/json.h"

namespace zr {

class SceneObject;

// Stored fields as JSON, for components, settings assets and plain records alike:
//
//   numbers, true and false, "text"; an enumeration by its member's name
//   a vector or colour as [x, y, z], a colour also as "#FF8000" or "#FF8000FF"
//   a rotation in degrees, [pitch, yaw, roll]
//   a record as { "field": value }, a list as [value, value]
//   a curve also as points with straight lines between them, [[time, value], [time, value]]
//   an asset by its path under content/
//   a reference as scenes and templates have it, see content_tree.h
//   of schema records the fields that are set; a map as { "key": value }; bytes are left out
//
// Reading overlays: fields that are not named keep their values. A value that doesn't fit is logged with the place of
// the field, which keeps its value as well.
class FieldReader {
 public:
  // `place` is where the JSON comes from; errors begin with it.
  explicit FieldReader(std::string place) : _place(std::move(place)) {}
  virtual ~FieldReader() = default;

  void Read(const TypeInfo& type, const Json& members, void* object);
  template <class T>
  void Read(const Json& members, T& object) {
    Read(TypeOf<T>(), members, &object);
  }
  // Lets content files give a record of this type as something shorter than its fields in braces. `read` answers false
  // for a value that it doesn't understand. Called before main().
  template <class T, bool (*read)(const Json&, T&)>
  static bool AddShortForm() {
    return AddShortForm(&TypeOf<T>,
                        [](const Json& json, void* value) { return read(json, *static_cast<T*>(value)); });
  }

  int Errors() const { return _errors; }
  void Error(std::string_view text);

 protected:
  // The object that a reference names; null is an error. Everywhere that is { "template": path }, and scenes and
  // templates have paths to their own objects besides.
  virtual SceneObject* FindObject(const Json& reference) const;

  // Appends a step to the path that error messages show, until it goes out of scope.
  class Step {
   public:
    Step(FieldReader& reader, std::string_view before, std::string_view name)
        : _place(reader._place), _length(_place.size()) {
      _place.append(before).append(name);
    }
    Step(const Step&) = delete;
    ~Step() { _place.resize(_length); }

   private:
    std::string& _place;
    size_t _length;
  };

 private:
  static bool AddShortForm(const TypeInfo& (*type)(), bool (*read)(const Json&, void*));
  bool ReadValue(const ValueType& type, const Json& json, void* value);
  // Adds a key to a map or an element to a set and returns its address, or null if the JSON doesn't fit.
  void* Insert(const ValueType& type, const ValueType& keyType, const Json& json, void* container);

  std::string _place;
  int _errors = 0;
};

std::optional<Color> ReadColor(const Json& json);  // for short forms

// Writes all fields except references. Enumerations are written as numbers in texts that other programs read.
enum class EnumsAs { Names, Numbers };
Json WriteFields(const TypeInfo& type, const void* object, EnumsAs enums = EnumsAs::Names);
template <class T>
Json WriteFields(const T& object, EnumsAs enums = EnumsAs::Names) {
  return WriteFields(TypeOf<T>(), &object, enums);
}

}  // namespace zr
