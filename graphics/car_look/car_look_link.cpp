/*
 * Answers three interfaces of the race with one singleton, which offers itself for each of them in
 * Init. It keeps no state about cars: each call looks up the component it needs on the car it is
 * given. Where that is missing, a command does nothing and a question gets an empty or default
 * answer. Hiding is the exception, as it creates its helper on demand.
 */
#include "foundation/objects/object_extensions.h"
#include "foundation/startup/singletons.h"
#include "graphics/cameras/car_camera_cut_remover.h"
#include "graphics/car_fx/registry/vfx_settings.h"
#include "graphics/car_look/car_visual.h"
#include "graphics/car_look/car_visual_damage.h"
#include "graphics/car_look/paint/car_paint.h"
#include "graphics/car_look/paint/car_visual_settings.h"
#include "graphics/car_look/renderer_hiding.h"
#include "graphics/car_look/wheels/car_wheels.h"
#include "race/car/controller/car_controller.h"
#include "race/upward/looks/car_dents.h"
#include "race/upward/looks/car_paint_colors.h"
#include "race/upward/looks/car_visuals.h"

namespace zr {

// Passes what the race asks of a car's appearance on to the car's components. A car without a look has none of them.
class CarLookLink : public SingletonDontdestroy<CarLookLink>,
                    public CarVisuals,
                    public CarPaintColors,
                    public CarDents {
 public:
  void Init() override {
    SingletonDontdestroy::Init();
    Upward<CarVisuals>::Offer(this);
    Upward<CarPaintColors>::Offer(this);
    Upward<CarDents>::Offer(this);
  }

  void AddCameraCutRemover(CarController& car) override {
    // GetOrCreate keeps a repeated call from adding a second remover.
    if (car.Get<CarVisual>()) GetOrCreate<CarCameraCutRemover>(Ref(car));
  }

  void AddOutlineTo(CarController& car) override {
    if (car.Get<CarVisual>() && !car.IsStatist()) VFXSettings::AddOutlineTo(car);
  }

  std::optional<std::vector<int>> PresetIds(const CarController& car) const override {
    const Ref<CarVisual> visual = car.Get<CarVisual>();
    // No value means a car without a look, whereas an empty list means a look whose settings have
    // no presets.
    if (!visual) return {};
    std::vector<int> ids;
    for (const CarVisualPreset& preset : visual->Settings()->presets) ids.push_back(preset.id);
    return ids;
  }

  void ApplyPreset(CarController& car, int presetId) override {
    if (const Ref<CarVisual> visual = car.Get<CarVisual>()) visual->ApplyPreset(presetId);
  }

  void HideVisual(CarController& car, bool hide) override {
    // Hiding may add the hider, but showing uses one that is already there, since a car that was
    // never hidden has nothing to restore.
    if (hide)
      GetOrCreate<CarVisualHider>(Ref(car))->Hide();
    else if (const Ref<CarVisualHider> hider = car.Get<CarVisualHider>())
      hider->Show();
  }

  void ShowWheels(CarController& car, bool show) override {
    if (const Ref<CarVisual> visual = car.Get<CarVisual>(); visual && visual->carWheels)
      visual->carWheels->ShowWheels(show);
  }

  Color DoorsColor(const CarController& car) const override {
    const Ref<CarVisual> visual = car.Get<CarVisual>();
    // The default colour stands for a car without a look, so callers can't tell it from doors that
    // are painted the same.
    return visual ? visual->Settings()->Paint().Item(CarPaintDetail::DOORS) : Color();
  }

  void AddDamage(CarController& car, const Vec3& worldPosition, CarVisualDamageSettings::DamageType type,
                 float areaSize, float damage, float wholeCarMinDamage) override {
    // Having the component isn't enough: it drops damage that arrives before its own OnStarted.
    if (const Ref<CarVisualDamage> dents = car.Get<CarVisualDamage>())
      dents->AddDamage(worldPosition, type, areaSize, damage, wholeCarMinDamage);
  }

  void ClearDamage(CarController& car) override {
    if (const Ref<CarVisualDamage> dents = car.Get<CarVisualDamage>()) dents->ClearDamage();
  }
};

template struct Registered<CarLookLink>;

}  // namespace zr
