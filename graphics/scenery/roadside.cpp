/*
 * Turns a track and a city plan into scene objects when the component is created. A builder, which
 * lives only for that moment, pairs the track's segments with their styles and makes the land from
 * them. Rows, fills and skyline then ask that land for room and height, and draw their choices
 * from one seeded random source, so the order of the steps decides both who gets the ground and
 * what it looks like. Things with a reach are sorted into chunks as they are added, and at the end
 * the tunnels choose which of these chunks to hide.
 */
#include "graphics/scenery/roadside.h"

#include <map>

#include "foundation/containers/lists.h"
#include "graphics/scenery/land.h"
#include "platform/core/format.h"
#include "platform/core/world_state.h"
#include "platform/drawing/device.h"
#include "platform/drawing/meshes/mesh.h"
#include "platform/drawing/renderer.h"
#include "platform/maths/random.h"
#include "platform/scene/world.h"
#include "race/track/road.h"
#include "race/track/track.h"
#include "rendering/visibility/chunk_visibility.h"

namespace zr {

template struct Registered<Roadside>;

namespace {

// Kept in the state of the world. OnCreated reads it once, so BuildAlsoUndrawn has to come before
// the scenery is created.
struct UndrawnScenery {
  bool isBuilt = false;
};

std::vector<StyledStreet> StyleStreets(const Track& track, const CityPlan& plan) {
  std::vector<StyledStreet> streets;
  for (const Track::Segment& segment : track.segments)
    streets.push_back({Road::FindSegment(segment.name), plan.WholeStyle(segment.style)});
  return streets;
}

// Whatever comes first gets the ground:
// 1. the landmarks with their clearings,
// 2. the rows along the streets,
// 3. the fills behind them,
// 4. the skyline.
class CityBuilder {
 public:
  CityBuilder(SceneObject& parent, const Road& road, const CityPlan& plan)
      : _parent(parent),
        _road(road),
        _track(*road.track),
        _plan(plan),
        _streets(StyleStreets(_track, plan)),
        _land(_streets, _track.waters) {}

  void Build() {
    // An addition brings only rows, fills and skyline. It skips the steps that take ground without
    // asking, and as it adds no zones it has no tunnels either.
    if (!_plan.isAddition) {
      ReplaceMaterials();
      AddLandAndWater();
      AddLandmarks();
      AddArch();
      // Portals take their ground here, before the first row looks for room.
      for (const StyledStreet& street : _streets) AddStructures(street);
    }
    for (const StyledStreet& street : _streets)
      for (const CityPlan::Row& row : street.style.rows) AddRow(street, row);
    // A fill covers the whole land and finds its streets by the name of their style. Three streets
    // of one style therefore need one pass; a second would plant the same grid again.
    std::vector<std::string> filled;
    for (const StyledStreet& street : _streets) {
      if (Contains(filled, street.style.name)) continue;
      filled.push_back(street.style.name);
      for (const CityPlan::Fill& fill : street.style.fills) AddFill(fill, street.style.name);
    }
    for (const CityPlan::Fill& fill : _plan.skyline) AddFill(fill, {});
    // Has to come last: a chunk is judged by all its children, and one that is added later would
    // be missed.
    for (const Tunnel& tunnel : _tunnels) HideWhatLiesBeside(tunnel);
  }

 private:
  static constexpr float standardWidth = 20;  // metres of road for which things across it are made

  static constexpr float landDetailSize = 50;  // metres

  // What was drawn from a stock. The mesh is null if the stock has none, so rows and fills check
  // it before they ask for a plot.
  struct Pick {
    std::shared_ptr<Mesh> mesh;
    Color color;
    float scale = 1;
  };
  // The street is a reference into the builder's list, which therefore must not change once
  // tunnels are noted.
  struct Tunnel {
    const StyledStreet& street;
    Ref<VisibilityExceptionVolume> volume;
  };

  template <class T>
  T OneOf(const std::vector<T>& choices) {
    // Relies on the integer range leaving out its upper end: three choices give the index 0, 1 or
    // 2. An empty list gives a default value and uses up no random number.
    return choices.empty() ? T()
                           : choices[static_cast<size_t>(_random.Range(0, static_cast<int>(choices.size())))];
  }

