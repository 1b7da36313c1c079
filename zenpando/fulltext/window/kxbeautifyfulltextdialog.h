// The window in which a copy of the whole document is beautified while the user watches. The user's own document changes
// only when he saves.
#pragma once

#include "zenpando/fulltext/window/frame/kxbeautifyfullcommondialog.h"

#include <QPointer>

class KxBeautifyFullTextJsApi;

// Returns when the window is closed; at once when it can't open, and while the user has still to sign in. The source
// names the place that was clicked.
void openAiFullTextBeautifyWindow(const QString& source);

class KxBeautifyFullTextDialog : public KxBeautifyFullCommonDialog
{
    Q_OBJECT
    Q_PROPERTY(QString entrance READ entrance WRITE setEntrance)

public:
    explicit KxBeautifyFullTextDialog(QWidget* parent);

    QString entrance() const { return m_entrance; }
    void setEntrance(const QString& source); // takes the name that reports have for it

    KxBeautifyFullCommonJsApi* createJsApi(KxWebViewContainer* container) override;

protected:
    void openFeedbackPage(const QString& address) override;
    QObject* createPageReporter(QWidget* widget) override;
    QObject* createButtonReporter(Button id, QWidget* button) override;
    bool isSaved() const override;
    bool isStarted() const override;

private:
    QPointer<KxBeautifyFullTextJsApi> m_jsApi;
    QString m_entrance;
};
