/*
 * Carries out number diagram requests on the slide once their files are there, and makes the
 * direct changes of a value, the icon style and the animation. applyTemplate picks the path by the
 * request's task. Insertion and preview share insertSlide and applyParameters, one in the user's
 * presentation, the other in a scratch one that is thrown away. Changes to the user's slides run
 * inside inStep under a translated name. m_diagramKey tells each part which diagram to work on,
 * and it moves on when a new number of items gives the diagram another key.
 */
#include "zenpando/scene/numbers/knumdiagramdataservice.h"

#include "zenpando/beautify/apply/kxoppreviewadapter.h"
#include "zenpando/beautify/newslide/sampletexts.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/ksceneevent.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/designs/document_edits.h"
#include "zenpando/document/designs/presentation_files.h"
#include "zenpando/document/slides/view_access.h"
#include "zenpando/document/units/kbeautifyslide.h"
#include "zenpando/scene/numbers/number_animation.h"
#include "zenpando/scene/pages/slide_pictures.h"

#include "host/document/presentation.h"
#include "host/runtime/language.h"

#include <QFileInfo>
#include <QJsonDocument>
#include <QJsonObject>

#include <cmath>

using namespace BEAUTIFYDOCUMENT;

namespace
{

const QString valuesKey = QStringLiteral("num");
const QString colorKey = QStringLiteral("colorid");
const QString iconStyleKey = QStringLiteral("iconStyle");

QString stepName(const char* text, const char* id)
{
    return ovrt::kCachedTr("zenpando_translate", text, id);
}

// The keys of all number diagrams.
QStringList numberDiagramsOn(_Slide& slide)
{
    KBeautifySlide units(&slide);
    units.buildUnits();
    QStringList keys;
    // The five parts, joined by '*' in this order, must give the same text as m_diagramKey:
    // changeItemCount takes that key out of this list by comparing strings.
    for (const KPandoBeautifyUnit* unit : units.collectGraphicUnits())
        if (isUnitTypeEpsilon(unit->unitType()))
            keys.append(QStringList{unit->templateCategory(), unit->templateIndex(), unit->diagramGroupCode(),
                                    unit->unitType(), unit->unitIndex(true)}
                            .join(QLatin1Char('*')));
    return keys;
}

} // namespace

// Without a task this reports a failure and touches no document.
bool KNumDiagramDataService::applyTemplate()
{
    switch (m_request.task) {
    case Task::Insert:
        return insertForUser();
    case Task::Preview:
        return preview();
    case Task::ItemCount:
        return changeItemCount();
    case Task::Icons:
        return replaceIcons();
    case Task::None:
        break;
    }
    return false;
}

// It comes with the template's own design, which leaves room for what a value doesn't fill.
HRESULT KNumDiagramDataService::insertSlide(_Presentation& presentation, int position)
{
    // The template's record is the front of the list, so the list must not be empty here.
    const KMatchTemplateInfo& record = *m_templateInfoList.front();
    NewSlidesChoice choice;
    choice.path = record.localPath;
    choice.password = record.fileKeyDigest;
    choice.category = record.category;
    return insertNewSlideFromFile(&presentation, position, choice);
}

// Colours, icons and styles that there are none of leave the diagram as it is.
HRESULT KNumDiagramDataService::applyParameters(_Slide& slide)
{
    KBeautifyOperations& operations = KBeautifyOperations::instance();
    const QVariantMap& params = m_request.params;
    // Progress is told for a preview only, and parts without parameters are skipped. With just
    // "colorid" and a "thumbSize", the page hears 2, 4 and 7 from preview() on.
    const bool isShown = m_request.task == Task::Preview;
    if (const QVariantList items = params.value(valuesKey).toList(); !items.isEmpty()) {
        if (isShown)
            emit signal_getPreviewProgress(3);
        const HRESULT code = operations.applyNumValues(slide, m_diagramKey, items, colorLists());
        if (failed(code))
            return code;
    }
    // After a change of item count the diagram already shows the template's icons, so only those
    // that differ are replaced. An insertion or a preview puts in each icon that came.
    const bool isForOthers = m_request.task == Task::ItemCount;
    if (const QMap<QString, NumIconInfo> wanted = isForOthers ? iconsOtherThanOn(slide) : icons(); !wanted.isEmpty()) {
        // With lacksIcons set, icons() also lists icons that have no file, so a difference still
        // shows up here and stops the change. If the template brought the same icons, the map is
        // empty and the change goes on.
        if (m_request.lacksIcons)
            return E_FAIL; // the user's own would give way to the template's
        operations.replaceNumIcons(slide, m_diagramKey, wanted);
    }
    if (const QString id = params.value(colorKey).toString(); !id.isEmpty()) {
        if (isShown)
            emit signal_getPreviewProgress(4);
        setNumDiagramColor(&slide.presentation(), slide.index(), m_diagramKey, id);
    }
    // A missing or unreadable style reads as 0, which means no change.
    if (const int style = params.value(iconStyleKey).toInt(); style != 0) {
        if (isShown)
            emit signal_getPreviewProgress(5);
        operations.setIconFillStyle(slide, m_diagramKey, IconFillStyle(style), colorLists());
    }
    return S_OK;
}

