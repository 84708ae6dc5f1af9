#include "platform/core/life.h"

#include <string>
#include <vector>

namespace zr {
namespace detail {

namespace {

// Statics of other source files may be born before this one's: the first slot needs no constructor.
constinit uint32_t firstSlot = 1;

std::vector<uint32_t>& Slots() {
  static auto& slots = *new std::vector<uint32_t>{firstSlot};
  return slots;
}

std::vector<uint32_t>& FreeSlots() {
  static auto& slots = *new std::vector<uint32_t>;
  return slots;
}

}  // namespace

constinit uint32_t* lives = &firstSlot;

void ThrowNone(std::string_view signature) {
  std::string_view type = signature.substr(signature.find("T = ") + 4);
  throw NoneError(type.substr(0, type.find_first_of(";]")));
}

}  // namespace detail

NoneError::NoneError(std::string_view type)
    : std::logic_error("no such object any more: " + std::string(type)) {}

// An odd generation is alive, an even one free, so that a dead slot matches no reference. A slot whose numbers are
// used up is not used again.
Living::Living() {
  auto& freeSlots = detail::FreeSlots();
  if (freeSlots.empty()) {
    auto& slots = detail::Slots();
    _life = {static_cast<uint32_t>(slots.size()), 1};
    slots.push_back(1);
    detail::lives = slots.data();
  } else {
    _life.slot = freeSlots.back();
    freeSlots.pop_back();
    _life.generation = ++detail::lives[_life.slot];
  }
}

void Living::EndLife() {
  if (!IsAlive(_life)) return;
  if (++detail::lives[_life.slot] != UINT32_MAX - 1) detail::FreeSlots().push_back(_life.slot);
}

}  // namespace zr
