/*
 * Checks cars as they appear in drawn frames and in running races. Two plain tests feed numbers to
 * the roll filter and the road fit. The StandingCar tests put one car before a camera and compare
 * the colour of its door or the state of its parts, while the CarsInARace tests start a race, with
 * the look added first where they need it, and read materials, outlines and signs. Many changes
 * take effect with a frame, so tests often draw some between an action and its check.
 */
#include "graphics/billboards/billboards.h"
#include "graphics/car_factory/car_templates.h"
#include "graphics/car_look/car_compact_mesh.h"
#include "graphics/car_look/car_lights.h"
#include "graphics/car_look/car_outline.h"
#include "graphics/car_look/car_visual.h"
#include "graphics/car_look/car_visual_damage.h"
#include "graphics/car_look/paint/car_paint.h"
#include "graphics/car_look/paint/car_visual_settings.h"
#include "graphics/car_look/renderer_hiding.h"
#include "graphics/car_look/shadow/car_projected_shadow.h"
#include "graphics/car_look/wheels/car_wheels.h"
#include "platform/animation/animator.h"
#include "platform/content/field_io.h"
#include "platform/core/time.h"
#include "platform/drawing/light.h"
#include "race/car/physics/car_wheel_physics.h"
#include "race/tests/session_test.h"
#include "race/upward/looks/car_dents.h"
#include "race/upward/looks/car_paint_colors.h"
#include "race/upward/looks/car_visuals.h"
#include "rendering/flares/pro_flare.h"
#include "testing/drawn_test.h"

namespace zr {

namespace {

MeshRenderer& PartOf(const SceneObject& car, const std::string& name) {
  return *car.Find("geometry/carbody/" + name)->Get<MeshRenderer>();
}

TEST(RollAngleFilter, AveragesTheLastStepsAcrossAWrap) {
  CarWheels::RollAngleFilter filter;
  for (const float angle : {1, 2, 3, 4}) filter.Push(angle);
  // The starting 0 is still at the front, so the older values 0 + 1 + 2 + 3 make 6, and a quarter
  // of that is 1.5. Half a step later (4 - 0) * 0.5 is added first, and 8 / 4 is 2.
  EXPECT_FLOAT_EQ(filter.Extrapolate(0), 1.5f);
  EXPECT_FLOAT_EQ(filter.Extrapolate(0.5f), 2);

  // Going from 31 to -31.5 is a jump of -62.5, which counts as a wrap, so the older values move
  // down by the full range of 20 pi to about -31.83 and their mean stays close to the new angle.
  CarWheels::RollAngleFilter wrapping(31);
  wrapping.Push(-31.5f);
  EXPECT_NEAR(wrapping.Extrapolate(0), 31 - 20 * pi, 1e-4f);
}

TEST(RoadSurfaceFit, GivesTheSpreadAndRefusesPointsOnALine) {
  // The spread follows from three corners: 2z² gives 0, 2 and 2, and 4xz² gives 0, 4 and 0. A
  // width of 0 puts the points at x = 0.5, where nothing tells the two edges apart.
  const struct {
    float (*height)(float x, float z);
    float width, spread;
  } cases[] = {{[](float, float) { return 0.0f; }, 1, 0},
               {[](float, float z) { return 2 * z * z; }, 1, 2},
               {[](float x, float z) { return 4 * x * z * z; }, 1, 4},
               {[](float, float) { return 0.0f; }, 0, std::numeric_limits<float>::infinity()}};
  for (const auto& [height, width, spread] : cases) {
    std::vector<Vec3> points;
    for (const float x : {0.5f - width / 2, 0.5f + width / 2})
      for (const float z : {0.0f, 0.5f, 1.0f}) points.push_back({x, height(x, z), z});
    EXPECT_FLOAT_EQ(RoadSurfaceLocalApproximation().BuildFromPoints(points), spread);
  }
}

// The members at the bottom are initialised before the constructor's body, so the car exists when
// the first frames are drawn. The car must stay declared ahead of visual, which reads it.
class StandingCar : public DrawnTest {
 protected:
  StandingCar() {
    Copy(Resources::LoadTemplate("cars/parts/studio"))->Get<MeshRenderer>()->SetEnabled(false);
    LookFrom({5, 0.6f, 0});
  }
  void LookFrom(const Vec3& place) {
    camera.Object().SetPose(place, Quat::LookAlong(Vec3{0, 0.6f, 0} - place));
    Frames(2);
  }
  Color Door() const { return ShownAt({0.9f, 0.65f, 0}); }

