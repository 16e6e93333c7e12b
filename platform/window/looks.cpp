#include "platform/window/looks.h"

#include <QApplication>
#include <QPointer>
#include <algorithm>
#include <iterator>

#include "platform/application.h"
#include "platform/qt_font.h"
#include "platform/window/look_style.h"
#include "platform/window/program_icon.h"
#include "platform/window/window_body.h"

namespace vantorel {
namespace {

// In the order of their numbers: clear sky, tea leaves, apricot, lilac, night, stone.
const LookColors kLooks[] = {
    // window   field     button    text      faint     line      chosen    accent    on it
    {0xF4F6F9, 0xFFFFFF, 0xFFFFFF, 0x1F2933, 0x97A1AD, 0xCBD3DC, 0xDCE9FB, 0x2F6FDE, 0xFFFFFF},
    {0xF3F6F1, 0xFEFFFD, 0xFEFFFD, 0x232B24, 0x96A196, 0xC9D3C6, 0xDCEBDB, 0x3B8257, 0xFFFFFF},
    {0xFAF5EF, 0xFFFEFC, 0xFFFEFC, 0x33291F, 0xA99C8D, 0xDDD0C0, 0xFBE6D0, 0xC2621B, 0xFFFFFF},
    {0xF7F5FA, 0xFFFFFF, 0xFFFFFF, 0x2A2533, 0xA09AAB, 0xD3CDDD, 0xE9E1F7, 0x7A55B8, 0xFFFFFF},
    {0x20242B, 0x292E37, 0x323844, 0xE3E7ED, 0x7C8694, 0x454D5B, 0x34496B, 0x6FA3F5, 0x14181F},
    {0xF2F2F0, 0xFFFFFF, 0xFAFAF9, 0x262829, 0x9B9D9D, 0xCFCFCB, 0xDDE9EA, 0x1F7680, 0xFFFFFF},
};

// Window thread.
QPointer<LookStyle> g_style;  // the application's, which deletes it for another one
int g_look = 1;
bool g_isChanging = false;

}  // namespace

void SetUpLooks() {
  QApplication::setFont(QtFont({}));
  QApplication::setWindowIcon(ProgramQIcon());
  UseLook(1);
}

void UseLook(int number) {
  CallOnWindowThread([number] {
    g_isChanging = true;
    g_look = std::clamp(number, 1, int(std::size(kLooks)));
    const LookColors& colors = kLooks[g_look - 1];
    if (!g_style) {
      QApplication::setStyle(g_style = new LookStyle);
      QObject::connect(g_style, &QObject::destroyed, KeepLook);
    }
    g_style->SetColors(colors);
    QApplication::setPalette(PaletteOf(colors));
    TellThatLookChanged();
    g_isChanging = false;
  });
}

void KeepLook() {
  if (!g_isChanging) PostToWindowThread([] { UseLook(g_look); });
}

}  // namespace vantorel
