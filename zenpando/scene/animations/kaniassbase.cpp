/*
 * Carries a request from its address to an animated slide, and holds the steps that the assistants
 * for single models share. A file that is cached is applied at once; otherwise a task fetches it,
 * and the slide is looked up again when the file has come. At most one download waits at a time.
 * The derived classes supply the edit, which runs as one undo step together with the tags that
 * record the animation.
 */
#include "zenpando/scene/animations/kaniassbase.h"

#include "host/animation/timeline.h"
#include "host/document/presentation.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/net/kdownloadmgr.h"
#include "host/net/kdownloadtask.h"
#include "host/runtime/language.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/slides/view_access.h"
#include "zenpando/effects/animation/timeline/animation_tags.h"
#include "zenpando/online/downloads/template_cache.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

KAniAssBase::~KAniAssBase()
{
    giveUp();
}

// Disconnects first, so that cancelling can't come back as an error and report an end. The task is
// deleted later because this also runs inside the task's own signals, through end.
void KAniAssBase::giveUp()
{
    if (!m_download)
        return;
    m_download->disconnect(this);
    m_download->cancel();
    m_download->deleteLater();
    m_download = nullptr;
}

HRESULT KAniAssBase::downloadAndApply(int id, const QString& url, const QString& key, const QString& md5, _Slide& slide)
{
    giveUp();
    m_request = {id, onlineTemplateLocalPath(url), key, SlideReference(&slide)};
    // An empty sum never counts as cached, so such a file is fetched each time. S_OK from here
    // means applied, while at the end of the method it means that the download has started.
    if (!md5.isEmpty() && isTemplateCached(m_request.path, md5))
        return applyAnimation(id, m_request.path, key, slide);

    KDownloadMgr* manager = KDownloadMgr::defaultInstance();
    if (!manager)
        return E_FAIL;
    m_download = new KDownloadTask(this);
    m_download->attach(manager->createTask(templateDownload(url, m_request.path, {}, md5)), manager);
    connect(m_download, &KDownloadTask::onSuccess, this, &KAniAssBase::onDownloaded);
    connect(m_download, &KDownloadTask::onError, this, [this] { end("applyAnimation failed"); });
    m_download->run();
    return S_OK;
}

void KAniAssBase::onDownloaded()
{
    // The slide may have been removed, or its document closed, while the file was on its way.
    _Slide* slide = m_request.slide.slide();
    if (!slide)
        return end(m_request.slide.isClosed() ? "active document is null." : "current slide is null.");
    end(succeeded(applyAnimation(m_request.id, m_request.path, m_request.key, *slide)) ? "" : "applyAnimation failed");
}

void KAniAssBase::end(const QString& problem)
{
    // Before the signal, since a listener may ask for the next animation at once, and its download
    // would otherwise be cancelled here.
    giveUp();
    emit applyed(m_request.id, problem.isEmpty(), problem);
}

HRESULT KAniAssBase::getExtFilter(_Slide&, QJsonObject&)
{
    return E_NOTIMPL;
}

// The file has to be open before its slide is read, which the order of the members ensures.
// Without a first slide the kind is noAnimationClass, and isValid is false.
KAniAssBase::Demo::Demo(const QString& path, const QString& key)
    : m_file(path, key)
    , slide(getSlideByIndex(m_file.presentation(), 1))
    , kind(slide ? animationClassOfStructureCode(slideAnimationType(slide)) : noAnimationClass)
{
}

HRESULT KAniAssBase::animate(_Slide& slide, const Demo& demo, int id, const std::function<HRESULT()>& edit)
{
    clearActiveSelection();
    sendRightPressToMainWindow();
    const QString name = ovrt::kCachedTr("zenpando_translate", "demo animation", "ZenPando_DemoAnimation");
    const HRESULT code = inStep(slide.presentation(), name, [&] {
        const HRESULT edited = edit();
        // The tags are written within the step, so one undo takes them back together with the
        // effects.
        if (succeeded(edited))
            setSlideAnimationTags(&slide, QString::number(id), slideAnimationType(demo.slide));
        return edited;
    });
    if (failed(code))
        return code;
    refreshCurrentSlide();
    refreshActiveView();
    return S_OK;
}

HRESULT KAniAssBase::clean(_Slide& slide, const std::function<HRESULT()>& edit)
{
    const QString name = ovrt::kCachedTr("zenpando_translate", "clean animation", "ZenPando_CleanAnimation");
    const HRESULT code = inStep(slide.presentation(), name, [&] {
        const HRESULT edited = edit();
        if (succeeded(edited))
            removeSlideAnimationTags(&slide);
        return edited;
    });
    refreshCurrentSlide();
    // Any code of success becomes S_OK, so callers can compare with it.
    return failed(code) ? code : S_OK;
}

// False for an empty list, as when the slide has no shapes of the kind asked for.
bool KAniAssBase::hasEffects(_Slide& slide, const DrawingShapes& shapes)
{
    return std::ranges::any_of(
        shapes, [&](const drawing::AbstractShape* shape) { return slide.timeline().animates(shape->id()); });
}
