#include <xcb/xcb.h>

#include <QAbstractNativeEventFilter>
#include <QClipboard>
#include <QDBusConnection>
#include <QDBusPendingReply>
#include <QGuiApplication>
#include <QTimer>
#include <cstdlib>

#include "platform/application.h"
#include "platform/qt_text.h"
#include "platform/system.h"
#include "platform/window/frame.h"

namespace vantorel {
namespace {

using namespace Qt::StringLiterals;

// Qt waits seconds for the text of a program that has stopped, and its windows stand still
// meanwhile. So that program is asked first, without waiting, whether it answers.
class ClipboardOwner : public QObject, QAbstractNativeEventFilter {
 public:
  ClipboardOwner(QWidget* asking, std::function<void()> answered)
      : QObject(asking), asking_(asking->window()), answered_(std::move(answered)) {
    const auto* const x11 = qApp->nativeInterface<QNativeInterface::QX11Application>();
    connection_ = x11 ? x11->connection() : nullptr;
    if (!connection_) return;
    clipboard_ = Atom("CLIPBOARD");
    offers_ = Atom("TARGETS");
    qApp->installNativeEventFilter(this);
  }

  void Ask() {
    // Nobody else is asked for what was copied here, and without X11 nothing can be asked.
    if (!connection_ || QGuiApplication::clipboard()->ownsClipboard()) return answered_();
    xcb_convert_selection(connection_, xcb_window_t(asking_->winId()), clipboard_, offers_, offers_,
                          XCB_CURRENT_TIME);
    xcb_flush(connection_);
  }

 private:
  bool nativeEventFilter(const QByteArray&, void* message, qintptr*) override {
    const auto* const answer = static_cast<const xcb_selection_notify_event_t*>(message);
    const bool isOurs = (answer->response_type & 0x7F) == XCB_SELECTION_NOTIFY &&
                        answer->selection == clipboard_ &&
                        answer->requestor == asking_->internalWinId();
    if (isOurs) QMetaObject::invokeMethod(this, answered_, Qt::QueuedConnection);
    return isOurs;
  }
  xcb_atom_t Atom(std::string_view name) const {
    const auto asked = xcb_intern_atom(connection_, false, uint16_t(name.size()), name.data());
    xcb_intern_atom_reply_t* const reply = xcb_intern_atom_reply(connection_, asked, nullptr);
    const xcb_atom_t atom = reply ? reply->atom : xcb_atom_t(XCB_ATOM_NONE);
    std::free(reply);
    return atom;
  }

  QWidget* const asking_;
  const std::function<void()> answered_;
  xcb_connection_t* connection_ = nullptr;
  xcb_atom_t clipboard_ = XCB_ATOM_NONE, offers_ = XCB_ATOM_NONE;
};

}  // namespace

struct ClipboardWatch::Body : Part {
  Body(ClipboardWatch* watch, Window* window) : Part(window->body()->window()), watch(watch) {
    this->window->Add(this);
  }

  void Create() override {
    isNew = true;
    owner = new ClipboardOwner(window->surface(), [this, self = shared_from_this()] { Look(); });
    QObject::connect(QGuiApplication::clipboard(), &QClipboard::dataChanged, owner, [this] {
      isNew = true;
      Show(1);
    });
    if (!qEnvironmentVariableIsEmpty("WAYLAND_DISPLAY")) ListenToPlasma();
  }
  void Release() override {
    owner = nullptr;  // goes with the window
    Forget([this] { on = false; });
  }
  void Show(unsigned) override {
    if (isNew && isWanted()) owner->Ask();
  }
  bool isWanted() const {
    return owner && watch->onCopy && Read([this] { return on; });
  }
  void Look() {
    if (isWanted() && std::exchange(isNew, false)) watch->onCopy(ClipboardText());
  }

  // Wayland tells only the window in front what was copied, but Plasma's clipboard manager tells
  // everybody.
  void ListenToPlasma() {
    auto* const copied = new QTimer(owner);  // D-Bus calls nothing but slots
    copied->setSingleShot(true);
    QObject::connect(copied, &QTimer::timeout, owner, [this] {
      if (isWanted() && !QGuiApplication::focusWindow()) AskPlasma();
    });
    QDBusConnection::sessionBus().connect(kService, kPath, kInterface, u"clipboardHistoryUpdated"_s,
                                          copied, SLOT(start()));
  }
  void AskPlasma() {
    const auto question =
        QDBusMessage::createMethodCall(kService, kPath, kInterface, u"getClipboardContents"_s);
    auto* const answer =
        new QDBusPendingCallWatcher(QDBusConnection::sessionBus().asyncCall(question), owner);
    QObject::connect(answer, &QDBusPendingCallWatcher::finished, owner, [this, answer] {
      answer->deleteLater();
      const QDBusPendingReply<QString> text = *answer;
      if (isWanted() && text.isValid()) watch->onCopy(TextOfUser(text.value()));
    });
  }

  ClipboardWatch* const watch;
  ClipboardOwner* owner = nullptr;
  bool isNew = true;  // nobody has looked at what was copied last
  bool on = false;

 private:
  const QString kService = u"org.kde.klipper"_s, kPath = u"/klipper"_s,
                kInterface = u"org.kde.klipper.klipper"_s;
};

ClipboardWatch::ClipboardWatch(Window* window) : body_(std::make_shared<Body>(this, window)) {}
ClipboardWatch::~ClipboardWatch() { body_->window->Remove(body_.get()); }

void ClipboardWatch::SetOn(bool on) {
  body_->Write(1, [&] { return Assign(body_->on, on); });
}

}  // namespace vantorel
