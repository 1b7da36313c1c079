/*
 * Takes a style for the recorded text box from the page's choice to its end. selectTemplate sets
 * m_busy, m_choice and m_target and asks for the template; once its file is there,
 * doApplyTemplateCommand may wait for a translation or icons, and applyTemplate then draws the
 * style inside the step of m_preview. A click commits that step, a hover leaves it open. m_purpose
 * tells whether the file was fetched for a style or just for the outline pane, and resetApplyState
 * clears it together with m_busy.
 */
#include "zenpando/textbox/styles/kxpandotextboxbeautifydataservice.h"

#include "host/document/presentation.h"
#include "host/runtime/language.h"
#include "host/text/textbody.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/documentopenhelper.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/textbox/styles/style_procedures.h"
#include "zenpando/textbox/styles/style_reports.h"

using namespace BEAUTIFYDOCUMENT;

KxPandoTextboxBeautifyDataService* ZenPandoManager::getTextboxBeautifyDataService()
{
    if (isQuitting())
        return existingService<KxPandoTextboxBeautifyDataService>();
    return service<KxPandoTextboxBeautifyDataService>([] { return new KxPandoTextboxBeautifyDataService; });
}

KxPandoTextboxBeautifyDataService::KxPandoTextboxBeautifyDataService(QObject* parent)
    : KPandoBeautifyOnlineDataServiceBase(parent)
{
    connect(this, &KBeautifyOnlineDataServiceBase::downloadTemplateFailed, this,
            &KxPandoTextboxBeautifyDataService::fail);
    connect(this, &KBeautifyOnlineDataServiceBase::downloadFailedWithMessage, this,
            [this](const QString& result, const QString&, int downState) {
                if (result != QLatin1String("ok") || downState >= TemplateAnswer::NoFiles)
                    fail();
            });
    connect(this, &KBeautifyOnlineDataServiceBase::applyTemplteFinish, this, [this](bool ok) {
        if (!ok) // the application had no place for it
            fail();
    });
    connect(this, &KBeautifyOnlineDataServiceBase::requestCancelled, this, [this] {
        resetApplyState();
        rollbackPreview();
    });
    // Goes through doApplyTemplateCommand a second time: prepareTextAdditions looks in m_additions
    // again, and the style is applied once nothing is pending.
    connect(&m_additions, &TextAdditions::finished, this, [this](bool ok) {
        if (ok)
            doApplyTemplateCommand();
        else
            fail();
    });
}

KxPandoTextboxBeautifyDataService::~KxPandoTextboxBeautifyDataService() = default;

// --- from the page's choice to its end ---

HRESULT KxPandoTextboxBeautifyDataService::selectTemplate(QObject* asker, const QString& id, int fontSize,
                                                          Choice choice)
{
    if (id.isEmpty())
        return E_INVALIDARG;
    // A hover that has ended leaves m_busy false and its preview open, so a click on the same tile
    // only has to commit; nothing is fetched or drawn again.
    if (choice == Choice::Click && !m_busy && m_preview.isOpen()) {
        Shape* shape = recordedShape();
        if (shape && templateIdOf(*shape) == id) { // it is what the user sees
            commitPreview();
            return S_OK;
        }
    }
    beginRequest(false, asker);
    // Has to come before the new choice is stored, since it clears m_busy and stops what an
    // earlier choice had under way.
    resetApplyState();
    m_busy = true;
    m_choice = choice;
    // applyTemplateToSelection compares this with m_recorded, so a style that arrives after
    // another box was recorded isn't put on that one.
    m_target = m_recorded;
    if (fontSize >= 0)
        m_templateFontSize = fontSize;
    return requestTemplate(Purpose::Style, id);
}

HRESULT KxPandoTextboxBeautifyDataService::leaveTemplate()
{
    if (m_busy && m_choice == Choice::Click)
        return S_OK;
    beginRequest(false);
    resetApplyState();
    rollbackPreview();
    return S_OK;
}

HRESULT KxPandoTextboxBeautifyDataService::requestTemplate(Purpose purpose, const QString& id)
{
    QString wanted = id;
    if (wanted.isEmpty()) {
        Shape* shape = singleSelectedShape();
        if (!shape)
            return E_FAIL;
        wanted = templateIdOf(*shape);
    }
    if (wanted.isEmpty()) {
        emit showSelectOutlinePane();
        return S_OK;
    }
    if (purpose == Purpose::Outline)
        beginRequest(false);
    m_purpose = purpose;
    templateInfo().clear();
    templateInfo().tid = wanted;
    loadTemplateInfoFromServer(wanted);
    return S_OK;
}

// Leaves an open preview alone: finishApply needs that to end a hover with the style still shown.
// Callers that want it gone call rollbackPreview themselves.
void KxPandoTextboxBeautifyDataService::resetApplyState()
{
    m_purpose = Purpose::None;
    m_busy = false;
    m_additions.cancel();
    cancelDownload();
}

// Every way that doesn't lead to a style ends here, once.
void KxPandoTextboxBeautifyDataService::fail()
{
    // Both are copied first, as resetApplyState clears them. A second call for the same failure
    // finds nothing busy and sends nothing.
    const Purpose purpose = m_purpose;
    const bool wasBusy = m_busy;
    resetApplyState();
    if (purpose == Purpose::Outline) {
        emit showSelectOutlinePane(); // the levels can be chosen without the style, too
        return;
    }
    if (!wasBusy)
        return;
    rollbackPreview();
    emit applyFail();
}

// --- the style's file ---

