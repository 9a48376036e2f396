// The game's music, for ukulele, kalimba, bass, hand drum and a whistled melody.
//
//   bars  1 to 2   the sea, the ukulele and the bass
//   bars  3 to 10  A   the melody is whistled, the kalimba answers
//   bars 11 to 18  B   the kalimba plays the melody, with a whistled second part
//   bars 19 to 25  A'  all instruments, with the kalimba a third below the melody
//   bars 26 to 30      coda, slowing down

#include <map>
#include <sstream>

#include "Sound.h"
#include "instruments/Percussion.h"
#include "instruments/Strings.h"
#include "instruments/Whistle.h"
#include "nature/Water.h"
#include "synthesis/Loudness.h"
#include "synthesis/Reverb.h"

namespace {

class Song {
 public:
  static constexpr double kSeconds = 78;

  void Whistle(StereoBuffer& buffer) {
    auto line = Join({tune(kTune, kA), tune("C5:3", kA + 28), tune(kSecondPart, kB), tune(kTune, kReprise),
                      tune(kTuneOfCoda, kCoda)});
    for (Note& note : line) {  // high notes are louder, and the volume rises and falls over every two bars
      const double breath = std::sin(kTau / 2 * std::fmod(note.beat, 8) / 8);
      note.strength *= 0.78 + 0.16 * breath + 0.012 * (note.pitch - 72);
    }
    buffer.Add(kSeaAlone, whistle(line, m_tempo, kSeconds - kSeaAlone, m_random), 1, 0.18);
  }

  void Kalimba(StereoBuffer& buffer) {
    for (const Note& note : Join({tune(kAnswers, kA), tune(kThirdBelow, kReprise)}))
      Add(buffer, note.beat, kalimba(pitchToHz(note.pitch), m_random.Vary(0.55, 0.12), m_random), 1, -0.3);
    for (const Note& note : tune(kMiddle, kB)) {
      Add(buffer, note.beat, kalimba(pitchToHz(note.pitch), m_random.Vary(note.strength, 0.1), m_random), 1, -0.3);
      if (note.beats >= 2)  // kalimba notes decay quickly, so long ones get a second, lower note
        Add(buffer, note.beat + 1, kalimba(pitchToHz(note.pitch - 12), 0.4, m_random), 1, -0.15);
    }
    double beat = kEnd;
    for (const double pitch : {72, 76, 79, 81, 84})
      Add(buffer, beat += 0.5, kalimba(pitchToHz(pitch), 0.55, m_random), 1, -0.3);
  }

  void Ukulele(StereoBuffer& buffer) {
    std::istringstream names(std::string("C Am F G7") + kChordsOfTune + "C C" + kChordsOfMiddle + kChordsOfTune +
                             kChordsOfCoda);
    std::vector<const char*> frets;  // two chords per bar
    for (std::string name; names >> name;) frets.push_back(kFrets.at(name));
    for (double bar = 0; bar < kEnd; bar += 4) {
      const bool strummed = (bar >= kA && bar < kB) || (bar >= kReprise && bar < kCoda + 4),
                 endOfLine = std::fmod(bar - kA, 16) == 12;
      const bool secondOfPair = std::fmod(bar, 8) == 4;
      const char* hand = !strummed ? "12320323" : endOfLine ? "D.Du.u.." : secondOfPair ? "D.DudUDu" : "D.Du.uDu";
      Rhythm(hand, bar, [&](double beat, char stroke, double beats) {
        const char* chord = frets[size_t(beat / 2)];
        const double held = m_tempo(beat + beats) - m_tempo(beat);
        if (stroke == 'D') strum(buffer, When(beat), chord, true, held, beat == bar ? 0.8 : 0.95, m_random);
        if (stroke == 'd') strum(buffer, When(beat), chord, true, held, 0.5, m_random);
        if (std::tolower(stroke) == 'u')
          strum(buffer, When(beat), chord, false, held, stroke == 'U' ? 0.85 : 0.6, m_random);
        if (std::isdigit(stroke)) Pick(buffer, When(beat), stroke - '0', chord, beat == bar || beat == bar + 2);
      });
    }
    strum(buffer, When(kEnd), "0003", true, 4, 0.8, m_random);
    addUkuleleBody(buffer);
  }

  void Bass(StereoBuffer& buffer) {
    for (const Note& note :
         Join({tune("C3:2 A2:2 | F2:2 G2 B2"), tune(kBassOfTune, kA), tune("C3:1.5! G2:.5 C3 E3", kA + 28),
               tune(kBassOfMiddle, kB), tune(kBassOfTune, kReprise), tune(kBassOfCoda, kCoda)})) {
      const double held = (m_tempo(note.beat + note.beats) - m_tempo(note.beat)) * 0.92;
      Add(buffer, note.beat,
          pluck(kBassString, pitchToHz(note.pitch), held, m_random.Vary(note.strength, 0.1), m_random));
    }
    addBody(buffer, {110, 220, 330}, 0.4);
  }

