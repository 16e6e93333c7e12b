#include "platform/browser/page.h"

#include <QAction>
#include <QMimeDatabase>
#include <QScreen>
#include <QWebEngineScript>
#include <QWindow>

#include "platform/browser/profile.h"
#include "platform/cookies.h"
#include "platform/file_box.h"
#include "platform/qt_cookie.h"
#include "platform/qt_text.h"

namespace vantorel {
namespace {

using namespace Qt::StringLiterals;

// A window that a page has opened. Its title says whose page it is, since it has no address line.
class PopupWindow : public QWebEngineView {
 public:
  explicit PopupWindow(QWebEngineView* opener) : QWebEngineView(opener->window()), opener_(opener) {
    setWindowFlag(Qt::Window);
    setAttribute(Qt::WA_DeleteOnClose);
    auto* const page = new BrowserPage(this);
    setPage(page);
    connect(page, &QWebEnginePage::windowCloseRequested, this, &QWidget::close);
    connect(opener, &QObject::destroyed, this, &QObject::deleteLater);
    connect(page, &QWebEnginePage::geometryChangeRequested, this,
            [this](const QRect& wanted) { Resize(wanted.size()); });
    connect(page, &QWebEnginePage::titleChanged, this,
            [this](const QString& title) { setWindowTitle(url().host() + u" - "_s + title); });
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
    page()->runJavaScript(u"!window.opener"_s, QWebEngineScript::ApplicationWorld, decide);
  }

  // In the middle of its owner; pages ask for places of which they know nothing.
  void Resize(const QSize& wanted) {
    const QRect free = parentWidget()->screen()->availableGeometry().adjusted(20, 50, -20, -20);
    QRect place({}, wanted.expandedTo({300, 200}).boundedTo(free.size()));
    place.moveCenter(parentWidget()->geometry().center());
    place.moveTop(qMax(free.top(), qMin(place.top(), free.bottom() - place.height())));
    place.moveLeft(qMax(free.left(), qMin(place.left(), free.right() - place.width())));
    setGeometry(place);
  }

