#include "zenpando/beautify/singleslide/kxbeautifysingleapplyctrl.h"

#include "host/document/application.h"
#include "host/document/selection.h"
#include "host/shell/ikview.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxview.h"
#include "host/shell/useredit.h"
#include "zenpando/beautify/pageapi/slide_replacement.h"
#include "zenpando/convert/slide/iconverter.h"
#include "zenpando/core/kundotransactionguard.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/slides/slide_kinds.h"
#include "zenpando/theme/changetheme/apply/kxthemereplacedoc.h"
#include "zenpando/theme/oneclick/apply/kxapplytheme.h"
#include "zenpando/theme/oneclick/toast/themelocker.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using beautify_ai_recognize::IRecognizeMarkingTag;
using theme::KxApplyTheme;
using theme::KxThemeReplaceDoc;

using Controller = KxBeautifySingleApplyCtrl;
using Service = KxPandoBeautifySingleSlideService;

namespace
{

constexpr int PageKinds = 4; // with a design of their own
const QString logName = QStringLiteral("KxBeautifySingleApplyCtrl");

// Workers go when the signal that they may be sending is through.
template<class Worker>
void release(std::unique_ptr<Worker>& worker)
{
    if (worker)
        worker.release()->deleteLater();
}

int positionOfPageType(const QString& type)
{
    static const QStringList types{"title", "contents", "sectionTitle", "endPage"};
    return std::max(types.indexOf(type), 0);
}

// Copied when the master has none of that name.
CustomLayout* layoutLike(_Master& master, CustomLayout& layout)
{
    const auto& present = master.layouts();
    const auto found =
        std::ranges::find_if(present, [&](const CustomLayout* one) { return one->name() == layout.name(); });
    return found != present.end() ? *found : layout.copyTo(master, -1);
}

} // namespace

Controller::KxBeautifySingleApplyCtrl(QObject* parent)
    : QObject(parent)
{
}

Controller::~KxBeautifySingleApplyCtrl()
{
    delete m_toast;
}

_Presentation* Controller::presentation() const
{
    return DocumentCollection::instance().findPresentationById(m_documentId);
}

_Slide* Controller::slideOf(int id) const
{
    _Presentation* document = presentation();
    return document ? document->findSlideById(id) : nullptr;
}

// --- the start ---

bool Controller::applyWithUi(_Presentation* presentation, const SingleApplyParams& params)
{
    IKPomraCore* core = getPomraCore();
    auto* view = qobject_cast<KxView*>(findFrameWidgetById(IKView::SlideFrame, presentation));
    if (!core || !presentation || !view || params.templateSids.size() != PageKinds)
        return false;
    view->endInPlaceEditing();
    if (!isFreeForEdits(*presentation))
        return false;
    logSingleSlideInfo("applyWithUi", logName);

    delete m_toast;
    m_toast = core->loadingToast(tr("beautify working, please wait a while..."), {}, view);
    connect(m_toast, &KLoadingToast::sigStopClicked, this, &Controller::onCancelApply);
    connect(m_toast, &KLoadingToast::sigCancelClicked, this, &Controller::onCancelApply);
    connect(m_toast, &KLoadingToast::sigRetryClicked, this, &Controller::onRetryApply);
    m_toast->showLoading();

    m_documentId = presentation->id();
    m_params = params;
    startApply();
    return true;
}

void Controller::startApply()
{
    _Presentation& document = *presentation();
    ++m_run;
    m_startSlide = document.selection().currentSlide() ? document.selection().currentSlide()->id() : -1;
    m_referenceSlide = -1;
    m_themedSlides.clear();
    m_singleSlides.clear();
    m_nextSingle = 0;
    m_failed = 0;
    m_hasThemeFailed = false;
    m_undoGuard =
        std::make_unique<KUndoTransactionGuard>(document.transactionTool(), stepName(Step::BeautifySingleSlide));
    m_saving = std::make_unique<slide_theme::ThemeLocker>(&document);
    m_saving->lockAutoSave();
    later([this] { isBlankPresentation(presentation()) ? replaceDoc() : recognizeAndMarkingTag(); });
}

// Unless the run ends meanwhile.
void Controller::later(std::function<void()> work)
{
    const auto ifRunning = [this, work = std::move(work), run = m_run] {
        if (run != m_run || !m_undoGuard)
            return;
        if (presentation())
            work();
        else
            applyFinish(StatusCode::Failure);
    };
    QMetaObject::invokeMethod(this, ifRunning, Qt::QueuedConnection);
}

