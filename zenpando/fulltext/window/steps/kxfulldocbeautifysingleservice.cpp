/*
 * Gives one slide of a working copy a new design. startBeautify() has the slide recognised and
 * uploaded, and the overrides then serve the base class while it picks a design.
 * applyTemplateData() puts the first slide of the design's file in the slide's place. The slides
 * of one run share a map of chosen ids, which skipCandidate() reads and adjustCandidate() fills,
 * so the order in which slides choose affects what they get.
 */
#include "zenpando/fulltext/window/steps/kxfulldocbeautifysingleservice.h"

#include "zenpando/document/base/steps.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/slides/readable_texts.h"
#include "zenpando/fulltext/engine/workingcopy/kxdirtydocument.h"
#include "zenpando/fulltext/window/steps/steps_log.h"

#include "host/document/presentation.h"

namespace fulltext_beautify::proc
{

namespace
{

const QString idKey = QStringLiteral("id");

} // namespace

KxFullDocBeautifySingleService::KxFullDocBeautifySingleService(KxDirtyDocument& document, const SlideTask& task,
                                                               QObject* parent)
    : KxPandoBeautifySingleSlideService(parent)
    , m_document(document)
    , m_task(task)
{
    if (const _Presentation* working = m_document.workingPresentation())
        setTarget(working->id(), task.slideIndex, task.themeTemplateId);
}

_Presentation* KxFullDocBeautifySingleService::activePresentation() const
{
    return m_document.workingPresentation();
}

bool KxFullDocBeautifySingleService::startBeautify()
{
    logStep(QStringLiteral("KxFullDocBeautifySingleService::startBeautify(slideIndex: %1, use recognizeResult : %2.)")
                .arg(m_task.slideIndex)
                .arg(m_task.recognizeResult.isNull() ? "false" : "true"));
    // The return value tells only of the recognition. The upload is started either way.
    const bool isUnderWay = onRecognizer(true, m_task.recognizeResult);
    uploadFile();
    return isUnderWay;
}

bool KxFullDocBeautifySingleService::applyTemplateData(const QByteArray& file)
{
    const std::unique_ptr<_Presentation> design = _Presentation::open(file);
    _Presentation* working = m_document.workingPresentation();
    // The working copy is addressed from 0 here, while the task and slides().item() count from 1.
    const int index = m_task.slideIndex - 1;
    if (!design || !working || !design->slides().item(1))
        return false;
    _Slide* former = m_document.existingDirtySlide(index);
    // The kind is read before the insertion, because the new slide takes the former one's place
    // and does not bring this tag along.
    const QString kind = former ? former->tags().value(TagKey::slideType) : QString();
    const auto insert = [&]() -> HRESULT {
        if (!decompressToSlide(*design->slides().item(1)))
            return E_FAIL;
        const HRESULT code = m_document.insertSlideToDirty(index, design.get(), 0);
        if (_Slide* slide = m_document.existingDirtySlide(index); succeeded(code) && slide) {
            slide->tags().add(TagKey::slideType, kind); // themes ask for it later
            // The user's own slide is the measure for contrast, not the slide that was replaced. A
            // failure here becomes the result of the whole step.
            if (_Slide* source = m_document.sourceSlide(index))
                return BEAUTIFYDOCUMENT::keepTextsReadable(*slide, BEAUTIFYDOCUMENT::TextContrasts(*source));
        }
        return code;
    };
    const HRESULT code = BEAUTIFYDOCUMENT::inStep(*working, BEAUTIFYDOCUMENT::Step::BeautifyDocument, insert);
    m_document.resetInsertCount(); // nobody takes slides back here, and each would keep its design in memory
    return succeeded(code);
}

bool KxFullDocBeautifySingleService::skipCandidate(const QVariantMap& candidate) const
{
    if (!m_task.chosenTemplateIds || !candidate.contains(idKey))
        return false;
    const int id = candidate[idKey].toInt();
    const ChosenTemplates& chosen = *m_task.chosenTemplateIds;
    // Slide 3 is refused id 12 if slide 2 or 4 has it; slide 5 does not matter. contains() comes
    // first because a missing neighbour would read as 0 and could match an id of 0.
    const auto hasIt = [&](int slide) { return chosen.contains(slide) && chosen[slide] == id; };
    return hasIt(m_task.slideIndex - 1) || hasIt(m_task.slideIndex + 1);
}

void KxFullDocBeautifySingleService::adjustCandidate(QVariantMap& candidate)
{
    // From here on the neighbours that choose later see this id and skip it.
    if (m_task.chosenTemplateIds && candidate.contains(idKey))
        m_task.chosenTemplateIds->insert(m_task.slideIndex, candidate[idKey].toInt());
}

UsedTemplates KxFullDocBeautifySingleService::usedTemplates() const
{
    // Within a run the list from before the run is used, so a choice does not depend on what other
    // slides have got meanwhile.
    return m_task.chooseInTurn ? m_task.usedTemplates : KxPandoBeautifySingleSlideService::usedTemplates();
}

void KxFullDocBeautifySingleService::chooseInTurn(const std::function<void()>& choose)
{
    // Within a run the caller decides when choose is called, which lets it keep the order of the
    // slides whatever order the answers arrive in.
    m_task.chooseInTurn ? m_task.chooseInTurn(choose) : choose();
}

} // namespace fulltext_beautify::proc
