#include "platform/browser/page.h"

#include <QAction>
#include <QPointer>
#include <QScreen>
#include <QTimer>
#include <QWebEngineScript>

#include "platform/browser/profile.h"
#include "platform/cookies.h"
#include "platform/qt_cookie.h"

namespace vantorel {
namespace {

// A window that a page has opened. Its title says whose page it is, since it has no address line.
class PopupWindow : public QWebEngineView {
 public:
  explicit PopupWindow(QWebEngineView* opener) : QWebEngineView(opener->window()), opener_(opener) {
    setWindowFlag(Qt::Window);
    setAttribute(Qt::WA_DeleteOnClose);
    auto* const page = new BrowserPage(this);
    setPage(page);
    connect(page, &QWebEnginePage::windowCloseRequested, this, &QWidget::close);
    connect(page, &QWebEnginePage::geometryChangeRequested, this,
            [this](const QRect& wanted) { Resize(wanted.size()); });
    connect(page, &QWebEnginePage::titleChanged, this,
            [this](const QString& title) { setWindowTitle(url().host() + u" - "_qs + title); });
    Resize({900, 600});
    connect(page, &QWebEnginePage::urlChanged, this, &PopupWindow::ShowOrGoOn);
    QTimer::singleShot(200, this, &PopupWindow::ShowOrGoOn);  // its opener may write the page
  }

 private:
  // The page behind a mere link to a new tab knows nothing of the one before, so nothing would
  // go on there: it is shown in the place of that one.
  void ShowOrGoOn() {
    if (isVisible()) return;
    const auto decide = [this](const QVariant& alone) {
      if (!alone.isValid()) return;  // the page went away before it could answer
      if (!alone.toBool()) return show();
      if (!opener_ || !IsWebAddress(url())) return;
      opener_->load(url());
      deleteLater();
    };
    page()->runJavaScript(u"!window.opener"_qs, QWebEngineScript::ApplicationWorld, decide);
  }

  // In the middle of its owner; pages ask for places of which they know nothing.
  void Resize(const QSize& wanted) {
    const QRect free = screen()->availableGeometry().adjusted(20, 50, -20, -20);
    QRect place({}, wanted.expandedTo({300, 200}).boundedTo(free.size()));
    place.moveCenter(parentWidget()->geometry().center());
    place.moveTop(qMax(free.top(), qMin(place.top(), free.bottom() - place.height())));
    place.moveLeft(qMax(free.left(), qMin(place.left(), free.right() - place.width())));
    setGeometry(place);
  }

  const QPointer<QWebEngineView> opener_;
};

}  // namespace

bool IsWebAddress(const QUrl& url) { return url.scheme() == u"http" || url.scheme() == u"https"; }

BrowserPage::BrowserPage(QWebEngineView* view) : QWebEnginePage(TheProfile(), view), view_(view) {
  // Its menu offers what nobody here would do.
  for (const WebAction none :
       {SavePage, ViewSource, DownloadLinkToDisk, DownloadImageToDisk, DownloadMediaToDisk}) {
    action(none)->setVisible(false);
  }
  connect(this, &QWebEnginePage::loadFinished, this, [this](bool arrived) {
    if (arrived) restarts_ = 0;
  });
}

bool BrowserPage::IsSeen() const {
  return view_->isVisible() && !view_->testAttribute(Qt::WA_DontShowOnScreen);
}

bool BrowserPage::acceptNavigationRequest(const QUrl& url, NavigationType type, bool isMainFrame) {
  // The script of a login page may lead on as soon as its request has been answered.
  const bool leadsOn = isMainFrame && cameOverHttps_ &&
                       (type == NavigationTypeLinkClicked || type == NavigationTypeOther);
  if ((type == NavigationTypeRedirect || leadsOn) && !MayFollowRedirect(url, isMainFrame)) {
    return false;
  }
  if (isMainFrame) {
    cameOverHttps_ = url.scheme() == u"https";
    redirectedTo_.clear();
  }
  // Windows and frames that a page fills by itself begin without an address.
  const bool own = url.scheme() == u"about" ||
                   (!isMainFrame && (url.scheme() == u"data" || url.scheme() == u"blob"));
  return own || IsWebAddress(url);
}

// A redirect to plain http would take the login along (https_guard.h). The page is asked for anew
// instead, a moment later: a login sets its cookies in the very reply that redirects, and the store
// must have heard of them.
bool BrowserPage::MayFollowRedirect(const QUrl& url, bool isMainFrame) {
  constexpr std::chrono::milliseconds kCookiesKnownAfter{500};
  constexpr int kMostRestarts = 5;
  if (url.scheme() != u"http") return true;
  const bool hasLogin = HasHttpsCookiesFor(TextOfBytes(url.toEncoded()));
  if (!isMainFrame || (!hasLogin && !cameOverHttps_)) return !hasLogin;
  if (++restarts_ <= kMostRestarts) {
    redirectedTo_ = url;
    QTimer::singleShot(kCookiesKnownAfter, this, [this, url] {
      if (redirectedTo_ == url) load(url);
    });
  }
  return false;
}

QWebEnginePage* BrowserPage::createWindow(WebWindowType) {
  return IsSeen() ? (new PopupWindow(view_))->page() : nullptr;
}

void BrowserPage::javaScriptAlert(const QUrl& site, const QString& message) {
  if (IsSeen()) QWebEnginePage::javaScriptAlert(site, message);
}
bool BrowserPage::javaScriptConfirm(const QUrl& site, const QString& message) {
  return IsSeen() && QWebEnginePage::javaScriptConfirm(site, message);
}
bool BrowserPage::javaScriptPrompt(const QUrl& site, const QString& message,
                                   const QString& proposal, QString* answer) {
  return IsSeen() && QWebEnginePage::javaScriptPrompt(site, message, proposal, answer);
}

}  // namespace vantorel
