#pragma once

#include <memory>
#include <vector>

#include "foundation/startup/singletons.h"
#include "platform/scene/object.h"
#include "race/upward/car_emotions.h"

namespace zr {

class Button;
class Image;
class Participant;
class Sprite;
class SpriteRenderer;

// The values travel over the race network.
enum class EmotionType {
  Smile = 1,
  BroadSmile = 11,
  Wonder = 21,
  Cool = 31,
  Tongue = 41,
  Indifference = 51,
  Sadness = 61,
  StrongSadness = 71,
  Winking = 81,
  Laugh = 91,
  Discontent = 101,
  Anger = 111,
  Kiss = 121,
  Whistling = 131,
  StrongAnger = 141,
  Cry = 151
};
template <>
struct EnumRange<EmotionType> {
  static constexpr int first = 0, last = 151;
};

// The emotions that cars can show, and those with which bots react to what happens.
class Emotions : public SingletonDestructible<Emotions>, public CarEmotions {
 public:
  struct EmotionImagePair {
    EmotionType type = EmotionType::Smile;
    std::shared_ptr<Sprite> sprite;
    static void Describe(FieldTable& table);
  };
  struct EmotionsSituationPair {
    Situation situation = Situation::GettingCoin;
    float noReactionProbability = 0;
    bool interruptible = true;          // a later situation may replace it
    std::vector<EmotionType> emotions;  // one is drawn
    static void Describe(FieldTable& table);
  };

  std::vector<EmotionImagePair> emotionImagePairList;
  std::vector<EmotionsSituationPair> emotionsSituationPairList;

  static std::shared_ptr<Sprite> SpriteOf(EmotionType type);  // none when it isn't listed
  void ActivateEmotion(Participant& bot, Situation situation) override;
  void ShowEmotion(Participant& racer, int emotion, bool interruptible) override;
  bool HasDisplay(const Participant& racer) const override;
  void Init() override;
  static void Describe(FieldTable& table);
};

// Shows an emotion above its car for a moment.
class CarEmotionController : public Component {
 public:
  static constexpr float activeTimeSeconds = 2;

  Ref<SpriteRenderer> spriteRenderer;

  static Ref<CarEmotionController> Of(const Participant& participant);  // none without a car
  void ActivateEmotion(EmotionType type, bool interruptible);
  void ActivateEmotion(CarEmotions::Situation situation);

  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  Routine Show();

  bool _wasLastSituationInterruptible = true;
};

// The button of one emotion.
class HUDEmotion : public Component {
 public:
  Ref<Button> button;
  Ref<Image> image;
  Ref<SceneObject> allEmotionsRoot;  // closes after a pick

  void Setup(EmotionType type);
  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  void OnClick() const;

  EmotionType _type = EmotionType::Smile;
};

// The panel from which the player picks an emotion for their car.
class HUDEmotions : public Component {
 public:
  Ref<Button> button;  // opens and closes it
  Ref<SceneObject> root;
  std::vector<Ref<HUDEmotion>> emotionSlots;
  std::vector<EmotionType> availableEmotionTypes;

  void OnCreated() override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
