#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/content/resources.h"

namespace zr {

class Material;
class Mesh;

// What a city builds along the streets of any route: content/cities/<city>/plan.json, explained in
// content/cities/README.md. Each segment of a track names one of its styles.
class CityPlan : public Asset {
 public:
  enum class Sides { Both, Left, Right, Across };

  // A cross-section that is drawn out along both edges of the road: a pavement, a parapet, the lining of a tunnel.
  struct Strip {
    std::string material;
    Color color;
    std::vector<Vec2>
        points;          // metres outwards from the edge, and upwards; its front is on the left of this way
    bool spans = false;  // a ceiling joins the first point with its twin on the other side
    static void Describe(FieldTable& table);
  };
  // Things that are picked at random. Their front looks towards -z, and their foot is at height 0.
  struct Stock {
    std::vector<std::shared_ptr<Mesh>> meshes;
    std::vector<Color> colors;
    float smallest = 1, largest = 1;  // scale
    float share = 1;                  // of the places that are taken, 0..1
    float spacing = 0;                // metres from one place to the next; in a row, 0 is wall to wall
    float reach = 500;                // metres from the camera up to which they are drawn
    static void Describe(FieldTable& table);
  };
  // Stands along the road and faces it. Across the road it faces the traffic, and 20 m of it are the road's width.
  struct Row : Stock {
    Ref<SceneObject> object;  // a template in place of the meshes
    Sides sides = Sides::Both;
    float offset = 0;          // metres from the road's edge
    float first = 0;           // metres along the segment
    bool isFurniture = false;  // stands at the road's height, also over water, and takes up no room
    static void Describe(FieldTable& table);
  };
  // Covers the land at some distance from the road, wherever there is room.
  struct Fill : Stock {
    float nearest = 30, farthest = 200;  // metres from the road's edge
    static void Describe(FieldTable& table);
  };
  struct Style {
    std::string name;
    std::vector<std::string> with;  // styles whose strips, rows and fills it has too
    std::vector<Strip> strips;
    std::vector<Row> rows;
    std::vector<Fill> fills;
    Color ground{0.55f, 0.55f, 0.56f};  // of the land around it
    bool isElevated = false;            // the land stays below instead of rising to it
    std::shared_ptr<Mesh> portal;       // of a tunnel; stands across both ends and looks outwards
    Ref<SceneObject> zone;              // a template of unit size, stretched over the segment
    static void Describe(FieldTable& table);
  };
  struct Replacement {
    std::string name;  // of a material of the road's meshes
    std::shared_ptr<Material> material;
    static void Describe(FieldTable& table);
  };

  std::shared_ptr<CityPlan> base;  // has the styles that this one lacks
  std::vector<Style> styles;
  std::vector<Fill> skyline;  // whatever the style of the nearest street
  std::vector<Replacement> materials;
  Ref<SceneObject> water;            // a template, 1 m square
  std::shared_ptr<Mesh> arrowBoard;  // points to its right
  std::shared_ptr<Mesh> arch;        // stands across the finish line
  bool isAddition = false;           // only adds rows to a city that another plan has built

  // With everything that it takes from other styles. An unknown name gives an empty style, which is an error unless
  // the plan is an addition.
  Style WholeStyle(const std::string& name) const;

  static void Describe(FieldTable& table);

 private:
  const Style* FindStyle(const std::string& name) const;
};

}  // namespace zr