  void HandDrum(StereoBuffer& buffer) {
    for (double bar = kA; bar < kCoda + 4; bar += 4) {
      const bool quiet = bar >= kB && bar < kB + 16, endOfLine = std::fmod(bar - kA, 16) == 12;
      const char* pattern = endOfLine ? "B.totoOo" : "B.totbOt";
      Rhythm(quiet ? "B.t.t.ot" : pattern, bar, [&](double beat, char stroke, double) {
        Stroke kind = eTap;
        if (std::tolower(stroke) == 'b') kind = eDeep;
        if (std::tolower(stroke) == 'o') kind = eOpen;
        double strength = kind == eTap ? 0.25 : 0.45;
        if (std::isupper(stroke)) strength = 0.8;
        Add(buffer, beat, drum(kind, m_random.Vary(strength, 0.2), m_random));
      });
    }
  }

  // A shaker on every half beat, accented on the second and fourth.
  void Shells(StereoBuffer& buffer) {
    for (double beat = kA; beat < kCoda; beat += 0.5) {
      if (beat >= kB && beat < kB + 16) continue;
      const bool push = std::fmod(beat, 2) == 1;
      const double rise = push ? 0.012 : 0.022, fall = push ? 0.022 : 0.014, strength = push ? 1 : 0.5;
      Add(buffer, beat, noiseBurst(3900, 0.7, rise, fall, m_random.Vary(strength, 0.2), m_random), 1, 0.4);
    }
  }

  // Knocks on wood after the melody and at the end.
  void Knocks(StereoBuffer& buffer) {
    for (const Note& note : Join({tune("E5:.5 C5", kA + 30.5), tune("E5:.5 C5", kEnd + 4)})) {
      const double strength = note.beat < kB ? 0.9 : 0.35;
      Add(buffer, note.beat, strike(kHollowWood, pitchToHz(note.pitch), 0.0012, strength, m_random), 1, 0.5);
    }
  }

  // Surf from the beginning to the end.
  void Sea(StereoBuffer& buffer) {
    for (double at = -3.2; at < kSeconds - 9; at += m_random.Between(6.5, 8)) {
      const double seconds = std::min(m_random.Between(9, 11), kSeconds - at);
      const uint32_t seed = m_random.Seed();
      buffer.Wide(at, m_random.Between(.7, 1), seed, [&](uint32_t ear) { return wave(seconds, 0.3, ear); });
    }
    fadeIn(buffer, 1);
  }

 private:
  // The beats at which the parts begin, and the seconds of surf before the first beat.
  static constexpr double kA = 8, kB = 40, kReprise = 72, kCoda = 100, kEnd = 116, kSeaAlone = 1.6;

  static constexpr const char* kTune =
      "G5! E5:.5 G5 A5:.5 G5 | E5:1.5 D5:.5 C5:1.6 -:.4 | A5! F5:.5 A5 C6:.5 A5 | G5:1.5 F5:.5 D5:1.6 -:.4 |"
      "G5! E5:.5 G5 C6:.5! B5 | A5:1.5 G5:.5 E5:1.6 -:.4 | F5 D5:.5 F5 E5:.5 D5";
  static constexpr const char* kMiddle =
      "C6:2! A5 C6 | B5:1.5 A5:.5 G5:2 | B5:2! G5 B5 | A5:1.5 G5:.5 E5:2 |"
      "A5! A5:.5 G5:.5 F5 A5 | G5! G5:.5 F5:.5 E5 G5 | F5 E5:.5 D5:.5 F5 A5 | G5:3";
  static constexpr const char* kSecondPart = "-:17 C6:3 | -:1 C6:2 B5 | A5:4 | B5:3";
  static constexpr const char* kTuneOfCoda = "C5:3 - | A5:2! Ab5:2 | G5:2 E5:2 | F5 D5:.5 F5 E5:.5 D5 | C5:4";

  static constexpr const char* kAnswers =
      "-:4 | -:2.5 A5:.5 C6 | -:4 | -:2.5 B5:.5 D6 | -:4 | -:2.5 C6:.5 E6 | -:4 | -:1 E5:.5 G5:.5 C6:2";
  static constexpr const char* kThirdBelow =
      "E5 C5:.5 E5 F5:.5 E5 | C5:1.5 B4:.5 A4:2 | F5 C5:.5 F5 A5:.5 F5 | D5:1.5 D5:.5 B4:2 |"
      "E5 C5:.5 E5 G5:.5 G5 | E5:1.5 E5:.5 C5:2 | D5 A4:.5 D5 C5:.5 B4 | A4:1.5 C5:.5 E5 A5 |"
      "F5:2 F5:2 | E5:2 C5:2 | D5:2 B4:2";

