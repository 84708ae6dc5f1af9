/*
 * Copies the templates of the track objects whose group matches this object's name, sets them
 * along the road and connects them before they become active.
 */
#include "race/track/track_objects.h"

#include "platform/content/resources.h"
#include "race/track/road.h"
#include "race/track/track.h"
#include "race/track/track_places.h"

namespace zr {

void TrackObjects::OnCreated() {
  const Track& track = *Road::Instance()->track;
  SceneObject& parent = SceneObject::Create("objects", Object());
  // Keeps the copies inactive until Connect has run.
  parent.SetActive(false);
  std::vector<Placed> objects;
  for (const Track::Object& line : track.objects) {
    if (line.group != Name()) continue;
    for (int i = 0; i < line.count; ++i) {
      // A distance of 100 with spacing 5 gives 100, 105, 110.
      const float distance = line.distance + line.spacing * static_cast<float>(i);
      const TrackPlaces::Place place = TrackPlaces::On(line.templatePath, line.segment, distance, line.side);
      const Ref<SceneObject> object = Copy(Resources::LoadTemplate(line.templatePath), parent);
      // The template's own offset and turn are kept, relative to the road.
      object->SetPose(place.position + place.rotation * object->LocalPosition(),
                      place.rotation * object->LocalRotation());
      objects.push_back({object, line.segment, distance});
    }
  }
  Connect(track, objects);
  parent.SetActive(true);
}

template struct Registered<TrackObjects>;

}  // namespace zr
