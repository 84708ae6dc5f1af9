/*
 * Works out the family, series, model and core count of the graphics card from the renderer name.
 * The name is put in lower case and trimmed, then goes to the parser of the first family it
 * mentions. The Adreno, Mali and PowerVR parsers start from the family's _new series and refine it
 * where the name allows. The result is kept and shared through Instance().
 */
#include "rendering/quality/gpu_info.h"

#include <algorithm>
#include <cctype>
#include <sstream>

#include "platform/core/log.h"
#include "platform/core/world_state.h"

namespace zr {
namespace {

struct ClassifiedGpu {
  ClassifiedGpu() { info.LogGpuInfo(); }
  GpuInfo info = GpuInfoParser::Parse(Device::Info().renderer);
};

bool Mentions(std::string_view name, std::string_view word) { return name.find(word) != name.npos; }

// Words go in the order given: "adreno (tm) 640" loses "adreno", then "tm", and only then is there
// a "()" to remove. An empty word would loop for ever.
std::string Without(std::string text, std::initializer_list<std::string_view> words) {
  for (std::string_view word : words)
    for (size_t at; (at = text.find(word)) != text.npos;) text.erase(at, word.size());
  return text;
}

// The whole text, apart from surrounding white space. The target becomes 0 when it is no number.
bool ReadWholeNumber(const std::string& text, int& target) {
  std::istringstream stream(text);
  std::string rest;
  // The second read must fail, so "640 v2" is refused and leaves 0.
  const bool isNumber = stream >> target && !(stream >> rest);
  if (!isNumber) target = 0;
  return isNumber;
}

// Takes the first series whose last model is not below the card's; a higher model leaves the series as it is.
void ChooseSeries(GpuInfo& gpu, std::initializer_list<std::pair<int, GpuSeries>> lastModels) {
  // Needs ascending limits: 640 passes 599 and stops at 699, Adreno_6xx, while 830 is above them
  // all and keeps Adreno_new.
  const auto found =
      std::ranges::find_if(lastModels, [&](const auto& entry) { return gpu.model <= entry.first; });
  if (found != lastModels.end()) gpu.series = found->second;
}

GpuInfo ParseAdreno(const std::string& name) {
  using enum GpuSeries;
  GpuInfo gpu{GpuFamily::Adreno, Adreno_new};
  if (ReadWholeNumber(Without(name, {"adreno", "tm", "()"}), gpu.model))
    ChooseSeries(gpu, {{299, Adreno_2xx},
                       {399, Adreno_3xx},
                       {499, Adreno_4xx},
                       {599, Adreno_5xx},
                       {699, Adreno_6xx},
                       {799, Adreno_7xx}});
  return gpu;
}

GpuInfo ParseTegra(const std::string& name) {
  // Only the bare name means Tegra 2; an NVIDIA name that fits neither test falls through to Tegra
  // 4.
  if (name == "nvidia tegra") return {GpuFamily::Tegra, GpuSeries::Tegra_2, 2};
  if (Mentions(name, "nvidia tegra 3")) return {GpuFamily::Tegra, GpuSeries::Tegra_3, 3};
  return {GpuFamily::Tegra, GpuSeries::Tegra_4, 4};
}

GpuInfo ParseMali(const std::string& name) {
  using enum GpuSeries;
  GpuInfo gpu{GpuFamily::Mali, Mali_new};
  std::string first, second;
  // For "mali-g72 mp18" the first word gives model 72 and Mali_G7x, the second 18 cores. Without a
  // second word mpcount stays 1.
  std::istringstream(name) >> first >> second;
  if (Mentions(name, "mali-t") && ReadWholeNumber(Without(first, {"mali-t"}), gpu.model))
    ChooseSeries(gpu, {{699, Mali_T6xx}, {799, Mali_T7xx}, {899, Mali_T8xx}});
  if (Mentions(name, "mali-g") && ReadWholeNumber(Without(first, {"mali-g"}), gpu.model))
    ChooseSeries(gpu, {{39, Mali_G3x}, {59, Mali_G5x}, {79, Mali_G7x}});
  const std::string_view cores = Mentions(second, "mp") ? "mp" : "mc";
  if (Mentions(second, cores)) ReadWholeNumber(Without(second, {cores}), gpu.mpcount);
  return gpu;
}

GpuInfo ParsePowerVR(std::string name) {
  using enum GpuSeries;
  GpuInfo gpu{GpuFamily::PowerVR, PowerVR_new};
  if (Mentions(name, "rogue")) {
    if (Mentions(name, "ge8")) gpu.series = PowerVR_GE;
    return gpu;
  }
  // "powervr sgx 544mp2" becomes "powervr sgx 544", hence PowerVR_5_XT. When the digits end the
  // name, the count is larger than what remains and erase stops at the end.
  for (size_t at; (at = name.find("mp")) != name.npos;)
    name.erase(at, name.find_first_not_of("0123456789", at + 2) - at);
  if (ReadWholeNumber(Without(name, {"powervr", "sgx"}), gpu.model))
    ChooseSeries(gpu, {{542, PowerVR_5}, {599, PowerVR_5_XT}, {INT32_MAX, PowerVR_6}});
  return gpu;
}

}  // namespace

GpuInfo GpuInfoParser::Parse(std::string_view deviceName) {
  constexpr std::string_view whiteSpace = " \t\r\n";
  std::string name(deviceName);
  // The cast matters, since tolower has undefined behaviour for most negative values.
  for (char& c : name) c = static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
  // For a blank name npos + 1 is 0, which erases it whole.
  name.erase(name.find_last_not_of(whiteSpace) + 1);
  name.erase(0, name.find_first_not_of(whiteSpace));
  if (Mentions(name, "adreno")) return ParseAdreno(name);
  if (Mentions(name, "nvidia")) return ParseTegra(name);
  if (Mentions(name, "mali")) return ParseMali(name);
  if (Mentions(name, "powervr")) return ParsePowerVR(name);
  return {};
}

const GpuInfo& GpuInfo::Instance() { return WorldState<ClassifiedGpu>().info; }

bool GpuInfo::IsTiled() const {
  return family == GpuFamily::Adreno || family == GpuFamily::Mali || family == GpuFamily::PowerVR;
}

Vec4 GpuInfo::GetTexScaleOffset(int, int) const {
  return IsOpenGlCoords() ? Vec4{2, 2, -1, -1} : Vec4{2, -2, -1, 1};
}

void GpuInfo::LogGpuInfo() const {
  LogInfo("GL_RENDERER: {0}", Device::Info().renderer);
  LogInfo("Gpu family:  {0}\nGpu series:  {1}\nGpu model:   {2}\nGpu mpcount: {3}", family, series, model,
          mpcount);
}

}  // namespace zr