  // Braces evaluate their parts from left to right, so mesh, colour and size are drawn in the same
  // order with every compiler. As arguments of a function call they might not be, and one seed
  // would give different cities.
  Pick PickFrom(const CityPlan::Stock& stock) {
    return {OneOf(stock.meshes), OneOf(stock.colors), _random.Range(stock.smallest, stock.largest)};
  }

  // Needs a mesh. The centre of its bounds is turned and scaled too, because a model needn't stand
  // in the middle of its own origin. Extents of 5 by 8 at a scale of 2 give halves of 9.2 and
  // 15.2, with the overlap taken off on each side.
  static Land::Plot PlotOf(const Pick& pick, const Vec3& place, const Vec3& forward) {
    constexpr float overlap = 0.8f;  // metres; cornices may reach over the neighbour
    const Bounds& bounds = pick.mesh->LocalBounds();
    return {place + Quat::LookAlong(forward) * bounds.center * pick.scale, forward,
            Vec2{bounds.extents.x, bounds.extents.z} * pick.scale - Vec2{overlap, overlap}};
  }

  // All but landmarks is sorted into chunks, which spare the cameras from looking at each object. Small things and
  // those that show from afar have chunks of their own.
  SceneObject& ParentFor(const Vec3& place, float reach) {
    constexpr float side = 120, smallReach = 300;  // metres
    constexpr float farDistanceMult = 5;           // beyond the reach of the skyline
    // Land tiles, strips, portals' arch and landmarks are added without a reach and stay directly
    // below the parent.
    if (reach <= 0) return _parent;
    const bool isSmall = reach <= smallReach;
    // Rounding down rather than towards zero keeps the cells around the origin apart: x = 10 falls
    // into cell 0 and x = -10 into cell -1. The name is also the key, so small and far things of
    // one cell get different chunks.
    const std::string name = Format("{0} {1}{2},{3}", _parent.name, isSmall ? "" : "far ",
                                    std::floor(place.x / side), std::floor(place.z / side));
    Ref<SceneObject>& chunk = _chunks[name];
    if (!chunk) {
      chunk = SceneObject::Create(name, _parent);
      chunk->Add<ChunkVisibility>().distanceMult = isSmall ? 1 : farDistanceMult;
    }
    return *chunk;
  }

  // From inside a tunnel only what lies before its mouths can be seen. The chunks beside it are switched off, unless
  // they hold something on a road, such as its own lamps.
  void HideWhatLiesBeside(const Tunnel& tunnel) const {
    constexpr float margin = 40;  // metres from the mouths, where shadows may still reach out
    const StyledStreet::Section start = tunnel.street.At(0), end = tunnel.street.At(tunnel.street.Length());
    const auto isBeside = [&](const SceneObject* object) {
      // Only the distance along the road counts, however far to the side the place is. Beside a
      // straight tunnel of 200 metres, places between 40 and 160 metres qualify; one of 80 metres
      // or less hides nothing.
      const Vec3& place = object->Position();
      return Dot(place - start.middle, start.forward) > margin &&
             Dot(end.middle - place, end.forward) > margin && !_land.IsOnRoad(place, 0);
    };
    // A single child that fails the test keeps its whole chunk visible, since chunks are switched
    // as one.
    for (const auto& [name, chunk] : _chunks)
      if (std::ranges::all_of(chunk->Children(), isBeside))
        tunnel.volume->invisible.push_back(chunk->Get<ChunkVisibility>());
  }

  // Needs a mesh, whose path names the object. The reach picks the chunk and also limits how far
  // the renderer shows. The renderer is returned so that callers can change its shadow or scale.
  MeshRenderer& Add(const Pick& pick, const Vec3& place = {}, const Vec3& forward = Vec3::Forward(),
                    float reach = 0) {
    SceneObject& object = SceneObject::Create(pick.mesh->path, ParentFor(place, reach));
    object.SetPose(place, Quat::LookAlong(forward));
    object.SetLocalScale(Vec3::One() * pick.scale);
    MeshRenderer& renderer = object.Add<MeshRenderer>();
    renderer.mesh = pick.mesh;
    renderer.color = pick.color;
    renderer.farthest = reach;
    return renderer;
  }

