#pragma once

#include <vector>

#include "foundation/startup/singletons.h"
#include "schema/enumerations/common.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

class Animator;
class Button;
class Label;

// What the cards of the gacha screen offer: content/garage/gacha.json.
class GachaInfo : public SingletonDestructible<GachaInfo> {
 public:
  struct Data {
    schema::CarBaseId carName = schema::CarBaseId::None;  // only stored
    int priceGears = 0;
    bool isFree = false;
    int freeHours = 24, freeMinutes = 0, freeSeconds = 0;  // between two free openings
    static void Describe(FieldTable& table);
  };

  static std::vector<Data> InfoList() {
    return Instance() ? Instance()->_gatchaInfoList : std::vector<Data>();
  }
  static void Describe(FieldTable& table);

 private:
  std::vector<Data> _gatchaInfoList;
};

// A card with a price. It can't be bought.
class GachaCard : public Component {
 public:
  virtual void OnCardClick() {}
  virtual void Repaint(const GachaInfo::Data& info);  // throws std::logic_error for the other kind of card
  static void UnlockCar();

  void OnCreated() override;
  static void Describe(FieldTable& table);

 protected:
  // --- settings ---
  Ref<Button> _btn;
  Ref<Label> _priceLabel;
  Ref<Animator> _animator;  // only stored, and may be missing

  // --- state ---
  GachaInfo::Data _info;
};

// A card that can be opened once in each waiting period, and counts down meanwhile.
class GachaCardFree : public GachaCard {
 public:
  void OnCardClick() override;
  void Repaint(const GachaInfo::Data& info) override;
  void RepaintTime();

  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  // --- settings ---
  Ref<Label> _timerLabel;

  // --- state ---
  bool _isTimerStarted = false;
  float _time = 0;  // seconds until the countdown is painted again
};

// Cars as gifts, on cards. No feature opens it at present.
class GachaScreen : public SimpleScreen<GachaScreen> {
 public:
  void Repaint();

  void OnPush() override;
  static void Describe(FieldTable& table);

 private:
  std::vector<Ref<GachaCard>> _cards;
};

}  // namespace zr
