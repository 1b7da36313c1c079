/*
 * Asks the user through message boxes, file and colour dialogs, and stands in for the user when
 * answers are queued or the platform is offscreen. Each asking function first checks
 * isAnsweredWithoutUser() and then takes queuedAnswer(), whose fallback is the answer for nobody
 * being there; only otherwise does it build a dialog. dialogs::run() serves the same dialogs by
 * number, with parameters and results passed as lists of key and text.
 */
#include "host/shell/widgets/dialogs.h"

#include "host/runtime/language.h"
#include "host/shell/widgets/currentwindow.h"
#include "host/shell/widgets/schemedialogs.h"
#include "host/shell/widgets/screencolor.h"

#include <QAbstractButton>
#include <QApplication>
#include <QColorDialog>
#include <QFileDialog>
#include <QFileInfo>
#include <QMessageBox>
#include <QQueue>
#include <QStandardPaths>

namespace
{

const QString FileNames = QStringLiteral("FileNames");
constexpr unsigned SeveralFiles = 0x40;

// One queue serves all dialogs, so answers must be queued in the order in which the questions will
// come.
QQueue<QVariant>& answers()
{
    static QQueue<QVariant> queue;
    return queue;
}

// Texts are kept apart from the answers and pile up until clearDialogAnswers().
QStringList& boxTexts()
{
    static QStringList texts;
    return texts;
}

// No box may wait for a user who can't be there.
bool nobodyIsThere()
{
    return QApplication::platformName() == QLatin1String("offscreen");
}

QString translated(const char* text)
{
    return ovrt::kCachedTr("pando_pandouil", text, text);
}

// A waiting pointer must not stay above a dialog.
class OwnCursor
{
public:
    OwnCursor()
    {
        // Override cursors form a stack. With A below B, B is taken off first and A is put before
        // it, giving A, B; setting them again in that order leaves B on top as before.
        while (QApplication::overrideCursor()) {
            m_cursors.prepend(*QApplication::overrideCursor());
            QApplication::restoreOverrideCursor();
        }
    }
    ~OwnCursor()
    {
        for (const QCursor& cursor : qAsConst(m_cursors))
            QApplication::setOverrideCursor(cursor);
    }

private:
    QList<QCursor> m_cursors;
};

// Those without a file belong to the user's other documents.
QString folderOf(const QFileInfo& document)
{
    // An empty or bare name isn't absolute, and so leads to the documents folder.
    return document.isAbsolute() ? document.path()
                                 : QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation);
}

// Where the document in front lies, which its window names.
QString folderOfWork()
{
    const QWidget* window = currentWindow();
    return folderOf(QFileInfo(window ? window->windowFilePath() : QString()));
}

bool isAnsweredWithoutUser()
{
    return !answers().isEmpty() || nobodyIsThere();
}

QVariant queuedAnswer(const QVariant& otherwise = {})
{
    // The fallback counts only when the queue is empty, which here means that nobody is there.
    return answers().isEmpty() ? otherwise : answers().dequeue();
}

// Translates the toolkit's buttons to the codes of BoxAnswer. Save counts as yes and Discard as
// no; whatever isn't listed is a cancel.
int exec(QMessageBox& box)
{
    const OwnCursor cursor;
    switch (box.exec()) {
    case QMessageBox::Yes:
    case QMessageBox::Save:
        return AnswerYes;
    case QMessageBox::No:
    case QMessageBox::Discard:
        return AnswerNo;
    case QMessageBox::Ok:
        return AnswerOk;
    default:
        return AnswerCancel;
    }
}

} // namespace

void queueDialogAnswer(const QVariant& answer)
{
    answers().enqueue(answer);
}

void clearDialogAnswers()
{
    answers().clear();
    boxTexts().clear();
}

QStringList shownBoxTexts()
{
    return boxTexts();
}

