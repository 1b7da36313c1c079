/*
 * Beautifies the given slides in one run and reports by signals instead of to a page. A
 * presentation has to be attached before apply, which sets up the slides and starts their
 * recognition. Each slide comes back through onSlideFinished, and after the last one the changed
 * slides are brought together in the working copy and written into the presentation as one step.
 * Failures after the start end in onEndApplyTemplate too, so listeners get one closing signal with
 * the result. A listener may delete the controller during a signal, which is why some methods
 * check themselves afterwards.
 */
#include "zenpando/fulltext/engine/kxfullbeautifycontrollertp.h"

#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/slide.h"
#include "host/document/tags.h"
#include "zenpando/beautify/apply/memory/colours/equal_titles.h"
#include "zenpando/beautify/apply/memory/colours/look_colors.h"
#include "zenpando/beautify/apply/memory/former_slides.h"
#include "zenpando/beautify/apply/memory/logos/places_in_deck.h"
#include "zenpando/beautify/apply/memory/titles_of_deck.h"
#include "zenpando/beautify/apply/memory/words/written_faces.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/designs/heading_face.h"
#include "zenpando/fulltext/engine/kxfulltextslideinstance.h"
#include "zenpando/fulltext/engine/workingcopy/kxdirtydocument.h"
#include "zenpando/theme/template/fonts/theme_fonts.h"

#include <algorithm>

using BEAUTIFYDOCUMENT::completeHeadingFaces;
using BEAUTIFYDOCUMENT::inStep;

KxFullBeautifyControllerTp::KxFullBeautifyControllerTp(QObject* parent, _Presentation* target)
    : KxFullBeautifyController(parent, true)
    , m_target(target)
{
    // The target is not touched until the slides are finished. This handle tells then whether it
    // still exists, which the bare pointer cannot.
    if (target)
        m_targetLife = target->transactionTool().life();
}

void KxFullBeautifyControllerTp::attachPresentation(_Presentation* presentation)
{
    if (presentation)
        setPresentation(presentation);
    else
        attachActivePresentation();
    // Follows the attachment, because the working copies belong to the presentation set above.
    createDirtyDocuments();
}

HRESULT KxFullBeautifyControllerTp::apply(const QVariantMap& parameters)
{
    if (!presentation())
        return E_FAIL;
    const HRESULT code = applyParameters(parameters);
    // Sent whether the start succeeded or not. With five slides wanted and none done yet it says 0
    // and 5.
    emit sigSlideFinished(int(beautifyDone().size()), int(needBeautify().size()));
    return code;
}

HRESULT KxFullBeautifyControllerTp::applyParameters(const QVariantMap& parameters)
{
    const int kind = KxFullTextBeautifyCommand::typeFromName(parameters.value(QStringLiteral("method")).toString());
    if (kind == KxFullTextBeautifyCommand::None || !setPageSizeParams(parameters))
        return E_FAIL;
    clearTaskList();
    closeTemplateFiles();
    forgetDesignCopies();
    setUndoText(KxFullTextBeautifyCommand::undoTextOfType(kind));
    m_changesSkin = kind == KxFullTextBeautifyCommand::ChangeSkin;
    // True if left out, and then the result goes into the attached presentation and not into
    // m_target.
    m_isUserTarget = parameters.value(QStringLiteral("userTarget"), true).toBool();
    const std::vector<int> slides = readSortedIntList(parameters, QStringLiteral("slideIndexs"));
    // Nothing counts as done beforehand, so all listed slides are made anew.
    setSlideIndexes({}, slides);
    createSlideInstances(slides);
    ensureMatcher(parameters);
    prepareMatchers(slides);
    distributePlanParameters(kind, parameters, slides, false);
    if (kind == KxFullTextBeautifyCommand::ChangeSkin || kind == KxFullTextBeautifyCommand::ChangeColor)
        colors().computeMasterColors(*presentation());
    return recognizeAndRun(slides);
}

