#pragma once

#include <memory>
#include <vector>

#include "platform/maths/curve.h"
#include "platform/scene/object.h"

namespace zr {

struct ProFlareAtlas;

// One copy of the picture of an element of the type Multi.
struct SubElement {
  Color color;
  float position = 0;  // as the element's, which it replaces with `useRangeOffset`
  float angle = 0;     // degrees, added to the element's
  float scale = 0;     // multiplies the element's size

  static void Describe(FieldTable& table);
};

// A picture of the atlas, or a group of copies of it, on the line from the source through the middle of the screen.
// Places and sizes are in clip space, where the screen runs from -1 to 1.
struct ProFlareElement {
  enum class Type { Single, Multi };

  Type type = Type::Single;
  bool visible = true;
  int elementTextureId = 0;  // in the atlas
  float scale = 1;           // hundredths of the flare's global scale
  Vec2 size{1, 1};
  Color elementTint{1, 1, 1, 0.33f};  // of a single one
  std::vector<SubElement> subElements;

  float position = 0;  // -1 on the source, 0 in the middle, 1 opposite
  bool useRangeOffset = false;
  Vec3 offsetPostion;
  Vec3 anamorphic;  // for each axis: 1 holds it at the source, whatever its position

  float angle = 0;  // degrees
  bool rotateToFlare = false;
  float rotationSpeed = 0;     // degrees for each unit that the source moves across the screen
  float rotationOverTime = 0;  // degrees per second

  // Its own boosts in place of the flare's.
  bool overrideDynamicEdgeBoost = false, overrideDynamicCenterBoost = false;
  float dynamicEdgeBoostOverride = 1, dynamicCenterBoostOverride = 1;
  bool overrideDynamicEdgeBrightness = false, overrideDynamicCenterBrightness = false;
  float dynamicEdgeBrightnessOverride = 0.4f, dynamicCenterBrightnessOverride = 0.4f;

  static void Describe(FieldTable& table);
};

// The lens flare of a light source at its object. While it is enabled, the ProFlareBatch draws it.
class ProFlare : public Component {
 public:
  // What the place of the source makes of all elements. Each is 0..1, the distance one more behind the camera.
  struct Factors {
    bool isInView = false;
    float offScreenFade = 1, center = 0, edge = 0, angle = 1, distance = 1;
  };

  std::shared_ptr<ProFlareAtlas> atlas;
  // After changing their number or pictures, call ProFlareBatch::SetDirty.
  std::vector<ProFlareElement> elements;
  float globalScale = 100;
  Color globalTintColor;

  bool useMaxDistance = true, useDistanceScale = true, useDistanceFade = true;
  float globalMaxDistance = 150;  // metres along the view at which it has gone

  bool useAngleLimit = false;  // it shows only to cameras in front of its object
  float maxAngle = 90;         // degrees across the cone in which it shows
  bool useAngleScale = false, useAngleBrightness = true, useAngleCurve = false;
  Curve angleCurve = Curve::Linear(0, 0, 1, 1);

  float offScreenFadeDist = 0.2f;  // screens beyond the edge over which it fades

  // Added to size and brightness near the edge and near the middle of the screen. Ranges are in screens.
  bool useDynamicEdgeBoost = false;
  float dynamicEdgeBoost = 1, dynamicEdgeBrightness = 0.1f;
  float dynamicEdgeRange = 0.3f, dynamicEdgeBias = -0.1f;
  Curve dynamicEdgeCurve = Curve::Smooth({{0, 0}, {0.5f, 1}, {1, 0}});
  bool useDynamicCenterBoost = false;
  float dynamicCenterBoost = 1, dynamicCenterBrightness = 0.2f;
  float dynamicCenterRange = 0.3f;

  int VisibilityID() const { return _visibilityId; }
  bool IsInitialised() const { return _initialised; }
  void Init();  // takes the maximum angle and distance over; it needs an atlas
  void ReInitialise();

  // `viewport` is the source as the camera sees it, with its distance along the view in z.
  Factors FactorsFor(const Vec3& viewport, const Vec3& cameraForward) const;

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;
  static void Describe(FieldTable& table);

 private:
  float EdgeFactor(const Vec3& viewport) const;

  int _visibilityId = -1;
  bool _initialised = false;
  float _maxAngleFactor = 0, _globalMaxDistanceFactor = 0;
};

// Places a copy of a flare template at its object, and shows it while it is enabled.
class ProFlarePoolInstance : public Component {
 public:
  void SetPrefab(Ref<ProFlare> flare) { _flare = flare; }

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  Ref<ProFlare> _flare, _flareInstance;
};

}  // namespace zr