void Controller::replaceDoc()
{
    logSingleSlideInfo("replaceDoc", logName);
    m_themeReplacer = KxThemeReplaceDoc::create(true, KxThemeReplaceDoc::SingleSlide);
    KxThemeReplaceDoc* replacer = m_themeReplacer.get();
    const auto fail = [this] { m_hasThemeFailed = true; };
    connect(replacer, &KxThemeReplaceDoc::failure, this, fail);
    connect(replacer, &KxThemeReplaceDoc::downloadFailure, this, fail);
    connect(replacer, &KxThemeReplaceDoc::replaceFinished, this,
            [this] { applyFinish(m_hasThemeFailed ? StatusCode::Failure : StatusCode::Success); });
    const QVariantMap& theme = m_params.themeTemplateInfo;
    if (replacer->replace(presentation(), theme["templateInfo"].toMap(), theme))
        replacer->downloadFonts(theme["fonts"].toMap()["lists"].toList());
    else
        applyFinish(StatusCode::Failure);
}

// --- which slides are pages of text ---

void Controller::recognizeAndMarkingTag()
{
    using namespace beautify_ai_recognize;
    const bool byPicture = slide_convert::recognizeTypeSetting();
    logSingleSlideInfo(QStringLiteral("isUseCvRecognize: %1").arg(byPicture), logName);
    m_recognizer.reset(
        createRecognizeMarkingTag(nullptr, byPicture ? RecognizerKind::ByPicture : RecognizerKind::ByDescription));
    connect(m_recognizer.get(), &IRecognizeMarkingTag::addSlideFinish, this, [this](bool ok) {
        if (ok)
            onRecognizeAndMarkingTagFinish();
        else
            applyFinish(StatusCode::Failure);
    });
    if (!m_recognizer->start(presentation(), {}))
        onRecognizeAndMarkingTagFinish(); // all have their tags
}

void Controller::onRecognizeAndMarkingTagFinish()
{
    _Presentation* document = presentation();
    if (!document)
        return applyFinish(StatusCode::Failure);
    for (_Slide* slide : document->slides().all()) {
        const QString kind = slide->tags().value(TagKey::slideType);
        const bool isText = kind.isEmpty() || kind == QLatin1String("text");
        (isText ? m_themedSlides : m_singleSlides).push_back(slide->id());
    }
    if (m_themedSlides.empty())
        goOn();
    else
        applyChangeTheme();
}

// --- pages of text ---

void Controller::applyChangeTheme()
{
    logSingleSlideInfo("applyChangeTheme", logName);
    std::vector<int> indexes;
    for (const int id : m_themedSlides)
        indexes.push_back(slideOf(id)->index() - 1);
    constexpr int fromSingleSlide = 2, areRecognized = 0;
    m_themeApplier = std::make_unique<KxApplyTheme>(presentation(), indexes,
                                                    theme::ApplyThemeOptions{.isTitleUnit = true,
                                                                             .downloadToFile = true,
                                                                             .entryKind = fromSingleSlide,
                                                                             .recognizeModel = areRecognized});
    KxApplyTheme* applier = m_themeApplier.get();
    const auto fail = [this] { m_hasThemeFailed = true; };
    connect(applier, &KxApplyTheme::failure, this, fail);
    connect(applier, &KxApplyTheme::downloadFailure, this, fail);
    connect(applier, &KxApplyTheme::applyThemeFinished, this, &Controller::onApplyThemeFinish);
    const QVariantMap& theme = m_params.themeTemplateInfo;
    if (succeeded(applier->apply(theme["templateInfo"].toMap(), theme, KTimeSpan::now())))
        return applier->downloadFonts(theme["fonts"].toMap()["lists"].toList());
    m_hasThemeFailed = true;
    onApplyThemeFinish();
}

void Controller::onApplyThemeFinish()
{
    logSingleSlideInfo(m_hasThemeFailed ? "changeThemeFailed" : "applyThemeFinish", logName);
    release(m_themeApplier);
    if (m_hasThemeFailed)
        m_failed += int(m_themedSlides.size());
    else
        m_referenceSlide = m_themedSlides.front();
    goOn();
}

// --- the other pages, one after the other ---

void Controller::goOn()
{
    if (m_nextSingle < m_singleSlides.size()) {
        if (_Slide* slide = slideOf(m_singleSlides[m_nextSingle]))
            return beginSingleBeautify(*slide);
        return onSingleBeautifyFinish(StatusCode::Failure);
    }
    const int all = int(m_themedSlides.size() + m_singleSlides.size());
    applyFinish(m_failed < all ? StatusCode::Success : StatusCode::Failure);
}