int takeDialogAnswer(QString* text)
{
    if (!isAnsweredWithoutUser())
        return -1;
    // With nobody there and nothing queued the answer is the number 0, so the caller gets 0 and
    // its text stays untouched.
    const QVariant answer = queuedAnswer(0);
    bool isNumber = false;
    const int code = answer.toInt(&isNumber);
    // A text that reads as a number counts as a code too: "12" returns 12 and isn't stored.
    // Without a place for the text, any other answer returns the 0 of the failed conversion.
    if (isNumber || !text)
        return code;
    *text = answer.toString();
    return AnswerOk;
}

int showMessageBox(const QString& text, int flags, QWidget* parent, const QString& caption)
{
    // BoxQuestion, 0x34, contains the bit of BoxYesNo, 4, and so asks; BoxNote, 0x30, doesn't and
    // gets only an OK button.
    const bool asks = flags & BoxYesNo;
    // Noted before the check below, so that boxes nobody saw are listed as well.
    boxTexts().append(text);
    if (isAnsweredWithoutUser())
        return queuedAnswer(asks ? AnswerNo : AnswerOk).toInt();
    QMessageBox box(asks ? QMessageBox::Question : QMessageBox::Information,
                    caption.isEmpty() ? QApplication::applicationDisplayName() : caption, text,
                    asks ? QMessageBox::Yes | QMessageBox::No : QMessageBox::Ok, parent);
    return exec(box);
}

int askToSave(const QString& name, QWidget* parent)
{
    // With nobody there the answer is no, the same that Discard gives.
    if (isAnsweredWithoutUser())
        return queuedAnswer(AnswerNo).toInt();
    QMessageBox box(QMessageBox::Question, QApplication::applicationDisplayName(),
                    translated("Save the changes to \"%1\"?").arg(name),
                    QMessageBox::Save | QMessageBox::Discard | QMessageBox::Cancel, parent);
    return exec(box);
}

int askToOverwrite(const QString& name, QWidget* parent)
{
    const QString text = translated("\"%1\" has been changed elsewhere since it was opened here.").arg(name);
    boxTexts().append(text);
    // With nobody there this cancels, as both other answers would have the caller write a file.
    if (isAnsweredWithoutUser())
        return queuedAnswer(AnswerCancel).toInt();
    QMessageBox box(QMessageBox::Warning, QApplication::applicationDisplayName(), text,
                    QMessageBox::Yes | QMessageBox::No | QMessageBox::Cancel, parent);
    box.setInformativeText(translated("To overwrite it loses what was changed there."));
    box.button(QMessageBox::Yes)->setText(translated("Overwrite"));
    box.button(QMessageBox::No)->setText(translated("Save under another name"));
    // The Enter key must not overwrite the other changes, so the harmless choice is the default.
    box.setDefaultButton(QMessageBox::No);
    return exec(box);
}

QString askForSavePath(const QString& proposal, QWidget* parent)
{
    // The fallback is an invalid variant, which turns into an empty path and so means given up.
    if (isAnsweredWithoutUser())
        return queuedAnswer().toString();
    const OwnCursor cursor;
    const QFileInfo proposed(proposal);
    QFileDialog dialog(parent, translated("Save As"), folderOf(proposed), translated("Presentation") + QStringLiteral(" (*.pptx)"));
    dialog.setAcceptMode(QFileDialog::AcceptSave);
    dialog.setFileMode(QFileDialog::AnyFile);
    // The dialog adds the suffix before it asks whether to replace a file that exists.
    dialog.setDefaultSuffix(QStringLiteral("pptx"));
    // Only the last suffix is replaced: "plan.v2.ppt" is proposed as "plan.v2.pptx".
    dialog.selectFile(proposed.completeBaseName() + QStringLiteral(".pptx"));
    return dialog.exec() == QDialog::Accepted ? dialog.selectedFiles().value(0) : QString();
}

