// A page of the embedded browser, and the windows that pages open. Window thread only.
#pragma once

#include <QWebEnginePage>
#include <QWebEngineView>

namespace vantorel {

// The browser opens nothing but the web.
bool IsWebAddress(const QUrl& url);

class BrowserPage : public QWebEnginePage {
 public:
  explicit BrowserPage(QWebEngineView* view);

 protected:
  bool acceptNavigationRequest(const QUrl& url, NavigationType type, bool isMainFrame) override;
  QWebEnginePage* createWindow(WebWindowType type) override;

  // Questions of a page that nobody sees are answered with "no", or it would wait for ever.
  void javaScriptAlert(const QUrl& site, const QString& message) override;
  bool javaScriptConfirm(const QUrl& site, const QString& message) override;
  bool javaScriptPrompt(const QUrl& site, const QString& message, const QString& proposal,
                        QString* answer) override;

  void javaScriptConsoleMessage(JavaScriptConsoleMessageLevel, const QString&, int,
                                const QString&) override {}  // none of ours

 private:
  bool IsSeen() const;  // by the user

  bool MayFollowRedirect(const QUrl& url, bool isMainFrame);

  QWebEngineView* const view_;
  bool cameOverHttps_ = false;  // the main frame's last request
  QUrl redirectedTo_;           // until another page is asked for
  int restarts_ = 0;            // since the last page that arrived
};

}  // namespace vantorel
