/*
 * Ties the main window's boxes to the settings file. One table gives check boxes their key,
 * default and tip, and restoring, first-run storing and click binding all walk it. A click runs
 * OptionBoxHandler: BeforeTip adjusts related boxes, the tip is shown, AfterTip adjusts more, and
 * the state that is left is stored. The price, speed and radio units have handlers of their own,
 * set in BindOptionBoxes.
 */
#include "shell/option_boxes.h"

#include <algorithm>
#include <cmath>

#include "platform/dialogs.h"
#include "platform/save_soon.h"
#include "platform/settings.h"
#include "shell/advanced_settings_window.h"
#include "shell/options.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

struct OptionBox {
  CheckBox MainWindow::*box;
  TextView key;
  bool missing;  // what a missing key stands for
  TextView tip;
};

// A new row is restored, bound and stored without further code; its effects on other boxes go into
// BeforeTip or AfterTip. The click handlers keep references to the rows, so the table must live as
// long as they do.
constexpr OptionBox kOptionBoxes[] = {
    {&MainWindow::选择框1, "下载主图", true, "主图的大小通常是800×800像素的！"},
    {&MainWindow::选择框5, "下载细节图", true,
     "细节图也叫描述图、详情图，这里下载的是PC电脑端的商品详情页！"},
    {&MainWindow::选择框6, "下载其他图", false,
     "其他图主要是下载淘宝、天猫、1688等网店首页海报图时用的，下载商品时不推荐打勾！"},
    {&MainWindow::选择框2, "智能分类保存", true, "打勾智能分类后，下载的图片是有规律的。"},
    {&MainWindow::选择框7, "显示标题", true, "多种显示标题的风格可以到高级设置中选择！"},
    {&MainWindow::选择框3, "导出CSV数据包", true,
     "暂时只支持淘宝、天猫、1688、京东导出淘宝助理数据包！"},
    {&MainWindow::选择框4, "自动删除超链接", true,
     "如果原始商品中有带超链接的，打勾这个后下载的详情页都不会存在链接的！"},
    {&MainWindow::选择框8, "过滤重复", false,
     "有些商品的主图或细节图中带有大量重复的图片，可以用这个功能过滤掉，但下载的速度也会受影响的"
     "！"},
    {&MainWindow::选择框9, "销售属性", true,
     "暂时只有淘宝和天猫的销售属性能下载到淘宝助理中使用，1688和京东的销售属性与淘宝的不相同，"
     "暂时无法兼容！"},
    {&MainWindow::选择框10, "删除已下载", false, "下载完成一个商品，就会自动删除这个商品的网址！"},
    {&MainWindow::选择框11, "下载属性图", true, "属性图也叫SKU颜色图"},
    {&MainWindow::选择框12, "下载评论图", false,
     "暂时只能下载京东、拼多多及苏宁易购的评论图！淘宝和天猫的评论图大部分不能下载。"},
    {&MainWindow::选择框13, "下载手机详情", true, "暂时只能下载淘宝、天猫及京东的手机详情图！"},
    {&MainWindow::选择框16, "类目属性", true,
     "暂时只有淘宝和天猫的类目属性能下载到淘宝助理中使用，1688和京东的类目属性与淘宝的不相同，"
     "暂时无法兼容！"},
    {&MainWindow::选择框17, "远程描述图", false, "如果要上传到淘宝上，不推荐用远程描述图！"},
    {&MainWindow::选择框18, "下载视频", false,
     "暂时只支持淘宝、天猫、生意网、苏宁易购及京东等的视频下载，主图视频下载到主图中，"
     "详情页视频下载到细节图中，评论视频下载到评论图中。"},
};

Text g_storedPrice;  // as the box showed it when it was last restored or stored

void Store(TextView key, bool on) { StoreSetting(kMainSection, key, OnOff(on)); }

// What only counts with a data pack.
void EnablePackUnits(MainWindow& window) {
  Unit* const units[] = {&window.单选框1,  &window.单选框2, &window.选择框9, &window.选择框16,
                         &window.选择框17, &window.组合框1, &window.编辑框6};
  for (Unit* unit : units) unit->SetEnabled(window.选择框3.checked());
}