QColor askForColor(const QColor& current, QWidget* parent)
{
    // An invalid variant gives an invalid QColor, just as a cancelled colour dialog does.
    if (isAnsweredWithoutUser())
        return queuedAnswer().value<QColor>();
    const OwnCursor cursor;
    return QColorDialog::getColor(current, parent);
}

QColor askForScreenColor(QWidget* parent)
{
    return isAnsweredWithoutUser() ? queuedAnswer().value<QColor>() : pickScreenColor(parent);
}

bool KDownloadFileDialog::checkDownloadLocation(const QString& path, QWidget* parent)
{
    const QFileInfo folder(path);
    if (folder.isDir() && folder.isWritable())
        return true;
    // The note goes through showMessageBox(), so a folder that fails uses up one queued answer and
    // one that passes uses none.
    showMessageBox(translated("Nothing can be saved in \"%1\".").arg(path), BoxNote, parent);
    return false;
}

QStringList askForOpenPaths(const QString& title, const QString& filters, bool several, QWidget* parent,
                            const QString& wantedFolder)
{
    if (isAnsweredWithoutUser())
        return queuedAnswer().toStringList();
    const OwnCursor cursor;
    const QString folder = wantedFolder.isEmpty() ? folderOfWork() : wantedFolder;
    if (several)
        return QFileDialog::getOpenFileNames(parent, title, folder, filters);
    const QString path = QFileDialog::getOpenFileName(parent, title, folder, filters);
    // A cancelled dialog gives an empty path. It must become an empty list, not a list with an
    // empty text, because runOpen() tells a cancel by that.
    return path.isEmpty() ? QStringList() : QStringList{path};
}

HRESULT KROStringsMapImpl::value(const QString& key, QString* text) const
{
    // Without the key the caller's text is left as it was; runOpen() and runSave() rely on this
    // and start with empty strings.
    for (const auto& entry : m_entries) {
        if (entry.first != key)
            continue;
        *text = entry.second;
        return S_OK;
    }
    return E_FAIL;
}

HRESULT KROStringsMapImpl::at(int position, QString* key, QString* text) const
{
    if (position < 0 || position >= count())
        return BadPosition;
    *key = m_entries[size_t(position)].first;
    *text = m_entries[size_t(position)].second;
    return S_OK;
}

