/*
 * Keeps lists of the enabled suns and surroundings, in the order in which they were enabled, and
 * answers Current with the front one. OnEnabled and OnDisabled maintain the lists, which hold
 * plain pointers, so an object has to leave its list before it goes away. When the front one is
 * disabled, the next takes over.
 */
#include "platform/drawing/light.h"

#include "platform/core/world_state.h"

namespace zr {

template struct Registered<Light>;
template struct Registered<Sun>;
template struct Registered<Surroundings>;

namespace {

template <class T>
struct EnabledOnes {
  std::vector<T*> all;
};

template <class T>
Ref<T> FirstEnabled() {
  const std::vector<T*>& all = WorldState<EnabledOnes<T>>().all;
  return all.empty() ? nullptr : all.front();
}

}  // namespace

// For 80 to 900 metres the length is 820, so at 490 metres the thickness is 490 / 820 - 80 / 820 =
// 0.5.
Vec4 LinearFog(float start, float end, float strength) {
  constexpr float shortest = 0.001f;  // metres
  // Avoids a division by zero. An end clearly before the start keeps its negative length, and the
  // fog then thins with distance.
  const float length = std::fabs(end - start) < shortest ? shortest : end - start;
  return {1 / length, -start / length, strength, 0};
}

void Light::Describe(FieldTable& table) {
  table.Field("color", &Light::color);
  table.Field("brightness", &Light::brightness);
}

Ref<Sun> Sun::Current() { return FirstEnabled<Sun>(); }

void Sun::RenewShadows() {
  // Without a sun there is nothing to renew.
  if (const Ref<Sun> sun = Current()) ++sun->shadowVersion;
}

void Sun::OnEnabled() { WorldState<EnabledOnes<Sun>>().all.push_back(this); }
void Sun::OnDisabled() { std::erase(WorldState<EnabledOnes<Sun>>().all, this); }

void Sun::Describe(FieldTable& table) {
  Light::Describe(table);
  table.Field("castsShadows", &Sun::castsShadows);
  table.Field("shadowDistance", &Sun::shadowDistance);
  table.Field("shadowStrength", &Sun::shadowStrength);
}

Ref<Surroundings> Surroundings::Current() { return FirstEnabled<Surroundings>(); }
void Surroundings::OnEnabled() { WorldState<EnabledOnes<Surroundings>>().all.push_back(this); }
void Surroundings::OnDisabled() { std::erase(WorldState<EnabledOnes<Surroundings>>().all, this); }

void Surroundings::Describe(FieldTable& table) {
  table.Field("skyTop", &Surroundings::skyTop);
  table.Field("skyHorizon", &Surroundings::skyHorizon);
  table.Field("ground", &Surroundings::ground);
  table.Field("ambient", &Surroundings::ambient);
  table.Field("clouds", &Surroundings::clouds);
  table.Field("fog", &Surroundings::fog);
  table.Field("fogStart", &Surroundings::fogStart);
  table.Field("fogEnd", &Surroundings::fogEnd);
}

}  // namespace zr
