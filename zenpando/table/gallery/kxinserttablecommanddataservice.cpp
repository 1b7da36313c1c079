#include "zenpando/table/gallery/kxinserttablecommanddataservice.h"

#include "zenpando/core/siblinglibraries.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/diagram/apply/diagram_room.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/addons/kpomracore.h"
#include "host/document/application.h"
#include "host/document/placeholder.h"
#include "host/document/shape.h"
#include "host/runtime/language.h"
#include "host/shell/repeataction.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr int tableInsertion = 18; // as a kind of actions

// The application may have further looks for a table that has just come.
void offerTableStyles()
{
    if (IKPomraCore* core = getPomraCore())
        core->featurePane()->open(currentMainWindow(), {{"func", "pomra_infeature"},
                                                        {"second_func", "table"},
                                                        {"second_entry", "inserttab_table_auto"},
                                                        {"first_entry", "inserttab"},
                                                        {"targetid", "processTableStyle"},
                                                        {"pluginName", "ovonlinepandotablestyle"}});
}

// Of a text that has no body of its own only the words count.
double lowerEdgeOf(Shape& shape, const QRectF& place)
{
    if (shape.hasTextFrame() != TriTrue || shape.textFrame().hasText() != TriTrue)
        return place.bottom();
    const TextRange words = shape.textFrame().textRange();
    return !shape.fill() && !shape.line().isVisible() ? std::min(place.bottom(), double(words.boundTop() + words.boundHeight())) : place.bottom();
}

// Below all that the slide shows, above its footers.
QRectF roomBelow(_Slide& slide)
{
    constexpr double footers = 0.86; // of the page's height
    constexpr double margin = 0.08;  // of its width
    constexpr double gap = 14;       // points
    const QSizeF page = slide.size();
    double top = 0;
    double bottom = 0.94 * page.height();
    for (Shape* shape : slide.shapes().range()) {
        QRectF place;
        const bool isEmpty = shape->isPlaceholder() && !placeholder::hasContent(*shape);
        if (!shape->visible() || isEmpty || failed(shapeTextRect(shape, TextRectMode::TextOrTurned, &place)))
            continue;
        if (place.top() > footers * page.height())
            bottom = std::min(bottom, place.top() - gap / 2);
        else
            top = std::max(top, lowerEdgeOf(*shape, place) + gap);
    }
    return {margin * page.width(), top, (1 - 2 * margin) * page.width(), std::max(0.0, bottom - top)};
}

// In a room that the slide has left, if a table of use fits there; else where it was drawn, and clear of one like it.
QRectF placeFor(const Shape& table, const std::vector<QRectF>& rooms, const QSizeF& page,
                const std::vector<QPointF>& taken)
{
    constexpr double leastWidth = 0.55; // of what the table was drawn with
    constexpr double leastHeight = 0.7;
    constexpr double step = 18; // points
    const QRectF drawn = table.frame();
    for (const QRectF& room : rooms)
        if (room.width() >= leastWidth * drawn.width() && room.height() >= leastHeight * drawn.height()) {
            const QSizeF size = drawn.size().boundedTo(room.size());
            return {QPointF(room.center().x() - size.width() / 2, room.top()), size};
        }
    QPointF corner(qMax(0.0, qMin(drawn.left(), page.width() - drawn.width())),
                   qMax(0.0, qMin(drawn.top(), page.height() - drawn.height())));
    const auto isTaken = [&](const QPointF& other) { return (other - corner).manhattanLength() < 1; };
    while (std::any_of(taken.begin(), taken.end(), isTaken) && corner.y() + drawn.height() + step < page.height())
        corner += QPointF(step, step);
    return {corner, drawn.size()};
}

} // namespace

kxInsertTableCommandDataService* ZenPandoManager::getInsertTableCommandDataService()
{
    return service<kxInsertTableCommandDataService>([] { return new kxInsertTableCommandDataService; });
}

kxInsertTableCommandDataService::~kxInsertTableCommandDataService()
{
    GetRedoRepeatInfo().clear(); // its code goes, too
}

bool kxInsertTableCommandDataService::requestTableUnit(const QString& url, const QString& md5, const QString& key,
                                                       QObject* asker)
{
    const _Slide* slide = getCurrentSlide();
    if (url.isEmpty() || !slide)
        return false;
    beginRequest(false, asker);
    clearTemplateInfos();
    m_presentation = slide->presentation().id();
    m_slide = slide->id();
    templateInfo().clear();
    setFile(templateInfo(), url, {}, md5, key);
    queueDownload();
    return true;
}

bool kxInsertTableCommandDataService::applyTemplate()
{
    _Presentation* presentation = DocumentCollection::instance().findPresentationById(m_presentation);
    _Slide* slide = presentation ? presentation->findSlideById(m_slide) : nullptr;
    return succeeded(applyTableUnit(templateInfo().localPath, templateInfo().fileKey, slide));
}

HRESULT kxInsertTableCommandDataService::applyTableUnit(const QString& path, const QString& key, _Slide* slide)
{
    const HRESULT code = slide ? insertTableUnitFile(path, key, *slide) : E_FAIL;
    offerTableStyles();
    if (succeeded(code))
        registerRepeatInsert(path, key);
    return code;
}

HRESULT kxInsertTableCommandDataService::insertTableUnitFile(const QString& path, const QString& key, _Slide& slide)
{
    _Presentation& presentation = slide.presentation();
    if (presentation.editFlag() == 0 || !presentation.transactionTool().readyForUser())
        return E_FAIL;
    const OpenFreePresentationFileHelper file(path, key);
    _Slide* unit = getSlideByIndex(file.GetPresentation(), 1);
    if (!unit || unit->shapes().count() == 0)
        return E_FAIL;
    return inStep(presentation, ovrt::kCachedTr("pando_pandouil", "Insert Table", "PnINSERTTABLE"), [&] {
        const std::vector<QRectF> rooms{diagramRoom(slide, {}), roomBelow(slide)};
        std::vector<QPointF> taken;
        for (const Shape* shape : slide.shapes().range())
            taken.push_back(shape->frame().topLeft());
        HRESULT code = removeEmptyPlaceholders(slide); // their prompts would show through
        ShapeRange copies;
        if (succeeded(code))
            code = unit->shapes().range().copyTo(slide, ShapeRange::TargetLook, &copies);
        for (Shape* table : copies)
            if (succeeded(code))
                code = table->setFrame(placeFor(*table, rooms, slide.size(), taken));
        return succeeded(code) ? copies.select() : code;
    });
}

void kxInsertTableCommandDataService::registerRepeatInsert(const QString& path, const QString& key)
{
    GetRedoRepeatInfo().registerAction(tableInsertion,
                                       [path, key] { return applyTableUnit(path, key, getCurrentSlide()); });
}
