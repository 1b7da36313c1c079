// Boxes that ask the user something. While a test has queued answers, none of them shows and the next answer counts;
// without a screen and without an answer they give up at once.
#pragma once

#include "host/base/result.h"

#include <QColor>
#include <QPair>
#include <QString>
#include <QStringList>
#include <QVariant>
#include <QWidget>

#include <memory>
#include <vector>

enum BoxFlag : int { BoxYesNo = 4, BoxNote = 0x30, BoxQuestion = 0x34 };
enum BoxAnswer : int { AnswerOk = 1, AnswerCancel = 2, AnswerYes = 6, AnswerNo = 7 };

int showMessageBox(const QString& text, int flags, QWidget* parent, const QString& caption = {});
int askToSave(const QString& name, QWidget* parent);              // yes, no or cancel
int askToOverwrite(const QString& name, QWidget* parent);         // yes, no: save under another name, or cancel
QString askForSavePath(const QString& proposal, QWidget* parent); // empty when given up
QColor askForColor(const QColor& current, QWidget* parent);       // invalid when given up
QColor askForScreenColor(QWidget* parent);                        // the same
QStringList askForOpenPaths(const QString& title, const QString& filters, bool several, QWidget* parent,
                            const QString& folder = {}); // none: that of the document in front

// Answers for tests, taken in their order: a code for boxes, paths for file dialogs.
void queueDialogAnswer(const QVariant& answer);
void clearDialogAnswers();
QStringList shownBoxTexts(); // since the answers were cleared last, whether somebody saw them or not
// For dialogs of other files: -1 when the dialog has to be shown. An answer that is no number confirms, as its text.
int takeDialogAnswer(QString* text = nullptr);

class KDownloadFileDialog
{
public:
    // The folder exists and can be written; else the user is told.
    static bool checkDownloadLocation(const QString& path, QWidget* parent);
};

// An ordered list of key and text; the first match counts.
class KROStringsMapImpl
{
public:
    void add(const QString& key, const QString& text) { m_entries.push_back({key, text}); }
    int count() const { return int(m_entries.size()); }
    HRESULT value(const QString& key, QString* text) const; // E_FAIL without the key
    HRESULT at(int position, QString* key, QString* text) const;

    static constexpr HRESULT BadPosition = static_cast<HRESULT>(0xFFF10001u);

private:
    std::vector<QPair<QString, QString>> m_entries;
};

namespace dialogs
{

enum Number : int { SaveFile = 12289, OpenFiles = 12295, ColorScheme = 20638, FontScheme = 20641 };
// 1 confirmed, 0 cancelled.
int run(int number, const KROStringsMapImpl& parameters, KROStringsMapImpl* result, QWidget* parent = nullptr);

// Dialogs that stay readable until they are released. Mode 0 makes a new scheme, 1 edits the file "item".
class Dialog
{
public:
    virtual ~Dialog() = default;
    virtual int exec() = 0;
    virtual QWidget* widget() = 0;
    virtual QString path() const = 0; // of the file that was written; empty after a cancel
};
std::unique_ptr<Dialog> makeDialog(int number, int mode, const QString& item, QWidget* parent = nullptr);

} // namespace dialogs