  SceneObject& car = *Copy(CarTemplates::LoadLook("cars/slugward"));
  CarVisual& visual = *car.Get<CarVisual>();
};

TEST_F(StandingCar, ShowsItsPaintAndAPresetChangesOnlyThisCar) {
  EXPECT_GT(Door().r, Door().g + 0.3f);
  EXPECT_EQ(PartOf(car, "body").mesh->name, "slugward_v02.geometry.carbody.body(decompressed)");

  const Ref<SceneObject> other = Copy(CarTemplates::LoadLook("cars/slugward"));
  other->SetPosition({0, 0, 50});
  CarVisualSettings& settings = *visual.Settings();
  settings.CreateCarPaintDescr(77).decalsMap = Texture::Black();
  CarVisualPreset& preset = settings.CreatePreset();
  preset.paintId = 77;
  visual.ApplyPreset(preset.id);
  // An unknown id must leave the look that was just applied, so the door is checked after both
  // calls.
  visual.ApplyPreset(12345);
  Frames(1);
  EXPECT_LT(Door().r, Door().g + 0.1f);
  EXPECT_NE(PartOf(*other, "body").MaterialAt(0)->GetTexture("_DecalsMap"), Texture::Black());
  EXPECT_FALSE(other->Get<CarVisual>()->Settings()->GetCarPaintById(77));
}

TEST_F(StandingCar, AMeshComesBackFromItsCompactFormWithItsBounds) {
  const std::shared_ptr<Mesh> source = PartOf(car, "body").mesh;
  SceneObject& packed = SceneObject::Create("body");
  packed.Add<MeshRenderer>().mesh = source;
  // The compact form takes the mesh away from the renderer, and copying the object brings it back.
  // Positions may shift by less than 1e-3, while bounds and colours have to match exactly.
  CarCompactMeshComponent::CreateForGameObject(packed, {{}, {4, 4, 4}});
  EXPECT_FALSE(packed.Get<MeshRenderer>()->mesh);

  const std::shared_ptr<Mesh> decoded = Copy(Ref(packed))->Get<MeshRenderer>()->mesh;
  ASSERT_TRUE(decoded);
  EXPECT_EQ(decoded->LocalBounds(), source->LocalBounds());
  EXPECT_TRUE(std::ranges::equal(decoded->vertices, source->vertices, [](const Vertex& a, const Vertex& b) {
    return a.color == b.color && Distance(a.position, b.position) < 1e-3f;
  }));
}

TEST_F(StandingCar, WindowsAreSortedForTheSideOfTheCamera) {
  // The index of a place is also the number of the expected mesh: windows0 for a camera at +z, 1
  // at -z, 2 at -x and 3 at +x.
  const Vec3 places[] = {{0, 1, 6}, {0, 1, -6}, {-6, 1, 0}, {6, 1, 0}};
  for (size_t i = 0; i < std::size(places); ++i) {
    LookFrom(places[i]);
    EXPECT_EQ(PartOf(car, "windows").mesh->path, Format("cars/slugward/windows{0}", i));
  }
}

TEST_F(StandingCar, EveryEffectBranchChangesThePicture) {
  const Color plain = Door();
  // The values are set while the keywords are still off. Each keyword has to change the door when
  // on and give the plain colour back when off, which also shows that the values alone do nothing.
  PropertyBlock& block = PartOf(car, "body").properties;
  block.Set("_EffectColor", colors::blue);
  block.Set("_EffectDirection", -Vec3::Up());
  block.Set("_EffectValues", Vec4{0.2f, 0.05f, 1, 0});
  block.Set("_Transition", Vec4{2, 2, 0, 0});
  block.Set("_RimSettings", Vec4{1.5f, 0.4f, 0, 0});
  for (const char* keyword : {"CAR_DISOLVE", "CAR_SHIELD", "CAR_GHOST"})
    for (const bool isOn : {true, false}) {
      for (const Ref<MeshRenderer>& renderer : car.GetAllInChildren<MeshRenderer>())
        for (const std::shared_ptr<Material>& material : renderer->materials)
          material->SetKeyword(keyword, isOn);
      Frames(1);
      EXPECT_NE(static_cast<bool>(Resembles(Door(), plain)), isOn) << keyword;
    }
}

TEST_F(StandingCar, ReasonsToHideMayOverlapInAnyOrder) {
  MeshRenderer &body = PartOf(car, "body"), &lamps = PartOf(car, "carglass");
  // The lamps are switched off before the hider exists, so its Show must not turn them on.
  lamps.SetEnabled(false);
  CarVisualHider& hider = car.Add<CarVisualHider>();
  hider.Hide();
  SetHidden(body, HideReason::CameraInside, true);
  hider.Hide();
  // One Show ends both calls of Hide, since the hider counts as a single reason. The body stays
  // hidden because of CameraInside until that is lifted too.
  hider.Show();
  EXPECT_FALSE(body.IsEnabled());
  SetHidden(body, HideReason::CameraInside, false);
  EXPECT_TRUE(body.IsEnabled());
  EXPECT_FALSE(lamps.IsEnabled());
}

TEST_F(StandingCar, DentsRunOutWithTheDistanceAndReachTheShader) {
  using enum CarVisualDamage::DamageType;
  CarVisualDamage& dents = car.Add<CarVisualDamage>();
  const Vec3 besideCorner = CarVisualDamage::CoolBounds.Min() + Vec3{-3, 0, 0.5f};
  dents.AddDamage(besideCorner, Square, 1, 1, 1);
  EXPECT_EQ(dents.Damage()[0], 0);  // not started yet
  Frames(1);
  // Both numbers fit a strength of 0.5 halfway through the reach: 0.5 * (1 - 0.5²) = 0.375 and 0.5
  // * (1 - 0.5) = 0.25. Clearing in between keeps the two hits from adding up.
  for (const auto& [type, wanted] : {std::pair{Square, 0.375f}, {Linear, 0.25f}}) {
    dents.ClearDamage();
    dents.AddDamage(besideCorner, type, 1, 0.5f, 0.1f);
    EXPECT_NEAR(dents.Damage()[0], wanted, 1e-5f);
    EXPECT_EQ(dents.Damage().back(), 0.1f);
  }
  // The last pass left a linear 0.25, and the shader gets 1 - (1 - 0.25)² = 0.4375 rather than the
  // raw value.
  EXPECT_NEAR(PartOf(car, "body").MaterialAt(0)->Find("_DamageBoxes")->numbers[0], 1 - 0.75f * 0.75f, 1e-5f);

  const Color dented = Door();
  // Repeated hits must stop at 1 instead of adding up to more.
  for (int i = 0; i < 2; ++i) dents.AddDamage({}, Linear, 100, 1, 0);
  Frames(1);
  EXPECT_EQ(dents.Damage()[0], 1);
  EXPECT_FALSE(Resembles(Door(), dented));
}

TEST_F(DrawnTest, WhatHasDissolvedCastsNoShadowFromThatFrameOn) {
  Device::CurrentQuality().reusesPictures = true;
  Sun& sun = SceneObject::Create("sun").Add<Sun>();  // shines forward
  AddSquare({0, 0, 10}, 30).materials = {std::make_shared<Material>(Shader::Find("lit"))};
  MeshRenderer& caster = AddSquare({0, 0, -3}, 6);  // behind the camera
  Frames(8);
  const Color shade = Shown();
  caster.materials[0]->SetKeyword("CAR_DISOLVE", true);
  caster.properties.Set("_EffectDirection", -Vec3::Up());
  // With the effect pointing down, a height of -4 dissolves the square and 4 leaves it whole. Each
  // change gets a single frame, so the shadow has to follow at once, in both directions.
  for (const auto& [height, castsShadow] : {std::pair{-4, false}, {4, true}, {-4, false}}) {
    caster.properties.Set("_EffectValues", Vec4{static_cast<float>(height), 0, 0, 0});
    ++sun.shadowVersion;
    Frames(1);
    EXPECT_EQ(static_cast<bool>(Resembles(Shown(), shade)), castsShadow) << height;
  }
}

class CarsInARace : public SessionTest {
 protected:
  // Dressing comes before the start: a race started without it has no CarVisual, as
  // AnUndrawnRaceLoadsNoneOfTheLook checks.
  void StartDressed(std::string_view race) {
    CarTemplates::DressUndrawnCars();
    Start(race);
    RunUntil(2);
  }
};

TEST_F(CarsInARace, WheelsSpinTheShadowLiesOnTheRoadAndTheRaceIsAnswered) {
  StartDressed("race_cup");
  CarController& car = *PlayerContext::Car();
  MeshRenderer& wheels = PartOf(car.Object(), "wheels");
  // Each wheel takes 16 numbers, column after column, so the second column, the up axis, begins at
  // 4; for wheel 3 that is 3 * 16 + 4 = 52. Material 1 holds the spinning parts and 0 the fixed
  // ones.
  const auto upOfWheel = [&](size_t material, size_t wheel) {
    const float* column = &wheels.MaterialAt(material)->Find("BatchData")->numbers[wheel * 16 + 4];
    return Vec3{column[0], column[1], column[2]};
  };
  const Vec3 before = upOfWheel(1, 3);
  Frames(1);
  EXPECT_GT(Dot(Cross(before, upOfWheel(1, 3)), car.Object().Right()), 0.1f);  // it rolls forwards
  EXPECT_LT(Angle(upOfWheel(1, 2), upOfWheel(1, 3)), 1);                       // and the left one with it
  EXPECT_LT(Angle(upOfWheel(0, 3), car.Object().Up()), 1);

  const CarWheelPhysics& wheel = *car.Object().GetInChildren<CarWheelPhysics>();
  const float angle = wheel.RollAngle();
  // The angle gained, divided by the speed, is the time the wheel has rolled. It must match the
  // frame's length within a quarter although the steps are ten times shorter.
  Time::SetStep(Time::defaultStep / 10);  // as in slow motion
  Frames(1);
  Time::SetStep(Time::defaultStep);
  EXPECT_NEAR((wheel.RollAngle() - angle) / wheel.RollSpeed(), Time::Delta(), Time::Delta() / 4);

  const Material& shadow = *car.Object().GetInChildren<CarProjectedShadow>()->ShadowMaterial();
  EXPECT_EQ(shadow.Get("_CarShadowAttenuation").z, 1);
  EXPECT_NEAR(shadow.Get("_SplineFactors").z, -0.41f, 0.1f);

  Upward<CarDents>::Get().AddDamage(car, car.Object().Position(), CarVisualDamage::DamageType::Linear, 1, 1,
                                    0.5f);
  EXPECT_GE(car.Get<CarVisualDamage>()->Damage()[0], 0.5f);
  // Hidden wheels and dents must both be gone once the car has been switched off and on and
  // OnSpawn has run.
  Upward<CarVisuals>::Get().ShowWheels(car, false);
  EXPECT_FALSE(wheels.IsEnabled());
  car.Object().SetActive(false);  // as the pool does
  car.Object().SetActive(true);
  car.OnSpawn();
  EXPECT_TRUE(wheels.IsEnabled());
  EXPECT_EQ(car.Get<CarVisualDamage>()->Damage()[0], 0);
}

TEST_F(CarsInARace, ThePlayerWearsTheSkinAndBotsInTheSameCarLookDifferent) {
  StartDressed("race_cup");
  const CarController& own = *PlayerContext::Car();
  const Color paint = Upward<CarPaintColors>::Get().DoorsColor(own);
  EXPECT_EQ(paint, own.Get<CarVisual>()->Settings()->paints[0].palette[0]);
  for (const CarController* car : CarController::Instances())
    EXPECT_EQ(Upward<CarPaintColors>::Get().DoorsColor(*car) == paint, car == &own);
}

TEST_F(CarsInARace, InATeamRaceAllButThePlayerHaveTheirTeamsOutline) {
  StartDressed("race_cup_MP");
  ASSERT_TRUE(RaceEndController::IsTeamRace());
  for (const CarController* car : CarController::Instances()) {
    const Ref<SceneObject> outline = car->Object().Find("geometry/carbody/body/Outline");
    ASSERT_EQ(!outline, car->IsPlayer() || car->IsStatist());
    if (!outline) continue;
    const CarOutlineSettings& colours = *car->Get<CarOutline>()->settings;
    EXPECT_EQ(outline->Get<MeshRenderer>()->MaterialAt(0)->GetColor("_OutlineColor"),
              car->Player()->team == 1 ? colours.blueTeam : colours.orangeTeam);
  }
}

TEST_F(CarsInARace, APooledCarGetsTheOutlineOfItsNewDriver) {
  log.Allow("gameobject created out of pool");  // the car goes with the scene
  StartDressed("race_cup_MP");
  const auto outlined = std::ranges::find_if(CarController::Instances(), [](const CarController* car) {
    return car->Object().Find("geometry/carbody/body/Outline") != nullptr;
  });
  ASSERT_NE(outlined, CarController::Instances().end());
  CarController& car = **outlined;
  const Ref<SceneObject> outline = car.Object().Find("geometry/carbody/body/Outline");
  Participant& opponent = *car.Player();
  // Hands the car to another driver the way a pool would. The outline object stays with the car
  // and its active state is what changes; trying the player first shows that the outline can also
  // return.
  const auto reuse = [&](Participant& driver) {
    car.Object().SetActive(false);
    car.Object().SetActive(true);
    car.CompleteInitialization(driver, car.CarProfile());
    return outline->IsActive();
  };
  EXPECT_FALSE(reuse(PlayerContext::Player()));
  EXPECT_TRUE(reuse(opponent));
}

TEST_F(CarsInARace, AnUndrawnRaceLoadsNoneOfTheLook) {
  Start("race_cup");
  EXPECT_FALSE(world.FindAny<CarVisual>(true) || world.FindAny<CarPaintSettings>(true) ||
               world.FindAny<CarProjectedShadow>(true));
  EXPECT_TRUE(PartOf(PlayerContext::Car()->Object(), "body").mesh->indices.empty());
}

TEST_F(CarsInARace, StopLightsStayDarkAndRetiredPartsDoNotShow) {
  StartDressed("race_cup");
  SceneObject& car = PlayerContext::Car()->Object();
  ProFlare& flare = SceneObject::Create("stoplight", car).Add<ProFlare>();
  flare.globalTintColor = {1, 0, 0, 0.8f};
  flare.Object().Add<CarStopLight>();
  MeshRenderer& mask = SceneObject::Create("mask", car).Add<MeshRenderer>();
  mask.Object().Add<CarVelocityMask>();
  SceneObject& signals = SceneObject::Create(std::string(CarTurnSignalV2::TurnSignalsRootName), car);
  // Inactive while the two components are added, so that they start together once the object is
  // complete.
  signals.SetActive(false);
  signals.Add<CarTurnSignal>();
  signals.Add<CarTurnSignalV2>();
  signals.SetActive(true);
  Frames(2);
  EXPECT_EQ(flare.globalTintColor, (Color{1, 0, 0, 0}));
  EXPECT_FALSE(mask.IsEnabled());
  EXPECT_FALSE(car.Find(CarTurnSignalV2::TurnSignalsRootName));
}

TEST_F(CarsInARace, ASignShowsOnlyNearThePlayerAndOnTheScreen) {
  Start("race_cup");
  RunUntil(1);  // the camera is behind the car
  const SceneObject& car = PlayerContext::Car()->Object();
  SceneObject& sign = *Copy(Resources::LoadTemplate("track/billboards/sign"));
  // 75 and 85 metres lie on either side of the limit. The sign at -40 is near enough, but behind
  // the camera.
  for (const auto& [metres, isShown] :
       {std::pair{75.0f, true}, {85.0f, false}, {40.0f, true}, {-40.0f, false}}) {
    sign.SetPosition(car.Position() + car.Forward() * metres);
    Frames(3);
    EXPECT_EQ(sign.Find("picture")->IsActiveInHierarchy(), isShown) << metres;
  }
}

TEST_F(CarsInARace, AHologramPopsUpAheadAndFoldsAwayBehind) {
  Start("race_cup");
  const SceneObject& car = PlayerContext::Car()->Object();
  SceneObject& hologram = *Copy(Resources::LoadTemplate("track/billboards/hologram"));
  const struct {
    float degrees, metres;
    const char* state;
  } cases[] = {{40, 50, "CrocoHolo_wait"},
               {0, 85, "CrocoHolo_wait"},
               {20, 50, "CrocoHolo"},
               {80, 50, "CrocoHolo"},
               {100, 50, "CrocoHolo_wait"}};
  // The hologram keeps its state from case to case, so their order matters. At 40 degrees it has
  // not opened yet, at 20 it opens, at 80 it stays open and at 100 it folds again; 85 metres is
  // too far even straight ahead.
  for (const auto& [degrees, metres, state] : cases) {
    hologram.SetPosition(car.Position() + Quat::Euler(0, degrees, 0) * car.Forward() * metres);
    Frames(2);
    EXPECT_EQ(hologram.Get<Animator>()->CurrentState(), state) << degrees;
  }
}

}  // namespace

}  // namespace zr
