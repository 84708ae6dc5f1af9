/*
 * Synthesize starts from silence and lets each line add its notes to one mix: Oscillate makes the
 * wave, Filter shapes it, and AddLine puts an envelope on it and adds it at its start. One random
 * generator passes through all lines in their order, so a line added, removed or moved can change
 * the noise of those after it. The mix is returned at whatever loudness it has; WriteSound scales
 * it through Normalize.
 */
#pragma once

#include <cmath>
#include <numbers>
#include <random>

#include "sound/tools/recipe.h"

// Makes an effect by adding up filtered oscillators and noise, one for each line of its recipe.
namespace zr {

constexpr double fullTurn = 2 * std::numbers::pi;

// A value that glides evenly in pitch through its list while `share` goes from 0 to 1.
inline double Glide(const std::vector<double>& values, double share) {
  if (values.size() == 1) return values[0];
  // Kept below 1 so that index + 1 stays within the list. 100:200:400 at 0.75 gives place 1.5, and
  // so 200 * 2^0.5, about 283. The steps are ratios, so no value in a list may be 0.
  const double place = std::min(share, 0.99999) * static_cast<double>(values.size() - 1);
  const auto index = static_cast<size_t>(place);
  return values[index] * std::pow(values[index + 1] / values[index], place - static_cast<double>(index));
}

// A state-variable filter with two poles, which stays stable while its frequency moves.
class TwoPoleFilter {
 public:
  enum class Pass { Low, Band, High };

  TwoPoleFilter(Pass pass, std::vector<double> hz, double q)
      : _pass(pass), _hz(std::move(hz)), _damping(1 / q) {}

  double Apply(double input, double share) {
    // A fixed frequency needs its tangent only once; 0 means that it hasn't been computed yet.
    if (_gain == 0 || _hz.size() > 1) _gain = std::tan(std::numbers::pi * Glide(_hz, share) / madeRate);
    // Solves both integrators together for this sample instead of feeding back the last output;
    // the stability rests on this.
    const double band = (_band + _gain * (input - _low)) / (1 + _gain * (_gain + _damping));
    const double low = _low + _gain * band;
    _band = 2 * band - _band;
    _low = 2 * low - _low;
    // The damping scales the band so that its peak stays at 1 whatever q is.
    return _pass == Pass::Low ? low : _pass == Pass::Band ? band * _damping : input - _damping * band - low;
  }

