/*
 * Swaps one diagram on a slide for another taken from a template file, and tells under which key
 * the diagram is known afterwards. changeDiagram() stores the slide, the old key and the kind of
 * change, then fetchDiagram() reads the template's description and asks for its file.
 * applyTemplate() works later from those members alone, so they have to stay as they are until the
 * change is over. The kind of change steers the parsing, the change itself and the notices around
 * it. The remaining methods answer questions about diagrams on a slide and change nothing.
 */
#include "zenpando/beautify/newslide/layout/konlinediagramdataservice.h"

#include "host/document/application.h"
#include "host/document/presentation.h"
#include "host/document/slide.h"
#include "host/shell/viewdiagram.h"
#include "zenpando/beautify/info/kbeautifyoperations.h"
#include "zenpando/beautify/newslide/sampletexts.h"
#include "zenpando/beautify/newslide/templaterecords.h"
#include "zenpando/beautify/pageapi/slide_replacement.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/designs/document_edits.h"
#include "zenpando/document/slides/colours/background_colors.h"
#include "zenpando/document/slides/kscenebeautifyassistant.h"
#include "zenpando/document/slides/slide_operations.h"
#include "zenpando/document/units/kbeautifyslide.h"
#include "zenpando/online/matching/encrypted_parameters.h"
#include "zenpando/online/requests/kslideinfocoll.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

const QChar separator('*');

// The key stays empty in the notice sent before a change, because the new diagram has none yet.
void tellHelpBar(unsigned id, const QString& key = {})
{
    DocumentCollection::instance().notices().sendNotify(id, nullptr, 1, key);
}

// The shapes that a change has left alone are marked.
QString newDiagramKey(_Slide& slide)
{
    for (Shape* shape : slide.shapes().range()) {
        QString type;
        QString key;
        // Marked shapes are passed over before their model is looked at. The first other shape
        // with a joined key wins; without one the result is empty and the caller keeps the former
        // key.
        if (!KSceneBeautifyAssistant::isShapeMarked(shape) &&
            KSceneBeautifyAssistant::extractModel(shape, &type, &key) && key.contains(separator))
            return key;
    }
    return {};
}

} // namespace

KOnlineDiagramDataService* ZenPandoManager::getOnlineDiagramDataService()
{
    return service<KOnlineDiagramDataService>([] { return new KOnlineDiagramDataService; });
}

// Odd values from 301 to 305 mean the number of items, even ones from 302 to 306 the style.
// Anything else, such as the 0 of a request without a source, gives None.
KOnlineDiagramDataService::DiagramChangeKind KOnlineDiagramDataService::changeKindOf(int pageSource)
{
    switch (pageSource) {
    case DiagramCountOfPage:
    case DiagramCountOfBar:
    case DiagramCountOfPane:
        return DiagramChangeKind::ItemCount;
    case DiagramStyleOfPage:
    case DiagramStyleOfBar:
    case DiagramStyleOfPane:
        return DiagramChangeKind::Style;
    default:
        return DiagramChangeKind::None;
    }
}

HRESULT KOnlineDiagramDataService::changeDiagram(const DiagramRequest& request)
{
    beginRequest(request.showDownloadWindow, request.asker);
    _Slide* slide = getActivePresentationSlide(request.slide);
    // A refused request leaves the slide, key and kind of the previous one in the members.
    if (!slide || request.diagramKey.isEmpty() || request.templateInfo.isEmpty())
        return E_FAIL;

    // Kind and key have to be set before fetchDiagram(), since parseTemplateInfo() reads both from
    // the members.
    m_changeKind = changeKindOf(request.pageSource);
    m_slide = SlideReference(slide);
    m_diagramKey = request.diagramKey;
    m_useSourceFormat = request.useSourceFormat;
    const HRESULT code = fetchDiagram(request);
    // Only now, because fetchDiagram() replaces the whole map by the one of the request and would
    // drop an earlier entry.
    m_infoCollect.insert(QStringLiteral("changeColorWay"), m_useSourceFormat == UsesSourceFormat);
    return code;
}

