/*
 * Turns a name such as "rotation.z" into one number of a scene object that can be read and written
 * as a float. Find resolves path and name once and keeps references to the object and, where
 * needed, a component; Get and Set then go by kind and axis. Both test the references at each use,
 * so a property may outlive its object: reading then gives 0 and writing does nothing.
 */
#include "platform/animation/animated_property.h"

#include <utility>

#include "platform/canvas/canvas.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/rectangle.h"

namespace zr {

namespace {

constexpr int allAxes = 3;

float& Part(Vec3& v, int axis) { return axis == 0 ? v.x : axis == 1 ? v.y : v.z; }
float& Part(Vec2& v, int axis) { return axis == 0 ? v.x : v.y; }

// A missing or longer name gives 0. Letters are sought in "xyzw" first, then in "rgba", so "g" is
// 1 and "a" is 3; min turns the npos of an unknown letter into 3 as well.
int AxisOf(std::string_view name) {
  static constexpr std::string_view names = "xyzw", colors = "rgba";
  if (name.size() != 1) return 0;
  size_t at = names.find(name.front());
  return static_cast<int>(at != std::string_view::npos ? at : std::min<size_t>(colors.find(name.front()), 3));
}

}  // namespace

AnimatedProperty AnimatedProperty::Find(SceneObject& root, std::string_view path, std::string_view value) {
  AnimatedProperty property;
  property._object = path.empty() ? Ref<SceneObject>(root) : root.Find(path);
  if (!property._object) return {};
  size_t dot = value.find('.');
  std::string_view name = value.substr(0, dot),
                   part = dot == std::string_view::npos ? "" : value.substr(dot + 1);
  static constexpr std::pair<std::string_view, Kind> kinds[] = {
      {"position", Kind::Position}, {"anchoredPosition", Kind::AnchoredPosition},
      {"size", Kind::Size},         {"rotation", Kind::Rotation},
      {"scale", Kind::Scale},       {"active", Kind::Active},
      {"alpha", Kind::Alpha}};
  for (auto& [known, kind] : kinds) {
    if (name != known) continue;
    property._kind = kind;
    // Plain "scale" drives all three axes together, while "scale.y" drives axis 1 alone.
    property._axis = kind == Kind::Scale && part.empty() ? allAxes : AxisOf(part);
    // These values live in a component, so without one the result is empty. For alpha a
    // CanvasGroup goes before a Graphic; when the group is found, the last branch returns the
    // property.
    if (kind == Kind::AnchoredPosition || kind == Kind::Size)
      property._component = property._object->Get<AnchoredRect>();
    else if (kind == Kind::Alpha && !(property._component = property._object->Get<CanvasGroup>()))
      property._component = property._object->Get<Graphic>();
    else
      return property;
    return property._component ? property : AnimatedProperty();
  }
  // Other names mean a component's field: "Widget.tint.g" splits into the type Widget, the field
  // tint and axis 1. The first component of that type decides, and if it lacks the field no later
  // one is tried.
  for (Component* component : property._object->Components()) {
    if (component->Type().name != name) continue;
    size_t next = part.find('.');
    property._field = component->Type().Find(part.substr(0, next));
    if (!property._field) return {};
    property._kind = Kind::Field;
    property._component = component;
    property._axis = next == std::string_view::npos ? 0 : AxisOf(part.substr(next + 1));
    return property;
  }
  return {};
}

float AnimatedProperty::Get() const {
  // A reference that was never bound still has the initial LifeId and doesn't count as lost, since
  // position, rotation, scale and active need no component.
  if (!_object || (_component.Life() != LifeId() && !_component)) return 0;
  switch (_kind) {
    case Kind::Position: {
      Vec3 v = _object->LocalPosition();
      return Part(v, _axis);
    }
    case Kind::Rotation: {
      Vec3 v = _object->LocalRotation().EulerAngles();
      return Part(v, _axis);
    }
    case Kind::Scale: {
      Vec3 v = _object->LocalScale();
      // Axis 3 stands for all axes, and 3 % 3 = 0 reads x on behalf of them.
      return Part(v, _axis % allAxes);
    }
    case Kind::AnchoredPosition: return Part(static_cast<AnchoredRect&>(*_component).anchoredPosition, _axis);
    case Kind::Size: return Part(static_cast<AnchoredRect&>(*_component).sizeDelta, _axis);
    case Kind::Active: return _object->IsActive() ? 1 : 0;
    case Kind::Alpha:
      if (auto group = dynamic_cast<CanvasGroup*>(_component.Get())) return group->alpha;
      return static_cast<Graphic&>(*_component).color.a;
    case Kind::Field: {
      const void* place = reinterpret_cast<const char*>(_component.Get()) + _field->offset;
      switch (_field->type->kind) {
        case ValueKind::Float:
        case ValueKind::Floats:
          return static_cast<const float*>(place)[_field->type->kind == ValueKind::Float ? 0 : _axis];
        case ValueKind::Bool: return *static_cast<const bool*>(place) ? 1 : 0;
        case ValueKind::Int32: return static_cast<float>(*static_cast<const int32_t*>(place));
        default: return 0;
      }
    }
    case Kind::None: break;
  }
  return 0;
}

void AnimatedProperty::Set(float value) const {
  if (!_object || (_component.Life() != LifeId() && !_component)) return;
  switch (_kind) {
    case Kind::Position: {
      // The getter gives a copy, so the whole vector is read, changed in one part and written
      // back.
      Vec3 v = _object->LocalPosition();
      Part(v, _axis) = value;
      _object->SetLocalPosition(v);
      break;
    }
    case Kind::Rotation: {
      Vec3 v = _object->LocalRotation().EulerAngles();
      Part(v, _axis) = value;
      _object->SetLocalRotation(Quat::Euler(v));
      break;
    }
    case Kind::Scale: {
      Vec3 v = _object->LocalScale();
      if (_axis == allAxes)
        v = {value, value, value};
      else
        Part(v, _axis) = value;
      _object->SetLocalScale(v);
      break;
    }
    case Kind::AnchoredPosition:
      Part(static_cast<AnchoredRect&>(*_component).anchoredPosition, _axis) = value;
      break;
    case Kind::Size: Part(static_cast<AnchoredRect&>(*_component).sizeDelta, _axis) = value; break;
    case Kind::Active:
      // SetActive is called only on a real change. A value that blends from 0 to 1 switches the
      // object at 0.5.
      if (_object->IsActive() != (value >= 0.5f)) _object->SetActive(value >= 0.5f);
      break;
    case Kind::Alpha:
      if (auto group = dynamic_cast<CanvasGroup*>(_component.Get()))
        group->alpha = value;
      else
        static_cast<Graphic&>(*_component).color.a = value;
      break;
    case Kind::Field: {
      void* place = reinterpret_cast<char*>(_component.Get()) + _field->offset;
      switch (_field->type->kind) {
        case ValueKind::Float:
        case ValueKind::Floats:
          static_cast<float*>(place)[_field->type->kind == ValueKind::Float ? 0 : _axis] = value;
          break;
        case ValueKind::Bool: *static_cast<bool*>(place) = value >= 0.5f; break;
        case ValueKind::Int32: *static_cast<int32_t*>(place) = RoundToInt(value); break;
        default: break;
      }
      break;
    }
    case Kind::None: break;
  }
}

}  // namespace zr
