/*
 * Puts questions to the user in modal dialogs and hands the answers back to the thread that asked.
 * The public functions describe a question and supply the code that builds its dialog. Ask runs
 * that code on the window thread, while the caller waits, and cleans up afterwards. Answers travel
 * as a list of texts, empty when the user cancelled or the dialog went away. A function set
 * through AnswerQuestionsWith replaces the dialogs altogether.
 */
#include "platform/dialogs.h"

#include <QAbstractButton>
#include <QApplication>
#include <QDir>
#include <QFontDatabase>
#include <QInputDialog>
#include <QLabel>
#include <QMessageBox>
#include <QPointer>

#include "platform/application.h"
#include "platform/disk.h"
#include "platform/file_box.h"
#include "platform/qt_text.h"
#include "platform/shared.h"
#include "platform/window/frame.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

using Answers = std::vector<Text>;
using Answerer = std::function<Answers(const Question&)>;

Shared<Answerer>& TestsAnswerer() {
  static auto* const answerer = new Shared<Answerer>;  // workers may still ask at the end
  return *answerer;
}

// One box on the screen. It may go before the user has answered: the window above which it
// stands closes, the program ends, or the worker that asked is asked to end. Used by the window
// thread only.
struct Box {
  QPointer<QDialog> dialog;
  // Stays set, so that a stop which arrives before Run keeps the dialog off the screen.
  bool closed = false;

  void Close() {
    closed = true;
    if (dialog) dialog->reject();
  }
  // False when there is no dialog left to be read.
  bool Run(QDialog* shown) {
    // Noted even if the dialog is never shown, since Ask deletes it through this pointer.
    dialog = shown;
    if (!closed) shown->exec();
    // exec() runs an event loop of its own, in which the dialog may be destroyed along with its
    // parent. After false the caller must not touch its raw pointer.
    return !closed && dialog;
  }
};

// Runs `show` on the window thread and waits for it, so `show` may capture the caller's locals by
// reference. It builds a dialog, passes it to Box::Run and reads the answers; deleting the dialog
// is left to this function.
Answers Ask(const Question& question, Window* owner,
            const std::function<Answers(Box&, QWidget* above)>& show) {
  // A copy, so it stays valid for this question even if another answerer is set meanwhile.
  if (const Answerer answerer = TestsAnswerer()) {
    return CallOnWindowThread([&] { return answerer(question); });
  }
  // Shared with the posted call, which may run only after this function has returned. By then the
  // dialog pointer is null and Close does nothing harmful.
  const auto box = std::make_shared<Box>();
  const std::stop_callback stop(CurrentStop(),
                                [box] { PostToWindowThread([box] { box->Close(); }); });
  Answers answers = CallOnWindowThread([&] {
    QWidget* const frame =
        owner ? static_cast<QWidget*>(owner->body()->window()->frame()) : nullptr;
    Answers given = show(*box, frame ? frame : QApplication::activeWindow());
    delete box->dialog;
    return given;
  });
  // Without this a stop would look to the caller like a user who cancelled.
  ThrowIfStopped();
  return answers;
}

// The answer is the label of the clicked button, so callers compare it with the very text they
// passed in.
Answers AskInMessageBox(const Question& question, Window* owner, QMessageBox::Icon icon,
                        const Answers& buttons) {
  return Ask(question, owner, [&](Box& box, QWidget* above) -> Answers {
    auto* const message = new QMessageBox(above);
    message->setWindowTitle(QtText(question.title));
    message->setTextFormat(Qt::PlainText);  // it may hold text of a page
    message->setText(QtText(question.text).remove(u'\r'));
    message->setIcon(icon);
    // A short text leaves room for the whole title and the buttons beside it.
    auto* const label = message->findChild<QLabel*>(QStringLiteral("qt_msgbox_label"));
    const int title = message->fontMetrics().horizontalAdvance(message->windowTitle()) + 60;
    if (label && label->sizeHint().width() < title) label->setMinimumWidth(title);
    for (const Text& button : buttons) {
      // Compares addresses rather than labels: the first button accepts, the others reject. Escape
      // therefore counts as the second button of a yes/no question.
      const bool first = &button == &buttons.front();
      message->addButton(QtText(button), first ? QMessageBox::AcceptRole : QMessageBox::RejectRole);
    }
    if (!box.Run(message) || !message->clickedButton()) return {};
    return {TextOfQt(message->clickedButton()->text())};
  });
}

