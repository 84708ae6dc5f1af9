#pragma once

#include <memory>

namespace zr {

class PhysicsWorld;
class SceneObject;
class World;

// Where the other parts of the platform take part in World::Frame without its knowing them. A source file of the
// platform joins at start-up, and its function is then called in every world:
//
//   const bool joined = JoinFrame(FramePhase::Draw, &DrawCameras);
//
// Phases run in this order; within one, functions run in the order of joining, which files must not rely on.
enum class FramePhase {
  WorldStart,       // a new world stands, still without objects
  Events,           // of the device, before anything else in the frame
  Pointers,         // Input tells the new touches and keys; the interface passes them on to its controls
  Step,             // once for each physics step that is due, after all OnStep: solver, triggers, contacts
  ValueAnimations,  // after OnFrame and the routines
  Animators,
  Layout,    // after OnLateFrame
  Draw,      // every camera
  End,       // after the routines that wait for the end of the frame, before the destroy queue
  WorldEnd,  // its objects are gone, it isn't yet
};

bool JoinFrame(FramePhase phase, void (*run)(World&));

// Runs the OnStep of all components in the separate scene that these physics move. The main world's have been run by
// the frame when FramePhase::Step comes.
void RunStepHooks(const PhysicsWorld& physics);

// Defined with the physics: one world of bodies for all loaded scenes, and one for each separate scene.
std::shared_ptr<PhysicsWorld> MakePhysicsWorld();
// The bodies and colliders below the object go over to the physics of the scene that it is in now.
void ChangePhysicsWorld(SceneObject& root);

}  // namespace zr