void KxFullBeautifyControllerTp::onSlideFinished(int slideIndex, int status)
{
    // A released slide has no instance any more, so a second report for it is not counted.
    if (isInterrupted() || !slideInstance(slideIndex))
        return;
    addBeautifyDone(slideIndex);
    releaseSlideInstance(slideIndex);
    if (status == KxFullTextSlideInstance::Failed)
        workingCopy()->removeDirtySlide(slideIndex); // the user's slide stays as it is
    const QPointer self(this);
    emit sigSlideFinished(int(beautifyDone().size()), int(needBeautify().size()));
    // Tested before any member is used, as a listener may have deleted or stopped this object.
    if (!self || isInterrupted())
        return;
    scheduleTasks();
    if (!allSlidesFinished(needBeautify()))
        return;
    // If no slide was beautified, the run ends as failed without beginApplyTemplate and without
    // opening a step.
    if (hasBeautifiedSlide())
        onSlideBeautifyAllFinished();
    else
        onEndApplyTemplate(false);
}

void KxFullBeautifyControllerTp::onSlideBeautifyAllFinished()
{
    const QPointer self(this);
    emit beginApplyTemplate();
    if (!self || isInterrupted())
        return;
    if (m_target && !m_isUserTarget) {
        // An expired target becomes null, and the test below then ends the run before anything is
        // written. The working copy gets the same source, so slides are compared with and written
        // to the target.
        setPresentation(m_targetLife.expired() ? nullptr : m_target);
        workingCopy()->setSourcePresentation(presentation());
    }
    // The designs are joined before the slides are written, so the presentation receives them
    // finished. S_FALSE, for nothing to join, is no failure.
    if (!presentation() || failed(joinDesigns()))
        return onEndApplyTemplate(false);
    beginApplyStep(undoText());
    markFullTextBeautified(*presentation());
    onEndApplyTemplate(succeeded(workingCopy()->applyAllSlides()));
}

// Those whose words stand on their layout or master have nothing that could be set into a page of the look.
HRESULT KxFullBeautifyControllerTp::colorSlidesWithoutLook(const LookColors& colors) const
{
    std::vector<_Slide*> slides;
    for (const int index : needBeautify())
        if (!workingCopy()->existingDirtySlide(index))
            if (_Slide* copy = workingCopy()->dirtySlide(index))
                slides.push_back(copy);
    return slides.empty()
               ? S_FALSE
               : inStep(*workingCopy()->workingPresentation(), undoText(), [&] { return colors.applyTo(slides); });
}

HRESULT KxFullBeautifyControllerTp::joinDesigns() const
{
    std::vector<SlideInLook> slides;
    // The pairs are gathered before colorSlidesWithoutLook adds copies, so slides that are merely
    // recoloured stay out of the steps below.
    for (const int index : workingCopy()->dirtySlideIndexes()) {
        _Slide* former = workingCopy()->sourceSlide(index);
        _Slide* now = workingCopy()->existingDirtySlide(index);
        if (former && now)
            slides.push_back({former, now, pageTypeOf(index) == QLatin1String("text")});
    }
    if (!m_changesSkin || slides.empty())
        return S_FALSE;
    const auto isDressed = [](const SlideInLook& one) { return !one.now->master()->tags().contains(recoloredCopy); };
    // The first slide whose master lacks the recoloredCopy tag lends its colours. If all masters
    // have the tag, no other slide is recoloured.
    if (const auto dressed = std::ranges::find_if(slides, isDressed); dressed != slides.end())
        if (const HRESULT code = colorSlidesWithoutLook(LookColors(*dressed->now->master())); failed(code))
            return code;
    // All of this is one step in the working copy. Each part builds on the one before, and after
    // the first failure the rest is passed over and its code returned.
    return inStep(*workingCopy()->workingPresentation(), undoText(), [&] {
        _Presentation& deck = *workingCopy()->workingPresentation();
        HRESULT code = completeHeadingFaces(deck.designs().masters(), deck);
        if (!failed(code))
            code = keepOneDesign(slides);
        if (!failed(code))
            code = followLookInUsualFaces(slides);
        if (!failed(code))
            code = keepTitlesAlike(slides);
        std::vector<SlideBeforeAndNow> all;
        for (const SlideInLook& one : slides)
            all.push_back({one.former, one.now});
        if (!failed(code))
            code = keepPlacesInDeck(all);
        return failed(code) ? code : followThemeFonts(slidesInOwnArrangement(deck));
    });
}

void KxFullBeautifyControllerTp::onEndApplyTemplate(bool ok)
{
    // Sends the result of the commit and not ok itself, so listeners hear false if the commit
    // fails.
    emit sigFullTextBeautifyApplyFinished(endApplyStep(ok));
}