bool KNumDiagramDataService::insertForUser()
{
    _Presentation* presentation = m_request.place.presentation();
    const int position = m_request.place.position();
    // Checked before the step begins, so a place that no longer exists leaves the document alone.
    if (!presentation || position < 0)
        return false;
    return succeeded(inStep(*presentation, stepName("insert numDgm", "ZenPando_InsertNumDgm"), [&] {
        if (const HRESULT code = insertSlide(*presentation, position); failed(code))
            return code;
        // Slides count from 1 and position is the number of slides before the new one: with
        // position 2 it is slide 3.
        _Slide* slide = presentation->slides().item(position + 1);
        const HRESULT code = applyParameters(*slide);
        return failed(code) ? code : turnSamplesIntoPrompts(SlideRange({slide}));
    }));
}

bool KNumDiagramDataService::preview()
{
    emit signal_getPreviewProgress(2);
    _Presentation* user = m_request.place.presentation();
    const std::unique_ptr<_Presentation> scratch = user ? createPresentationLikeFile({}) : nullptr;
    // The order matters: the scratch presentation takes the user's slide size before the slide
    // goes in, and the first failure skips the rest. The unique_ptr drops the scratch presentation
    // at each return.
    if (!scratch || failed(matchPresentationSlideSize(user, scratch.get(), true)) || failed(insertSlide(*scratch, 0)))
        return false;
    _Slide& slide = *scratch->slides().item(1);
    if (failed(applyParameters(slide)) || failed(translateSamples(SlideRange({&slide}))))
        return false;

    QVariantList pictures;
    // A missing size, or one with a side of zero or less, means no picture; the items are still
    // sent, with an empty "list".
    if (const QSize size = m_request.params.value(QStringLiteral("thumbSize")).toSize(); !size.isEmpty()) {
        emit signal_getPreviewProgress(7);
        pictures.append(slidePictureAddress(slide, size));
    }
    // Read after applyParameters, so that the page gets the values that the picture shows.
    QVariantMap info = KBeautifyOperations::instance().numDiagramItemInfoOfSlide(slide, m_diagramKey);
    info.insert(QStringLiteral("list"), pictures);
    emit signal_getPreview(
        QString::fromUtf8(QJsonDocument(QJsonObject::fromVariantMap(info)).toJson(QJsonDocument::Compact)));
    return true;
}

bool KNumDiagramDataService::changeItemCount()
{
    const KMatchTemplateInfo& record = *m_templateInfoList.front();
    _Slide* slide = m_request.slide.slide();
    if (!slide || !QFileInfo(record.localPath).isFile())
        return false;
    KxOpPreviewAdapter* preview = ZenPandoManager::instance()->opPreviewAdapter();
    // The page API begins the preview step itself for values and colours. A change of item count
    // has to wait for its template, so its step begins here, just before the slide changes.
    if (preview && preview->isPreviewing()) {
        preview->beginPreviewStep();
        preview->setPreviewFile(record.localPath);
    }
    // Used to find the diagram again, as its key can change with the template. With A and B on the
    // slide and A to be changed, this holds B; if the slide then has C and B, C is the new key. A
    // key that stays the same is found too, as it isn't in this list.
    const QStringList others = [&] {
        QStringList keys = numberDiagramsOn(*slide);
        keys.removeAll(m_diagramKey);
        return keys;
    }();
    const QString formerKey = m_diagramKey;
    _Presentation& presentation = slide->presentation();
    const QString name = stepName("set numDgm item count", "ZenPando_SetNumDgmItemCnt");
    const auto change = [&] {
        DiagramChoice diagram;
        diagram.unitKey = m_diagramKey;
        diagram.unitType = m_request.unitType;
        diagram.unitIndex = m_request.unitIndex;
        HRESULT result = changeDiagramStyleOrNum(&presentation, slide->index(), DiagramChange::ItemCount,
                                                 layoutSource(record), diagram);
        if (failed(result))
            return result;
        // Must come before applyParameters, which finds the diagram by m_diagramKey.
        for (const QString& key : numberDiagramsOn(*slide))
            if (!others.contains(key))
                m_diagramKey = key;
        result = applyParameters(*slide);
        // If the slide's numbers are animated, the animation is built anew for the changed
        // diagram, within the same step.
        return failed(result) || !getDynamicNumAnimFlag(*slide) ? result : buildDynamicNumAnimation(*slide);
    };
    const HRESULT code = inStep(presentation, name, [&] { return changeWithPrompts(*slide, change); });
    // The change may have moved m_diagramKey before it failed. The former key is put back, so that
    // diagramID() doesn't name a diagram that the failed step made.
    if (failed(code)) {
        m_diagramKey = formerKey;
        return false;
    }
    if (preview)
        preview->releasePresentationToken();
    return true;
}

