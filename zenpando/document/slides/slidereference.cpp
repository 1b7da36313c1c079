/*
 * Remembers a slide by its pointer, a weak hold on its presentation's life and a digest of its
 * content. Later questions first make sure that the presentation still lives, then that the slide
 * is in use, and then compare digests.
 */
#include "zenpando/document/slides/slidereference.h"

#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/slide.h"
#include "host/document/transactiontool.h"

#include <QCryptographicHash>

namespace
{

struct DigestWriter : pugi::xml_writer {
    void write(const void* data, size_t size) override { hash.addData(static_cast<const char*>(data), int(size)); }

    QCryptographicHash hash{QCryptographicHash::Md5};
};

// Revisions won't do: they grow with an undo, too.
QByteArray contentDigest(const _Slide& slide)
{
    DigestWriter writer;
    slide.node().print(writer, "", pugi::format_raw);
    const CustomLayout* layout = slide.layout();
    // The spaces keep neighbouring numbers apart: layout 1 with 12 comments would otherwise read
    // like layout 11 with 2.
    writer.hash.addData(QByteArray::number(layout ? layout->id() : 0) + ' ' + QByteArray::number(slide.commentCount()) +
                        ' ' + slide.notesText().toUtf8());
    return writer.hash.result();
}

} // namespace

SlideReference::SlideReference(_Slide* slide)
{
    if (!slide || slide->isFree())
        return;
    m_slide = slide;
    m_presentationLife = slide->presentation().transactionTool().life();
    m_digest = contentDigest(*slide);
}

bool SlideReference::isClosed() const
{
    // The life is asked first, as the slide's pointer may be followed only while it lasts. An
    // empty reference ends here, too.
    return m_presentationLife.expired() || m_slide->presentation().isClosed();
}

_Slide* SlideReference::slide() const
{
    return isClosed() || m_slide->isFree() ? nullptr : m_slide;
}

bool SlideReference::isUnchanged() const
{
    return slide() && contentDigest(*m_slide) == m_digest;
}
