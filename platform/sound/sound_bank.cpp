/*
 * Ties the keys of the sound files to the members that hold their values. Each Describe adds the
 * fields of its type to the table it is given, and the types nest: a bank holds events, which hold
 * layers with curves, while a project holds buses and parameters.
 */
#include "platform/sound/sound_bank.h"

namespace zr {

void ParameterCurve::Describe(FieldTable& table) {
  table.Field("parameter", &ParameterCurve::parameter).Field("curve", &ParameterCurve::curve);
}

void SoundLayer::Describe(FieldTable& table) {
  table.Field("sounds", &SoundLayer::sounds).Field("loop", &SoundLayer::loop);
  table.Field("volume", &SoundLayer::volume).Field("pitch", &SoundLayer::pitch);
  table.Field("volumeBy", &SoundLayer::volumeBy).Field("pitchBy", &SoundLayer::pitchBy);
  table.Field("switchGroup", &SoundLayer::switchGroup).Field("switchValue", &SoundLayer::switchValue);
}

void SoundDefinition::Describe(FieldTable& table) {
  // Puts the inherited fields into the same table, so an event states its first voice beside its
  // names, and only further voices go into `layers`.
  SoundLayer::Describe(table);
  table.Field("names", &SoundDefinition::names).Field("placedNames", &SoundDefinition::placedNames);
  table.Field("triggers", &SoundDefinition::triggers).Field("bus", &SoundDefinition::bus);
  table.Field("layers", &SoundDefinition::layers).Field("range", &SoundDefinition::range);
  table.Field("doppler", &SoundDefinition::doppler).Field("pitchSpread", &SoundDefinition::pitchSpread);
  table.Field("fadeIn", &SoundDefinition::fadeIn).Field("fadeOut", &SoundDefinition::fadeOut);
}

void SoundBank::Describe(FieldTable& table) { table.Field("events", &SoundBank::events); }
// Explicit instantiation creates the template's members here, although nothing in this file uses
// them.
template struct Registered<SoundBank>;

void SoundBus::Describe(FieldTable& table) {
  table.Field("name", &SoundBus::name).Field("parent", &SoundBus::parent).Field("volume", &SoundBus::volume);
  table.Field("volumeBy", &SoundBus::volumeBy).Field("pitchBy", &SoundBus::pitchBy);
}

void SoundParameter::Describe(FieldTable& table) {
  table.Field("name", &SoundParameter::name).Field("value", &SoundParameter::value);
}

void SoundProject::Describe(FieldTable& table) {
  table.Field("sourceBus", &SoundProject::sourceBus);
  table.Field("buses", &SoundProject::buses).Field("defaults", &SoundProject::defaults);
}
template struct Registered<SoundProject>;

}  // namespace zr
