#include "tools/tool_job.h"

#include "platform/application.h"
#include "platform/dialogs.h"

namespace vantorel {
namespace {

JobEnd Run(const std::function<void()>& work) {
  try {
    work();
    ThrowIfStopped();
    return {WindingDown() ? JobEnd::kStopped : JobEnd::kFinished};
  } catch (const Stopped&) {
    return {JobEnd::kStopped};
  } catch (const JobFailure& failure) {
    // A read that was given up for the user's stop is no failure.
    if (WindingDown()) return {JobEnd::kStopped};
    return {JobEnd::kFailed, Text(failure.what())};
  } catch (const std::exception& error) {
    return {JobEnd::kFailed, "程序内部出错：" + Text(error.what())};
  }
}

}  // namespace

bool ToolJob::Start(std::function<void()> work, ClosingStep closing) {
  return CallOnWindowThread([&] {
    if (running() || !window_->isOpen()) return false;
    opening_ = window_->opening();
    windDown_ = {};
    SetLocked(true);
    worker_ = window_->StartJob([this, opening = opening_, wish = windDown_.get_token(),
                                 work = std::move(work), closing = std::move(closing)] {
      const WindsDownWith windsDown(wish);
      PostToWindowThread([this, opening, closing, end = Run(work)] {
        if (window_->opening() == opening) End(end, closing);
      });
    });
    return true;
  });
}

bool ToolJob::running() const {
  return CallOnWindowThread([this] { return opening_ != 0 && opening_ == window_->opening(); });
}

void ToolJob::Stop() {
  CallOnWindowThread([this] {
    ShowStopping();
    worker_.RequestStop();
  });
}

void ToolJob::WindDown() {
  CallOnWindowThread([this] {
    ShowStopping();
    windDown_.request_stop();
  });
}

void ToolJob::SetLocked(bool locked) {
  for (Unit* unit : locks_.disabled) unit->SetEnabled(!locked);
  for (Unit* unit : locks_.enabled) unit->SetEnabled(locked);
  for (Unit* unit : locks_.hidden) unit->SetVisible(!locked);
  for (Unit* unit : locks_.shown) unit->SetVisible(locked);
  if (!locked) {
    for (const auto& [unit, caption] : captionsBefore_) unit->SetText(caption);
    return;
  }
  auto captions = locks_.captions;
  if (const StopButton& stop = locks_.stop; stop.button) {
    captions.emplace_back(stop.button, stop.running.empty() ? stop.button->text() : stop.running);
  }
  captionsBefore_.clear();
  for (const auto& [unit, caption] : captions) {
    captionsBefore_.emplace_back(unit, unit->text());
    unit->SetText(caption);
  }
}

void ToolJob::ShowStopping() {
  const StopButton& stop = locks_.stop;
  if (!stop.button || !running()) return;
  if (!stop.stopping.empty()) stop.button->SetText(stop.stopping);
  stop.button->SetEnabled(false);
}

void ToolJob::End(const JobEnd& end, const ClosingStep& closing) {
  opening_ = 0;
  if (locks_.stop.button) locks_.stop.button->SetEnabled(true);
  SetLocked(false);
  if (closing) return closing(end);
  if (end.failed()) ShowMessage(end.reason, "Halvecor提醒您：", window_);
}

}  // namespace vantorel
