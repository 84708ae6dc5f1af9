#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "platform/maths/maths.h"
#include "platform/scene/object.h"

namespace zr {

class Mesh;

// Dresses the land along a track when a race scene loads: houses and trees wherever there is room, arrow boards on the
// outer side of bends, street lamps, an arch over the finish line. The same track always looks the same. The objects are
// sorted into chunks by their place; a DynamicGeometryParent on the same object has them instanced.
class Roadside : public Component {
 public:
  struct Kind {
    std::vector<std::shared_ptr<Mesh>> meshes;  // one of them at each place, its foot at height 0
    std::vector<Color> colors;
    float spacing = 20;                  // metres between two places
    float share = 1;                     // of the places that are taken, 0..1
    float nearest = 10, farthest = 100;  // metres from the road's edge
    float smallest = 1, largest = 1;     // scale
    float tallest = 1;                   // further scale of the height
    float distanceMult = 1;              // of their chunks
    static void Describe(FieldTable& table);
  };

  std::vector<Kind> kinds;
  std::shared_ptr<Mesh> arrowBoard;  // points to its right
  std::shared_ptr<Mesh> arch;        // 20 m wide
  Ref<SceneObject> streetLamp;       // a template; its arm reaches to the right

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  struct RoadPoint {
    Vec3 position, forward;
    float halfWidth;
  };
  void FindRoad();
  void PlaceKind(const Kind& kind, int seed);
  void PlaceArrowBoards();
  void PlaceArch();
  void PlaceStreetLamps();
  SceneObject& ChunkAt(const Vec3& place, float distanceMult = 1);
  static SceneObject& AddObject(SceneObject& chunk, const char* name, const std::shared_ptr<Mesh>& mesh,
                                const Color& color);

  std::vector<RoadPoint> _road;                     // one every 6 m of each segment
  std::map<std::string, Ref<SceneObject>> _chunks;  // by name
};

}  // namespace zr
