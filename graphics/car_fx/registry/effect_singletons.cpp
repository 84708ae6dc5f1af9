#include <string>
#include <vector>

#include "foundation/startup/singletons.h"
#include "graphics/car_factory/car_templates.h"
#include "platform/content/resources.h"
#include "race/net/u_network.h"

namespace zr {

// Starts the singletons of a scene that only serve its looks. They are named by their paths, so that the race server, and
// any other world whose cars have no look, loads nothing of them.
class EffectSingletons : public SingletonDestructible<EffectSingletons> {
 public:
  void Init() override {
    SingletonDestructible::Init();
    if (!CarTemplates::DressesCars() || (UNetwork::IsServer() && !UNetwork::IsClient())) return;
    for (const std::string& path : _templates) Copy(Resources::LoadTemplate(path), Object());
    for (const SceneObject* child : Object().Children())
      for (const Ref<IInitializable>& singleton : child->GetAll<IInitializable>())
        _started.push_back(singleton);
    for (const Ref<IInitializable>& singleton : _started) singleton->Init();
  }

  void LateInit() override {
    for (const Ref<IInitializable>& singleton : _started) singleton->LateInit();
  }

  static void Describe(FieldTable& table) { table.Field("templates", &EffectSingletons::_templates); }

 private:
  std::vector<std::string> _templates;
  std::vector<Ref<IInitializable>> _started;
};

template struct Registered<EffectSingletons>;

}  // namespace zr
