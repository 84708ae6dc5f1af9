/*
 * Writes the object templates of cars as JSON when a path asks for one. The path is resolved by
 * CarPath::Parse, and CarTemplateWriter then builds the tree: a root with the components that
 * drive, a geometry node with body, shadow, locators and trails, and the wheel nodes beside it.
 * Whether the car is dressed decides which of these parts are written. The paths of looks are also
 * noted in the world's state, from where DestroyLooks takes them when static resources are
 * cleared.
 */
#include "graphics/car_factory/car_templates.h"

#include "foundation/scenes/loading_scene_manager.h"
#include "graphics/car_factory/body_shape.h"
#include "graphics/car_factory/car_path.h"
#include "graphics/car_factory/wheel_meshes.h"
#include "graphics/car_look/paint/car_paint.h"
#include "graphics/car_look/wheels/car_wheels.h"
#include "platform/content/field_io.h"
#include "platform/core/format.h"
#include "platform/core/world_state.h"
#include "platform/scene/world.h"

namespace zr {

namespace {

struct CarDressing {
  bool dressesUndrawnCars = false;
};

Json AsJson(const Vec3& v) { return Json::Array{double{v.x}, double{v.y}, double{v.z}}; }
Json AsJson(const Color& c) { return Json::Array{double{c.r}, double{c.g}, double{c.b}, double{c.a}}; }

// An object of a template while it is written.
struct TemplateObject {
  explicit TemplateObject(std::string_view name) { json.Set("name", name); }

  TemplateObject& Set(const char* member, Json value) {
    json.Set(member, std::move(value));
    return *this;
  }
  // Takes out the components written so far, adds one and puts them all back, so that calls can be
  // chained without losing earlier ones.
  TemplateObject& With(const char* component, Json::Object fields) {
    Json components = json["components"];
    components.Set(component, std::move(fields));
    return Set("components", std::move(components));
  }
  // Fill a child before it is added, because its JSON is handed over as it stands at this call.
  TemplateObject& Add(const TemplateObject& child) {
    Json children = json["children"];
    children.Append(child.json);
    return Set("children", std::move(children));
  }

  Json json;
};

// Writes what differs from car to car over the templates in content/cars/chassis/ and content/cars/parts/.
class CarTemplateWriter {
 public:
  explicit CarTemplateWriter(const CarPath& car) : _car(car), _design(*car.design), _skin(*car.skin) {}

  // There are three cases: a look is always dressed but gets no chassis and no effects, a driving
  // car in a drawn world gets everything, and a driving car elsewhere gets the chassis, a bare
  // carbody, the locators and the wheel nodes.
  Json Write() const {
    const bool drives = _car.piece.empty();
    const bool isDressed = !drives || CarTemplates::DressesCars();
    TemplateObject root(ToText(_skin.baseId)), geometry("geometry");
    if (drives) AddChassis(root);
    if (isDressed) AddLookComponents(root, drives);
    geometry.Add(isDressed ? Carbody() : BareCarbody());
    if (isDressed) geometry.Add(Shadow(drives));
    AddLocators(geometry);
    if (isDressed && drives) AddEffects(root, geometry);
    // This has to come after the shadow, locators and effects, which all put nodes into geometry.
    root.Add(geometry);
    for (size_t i = 0; i < CarWheels::WheelCount; ++i)
      root.Add(TemplateObject(CarWheels::wheelToNodeName[i])
                   .Set("position", AsJson(WheelPlaces(_design)[i]))
                   .Set("rotation", Json::Array{0, CarWheels::wheelToFlip[i] ? -180 : 0, 0}));
    return root.json;
  }

 private:
  // The look has settings of its own: for a car named "m/7" the paths are
  // "CarVisualSettings/m/7_settings" and "CarVisualSettings/m/7/look_settings".
  std::string SettingsPath() const {
    return "CarVisualSettings/" + _car.CarName() + (_car.piece.empty() ? "" : "/look") + "_settings";
  }

