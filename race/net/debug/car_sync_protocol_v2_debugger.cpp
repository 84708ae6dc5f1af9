/*
 * Records car states and inputs by tick, so that client, server and resimulated versions of the
 * same moment can be compared. States arrive through the Set functions, through LogDebugState on
 * each simulation step, or from the other end in a debug packet, and all of them end up in
 * SetStateData under a name that tells their source. Inputs are attached to the frames separately.
 * The remaining functions pick a frame for display, by the shared index, by tick or by a change of
 * input.
 */
#include "race/net/debug/car_sync_protocol_v2_debugger.h"

#include <algorithm>

#include "platform/core/log.h"
#include "race/car/controller/car_controller.h"
#include "race/net/packets/debug_packets.h"
#include "race/net/u_network.h"

namespace zr {

namespace {

// Shared through WorldState rather than kept in a debugger, as the static setters have no car at
// hand. -1 means unset throughout.
struct DebuggerSettings {
  int debuggerIndex = -1;
  int simulationTickStart = -1, simulationTickCurrent = -1;
  int logTick = -1;
};

DebuggerSettings& Debugging() { return WorldState<DebuggerSettings>(); }

void SendDebugState(const CarState& state, int tick, const std::string& id) {
  UDebugServerStatePacket::Send(state, tick, id, -1);
}

}  // namespace

void UDebugServerStatePacket::ApplyForCar(Ref<CarController> car) const {
  // A car that is gone or has no debugger simply drops the state.
  if (const auto debugger = car ? car->Get<CarSyncProtocolV2Debugger>() : nullptr)
    debugger->SetStateData(state.tick, state, id);
}

int& CarSyncProtocolV2Debugger::DebuggerIndex() { return Debugging().debuggerIndex; }

std::string CarSyncProtocolV2Debugger::GetId(std::string_view name) {
  return Format("{0}_[{1}]", name, UNetwork::IsServer() ? "server" : "client");
}

void CarSyncProtocolV2Debugger::SetDebugSimulationTag(int startTick, int currentTick) {
  // A call outside a simulation clears both ticks, and LogDebugState then refuses to log a
  // resimulation without a start.
  Debugging().simulationTickStart = UNetwork::IsSimulation() ? startTick : -1;
  Debugging().simulationTickCurrent = UNetwork::IsSimulation() ? currentTick : -1;
}

void CarSyncProtocolV2Debugger::SetLogTick(int tick) {
  // A tick set by hand counts only offline; in a simulation or a connection the call resets it.
  Debugging().logTick = UNetwork::IsSimulation() || UNetwork::IsConnected() ? -1 : tick;
}

void CarSyncProtocolV2Debugger::StartNewFrame(int tick) {
  // Does nothing for a tick that already has a frame. At maxFrames recording stops: the oldest
  // frames stay and new ticks are dropped.
  if (!FindFrame(tick) && _frames.size() < maxFrames) _frames.emplace_back().tick = tick;
}

CarSyncProtocolV2Debugger::Frame* CarSyncProtocolV2Debugger::FindFrame(int tick) {
  const auto found = std::ranges::find(_frames, tick, &Frame::tick);
  return found == _frames.end() ? nullptr : &*found;
}

void CarSyncProtocolV2Debugger::SetStateData(int tick, const CarState& state, const std::string& name) {
  StartNewFrame(tick);
  // A second state of the same name replaces the first and is only warned about. The frame is null
  // when there was no room for it, and the state is then lost without a message.
  if (Frame* frame = FindFrame(tick); frame && !frame->states.insert_or_assign(name, state).second)
    LogWarning("Duplicate debug state {0} {1}", name, state.tick);
}

void CarSyncProtocolV2Debugger::SetClientData(int tick, const CarState& clientState) {
  if (UNetwork::IsServer()) return;
  CarState stamped = clientState;
  stamped.tick = tick;
  // Kept here under the plain name but sent with the suffix of GetId, so the receiver can tell
  // where it came from.
  SetStateData(tick, stamped, "clientState");
  SendDebugState(stamped, tick, GetId("clientState"));
}

void CarSyncProtocolV2Debugger::SetServerData(int tick, const CarState& serverState) {
  if (UNetwork::IsServer()) SetStateData(tick, serverState, "serverState");
}

void CarSyncProtocolV2Debugger::SetSimulationData(int tick, const CarState& simulated,
                                                  const CarState& source) {
  if (!UNetwork::IsClient()) return;
  for (const auto& [state, name] :
       {std::pair{&simulated, "simulationState"}, {&source, "simulationStateSource"}}) {
    SetStateData(tick, *state, name);
    SendDebugState(*state, tick, GetId(name));
  }
}

void CarSyncProtocolV2Debugger::LogDebugState(const SceneObject& car, const CarState& state,
                                              std::string_view name) {
  const DebuggerSettings& settings = Debugging();
  CarState stamped = state;
  std::string id = GetId(name);
  // frameTick chooses the frame, stamped.tick is the tick the state itself shows. They part only
  // in a resimulation: one that started at 100 and has reached 103 is stored in frame 100 with
  // tick 103, under an id that ends in "[100 to 103]".
  int frameTick = stamped.tick = UNetwork::IsServer() ? UNetwork::ServerTick() : UNetwork::ClientTick();
  if (UNetwork::IsSimulation()) {
    if (UNetwork::IsServer()) return LogWarning("simulation on server disabled");
    if (!UNetwork::IsConnected()) return;
    if (settings.simulationTickStart < 0) return LogWarning("cant log resimulation state");
    frameTick = settings.simulationTickStart;
    stamped.tick = settings.simulationTickCurrent;
    id += Format("_{0}[{1} to {2}]", ResimulationTag, frameTick, stamped.tick);
  } else if (settings.logTick >= 0 && !UNetwork::IsConnected()) {
    frameTick = stamped.tick = settings.logTick;
  }
  const Ref<CarSyncProtocolV2Debugger> debugger = car.Get<CarSyncProtocolV2Debugger>();
  if (!debugger) return;
  debugger->SetStateData(frameTick, stamped, id);
  SendDebugState(stamped, frameTick, id);
}

void CarSyncProtocolV2Debugger::OnEnabled() {
  NetworkSimulationDebugger::onStep.Add(this, &CarSyncProtocolV2Debugger::OnTickStep);
}
void CarSyncProtocolV2Debugger::OnDisabled() {
  NetworkSimulationDebugger::onStep.Remove(this, &CarSyncProtocolV2Debugger::OnTickStep);
}
void CarSyncProtocolV2Debugger::OnTickStep(NetworkSimulationDebugger::Step step, const CarController& car) {
  // The event reports the steps of other cars too, so each debugger picks out its own object.
  if (&car.Object() == &Object())
    LogDebugState(Object(), car.State(), Format("step{0}", static_cast<int>(step)));
}

void CarSyncProtocolV2Debugger::SetControllInput(const CarClientInput& input, int lastInputTick) {
  // The input goes to the newest frame, so the frame of the tick has to be started first.
  if (_frames.empty()) return;
  _frames.back().controllInput = input;
  _frames.back().lastInputTick = lastInputTick;
}

// An opponent's input may be known before its tick has come.
void CarSyncProtocolV2Debugger::OverrideControllInput(const CarClientInput& input, int tick, bool isPlayer) {
  // For the player no frame is created here: an input without one is ignored.
  if (!FindFrame(tick) && isPlayer) return;
  // Without frames the newest tick counts as tick - 1, so the loop below creates just the one
  // frame.
  const auto newestTick = [&] { return _frames.empty() ? tick - 1 : _frames.back().tick; };
  const int before = newestTick();
  // Fills the gap so that the ticks stay consecutive: with 10 as the newest and an input for 13,
  // frames 11, 12 and 13 are added.
  for (int next = before + 1; !FindFrame(tick) && next <= tick && _frames.size() < maxFrames; ++next)
    StartNewFrame(next);
  Frame* frame = FindFrame(tick);
  // Reached when the frames are full, or when the tick is older than the newest one and has no
  // frame.
  if (!frame)
    return LogError("cannot set client input tick for opponent! {0} {1} {2}", before, tick, newestTick());
  frame->controllInput = input;
  frame->lastInputTick = tick;
}

int CarSyncProtocolV2Debugger::CurrentIndex() const {
  const int newest = std::max(FrameCount() - 1, 0);
  // A negative index follows the newest frame; a chosen one is capped at it. Without frames the
  // result is 0, which GetFrameWithOffset still turns into null.
  return DebuggerIndex() < 0 ? newest : std::min(DebuggerIndex(), newest);
}

const CarSyncProtocolV2Debugger::Frame* CarSyncProtocolV2Debugger::GetFrameWithOffset(int offset) const {
  const int index = CurrentIndex() + offset;
  return index >= 0 && index < FrameCount() ? &_frames[static_cast<size_t>(index)] : nullptr;
}

int CarSyncProtocolV2Debugger::GetIndexFrameByTick(int tick) const {
  const auto found = std::ranges::find(_frames, tick, &Frame::tick);
  return found == _frames.end() ? -1 : static_cast<int>(found - _frames.begin());
}

int CarSyncProtocolV2Debugger::GetIndexFrameByInput(int index, int offset) const {
  // An index out of range starts from the end the search moves away from: the last frame when
  // going back, otherwise the first.
  if (index < 0 || index >= FrameCount()) index = offset < 0 ? FrameCount() - 1 : 0;
  if (offset == 0 || _frames.empty()) return index;
  const std::optional<CarClientInput>& own = _frames[static_cast<size_t>(index)].controllInput;
  // Only the sign of the offset matters. With inputs A A B B, going forward from 0 gives 2, and
  // going back from 3 gives 1. If nothing differs, the starting index is returned.
  const int direction = offset < 0 ? -1 : 1;
  for (int i = index + direction; i >= 0 && i < FrameCount(); i += direction) {
    const std::optional<CarClientInput>& other = _frames[static_cast<size_t>(i)].controllInput;
    // Two frames without input count as equal, and one with input differs from one without.
    if (own && other ? !own->Equal(*other) : own.has_value() != other.has_value()) return i;
  }
  return index;
}

template struct Registered<CarSyncProtocolV2Debugger>;

}  // namespace zr