  void AddAcross(const Pick& pick, const StyledStreet::Section& section, float heading, float reach) {
    // The new scale replaces the one that Add took from the pick. Only the width follows the road:
    // with a half width of 7 metres it is 2 * 7 / 20 = 0.7.
    Add(pick, section.middle, section.forward * heading, reach)
        .Object()
        .SetLocalScale({2 * section.HalfWidth() / standardWidth, 1, 1});
  }

  void ReplaceMaterials() const {
    for (const Ref<MeshRenderer>& renderer : _road.Object().GetAllInChildren<MeshRenderer>()) {
      // The list goes by the number of the section, so a section without a replacement still gets
      // a null entry. Without it the later materials would move to the wrong sections.
      renderer->materials.clear();
      for (const MeshSection& section : renderer->mesh->sections) {
        const auto* replacement = FindEntry(_plan.materials, &CityPlan::Replacement::name, section.material);
        renderer->materials.push_back(replacement ? replacement->material : nullptr);
      }
    }
  }

  // One sheet of water lies below all the land, and shows where that has holes.
  void AddLandAndWater() {
    for (const std::shared_ptr<Mesh>& tile : _land.BuildTiles()) {
      MeshRenderer& renderer = Add({tile});
      renderer.castsShadow = false;
      renderer.detailSize = landDetailSize;
    }
    if (_track.waters.empty() || !_plan.water) return;
    // Starts as a point on the first water, so that the box holds the waters and nothing else.
    Bounds bounds{{_track.waters.front().x, Land::waterLevel, _track.waters.front().y}, {}};
    for (const Rect& water : _track.waters)
      bounds.Include(Bounds::Between({water.x, Land::waterLevel, water.y},
                                     {water.Right(), Land::waterLevel, water.Top()}));
    SceneObject& sheet = *Copy(_plan.water, _parent);
    sheet.SetPosition(bounds.center);
    // All corners lie at water level, so the height of the box is zero. The added one keeps the
    // sheet from being scaled flat: waters of 200 by 80 metres give a scale of 200, 1, 80.
    sheet.SetLocalScale(bounds.extents * 2 + Vec3::Up());
  }

  void AddLandmarks() {
    for (const Track::Landmark& landmark : _track.landmarks) {
      const Pick pick{landmark.mesh, {}, landmark.scale};
      const Vec3 forward = Quat::Euler(0, landmark.yaw, 0) * Vec3::Forward();
      Add(pick, landmark.position, forward);
      Land::Plot plot = PlotOf(pick, landmark.position, forward);
      // The clearing widens the plot on all four sides. Take doesn't ask whether the ground is
      // free, so a landmark gets its place in any case.
      plot.half += Vec2{landmark.clearing, landmark.clearing};
      _land.Take(plot);
    }
  }

  void AddArch() {
    const auto last =
        std::ranges::find(_streets, Road::FindSegment(_track.finishSegment), &StyledStreet::segment);
    if (_plan.arch) AddAcross({_plan.arch}, last->At(_track.finishDistance), 1, 0);
  }

  void AddStructures(const StyledStreet& street) {
    constexpr float reach = 700;  // metres
    const CityPlan::Style& style = street.style;
    // The vertices are already positions in the world, so the mesh is added at the origin. Its
    // strips cast shadows only where the style has a portal.
    if (!style.strips.empty()) Add({street.BuildStrips(_land)}).castsShadow = style.portal != nullptr;
    const StyledStreet::Section start = street.At(0), end = street.At(street.Length());
    if (style.portal) {
      // The portal at the end is turned round, so that both show the same side to the outside.
      for (const auto& [section, heading] : {std::pair{start, 1.0f}, {end, -1.0f}}) {
        AddAcross({style.portal}, section, heading, reach);
        _land.Take(PlotOf({style.portal}, section.middle, section.forward * heading));
      }
    }
    if (style.zone) AddZone(street);
    if (_plan.arrowBoard && !style.portal) AddArrowBoards(street);
  }