  void AddChassis(TemplateObject& root) const {
    root.Set("template", "cars/chassis/" + _design.chassis);
    root.With("CarController", {{"carBaseId", ToText(_skin.baseId)}});
    root.With("CarPhysics", {{"wheelSettings", _car.OfModel("suspension")}});
    // Extents are half sizes, hence the doubling. Only width and length follow the body; the
    // height is a fixed 1.1, and a design without a size of its own writes no collider here.
    const Vec3 size = _design.BodyBounds().extents * 2;
    if (_design.hasOwnSize) root.With("BoxCollider", {{"size", AsJson(Vec3{size.x, 1.1f, size.z})}});
  }

  void AddLookComponents(TemplateObject& root, bool drives) const {
    root.With("MaterialInstanceCreator", {});
    // These paths must match the nodes that Carbody makes and the place of geometry under the
    // root. Renaming a node means changing it here and in BareCarbody too.
    root.With("CarVisual", {{"carPaint", "geometry/carbody/body"},
                            {"carGlass", "geometry/carbody/carglass"},
                            {"carWindows", "geometry/carbody/windows"},
                            {"carWheels", "geometry/carbody/wheels"}});
    if (!drives) return;
    const auto [center, extents] = _design.BodyBounds();
    // The bounds become one flat array of six numbers: the centre's x, y and z, then the extents
    // in the same order.
    Json bounds = AsJson(center);
    for (const float extent : {extents.x, extents.y, extents.z}) bounds.Append(double{extent});
    root.With("CarVisualDamage", {{"preset", "cars/finishes/dents"}, {"bounds", bounds}});
    root.With("CarColors", {{"debrisColors", Json::Array{Json::Array{0, AsJson(_skin.colors[0])},
                                                         Json::Array{1, AsJson(_skin.colors[1])}}}});
  }

  // Has the same four child nodes as Carbody, so a path to one of them leads somewhere in either
  // kind of car. Just the body carries a component, which refers to the hull.
  TemplateObject BareCarbody() const {
    TemplateObject carbody("carbody");
    carbody.Add(TemplateObject("body").With("MeshRenderer", {{"mesh", _car.OfModel("hull")}}));
    for (const char* name : {"carglass", "windows", "wheels"}) carbody.Add(TemplateObject(name));
    return carbody;
  }

  TemplateObject Carbody() const {
    TemplateObject lamps("carglass"), windows("windows"), wheels("wheels");
    lamps.With("CarCompactMeshComponent", {{"data", _car.OfModel("lamps")}});
    Color neon = _skin.colors[2];
    // The third skin colour is used at full opacity, whatever alpha the skin gives it.
    neon.a = 1;
    lamps.Add(TemplateObject("neon").With("CarPaintSettings",
                                          {{"data", Json::Object{{"diffuseColor", AsJson(neon)}}}}));

    Json meshes, nodes, rests;
    // One loop serves two lists that happen to have four entries: the window meshes windows0 to
    // windows3, and the wheels. Node names and rest positions must stay in the same wheel order,
    // as they are matched by index.
    for (size_t i = 0; i < 4; ++i) {
      meshes.Append(_car.OfModel(Format("windows{0}", i)));
      nodes.Append(Format("/{0}", CarWheels::wheelToNodeName[i]));
      rests.Append(AsJson(WheelPlaces(_design)[i]));
    }
    // The renderer starts with windows0, while CarWindows gets all four meshes.
    windows.With("MeshRenderer", {{"mesh", meshes.Items()[0]}})
        .With("CarWindows", {{"settings", SettingsPath()}, {"meshes", meshes}});
    wheels.With("MeshRenderer", {{"mesh", _car.OfSkin("wheels")}})
        .With("CarWheels", {{"batchTransforms", nodes}, {"restPositions", rests}});
    return TemplateObject("carbody")
        .Set("template", "cars/parts/carbody")
        .Add(PaintedBody())
        .Add(lamps)
        .Add(windows)
        .Add(wheels);
  }

