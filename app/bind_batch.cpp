#include "app/bind.h"
#include "batch/batch.h"
#include "browser/user_turn.h"
#include "shell/main_window.h"
#include "sites/site_table.h"

namespace vantorel {

void BindBatch() {
  MainWindow& main = TheWindow<MainWindow>();
  UseRouter(RouteLink);
  main.downloadButton.onClick = [] {
    if (!BringLoginBack()) StartBatchDownload();
  };
  main.linkBox.onKeyDown = UrlBoxKeyDown;
  main.nextLinkTimer.onTick = DownloadDispatcher;
}

}  // namespace vantorel
