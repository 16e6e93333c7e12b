#include "browser/window_in_use.h"

#include "platform/application.h"

namespace vantorel {

void WindowInUse::Open(const Text& url, bool hidden) {
  CallOnWindowThread([&] {
    window_.service = {hidden, closed_};
    window_.Open();
    window_.超文本浏览框1.Navigate(url);
  });
}

void WindowInUse::Show() {
  CallOnWindowThread([&] {
    if (!window_.service) return;  // the program ends
    window_.service->closed = closed_ = {};
    window_.Open();
  });
}

}  // namespace vantorel
