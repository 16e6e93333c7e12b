#include "pictures/built_in_pictures.h"

// The files stand in the program as they are.
#define EMBED(name, file)                                                              \
  asm(".section .rodata\n.globl " #name ", " #name "_end\n" #name ":\n.incbin \"" file \
      "\"\n" #name "_end:\n.text\n");                                                  \
  extern "C" const char name[], name##_end[]

EMBED(vantorel_mark, "pictures/data/mark.png");
EMBED(vantorel_sample, "pictures/data/sample.jpg");

namespace vantorel {
namespace {

Picture Embedded(const char* begin, const char* end) {
  return Picture::Decode(Bytes(begin, end - begin));
}

}  // namespace

const Picture& BuiltInMark() {
  static const Picture mark = Embedded(vantorel_mark, vantorel_mark_end);
  return mark;
}

const Picture& SamplePhotograph() {
  static const Picture photograph = Embedded(vantorel_sample, vantorel_sample_end);
  return photograph;
}

}  // namespace vantorel