// "图片|*.jpg;*.png|所有文件|*.*"
QStringList Filters(TextView filter) {
  QStringList filters;
  const std::vector<Text> parts = Split(filter, "|");
  for (size_t i = 0; i + 1 < parts.size(); i += 2) {
    // In Qt "*" also matches names without a dot.
    const Text patterns = parts[i + 1] == "*.*" ? Text("*") : Replace(parts[i + 1], ";", " ");
    filters << QtText(parts[i] + " (" + patterns + ")");
  }
  return filters;
}

QFileDialog::FileMode ModeOf(Question::Kind kind) {
  switch (kind) {
    case Question::kSaveFile: return QFileDialog::AnyFile;
    case Question::kFolder: return QFileDialog::Directory;
    case Question::kOpenFiles: return QFileDialog::ExistingFiles;
    default: return QFileDialog::ExistingFile;
  }
}

Answers AskForFiles(Question::Kind kind, const FileChoice& choice, Window* owner) {
  // An answerer sees the proposed name as the text of the question.
  return Ask({kind, choice.name, choice.title}, owner, [&](Box& box, QWidget* above) -> Answers {
    QFileDialog* const dialog =
        NewFileBox(above, ModeOf(kind), Filters(choice.filter), QtText(choice.title),
                   QString::fromStdU16String(NativePath(choice.folder).u16string()));
    if (kind == Question::kSaveFile) dialog->setDefaultSuffix(QtText(choice.extension));
    if (!choice.name.empty()) dialog->selectFile(QtText(ShownPath(choice.name)));
    Answers paths;
    if (!box.Run(dialog) || dialog->result() != QDialog::Accepted) return paths;
    for (const QString& path : dialog->selectedFiles())
      paths.push_back(TextOfQt(QDir::toNativeSeparators(path)));
    return paths;
  });
}

// Makes a cancelled question an empty text, which AskForText callers can't tell from an empty
// entry.
Text First(const Answers& answers) { return answers.empty() ? Text() : answers.front(); }

}  // namespace

void ShowMessage(TextView text, TextView title, Window* owner) {
  AskInMessageBox({Question::kMessage, text, title}, owner, QMessageBox::Information, {"确定"});
}

// Closing the box in whatever way counts as no.
bool AskYesNo(TextView text, TextView title, Window* owner) {
  return First(AskInMessageBox({Question::kYesNo, text, title}, owner, QMessageBox::Question,
                               {"是", "否"})) == "是";
}

Text AskForText(TextView prompt, TextView title, TextView preset, Window* owner) {
  return First(
      Ask({Question::kText, prompt, title}, owner, [&](Box& box, QWidget* above) -> Answers {
        auto* const dialog = new QInputDialog(above);
        dialog->setWindowTitle(QtText(title));
        dialog->setLabelText(QtText(prompt));
        dialog->setTextValue(QtText(preset));
        dialog->setOkButtonText(QtText("确定"));
        dialog->setCancelButtonText(QtText("取消"));
        dialog->resize(560, dialog->sizeHint().height());  // room for an address
        if (!box.Run(dialog) || dialog->result() != QDialog::Accepted) return {};
        return {TextOfUser(dialog->textValue())};
      }));
}

Text ChooseFileToOpen(const FileChoice& choice, Window* owner) {
  return First(AskForFiles(Question::kOpenFile, choice, owner));
}

std::vector<Text> ChooseFilesToOpen(const FileChoice& choice, Window* owner) {
  return AskForFiles(Question::kOpenFiles, choice, owner);
}

Text ChooseFileToSave(const FileChoice& choice, Window* owner) {
  return First(AskForFiles(Question::kSaveFile, choice, owner));
}

Text BrowseForFolder(TextView startFolder, TextView title, Window* owner) {
  const Text shown = title.empty() ? "请选择一个文件夹" : Text(title);
  return Trim(
      First(AskForFiles(Question::kFolder, {.title = shown, .folder = startFolder}, owner)));
}

std::vector<Text> InstalledFonts() {
  return CallOnWindowThread([] {
    std::vector<Text> fonts;
    // Private families are those the system keeps for its own interface.
    for (const QString& family : QFontDatabase::families())
      if (!QFontDatabase::isPrivateFamily(family)) fonts.push_back(TextOfQt(family));
    return fonts;
  });
}

// An empty function brings the dialogs back.
void AnswerQuestionsWith(std::function<std::vector<Text>(const Question&)> answerer) {
  TestsAnswerer() = std::move(answerer);
}

}  // namespace vantorel
