// What is reported about the use of the window. Nothing of the document goes in there but the numbers of templates.
#pragma once

#include "zenpando/fulltext/window/frame/kxbeautifyfullcommondialog.h"

#include <QVariantMap>

class KxBeautifyFullTextDialog;
namespace fulltext_beautify
{
class KxController;
}

// That a button was shown or clicked. Saves are reported with their result instead.
class ButtonReporter : public QObject
{
    Q_OBJECT

public:
    ButtonReporter(const KxBeautifyFullTextDialog& window, KxBeautifyFullCommonDialog::Button id, QWidget& button);
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    const KxBeautifyFullTextDialog& m_window;
    const KxBeautifyFullCommonDialog::Button m_id;
};

// That the window was shown, and for how long.
class PageReporter : public QObject
{
    Q_OBJECT

public:
    explicit PageReporter(KxBeautifyFullTextDialog& window);
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    const KxBeautifyFullTextDialog& m_window;
    QElapsedTimer m_shownTimer;
};

void reportSaveClick(const KxBeautifyFullTextDialog& window, bool ok, bool saveAs);
void reportQuitQuestion(const KxBeautifyFullTextDialog& window, const fulltext_beautify::KxController& controller);
void reportQuitAnswer(const KxBeautifyFullTextDialog& window, const fulltext_beautify::KxController& controller,
                      const QString& element, int eventId);
