/*
 * Runs the physics through whole world frames and checks what components would notice of it:
 * poses, hook calls, ray hits and overlaps. The fixture gives each test its own World; a test
 * places colliders or bodies, advances time and then reads the results. The listener writes the
 * hooks it receives into one string, so that a single comparison checks both their kinds and their
 * order. Queries go directly to the main physics world and need no frame before them, while a
 * separate scene's world moves only when the test steps it.
 */
#include "platform/physics/physics.h"

#include <gtest/gtest.h>

#include "platform/core/time.h"
#include "platform/drawing/meshes/mesh.h"
#include "platform/physics/solid_mesh.h"
#include "platform/scene/world.h"

namespace zr {
namespace {

// OnContactStay is not overridden, so a lasting contact is heard only by its begin and its end.
struct TouchListener : Component {
  std::string heard;
  Contact contact;
  std::function<void(Collider&)> onEnter;

  void OnTriggerEnter(Collider& other) override {
    heard += "enter ";
    if (onEnter) onEnter(other);
  }
  void OnTriggerStay(Collider&) override {
    // Repeated stays are written once, so that the expected text doesn't depend on how many steps
    // a touch lasts: enter, stay, stay, stay, exit becomes "enter stay exit ".
    if (!heard.ends_with("stay ")) heard += "stay ";
  }
  void OnTriggerExit(Collider&) override { heard += "exit "; }
  void OnContactBegin(const Contact& begun) override {
    heard += "begin ";
    contact = begun;
  }
  void OnContactEnd(const Contact&) override { heard += "end "; }
};

class PhysicsTest : public testing::Test {
 protected:
  World world;

