#include "shell/main_window.h"

namespace vantorel {

MainWindow::MainWindow()
    : Window("【Vantorel】 淘宝、天猫、1688阿里、京东、QQ相册、又拍相册、微商相册等图片批量下载工具 "
             "V2.0.2.2 正式版",
             {1057, 700}, Border::kResizable) {}

}  // namespace vantorel