bool KNumDiagramDataService::replaceIcons()
{
    _Slide* slide = m_request.slide.slide();
    const QMap<QString, NumIconInfo> wanted = icons();
    // An empty map means that none of the icons asked for could be had, which counts as a failure.
    if (!slide || wanted.isEmpty())
        return false;
    return succeeded(inStep(slide->presentation(), stepName("set numDgm icon", "ZenPando_SetNumDgmIcon"), [&] {
        return KBeautifyOperations::instance().replaceNumIcons(*slide, m_diagramKey, wanted);
    }));
}

bool KNumDiagramDataService::setNumValue(int slideIndex, const QString& diagramKey, const QString& numberId,
                                         float value)
{
    sendRightPressToMainWindow();
    m_diagramKey = diagramKey;
    _Slide* slide = getActivePresentationSlide(slideIndex);
    // An empty id, NaN and infinity are turned away before a step begins. The key above is kept
    // even then, as it tells which diagram the last request was about.
    if (!slide || numberId.isEmpty() || !std::isfinite(value))
        return false;
    return succeeded(inStep(slide->presentation(), stepName("set numDgm num", "ZenPando_SetNumDgmNum"),
                            [&] { return changeValue(*slide, numberId, value); }));
}

HRESULT KNumDiagramDataService::changeValue(_Slide& slide, const QString& numberId, float value)
{
    const HRESULT code =
        KBeautifyOperations::instance().setNumValue(slide, m_diagramKey, numberId, value, colorLists());
    // The counting animation is rebuilt in the same step as the value, and only if the value was
    // set and the slide has the animation on.
    return failed(code) || !getDynamicNumAnimFlag(slide) ? code : buildDynamicNumAnimation(slide);
}

bool KNumDiagramDataService::setIconStyle(int slideIndex, const QString& diagramKey, int style)
{
    // Unlike in applyParameters, style 0 isn't skipped here but set like the others.
    m_diagramKey = diagramKey;
    _Slide* slide = getActivePresentationSlide(slideIndex);
    return slide && succeeded(inStep(slide->presentation(),
                                     stepName("set numDgm icon style", "ZenPando_SetNumDgmIconStyle"), [&] {
                                         return KBeautifyOperations::instance().setIconFillStyle(
                                             *slide, diagramKey, IconFillStyle(style), colorLists());
                                     }));
}

bool KNumDiagramDataService::setDynamicNumAnimFlag(int slideIndex, bool on)
{
    _Slide* slide = getActivePresentationSlide(slideIndex);
    if (!slide)
        return false;
    sendRightPressToMainWindow();
    // Lives until the method returns, so the block covers the whole of inStep. The press above is
    // sent before it starts.
    const KSceneEventBlocker ownStep(KSceneEvent::BlockCommit);
    const QString name = stepName("set dynamicNumAnim flag", "ZenPando_SetDynamicNumAnimFlag");
    return succeeded(inStep(slide->presentation(), name, [&] { return applyDynamicNumAnimFlag(*slide, on); }));
}

bool KNumDiagramDataService::setDynamicNumAnimSeqType(int slideIndex, int type)
{
    _Slide* slide = getActivePresentationSlide(slideIndex);
    if (!slide)
        return false;
    sendRightPressToMainWindow();
    const KSceneEventBlocker ownStep(KSceneEvent::BlockCommit);
    const QString name = stepName("set dynamicNumAnimSeq type", "ZenPando_SetDynamicNumAnimSeqType");
    // The caller must pass the number of a NumberStart value, as the cast doesn't check it.
    return succeeded(
        inStep(slide->presentation(), name, [&] { return applyDynamicNumAnimSeqType(*slide, NumberStart(type)); }));
}

HRESULT KNumDiagramDataService::previewDynamicNumAnim()
{
    // Without a current slide, or if the press fails, the view isn't refreshed.
    if (!getCurrentSlide() || failed(sendRightPressToMainWindow()))
        return E_FAIL;
    return refreshActiveView();
}
