// The tree of a slide's content that goes to the services, with the address of the slide's file.
#pragma once

#include "zenpando/document/commontree/root.h"

#include <QJsonObject>
#include <QMap>
#include <QSize>

class _Presentation;

namespace beautify_common_data
{
class Page;
}

namespace slide_convert
{

using RootPtr = std::shared_ptr<beautify_common_data::Root>;
using ShapeGuids = QMap<int, QString>; // what the tree calls the shapes, by their ids

// An empty page of text with an attachment that has no address yet. So the services take words and objects from the
// attached slide. Presentation: may be null.
RootPtr createDefaultRoot(_Presentation* presentation);

// Makes the attachment for the slide's file; the page that is made with it bears its id.
QString addPresentationAttachment(beautify_common_data::Root& root);

QSize slideSizeInPoints(_Presentation* presentation); // 720 × 540 when it can't be had

QJsonObject rootToJsonObject(const RootPtr& root); // empty without one
QString attachmentUrl(const RootPtr& root);
void setAttachmentUrl(const RootPtr& root, const QString& url);

} // namespace slide_convert