HRESULT KOnlineDiagramDataService::fetchDiagram(const TemplateRequest& request)
{
    m_screenType = request.screenType;
    m_infoCollect = request.infoCollect;
    m_infoCollect.insert(QStringLiteral("screenType"), screenTypeName(m_screenType));
    m_transferData = request.templateInfo.value(QStringLiteral("transferData")).toString();
    m_previewData = request.templateInfo.value(QStringLiteral("previewData")).toMap();
    const bool begins =
        parseTemplateInfo(request.templateInfo) && downloadOrFetchFileInfo(request.files, currentTemplateId());
    return begins ? S_OK : E_FAIL;
}

void KOnlineDiagramDataService::popupChangeDiagramPane(int pageSource)
{
    // Only 305 and 306 get through, so the cast below always yields a named value.
    if (pageSource == DiagramCountOfPane || pageSource == DiagramStyleOfPane)
        emit signal_PopupChangeDiagramPane(BeautifyTemplatePageSource(pageSource));
}

QVariantMap KOnlineDiagramDataService::getSlideDiagramInfo(int slide, const QString& diagramKey) const
{
    QVariantMap info;
    if (!diagramKey.isEmpty())
        slideDiagramInfoAt(getActivePresentation(), slide, diagramKey, &info);
    return info;
}

QVariantMap KOnlineDiagramDataService::recognizedDiagramInfo(int slide, const QString& diagramKey) const
{
    QVariantMap info;
    if (_Slide* asked = getActivePresentationSlide(slide); asked && !diagramKey.isEmpty())
        KBeautifyOperations::instance().recognizedSlideDiagramInfo(*asked, diagramKey, info);
    return info;
}

QString KOnlineDiagramDataService::findUnitIdOnSlide(int slide, const QString& diagramKey) const
{
    // An empty key becomes a null slide here instead of an early return; either way the result
    // hangs on the null check of the unit below.
    KBeautifySlide units(diagramKey.isEmpty() ? nullptr : getActivePresentationSlide(slide));
    units.buildUnits();
    const KPandoBeautifyUnit* diagram = units.findUnitByKey(diagramKey, true);
    return diagram ? diagram->unitId() : QString();
}

bool KOnlineDiagramDataService::isUseSourceFormat(int slide, const QString& diagramKey) const
{
    return !diagramKey.isEmpty() && unitUsesSourceFormatAt(getActivePresentation(), slide, diagramKey);
}

QString KOnlineDiagramDataService::slideBackgroundColorText()
{
    // This is the slide of the last accepted request, not the one on show. The text is empty once
    // the reference leads to no slide.
    _Slide* slide = m_slide.slide();
    return slide ? backgroundColorOfSlideWithLayout(*slide) : QString();
}

std::unique_ptr<KMatchTemplateInfo> KOnlineDiagramDataService::createTemplateInfo()
{
    // diagramInfo() casts to this type without a check, so a derived service may only return
    // KMatchDiagramInfo or a type derived from it.
    return std::make_unique<KMatchDiagramInfo>();
}

int KOnlineDiagramDataService::operationCode()
{
    constexpr int changeNum = 3;
    constexpr int changeStyle = 4;
    return m_changeKind == DiagramChangeKind::ItemCount ? changeNum : changeStyle;
}

bool KOnlineDiagramDataService::parseTemplateInfo(const QVariantMap& map)
{
    if (!KPandoBeautifyOnlineDataServiceBase::parseTemplateInfo(map))
        return false;
    const auto text = [&](const char* key) { return map.value(QLatin1String(key)).toString(); };
    KMatchDiagramInfo& info = diagramInfo();
    if (info.fileType == TemplateFile::Slide) {
        info.sourceCategory = text("sourceCat");
        info.sourceTdx = text("sourceTdx");
        // With other numbers of items a diagram stays the one that it was.
        if (const QString category = m_diagramKey.section(separator, 0, 0);
            m_changeKind == DiagramChangeKind::ItemCount && !category.isEmpty()) {
            // A key "list*12*g*t*0" gives the category "list" and the tdx "12", in place of those
            // that the template brought. A key without '*' is taken as the category as a whole,
            // and tdx becomes empty.
            info.category = info.sourceCategory = category;
            info.tdx = info.sourceTdx = m_diagramKey.section(separator, 1, 1);
        }
    }
    // Without a source category the template counts as its own source. Both fields are replaced
    // together, even if a sourceTdx was given, so that the pair names one template.
    if (info.sourceCategory.isEmpty()) {
        info.sourceCategory = info.category;
        info.sourceTdx = info.tdx;
    }
    info.groupCode = text("diagGroupCode");
    info.unitType = text("unitType");
    info.unitIndex = text("unitIndex");
    readUnitPairs(map, info);
    return true;
}

