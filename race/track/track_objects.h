#pragma once

#include <string>
#include <vector>

#include "platform/scene/object.h"

namespace zr {

class Track;

// Makes one group of the objects that the track file lists, below its own object, whose name is the group's. They are
// copies of templates that stand on the road and look along it. Races keep or remove whole groups.
class TrackObjects : public Component {
 public:
  void OnCreated() override;  // throws TrackError when an object lies beside its segment

 protected:
  struct Placed {
    Ref<SceneObject> object;
    std::string segment;
    float distance = 0;  // metres from the segment's start
  };

  // For groups whose objects refer to each other. They stand in their places, in the file's order, and none has had a
  // hook yet.
  virtual void Connect(const Track&, const std::vector<Placed>&) {}
};

}  // namespace zr
