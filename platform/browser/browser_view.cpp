#include "platform/browser_view.h"

#include <QApplication>
#include <QEventLoop>
#include <QPointer>
#include <QTimer>
#include <QWebEngineHttpRequest>
#include <QWebEngineLoadingInfo>
#include <QWebEngineScript>
#include <QWebEngineScriptCollection>

#include "platform/application.h"
#include "platform/browser/page.h"
#include "platform/browser/page_scripts.h"
#include "platform/browser/profile.h"
#include "platform/cookies.h"
#include "platform/qt_text.h"
#include "platform/window/unit_body.h"
#include "toolkit/html.h"
#include "toolkit/json.h"

namespace vantorel {
namespace {

using namespace Qt::StringLiterals;

constexpr std::chrono::seconds kReplyLimit{10};  // a page may be busy, or have hung up
constexpr int kMostWaits = 30;                   // while the page itself waits for the user

// Set in a page that is opened anew. It stays there until the new one begins to arrive, which no
// signal tells, and must not pass for that.
const QString kLeaves = u"document.vantorelLeaves"_s;

struct BrowserState : UnitState {
  Text url;
  bool loaded = false, isLost = false;
};

// Where the page stands; the browser itself comes with the first page. Many sites finish a page
// only while somebody sees it, so one that is opened unseen is shown beside the screen.
class Pane : public QWidget {
 public:
  using QWidget::QWidget;

  QWebEngineView* view() {
    if (!view_) {
      view_ = new QWebEngineView(this);
      view_->setPage(new BrowserPage(view_));
      view_->hide();
      setFocusProxy(view_);
      qApp->installEventFilter(this);  // the page's own widget comes and goes
    }
    return view_;
  }
  // After the first page was asked for: a view that gets its first page later comes to the screen.
  void ShowView() {
    if (view_->isVisible()) return;
    view_->setAttribute(Qt::WA_DontShowOnScreen, !isVisible());
    view_->setParent(this, isVisible() ? Qt::Widget : Qt::Window);
    view_->setGeometry(rect());
    view_->show();
  }
  BrowserPage* page() const { return view_ ? static_cast<BrowserPage*>(view_->page()) : nullptr; }
  void DropPage() { std::exchange(view_, nullptr)->deleteLater(); }

  std::function<void()> onInput;

 protected:
  bool eventFilter(QObject* on, QEvent* event) override {
    switch (event->type()) {
      case QEvent::KeyPress:
      case QEvent::InputMethod:
      case QEvent::MouseButtonPress:
      case QEvent::MouseMove:
      case QEvent::Wheel:
      case QEvent::TouchBegin: break;
      default: return false;
    }
    const auto isAbove = [this](const QWidget* widget) {
      while (widget && widget->window() != window()) widget = widget->window()->parentWidget();
      return widget;
    };
    if (on->isWidgetType() && isAbove(static_cast<QWidget*>(on))) onInput();
    return false;
  }
  void resizeEvent(QResizeEvent*) override {
    if (view_) view_->setGeometry(rect());
  }
  void showEvent(QShowEvent*) override {
    if (!view_ || !view_->isWindow()) return;
    view_->hide();
    ShowView();
  }

 private:
  QWebEngineView* view_ = nullptr;
};

using Reply = std::function<void(const QString&)>;
using Question = std::function<void(QWebEnginePage&, const Reply&)>;

struct BrowserBody : UnitOf<Pane, BrowserState> {
  enum { kPage = kOwn };

  BrowserBody(Container* on, const Place& place) : UnitOf(on, {{.place = place}}) {}

  QWidget* Make(QWidget* parent) override {
    auto* const pane = new Heard<Pane>(this, parent);
    pane->onInput = [this] { lastInput = std::chrono::steady_clock::now(); };
    return pane;
  }
  void Show(unsigned what) override {
    if (what & kPage) Load(QtText(Read([this] { return now.url; })));
    Body::Show(what & ~kPage);
  }

  void Release() override {
    SpareNoMoreFor(this);
    UnitOf::Release();
  }

  void Load(const QString& address) {
    if (address.isEmpty()) return;
    const QUrl url = QUrl::fromUserInput(address);
    if (!IsWebAddress(url)) return Arrived(false, false);
    Take(kPage, [&] { now.url = Written(url); });
    if (real()->page() && real()->page()->isStuck()) real()->DropPage();
    TakeTheWayTo(url);
    // Going to the same address again would do nothing where it has a "#".
    if (url == page()->url()) {
      page()->runJavaScript(kLeaves + u" = true"_s, QWebEngineScript::ApplicationWorld);
      return page()->triggerAction(QWebEnginePage::Reload);
    }
    QWebEngineHttpRequest request(url);
    request.setHeader("Cache-Control", "no-cache");
    hasPage = false;  // but the one before, until this one begins to arrive
    page()->load(request);
    real()->ShowView();
  }