void ShowSpeed(MainWindow& window) {
  window.分组框5.SetText("批量下载速度：" + NumberText(window.滑块条1.position()) + "毫秒");
}

void ShowAliExpressMode(MainWindow& window, TextView mode) {
  // Whatever isn't "a" counts as the new mode, so exactly one of the two is checked even if the
  // file holds something odd.
  window.旧模式.SetChecked(mode == "a");
  window.新模式.SetChecked(mode != "a");
}

void ChooseAliExpressMode(MainWindow& window, TextView mode) {
  ShowAliExpressMode(window, mode);
  StoreSetting("速卖通", "下载模式", mode);
}

// What a click changes before its tip is shown.
void BeforeTip(MainWindow& window, const CheckBox& clicked) {
  // 选择框3 and 选择框4 need the detail pictures, so they go off together with 选择框5. AfterTip does the
  // reverse: checking either switches 选择框5 on.
  if (&clicked == &window.选择框5 && !clicked.checked()) {
    window.选择框3.SetChecked(false);
    window.选择框4.SetChecked(false);
    EnablePackUnits(window);
  } else if (&clicked == &window.选择框2 && !clicked.checked()) {
    window.选择框3.SetChecked(false);
    window.选择框7.SetChecked(false);
    EnablePackUnits(window);
    // Shown here because the handler shows a row's tip only when its box is checked.
    window.气球提示框1.ShowAtMouse("不打勾智能分类后，下载的图片按网店中原始的名称显示！");
  } else if (&clicked == &window.选择框18) {
    const CheckBox* const withVideos[] = {&window.选择框1, &window.选择框5, &window.选择框12,
                                          &window.选择框13};
    // Videos need one of these four boxes. Without one the click is undone before the handler
    // reads the box again, so no tip appears and off is stored.
    if (std::ranges::none_of(withVideos, &CheckBox::checked)) window.选择框18.SetChecked(false);
  } else if (&clicked == &window.选择框7 && clicked.checked()) {
    window.选择框2.SetChecked(true);
    if (AskYesNo("如果下载失败，建议不要勾选此项！\r\n\r\n是否启动标题自定义设置功能？",
                 "Halvecor提醒您：", &window)) {
      TheWindow<AdvancedSettingsWindow>().OpenModal();
    }
  }
}

void AfterTip(MainWindow& window, const CheckBox& clicked) {
  const bool needsDetails = &clicked == &window.选择框3 || &clicked == &window.选择框4;
  // BeforeTip switched 选择框2 on without running that box's own handler, so its key is written here.
  if (&clicked == &window.选择框7 && clicked.checked()) Store("智能分类保存", true);
  if (needsDetails && clicked.checked()) {
    window.选择框5.SetChecked(true);
    Store("下载细节图", true);
  }
  if (&clicked == &window.选择框3) EnablePackUnits(window);
}

void OptionBoxHandler(const OptionBox& option) {
  MainWindow& window = TheWindow<MainWindow>();
  // A reference, so each checked() below sees the box as BeforeTip and AfterTip have left it, not
  // as the click made it.
  const CheckBox& box = window.*option.box;
  window.气球提示框1.Hide();  // it may speak of another box
  BeforeTip(window, box);
  if (box.checked()) window.气球提示框1.ShowAtMouse(option.tip);
  AfterTip(window, box);
  Store(option.key, box.checked());
}

}  // namespace