  // The skin's clear coat gives the main detail its finish.
  TemplateObject PaintedBody() const {
    // Indexed by the enum's value, so a further ReflectionType needs an entry here as well.
    constexpr float roughnessOfReflection[] = {0, 0.2f, 0.45f};  // by ReflectionType
    const ClearCoatDesc& coat = ClearCoatLibrary::Instance()->Desc(_skin.finish);
    // Flakes depend on the finish alone: metallic and pearl have their own kinds, and any other
    // finish has none. The same value sets glintcoatType on the body and useGlintcoat on its main
    // detail, which keeps the two in agreement.
    const GlintcoatType flakes = _skin.finish == ClearCoatType::METALLIC ? GlintcoatType::Glintcoat
                                 : _skin.finish == ClearCoatType::PEARL  ? GlintcoatType::SuperGlintcoat
                                                                         : GlintcoatType::None;
    const CarPaintSettingsData finish{coat.fresnelFactor, coat.reflectionFactor * coat.reflectionAmplifier,
                                      roughnessOfReflection[static_cast<size_t>(coat.reflectionType)],
                                      coat.shininess1, 2 * coat.specularColor1.g};
    TemplateObject body("body");
    body.With("MeshRenderer", {{"mesh", _car.OfModel("hull")}})
        .With("CarCompactMeshComponent", {{"data", _car.OfModel("body")}});
    body.With("CarPaint", {{"settings", SettingsPath()}, {"glintcoatType", ToText(flakes)}});
    body.With("CarCustomPaint", {{"clearCoatDesc", coat.path}})
        .With("CarStaticPaintMap", {{"settings", SettingsPath()}});
    return body.Add(TemplateObject("main").With(
        "CarPaintSettings",
        {{"data", WriteFields(finish)}, {"useGlintcoat", flakes != GlintcoatType::None}}));
  }

  TemplateObject Shadow(bool drives) const {
    constexpr float rim = 0.4f;  // metres over which it fades beyond the body
    const Bounds bounds = _design.BodyBounds();
    TemplateObject shadow("shadow");
    shadow.Set("template", "cars/parts/shadow").Set("position", AsJson(Vec3{0, 0.012f, bounds.center.z}));
    // The rim is added to the half sizes before doubling: a body with an x extent of 0.9 gets a
    // shadow (0.9 + 0.4) * 2 = 2.6 wide. The height comes to 1.
    shadow.Set("scale", AsJson(Vec3{bounds.extents.x + rim, 0.5f, bounds.extents.z + rim} * 2));
    // From geometry/shadow, "../.." leads up to the root, where AddChassis has put CarPhysics. A
    // look has no physics, so it goes without this component.
    return drives ? shadow.With("CarProjectedShadow", {{"physics", "../.."}}) : shadow;
  }

  // Ambient traffic draws no trails.
  void AddEffects(TemplateObject& root, TemplateObject& geometry) const {
    const auto effect = [](const std::string& name) {
      return Json::Object{{"template", "effects/cars/" + name}};
    };
    constexpr double debrisOfAWholeCar = 24;  // a car has one hit point
    root.With("CarVfxLocator", {{"car", "."}}).With("CarDisolve", {{"settings", "effects/cars/dissolve_in"}});
    root.With("CarSparksController", {{"sparkPrefab", effect("sparks_burst")},
                                      {"destroyedCarSparks", effect("sparks_wreck")},
                                      {"debrisPerDamage", debrisOfAWholeCar}});
    root.With("VFXOnCarHit", {{"prefab", effect("hit")}}).With("VFXOnCarDestruct", {});
    const Json::Object normalShake{{"shake", "race/abilities/settings/shake"}};
    root.With("CarCameraShakeController", {{"shakeSettingsByType", Json::Array{normalShake}}});
    if (_design.chassis == "traffic") return;
    TemplateObject trails("trails");
    // The second place is the first one mirrored, and the sign of x picks the name, so TrailPlace
    // must lie at a positive x for both names to occur.
    for (const Vec3& place : {TrailPlace(), MirrorInX().Point(TrailPlace())})
      trails.Add(TemplateObject(place.x > 0 ? "right" : "left")
                     .Set("template", "effects/cars/trail")
                     .Set("position", AsJson(place)));
    geometry.Add(trails.With("CarTrailsController", {}));
  }

