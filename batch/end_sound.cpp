/*
 * Computes the sound in code, so no sound file is needed: Samples mixes three decaying notes into
 * 16-bit values, and EndSound puts the WAVE header before them, once, at the first call.
 */
#include "batch/end_sound.h"

#include <cmath>
#include <numbers>

namespace vantorel {
namespace {

constexpr int kRate = 22050;

// Lowest byte first, as WAVE wants it: 16 in four bytes is 10 00 00 00 in hex.
void AddNumber(std::string& data, uint32_t number, int bytes) {
  for (int i = 0; i < bytes; ++i) data += static_cast<char>(number >> (8 * i) & 0xFF);
}

std::string Samples() {
  struct Note {
    double start, pitch;
  };
  constexpr Note kNotes[] = {{0, 659.3}, {0.16, 784.0}, {0.32, 1046.5}};
  std::string samples;
  for (int i = 0; i < kRate * 12 / 10; ++i) {
    const double now = static_cast<double>(i) / kRate;
    double level = 0;
    for (const Note& note : kNotes) {
      const double t = now - note.start;
      if (t < 0) continue;
      const double turn = 2 * std::numbers::pi * note.pitch * t;
      level += std::exp(-5 * t) * (std::sin(turn) + 0.3 * std::sin(2 * turn));
    }
    // Each note reaches 1.3 at most, so three stay within 3.9 * 6000 = 23400, below the 16-bit
    // limit of 32767. The low two bytes of a negative number are its 16-bit form.
    AddNumber(samples, static_cast<uint32_t>(static_cast<int>(level * 6000)), 2);
  }
  return samples;
}

}  // namespace

const Bytes& EndSound() {
  static const Bytes sound = [] {
    const std::string samples = Samples();
    std::string wave = "RIFF";
    // The size leaves out the first 8 of the 44 header bytes. 26460 samples make 52920 bytes, so
    // 52956 stands here.
    AddNumber(wave, 36 + static_cast<uint32_t>(samples.size()), 4);
    wave += "WAVEfmt ";
    AddNumber(wave, 16, 4);
    AddNumber(wave, 1, 2);  // PCM
    AddNumber(wave, 1, 2);  // one channel
    AddNumber(wave, kRate, 4);
    AddNumber(wave, kRate * 2, 4);
    AddNumber(wave, 2, 2);
    AddNumber(wave, 16, 2);
    wave += "data";
    AddNumber(wave, static_cast<uint32_t>(samples.size()), 4);
    return Bytes(wave + samples);
  }();
  return sound;
}

}  // namespace vantorel
