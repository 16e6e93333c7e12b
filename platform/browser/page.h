// A page of the embedded browser, and the windows that pages open. Window thread only.
#pragma once

#include <QPointer>
#include <QTimer>
#include <QWebEngineLoadingInfo>
#include <QWebEnginePage>
#include <QWebEngineView>
#include <functional>

#include "platform/browser/https_guard.h"
#include "platform/browser/page_question.h"

namespace vantorel {

// The browser opens nothing but the web.
bool IsWebAddress(const QUrl& url);

class BrowserPage : public QWebEnginePage {
 public:
  explicit BrowserPage(QWebEngineView* view);

  // It asks for another address in a moment, so what has just ended is not the page.
  bool goesOn() const { return !next_.isEmpty(); }
  // It has asked for a page that has not begun to arrive.
  bool isLeaving() const { return isLeaving_; }
  // The page waits for the user's answer, and can't reply to anything until then.
  bool isAsking() const { return question_; }
  // Its script asks again and again, so that no other page would ever take its place.
  bool isStuck() const;

  std::function<void(const QUrl& url)> onOpen;  // of itself, a frame, or a window that it opens

 protected:
  bool acceptNavigationRequest(const QUrl& url, NavigationType type, bool isMainFrame) override;
  QWebEnginePage* createWindow(WebWindowType type) override;

  // Questions of a page that nobody sees are answered with "no", or it would wait for ever.
  void javaScriptAlert(const QUrl& site, const QString& message) override;
  bool javaScriptConfirm(const QUrl& site, const QString& message) override;
  bool javaScriptPrompt(const QUrl& site, const QString& message, const QString& proposal,
                        QString* answer) override;
  QStringList chooseFiles(FileSelectionMode mode, const QStringList& proposed,
                          const QStringList& types) override;

  void javaScriptConsoleMessage(JavaScriptConsoleMessageLevel, const QString&, int,
                                const QString&) override {}  // none of ours

 private:
  bool IsSeen() const;  // by the user
  bool Ask(PageQuestion::Kind kind, const QUrl& site, const QString& text,
           QString* typed = nullptr);
  bool IsAccepted(QDialog* box);

  bool MayFollowRedirect(const QUrl& url, bool isMainFrame);
  void Ended(const QWebEngineLoadingInfo& loading);
  void AskPlainly(HttpsGuard::What what);
  void GoOnAt(const QUrl& url, std::chrono::milliseconds after);

  const QPointer<QWebEngineView> view_;
  QUrl asked_;  // the main frame's last request
  bool isLeaving_ = false;
  QUrl plain_;        // what was wanted, while `asked_` only tries the same over https
  QTimer patience_;   // until that begins to arrive
  QUrl next_;         // what it goes on with
  int restarts_ = 0;  // since the last page that stayed

  QPointer<PageQuestion> question_;
  int questions_ = 0;
  bool isSilenced_ = false;
};

}  // namespace vantorel
