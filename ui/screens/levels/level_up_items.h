#pragma once

#include <string>

#include "platform/scene/object.h"
#include "schema/enumerations/common.h"
#include "schema/types/progress.h"

// What a player level gives, one kind of reward each. An item hides itself when the level has none of its kind.
namespace zr {

class Image;
class Label;

bool LevelUnlocksEvents(const schema::PlayerLevel& level);

class LevelUpTicketsItem : public Component {
 public:
  bool Repaint(const schema::PlayerLevel& level);

  static void Describe(FieldTable& table);

 private:
  Ref<Label> _ticketsCountLabel;
  Ref<Image> _ticketsIcon;
};

// No level announces a tier, so this one never shows.
class LevelUpTierItem : public Component {
 public:
  bool Repaint(const schema::PlayerLevel& level);

  static void Describe(FieldTable& table);

 private:
  Ref<Image> _tierIcon;
};

class LevelUpCarItem : public Component {
 public:
  // Both give None when there is no car.
  schema::CarBaseId Repaint(const schema::PlayerLevel& level);
  schema::CarBaseId Repaint(const std::string& reward);

  static void Describe(FieldTable& table);

 private:
  Ref<Image> _carIcon, _carTierBack;
  Ref<Label> _carLabel, _carTierLabel;
};

// The amount of Coin.
class LevelUpGoldItem : public Component {
 public:
  bool Repaint(const schema::PlayerLevel& level);

  static void Describe(FieldTable& table);

 private:
  Ref<Label> _cointCountLabel;
};

// The amount of Gear.
class LevelUpVaziruruItem : public Component {
 public:
  bool Repaint(const schema::PlayerLevel& level);

  static void Describe(FieldTable& table);

 private:
  Ref<Label> _cointCountLabel;
};

}  // namespace zr