  // Samples the body one bevel ahead of the tail, takes 80 percent of that width and moves the
  // point back to the tail. A corner at x 0.9 gives a trail at 0.72.
  Vec3 TrailPlace() const {
    const Vec3 corner = BodyShape(_design).Body(_design.Tail() + _design.body.bevel.x, 2);
    return {corner.x * 0.8f, corner.y, _design.Tail()};
  }

  // Effects hang on these. All face forwards.
  void AddLocators(TemplateObject& geometry) const {
    // A place off the centre line gets a mirrored twin of the same name: an exhaust at x 0.4 makes
    // two vfx_nitro nodes, at 0.4 and -0.4. A place at exactly 0 makes one, so that no effect is
    // doubled there.
    const auto add = [&](const char* name, const Vec3& place) {
      geometry.Add(TemplateObject(name).Set("position", AsJson(place)));
      if (place.x != 0) geometry.Add(TemplateObject(name).Set("position", AsJson(MirrorInX().Point(place))));
    };
    const Bounds bounds = _design.BodyBounds();
    for (const Vec3& exhaust : _design.exhausts) add("vfx_nitro", exhaust);
    add("vfx_shield", bounds.center);
    add("vfx_collect_nitro", bounds.center);
    add("vfx_trail_small", TrailPlace());
    add("vfx_trail_large", {0, TrailPlace().y, bounds.Min().z});
  }

  // These refer into the CarPath, which owns the design through its shared pointer, so the path
  // must outlive the writer.
  const CarPath& _car;
  const CarDesign& _design;
  const CarDesign::Skin& _skin;
};

struct MadeLooks {
  std::vector<std::string> paths;
};

std::optional<Json> MakeCarTemplate(std::string_view path) {
  const std::optional<CarPath> car = CarPath::Parse(path);
  if (!car || (!car->piece.empty() && car->piece != "look")) return {};
  // Noted under the path as it was asked for, because DestroyLooks loads the template by that same
  // path.
  if (car->piece == "look") WorldState<MadeLooks>().paths.emplace_back(path);
  return CarTemplateWriter(*car).Write();
}
[[maybe_unused]] const bool makesCarTemplates = Resources::AddTemplateMaker(&MakeCarTemplate);

// A look holds a megabyte of paint and meshes, and icons ask for that of every skin sooner or later. The templates that
// drive stay, because participants refer to them across scenes.
void DestroyLooks() {
  // The exchange leaves an empty list behind before the loop starts. Should a load in the loop
  // make a look anew, its path joins the new list instead of changing the one being walked.
  for (const std::string& path : std::exchange(WorldState<MadeLooks>().paths, {}))
    if (const Ref<SceneObject> made = Resources::LoadTemplate(path)) DestroyNow(*made);
}
[[maybe_unused]] const auto looksEndWithTheScene =
    LoadingSceneManager::onClearStaticResources.AddForever(&DestroyLooks);

}  // namespace

// The path of a driving car is completed with its skin: "cars/m" becomes "cars/m/7/look" if 7 is
// the base id of the first skin. A path that is no car's is loaded unchanged.
Ref<SceneObject> CarTemplates::LoadLook(std::string_view prefab) {
  const std::optional<CarPath> car = CarPath::Parse(prefab);
  return Resources::LoadTemplate(car ? car->OfSkin("look") : std::string(prefab));
}

bool CarTemplates::DressesCars() {
  return World::Current().GetSettings().drawing || WorldState<CarDressing>().dressesUndrawnCars;
}

void CarTemplates::DressUndrawnCars() { WorldState<CarDressing>().dressesUndrawnCars = true; }

}  // namespace zr