_Presentation* KxPandoTextboxBeautifyDataService::styleFile()
{
    const KMatchTemplateInfo& info = templateInfo();
    const QString key = info.localPath + QLatin1Char('*') + info.md5;
    // The open file is used again while path and checksum stay the same; a new checksum at the
    // same path opens it anew.
    if (!m_styleFile || key != m_styleFileKey) {
        m_styleFile = std::make_unique<DocumentOpenHelper>(info.localPath, info.fileKeyDigest);
        m_styleFileKey = key;
    }
    _Presentation* file = m_styleFile->presentation();
    // A file without slides counts as none, so callers can take item(1), the first slide, without
    // asking for the count.
    return file && file->slides().count() > 0 ? file : nullptr;
}

// The file is there. Some styles need a word from the services before they can be applied.
void KxPandoTextboxBeautifyDataService::doApplyTemplateCommand()
{
    if (m_purpose == Purpose::Style) {
        bool pending = false;
        if (!prepareTextAdditions(&pending))
            return fail();
        if (pending)
            return;
    }
    KPandoBeautifyOnlineDataServiceBase::doApplyTemplateCommand();
}

// Sets m_templateType, which the later reports use, too. A plain style is ready at once, with
// *pending still false; a translation or icons that m_additions doesn't hold yet are asked for,
// and its finished signal carries on from there.
bool KxPandoTextboxBeautifyDataService::prepareTextAdditions(bool* pending)
{
    _Presentation* file = styleFile();
    Shape* sample = file ? findTemplateMainShape(*file->slides().item(1)) : nullptr;
    m_templateType = sample ? templateTypeOf(*sample) : TemplateType::None;
    const bool hasTranslation = m_templateType == TemplateType::AddPinyi || m_templateType == TemplateType::AddEnglish;
    const bool hasIcons = m_templateType == TemplateType::AiIcon || m_templateType == TemplateType::AiIcon2;
    if (!hasTranslation && !hasIcons)
        return m_templateType != TemplateType::None;

    rollbackPreview(); // they belong to the user's own words
    const Shape* box = recordedShape();
    if (!box || !isReadingValid())
        return false;
    if (hasTranslation) {
        const QString text = m_state.readText.simplified();
        *pending = !m_additions.hasTranslation(text);
        if (*pending)
            m_additions.requestTranslation(text);
        return true;
    }
    const QStringList texts = itemTexts(*box, m_state.recognition.textRanges);
    *pending = !m_additions.hasIcons(texts);
    if (*pending)
        m_additions.requestAiIconList(texts);
    return true;
}

// --- on the slide ---

bool KxPandoTextboxBeautifyDataService::applyTemplate()
{
    // For an outline nothing is drawn. The state is reset before the signal, so that whoever hears
    // it finds the service idle.
    if (m_purpose == Purpose::Outline) {
        resetApplyState();
        emit showSelectOutlinePane();
        return true;
    }
    if (m_purpose != Purpose::Style)
        return true;
    emit beginApply();
    rollbackPreview();
    if (failed(applyTemplateToSelection()))
        return false; // its end is heard above
    finishApply();
    return true;
}

HRESULT KxPandoTextboxBeautifyDataService::applyTemplateToSelection()
{
    Shape* box = recordedShape();
    _Presentation* file = styleFile();
    // The ranges of the request were read in the words of the recorded box; in another box or in
    // changed words they would point at the wrong text.
    if (!box || !file || m_target != m_recorded || !isReadingValid())
        return E_FAIL;
    StyleRequest request;
    request.templateId = templateInfo().tid;
    request.guid = newGuidString();
    request.kind = textboxKind(m_state.recognition.kindLabel);
    request.ranges = m_state.recognition.textRanges;
    request.fontSize = m_templateFontSize;
    request.translation = m_additions.translation();
    request.icons = m_additions.icons();

    // leaveTemplate returns early while a click is busy, so the rollback can't be left to it
    // alone.
    const auto ended = [self = QPointer(this)] {
        if (!self)
            return;
        self->rollbackPreview();
        self->leaveTemplate();
    };
    const HRESULT code = m_preview.begin(box->presentation(), ended);
    return failed(code) ? code : applyTemplateSlide(*box, *file->slides().item(1), request);
}

void KxPandoTextboxBeautifyDataService::finishApply()
{
    const QString id = templateInfo().tid;
    const QString type = templateTypeName(m_templateType);
    if (m_choice == Choice::Click) {
        commitPreview();
        return;
    }
    // Only the busy state ends here; the preview stays open, and a click on the same tile commits
    // it in selectTemplate.
    resetApplyState();
    reportMoreStyle(StyleReport::Preview, type, id);
    emit applySuccess();
}

HRESULT KxPandoTextboxBeautifyDataService::commitPreview()
{
    const HRESULT code =
        m_preview.commit(ovrt::kCachedTr("zenpando_translate", "beautify text box", "ZenBeautify_BeautifyTextBox"));
    resetApplyState();
    // fail() would stay silent here, since m_busy has just been cleared, so applyFail is sent
    // directly.
    if (failed(code)) {
        emit applyFail();
        return code;
    }
    selectStyledTextbox();
    // With readText empty isReadingValid is false, so no further style is drawn on this box until
    // the service has read it again.
    m_state.recognition.clear(); // its paragraphs are others now
    m_state.readText.clear();
    reportMoreStyle(StyleReport::Apply, templateTypeName(m_templateType), templateInfo().tid);
    emit applyCommited();
    return code;
}

void KxPandoTextboxBeautifyDataService::rollbackPreview()
{
    m_preview.cancel();
}

HRESULT KxPandoTextboxBeautifyDataService::removeStyleDecorations(Shape* shape)
{
    return shape && querySlideInterface(shape) ? removeStyleAccessories(*shape) : E_FAIL;
}
