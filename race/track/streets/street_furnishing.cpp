#include "race/track/streets/street_furnishing.h"

#include <algorithm>
#include <array>

namespace zr {
namespace {

constexpr float flight = 110;  // metres from a ramp's foot in which cars may be in the air
// The road is divided before a fork, from so many metres before a stretch's end.
constexpr float dividerSpacing = 10, divided = LaidStreet::forkApproach + 5;

// The part of one segment that the race passes. Places on it are shares of that part.
struct Stretch {
  Track& track;
  std::string segment;
  float from, to;           // metres
  float wayAroundSide = 0;  // where that way runs in the last metres before a fork; 0: there is none

  float At(float share) const { return Lerp(from, to, share); }
  float Length() const { return to - from; }
  // Whoever steers for something in the middle right before a fork would drive into its nose.
  float ClearOfNose(float side, float distance) const {
    return wayAroundSide != 0 && distance > to - (divided + 10) ? wayAroundSide : side;
  }

  // A row is moved back, or left out, when it would reach beyond the end.
  void Add(const char* group, std::string path, float distance, float side = 0, int count = 1,
           float spacing = 0) const {
    distance = std::min(distance, to - spacing * static_cast<float>(count - 1));
    if (distance >= from)
      track.objects.push_back({group, std::move(path), segment, distance, side, count, spacing});
  }
};

void AddGates(const Stretch& stretch, float side, float jump) {
  constexpr float spacing = 85;  // metres
  const int count = std::max(RoundToInt(stretch.Length() / spacing), 1);
  for (int i = 0; i < count; ++i) {
    const float distance = stretch.At((static_cast<float>(i) + 0.5f) / static_cast<float>(count));
    const bool isInFlight = jump > 0 && distance > jump - 5 && distance < jump + flight;
    if (!isInFlight)
      stretch.Add("gates", "track/gates/gate", distance, stretch.ClearOfNose(i % 2 ? 0 : side, distance));
  }
}

void AddJump(const Stretch& stretch, const Track::Street& street) {
  const float distance = street.jump;
  const Track::Ramp& ramp = stretch.track.ramps.emplace_back(
      Track::Ramp{.segment = stretch.segment, .distance = distance, .width = 9, .trick = street.trick});
  stretch.Add("pickups", "race/pickups/coin", distance - 26, 0, 4, 7);
  stretch.Add("zones", "track/zones/big_jump", distance + ramp.length);
  stretch.Add("zones", "track/zones/auto_steering", distance + flight - 20);
  stretch.Add("tasks", "track/tasks/jump", std::max(distance - 60, stretch.from));
}

// The way across has the treasures. The way around has what makes up for some of its length: a push, and a full load of
// nitro for those who keep to the outside.
void AddFork(const Stretch& before, const LaidStreet& laid) {
  before.Add("zones", "track/zones/fork_divider", before.to - divided, laid.noseSide,
             ToInt(LaidStreet::forkApproach / dividerSpacing) + 1, dividerSpacing);
  before.Add("zones", "track/zones/fork_nose", before.to - 12, laid.noseSide);
  const Stretch bend{before.track, laid.bend.segment, 0, laid.bend.length};
  bend.Add("pickups", "race/pickups/nitro", bend.At(0.2f));
  bend.Add("pickups", "race/pickups/triple_nitro", bend.At(0.5f), -4.5f * laid.inside);
  bend.Add("pickups", "race/pickups/speed_up_zone", bend.At(0.75f));
  AddGates(bend, 2 * laid.inside, 0);
  const Stretch cut{before.track, laid.cut.segment, 0, laid.cut.length};
  if (laid.street->shortCutSurface != RoadSurfaceType::Street)
    cut.Add("zones", "track/billboards/slow_ground", 4);
  cut.Add("pickups", "race/pickups/coin", cut.At(0.25f), 0, 6, 7);
  cut.Add("pickups", "race/pickups/shield", cut.At(0.8f));
  cut.Add("gates", "track/gates/gold", cut.At(0.5f));
  if (std::ranges::count(before.track.objects, "track/hidden_object", &Track::Object::templatePath) > 0)
    return;
  cut.Add("goals", "track/hidden_object", cut.At(0.65f), 2.5f);
  cut.Add("challenges", "track/challenges/route", cut.At(0.3f));
}

// `number` counts the streets; sides and kinds take turns by it.
void AddPickUpsAndProps(const Stretch& stretch, const LaidStreet& laid, size_t number) {
  constexpr float longStraight = 230;  // metres
  constexpr std::array props{"hydrant", "sign", "pot"};
  const float side = number % 2 ? 1.0f : -1.0f, edge = laid.street->width / 2 - 1.3f;
  stretch.Add("pickups", "race/pickups/coin", stretch.At(0.15f), 3 * side, 5, 7);
  stretch.Add("pickups", number % 4 == 2 ? "race/pickups/shield" : "race/pickups/nitro", stretch.At(0.55f),
              -3 * side);
  if (laid.length > laid.straight)
    stretch.Add("pickups", "race/pickups/coin", laid.straight + 15, 3.5f * laid.inside, 6, 7);
  if (laid.straight > longStraight) {
    stretch.Add("pickups", "race/pickups/nitro", stretch.At(0.55f), 3 * side);
    if (laid.street->jump <= 0) stretch.Add("zones", "track/zones/speed_up", stretch.At(0.3f), -4 * side);
  }
  stretch.Add("props", "race/props/cone", stretch.At(0.4f), side * (edge - 0.5f), 5, 6);
  stretch.Add("props", std::string("race/props/") + props[number % props.size()], stretch.At(0.25f),
              -side * edge, 2, 35);
  // What the side task is about comes right behind its ring.
  constexpr std::array tasks{"unharmed", "signs", "smash", "hydrants", "unharmed", "pots"};
  stretch.Add("tasks", std::string("track/tasks/") + tasks[number % tasks.size()], stretch.At(0.1f),
              -3 * side);
}

}  // namespace

void FurnishStreets(Track& track, std::span<const LaidStreet> streets) {
  constexpr float gridClearance = 20, margin = 5;  // metres
  std::vector<Stretch> stretches;
  for (const LaidStreet& laid : streets)
    stretches.push_back({track, laid.street->name, margin, laid.length - margin});
  stretches.front().from = track.startDistance + gridClearance;
  stretches.back().to = track.finishDistance - margin;

  for (size_t i = 0; i < streets.size(); ++i) {
    const LaidStreet& laid = streets[i];
    if (!laid.cut.segment.empty())
      stretches[i].wayAroundSide = laid.noseSide - laid.inside * (laid.street->width + Track::noseWidth) / 2;
    AddPickUpsAndProps(stretches[i], laid, i);
    AddGates(stretches[i], 2.5f * laid.inside, laid.street->jump);
    if (laid.street->jump > 0) AddJump(stretches[i], *laid.street);
    if (!laid.cut.segment.empty()) AddFork(stretches[i], laid);
    if (const float distance = stretches[i].At(0.85f); i % 2)
      stretches[i].Add("checkpoints", "track/goal_volume", distance,
                       stretches[i].ClearOfNose(2.5f * laid.inside, distance));
  }

  for (const Stretch* stretch : {&stretches[streets.size() / 3], &stretches[streets.size() * 2 / 3]})
    stretch->Add("laps", "track/lap_marker", stretch->from);
  stretches.back().Add("laps", "track/lap_marker", stretches.back().to);
  for (const char* name : {"jumps", "takedowns", "damage", "traps", "lead"})
    track.objects.push_back(
        {"challenges", std::string("track/challenges/") + name, track.startSegment, track.startDistance});
  const Stretch& longest = *std::ranges::max_element(stretches, {}, &Stretch::Length);
  longest.Add("challenges", "track/challenges/speed", longest.At(0.6f));
  longest.Add("challenges", "track/challenges/points", longest.At(0.65f));
  stretches.front().Add("tasks", "track/tasks/distance", stretches.front().At(0.5f), -4);
  stretches.front().Add("tasks", "track/tasks/coins", stretches.front().At(0.5f), 4);
}

}  // namespace zr