  const QPointer<QWebEngineView> opener_;
};

// What a page takes: "image/*", "image/png" or ".png".
QStringList FiltersFor(const QStringList& types) {
  QStringList patterns;
  for (const QString& type : types) {
    if (type.startsWith(u'.')) {
      patterns << u'*' + type;
    } else if (!type.endsWith(u"/*")) {
      patterns << QMimeDatabase().mimeTypeForName(type).globPatterns();
    } else {
      for (const QMimeType& known : QMimeDatabase().allMimeTypes()) {
        if (known.name().startsWith(type.chopped(1))) patterns << known.globPatterns();
      }
    }
  }
  QStringList filters{QtText("所有文件 (*)")};
  if (!patterns.isEmpty()) filters.prepend(QtText("可选的文件 (") + patterns.join(u' ') + u')');
  return filters;
}

}  // namespace

bool IsWebAddress(const QUrl& url) { return url.scheme() == u"http" || url.scheme() == u"https"; }

BrowserPage::BrowserPage(QWebEngineView* view) : QWebEnginePage(TheProfile(), view), view_(view) {
  // Its menu offers what nobody here would do.
  for (const WebAction none :
       {SavePage, ViewSource, DownloadLinkToDisk, DownloadImageToDisk, DownloadMediaToDisk}) {
    action(none)->setVisible(false);
  }
  connect(this, &QWebEnginePage::loadingChanged, this, &BrowserPage::Ended);
  connect(this, &QWebEnginePage::urlChanged, this, [this] { isLeaving_ = false; });
  // A network may swallow what is meant for the https port.
  patience_.setSingleShot(true);
  patience_.setInterval(std::chrono::seconds(10));
  connect(&patience_, &QTimer::timeout, this, [this] {
    AskPlainly(HttpsGuard::kHost);
    if (goesOn()) triggerAction(Stop);
  });
  connect(this, &QWebEnginePage::loadProgress, this, [this](int progress) {
    if (progress > 0) patience_.stop();
  });
}

bool BrowserPage::IsSeen() const {
  return view_ && view_->isVisible() && !view_->testAttribute(Qt::WA_DontShowOnScreen);
}

bool BrowserPage::acceptNavigationRequest(const QUrl& url, NavigationType type, bool isMainFrame) {
  if (onOpen) onOpen(url);
  const bool isSecured = TheHttpsGuard().Secures(url, isMainFrame);
  // The script of a login page may lead on as soon as its request has been answered.
  const bool leadsOn = isMainFrame && !isSecured && asked_.scheme() == u"https" &&
                       (type == NavigationTypeLinkClicked || type == NavigationTypeOther);
  if ((type == NavigationTypeRedirect || leadsOn) && !MayFollowRedirect(url, isMainFrame)) {
    return false;
  }
  if (isMainFrame) {
    next_.clear();
    // The guard has turned to https, which may be in vain.
    const bool isTry = url == OverHttps(asked_) && TheHttpsGuard().Secures(asked_, true);
    plain_ = isTry ? asked_ : QUrl();
    isTry ? patience_.start() : patience_.stop();
    asked_ = url;
    isLeaving_ = true;
  }
  // Windows and frames that a page fills by itself begin without an address.
  const bool own = url.scheme() == u"about" ||
                   (!isMainFrame && (url.scheme() == u"data" || url.scheme() == u"blob"));
  return own || IsWebAddress(url);
}

// A redirect to plain http would take the login along (https_guard.h), and show a page that others
// may have written. The page is asked for anew instead, a moment later: a login sets its cookies in
// the very reply that redirects, and the store must have heard of them.
bool BrowserPage::MayFollowRedirect(const QUrl& url, bool isMainFrame) {
  constexpr std::chrono::milliseconds kCookiesKnownAfter{500};
  if (url.scheme() != u"http") return true;
  const bool isSecured = TheHttpsGuard().Secures(url, isMainFrame);
  if (!isMainFrame || (!isSecured && asked_.scheme() != u"https")) return !isSecured;
  if (OverHttps(url) == asked_) TheHttpsGuard().GiveUpHttps(url, HttpsGuard::kHost);
  GoOnAt(url, kCookiesKnownAfter);
  return false;
}

void BrowserPage::GoOnAt(const QUrl& url, std::chrono::milliseconds after) {
  constexpr int kMostRestarts = 5;
  if (++restarts_ > kMostRestarts) return;
  next_ = url;
  QTimer::singleShot(after, this, [this, url] {
    if (next_ == url) load(url);
  });
}

void BrowserPage::Ended(const QWebEngineLoadingInfo& loading) {
  if (loading.status() == QWebEngineLoadingInfo::LoadStartedStatus) return;
  patience_.stop();
  isLeaving_ = false;
  if (loading.status() == QWebEngineLoadingInfo::LoadFailedStatus && !plain_.isEmpty()) {
    const bool isReply = loading.errorDomain() == QWebEngineLoadingInfo::HttpStatusCodeDomain;
    const int status = loading.errorCode();
    // Some servers know their pages over plain http only. Any other refusal is the shop's own.
    if (isReply && (status == 404 || status >= 500)) AskPlainly(HttpsGuard::kPage);
    if (!isReply && loading.isErrorPage()) AskPlainly(HttpsGuard::kHost);
  }
  if (!goesOn()) restarts_ = 0;
}

// Where https can't be had. A host from which the user has cookies over https does speak it.
void BrowserPage::AskPlainly(HttpsGuard::What what) {
  const QUrl url = std::exchange(plain_, {});
  if (what == HttpsGuard::kHost && HasHttpsCookiesFor(TextOfBytes(url.toEncoded()))) return;
  TheHttpsGuard().GiveUpHttps(url, what);
  GoOnAt(url, std::chrono::milliseconds(50));
}

QWebEnginePage* BrowserPage::createWindow(WebWindowType) {
  if (!IsSeen()) return nullptr;
  auto* const page = static_cast<BrowserPage*>((new PopupWindow(view_))->page());
  page->onOpen = onOpen;
  return page;
}

bool BrowserPage::isStuck() const {
  constexpr int kManyQuestions = 100;  // also unseen ones
  return isAsking() || isSilenced_ || questions_ > kManyQuestions;
}

bool BrowserPage::Ask(PageQuestion::Kind kind, const QUrl& site, const QString& text,
                      QString* typed) {
  ++questions_;
  if (!IsSeen() || isSilenced_) return false;
  const QPointer<PageQuestion> question =
      new PageQuestion(kind, site.host(), text, view_->window());
  if (typed) question->Suggest(*typed);
  if (questions_ > 1) question->OfferSilence();
  question_ = question;
  const bool accepted = IsAccepted(question);
  if (!question) return false;
  isSilenced_ |= question->wantsSilence();
  if (typed) *typed = question->typed();
  delete question;
  return accepted;
}

// Shows a box that blocks the window of the page alone, and closes with it.
bool BrowserPage::IsAccepted(QDialog* box) {
  box->setWindowModality(Qt::WindowModal);
  // What a file box says itself ("文件未找到") stands on Qt's stack above it. So the box is taken
  // out of the window, and not deleted with it.
  connect(view_->window()->windowHandle(), &QWindow::visibleChanged, box, [box] {
    box->setParent(nullptr);
    for (QWidget* const above : box->findChildren<QWidget*>()) {
      if (above->isWindow()) above->close();
    }
    box->reject();
  });
  connect(view_, &QObject::destroyed, box, &QDialog::reject);
  // The browser still needs the page when this returns, also when the window has closed meanwhile.
  // While the user chooses a file the page may ask him something, so one box may be above another.
  const bool isFirst = parent();
  setParent(nullptr);
  const bool accepted = box->exec() == QDialog::Accepted;
  if (isFirst && view_) setParent(view_);
  if (isFirst && !view_) deleteLater();
  return accepted;
}

QStringList BrowserPage::chooseFiles(FileSelectionMode mode, const QStringList& proposed,
                                     const QStringList& types) {
  if (!IsSeen()) return {};
  constexpr QFileDialog::FileMode kModes[] = {QFileDialog::ExistingFile, QFileDialog::ExistingFiles,
                                              QFileDialog::Directory, QFileDialog::AnyFile};
  const QPointer<QFileDialog> box = NewFileBox(view_->window(), kModes[mode], FiltersFor(types));
  if (mode == FileSelectSave) box->selectFile(proposed.value(0));
  const QStringList chosen = IsAccepted(box) ? box->selectedFiles() : QStringList();
  delete box;
  return chosen;
}

void BrowserPage::javaScriptAlert(const QUrl& site, const QString& message) {
  Ask(PageQuestion::kTells, site, message);
}
bool BrowserPage::javaScriptConfirm(const QUrl& site, const QString& message) {
  return Ask(PageQuestion::kAsks, site, message);
}
bool BrowserPage::javaScriptPrompt(const QUrl& site, const QString& message,
                                   const QString& proposal, QString* answer) {
  *answer = proposal;
  return Ask(PageQuestion::kWantsText, site, message, answer);
}

}  // namespace vantorel
