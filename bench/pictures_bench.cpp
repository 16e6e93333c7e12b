// Every picture of a batch may get a text, a mark and a width limit.
// clang-format off
#include <cstdio>  // jpeglib.h needs it first
#include <jpeglib.h>
// clang-format on
#include <stdlib.h>

#include <atomic>
#include <thread>

#include "bench/ratio.h"
#include "pictures/picture_edit.h"
#include "platform/application.h"
#include "platform/disk.h"
#include "platform/settings.h"
#include "tests/support/test_folder.h"

namespace vantorel {
namespace {

constexpr int kSide = 800, kQuality = 90;

// Soft shapes with fine detail, as a photograph has them.
Bytes Photograph() {
  Canvas canvas(kSide, kSide, 0xC0D0E0);
  uint32_t random = 1;
  for (int i = 0; i < 3000; ++i) {
    random = random * 1'664'525 + 1'013'904'223;
    Canvas patch(2, 2, random >> 8);
    patch.Draw(Canvas(1, 2, random >> 4 & 0xFFFFFF).picture(), {0, 0, 1, 2});
    const int size = 4 + (random >> 26);
    canvas.Draw(patch.picture(), {int(random % kSide), int((random >> 12) % kSide), size, size});
  }
  return EncodeJpeg(canvas.picture(), {.quality = kQuality});
}

const Text& Folder() {
  static const TestFolder temporary;
  static const Text folder = [] {
    const Text path = temporary.path();
    g_settingsPath = path + "\\dorv_set.ini";
    const std::pair<TextView, TextView> settings[] = {
        {"图片品质", "90"}, {"文字水印内容中", "a"}, {"水印宽度", "100"}, {"水印高度", "50"}};
    for (const auto& [key, value] : settings) StoreSetting("下图水印", key, value);
    return path;
  }();
  return folder;
}

void Mark(TextView path, int width = kSide) {
  PictureEdit edit(path);
  edit.AddText("商品标题");
  edit.AddMark();
  edit.ShrinkTo(width);
  edit.Store();
}

void DecodeAndEncode(const Bytes& photograph) {
  jpeg_error_mgr errors;
  jpeg_decompress_struct from;
  from.err = jpeg_std_error(&errors);
  jpeg_create_decompress(&from);
  jpeg_mem_src(&from, reinterpret_cast<const unsigned char*>(photograph.data()), photograph.size());
  jpeg_read_header(&from, TRUE);
  jpeg_start_decompress(&from);
  std::vector<unsigned char> pixels(size_t(kSide) * kSide * 3);
  const auto line = [&](unsigned number) { return pixels.data() + size_t(number) * kSide * 3; };
  while (from.output_scanline < from.output_height) {
    JSAMPROW row = line(from.output_scanline);
    jpeg_read_scanlines(&from, &row, 1);
  }
  jpeg_finish_decompress(&from);
  jpeg_destroy_decompress(&from);

  jpeg_compress_struct to;
  to.err = &errors;
  jpeg_create_compress(&to);
  unsigned char* file = nullptr;
  unsigned long size = 0;
  jpeg_mem_dest(&to, &file, &size);
  to.image_width = to.image_height = kSide;
  to.input_components = 3;
  to.in_color_space = JCS_RGB;
  jpeg_set_defaults(&to);
  jpeg_set_quality(&to, kQuality, TRUE);
  to.optimize_coding = TRUE;
  jpeg_start_compress(&to, TRUE);
  while (to.next_scanline < to.image_height) {
    JSAMPROW row = line(to.next_scanline);
    jpeg_write_scanlines(&to, &row, 1);
  }
  jpeg_finish_compress(&to);
  jpeg_destroy_compress(&to);
  free(file);
}

void OnePictureAgainstLibjpeg(benchmark::State& state) {
  const Text path = Folder() + "\\1.jpg";
  const Bytes photograph = Photograph();
  WriteFile(path, photograph);
  Mark(path);  // the first text also loads its font
  MeasureRatio(
      state, 1.5, [&] { Mark(path); }, [&] { DecodeAndEncode(photograph); });
}
BENCHMARK(OnePictureAgainstLibjpeg);

void EightThreadsAgainstOne(benchmark::State& state) {
  const Bytes photograph = Photograph();
  const auto process = [&](int threads) {
    std::atomic<int> next = 0;
    std::vector<std::jthread> workers;
    for (int i = 0; i < threads; ++i) {
      workers.emplace_back([&] {
        for (int number = next++; number < 100; number = next++) {
          const Text path = Folder() + "\\" + NumberText(number) + ".jpg";
          WriteFile(path, photograph);
          Mark(path, 600);
        }
      });
    }
  };
  MeasureRatio(
      state, 0.2, [&] { process(8); }, [&] { process(1); });
}
BENCHMARK(EightThreadsAgainstOne)->Iterations(3)->UseRealTime();

}  // namespace
}  // namespace vantorel

int main(int argc, char** argv) {
  setenv("QT_QPA_PLATFORM", "offscreen", 0);
  benchmark::Initialize(&argc, argv);
  vantorel::Application application(argc, argv);  // texts need fonts
  benchmark::RunSpecifiedBenchmarks();
}
