/*
 * Decodes JPEG data into Qt images, encodes such images again, and reads a picture's size or noted
 * turn from its header alone. Each public function puts a `Decoder` or `Encoder` on its own stack
 * and passes it to a helper that calls setjmp before its first call into libjpeg. An error
 * anywhere in the library jumps back into that helper, which returns false, and the caller then
 * gives an empty result or no turn. The codec's destructor runs afterwards in the public function
 * and frees what the library holds.
 */
#include "platform/jpeg.h"

#include <cstdio>
// Needs <cstdio> in front.
#include <jerror.h>
#include <jpeglib.h>

#include <QDataStream>
#include <csetjmp>
#include <cstdlib>

#include "platform/srgb.h"

namespace vantorel {
namespace {

// libjpeg leaves through longjmp, which runs no destructors: whatever has one lives outside of
// the function that calls setjmp.
struct Errors : jpeg_error_mgr {
  // Good only while the function that called setjmp still runs. After `Measure` or `Decode` has
  // returned, just read fields and destroy the codec.
  std::jmp_buf leave;
  bool damaged = false;

  Errors() {
    jpeg_std_error(this);
    error_exit = [](j_common_ptr codec) { std::longjmp(Of(codec).leave, 1); };
    // libjpeg fills up missing or broken picture data and goes on with a mere warning, so these
    // codes are noted here for `Decode` to refuse the picture at its end.
    emit_message = [](j_common_ptr codec, int) {
      switch (codec->err->msg_code) {  // other warnings harm no pixel
        case JWRN_HIT_MARKER:
        case JWRN_HUFF_BAD_CODE:
        case JWRN_MUST_RESYNC: Of(codec).damaged = true;
      }
    };
  }
  static Errors& Of(j_common_ptr codec) { return static_cast<Errors&>(*codec->err); }
};

struct Decoder : jpeg_decompress_struct {
  Errors errors;
  JOCTET* profile = nullptr;
  unsigned profileSize = 0;
  // The zeroed base lets the destructor run even if creating the codec failed. `err` points into
  // the object itself, so a copy would report to the wrong `Errors`.
  Decoder() : jpeg_decompress_struct() { err = &errors; }
  ~Decoder() {
    jpeg_destroy_decompress(this);
    std::free(profile);
  }
};

struct Encoder : jpeg_compress_struct {
  Errors errors;
  unsigned char* result = nullptr;
  unsigned long size = 0;
  Encoder() : jpeg_compress_struct() { err = &errors; }
  ~Encoder() {
    jpeg_destroy_compress(this);
    std::free(result);
  }
};

bool ReadHeader(Decoder& decoder, const Bytes& data) {
  jpeg_create_decompress(&decoder);
  jpeg_mem_src(&decoder, reinterpret_cast<const unsigned char*>(data.data()), data.size());
  // Markers are dropped unless asked for before the header is read; `TurnOfJpeg` and the reading
  // of the profile depend on these two.
  jpeg_save_markers(&decoder, JPEG_APP0 + 1, 0xFFFF);  // EXIF data
  jpeg_save_markers(&decoder, JPEG_APP0 + 2, 0xFFFF);  // profiles
  return jpeg_read_header(&decoder, TRUE) == JPEG_HEADER_OK;
}

// Each scan of a progressive picture goes over all of it, and a small file can hold thousands.
constexpr int kMostScans = 200;

// libjpeg calls this as it works through the data. At scan 201 it leaves by the same longjmp as
// any error, so `Decode` returns false.
void StopAtTooManyScans(j_common_ptr codec) {
  if (reinterpret_cast<j_decompress_ptr>(codec)->input_scan_number > kMostScans)
    codec->err->error_exit(codec);
}

// Printers' colours without a word on the inks that they are meant for.
void MakeRgb(QImage& image) {
  for (int y = 0; y < image.height(); ++y) {
    uchar* const line = image.scanLine(y);
    for (uchar* p = line; p < line + 4 * image.width(); p += 4) {
      const int black = p[3];
      // 255 means no ink here. The bytes 255, 128, 0 with black 128 give red 128, green 64 and
      // blue 0. All three are worked out first, since blue and red overwrite bytes that are still
      // needed.
      const uchar red = p[0] * black / 255, green = p[1] * black / 255, blue = p[2] * black / 255;
      p[0] = blue, p[1] = green, p[2] = red, p[3] = 255;
    }
  }
}

bool Decode(Decoder& decoder, const Bytes& data, QImage& image) {
  jpeg_progress_mgr progress{};
  if (setjmp(decoder.errors.leave)) return false;
  if (!ReadHeader(decoder, data)) return false;
  const int width = int(decoder.image_width), height = int(decoder.image_height);
  // In 64 bits, because 65500 by 65500 pixels would overflow an int. It stands before the image is
  // allocated.
  if (qint64(width) * height > kMostPixels) return false;
  jpeg_read_icc_profile(&decoder, &decoder.profile, &decoder.profileSize);
  progress.progress_monitor = StopAtTooManyScans;
  decoder.progress = &progress;
  const bool cmyk = decoder.jpeg_color_space == JCS_CMYK || decoder.jpeg_color_space == JCS_YCCK;
  // libjpeg doesn't turn inks into RGB, so they go into the image as they are, also four bytes a
  // pixel, and `DecodeJpeg` converts them.
  decoder.out_color_space = cmyk ? JCS_CMYK : JCS_EXT_BGRA;
  jpeg_start_decompress(&decoder);
  image = QImage(width, height, QImage::Format_RGB32);
  if (image.isNull()) return false;
  while (decoder.output_scanline < decoder.output_height) {
    uchar* line = image.scanLine(int(decoder.output_scanline));
    jpeg_read_scanlines(&decoder, &line, 1);
  }
  return !decoder.errors.damaged;
}

bool Encode(Encoder& encoder, const QImage& image, const JpegOptions& options) {
  if (setjmp(encoder.errors.leave)) return false;
  jpeg_create_compress(&encoder);
  jpeg_mem_dest(&encoder, &encoder.result, &encoder.size);
  encoder.image_width = JDIMENSION(image.width());
  encoder.image_height = JDIMENSION(image.height());
  encoder.input_components = 4;
  encoder.in_color_space = JCS_EXT_BGRX;
  // Chooses its defaults by `in_color_space`, which must be set by now, and overwrites the
  // settings made below if it comes after them.
  jpeg_set_defaults(&encoder);
  if (options.grey) jpeg_set_colorspace(&encoder, JCS_GRAYSCALE);
  jpeg_set_quality(&encoder, options.quality, TRUE);
  encoder.optimize_coding = TRUE;
  encoder.smoothing_factor = options.smoothing;
  jpeg_start_compress(&encoder, TRUE);
  while (encoder.next_scanline < encoder.image_height) {
    // libjpeg only reads it.
    uchar* line = const_cast<uchar*>(image.constScanLine(int(encoder.next_scanline)));
    jpeg_write_scanlines(&encoder, &line, 1);
  }
  // Writes out the last bytes and sets `result` and `size` to the finished file; they mean nothing
  // before.
  jpeg_finish_compress(&encoder);
  return true;
}

bool Measure(Decoder& decoder, const Bytes& data) {
  return !setjmp(decoder.errors.leave) && ReadHeader(decoder, data);
}

// From 1 to 8, as the camera noted it, else 0. The data is laid out as a TIFF file, whose first
// list of entries is about the photograph and the next one about its thumbnail.
int OrientationIn(const QByteArray& exif) {
  QDataStream stream(exif);
  if (exif.startsWith("II")) stream.setByteOrder(QDataStream::LittleEndian);
  quint32 list = 0;
  quint16 entries = 0;
  stream.skipRawData(4);
  stream >> list;
  // Offsets count from the start of the TIFF data. With a list at 8, the number of entries is at 8
  // and the entries, 12 bytes each, begin at 10 and 22.
  if (list > quint32(exif.size()) || !stream.device()->seek(list)) return 0;
  stream >> entries;
  for (; entries > 0 && !stream.atEnd(); --entries) {
    quint16 tag = 0, type = 0, value = 0, unused = 0;
    quint32 count = 0;
    stream >> tag >> type >> count >> value >> unused;
    constexpr int kOrientation = 0x112, kShort = 3;
    // The limit of 8 keeps the result within the nine places of `kTurns`.
    if (tag == kOrientation) return type == kShort && value <= 8 ? value : 0;
  }
  return 0;
}

}  // namespace

QSize MeasureJpeg(const Bytes& data) {
  Decoder decoder;
  if (!Measure(decoder, data)) return {};
  return {int(decoder.image_width), int(decoder.image_height)};
}

QImageIOHandler::Transformations TurnOfJpeg(const Bytes& data) {
  using enum QImageIOHandler::Transformation;
  constexpr QImageIOHandler::Transformation kTurns[] = {
      TransformationNone,     TransformationNone,
      TransformationMirror,   TransformationRotate180,
      TransformationFlip,     TransformationFlipAndRotate90,
      TransformationRotate90, TransformationMirrorAndRotate90,
      TransformationRotate270};
  // The length is given because the literal would otherwise end at its first zero byte.
  constexpr std::string_view kExif("Exif\0\0", 6);
  Decoder decoder;
  if (!Measure(decoder, data)) return TransformationNone;
  for (auto* marker = decoder.marker_list; marker; marker = marker->next) {
    const QByteArrayView content(marker->data, marker->data_length);
    if (marker->marker == JPEG_APP0 + 1 && content.startsWith(kExif))
      return kTurns[OrientationIn(content.sliced(kExif.size()).toByteArray())];
  }
  return TransformationNone;
}

// The pixels stay as they are stored; the turn from `TurnOfJpeg` is not applied.
QImage DecodeJpeg(const Bytes& data) {
  Decoder decoder;
  QImage image;
  if (!Decode(decoder, data, image)) return {};
  // Not a copy: the bytes belong to `decoder`, which must outlive it. Without a profile it is
  // empty.
  const auto profile =
      QByteArray::fromRawData(reinterpret_cast<const char*>(decoder.profile), decoder.profileSize);
  if (decoder.out_color_space != JCS_CMYK) {
    ConvertToSrgb(image, profile);
    return image;
  }
  // Every program that writes printers' colours stores them the other way round.
  if (!ConvertToSrgb(image, profile, Channels::kInvertedCmyk)) MakeRgb(image);
  return image;
}

Bytes EncodeJpegImage(const QImage& image, const JpegOptions& options) {
  Encoder encoder;
  return Encode(encoder, image, options) ? Bytes(encoder.result, encoder.size) : Bytes();
}

}  // namespace vantorel
