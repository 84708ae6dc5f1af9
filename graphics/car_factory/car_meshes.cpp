/*
 * Turns a design into meshes for the body, lamps and windows. Each surface is a function of two
 * parameters, which AddSheet samples at chosen steps, and the paint layout then gives the new
 * piece its surface and view. ShellMaker gathers the right half this way, and CarMeshes::Build
 * mirrors it before anything else is fitted. Coarse detail takes fewer steps and also leaves out
 * linings, the cockpit and arch lips in the body's paint.
 */
#include "graphics/car_factory/car_meshes.h"

#include <algorithm>

#include "graphics/car_factory/body_shape.h"
#include "graphics/car_factory/part_fitter.h"
#include "graphics/car_look/car_visual_damage.h"

namespace zr {

namespace {

// Builds the right half of a bare body and its cabin.
class ShellMaker {
 public:
  ShellMaker(const CarDesign& design, const PaintMapLayout& layout, MeshDetail detail)
      : _design(design), _shape(design), _layout(layout), _isFine(detail == MeshDetail::Fine) {}

  // Panels and underside get the same stations, so that their rings meet along the lower edge of
  // the side. The result is moved out, so one maker builds only once.
  CarMeshes Build() {
    const std::vector<float> stations = Stations();
    AddPanels(stations);
    AddUnderside(stations);
    for (const CarDesign::Axle* axle : {&_design.rear, &_design.front})
      if (_shape.Covers(*axle) && (_isFine || _design.body.arches != CarSurface::Paint)) AddArchLip(*axle);
    AddCabin();
    return std::move(_half);
  }

 private:
  std::vector<float> Steps(float first, float last, int fine, int coarse) const {
    return EvenSteps(first, last, _isFine ? fine : coarse);
  }
  std::vector<float> ArchAngles() const { return Steps(0, pi, 10, 4); }

  // The first value of `second` must repeat the last of `first`, and is dropped; `second` must not
  // be empty.
  static std::vector<float> Joined(std::vector<float> first, const std::vector<float>& second) {
    first.insert(first.end(), second.begin() + 1, second.end());
    return first;
  }

  // Where the body is cut across: evenly, but closer round the arches and the bevels.
  std::vector<float> Stations() const {
    constexpr float wall = 0.003f;  // metres between the last station in an arch and the first beside it
    const float tail = _shape.BevelStart(false), nose = _shape.BevelStart(true);
    // With 4.3 m between the bevels this makes 15 fine steps or 6 coarse ones.
    std::vector<float> stations = EvenSteps(tail, nose, ToInt((nose - tail) / (_isFine ? 0.28f : 0.7f)));
    for (const CarDesign::Axle* axle : {&_design.rear, &_design.front}) {
      if (!_shape.Covers(*axle)) continue;
      const float radius = BodyShape::ArchRadius(*axle);
      // Even stations in or close to the arch go first, or they would leave slivers beside the
      // ones added next.
      std::erase_if(stations, [&](float z) { return std::fabs(z - axle->z) < radius + 0.05f; });
      // The cosine crowds stations towards the arch's ends, where its edge is steepest. For a
      // radius of 0.445 and steps of 18 degrees, the outermost gap is about 2 cm and the one
      // beside the axle about 14 cm.
      for (const float angle : ArchAngles()) stations.push_back(axle->z + radius * std::cos(angle));
      stations.insert(stations.end(), {axle->z - radius - wall, axle->z + radius + wall});
    }
    for (const bool isNose : {false, true})
      for (const float along : Steps(_shape.BevelStart(isNose), _shape.FaceStart(isNose), 3, 1))
        stations.push_back(along);
    // Stations come from several sources, and those of the tail's bevel run backwards. Sorting
    // puts them in order and brings equal ones together, such as the bevel's start, which is added
    // twice; unique removes only neighbours.
    std::ranges::sort(stations);
    stations.erase(std::ranges::unique(stations).begin(), stations.end());
    return stations;
  }

  // The shoulder parts what is painted from above from what is painted from the side. The end faces count as top, so that
  // stripes run down over them.
  void AddPanels(const std::vector<float>& stations) {
    // The seam is halfway round the shoulder. Top and side each get their own vertices there, so
    // they can lie in different places of the paint map. The faces stop just short of their middle
    // at 1, where the rings close up.
    constexpr float seam = 1.5f, middle = 0.995f;
    const Sheet body = std::bind_front(&BodyShape::Body, &_shape);
    const std::vector<float> top = Joined(Steps(0, 1, 4, 2), Steps(1, seam, 2, 1));
    const std::vector<float> side = Joined(Steps(seam, 2, 2, 1), Steps(2, 3, 4, 1));
    _layout.Apply(AddSheet(_half.body, body, stations, top), CarSurface::Paint);
    _layout.Apply(AddSheet(_half.body, body, stations, side, std::bind_front(&BodyShape::ArchLimit, &_shape)),
                  CarSurface::Paint, DecalView::RIGHT);
    const float tail = _shape.FaceStart(false), nose = _shape.FaceStart(true);
    for (const std::vector<float>& rings :
         {Steps(tail - middle, tail, 2, 1), Steps(nose, nose + middle, 2, 1)})
      _layout.Apply(AddSheet(_half.body, body, rings, Joined(Joined(top, side), {3, 4})), CarSurface::Paint);
  }

