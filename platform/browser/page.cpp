#include "platform/browser/page.h"

#include <QScreen>

#include "platform/browser/profile.h"

namespace vantorel {
namespace {

// A window that a page has opened. Its title says whose page it is, since it has no address line.
class PopupWindow : public QWebEngineView {
 public:
  explicit PopupWindow(QWidget* owner) : QWebEngineView(owner) {
    setWindowFlag(Qt::Window);
    setAttribute(Qt::WA_DeleteOnClose);
    auto* const page = new Page(this);
    setPage(page);
    connect(page, &QWebEnginePage::windowCloseRequested, this, &QWidget::close);
    connect(page, &QWebEnginePage::geometryChangeRequested, this, &PopupWindow::Place);
    connect(page, &QWebEnginePage::titleChanged, this, [this](const QString& title) {
      setWindowTitle(url().host() + u" - "_qs + title);
    });
    Place({owner->geometry().topLeft() + QPoint(40, 40), QSize(900, 640)});
    show();
  }

 private:
  void Place(const QRect& wanted) {
    const QRect screen = this->screen()->availableGeometry();
    QRect place(wanted.topLeft(), wanted.size().expandedTo({300, 200}).boundedTo(screen.size()));
    place.moveRight(qMin(place.right(), screen.right()));
    place.moveBottom(qMin(place.bottom(), screen.bottom()));
    place.moveLeft(qMax(place.left(), screen.left()));
    place.moveTop(qMax(place.top(), screen.top()));
    setGeometry(place);
  }
};

}  // namespace

bool IsWebAddress(const QUrl& url) {
  return url.scheme() == u"http" || url.scheme() == u"https";
}

Page::Page(QWebEngineView* view) : QWebEnginePage(TheProfile(), view), view_(view) {}

bool Page::acceptNavigationRequest(const QUrl& url, NavigationType, bool isMainFrame) {
  // Windows and frames that a page fills by itself begin without an address.
  const bool own = url.scheme() == u"about" ||
                   (!isMainFrame && (url.scheme() == u"data" || url.scheme() == u"blob"));
  return own || IsWebAddress(url);
}

QWebEnginePage* Page::createWindow(WebWindowType) {
  return view_->isVisible() ? (new PopupWindow(view_->window()))->page() : nullptr;
}

void Page::javaScriptAlert(const QUrl& site, const QString& message) {
  if (view_->isVisible()) QWebEnginePage::javaScriptAlert(site, message);
}
bool Page::javaScriptConfirm(const QUrl& site, const QString& message) {
  return view_->isVisible() && QWebEnginePage::javaScriptConfirm(site, message);
}
bool Page::javaScriptPrompt(const QUrl& site, const QString& message, const QString& proposal,
                            QString* answer) {
  return view_->isVisible() &&
         QWebEnginePage::javaScriptPrompt(site, message, proposal, answer);
}

}  // namespace vantorel
