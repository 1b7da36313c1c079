// Fills a working copy a few slides in each turn, so that the window stays alive.
#pragma once

#include <QObject>

class KxDirtyDocument;

namespace fulltext_beautify
{

class CopyPresDoc : public QObject
{
    Q_OBJECT

public:
    CopyPresDoc(KxDirtyDocument& document, int count, QObject* parent);
    void copyNext();

signals:
    void signCopyDirtyDocFinish(bool ok); // in a later turn than the start; false: a slide could not be copied

private:
    KxDirtyDocument& m_document;
    const int m_count;
    int m_nextIndex = 0;
};

} // namespace fulltext_beautify