  // From the lower edge of the side inwards, which makes the wheel wells, then down and to the middle.
  void AddUnderside(const std::vector<float>& stations) {
    // `across` walks from the side's edge to the well's ceiling, down its inner wall and along the
    // floor to the middle. The front axle is assumed to lie at positive z and the rear one not.
    const Sheet underside = [this](float along, float across) {
      const CarDesign::Axle& axle = along > 0 ? _design.front : _design.rear;
      const Vec3 edge = _shape.Body(along, _shape.ArchLimit(along)), sill = _shape.Body(along, 3);
      // The inner wall stands 3 cm inside the tyre: 0.58 for an outer of 0.95 and a width of 0.34.
      // The ceiling stays 3 cm under the deck, so that the well does not break through it.
      const float inner = std::min(axle.outer - axle.width - 0.03f, edge.x);
      const float ceiling = std::min(edge.y, _shape.DeckHeight(inner, along) - 0.03f);
      const Vec3 points[] = {edge, {inner, ceiling, edge.z}, {inner, sill.y, sill.z}, _shape.Body(along, 4)};
      return AlongPoints(points, across);
    };
    _layout.Apply(AddSheet(_half.body, underside, stations, {0, 1, 2, 3}), CarSurface::Dark);
  }

  void AddArchLip(const CarDesign::Axle& axle) {
    const float width = _design.body.arches == CarSurface::Paint ? 0.05f : 0.085f;
    // Both ends have a negative x, which sinks them behind the body's side so that no open edge
    // shows.
    const Vec2 profile[] = {{-0.035f, width},
                            {0.028f, width * 0.6f},
                            {0.03f, 0},
                            {-0.03f, -0.008f}};  // outwards, and from the arch
    // Between 0 and pi `angle` is in radians. Beyond that z stays put and the excess counts as
    // metres downwards, so -0.16 lies 16 cm below the axle's height.
    const Sheet lip = [&](float angle, float across) {
      const Vec2 offset = AlongPoints(profile, across);
      const float radius = BodyShape::ArchRadius(axle) + offset.y, within = Clamp(angle, 0, pi);
      const float z = axle.z - radius * std::cos(within);
      const float y =
          axle.radius + radius * std::sin(within) - std::fabs(angle - within);  // straight on to the sill
      return Vec3{_shape.SideX(z, y) + offset.x, y, z};
    };
    // The legs stop 4 cm above the sill: a radius of 0.4 over a sill at 0.2 gives 0.16. The
    // minimum of 1 cm keeps the angles ascending.
    const float leg = std::max(axle.radius - _shape.Body(axle.z, 3).y - 0.04f, 0.01f);
    const std::vector<float> angles = Joined(Joined({-leg, 0}, ArchAngles()), {pi, pi + leg});
    _layout.Apply(AddSheet(_half.body, lip, angles, {0, 1, 2, 3}), _design.body.arches, DecalView::RIGHT);
  }

