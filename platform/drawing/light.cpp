#include "platform/drawing/light.h"

namespace zr {

template struct Registered<Sun>;
template struct Registered<Surroundings>;

namespace {

std::vector<Sun*> suns;
std::vector<Surroundings*> allSurroundings;

}  // namespace

Ref<Sun> Sun::Current() { return suns.empty() ? nullptr : suns.front(); }
void Sun::OnEnabled() { suns.push_back(this); }
void Sun::OnDisabled() { std::erase(suns, this); }

void Sun::Describe(FieldTable& table) {
  table.Field("color", &Sun::color);
  table.Field("brightness", &Sun::brightness);
  table.Field("castsShadows", &Sun::castsShadows);
  table.Field("shadowDistance", &Sun::shadowDistance);
  table.Field("shadowStrength", &Sun::shadowStrength);
}

Ref<Surroundings> Surroundings::Current() {
  return allSurroundings.empty() ? nullptr : allSurroundings.front();
}
void Surroundings::OnEnabled() { allSurroundings.push_back(this); }
void Surroundings::OnDisabled() { std::erase(allSurroundings, this); }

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
