#pragma once

#include <any>
#include <memory>
#include <string>

#include "foundation/localization/localization.h"
#include "foundation/startup/singletons.h"
#include "foundation/time/unbiased_time.h"
#include "meta/upward/session_clock.h"
#include "platform/content/resources.h"
#include "platform/core/notification.h"
#include "platform/scene/object.h"
#include "schema/enumerations/common.h"

namespace zr {

class AnchoredRect;
class Image;
class ScrollView;

enum class ShortMonth { Jan = 1, Feb, Mar, Apr, May, Jun, Jul, Aug, Sep, Oct, Nov, Dec };

class CommonScreensManagerLocalizationAsset : public Asset {
 public:
  LocalizationEnum<ShortMonth> shortMonthLocalization;

  static void Describe(FieldTable& table);
};

// What all screens share outside the stack: the device's back key, the texts of timers and dates, the shop's badges and
// the way back to the garage. Days are those of the server's clock; see also foundation/time/calendar.h, which has
// GetLongTimerText, GetTimeToMidnight, IsNewDayTimestamp and IsWeekend.
class CommonScreensManager : public SingletonDontdestroy<CommonScreensManager>, public SessionClock {
 public:
  std::shared_ptr<CommonScreensManagerLocalizationAsset> localization;

  // While it has listeners, the back key goes to them instead of the stack. A change of scenes drops them.
  Notification<> onAndroidBackPressed;
  void ClearOnAndroidBackEvent() { onAndroidBackPressed.RemoveAll(); }

  bool blockTopInfoUpdate = false;  // the top bar and the profile's values ignore profile updates meanwhile

  // --- time ---
  int SessionLength() const override;                   // seconds
  static std::string GetShortTimerText(TimeSpan span);  // "1d 5h", "2h 10m", "4m 30s"
  static std::string GetShortTimerText(double seconds);
  static std::string GetShortTimerTextEx(double seconds);   // behind a clock icon
  std::string GetShortDateText(int64_t unixSeconds) const;  // "3 Mar"
  static DateTime GetMidnightTime();                        // the next one
  static int32_t TimeSecondsNow() { return UnbiasedTime::ToUnixSeconds(); }
  static bool IsNewDaySinceDailyReward();  // midnight has passed since the program started

  // --- the shop's badges ---
  bool AnyShopNitifications(bool freeInclude) const;
  bool ShopOffersNotification() const;
  void ResetShopOfferBotification() { _hasShopOffersNotification = false; }
  static bool WeeklyPackNotification();
  static bool DailyDealsNotification();
  static bool AnyFreeShopNitifications();

  // --- controls ---
  // Where the content has to stand for the target to be in the middle of a horizontal scroll view.
  static Vec2 GetCenterPos(const AnchoredRect& target, const ScrollView& scroll, const AnchoredRect& content,
                           float shiftX = 0, float shiftY = 0);
  static Routine CenterOn(Ref<ScrollView> scroll, Ref<AnchoredRect> content, Ref<AnchoredRect> target,
                          int framesDelay, float shiftX = 0, float shiftY = 0);
  static void SetCarRarity(Ref<Image> image, schema::CarRarity rarity);

  // Leaves a race or its results for a screen of the garage's scene, named by its class.
  void GotoGarage(std::string screen = "GarageScreen", std::any context = {});
  static Routine LeaveTopScreen();  // its closing animation, then the race statistics are cleared

  void Init() override;
  void LateInit() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  static Routine GotoGarageRoutine(std::string screen, std::any context);

  int _sessionLength = 0;  // seconds played before this run of the program
  bool _hasShopOffersNotification = true;
};

}  // namespace zr
