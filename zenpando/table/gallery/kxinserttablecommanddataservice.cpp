/*
 * Turns a request for a designed table into a download, and the downloaded file into shapes on a
 * slide. requestTableUnit notes the ids of the current slide and queues the download;
 * applyTemplate finds the slide again by these ids and hands it on with the file. applyTableUnit
 * does the insertion and registers a successful one for Repeat. The functions that insert are
 * static and get path, key and slide as arguments, so a repeat does not depend on the request that
 * the service holds at that time.
 */
#include "zenpando/table/gallery/kxinserttablecommanddataservice.h"

#include "zenpando/core/siblinglibraries.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/diagram/apply/diagram_room.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/table/editing/table_styles_addon.h"
#include "zenpando/table/gallery/new_table_place.h"

#include "host/addons/kpomracore.h"
#include "host/document/application.h"
#include "host/document/shape.h"
#include "host/runtime/language.h"
#include "host/shell/repeataction.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr int tableInsertion = 18; // as a kind of actions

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
    // Ids are kept instead of pointers, because the slide may be gone when the file has come.
    // applyTemplate then finds null and reports failure.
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
    // Null is allowed for the slide and gives E_FAIL. The table styles are told in either case,
    // Repeat only learns of a table that went in.
    const HRESULT code = slide ? insertTableUnitFile(path, key, *slide) : E_FAIL;
    tellTableStyles();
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
        // The usual place is the frame of the unit's first shape. It is worked out before the
        // slide changes.
        const QRectF place = placeForNewTable(slide, unit->shapes().item(1)->frame());
        HRESULT code = removeEmptyPlaceholders(slide); // their prompts would show through
        ShapeRange copies;
        if (succeeded(code))
            code = unit->shapes().range().copyTo(slide, ShapeRange::TargetLook, &copies);
        // Only a single shape is moved. Several would all get the same frame and lie on top of
        // each other.
        if (succeeded(code) && copies.count() == 1)
            code = copies.item(1)->setFrame(place);
        return succeeded(code) ? copies.select() : code;
    });
}

void kxInsertTableCommandDataService::registerRepeatInsert(const QString& path, const QString& key)
{
    // Path and key are captured by value, as the arguments are gone when the action runs.
    GetRedoRepeatInfo().registerAction(tableInsertion,
                                       [path, key] { return applyTableUnit(path, key, getCurrentSlide()); });
}