  // A box along the line between the street's ends that holds all of it.
  void AddZone(const StyledStreet& street) {
    constexpr float step = 20, margin = 15;  // metres
    const Vec3 start = street.At(0).middle;
    const Quat heading = Quat::LookAlong(street.At(street.Length()).middle - start);
    Bounds box;
    // Counting down from the end makes sure that the far end is sampled whatever the length: 50
    // metres give 50, 30 and 10. The points are measured from the start, in a frame that looks at
    // the end.
    for (float at = street.Length(); at > 0; at -= step)
      box.Include(Inverse(heading) * (street.At(at).middle - start));
    SceneObject& holder = SceneObject::Create("zone", _parent);
    holder.SetPose(start + heading * box.center, heading);
    // Extents are halves, hence the doubling. The margin makes room for the road's width, as only
    // its middle was sampled; there is none lengthwise, so that the box doesn't reach out beyond
    // the ends.
    holder.SetLocalScale((box.extents + Vec3{margin, margin, 0}) * 2);
    const Ref<SceneObject> zone = Copy(street.style.zone, holder);
    // Only a zone with such a volume makes the street a tunnel for HideWhatLiesBeside.
    if (const auto volume = zone->Get<VisibilityExceptionVolume>()) _tunnels.push_back({street, volume});
  }

  // Where the road turns sharply within the next metres, on the side away from which it turns.
  void AddArrowBoards(const StyledStreet& street) {
    constexpr float spacing = 16, ahead = 18, fromEdge = 1.5f, reach = 250;  // metres
    constexpr float sharp = 12;                                              // degrees
    // Stops early enough that the look ahead stays on the street.
    for (float at = 0; at + ahead < street.Length(); at += spacing) {
      const StyledStreet::Section here = street.At(at);
      const float turn = SignedAngle(here.forward, street.At(at + ahead).forward, Vec3::Up());
      // A turn of 20 degrees puts the board 1.5 metres outside the left wall, one of -20 degrees
      // outside the right wall. The sign also mirrors the board below, so one mesh serves both
      // ways.
      const Vec3 place = here.Beside(-Sign(turn), {fromEdge, 0});
      if (std::fabs(turn) < sharp || _land.IsOnRoad(place, fromEdge / 2)) continue;
      Add({_plan.arrowBoard}, place, here.forward, reach).Object().SetLocalScale({Sign(turn), 1, 1});
    }
  }

  void AddRow(const StyledStreet& street, const CityPlan::Row& row) {
    using enum CityPlan::Sides;
    if (row.sides == Both || row.sides == Left) AddRowBeside(street, row, -1);
    if (row.sides == Both || row.sides == Right) AddRowBeside(street, row, 1);
    // Without a spacing the loop would never advance.
    if (row.sides != Across || row.spacing <= 0) return;
    for (float at = row.first; at < street.Length(); at += row.spacing) {
      const StyledStreet::Section section = street.At(at);
      // Points 2 metres outside both walls tell whether another road joins here; there the thing
      // is left out, as it would stand in the junction.
      if (!_land.IsOnBranchOf(street, std::array{section.Beside(-1, {2, 0}), section.Beside(1, {2, 0})}))
        AddAcross(PickFrom(row), section, 1, row.reach);
    }
  }

  void AddRowBeside(const StyledStreet& street, const CityPlan::Row& row, float side) {
    constexpr float retry = 3;  // metres to the next try where a house finds no room
    // Houses without a spacing stand wall to wall: one 12 metres wide that starts at 30 is centred
    // at 36, and the next starts at 42. If it finds no room, another pick is tried 3 metres on.
    for (float at = row.first; at < street.Length();) {
      const Pick pick = PickFrom(row);
      const float width =
          row.spacing > 0 || !pick.mesh ? 0 : 2 * pick.mesh->LocalBounds().extents.x * pick.scale;
      const StyledStreet::Section section = street.At(std::min(at + width / 2, street.Length()));
      const bool isLeftOut = _random.Value() > row.share;
      const bool isSettled = isLeftOut || TryToAdd(street, row, pick, section, side);
      // One left out by its share still uses up its width and leaves a gap. The lower limit
      // guarantees progress where there is no mesh or width, and also raises smaller spacings to 3
      // metres.
      at += std::max(row.spacing > 0 ? row.spacing : isSettled ? width : 0, retry);
    }
  }

