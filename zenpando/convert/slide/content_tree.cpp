/*
 * Makes the tree that accompanies a slide's file and keeps the address of that file in it. The
 * first attachment stands for the file; reading and setting the address both rely on that place.
 */
#include "zenpando/convert/slide/content_tree.h"

#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/commontree/diagrams.h"

#include <QUuid>

using namespace beautify_common_data;

namespace slide_convert
{

RootPtr createDefaultRoot(_Presentation* presentation)
{
    auto root = std::make_shared<Root>();
    auto page = std::make_unique<Page>();
    // Without a presentation the page is 0 × 0; the 720 × 540 applies only to a presentation whose
    // size is invalid.
    const QSize size = presentation ? slideSizeInPoints(presentation) : QSize(0, 0);
    page->width = size.width();
    page->height = size.height();
    page->attachmentId = addPresentationAttachment(*root);
    root->rootNode = std::move(page);
    return root;
}

QString addPresentationAttachment(Root& root)
{
    AttachmentItem item;
    item.format = AttachmentFormat::Presentation;
    item.attachmentId = QUuid::createUuid().toString(QUuid::Id128);
    root.attachment.items.push_back(item);
    return item.attachmentId;
}

QSize slideSizeInPoints(_Presentation* presentation)
{
    const QSizeF size = BEAUTIFYDOCUMENT::getSlideSize(presentation);
    // Rounds to whole points, so 959.6 × 540 becomes 960 × 540.
    return size.isValid() ? size.toSize() : QSize(720, 540);
}

QJsonObject rootToJsonObject(const RootPtr& root)
{
    QJsonObject object;
    if (root)
        root->toJson(object);
    return object;
}

QString attachmentUrl(const RootPtr& root)
{
    return root && !root->attachment.items.empty() ? root->attachment.items.front().url : QString();
}

void setAttachmentUrl(const RootPtr& root, const QString& url)
{
    // No attachment is made here: without one the address is dropped silently.
    if (root && !root->attachment.items.empty())
        root->attachment.items.front().url = url;
}

} // namespace slide_convert
