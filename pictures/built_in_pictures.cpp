#include "pictures/built_in_pictures.h"

// The files stand in the program as they are.
#define EMBED(name, file)                                                              \
  asm(".section .rodata\n.globl " #name ", " #name "_end\n" #name ":\n.incbin \"" file \
      "\"\n" #name "_end:\n.text\n");                                                  \
  extern "C" const char name[], name##_end[]

EMBED(vantorel_mark, "pictures/data/mark.png");
EMBED(vantorel_sample, "pictures/data/sample.jpg");

namespace vantorel {

const Picture& BuiltInMark() {
  static const Picture mark =
      Picture::Decode(Bytes(vantorel_mark, vantorel_mark_end - vantorel_mark));
  return mark;
}

const Bytes& SamplePhotograph() {
  static const Bytes photograph(vantorel_sample, vantorel_sample_end - vantorel_sample);
  return photograph;
}

}  // namespace vantorel
