#include "app/bind.h"
#include "batch/batch.h"
#include "browser/user_turn.h"
#include "shell/main_window.h"
#include "sites/site_table.h"

namespace vantorel {

void BindBatch() {
  MainWindow& main = TheWindow<MainWindow>();
  UseRouter(RouteLink);
  main.按钮2.onClick = [] {
    if (!BringLoginBack()) StartBatchDownload();
  };
  main.编辑框4.onKeyDown = UrlBoxKeyDown;
  main.时钟3.onTick = DownloadDispatcher;
}

}  // namespace vantorel