void RestoreOptionBoxes(MainWindow& window, bool firstRun) {
  ShowAliExpressMode(window, Setting("速卖通", "下载模式", "a"));
  // The table's boxes keep the state they were built with, and the file is filled to match.
  // g_storedPrice stays empty, so the first time the price box is left its price is stored,
  // changed or not.
  if (firstRun) {
    std::vector<SettingValue> values;
    for (const Text key : {"下载主图", "下载细节图", "智能分类保存", "复合包", "自动删除超链接"}) {
      values.push_back({key, "是"});
    }
    values.push_back({"保存位置", window.编辑框2.text()});
    values.push_back({"皮肤", window.编辑框77.text()});
    // A few boxes begin otherwise than a missing key reads; they must not change at the
    // second start.
    for (const OptionBox& option : kOptionBoxes) {
      const bool checked = (window.*option.box).checked();
      // For example, a missing 下载视频 reads as off: if that box begins checked, its key is written;
      // if it begins unchecked, none is needed here.
      if (checked != option.missing) values.push_back({Text(option.key), OnOff(checked)});
    }
    StoreSettings(kMainSection, values);
    ShowSpeed(window);
    return;
  }
  for (const OptionBox& option : kOptionBoxes) {
    (window.*option.box).SetChecked(SettingIsOn(kMainSection, option.key, OnOff(option.missing)));
  }
  window.单选框1.SetChecked(SettingIsOn(kMainSection, "独立包"));
  window.单选框2.SetChecked(SettingIsOn(kMainSection, "复合包", "是"));
  EnablePackUnits(window);
  window.组合框1.ChooseText(Setting(kMainSection, "数据包价格运算", "加"));
  window.编辑框6.SetText(NumberText(NumberOf(Setting(kMainSection, "数据包价格", "0"))));
  g_storedPrice = window.编辑框6.text();
  window.滑块条1.SetPosition(static_cast<int>(IntegerOf(Setting(kMainSection, "下载速度"))));
  ShowSpeed(window);

  const int64_t look = IntegerOf(Setting(kMainSection, "皮肤", "6"));
  // A missing key reads as 6, but a number outside 1 to 6 becomes 2, as a stored 9 does. Start-up
  // takes the look from this box afterwards.
  window.编辑框77.SetText(NumberText(look < 1 || look > 6 ? 2 : look));
}

void OnSettingsButton() {
  MainWindow& window = TheWindow<MainWindow>();
  if (window.选择框7.checked()) {
    TheWindow<AdvancedSettingsWindow>().OpenModal();
  } else {
    window.选择框7.SetChecked(true);
    // SetChecked doesn't run the click handler, so it is called here. It asks the question and
    // opens the advanced settings on a yes; after a no, the box still stays checked.
    window.选择框7.onClick();
  }
}

void BindOptionBoxes(MainWindow& window) {
  for (const OptionBox& option : kOptionBoxes) {
    (window.*option.box).onClick = [&option] { OptionBoxHandler(option); };
  }
  window.单选框1.onClick = [&window] {
    window.气球提示框1.ShowAtMouse("每个商品都有一个独立的数据包");
    // The other key is cleared first, so the file doesn't say yes to both between the two writes.
    Store("复合包", false);
    Store("独立包", true);
  };
  window.单选框2.onClick = [&window] {
    window.气球提示框1.ShowAtMouse("多个商品共享一个数据包");
    Store("独立包", false);
    Store("复合包", true);
  };
  window.组合框1.onChoose = [&window] {
    StoreSetting(kMainSection, "数据包价格运算", window.组合框1.text());
  };
  window.编辑框6.onLeave = [&window] {
    const Text typed = Replace(window.编辑框6.text(), "。", ".");  // one key on a Chinese keyboard
    // A price has no sign here: "-3。5" becomes "-3.5" above and 3.5 now, and the box then shows
    // the corrected number.
    const Text price = NumberText(std::abs(NumberOf(typed)));
    window.编辑框6.SetText(price);
    if (std::exchange(g_storedPrice, price) != price) {
      StoreSetting(kMainSection, "数据包价格", price);
    }
  };
  window.滑块条1.onMove = [&window] {
    SaveSoon("下载速度", [speed = NumberText(window.滑块条1.position())] {
      StoreSetting(kMainSection, "下载速度", speed);
    });
    ShowSpeed(window);
    window.气球提示框1.ShowAtMouse(
        "温馨提示：网速不稳定，下载不完整的建议把速度调慢些。1秒=1000毫秒");
  };
  window.按钮8.onClick = OnSettingsButton;

  window.旧模式.onChoose = [&window] { ChooseAliExpressMode(window, "a"); };
  window.新模式.onChoose = [&window] { ChooseAliExpressMode(window, "b"); };
}

}  // namespace vantorel
