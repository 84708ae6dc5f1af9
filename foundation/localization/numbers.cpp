/*
 * Replaces the point first, then the percent sign; a sign without a translation stays.
 */
#include "foundation/localization/numbers.h"

#include "foundation/localization/localization.h"
#include "foundation/text/text.h"

namespace zr {

std::string LocalizeNumber(std::string number) {
  return ReplaceAll(ReplaceAll(std::move(number), ".", Localize(".")), "%", Localize("%"));
}

}  // namespace zr
