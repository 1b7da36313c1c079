/*
 * Lists the pictures on slides, masters and layouts and turns them into small PNG versions on
 * request. The lists are built when they are first needed after a reset(). Small versions are made
 * in separate turns of the event loop, so a long list doesn't block the window, and are kept by
 * image, apart from the lists.
 */
#include "zenpando/theme/colorsfonts/colors/picturedata.h"

#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/edit_state.h"

namespace picture_data
{

namespace
{
constexpr int LongestSide = 670; // pixels
}

void PictureDataHelper::reset()
{
    // m_thumbnails is kept: it goes by image and not by position, so its entries outlast a new
    // list.
    m_slidePictures.clear();
    m_masterPictures.clear();
    m_needsRefresh = true;
    ++m_collection;
}

const QVector<Picture>& PictureDataHelper::pictures()
{
    if (m_needsRefresh)
        collect();
    return BEAUTIFYDOCUMENT::isViewModeSixOrSeven() ? m_masterPictures : m_slidePictures;
}

QByteArray PictureDataHelper::thumbnail(const Picture& picture) const
{
    const auto found = m_thumbnails.find(picture.image);
    return found == m_thumbnails.end() ? QByteArray() : found->second;
}

void PictureDataHelper::collect()
{
    // Without a presentation m_needsRefresh stays true, so the next call tries again.
    _Presentation* presentation = getActivePresentation();
    if (!presentation)
        return;
    reset();
    // Must follow reset(), which sets it to true.
    m_needsRefresh = false;
    for (_Slide* slide : presentation->slides().range())
        collectPage(*slide, tr("slide") + QString::number(slide->index()), 0, m_slidePictures);
    // Designs count from 1, which leaves group 0 to the slides. A master and its layouts share a
    // number.
    for (int number = 1; number <= presentation->designs().count(); ++number) {
        _Master& master = presentation->designs().item(number)->master();
        collectPage(master, tr("master") + master.name(), number, m_masterPictures);
        for (CustomLayout* layout : master.layouts())
            collectPage(*layout, layout->name(), number, m_masterPictures);
    }
}

void PictureDataHelper::collectPage(SlideBase& page, const QString& title, int group, QVector<Picture>& list)
{
    if (Shape* background = page.background().item(1))
        collectShape(*background, title, group, list);
    for (Shape* shape : page.shapes().range())
        collectShape(*shape, title, group, list);
}

void PictureDataHelper::collectShape(Shape& shape, const QString& title, int group, QVector<Picture>& list)
{
    // Members of a group are listed before the group's own fill.
    for (Shape* member : shape.groupItems())
        collectShape(*member, title, group, list);
    const drawing::Fill fill = shape.fill();
    // A shape gives one entry at most: its picture, or else the picture in its fill. An image used
    // on two slides is listed twice.
    drawing::PictureAtomPtr image = BEAUTIFYDOCUMENT::getPictureBlipAtom(&shape.drawing());
    if (!image && fill.hasBlip())
        image = fill.blip().blipAtom();
    if (image)
        list.append({group, title, image});
}

void PictureDataHelper::requestPictures(int offset, int limit)
{
    makeNext(std::max(0, offset), offset, limit);
}

void PictureDataHelper::makeNext(int index, int offset, int limit)
{
    const auto inLaterTurn = [this, collection = m_collection](auto step) {
        QMetaObject::invokeMethod(
            this,
            [this, collection, step] {
                if (collection == m_collection)
                    step();
            },
            Qt::QueuedConnection);
    };
    const QVector<Picture>& list = pictures();
    // With offset 10, limit 5 and 12 pictures, 10 and 11 are made and index 12 ends the request. A
    // negative offset ends it at once.
    if (offset < 0 || index >= list.size() || index - offset >= limit)
        return inLaterTurn([this, offset, limit] { emit requestFinish(offset, limit); });
    BEAUTIFYDOCUMENT::blipToBase64Png(list[index].image, LongestSide, m_thumbnails);
    inLaterTurn([this, index, offset, limit] { makeNext(index + 1, offset, limit); });
}

} // namespace picture_data