  // The object is moved before the component is added, so the collider starts out at its place and
  // not at the origin. The position is in world space, even below a parent.
  template <class T = BoxCollider>
  T& Place(const char* name, const Vec3& position, Ref<SceneObject> parent = {}) {
    SceneObject& object = SceneObject::Create(name, parent);
    object.SetPosition(position);
    return object.Add<T>();
  }
  // The body gets a default box collider and no gravity, so it moves only as a test tells it to,
  // until the test switches gravity on.
  Body& Drop(const char* name, const Vec3& position) {
    Body& body = Place(name, position).Object().Add<Body>();
    body.useGravity = false;
    return body;
  }
  void Steps(int count) {
    // Each frame is as long as one physics step, so that frames and steps go together.
    for (int i = 0; i < count; ++i) world.Frame(Time::Step());
  }
  PhysicsWorld& Physics() { return PhysicsWorld::Main(); }
};

TEST_F(PhysicsTest, AnInterpolatedBodyMovesEvenlyBetweenStepsAndEndsWhereAPlainOneDoes) {
  Physics().interpolates = true;
  Body &shown = Drop("shown", {0, 0, 0}), &plain = Drop("plain", {10, 0, 0});
  // This body hangs below another interpolated one but has its own velocity. Its parent's smoothed
  // movement must not be added to its own.
  Body& below = Drop("below", {0, 9, 0});
  below.Object().SetParent(shown.Object());
  shown.interpolate = below.interpolate = true;
  for (Body* body : {&shown, &plain}) body->SetVelocity({0, 0, 60});
  below.SetVelocity({0, 0, 30});
  Steps(2);
  for (int frame = 0; frame < 12; ++frame) {
    const float before = shown.Object().Position().z, belowBefore = below.Object().Position().z;
    world.Frame(1 / 60.0);
    // A speed of 60 over a frame of 1/60 s is 1 per frame, and the child's 30 gives 0.5, however
    // the frames fall between the steps.
    EXPECT_NEAR(shown.Object().Position().z - before, 1, 1e-3f);
    EXPECT_NEAR(below.Object().Position().z - belowBefore, 0.5f, 1e-3f);
    // The object carries the smoothed pose and the body the simulated one. The simulated one must
    // equal the plain body's exactly, so smoothing may not leak into the simulation.
    EXPECT_EQ(shown.Position().z, plain.Position().z);
  }
  shown.Object().SetPosition({0, 0, -100});  // a jump isn't smoothed
  Steps(1);
  // The body keeps its speed of 60 after the jump, so the tolerance has to leave room for one step
  // of movement.
  EXPECT_NEAR(shown.Object().Position().z, -100, 1.3f);
}

TEST_F(PhysicsTest, ABodyFallsAndComesToRest) {
  // The ground is 2 high around y = -1, so its top is at 0, and a box with a half height of 0.5
  // comes to rest at 0.5.
  Place("ground", {0, -1, 0}).SetBox({}, {20, 2, 20});
  Body& body = Drop("box", {0, 3, 0});
  body.useGravity = true;
  TouchListener& listener = body.Object().Add<TouchListener>();
  Steps(200);
  EXPECT_NEAR(body.Object().Position().y, 0.5f, 0.03f);
  EXPECT_LT(Length(body.Velocity()), 0.05f);
  // One begin and no end: the contact may not break off and start again while the box settles.
  EXPECT_EQ(listener.heard, "begin ");
  EXPECT_GT(listener.contact.points[0].normal.y, 0.9f);  // towards the box
  EXPECT_GT(listener.contact.impulse.y, 1);
  // The box's lower side falls from 2.5 to 0. At 9.81 m/s² that ends at about 7, well above this
  // limit.
  EXPECT_GT(listener.contact.relativeVelocity.y, 5);  // of the ground against the box
  EXPECT_EQ(listener.contact.other->Name(), "ground");
  body.SetPose({0, 9, 0}, {});
  Steps(1);
  EXPECT_EQ(listener.heard, "begin end ");
}

// What the pose model of the cars relies on.
TEST_F(PhysicsTest, AnAccelerationLeadsExactlyToAPose) {
  Body& body = Drop("car", {0, 5, 0});
  Steps(1);
  float dt = Time::Step();
  Vec3 velocity{30, 1, -20}, turn{0, 80, 0};  // more than a quarter turn in one step
  // Dividing the missing velocity by the step length makes one step add exactly that difference,
  // whatever the velocity was before.
  body.Add((velocity - body.Velocity()) / dt, Body::Push::Acceleration);
  body.AddTorque((turn - body.AngularVelocity()) / dt, Body::Push::Acceleration);
  Steps(1);
  EXPECT_LT(Distance(body.Position(), Vec3(0, 5, 0) + velocity * dt), 1e-4f);
  EXPECT_LT(Angle(body.Rotation(), Quat::AngleAxis(80 * dt * degreesPerRadian, Vec3::Up())), 0.01f);
  Steps(1000);  // nothing slows it or puts it to sleep
  EXPECT_LT(Distance(body.Velocity(), velocity), 1e-4f);
  EXPECT_FLOAT_EQ(body.AngularVelocity().y, 80);
}

TEST_F(PhysicsTest, TriggersReportWhoComesAndGoes) {
  BoxCollider& zone = Place("zone", {});
  zone.SetTrigger(true);
  zone.SetBox({}, {2, 2, 2});
  TouchListener& listener = zone.Object().Add<TouchListener>();
  Body& body = Drop("car", {-3, 0, 0});
  // The zone spans -1 to 1 and the box reaches 0.5 to each side, so they overlap while the body's
  // x is between -1.5 and 1.5. Ten steps at this speed have to carry it in and out again.
  body.SetVelocity({50, 0, 0});
  Steps(10);
  EXPECT_EQ(listener.heard, "enter stay exit ");

  // Switched on around a body that rests in it: enter. Switched off: nothing.
  listener.heard.clear();
  zone.SetEnabled(false);
  body.SetVelocity({});
  body.Object().SetPosition({});
  // Gives the resting body time to fall asleep; the zone has to notice it all the same when it is
  // switched on.
  Steps(200);
  zone.SetEnabled(true);
  Steps(2);
  zone.SetEnabled(false);
  Steps(2);
  EXPECT_EQ(listener.heard, "enter stay ");

  // A collider that is switched off in one hook is not reported to the next.
  listener.heard.clear();
  listener.onEnter = [&](Collider& other) { other.SetEnabled(false); };
  zone.SetEnabled(true);
  Steps(3);
  EXPECT_EQ(listener.heard, "enter ");
}

TEST_F(PhysicsTest, TriggersSeeOnlyMarkedTriggers) {
  BoxCollider& zone = Place("zone", {});
  zone.SetTrigger(true);
  TouchListener& listener = zone.Object().Add<TouchListener>();
  Body& ghost = Drop("ghost", {});
  // This is the box that Drop adds. As a trigger it stays unnoticed by the zone until it is marked
  // as seen.
  Collider& capsule = *ghost.Get<Collider>();
  capsule.SetTrigger(true);
  Steps(2);
  EXPECT_EQ(listener.heard, "");
  capsule.SetSeenByTriggers(true);
  Steps(2);
  EXPECT_EQ(listener.heard, "enter stay ");
}

TEST_F(PhysicsTest, CollidersOfOneBodyKeepTheirLayers) {
  int road = Layers::Find("Road"), carRoad = Layers::Find("CarRoad"), cars = Layers::Find("Cars");
  // The test means something only if the layer table treats the two layers differently, so it
  // stops here otherwise.
  ASSERT_TRUE(Layers::Collide(carRoad, road));
  ASSERT_FALSE(Layers::Collide(cars, road));
  BoxCollider& ground = Place("road", {0, -1, 0});
  ground.SetBox({}, {20, 2, 20});
  ground.Object().layer = road;
  Body& car = Drop("car", {0, 2, 0});
  car.useGravity = true;
  car.Object().layer = cars;
  // The child has no body of its own and belongs to the car's. Its centre is 0.3 above the car's
  // and its lower side 0.5 below that, so it touches the road when the car is at 0.2.
  Place("box above the wheels", {0, 2.3f, 0}, &car.Object()).Object().layer = carRoad;
  Steps(200);
  // Rests on the upper box; the lower one sinks into the road.
  EXPECT_NEAR(car.Object().Position().y, 0.2f, 0.05f);
}

TEST_F(PhysicsTest, QueriesSeeWhatMovedInThisFrame) {
  BoxCollider& box = Place("box", {0, 0, 5});
  Place<SphereCollider>("sphere", {0, 0, 10});
  Ray ray{{}, Vec3::Forward()};
  RayHit hits[3];
  // The nearer hit comes first: the box's front is at 5 - 0.5 and the sphere's at 10 - 0.5. No
  // step has run since they were placed.
  ASSERT_EQ(Physics().RayCastAll(ray, 100, Layers::all, hits), 2);
  EXPECT_EQ(hits[0].collider->Name(), "box");
  EXPECT_NEAR(hits[0].distance, 4.5f, 1e-3f);
  EXPECT_LT(Distance(hits[0].normal, -Vec3::Forward()), 1e-3f);
  EXPECT_NEAR(hits[1].distance, 9.5f, 1e-3f);
  box.Object().SetPosition({5, 0, 5});
  ASSERT_TRUE(Physics().RayCast(ray, 100, Layers::all, hits[0]));
  EXPECT_EQ(hits[0].collider->Name(), "sphere");
  EXPECT_FALSE(Physics().RayCast(ray, 100, 1u << 5, hits[0]));                          // another layer
  EXPECT_FALSE(Physics().RayCast({{5, 0, 5}, Vec3::Up()}, 100, Layers::all, hits[0]));  // starts inside
  ASSERT_TRUE(Physics().SphereCast(ray, 0.5f, 100, Layers::all, hits[0]));
  // Two spheres of radius 0.5 touch when their centres are 1 apart, so the cast ends at 10 - 1.
  EXPECT_NEAR(hits[0].distance, 9, 0.01f);

  Ref<Collider> found[3];
  EXPECT_EQ(Physics().OverlapBox({4, 0, 4}, {1, 1, 1}, {}, Layers::all, found), 1);
  EXPECT_EQ(Physics().OverlapSphere({0, 0, 9}, 0.4f, Layers::all, found), 0);
  // A point outside is brought to the surface, here from y = 3 down to the top at 0.5; a point
  // inside comes back unchanged.
  EXPECT_EQ(box.ClosestPoint({5, 3, 5.1f}), Vec3(5, 0.5f, 5.1f));
  EXPECT_EQ(box.ClosestPoint({5.2f, 0, 5}), Vec3(5.2f, 0, 5));
}

TEST_F(PhysicsTest, RaysFollowACollidersChangesBetweenSolidTriggerAndGone) {
  Place("wall", {0, 0, 20});
  Collider& gate = Place("gate", {0, 0, 10});
  // Tells by the distance what the ray met: 9.5 is the gate's front, 19.5 the wall behind it. No
  // step runs between the changes, so each query has to see the latest one.
  const auto reach = [&](bool triggers) {
    RayHit hit;
    Physics().RayCast({{}, Vec3::Forward()}, 100, Layers::all, hit, triggers);
    return hit.distance;
  };
  EXPECT_FLOAT_EQ(reach(false), 9.5f);
  gate.SetTrigger(true);
  EXPECT_FLOAT_EQ(reach(false), 19.5f);
  EXPECT_FLOAT_EQ(reach(true), 9.5f);
  gate.SetEnabled(false);
  EXPECT_FLOAT_EQ(reach(true), 19.5f);
}

TEST_F(PhysicsTest, RaysMeetEveryShapeExactly) {
  auto mesh = std::make_shared<Mesh>();
  for (Vec3 corner : {Vec3{-2000, 0, -2000}, {-2000, 0, 2000}, {2000, 0, 2000}, {2000, 0, -2000}})
    mesh->vertices.push_back({corner, Vec3::Up()});
  mesh->indices = {0, 1, 2, 0, 2, 3};
  SceneObject& ground = SceneObject::Create("ground");
  // The object is inactive while the collider is added, so that the mesh is set before the
  // collider's first hooks run.
  ground.SetActive(false);
  ground.Add<MeshCollider>().mesh = mesh;
  ground.SetActive(true);
  SceneObject& capsule = SceneObject::Create("capsule");
  capsule.Add<CapsuleCollider>();  // standing, 2 m high
  // The turn lays the capsule along z, from 9 to 11. A ray along z meets its cap at 9, and one
  // from y = 8 meets its side at 5.5, after 2.5.
  capsule.SetPose({0, 5, 10}, Quat::AngleAxis(90, Vec3::Right()));
  Place("floor", {0, -50, 0}).SetBox({}, {4000, 2, 4000});

  struct Case {
    Vec3 from, direction;
    // Empty if the ray must hit nothing.
    const char* name;
    float distance;
  };
  for (const Case& c : {Case{{7, 3, 1000}, -Vec3::Up(), "ground", 3},
                        {{7, -3, 1000}, Vec3::Up(), "", 0},  // from behind
                        {{7, -3, 1000}, -Vec3::Up(), "floor", 46},
                        {{0, 5, 0}, Vec3::Forward(), "capsule", 9},
                        {{0, 8, 10.4f}, -Vec3::Up(), "capsule", 2.5f}}) {
    RayHit hit;
    EXPECT_EQ(Physics().RayCast({c.from, c.direction}, 100, Layers::all, hit), *c.name != 0);
    // The second ray only fills up the batch; the first has to agree exactly with the single cast,
    // also on a miss.
    std::array<RayHit, 2> parallel;
    Physics().RayCastParallel(std::array{c.from, c.from + Vec3::Right() * 100}, c.direction, 100, Layers::all,
                              parallel);
    EXPECT_EQ(parallel[0].collider, hit.collider) << c.name;
    EXPECT_EQ(parallel[0].point, hit.point) << c.name;
    if (!*c.name) continue;
    EXPECT_EQ(hit.collider->Name(), c.name);
    EXPECT_NEAR(hit.distance, c.distance, 1e-4f) << c.name;
    EXPECT_LT(Distance(hit.normal, -c.direction), 1e-4f) << c.name;
  }
}

TEST_F(PhysicsTest, CollidersTakeAChangedMeshWhenRebuiltAndOutliveOneThatIsOnlySolid) {
  auto mesh = std::make_shared<Mesh>();
  mesh->AddQuad({}, {5, 0, 0}, {0, 0, 5});
  const auto add = [&](float height) -> SceneObject& {
    SceneObject& object = SceneObject::Create("ground");
    object.SetActive(false);
    object.SetPosition({0, height, 0});
    object.Add<MeshCollider>().mesh = mesh;
    object.SetActive(true);
    return object;
  };
  // The height of whatever lies under the ray, or -1 if there is nothing.
  const auto top = [&] {
    RayHit hit;
    return Physics().RayCast({{0, 10, 0}, -Vec3::Up()}, 100, Layers::all, hit) ? hit.point.y : -1;
  };
  SceneObject& ground = add(0);
  EXPECT_EQ(top(), 0);
  for (Vertex& vertex : mesh->vertices) vertex.position.y = 2;
  ground.Get<MeshCollider>()->Rebuild();
  EXPECT_EQ(top(), 2);

  KeepOnlySolid(*mesh);
  // Checks the capacity because clearing a vector would leave its memory allocated.
  EXPECT_EQ(mesh->vertices.capacity(), 0u);
  ground.SetActive(false);
  EXPECT_EQ(top(), -1);
  // The mesh has no vertices left, so this collider has to use the triangles taken earlier: their
  // height of 2 plus the object's 1 gives 3.
  SceneObject& copy = add(1);
  EXPECT_EQ(top(), 3);
  copy.SetActive(false);
  ground.SetActive(true);
  EXPECT_EQ(top(), 2);
}

TEST_F(PhysicsTest, ASeparateWorldIsSteppedByHand) {
  std::shared_ptr<Scene> scene = Scene::CreateSeparate("prediction");
  Body& body = Drop("copy", {});
  scene->MoveHere(body.Object());
  TouchListener& listener = body.Object().Add<TouchListener>();
  SceneObject& zone = Place("zone", {0, 0, 2}).Object();
  zone.Get<Collider>()->SetTrigger(true);
  scene->MoveHere(zone);
  body.SetVelocity({0, 0, 10});
  Steps(20);
  // Frames of the main world must leave the separate scene alone, so the body has not moved at
  // all.
  EXPECT_EQ(body.Position(), Vec3());
  // Ten steps of 0.02 s at a speed of 10 make 2, which is the zone's centre, so no exit follows.
  for (int i = 0; i < 10; ++i) scene->Physics().Step(0.02f);
  EXPECT_NEAR(body.Position().z, 2, 1e-4f);
  EXPECT_EQ(listener.heard, "enter stay ");  // inside the call
}

TEST_F(PhysicsTest, AKinematicBodyPushesOthersOnItsWay) {
  Body& plough = Drop("plough", {});
  plough.SetKinematic(true);
  // The gap to the plough is 0.05 at first. When the plough arrives at 1, its front is at 1.5, so
  // the stone's centre must be near 2 or beyond.
  Body& stone = Drop("stone", {0, 0, 1.05f});
  for (int i = 1; i <= 10; ++i) {
    plough.MoveTo({0, 0, static_cast<float>(i) * 0.1f}, {});
    Steps(1);
  }
  EXPECT_NEAR(plough.Object().Position().z, 1, 1e-4f);
  EXPECT_GT(stone.Position().z, 1.9f);
}

}  // namespace
}  // namespace zr
