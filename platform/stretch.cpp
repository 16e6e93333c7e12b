#include "platform/stretch.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <vector>

namespace vantorel {
namespace {

// The four channels of a pixel at once.
using Pixel = float __attribute__((vector_size(16)));
using Bytes16 = uchar __attribute__((vector_size(16)));
using Shorts = uint16_t __attribute__((vector_size(16)));
using Ints = int32_t __attribute__((vector_size(16)));

Pixel Load(const uchar* pixel) {
  // Bytes to numbers by putting zeros between them; the compiler has nothing as fast.
  int32_t channels;
  std::memcpy(&channels, pixel, sizeof channels);
  const auto bytes = Bytes16(Ints{channels});
  const Bytes16 wider = __builtin_shuffle(
      bytes, Bytes16{}, Bytes16{0, 16, 1, 17, 2, 18, 3, 19, 4, 20, 5, 21, 6, 22, 7, 23});
  const Shorts widest =
      __builtin_shuffle(Shorts(wider), Shorts{}, Shorts{0, 8, 1, 9, 2, 10, 3, 11});
  return __builtin_convertvector(Ints(widest), Pixel);
}

void Store(Pixel pixel, uchar* to) {
  // Rounded, and no channel above the alpha that it was multiplied with.
  pixel += 0.5f;
  const float alpha = std::min(pixel[3], 255.5f);
  const Pixel most = {alpha, alpha, alpha, alpha};
  pixel = pixel < most ? pixel : most;
  pixel = pixel > 0 ? pixel : Pixel{};
  uint64_t pairs[2];
  const Ints rounded = __builtin_convertvector(pixel, Ints);
  std::memcpy(pairs, &rounded, sizeof pairs);
  const uint32_t bytes = uint16_t(pairs[0] | pairs[0] >> 24) | uint32_t(pairs[1] | pairs[1] >> 24)
                                                                   << 16;
  std::memcpy(to, &bytes, sizeof bytes);
}

// How much a neighbour at that distance counts, in pixels of the coarser side. Both keep edges
// sharp where a plain average would blur them.
double WhenShrinking(double x) {  // a sinc in a Hamming window, up to 1
  if (x == 0) return 1;
  const double angle = M_PI * x;
  return std::abs(x) < 1 ? std::sin(angle) / angle * (0.54 + 0.46 * std::cos(angle)) : 0;
}
double WhenEnlarging(double x) {  // cubic, up to 2
  x = std::abs(x);
  if (x < 1) return (1.5 * x - 2.5) * x * x + 1;
  return x < 2 ? ((-0.5 * x + 2.5) * x - 4) * x + 2 : 0;
}

// What each pixel of a stretched line is made of: `taps` neighbours of the line, always as
// many, which is what makes the loops below fast.
struct Shares {
  int taps;
  std::vector<int> first;
  std::vector<float> weights;  // `taps` for each pixel
};

Shares SharesOf(int from, int to, int begin, int count) {
  const double step = double(from) / to, reach = step > 1 ? step : 2;
  const auto weight = [&](double distance) {
    return step > 1 ? WhenShrinking(distance / step) : WhenEnlarging(distance);
  };
  Shares shares{.taps = std::min(from, int(2 * reach) + 1)};
  for (int i = begin; i < begin + count; ++i) {
    const double centre = (i + 0.5) * step - 0.5;
    const int first = std::clamp(int(std::ceil(centre - reach)), 0, from - shares.taps);
    double sum = 0;
    for (int x = first; x < first + shares.taps; ++x) sum += weight(x - centre);
    for (int x = first; x < first + shares.taps; ++x)
      shares.weights.push_back(float(weight(x - centre) / sum));
    shares.first.push_back(first);
  }
  return shares;
}

}  // namespace

QImage Stretched(const QImage& source, QSize size, const QRect& part) {
  if (source.size() == size) return part.size() == size ? source : source.copy(part);
  // Of what shrinks to next to nothing some pixels are enough, and far less memory.
  constexpr int kEnough = 32;
  QImage image = source;
  if (image.width() / kEnough > size.width() || image.height() / kEnough > size.height())
    image = image.scaled(image.size().boundedTo(size * kEnough));
  QImage result(part.size(), image.format());
  if (result.isNull()) return result;
  const Shares columns = SharesOf(image.width(), size.width(), part.x(), part.width());
  const Shares rows = SharesOf(image.height(), size.height(), part.y(), part.height());
  // Lines of the image that were stretched already; each is used by several rows.
  std::vector<std::vector<Pixel>> stretched(rows.taps, std::vector<Pixel>(part.width()));
  std::vector<const Pixel*> used(rows.taps);
  std::vector<Pixel> line(image.width());
  int next = 0;
  for (int y = 0; y < part.height(); ++y) {
    const int first = rows.first[y];
    for (next = std::max(next, first); next < first + rows.taps; ++next) {
      const uchar* const pixels = image.constScanLine(next);
      for (size_t x = 0; x < line.size(); ++x) line[x] = Load(pixels + 4 * x);
      Pixel* const to = stretched[next % rows.taps].data();
      const float* weight = columns.weights.data();
      for (int x = 0; x < part.width(); ++x) {
        Pixel sum{};
        const Pixel* const from = &line[columns.first[x]];
        for (int i = 0; i < columns.taps; ++i) sum += from[i] * *weight++;
        to[x] = sum;
      }
    }
    for (int i = 0; i < rows.taps; ++i) used[i] = stretched[(first + i) % rows.taps].data();
    const float* const weights = &rows.weights[size_t(y) * rows.taps];
    uchar* const to = result.scanLine(y);
    for (int x = 0; x < part.width(); ++x) {
      Pixel sum{};
      for (int i = 0; i < rows.taps; ++i) sum += used[i][x] * weights[i];
      Store(sum, to + 4 * x);
    }
  }
  return result;
}

}  // namespace vantorel