  BrowserPage* page() {
    const bool isNew = !real()->page();
    real()->view();
    BrowserPage* const page = real()->page();
    if (!isNew) return page;
    const auto live = [this, page] { return widget && real()->page() == page; };
    page->onOpen = [this, live = widget](const QUrl& url) {
      if (widget == live) SpareCookiesOf(this, Written(url));
    };
    if (isWatched) page->scripts().insert(ScriptOf(PageScript(u"activity"_s)));
    QObject::connect(page, &QWebEnginePage::renderProcessTerminated, page, [this, live] {
      if (live()) Arrived(false, true);
    });
    QObject::connect(page, &QWebEnginePage::urlChanged, page, [this, live](const QUrl& url) {
      if (!live()) return;
      hasPage = true;
      Changed([&] { now.url = Written(url); });
    });
    QObject::connect(page, &QWebEnginePage::loadingChanged, page,
                     [this, live, page](const QWebEngineLoadingInfo& info) {
                       if (!live()) return;
                       if (info.status() != QWebEngineLoadingInfo::LoadStartedStatus) {
                         if (page->goesOn()) {
                           hasPage = false;
                           return;
                         }
                         // A login that leads back at once to where one was changes no address.
                         Take(kPage, [&] { now.url = Written(page->url()); });
                         const bool isReply =
                             info.errorDomain() == QWebEngineLoadingInfo::HttpStatusCodeDomain;
                         return Arrived(!info.isErrorPage(),
                                        info.isErrorPage() || (isReply && info.errorCode() >= 500));
                       }
                       Changed([&] { now.loaded = now.isLost = false; });
                     });
    return page;
  }

  // Put in before the page's own.
  static QWebEngineScript ScriptOf(const QString& source) {
    QWebEngineScript script;
    script.setSourceCode(source);
    script.setInjectionPoint(QWebEngineScript::DocumentCreation);
    script.setWorldId(QWebEngineScript::MainWorld);
    return script;
  }

  static Text Written(const QUrl& url) { return TextOfQt(url.toString(QUrl::FullyEncoded)); }
  void Arrived(bool whole, bool isLost) {
    hasPage = whole;
    Changed([&] {
      now.loaded = true;
      now.isLost = isLost;
    });
  }

  template <class F>
  void Changed(F change) {
    Take(kPage, change);
    if (const auto& handler = static_cast<BrowserView*>(unit)->onChange) handler();
  }

  Text Ask(const Question& question) {
    const auto ask = [&](const Reply& reply) {
      ShowNow();
      if (!widget || !real()->page() || !hasPage) return false;
      question(*real()->page(), reply);
      return true;
    };
    if (!OnWindowThread()) {
      Answer<Text> answer;
      const Reply reply = [answer](const QString& text) mutable { answer.Give(PageText(text)); };
      if (!CallOnWindowThread([&] { return ask(reply); })) return {};
      const auto isAsking = [&] { return widget && real()->page() && real()->page()->isAsking(); };
      std::optional<Text> text;
      for (int waits = 0; !text && waits < kMostWaits; ++waits) {
        if (waits > 0 && !CallOnWindowThread(isAsking)) break;
        text = answer.Wait(kReplyLimit);
      }
      return text.value_or(Text());
    }
    QEventLoop loop;
    Text text;
    const Reply reply = [&text, loop = QPointer(&loop)](const QString& reply) {
      if (!loop) return;
      text = PageText(reply);
      loop->quit();
    };
    if (!ask(reply)) return {};
    QTimer::singleShot(kReplyLimit, &loop, &QEventLoop::quit);
    loop.exec();
    return text;
  }

  // Runs where scripts of the page can't meddle with it.
  Text Run(const QString& script,
           QWebEngineScript::ScriptWorldId world = QWebEngineScript::ApplicationWorld) {
    return Ask([=](QWebEnginePage& page, const Reply& reply) {
      page.runJavaScript(kLeaves + u" ? '' : "_s + script, world,
                         [reply](const QVariant& result) { reply(result.toString()); });
    });
  }
  // A page whose window was seen and then hidden hears of no scrolling until it is shown again.
  void ShowHiddenView() {
    Do([this] {
      if (real()->page()) real()->ShowView();
    });
  }

  static Text PageText(const QString& text) {
    return Utf16ToGbk({reinterpret_cast<const char16_t*>(text.utf16()), size_t(text.size())});
  }

