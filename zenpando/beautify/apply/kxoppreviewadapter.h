// Shows on the document itself what an operation would do, while the user points at a page's choices. Each choice is an
// open step that the next one takes back; the last is kept or taken back. Made by ZenPandoManager::beginOpPreview:
//
//     beginPreviewStep(), setPreviewFile(path), the edit, releasePresentationToken(), replyResult(ok)   for each choice
//     ZenPandoManager::endOpPreview(reply, hasTransaction())                                            to keep it
//
// It ends by itself, without keeping, at a key, when the pointer leaves the page, when the page goes, and before
// anything that the user does to the document.
#pragma once

#include <QObject>
#include <QPointer>
#include <QSet>

#include <memory>

class KLiteToastWidget;
class KxWebViewJsApiBase;
class QWidget;
class _Presentation;

class KxOpPreviewAdapter : public QObject
{
    Q_OBJECT

public:
    KxOpPreviewAdapter(KxWebViewJsApiBase& page, const QString& callback, const QString& stepName, bool endOnUserInput);
    ~KxOpPreviewAdapter() override; // deletes the files that were only previewed

    void restart(KxWebViewJsApiBase& page, const QString& callback, const QString& stepName, bool endOnUserInput);
    void beginPreviewStep();
    void setPreviewFile(const QString& path);
    void releasePresentationToken();
    void endPreview(bool keep);
    void replyResult(bool ok);
    void showTip(const QString& text); // until the preview ends

    bool isPreviewing() const { return m_isPreviewing; }
    bool hasTransaction() const;
    bool isLeaving() const { return m_isLeaving; } // it has ended by itself and is about to be deleted

signals:
    void onEndTrans(bool kept);

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    _Presentation* presentation() const; // null once it has closed
    bool endsPreview(const QObject* watched, const QEvent& event) const;
    void leave();
    void closeStep(bool keep);
    void giveBackToken();
    void hideQuickHelpBars();
    void restoreQuickHelpBars();

    QPointer<KxWebViewJsApiBase> m_page;
    QPointer<QWidget> m_pageView;
    QString m_callback;
    QString m_stepName;
    _Presentation* m_presentation = nullptr;
    std::weak_ptr<const void> m_presentationLife;
    quint32 m_token = 0;
    int m_stepDepth = 0; // of the open step among those of the presentation; 0 without one
    QList<QPointer<QWidget>> m_hiddenBars;
    QSet<QString> m_previewFiles;
    QString m_currentFile;
    QPointer<KLiteToastWidget> m_tip;
    bool m_isPreviewing = false;
    bool m_endsOnUserInput = true;
    bool m_isLeaving = false;
};
