#pragma once

#include <memory>

namespace zr {

class PhysicsWorld;
class SceneObject;
class World;

// The phases of World::Frame. Other parts of the platform hook into them without the world having to know those parts.
// A source file registers its function at start-up, and it is then called in every world:
//
//   const bool joined = JoinFrame(FramePhase::Draw, &DrawCameras);
//
// Phases run in this order; within one, functions run in the order of joining, which files must not rely on.
enum class FramePhase {
  WorldStart,       // a new world exists but has no objects yet
  Events,           // the device's events are polled, before anything else in the frame
  Pointers,         // Input tells the new touches and keys; the interface passes them on to its controls
  BeforeStep,       // once for each physics step that is due, before all OnStep
  Step,             // once for each physics step that is due, after all OnStep: solver, triggers, contacts
  AfterSteps,       // once in every frame, before OnFrame
  ValueAnimations,  // after OnFrame and the routines
  Animators,
  Layout,    // after OnLateFrame
  Draw,      // every camera
  End,       // after the routines that wait for the end of the frame, before the destroy queue
  WorldEnd,  // the world's objects are gone, but the world still exists
};

bool JoinFrame(FramePhase phase, void (*run)(World&));

// Runs OnStep of all components in the separate scene that this physics world belongs to. For the main world, the frame
// has done that before FramePhase::Step.
void RunStepHooks(const PhysicsWorld& physics);

// Defined with the physics: one world of bodies for all loaded scenes, and one for each separate scene.
std::shared_ptr<PhysicsWorld> MakePhysicsWorld();
// Moves the bodies and colliders below the object into the physics world of the scene that it is in now.
void ChangePhysicsWorld(SceneObject& root);

}  // namespace zr
