// What changes in the active presentation, whichever that is, and in which page.
#pragma once

#include <QHash>
#include <QObject>

class KxMainWindow;
class _Presentation;

class KxPandoBeautifySingleSlideFilter : public QObject
{
    Q_OBJECT

public:
    explicit KxPandoBeautifySingleSlideFilter(QObject* parent = nullptr);

signals:
    void selectionDocumentChanged(KxMainWindow* window);
    void documentDestroy(_Presentation* presentation);
    // With the page's id, once for each page that a step, an undo or a redo has changed. After the last two the slide
    // on the screen counts as changed in any case; -1 when there is none.
    void slideChange(long id);
    void slideMasterChange(long id);
    void slideLayoutChange(long id);
    void selectionShapeChanged();

private:
    using Signal = void (KxPandoBeautifySingleSlideFilter::*)(long);
    using Changes = QVector<std::pair<Signal, long>>;

    void onDocumentChanged();
    Changes takeChanges(); // since the call before
    void tell(const Changes& changes);

    QHash<const void*, quint64> m_revisions; // by page
};
