/*
 * The writer's constructor turns each part of a score into events filed under their tick, and File
 * then walks them in that order and writes the waits between them. Lines whose kind is "|"
 * continue the part above them, and each part repeats its steps over its bars. Events of one tick
 * keep the order in which they were added, so the tempo comes first.
 */
#pragma once

#include <cstdint>
#include <utility>

#include "sound/tools/recipe.h"

// Turns a score into a standard MIDI file. A bar has four beats.
namespace zr {

// The track ends this long after the last bar, and RenderScore reads as much beyond ScoreSeconds.
constexpr double scoreTail = 2;  // seconds for which the last notes ring

inline double ScoreSeconds(const Recipe& score) {
  return score.head.Number("bars", 1) * 4 * 60 / score.head.Number("tempo", 120);
}

// "C4" is 60, "F#2" 42 and "Bb3" 58.
inline int KeyOf(const std::string& note) {
  // The place in the text is the number of semitones above C; the gaps are the black keys.
  const size_t letter = std::string_view("C D EF G A B").find(note.at(0));
  if (letter == std::string::npos) throw std::runtime_error(note + " is no note");
  const int accidental = note.at(1) == '#' ? 1 : note[1] == 'b' ? -1 : 0;
  return static_cast<int>(letter) + accidental + 12 * (note.back() - '0' + 1);
}

class MidiWriter {
 public:
  explicit MidiWriter(const Recipe& score) : _bars(static_cast<int>(score.head.Number("bars", 1))) {
    const double tempo = score.head.Number("tempo", 120);
    // Microseconds per beat in three bytes: tempo 120 gives 500000.
    _events.emplace(0, "\xFF\x51\x03" + BigEndian(static_cast<uint32_t>(60e6 / tempo), 3));
    for (size_t i = 0; i < score.lines.size();) {
      RecipeLine part = score.lines[i++];
      for (; i < score.lines.size() && score.lines[i].kind == "|"; i++)
        std::ranges::copy(score.lines[i].words, std::back_inserter(part.words));
      std::erase(part.words, "|");
      AddPart(part, score.head.List("chords", {0}));
    }
    // The length is given because the text holds a zero byte.
    _events.emplace(_bars * ticksPerBar + static_cast<int>(scoreTail * tempo / 60 * ticksPerBeat),
                    std::string("\xFF\x2F\0", 3));
  }

  std::string File() const {
    std::string track;
    int now = 0;
    for (const auto& [tick, bytes] : _events) {
      const int wait = tick - std::exchange(now, tick);
      // Seven bits a byte, the highest first, with the top bit set on all but the last: 384
      // becomes 0x83 0x00.
      for (int shift = 21; shift > 0; shift -= 7)
        if (wait >> shift) track += static_cast<char>(0x80 | wait >> shift);
      track += static_cast<char>(wait & 0x7F) + bytes;
    }
    return "MThd" + BigEndian(6, 4) + BigEndian(0, 2) + BigEndian(1, 2) + BigEndian(ticksPerBeat, 2) +
           "MTrk" + BigEndian(static_cast<uint32_t>(track.size()), 4) + track;
  }

 private:
  static constexpr int ticksPerBeat = 96, ticksPerBar = 4 * ticksPerBeat, drumChannel = 9;
  static constexpr int noteOff = 0x80, noteOn = 0x90, controller = 0xB0, programChange = 0xC0,
                       panControl = 10;

  static std::string BigEndian(uint32_t value, int bytes) {
    std::string text;
    while (bytes-- > 0) text += static_cast<char>(value >> (8 * bytes));
    return text;
  }

  void Add(int tick, std::initializer_list<int> bytes) {
    _events.emplace(tick, std::string(bytes.begin(), bytes.end()));
  }

  // The steps repeat from the part's first bar to its last.
  void AddPart(const RecipeLine& part, const std::vector<double>& chords) {
    const auto number = [&](const char* option, int otherwise) {
      return static_cast<int>(part.Number(option, otherwise));
    };
    const bool isDrum = part.kind == "drum";
    const int channel = isDrum ? drumChannel : _channels++;
    std::vector<std::string> steps;
    for (const std::string& word : part.words)
      if (isDrum)
        for (char stroke : word) steps.emplace_back(1, stroke);
      else
        steps.push_back(word);
    // Channel 9 belongs to the drums, so at most nine other parts fit.
    if (steps.empty() || _channels > drumChannel)
      throw std::runtime_error("a part is empty, or one too many");
    Add(0, {programChange | channel, number("program", 0)});
    if (!isDrum) Add(0, {controller | channel, panControl, number("pan", 64)});

    const int stepTicks = ticksPerBar / number("steps", isDrum ? 16 : 8),
              end = number("to", _bars) * ticksPerBar;
    size_t index = 0;
    for (int tick = (number("from", 1) - 1) * ticksPerBar; tick < end; tick += stepTicks, index++) {
      const std::string& step = steps[index % steps.size()];
      if (step == "." || step == "-") continue;
      int length = stepTicks;
      // The search wraps round, so a "-" that opens the steps lengthens the last note. It stops at
      // this step at the latest.
      for (size_t next = index + 1; steps[next % steps.size()] == "-"; next++) length += stepTicks;
      // Only a riff follows the chords, one a bar, counted from the start of the score and not of
      // the part.
      const double root =
          part.kind == "riff" ? chords[static_cast<size_t>(tick / ticksPerBar) % chords.size()] : 0;
      std::istringstream notes(step);
      for (std::string note; std::getline(notes, note, '+');) {
        const int key = isDrum ? number("key", 36) : KeyOf(note) + static_cast<int>(root);
        // An "o" is struck more softly: 90 * 2 / 3 = 60.
        Add(tick, {noteOn | channel, key, number("level", 90) * (note == "o" ? 2 : 3) / 3});
        // Two ticks early, so that the key is released before the next step can strike it again.
        Add(std::min(tick + length, end) - 2, {noteOff | channel, key, 0});
      }
    }
  }

  int _bars, _channels = 0;
  std::multimap<int, std::string> _events;  // by tick
};

}  // namespace zr