  void AddCabin() {
    constexpr float sill = 0.14f, middle = 2.995f, postWidth = 0.03f, closedFrom = 0.4f;
    const CarDesign::Cabin& cabin = _design.cabin;
    const Sheet shape = std::bind_front(&BodyShape::Cabin, &_shape);
    const std::vector<float> wall = Steps(sill, 1, 2, 1),
                             roof = Joined(Steps(1, 2, 3, 1), Steps(2, middle, 2, 1));
    std::vector<float> around{0};
    // Each wall starts where the last one ended, so calls must go by rising `end`. `around`
    // gathers all their columns, and the roof and the carpet reuse them to meet the walls without
    // gaps. A canopy ignores the pillar and stays glass.
    const auto addWall = [&](float end, int steps,
                             std::optional<CarSurface> pillar) {  // of glass without a surface
      const std::vector<float> span = Steps(around.back(), end, steps, 1);
      around = Joined(around, span);
      if (pillar && !cabin.canopy) {
        AddLined(shape, span, Joined({0, sill}, wall), *pillar, DecalView::RIGHT);
        return;
      }
      _layout.Apply(AddSheet(_half.body, shape, span, {0, sill}), CarSurface::Trim);
      AddSheet(_half.windows, shape, span, wall);
    };
    addWall(1, 3, {});
    addWall(2, 3, cabin.paint);
    // Shares count back from the side's rear end at 3, so a post of 0.5 spans 2.47 to 2.53. It
    // must exceed the panel by more than 0.03, or the next wall would run backwards.
    if (cabin.post > 0) {
      addWall(3 - cabin.post - postWidth, 2, {});
      addWall(3 - cabin.post + postWidth, 1, CarSurface::Trim);
    }
    addWall(3 - cabin.panel, 3, {});
    addWall(3, 1, cabin.paint);
    addWall(4, 3, cabin.paint);
    addWall(5, 3, cabin.panel < closedFrom ? std::nullopt : std::optional(cabin.paint));
    if (cabin.canopy)
      AddSheet(_half.windows, shape, around, roof);
    else
      AddLined(shape, around, roof, cabin.paint, DecalView::TOP);

    // Shrinks the cabin's outline towards its centre, then takes the height from the deck, 2 cm
    // above it, so that the carpet follows its curve without sinking in.
    const Sheet carpet = [&](float at, float inwards) {
      Vec3 point =
          LerpUnclamped(_shape.Cabin(at, sill), Vec3{0, 0, (cabin.base.x + cabin.base.y) / 2}, inwards);
      point.y = _shape.DeckHeight(point.x, point.z) + 0.02f;
      return point;
    };
    _layout.Apply(AddSheet(_half.body, carpet, around, Steps(0, 0.98f, 2, 1)), CarSurface::Dark);
  }

  // With a dark inside, which shows through the windows.
  void AddLined(const Sheet& shape, const std::vector<float>& around, const std::vector<float>& up,
                CarSurface surface, DecalView view) {
    _layout.Apply(AddSheet(_half.body, shape, around, up), surface, view);
    if (!_isFine) return;
    // Swapping the two parameters turns the triangles over, so that they face inwards. Only the
    // first and last step of `up` are used, which makes the lining flat between them.
    const Sheet inside = [&](float v, float u) { return shape(u, v) - Vec3::Up() * 0.01f; };
    _layout.Apply(AddSheet(_half.body, inside, {up.front(), up.back()}, around), CarSurface::Dark);
  }

  const CarDesign& _design;
  const BodyShape _shape;
  const PaintMapLayout& _layout;
  const bool _isFine;
  CarMeshes _half;
};

// Seats and a driver, as high as the cabin allows.
CarPart CockpitOf(const CarDesign& design) {
  constexpr float narrowestForTwo = 0.49f;  // half the roof
  const CarDesign::Cabin& cabin = design.cabin;
  // The seats stand under the roof's middle, but at most 0.5 m behind its front end: a roof from
  // -1.2 to 0.4 puts them at -0.1, not -0.4.
  const float z = std::max((cabin.roof.x + cabin.roof.y) / 2, cabin.roof.y - 0.5f),
              deck = BodyShape(design).DeckHeight(0, z);
  const float room = std::min((cabin.height.x + cabin.height.y) / 2 - deck, 0.6f);
  CarPart cockpit;
  cockpit.name = cabin.canopy || cabin.width.y < narrowestForTwo ? "single_seat" : "two_seats";
  cockpit.at = {0, deck, z};
  cockpit.size = Vec3::One() * room;
  return cockpit;
}

}  // namespace

// 1. The right half of the shell is built, and mirrored.
// 2. The parts are fitted onto it.
// 3. The body's vertices learn where they lie in the grid of dents.
CarMeshes CarMeshes::Build(const CarDesign& design, MeshDetail detail) {
  const PaintMapLayout layout(design);
  CarMeshes meshes = ShellMaker(design, layout, detail).Build();
  // AddPosed appends to the mesh it would be reading, hence the copy. This must come before the
  // parts are fitted, or they would be mirrored as well.
  for (Vertex& vertex : AddPosed(meshes.body, Mesh(meshes.body), MirrorInX()))
    vertex.uv = layout.MirroredPlace(vertex.uv);
  AddPosed(meshes.windows, Mesh(meshes.windows), MirrorInX());

  PartFitter fitter(meshes, layout, detail);
  for (const CarPart& part : design.parts) fitter.Fit(part);
  if (detail == MeshDetail::Fine) fitter.Fit(CockpitOf(design));

  Mesh* const dented[] = {&meshes.body, &meshes.lamps, &meshes.windows};
  // Runs once all vertices are in place, since any added later would miss the dents' data.
  CarVisualDamage::ProcessGeometry(dented);
  for (Mesh* mesh : dented) mesh->Changed();
  return meshes;
}

}  // namespace zr
