// Tells a page when the user goes to another presentation, closes one, or comes to a slide of another theme. While it
// is blocked it only collects what was closed.
#pragma once

#include <QJsonArray>
#include <QObject>

#include <functional>

class _Presentation;

class KxDocumentNotify : public QObject
{
    Q_OBJECT

public:
    using PageCall = std::function<void(const QString& function, const QString& data)>;
    KxDocumentNotify(QObject* parent, PageCall pageCall);

    void setBlocked(bool blocked) { m_isBlocked = blocked; }
    void flushPending(); // what the page has missed

private:
    void onDocumentChange();
    void onDocumentDestroy(_Presentation* presentation);
    void onSlideChange();
    void notifyDocumentEvent(const QString& event, const QJsonArray& ids) const;

    PageCall m_pageCall;
    QJsonArray m_destroyedIds;
    bool m_isBlocked = false;
    quint32 m_documentId = 0; // what the page was told last
    qint64 m_themeId = 0;
    std::pair<int, int> m_slideCounts; // all, selected
};
