/*
 * Does the work of small components that switch, place or restrict objects. They act from
 * callbacks, such as being enabled, started or clicked or the passing of a frame, and DropToRoad
 * and TransformDuplicateRemover also offer a method to call directly. They don't depend on each
 * other. The Describe functions give a FieldTable the names and members of the public fields, so a
 * new field needs an entry there too.
 */
#include "foundation/objects/scene_components.h"

#include "foundation/objects/object_extensions.h"
#include "foundation/upward/current_race.h"
#include "foundation/upward/player_consent.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/physics/physics.h"
#include "platform/scene/world.h"

namespace zr {

void SceneObjectActivator::OnFrame() {
  // The field itself is the timer and is used up: with 0 the switch happens in the first frame.
  delay -= Time::Delta();
  if (delay > 0) return;
  SetActiveSafe(objects, state);
  // This is what ends the work after one go. The delay stays at or below zero, so an object
  // activated again would act in its next frame.
  Object().SetActive(false);
}
void SceneObjectActivator::Describe(FieldTable& table) {
  table.Field("objects", &SceneObjectActivator::objects).Field("delay", &SceneObjectActivator::delay);
  table.Field("state", &SceneObjectActivator::state);
}
template struct Registered<SceneObjectActivator>;

void SceneObjectStateBroadcaster::FollowersSetActive(bool active) { SetActiveSafe(followers, active); }
// Followers already destroyed by others are null here and are passed over.
void SceneObjectStateBroadcaster::OnDestroyed() { DestroyAndClear(followers); }
void SceneObjectStateBroadcaster::Describe(FieldTable& table) {
  table.Field("followers", &SceneObjectStateBroadcaster::followers);
}
template struct Registered<SceneObjectStateBroadcaster>;
template struct Registered<OnLateDestroy>;

void HorizontalFOVLock::RestoreFov() {
  Ref<Camera> camera = Get<Camera>();
  // Half the width at distance 1 is the tangent of half the angle, and dividing by the aspect
  // gives half the height. For 60 degrees at 16:9 that is 0.577 / 1.778 = 0.325, or about 36
  // degrees vertically. The aspect is read at this moment, so a later change of it needs another
  // call.
  float half = std::tan(fixedHorizontalFOV * radiansPerDegree * 0.5f) / camera->Aspect();
  camera->fieldOfView = 2 * std::atan(half) * degreesPerRadian;
}
void HorizontalFOVLock::Describe(FieldTable& table) {
  table.Field("fixedHorizontalFOV", &HorizontalFOVLock::fixedHorizontalFOV);
}
template struct Registered<HorizontalFOVLock>;

void CustomLightmapScale::Describe(FieldTable& table) {
  table.Field("lightmapScale", &CustomLightmapScale::lightmapScale);
  table.Field("lightmapScaleOffset", &CustomLightmapScale::lightmapScaleOffset);
}
template struct Registered<CustomLightmapScale>;

void HideOnClick::OnPointerClick(PointerEvent&) { SetActiveSafe(target, false); }
void HideOnClick::Describe(FieldTable& table) { table.Field("target", &HideOnClick::target); }
template struct Registered<HideOnClick>;

void MoveToMainCamera::OnFrame() {
  // Chosen anew in each frame, so disabling the target hands over to the main camera at once. With
  // neither, the object stays where it is.
  Ref<Camera> camera = targetCamera && targetCamera->IsEnabled() ? targetCamera : Camera::Main();
  if (camera) Object().SetPose(camera->Object().Position(), camera->Object().Rotation());
}
void MoveToMainCamera::Describe(FieldTable& table) {
  table.Field("targetCamera", &MoveToMainCamera::targetCamera);
}
template struct Registered<MoveToMainCamera>;

void ShowOnlyForAge::OnEnabled() {
  // An unchecked age is a group of its own: until the check is done, objects for children and for
  // adults are both hidden.
  Age players = !Consent().IsAgeChecked() ? Age::None : Consent().IsChild() ? Age::Child : Age::Adult;
  Object().SetActive(age == players);
}
void ShowOnlyForAge::Describe(FieldTable& table) { table.Field("age", &ShowOnlyForAge::age); }
template struct Registered<ShowOnlyForAge>;

ShowOnlyForPlatform::Platform ShowOnlyForPlatform::GetPlatform() { return Android; }
void ShowOnlyForPlatform::OnStarted() {
  // The bits are tested as a set: Ios | Android is 3, and 3 & 2 keeps the object. None matches no
  // platform and hides it. Nothing is ever switched on here.
  if (!(platform & GetPlatform())) Object().SetActive(false);
}
void ShowOnlyForPlatform::Describe(FieldTable& table) {
  table.Field("platform", &ShowOnlyForPlatform::platform);
}
template struct Registered<ShowOnlyForPlatform>;

void ChildDisableInRace::OnFrame() {
  if (Object().ChildCount() == 0) return;
  SceneObject& child = Object().Child(0);
  // Polled from the parent, which stays active and so can bring the child back after the race.
  bool shown = !Upward<CurrentRace>::Get().IsRaceOn();
  if (child.IsActive() != shown) child.SetActive(shown);
}
template struct Registered<ChildDisableInRace>;

void SceneCameraFollower::OnEnabled() {
  if (deactivateOnDevice) Object().SetActive(false);
}
void SceneCameraFollower::Describe(FieldTable& table) {
  table.Field("deactivateOnDevice", &SceneCameraFollower::deactivateOnDevice);
}
template struct Registered<SceneCameraFollower>;

void TransformDuplicateRemover::DeleteDuplicates() {
  constexpr float samePlace = 0.05f;  // metres
  constexpr float sameRotation = 1;   // degrees
  // DestroyNow shortens the list at once, so the count is read again on each pass. Going backwards
  // in the inner loop keeps the indices still to be compared valid, and the earliest child
  // survives. Only kept children are compared with: of three at 0, 4 and 8 cm, the second goes and
  // the third stays.
  for (int i = 0; i < Object().ChildCount(); i++) {
    const SceneObject& kept = Object().Child(i);
    for (int j = Object().ChildCount() - 1; j > i; j--) {
      SceneObject& later = Object().Child(j);
      if (Distance(kept.Position(), later.Position()) < samePlace &&
          Angle(kept.Rotation(), later.Rotation()) < sameRotation)
        DestroyNow(Ref(later));
    }
  }
}
template struct Registered<TransformDuplicateRemover>;

void DropToRoad::OnFrame() {
  if (!execute) return;
  // Cleared before the drop, so a drop that finds no mesh or no surface isn't tried again in every
  // frame.
  execute = false;
  Execute();
}

void DropToRoad::Execute() {
  // The first match is stored in the field, so later drops use it without a search.
  if (!mesh)
    for (Ref<Renderer> renderer : Object().GetAllInChildren<Renderer>())
      if (!mesh && renderer->Name() == "shadow") mesh = renderer;
  if (!mesh) {
    LogError("Mesh Renderer on lowest (relative to Y axis) gameobject is needed");
    return;
  }
  RayHit hit;
  // The ray follows the object's own down direction, so a tilted object may land to the side. On a
  // miss it isn't moved.
  if (!Object().InScene().Physics().RayCast({Object().Position(), -Object().Up()}, 1e6f,
                                            Layers::allButIgnored, hit))
    return;
  // The new heading depends on the surface alone; the object's former one is not kept. A normal
  // along Forward makes this product zero, which is no direction to look along, hence the second
  // try with Up.
  Vec3 side = Cross(hit.normal, Vec3::Forward());
  if (Length(side) == 0) side = Cross(hit.normal, Vec3::Up());
  // The height of the object's origin above the mesh's lowest point, taken before the move. With
  // the origin at 2 and the lowest point at 1.4 it is 0.6, so on a surface at 0.5 the origin goes
  // to 1.1, plus the offset.
  float lift = Object().Position().y - mesh->WorldBounds().Min().y;
  Object().SetPose({hit.point.x, hit.point.y + verticalOffset + lift, hit.point.z},
                   Quat::LookAlong(side, hit.normal));
}

void DropToRoad::Describe(FieldTable& table) {
  table.Field("execute", &DropToRoad::execute).Field("verticalOffset", &DropToRoad::verticalOffset);
  table.Field("mesh", &DropToRoad::mesh);
}
template struct Registered<DropToRoad>;

}  // namespace zr
