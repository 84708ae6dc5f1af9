#pragma once

#include <functional>
#include <memory>
#include <string>

#include "platform/scene/object.h"
#include "schema/enumerations/common.h"
#include "schema/enumerations/events.h"

namespace zr {

namespace schema {
struct TGameEventPrefab;
}
class Image;
class Sprite;

// One picture of an event's card. It arrives later, and only the newest request counts.
class EventImage : public Component {
 public:
  static void Describe(FieldTable& table);

 protected:
  // --- settings ---
  Ref<Image> _image;
};

class EventImageBack : public EventImage {
 public:
  void Repaint(const schema::TGameEventPrefab& event);
  // Without a picture for these, the previous one stays.
  void Repaint(schema::TGameEventType type, schema::TRaceGoalType mainGoal);
  void Repaint(const std::string& pictureName);
  void SetAsNew();
  static void Describe(FieldTable& table);

 private:
  std::function<void(const std::shared_ptr<Sprite>&)> NewRequest();

  // --- settings ---
  std::shared_ptr<Sprite> _newEventSprite;

  // --- state ---
  int _lastRequest = 0;
};

// The car that an exclusive-car event gives parts of; hidden for every other type.
class EventImageCar : public EventImage {
 public:
  void Repaint(const schema::TGameEventPrefab& event);
  void Repaint(schema::TGameEventType type, schema::CarBaseId car);
};

// These three are hidden for a type without such a picture.
class EventImageClass : public EventImage {
 public:
  void Repaint(schema::TGameEventType type);
};

class EventImageIcon : public EventImage {
 public:
  void Repaint(schema::TGameEventType type);
};

class EventImageRibbon : public EventImage {
 public:
  void Repaint(schema::TGameEventType type);
  bool IsLoaded() const;
};

}  // namespace zr
