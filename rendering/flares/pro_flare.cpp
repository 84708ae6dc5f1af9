/*
 * Ties each lens flare to the batch that draws it, and works out how the place, direction and
 * distance of its source dim or strengthen it. A flare takes its visibility id when it is created
 * and keeps it while disabled; enabling and disabling only enter it in the batch and take it out
 * again. For each view the batch asks FactorsFor for the factors and applies them to the flare's
 * elements. A pooled flare is a copy of a template, made when its owner is first enabled and
 * switched on and off with it.
 */
#include "rendering/flares/pro_flare.h"

#include "rendering/flares/gpu_visibility_checker.h"
#include "rendering/flares/pro_flare_batch.h"
#include "rendering/flares/pro_flare_common_data.h"

namespace zr {

// Explicit instantiations emit the templates' code in this unit. The language allows one such
// definition for each type in the whole program.
template struct Registered<ProFlare>;
template struct Registered<ProFlarePoolInstance>;

// Without an atlas the flare stays uninitialised, and the batch tries again at each update. The
// two factors are worked out only here, so a later change of maxAngle or globalMaxDistance needs
// ReInitialise to take effect.
void ProFlare::Init() {
  if (!atlas) return;
  // The limit spans the whole cone, hence the 2: a limit of 90 gives 1/45 for each degree off the
  // axis. A limit of 0 or less gives 0, which leaves the share in FactorsFor at 1.
  _maxAngleFactor = maxAngle > 0 ? 2 / maxAngle : 0;
  _globalMaxDistanceFactor = globalMaxDistance > 0 ? 1 / globalMaxDistance : 0;
  _initialised = true;
}

void ProFlare::ReInitialise() {
  _initialised = false;
  Init();
}

void ProFlare::OnCreated() { _visibilityId = GpuVisibilityChecker::AllocateVisibilityID(); }

// The batch keeps a plain pointer to the flare, so OnDisabled has to take it out before the flare
// goes away.
void ProFlare::OnEnabled() {
  if (!_initialised) Init();
  ProFlareBatch::Instance().AddFlare(*this);
}

void ProFlare::OnDisabled() { ProFlareBatch::Instance().RemoveFlare(*this); }

void ProFlare::OnDestroyed() { GpuVisibilityChecker::FreeVisibilityID(_visibilityId); }

ProFlare::Factors ProFlare::FactorsFor(const Vec3& viewport, const Vec3& cameraForward) const {
  const float fromMiddle = std::max(std::fabs(viewport.x - 0.5f), std::fabs(viewport.y - 0.5f));
  // At a viewport x of 1.1 the source is 0.6 from the middle and so 0.1 beyond the edge; a fade
  // distance of 0.2 then gives an offScreenFade of 0.5.
  const float beyondEdge = fromMiddle - 0.5f;
  Factors factors{.isInView = viewport.z > 0 && beyondEdge < offScreenFadeDist, .edge = EdgeFactor(viewport)};
  if (beyondEdge >= 0) factors.offScreenFade = 1 - InverseLerp(0, offScreenFadeDist, beyondEdge);
  // Halfway through a range of 0.3, at 0.15 from the middle, this gives 0.5. A range of 0 fails
  // the test, so nothing is divided by zero.
  if (fromMiddle < dynamicCenterRange) factors.center = 1 - fromMiddle / dynamicCenterRange;
  // Both are held at 0, or a lamp that is turned away and too far would shine by the product of two negative numbers.
  if (useAngleLimit) {
    // The view direction is reversed so that a flare facing the camera has the angle 0 and the
    // share 1. With a limit of 90 the share is 0.5 at 22.5 degrees and 0 at 45. The minimum stops
    // it at -1, which is the lowest value that the curve is asked for.
    const float share = 1 - _maxAngleFactor * std::min(maxAngle, Angle(-cameraForward, Object().Forward()));
    factors.angle = std::max(useAngleCurve ? angleCurve.Evaluate(share) : share, 0.0f);
  }
  if (useMaxDistance) factors.distance = std::max(1 - _globalMaxDistanceFactor * viewport.z, 0.0f);
  return factors;
}

// Rises from 0 to 1 across a band of twice the range, whose middle lies at the bias from the screen's edge.
float ProFlare::EdgeFactor(const Vec3& viewport) const {
  // Negative once the source has left the screen.
  const float toEdge = std::min({viewport.x, 1 - viewport.x, viewport.y, 1 - viewport.y});
  // With the default bias of -0.1 and range of 0.3 the share is 0 at 0.2 inside the edge, 0.5 at
  // 0.1 outside and 1 at 0.4 outside.
  const float share = (dynamicEdgeBias + dynamicEdgeRange - toEdge) / (2 * dynamicEdgeRange);
  // Outside the band the curve isn't asked at all. A range of 0 makes the share infinite or NaN,
  // which fails the test too.
  return share > 0 && share < 1 ? dynamicEdgeCurve.Evaluate(share) : 0;
}

void ProFlarePoolInstance::OnEnabled() {
  // The copy is made once. Later enabling only wakes it, so a template set after that has no
  // effect on it.
  if (!_flareInstance && _flare) {
    _flareInstance = Copy(_flare, Object());
    _flareInstance->Object().SetLocalPose({}, {});
    _flareInstance->Object().SetLocalScale(Vec3::One());
  }
  if (_flareInstance) _flareInstance->Object().SetActive(true);
}

void ProFlarePoolInstance::OnDisabled() {
  if (_flareInstance) _flareInstance->Object().SetActive(false);
}

void SubElement::Describe(FieldTable& table) {
  using S = SubElement;
  table.Field("color", &S::color).Field("position", &S::position).Field("angle", &S::angle);
  table.Field("scale", &S::scale);
}

void ProFlareElement::Describe(FieldTable& table) {
  using E = ProFlareElement;
  table.Field("type", &E::type).Field("Visible", &E::visible);
  table.Field("elementTextureID", &E::elementTextureId).Field("Scale", &E::scale).Field("size", &E::size);
  table.Field("ElementTint", &E::elementTint).Field("subElements", &E::subElements);
  table.Field("position", &E::position).Field("useRangeOffset", &E::useRangeOffset);
  table.Field("OffsetPostion", &E::offsetPostion).Field("Anamorphic", &E::anamorphic);
  table.Field("angle", &E::angle).Field("rotateToFlare", &E::rotateToFlare);
  table.Field("rotationSpeed", &E::rotationSpeed).Field("rotationOverTime", &E::rotationOverTime);
  table.Field("OverrideDynamicEdgeBoost", &E::overrideDynamicEdgeBoost);
  table.Field("DynamicEdgeBoostOverride", &E::dynamicEdgeBoostOverride);
  table.Field("OverrideDynamicCenterBoost", &E::overrideDynamicCenterBoost);
  table.Field("DynamicCenterBoostOverride", &E::dynamicCenterBoostOverride);
  table.Field("OverrideDynamicEdgeBrightness", &E::overrideDynamicEdgeBrightness);
  table.Field("DynamicEdgeBrightnessOverride", &E::dynamicEdgeBrightnessOverride);
  table.Field("OverrideDynamicCenterBrightness", &E::overrideDynamicCenterBrightness);
  table.Field("DynamicCenterBrightnessOverride", &E::dynamicCenterBrightnessOverride);
}

void ProFlare::Describe(FieldTable& table) {
  using F = ProFlare;
  // The visibility id, the initialised flag and the two factors are left out, as OnCreated and
  // Init produce them.
  table.Field("_Atlas", &F::atlas).Field("Elements", &F::elements).Field("GlobalScale", &F::globalScale);
  table.Field("GlobalTintColor", &F::globalTintColor).Field("useMaxDistance", &F::useMaxDistance);
  table.Field("useDistanceScale", &F::useDistanceScale).Field("useDistanceFade", &F::useDistanceFade);
  table.Field("GlobalMaxDistance", &F::globalMaxDistance).Field("UseAngleLimit", &F::useAngleLimit);
  table.Field("maxAngle", &F::maxAngle).Field("UseAngleScale", &F::useAngleScale);
  table.Field("UseAngleBrightness", &F::useAngleBrightness).Field("UseAngleCurve", &F::useAngleCurve);
  table.Field("AngleCurve", &F::angleCurve).Field("OffScreenFadeDist", &F::offScreenFadeDist);
  table.Field("useDynamicEdgeBoost", &F::useDynamicEdgeBoost);
  table.Field("DynamicEdgeBoost", &F::dynamicEdgeBoost);
  table.Field("DynamicEdgeBrightness", &F::dynamicEdgeBrightness);
  table.Field("DynamicEdgeRange", &F::dynamicEdgeRange).Field("DynamicEdgeBias", &F::dynamicEdgeBias);
  table.Field("DynamicEdgeCurve", &F::dynamicEdgeCurve);
  table.Field("useDynamicCenterBoost", &F::useDynamicCenterBoost);
  table.Field("DynamicCenterBoost", &F::dynamicCenterBoost);
  table.Field("DynamicCenterBrightness", &F::dynamicCenterBrightness);
  table.Field("DynamicCenterRange", &F::dynamicCenterRange);
}

void ProFlarePoolInstance::Describe(FieldTable& table) {
  table.Field("flare", &ProFlarePoolInstance::_flare);
  // With the copy among the fields, OnEnabled finds one that is already set and makes no second.
  table.Field("flareInstance", &ProFlarePoolInstance::_flareInstance);
}

}  // namespace zr