 private:
  Pass _pass;
  std::vector<double> _hz;
  // _band and _low are the states of the integrators between samples, not the last outputs.
  double _damping, _gain = 0, _band = 0, _low = 0;
};

// The unfiltered wave of one note. In a loop every frequency is rounded to whole cycles, so that the ends meet.
inline std::vector<double> Oscillate(const RecipeLine& line, size_t count, double detune, bool isLoop,
                                     std::minstd_rand& random) {
  const double seconds = static_cast<double>(count) / madeRate;
  // At least one cycle, so that slow movements don't stop: 0.2 Hz in a loop of 2 seconds becomes
  // 0.5 Hz.
  const auto fit = [&](double hz) { return isLoop ? std::max(std::round(hz * seconds), 1.0) / seconds : hz; };
  const auto noise = [&] { return static_cast<double>(random()) / std::minstd_rand::max() * 2 - 1; };
  const std::vector<double> hz = line.List("hz", {440}), cylinders = line.List("cylinders", {1});
  const std::vector<double> vibrato = line.List("vibrato", {1, 0}), tremolo = line.List("tremolo", {1, 0});
  const double rough = line.Number("rough", 0);
  const std::string_view kind = line.kind;
  std::vector<double> wave(count);
  double phase = 0, strength = 1;
  size_t firing = 0;
  for (size_t i = 0; i < count; i++) {
    const double time = static_cast<double>(i) / madeRate, angle = fullTurn * phase;
    if (kind == "noise")
      wave[i] = noise();
    else if (kind == "sine")
      wave[i] = std::sin(angle);
    else if (kind == "saw")
      wave[i] = 2 * phase - 1;
    else if (kind == "square")
      wave[i] = phase < 0.5 ? 1 : -1;
    else if (kind == "bell")
      wave[i] = std::sin(angle + 1.5 * std::exp(-14 * time) * std::sin(3 * angle));
    else if (kind == "firing")  // one dying bang for each cylinder, with some hiss in it
      wave[i] = strength * std::exp(-4 * phase) * (2.5 * std::sin(angle) + rough * noise());
    else if (kind == "crackle")  // `hz` clicks a second at random times
      wave[i] = std::fabs(noise()) < Glide(hz, time / seconds) / madeRate ? 12 * noise() : 0;
    else
      throw std::runtime_error("there is no wave " + line.kind);
    // The second number is the depth: 0.4 moves the level between 0.6 and 1.
    if (tremolo.at(1) != 0)
      wave[i] *= 1 - tremolo[1] * (0.5 + 0.5 * std::sin(fullTurn * fit(tremolo[0]) * time));
    if (kind == "noise" || kind == "crackle") continue;
    const double bend = vibrato.at(1) == 0 ? 1 : 1 + vibrato[1] * std::sin(fullTurn * fit(vibrato[0]) * time);
    // The phase is summed up, not computed from the time, so the wave doesn't jump when its
    // frequency changes.
    phase += fit(Glide(hz, time / seconds) * detune) * bend / madeRate;
    if (phase < 1) continue;
    phase -= 1;
    // The first bang has strength 1; with cylinders=1:0.8 the next ones take 0.8, 1, 0.8. A rough
    // of 0.2 varies each by up to a tenth.
    strength = cylinders[++firing % cylinders.size()] * (1 + rough * noise() / 2);
  }
  return wave;
}

// A loop runs through its filters twice, so that they begin in the state in which they end.
inline void Filter(const RecipeLine& line, std::vector<double>& wave, bool isLoop) {
  using Pass = TwoPoleFilter::Pass;
  // Several filters work one after another in this order, whatever their order in the line.
  for (const auto& [option, pass] :
       {std::pair{"low", Pass::Low}, {"band", Pass::Band}, {"high", Pass::High}}) {
    if (!line.Has(option)) continue;
    TwoPoleFilter filter(pass, line.List(option), pass == Pass::High ? 0.7 : line.Number("q", 0.7));
    for (int round = isLoop ? 0 : 1; round < 2; round++)
      for (size_t i = 0; i < wave.size(); i++) {
        const double filtered =
            filter.Apply(wave[i], static_cast<double>(i) / static_cast<double>(wave.size()));
        if (round == 1) wave[i] = filtered;
      }
  }
}

// Makes one note for each number of `at`, and the semitones start again when they run out:
// at=0:0:0 notes=0:4:7 is a chord.
inline void AddLine(const RecipeLine& line, std::vector<float>& mix, bool isLoop, std::minstd_rand& random) {
  constexpr double release = 0.02;  // seconds in which a note that is cut off falls silent
  const double seconds = static_cast<double>(mix.size()) / madeRate;
  // With a length, even a line of a loop is an ordinary note with an envelope.
  const bool isSteady = isLoop && !line.Has("length");
  const double level = line.Number("level", 1), attack = line.Number("attack", 0.002),
               decay = line.Number("decay", 1e9);
  const std::vector<double> starts = line.List("at", {0}), semitones = line.List("notes", {0});
  for (size_t note = 0; note < starts.size(); note++) {
    const double length = std::min(line.Number("length", seconds), seconds - starts[note]);
    const auto first = static_cast<size_t>(starts[note] * madeRate);
    // A start behind the end of the sound gives a negative length, which mustn't reach the
    // unsigned count.
    const size_t count = isSteady ? mix.size() : static_cast<size_t>(std::max(length, 0.0) * madeRate);
    std::vector<double> wave =
        Oscillate(line, count, std::exp2(semitones[note % semitones.size()] / 12), isSteady, random);
    Filter(line, wave, isSteady);
    for (size_t i = 0; i < count && first + i < mix.size(); i++) {
      const double time = static_cast<double>(i) / madeRate;
      // The lowest of the two ramps and 1 counts: 0.49 seconds into a note of 0.5, the release
      // gives 0.01 / 0.02 = 0.5. The decay begins only after the attack.
      const double envelope = isSteady ? 1
                                       : std::min({time / attack, (length - time) / release, 1.0}) *
                                             std::exp(-std::max(time - attack, 0.0) / decay);
      mix[first + i] += static_cast<float>(level * envelope * wave[i]);
    }
  }
}

inline void Normalize(std::vector<float>& samples, float peak) {
  // Not 0, so that silence isn't divided by 0.
  float loudest = 1e-9f;
  for (float sample : samples) loudest = std::max(loudest, std::fabs(sample));
  for (float& sample : samples) sample *= peak / loudest;
}

inline std::vector<float> Synthesize(const Recipe& recipe) {
  // Seeded by the name, so a sound keeps its noise from build to build with the same standard
  // library, but not when it is renamed.
  std::minstd_rand random(std::hash<std::string>()(recipe.Name()));
  std::vector<float> mix(static_cast<size_t>(recipe.head.Number("seconds", 1) * madeRate));
  for (const RecipeLine& line : recipe.lines) AddLine(line, mix, recipe.Is("loop"), random);
  if (recipe.head.Has("drive")) {
    // The drive is the peak that goes into tanh. With 3, the peak becomes 0.995 and a sample at a
    // tenth of it 0.29, so quiet passages gain on loud ones.
    Normalize(mix, static_cast<float>(recipe.head.Number("drive", 1)));
    for (float& sample : mix) sample = std::tanh(sample);
  }
  return mix;
}

}  // namespace zr
