#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/content/fields.h"
#include "schema/enumerations/events.h"

namespace zr {

class Sprite;

// The pictures of each type of game event, by their names among the event icons. A picture comes through a callback,
// at once or later, and is none when the type has no entry.
class GameEventIcons {
 public:
  using OnSprite = std::function<void(const std::shared_ptr<Sprite>&)>;
  enum class EventIconTypes { Back, Ribbon, Icon, Class };
  struct RaceGoalImage {
    schema::TRaceGoalType goal = schema::TRaceGoalType::None;
    std::string sprite;
    static void Describe(FieldTable& table);
  };
  struct IconData {
    schema::TGameEventType type = {};
    std::string iconSprite, ribbonSprite, classSprite;
    std::string rewardSprite;                // of a daily tier event: among the tier icons
    std::vector<RaceGoalImage> goalSprites;  // campaign events have a background for each goal
    static void Describe(FieldTable& table);
  };

  std::vector<IconData> iconsData;

  void GetEventSpriteAsync(schema::TGameEventType type, EventIconTypes iconType, OnSprite onSprite) const;
  void GetEventBackSpriteAsync(schema::TGameEventType type, schema::TRaceGoalType goal,
                               OnSprite onSprite) const;
  void GetEventRibbonSpriteAsync(schema::TGameEventType type, OnSprite onSprite) const {
    GetEventSpriteAsync(type, EventIconTypes::Ribbon, std::move(onSprite));
  }
  void GetEventIconSpriteAsync(schema::TGameEventType type, OnSprite onSprite) const {
    GetEventSpriteAsync(type, EventIconTypes::Icon, std::move(onSprite));
  }
  void GetEventClassSpriteAsync(schema::TGameEventType type, OnSprite onSprite) const {
    GetEventSpriteAsync(type, EventIconTypes::Class, std::move(onSprite));
  }

  static void Describe(FieldTable& table);
};

}  // namespace zr