namespace
{

// "Pictures|*.png;*.jpg|All|*.*" → the toolkit's own form.
QString toFilters(const QString& text)
{
    // Names and patterns alternate, so the loop goes in steps of two and drops a last name without
    // a pattern. The example above becomes "Pictures (*.png *.jpg);;All (*.*)".
    const QStringList steps = text.split(QLatin1Char('|'));
    QStringList filters;
    for (int i = 0; i + 1 < steps.size(); i += 2)
        filters.append(
            QStringLiteral("%1 (%2)").arg(steps[i], QString(steps[i + 1]).replace(QLatin1Char(';'), QLatin1Char(' '))));
    return filters.join(QStringLiteral(";;"));
}

int runOpen(const KROStringsMapImpl& parameters, KROStringsMapImpl* result, QWidget* parent)
{
    QString title;
    QString filters;
    QString options;
    QString folder;
    parameters.value(QStringLiteral("Title"), &title);
    parameters.value(QStringLiteral("Filter"), &filters);
    parameters.value(QStringLiteral("Options"), &options);
    parameters.value(QStringLiteral("InitialDir"), &folder);
    // Base 0 lets the options be written as "64" or "0x40" alike. A missing entry reads as 0 and
    // asks for a single file.
    const bool several = options.toUInt(nullptr, 0) & SeveralFiles;
    const QStringList paths = askForOpenPaths(title, toFilters(filters), several, parent, folder);
    if (paths.isEmpty())
        return 0;
    // The result may be null when the caller only wants to know whether the user confirmed.
    // Several paths share one entry, separated by bars.
    if (result)
        result->add(FileNames, paths.join(QLatin1Char('|')));
    return 1;
}

// The chosen filter counts from 1. Without a user to ask, the answer is the path.
int runSave(const KROStringsMapImpl& parameters, KROStringsMapImpl* result, QWidget* parent)
{
    const auto text = [&](const char* key) {
        QString found;
        parameters.value(QLatin1String(key), &found);
        return found;
    };
    const QStringList filters = toFilters(text("Filter")).split(QStringLiteral(";;"), Qt::SkipEmptyParts);
    // Kept between 1 and the number of filters: with three of them a missing index becomes 1, and
    // 9 becomes 3.
    int filter = qBound(1, text("FilterIndex").toInt(), qMax(1, filters.size()));
    // Takes the first suffix of a filter: from "Pictures (*.png *.jpg)" it cuts out what follows
    // the first "*.", which is "png ", and ends that at the space. A number out of range gives an
    // empty text.
    const auto suffixOf = [&](int number) {
        return filters.value(number - 1).section(QStringLiteral("*."), 1, 1).section(QRegExp("[ )]"), 0, 0);
    };

    QString path;
    if (isAnsweredWithoutUser()) {
        path = queuedAnswer().toString();
        // Without a dialog the path tells which filter was meant. The first one whose first suffix
        // fits wins, whatever the case; if none does, the given index stays.
        for (int number = 1; number <= filters.size(); ++number)
            if (suffixOf(number).compare(QFileInfo(path).suffix(), Qt::CaseInsensitive) == 0) {
                filter = number;
                break;
            }
    } else {
        const OwnCursor cursor;
        QString folder = text("InitialDir");
        if (folder.isEmpty())
            folder = QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation);
        QFileDialog dialog(parent, text("Title"), folder);
        dialog.setNameFilters(filters);
        dialog.setAcceptMode(QFileDialog::AcceptSave);
        dialog.setFileMode(QFileDialog::AnyFile);
        // Keeps the filter's number and the default suffix in step whenever the user picks another
        // filter.
        const auto choose = [&](const QString& name) {
            filter = filters.indexOf(name) + 1;
            dialog.setDefaultSuffix(suffixOf(filter)); // added before it asks whether to replace a file that exists
        };
        QObject::connect(&dialog, &QFileDialog::filterSelected, &dialog, choose);
        dialog.selectNameFilter(filters.value(filter - 1));
        // filterSelected tells of the user's choices, so the first filter has to be applied by
        // hand.
        choose(filters.value(filter - 1));
        dialog.selectFile(text("FileName"));
        if (dialog.exec() == QDialog::Accepted)
            path = dialog.selectedFiles().value(0);
    }
    // Both a cancel and a missing answer end here, before anything is added to the result.
    if (path.isEmpty())
        return 0;
    if (result) {
        result->add(FileNames, path);
        result->add(QStringLiteral("FilterIndex"), QString::number(filter));
    }
    return 1;
}

} // namespace

int dialogs::run(int number, const KROStringsMapImpl& parameters, KROStringsMapImpl* result, QWidget* parent)
{
    if (number == OpenFiles)
        return runOpen(parameters, result, parent);
    if (number == SaveFile)
        return runSave(parameters, result, parent);
    // The other numbers are scheme dialogs, opened in mode 0 for a new scheme. An unknown number
    // gives null and counts as cancelled.
    const std::unique_ptr<Dialog> dialog = makeDialog(number, 0, {}, parent);
    if (!dialog || dialog->exec() != 1)
        return 0;
    if (result)
        result->add(FileNames, dialog->path());
    return 1;
}

std::unique_ptr<dialogs::Dialog> dialogs::makeDialog(int number, int mode, const QString& item, QWidget* parent)
{
    // The item matters only in mode 1; in other modes an empty name is passed on.
    if (number == ColorScheme)
        return makeColorSchemeDialog(mode == 1 ? item : QString(), parent);
    if (number == FontScheme)
        return makeFontSchemeDialog(mode == 1 ? item : QString(), parent);
    return nullptr;
}