  bool TryToAdd(const StyledStreet& street, const CityPlan::Row& row, const Pick& pick,
                const StyledStreet::Section& section, float side) {
    constexpr float houseMargin = 2;  // metres that a house keeps from every road
    Vec3 place = section.Beside(side, {row.offset, 0});
    const Vec3 outwards = section.right * side;
    // Furniture only has to keep off the roads and takes no ground, so houses may be placed as if
    // it weren't there. Anything else needs a mesh and a plot, which is taken as soon as the test
    // succeeds.
    if (row.isFurniture ? _land.IsOnRoad(place, row.offset / 2)
                        : !pick.mesh || !_land.TryToTake(PlotOf(pick, place, outwards), houseMargin))
      return false;
    // The section lies at the height of the road. Beside an elevated street houses go down to the
    // ground, while furniture stays up at the road.
    if (!row.isFurniture && street.style.isElevated) place.y = _land.HeightAt(place);
    if (row.object) Copy(row.object, ParentFor(place, row.reach))->SetPose(place, Quat::LookAlong(outwards));
    if (pick.mesh) Add(pick, place, outwards, row.reach);
    return true;
  }

  // An empty name stands for every style.
  void AddFill(const CityPlan::Fill& fill, const std::string& style) {
    constexpr float jitter = 0.25f, margin = 6;  // share of the spacing; metres from every road
    if (fill.meshes.empty() || fill.spacing <= 0) return;
    const Rect area = _land.Area();
    for (float x = area.x + fill.spacing; x < area.Right() - fill.spacing; x += fill.spacing) {
      for (float z = area.y + fill.spacing; z < area.Top() - fill.spacing; z += fill.spacing) {
        // With a spacing of 20 metres a place moves by up to 5 each way, so neighbours in the grid
        // stay at least 10 apart.
        Vec3 place = Vec3{x, 0, z} +
                     Vec3{_random.Range(-jitter, jitter), 0, _random.Range(-jitter, jitter)} * fill.spacing;
        const Land::Nearest nearest = _land.NearestStreet(place);
        // The share is drawn last, and only for places that pass the other tests. Changing a limit
        // therefore shifts the random numbers of everything that follows.
        if (nearest.distance < fill.nearest || nearest.distance > fill.farthest ||
            (!style.empty() && nearest.street->style.name != style) || _random.Value() > fill.share)
          continue;
        const Pick pick = PickFrom(fill);
        // One of four quarter turns.
        const Vec3 forward =
            Quat::Euler(0, 90 * static_cast<float>(_random.Range(0, 4)), 0) * Vec3::Forward();
        place.y = _land.HeightAt(place);
        if (pick.mesh && _land.TryToTake(PlotOf(pick, place, forward), margin))
          Add(pick, place, forward, fill.reach).castsShadow = false;
      }
    }
  }

  SceneObject& _parent;
  const Road& _road;
  const Track& _track;
  const CityPlan& _plan;
  // Has to stand before the land, which is made from it and whose answers point into it. Members
  // are initialised in the order of their declaration.
  std::vector<StyledStreet> _streets;
  Land _land;
  // The fixed seed makes the city repeatable. One more draw anywhere changes all later choices.
  Random _random{1};
  std::map<std::string, Ref<SceneObject>> _chunks;  // by name
  std::vector<Tunnel> _tunnels;
};

}  // namespace

void Roadside::BuildAlsoUndrawn() { WorldState<UndrawnScenery>().isBuilt = true; }

void Roadside::OnCreated() {
  if (!Device::IsOpen() && !WorldState<UndrawnScenery>().isBuilt) return;
  const Ref<Road> road = World::Current().FindAny<Road>();
  // The builder and its land are gone after this statement; what stays are the objects in the
  // scene.
  if (plan && road && road->track) CityBuilder(Object(), *road, *plan).Build();
}

void Roadside::Describe(FieldTable& table) {
  table.Priority(10);  // after the road has been made
  table.Field("plan", &Roadside::plan);
}

}  // namespace zr