bool KOnlineDiagramDataService::applyTemplate()
{
    // Worked out once, so that the notice before the change is always followed by the one after
    // it, also when the change fails. After a failure that second notice carries the old key.
    const bool isFollowed = m_changeKind != DiagramChangeKind::None && !m_showsDownloadWindow;
    if (isFollowed)
        tellHelpBar(NotifyDiagramIsReplaced);
    const HRESULT code = applyDiagramTemplate();
    if (isFollowed)
        tellHelpBar(NotifyDiagramWasReplaced, m_diagramKey);
    if (succeeded(code))
        emit updateDiagramID(m_diagramKey);
    return succeeded(code);
}

HRESULT KOnlineDiagramDataService::applyDiagramTemplate()
{
    // Looked up again, as the slide may have gone since the request was made.
    _Slide* slide = m_slide.slide();
    if (!slide)
        return E_FAIL;
    settlePendingEdits(*slide);
    const bool isStyle = m_changeKind == DiagramChangeKind::Style;
    const KMatchDiagramInfo& info = diagramInfo();

    QVariantMap former;
    // Read before the change, because the "old" entries below describe the slide as it was.
    buildSlideRecordJson(slide, &former);
    // Bar and pane are reported like the page: a style chosen in the pane, 306, is entered as 302.
    m_infoCollect.insert(QStringLiteral("pageSource"), int(isStyle ? DiagramStyleOfPage : DiagramCountOfPage));
    m_infoCollect.insert(QStringLiteral("oldSlideID"), former.value(QStringLiteral("sid")).toString());
    m_infoCollect.insert(QStringLiteral("oldSlideType"), former.value(QStringLiteral("slideType")).toString());
    // Category "list", tdx "12" and sdx 3 make "list_12_3".
    m_infoCollect.insert(QStringLiteral("newSlideID"),
                         QStringLiteral("%1_%2_%3").arg(info.category, info.tdx).arg(info.sdx));
    m_infoCollect.insert(QStringLiteral("newSlideType"), info.stp);

    DiagramChoice choice{m_diagramKey, info.unitType, info.unitIndex, m_useSourceFormat};
    // Has to exist before the change and stay in scope until newDiagramKey() has run, which tells
    // new shapes from old ones by these marks.
    const KSceneBeautifyAssistant::Marks marks(slide);
    const auto change = [&] {
        return changeDiagramStyleOrNum(&slide->presentation(), slide->index(),
                                       isStyle ? DiagramChange::Style : DiagramChange::ItemCount, layoutSource(info),
                                       choice);
    };
    const HRESULT code =
        inStep(slide->presentation(),
               isStyle ? BEAUTIFYDOCUMENT::Step::DiagramStyle : BEAUTIFYDOCUMENT::Step::DiagramItemCount,
               [&] { return changeWithPrompts(*slide, change); });
    // The next change must start from the diagram that is there now. If no new key is found, the
    // former one stays and is also what updateDiagramID() passes on.
    if (succeeded(code))
        if (const QString key = newDiagramKey(*slide); !key.isEmpty())
            m_diagramKey = key;

    // Replaces the entry made at the request: choice is read again after the change, not the
    // format that was asked for.
    m_infoCollect.insert(QStringLiteral("changeColorWay"), choice.format == UsesSourceFormat);
    buildApplyDiagramTemplateEvent(m_infoCollect);
    return code;
}

void KOnlineDiagramDataService::onApplyTemplateFinish(bool ok)
{
    // Cleared after success and failure alike, so that a derived service which calls
    // fetchDiagram() directly does not inherit the kind of an earlier change.
    m_changeKind = DiagramChangeKind::None;
    KPandoBeautifyOnlineDataServiceBase::onApplyTemplateFinish(ok);
}