  bool hasPage = false;  // window thread; else the browser shows something of its own
  std::atomic<bool> isWatched = false;
  std::atomic<std::chrono::steady_clock::time_point> lastInput{};
};

}  // namespace

BrowserView::BrowserView(Container* on, Place place)
    : Unit(std::make_shared<BrowserBody>(on, place)) {}

void BrowserView::Navigate(TextView url) {
  auto& body = BodyOf<BrowserBody>(this);
  body.Write(BrowserBody::kPage, [&] {
    body.now.url = url;
    body.now.loaded = body.now.isLost = false;
    return true;
  });
}

void BrowserView::Reload() {
  auto& body = BodyOf<BrowserBody>(this);
  body.Write(BrowserBody::kPage, [&] {
    body.now.loaded = body.now.isLost = false;
    return !body.now.url.empty();
  });
}

Text BrowserView::url() const {
  const auto& body = BodyOf<BrowserBody>(this);
  return body.Read([&] { return body.now.url; });
}

bool BrowserView::loaded() const {
  const auto& body = BodyOf<BrowserBody>(this);
  return body.Read([&] { return body.now.loaded; });
}

bool BrowserView::isLost() const {
  const auto& body = BodyOf<BrowserBody>(this);
  return body.Read([&] { return body.now.isLost; });
}

bool BrowserView::isLeaving() const {
  auto& body = BodyOf<BrowserBody>(this);
  return CallOnWindowThread(
      [&] { return body.widget && body.real()->page() && body.real()->page()->isLeaving(); });
}

std::chrono::steady_clock::time_point BrowserView::lastInput() const {
  return BodyOf<BrowserBody>(this).lastInput;
}

Text BrowserView::PageSource() {
  return QuotesAsSitesWriteThem(BodyOf<BrowserBody>(this).Run(CallOfScript(u"page_source"_s, {})));
}

void BrowserView::WatchActivity() { BodyOf<BrowserBody>(this).isWatched = true; }

PartOfPage BrowserView::LookAt(const std::vector<Text>& selectors, Scroll scroll) {
  constexpr TextView kScrolls[] = {"none", "to", "on", "around"};
  QStringList texts{QtText(kScrolls[static_cast<int>(scroll)])};
  for (const Text& selector : selectors) texts << QtText(selector);
  auto& body = BodyOf<BrowserBody>(this);
  body.ShowHiddenView();
  return PartIn(body.Run(CallOfScript(u"look_at_part"_s, texts, {u"ask_activity"_s})));
}

ListOnPage BrowserView::LookAtList(const ListMarks& marks, ListMove move, int known) {
  constexpr TextView kMoves[] = {"none", "on", "back", "list", "bottom", "top", "turn"};
  QStringList texts{QtText(kMoves[static_cast<int>(move)]), QString::number(known),
                    QtText(marks.card), QtText(marks.next), QtText(marks.count)};
  for (const Text& word : marks.words) texts << QtText(word);
  auto& body = BodyOf<BrowserBody>(this);
  body.ShowHiddenView();
  return ListIn(body.Run(CallOfScript(u"look_at_list"_s, texts, {u"ask_activity"_s, u"words"_s})));
}

bool BrowserView::PressInList(const Text& card, const Text& selector, const Text& word,
                              const std::vector<Text>& bar) {
  QStringList texts{QtText(card), QtText(selector), QtText(word)};
  for (const Text& other : bar) texts << QtText(other);
  return !BodyOf<BrowserBody>(this)
              .Run(CallOfScript(u"press_in_list"_s, texts, {u"words"_s}))
              .empty();
}

std::vector<Text> BrowserView::CardsOfList(const Text& card, int first, int end) {
  const QStringList texts{QtText(card), QString::number(first), QString::number(end)};
  return Json::OfReply(BodyOf<BrowserBody>(this).Run(CallOfScript(u"cards_of_list"_s, texts)))
      .texts();
}

std::vector<Text> BrowserView::LinksBehindCards(const Text& card, int first, int end) {
  const QStringList texts{QtText(card), QString::number(first), QString::number(end)};
  // Among the page's own scripts, whose window.open it replaces meanwhile.
  return Split(BodyOf<BrowserBody>(this).Run(CallOfScript(u"links_behind_cards"_s, texts),
                                             QWebEngineScript::MainWorld),
               "\n");
}

Text BrowserView::VisibleWords() {
  return BodyOf<BrowserBody>(this).Run(CallOfScript(u"visible_words"_s, {}));
}

void BrowserView::FillIn(TextView site, TextView name, TextView text) {
  auto& body = BodyOf<BrowserBody>(this);
  body.Do([&body, texts = QStringList{QtText(site), QtText(name), QtText(text)}] {
    QWebEngineScript script;
    script.setSourceCode(CallOfScript(u"fill_in"_s, texts));
    script.setInjectionPoint(QWebEngineScript::DocumentReady);
    script.setWorldId(QWebEngineScript::ApplicationWorld);
    script.setRunsOnSubFrames(true);
    body.page()->scripts().insert(script);
  });
}

}  // namespace vantorel