void Controller::beginSingleBeautify(_Slide& slide)
{
    logSingleSlideInfo(QStringLiteral("begin single beautify. slideIndex: %1").arg(slide.index()), logName);
    if (!m_service) {
        m_service = std::make_unique<Service>();
        m_service->setInsideOwnersStep(true);
        connect(m_service.get(), &Service::skeletonGenerated, this, &Controller::onPrepareCommonDataFinish);
        connect(m_service.get(), &Service::applyFinish, this, &Controller::onSingleBeautifyFinish);
    }
    m_isPreparing = true;
    m_service->setTarget(m_documentId, slide.index());
    m_service->uploadFile();
    if (!m_service->onRecognizer(false, m_recognizer->slideResult(presentation(), slide.index())))
        onSingleBeautifyFinish(StatusCode::Failure);
}

void Controller::onPrepareCommonDataFinish()
{
    if (!std::exchange(m_isPreparing, false))
        return;
    const int position = positionOfPageType(m_service->currentSlidePageType());
    m_service->requestApply({{"follow_user_layout", m_params.followUserLayout},
                             {"template_sid", m_params.templateSids[position].toInt()},
                             {"channel", "newest_0_resourcebtn"},
                             {"sub_channel", "pc_pomra_lumeo_beautifyslide"},
                             {"client_type", "beautifyslide"},
                             {"component", "pando_rtask_taskbeautify"},
                             {"delete_no_use_layout", true}});
}

void Controller::onSingleBeautifyFinish(StatusCode status)
{
    logSingleSlideInfo(QStringLiteral("beautify slide statuCode:%1").arg(int(status)), logName);
    m_isPreparing = false;
    const _Slide* own = slideOf(m_singleSlides[m_nextSingle++]);
    const int inserted = own ? own->index() + (Service::isApplyInsertSlide() ? 1 : 0) : 0;
    _Slide* designed = status == StatusCode::Success ? getSlideByIndex(presentation(), inserted) : nullptr;
    if (designed)
        followReferenceLayout(*designed);
    else
        ++m_failed;
    later([this] { goOn(); }); // the service may be in the middle of its work
}

// The designs bring the theme's master once more: all slides are to stand on one.
void Controller::followReferenceLayout(_Slide& slide)
{
    if (m_referenceSlide < 0)
        m_referenceSlide = slide.id();
    const _Slide* reference = slideOf(m_referenceSlide);
    _Master* master = reference ? reference->master() : nullptr;
    if (!master || !slide.layout() || slide.master() == master)
        return;
    if (CustomLayout* layout = layoutLike(*master, *slide.layout()))
        slide.setLayoutOnly(*layout);
}

// --- the end ---

void Controller::applyFinish(StatusCode status)
{
    logSingleSlideInfo(QStringLiteral("applyStatusCode: %1").arg(int(status)), logName);
    releaseWorkers();
    if (status == StatusCode::Success) {
        if (_Slide* slide = slideOf(m_startSlide))
            slide->select();
        m_undoGuard->setSuccess();
        if (failed(m_undoGuard->finish()))
            status = StatusCode::Failure;
    }
    m_undoGuard.reset();
    if (status == StatusCode::Success)
        closeToast();
    else if (m_toast)
        m_toast->showFailure();
    emit sigApplyFinish(status);
}

void Controller::cancelApplyWithUi()
{
    onCancelApply();
}

void Controller::onCancelApply()
{
    const bool wasRunning = m_undoGuard != nullptr;
    if (m_themeApplier) {
        m_themeApplier->disconnect(this);
        m_themeApplier->onStopDownload();
    }
    if (m_themeReplacer) {
        m_themeReplacer->disconnect(this);
        m_themeReplacer->onStopDownload();
    }
    if (m_service)
        m_service->onCancelDownload();
    releaseWorkers();
    m_undoGuard.reset();
    closeToast();
    if (!wasRunning)
        return;
    logSingleSlideInfo("cancelApply", logName);
    emit sigApplyCancelled();
}

void Controller::onRetryApply()
{
    if (!presentation() || !isFreeForEdits(*presentation()))
        return;
    logSingleSlideInfo("retryApply", logName);
    m_toast->showLoading();
    startApply();
}

void Controller::releaseWorkers()
{
    for (QObject* worker : std::initializer_list<QObject*>{m_themeApplier.get(), m_themeReplacer.get(),
                                                           m_recognizer.get(), m_service.get()})
        if (worker)
            worker->disconnect(this);
    release(m_themeApplier);
    release(m_themeReplacer);
    release(m_recognizer);
    release(m_service);
    m_saving.reset();
}

void Controller::closeToast()
{
    if (!m_toast)
        return;
    m_toast->hide();
    m_toast->deleteLater();
    m_toast = nullptr;
    if (KMainWindow* window = currentMainWindow())
        window->activateWindow();
}