  static constexpr const char* kBassOfTune =
      "C3:1.5! G2:.5 C3 B2 | A2:1.5! E3:.5 A2 G2 | F2:1.5! C3:.5 F2 F#2 | G2:1.5! D3:.5 G2 B2 |"
      "C3:1.5! G2:.5 C3 E3 | A2:1.5! E3:.5 A2 C3 | D3:1.5! A2:.5 G2 B2";
  static constexpr const char* kBassOfMiddle =
      "F2:2 A2:2 | G2:2 B2:2 | E3:2 B2:2 | A2:2 G2:2 | F3:2 C3:2 | E3:2 C3:2 | D3:2 A2:2 | G2:2 D3 B2";
  static constexpr const char* kBassOfCoda = "A2:1.5 E3:.5 A2 G2 | F2:2 C3 F2 | G2:2 C3:2 | D3:2 G2:2 | C3:5";

  static constexpr const char* kChordsOfTune = " C C Am Am F F G7 G7 C Em Am Am Dm G7 ";
  static constexpr const char* kChordsOfMiddle = " F F G G Em Em Am Am F F C C Dm Dm G G7 ";
  static constexpr const char* kChordsOfCoda = " Am Am F Fm C C Dm G7 ";
  inline static const std::map<std::string, const char*> kFrets{{"C", "0003"},  {"Am", "2000"}, {"F", "2010"},
                                                                {"Fm", "1013"}, {"G", "0232"},  {"G7", "0212"},
                                                                {"Em", "0432"}, {"Dm", "2210"}};

  // The time of a beat in seconds, with a slight random deviation.
  double When(double beat) { return kSeaAlone + m_tempo(beat) + m_random.Between(-0.007, 0.007); }

  // Mixes in a sound at a beat, whose deviation is drawn after the sound's own random numbers.
  void Add(StereoBuffer& buffer, double beat, const Signal& sound, double gain = 1, double side = 0) {
    buffer.Add(When(beat), sound, gain, side);
  }

  // Plays a bar written as eight half beats; a dot extends the previous note.
  template <class Play>
  static void Rhythm(const char* bar, double start, Play play) {
    for (int k = 0; k < 8; ++k) {
      int next = k + 1;
      while (next < 8 && bar[next] == '.') ++next;
      if (bar[k] != '.') play(start + k * 0.5, bar[k], (next - k) * 0.5);
    }
  }

  void Pick(StereoBuffer& buffer, double at, int string, const char* frets, bool thumb) {
    const double hz = ukuleleHz(frets, string), strength = m_random.Vary(thumb ? 0.75 : 0.55, 0.15);
    buffer.Add(at, pluck(thumb ? kNylonThumb : kNylon, hz, 1.3, strength, m_random), 1, -0.1);
  }

  static std::vector<Note> Join(std::initializer_list<std::vector<Note>> parts) {
    std::vector<Note> all;
    for (const auto& part : parts) all.insert(all.end(), part.begin(), part.end());
    return all;
  }

  SoundRandom m_random{301};
  // The tempo falls slightly at the end of each phrase, and most at the end.
  Tempo m_tempo{101,
                0.57,
                {{0, .93},
                 {6, 1},
                 {36, 1},
                 {39, .96},
                 {42, .99},
                 {56, .99},
                 {69, .97},
                 {71, .88},
                 {73, 1},
                 {100, 1},
                 {104, .93},
                 {110, .86},
                 {114, .74},
                 {115.8, .6},
                 {117, .72},
                 {130, .72}}};
};

StereoBuffer intro() {
  Song song;
  StereoBuffer band(Song::kSeconds);
  layer(band, -21, [&](StereoBuffer& buffer) { song.Whistle(buffer); });
  layer(band, -23, [&](StereoBuffer& buffer) { song.Kalimba(buffer); });
  layer(band, -22.5, [&](StereoBuffer& buffer) { song.Ukulele(buffer); });
  layer(band, -24, [&](StereoBuffer& buffer) { song.Bass(buffer); });
  layer(band, -27, [&](StereoBuffer& buffer) { song.HandDrum(buffer); });
  layer(band, -36, [&](StereoBuffer& buffer) { song.Shells(buffer); });
  layer(band, -31, [&](StereoBuffer& buffer) { song.Knocks(buffer); });
  boostHighs(band, 1900, 0.8);
  addReverb(band, 1.3, 3200, 0.15);
  layer(band, -29, [&](StereoBuffer& buffer) { song.Sea(buffer); });
  return band;
}

constexpr SoundKind kMusic{false, -18, -2, 0.35};

}  // namespace

const std::vector<Sound> kSounds = {
    {"MUSIC_Intro", kMusic, intro},
};
