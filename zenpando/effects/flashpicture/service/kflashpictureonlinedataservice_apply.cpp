/*
 * Puts a downloaded template on a slide as a carousel, either for good or as a preview. Both
 * entries note which of the two it is and go through request, which remembers the slide, the
 * layout and the template's record before it starts the download. applyTemplate works from these
 * members, opens the downloaded file and lets applyTemplateFile replace the former carousel in one
 * named step. After a successful preview the file's address is kept, so that isPreviewShown can
 * recognize the same template when it is asked for again.
 */
#include "zenpando/effects/flashpicture/service/kflashpictureonlinedataservice.h"

#include "zenpando/beautify/apply/kxoppreviewadapter.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/slides/slide_backgrounds.h"
#include "zenpando/document/slides/view_access.h"
#include "zenpando/effects/animation/decorations/decoration_links.h"
#include "zenpando/effects/animation/timeline/animation_tags.h"
#include "zenpando/effects/flashpicture/frames/template_carousel.h"

#include "host/document/application.h"
#include "host/document/pictureformat.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/runtime/language.h"
#include "host/shell/kxapplication.h"
#include "host/shell/kxview.h"

#include <QScopedValueRollback>
#include <QSet>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// The active view may belong to another document, so editing is ended there just when the given
// presentation is the active one.
void endTyping(const _Presentation& presentation)
{
    KxView* view = kxApp->coreApplication()->activeView();
    if (view && getActivePresentation() == &presentation)
        view->endInPlaceEditing();
}

// QList::value gives an empty entry past the end, so a missing or empty "data" list yields an
// empty map, and callers find an empty "mb_url" in it.
QVariantMap fileIn(const QVariantMap& lists)
{
    return lists.value(QStringLiteral("data")).toList().value(0).toMap();
}

// Those of a present carousel first, as they are shown; their small copies and the stand-ins of its template are no
// pictures of the user's.
DrawingShapes userPictures(_Slide& slide, _Slide& templateSlide)
{
    // Pictures are compared by the address of their atom, not by their content. The set holds bare
    // pointers and is meant for use while the template's slide is open.
    QSet<const drawing::PictureAtom*> standIns;
    for (const Shape* shape : templateSlide.shapes().range())
        if (const drawing::PictureAtomPtr picture = shape->picture().atom())
            standIns.insert(picture.get());

    const Carousel carousel = readCarousel(&slide);
    DrawingShapes pictures;
    for (const int frame : playedFrames(carousel.layout, carousel.frames.size()))
        pictures.push_back(carousel.frames[frame].pictureShape);
    const DrawingShapes own = carousel.shapes();
    const drawing::AbstractShape* ground = groundPicture(slide);
    // The background picture, hidden pictures and what the present carousel already owns are left
    // out, so a picture pushed above doesn't come in twice.
    for (drawing::AbstractShape* picture : collectSlidePictures(&slide))
        if (isPlainPicture(*picture) && picture != ground && picture->api().visible() == TriTrue &&
            std::find(own.begin(), own.end(), picture) == own.end())
            pictures.push_back(picture);
    std::erase_if(pictures, [&](drawing::AbstractShape* picture) {
        return standIns.contains(picture->api().picture().atom().get());
    });
    return pictures;
}

// Mounts of a former carousel. Those that belong to the animation of another shape stay with it.
DrawingShapes looseDecorations(_Slide& slide)
{
    DrawingShapes shapes = collectSlideShapes(slide.shapes(), Collect::TopLevel);
    std::erase_if(shapes, [](auto* shape) { return !isDecorationShape(shape) || !decorationTargets(shape).empty(); });
    return shapes;
}

// Stops at the first failing removal and returns its code; shapes that went before it are not put
// back here.
HRESULT removeAll(const DrawingShapes& shapes)
{
    for (drawing::AbstractShape* shape : shapes)
        if (!shape->isFree())
            if (const HRESULT code = shape->api().remove(); failed(code))
                return code;
    return S_OK;
}

} // namespace

bool KFlashPictureOnlineDataService::applyOnlineTemplate(const QString& layout, const QVariantMap& record,
                                                         const QVariantMap& files, QObject* asker)
{
    m_isPreview = false;
    return request(layout, record, files, asker);
}

bool KFlashPictureOnlineDataService::beginTemplatePreview(const QString& layout, const QVariantMap& record,
                                                          const QVariantMap& files, QObject* asker)
{
    // applyTemplate reads this flag to choose its way, so it has to be set before the request can
    // lead there.
    m_isPreview = true;
    return request(layout, record, files, asker);
}

