// Pictures whose colours mean what their profile says. Only included inside platform/.
#pragma once

#include <QImage>

namespace vantorel {

enum class Channels { kRgb, kInvertedCmyk };

// Gives a picture the colours that it is shown with, in sRGB, which is what pictures without a
// profile are taken for. False when the profile is none for such a picture, which then stays as
// it is. CMYK comes in the four bytes of Format_RGB32.
bool ConvertToSrgb(QImage& image, const QByteArray& profile, Channels channels = Channels::kRgb);

}  // namespace vantorel
