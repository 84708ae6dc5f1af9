#pragma once

#include <string>
#include <type_traits>
#include <typeinfo>
#include <vector>

#include "platform/core/life.h"

namespace zr {

namespace detail {
bool RegisterUpward(const std::type_info& interface);
void NoteUpwardOffer(const std::type_info& interface, bool hasOtherProvider);  // throws if it has
}  // namespace detail

// How a lower layer asks or tells something of a higher one. The interface lies in the upward/ folder of the layer
// that asks. Its operations are pure virtual, so that a provider can't leave one out. Its nested class Absent answers
// while there is no provider, as on the race server and in tests.
//
//   class RaceMessages {
//    public:
//     class Absent;
//     virtual ~RaceMessages() = default;
//     virtual void ShowLap(int lap) = 0;
//   };
//   class RaceMessages::Absent : public RaceMessages {
//     void ShowLap(int) override {}
//   };
//
//   Upward<RaceMessages>::Get().ShowLap(2);
//   Upward<RaceMessages>::Offer(this);  // in the provider's Init; the offer ends when the provider dies
template <class Interface>
class Upward {
 public:
  static Interface& Get() {
    static_cast<void>(_registered);
    if (Interface* provider = _provider.Get()) return *provider;
    static typename Interface::Absent absent;
    return absent;
  }

  // Throws std::logic_error while another provider is alive.
  template <class Owner>
  static void Offer(Owner* owner) {
    const Ref<Interface> provider(owner, owner->Life());
    detail::NoteUpwardOffer(typeid(Interface), _provider && _provider != provider);
    _provider = provider;
  }

 private:
  static inline const bool _registered = detail::RegisterUpward(typeid(Interface));
  static inline Ref<Interface> _provider;
};

// The sorted names of the interfaces that the program asks somewhere and that nobody has offered in this world.
std::vector<std::string> UnansweredInterfaces();

}  // namespace zr