bool KFlashPictureOnlineDataService::request(const QString& layout, const QVariantMap& record, const QVariantMap& files,
                                             QObject* asker)
{
    beginRequest(false, asker);
    // From here on isPreviewShown answers false, until a preview has been applied successfully.
    m_shownUrl.clear();
    m_target = SlideReference(getCurrentSlide());
    m_layout = flashLayoutOf(layout);
    clearTemplateInfos();
    // The record is parsed before the download is asked for, because templateInfo().sid comes from
    // it. False tells the caller that it has to report the failure itself.
    return m_target.slide() && m_layout != FlashLayout::Unknown && parseTemplateInfo(record) &&
           downloadOrBulkFetch(files, {templateInfo().sid});
}

bool KFlashPictureOnlineDataService::parseDownloadLists(const QVariantMap& lists)
{
    const QVariantMap file = fileIn(lists);
    return !file.value(QStringLiteral("mb_url")).toString().isEmpty() && parseFileInfo({file});
}

bool KFlashPictureOnlineDataService::isPreviewShown(const QVariantMap& files) const
{
    // The remembered address must not be empty: otherwise it would equal the "mb_url" of a list
    // that has none, and a preview would count as shown.
    const KxOpPreviewAdapter* preview = ZenPandoManager::instance()->opPreviewAdapter();
    return preview && preview->hasTransaction() && !m_shownUrl.isEmpty() &&
           m_shownUrl == fileIn(files).value(QStringLiteral("mb_url")).toString() &&
           m_target.slide() == getCurrentSlide();
}

bool KFlashPictureOnlineDataService::applyTemplate()
{
    _Slide* slide = m_target.slide();
    // From here on a null pointer stands for the final application, so the checks of preview below
    // also tell the two modes apart.
    KxOpPreviewAdapter* preview = m_isPreview ? ZenPandoManager::instance()->opPreviewAdapter() : nullptr;
    if (!slide || (m_isPreview && !preview))
        return false;
    _Presentation& presentation = slide->presentation();
    endTyping(presentation);
    if (preview) {
        preview->beginPreviewStep(); // what was shown before is gone from here on
        preview->setPreviewFile(templateInfo().localPath);
    }
    const bool isFree = presentation.editFlag() != 0 && (preview || presentation.transactionTool().readyForUser());

    // templateSlide belongs to the presentation that this helper has opened, so the helper must
    // outlive the step below.
    const OpenFreePresentationFileHelper file(templateInfo().localPath, templateInfo().fileKeyDigest);
    _Slide* templateSlide = getSlideByIndex(file.GetPresentation(), 1);
    const QString step = ovrt::kCachedTr("pando_pandouil", "Set Multipicture Rotation", "PndSetMultiPictureRotation");
    const HRESULT code = isFree && templateSlide
                             ? inStep(presentation, step, [&] { return applyTemplateFile(*slide, *templateSlide); })
                             : E_FAIL;
    // Reached after a failure, too: the token is released and the presentation refreshed before
    // the code is looked at.
    if (preview)
        preview->releasePresentationToken();
    refreshPresentation(&presentation);
    if (failed(code))
        return false;
    if (preview)
        m_shownUrl = templateInfo().url;
    emit applyFlashPictureFinish();
    if (!preview && getCurrentSlide() == slide)
        refreshActiveView();
    return true;
}

HRESULT KFlashPictureOnlineDataService::applyTemplateFile(_Slide& slide, _Slide& templateSlide)
{
    // KxFlashPictureJsApi passes no deletion on while the service is busy. Without this, the
    // removals below would be handled like deletions by the user. The old value returns on every
    // way out.
    const QScopedValueRollback<bool> busy(m_isBusy, true);
    // Carousel, free area and pictures are all read before the first removal, which would change
    // what they are read from.
    const Carousel former = readCarousel(&slide);
    const CarouselDesign design{&templateSlide, m_layout, findCarouselRoom(slide).areaFor(m_layout)};
    const DrawingShapes pictures = userPictures(slide, templateSlide);
    HRESULT code = S_OK;
    for (const FlashPictureFrame& frame : former.frames)
        if (succeeded(code))
            code = removeAll(frame.relatedShapes);
    if (succeeded(code))
        code = removeAll(looseDecorations(slide));
    // The list may hold picture shapes of the former carousel. That is why its related shapes and
    // loose mounts go before this, but its spares and pictures only afterwards.
    if (succeeded(code))
        code = placeCarousel(slide, design, pictures);
    for (const FlashPictureFrame& spare : former.spares)
        if (succeeded(code))
            code = removeAll({spare.pictureShape});
    return failed(code) ? code : removeAll(former.pictures());
}
