#include "platform/window/looks.h"

#include <QApplication>
#include <algorithm>
#include <iterator>

#include "platform/application.h"
#include "platform/qt_font.h"
#include "platform/window/look_style.h"
#include "platform/window/program_icon.h"
#include "platform/window/window_body.h"

namespace vantorel {
namespace {

QColor Rgb(QRgb color) { return QColor::fromRgb(color); }

// In the order of their numbers.
const LookColors kLooks[] = {
    // Clear sky
    {.window = Rgb(0xF4F6F9), .field = Rgb(0xFFFFFF), .button = Rgb(0xFFFFFF), .text = Rgb(0x1F2933),
     .faint = Rgb(0x97A1AD), .line = Rgb(0xCBD3DC), .chosen = Rgb(0xDCE9FB), .accent = Rgb(0x2F6FDE),
     .onAccent = Rgb(0xFFFFFF)},
    // Tea leaves
    {.window = Rgb(0xF3F6F1), .field = Rgb(0xFEFFFD), .button = Rgb(0xFEFFFD), .text = Rgb(0x232B24),
     .faint = Rgb(0x96A196), .line = Rgb(0xC9D3C6), .chosen = Rgb(0xDCEBDB), .accent = Rgb(0x3B8257),
     .onAccent = Rgb(0xFFFFFF)},
    // Apricot
    {.window = Rgb(0xFAF5EF), .field = Rgb(0xFFFEFC), .button = Rgb(0xFFFEFC), .text = Rgb(0x33291F),
     .faint = Rgb(0xA99C8D), .line = Rgb(0xDDD0C0), .chosen = Rgb(0xFBE6D0), .accent = Rgb(0xC2621B),
     .onAccent = Rgb(0xFFFFFF)},
    // Lilac
    {.window = Rgb(0xF7F5FA), .field = Rgb(0xFFFFFF), .button = Rgb(0xFFFFFF), .text = Rgb(0x2A2533),
     .faint = Rgb(0xA09AAB), .line = Rgb(0xD3CDDD), .chosen = Rgb(0xE9E1F7), .accent = Rgb(0x7A55B8),
     .onAccent = Rgb(0xFFFFFF)},
    // Night
    {.window = Rgb(0x20242B), .field = Rgb(0x292E37), .button = Rgb(0x323844), .text = Rgb(0xE3E7ED),
     .faint = Rgb(0x7C8694), .line = Rgb(0x454D5B), .chosen = Rgb(0x34496B), .accent = Rgb(0x6FA3F5),
     .onAccent = Rgb(0x14181F)},
    // Stone
    {.window = Rgb(0xF2F2F0), .field = Rgb(0xFFFFFF), .button = Rgb(0xFAFAF9), .text = Rgb(0x262829),
     .faint = Rgb(0x9B9D9D), .line = Rgb(0xCFCFCB), .chosen = Rgb(0xDDE9EA), .accent = Rgb(0x1F7680),
     .onAccent = Rgb(0xFFFFFF)},
};

LookStyle* g_style = nullptr;  // the application's; window thread

}  // namespace

void SetUpLooks() {
  g_style = new LookStyle;
  QApplication::setStyle(g_style);
  QApplication::setFont(QtFont({}));
  QApplication::setWindowIcon(ProgramQIcon());
  UseLook(1);
}

void UseLook(int number) {
  CallOnWindowThread([number] {
    const LookColors& colors = kLooks[std::clamp(number, 1, int(std::size(kLooks))) - 1];
    g_style->SetColors(colors);
    QApplication::setPalette(PaletteOf(colors));
    TellThatLookChanged();
  });
}

}  // namespace vantorel
