/*
 * Shows a picture above a car for a moment, either as a reaction to something in the race or as
 * the player's own pick from a panel. Both ways end in the overload of
 * CarEmotionController::ActivateEmotion that takes a type, which fetches the sprite from the
 * Emotions singleton and starts a timed routine. On a network client a pick is sent to the race
 * server instead of being shown on the spot. Emotion numbers that come in from elsewhere enter
 * through ShowEmotion, which checks them first. The Emotions instance has to exist before a sprite
 * or a reaction is looked up.
 */
#include "ui/hud/cars/emotions.h"

#include "foundation/containers/lists.h"
#include "foundation/upward.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/sprites/sprite.h"
#include "platform/controls/button.h"
#include "platform/maths/random.h"
#include "platform/particles/sprite_renderer.h"
#include "race/car/controller/car_controller.h"
#include "race/net/u_network.h"
#include "race/session/participants/participant.h"
#include "race/session/participants/player_context.h"
#include "race/upward/network/race_server_link.h"

namespace zr {

template struct Registered<Emotions>;
template struct Registered<CarEmotionController>;
template struct Registered<HUDEmotion>;
template struct Registered<HUDEmotions>;

void Emotions::Init() {
  SingletonDestructible::Init();
  Upward<CarEmotions>::Offer(this);
}

std::shared_ptr<Sprite> Emotions::SpriteOf(EmotionType type) {
  const EmotionImagePair* entry = FindEntry(Instance()->emotionImagePairList, &EmotionImagePair::type, type);
  return entry ? entry->sprite : nullptr;
}

void Emotions::ActivateEmotion(Participant& bot, Situation situation) {
  if (const Ref<CarEmotionController> controller = CarEmotionController::Of(bot))
    controller->ActivateEmotion(situation);
}

void Emotions::ShowEmotion(Participant& racer, int emotion, bool interruptible) {
  const Ref<CarEmotionController> controller = CarEmotionController::Of(racer);
  const auto type = static_cast<EmotionType>(emotion);
  // The cast accepts any number, even 5, which lies inside EnumRange but names no emotion. So the
  // value has to survive the way through its name and back, and also have a sprite in the list.
  if (controller && ParseEnum<EmotionType>(ToText(type)) && SpriteOf(type))
    controller->ActivateEmotion(type, interruptible);
}

bool Emotions::HasDisplay(const Participant& racer) const {
  return CarEmotionController::Of(racer) != nullptr;
}

// --- CarEmotionController ---

Ref<CarEmotionController> CarEmotionController::Of(const Participant& participant) {
  const Ref<CarController> car = participant.currentCarController;
  // Searched anew at each call, so nobody has to update a stored link when the participant gets
  // another car.
  return car ? car->Object().GetInChildren<CarEmotionController>() : nullptr;
}

void CarEmotionController::ActivateEmotion(CarEmotions::Situation situation) {
  // A picture that may not be interrupted blocks later situations until it is hidden. The other
  // overload has no such check, so a pick by the player replaces even that one.
  if (spriteRenderer->IsEnabled() && !_wasLastSituationInterruptible) return;
  const auto* reaction = FindEntry(Emotions::Instance()->emotionsSituationPairList,
                                   &Emotions::EmotionsSituationPair::situation, situation);
  // With a probability of 0.3, a draw of 0.2 gives no reaction and a draw of 0.5 gives one. The
  // separate test for 1 rules a reaction out whatever the draw is.
  if (!reaction || reaction->noReactionProbability >= 1 ||
      Random::Shared().Value() < reaction->noReactionProbability)
    return;
  ActivateEmotion(AtRandom(reaction->emotions), reaction->interruptible);
}

void CarEmotionController::ActivateEmotion(EmotionType type, bool interruptible) {
  if (!Object().IsActiveInHierarchy()) return;
  _wasLastSituationInterruptible = interruptible;
  spriteRenderer->sprite = Emotions::SpriteOf(type);
  // The routine of the previous picture must not go on. If that picture was 1.5 seconds old, its
  // routine would hide the new one after half a second instead of two.
  StopAllRoutines();
  StartRoutine(Show());
}

Routine CarEmotionController::Show() {
  spriteRenderer->SetEnabled(true);
  co_await Seconds(activeTimeSeconds);
  spriteRenderer->SetEnabled(false);
}

// Hides the picture without relying on Show to reach its last step. A renderer left enabled after
// an uninterruptible emotion would make the car ignore later situations.
void CarEmotionController::OnDisabled() {
  if (spriteRenderer) spriteRenderer->SetEnabled(false);
}

// --- the panel ---

void HUDEmotion::Setup(EmotionType type) {
  _type = type;
  image->sprite = Emotions::SpriteOf(type);
}

void HUDEmotion::OnCreated() { button->onClick.Add(this, &HUDEmotion::OnClick); }

void HUDEmotion::OnClick() const {
  const Ref<CarEmotionController> controller = CarEmotionController::Of(PlayerContext::Player());
  if (!controller) return;
  // A client only sends the number and leaves its own display alone. Elsewhere the pick is shown
  // directly, as interruptible, so a later situation may replace it.
  if (UNetwork::IsClient())
    Upward<RaceServerLink>::Get().SendEmotion(int(_type));
  else
    controller->ActivateEmotion(_type, true);
  allEmotionsRoot->SetActive(false);
}

void HUDEmotions::OnCreated() {
  button->onClick.Add(this, [this] { root->SetActive(!root->IsActive()); });
  for (size_t i = 0; i < emotionSlots.size(); ++i) {
    // With eight slots and five types the last three slots are hidden. Types beyond the number of
    // slots get no button.
    emotionSlots[i]->Object().SetActive(i < availableEmotionTypes.size());
    if (i < availableEmotionTypes.size()) emotionSlots[i]->Setup(availableEmotionTypes[i]);
  }
}

void Emotions::EmotionImagePair::Describe(FieldTable& table) {
  table.Field("type", &EmotionImagePair::type);
  table.Field("sprite", &EmotionImagePair::sprite);
}

void Emotions::EmotionsSituationPair::Describe(FieldTable& table) {
  table.Field("situation", &EmotionsSituationPair::situation);
  table.Field("noReactionProbability", &EmotionsSituationPair::noReactionProbability);
  table.Field("interruptible", &EmotionsSituationPair::interruptible);
  table.Field("emotions", &EmotionsSituationPair::emotions);
}

void Emotions::Describe(FieldTable& table) {
  table.Field("emotionImagePairList", &Emotions::emotionImagePairList);
  table.Field("emotionsSituationPairList", &Emotions::emotionsSituationPairList);
}

void CarEmotionController::Describe(FieldTable& table) {
  table.Field("spriteRenderer", &CarEmotionController::spriteRenderer);
}

void HUDEmotion::Describe(FieldTable& table) {
  table.Field("button", &HUDEmotion::button);
  table.Field("image", &HUDEmotion::image);
  table.Field("allEmotionsRoot", &HUDEmotion::allEmotionsRoot);
}

void HUDEmotions::Describe(FieldTable& table) {
  table.Field("button", &HUDEmotions::button);
  table.Field("root", &HUDEmotions::root);
  table.Field("emotionSlots", &HUDEmotions::emotionSlots);
  table.Field("availableEmotionTypes", &HUDEmotions::availableEmotionTypes);
}

}  // namespace zr
