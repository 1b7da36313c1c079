/*
 * Puts the theme on one slide and tells the result by a signal. run opens the theme, which the
 * first slide does for all, and may leave an agenda waiting for its file; the controller then runs
 * it again from the top. applyTheme does the work in one step: text pages take a path of their
 * own, while other kinds get a model slide and afterwards regain some of their former sizes and
 * spacing. finish closes each run that doesn't wait.
 */
#include "zenpando/theme/template/run/kxchangethemeslideinstance.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "zenpando/beautify/apply/memory/covers/cover_words.h"
#include "zenpando/beautify/apply/memory/covers/pictures_on_edges.h"
#include "zenpando/beautify/apply/memory/covers/regained_gaps.h"
#include "zenpando/beautify/apply/memory/words/regained_sizes.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/base/unit_types.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/online/requests/kxrunnertimercontrol.h"
#include "zenpando/theme/template/changethemetimeinfocollector.h"
#include "zenpando/theme/template/run/changethemecontext.h"
#include "zenpando/theme/template/run/kxchangethemecontroller.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

// A theme's maker may have left other words there, which would pass for the user's.
void resetPromptTexts(_Slide& templateSlide, const QString& kind)
{
    const bool resetsTitles = kind == QLatin1String("title") || kind == QLatin1String("sectionTitle");
    for (drawing::AbstractShape* shape : collectSlideShapes(templateSlide.shapes(), Collect::Leaves)) {
        const Tags& tags = shape->api().tags();
        const QString type = tags.value(TagKey::unitType);
        const bool isTitle = isTitleOrSubTitleUnitType(lastPathPart(type));
        // Within a graphic unit both titles and texts are reset. Elsewhere only titles are, and
        // only on title and section pages, so a plain text outside a graphic keeps its words.
        if (isGraphicUnitType(firstPathPart(type)) ? isTitle || isTextUnitType(lastPathPart(type))
                                                   : isTitle && resetsTitles)
            setShapeTextIfDifferent(shape, tags.value(TagKey::unitPresetText));
    }
}

// A theme has cards for a few entries only. More are written as one list, in its letters.
bool areEntriesInOneList(_Slide& slide)
{
    std::vector<Shape*> texts = textsOfCover(slide);
    // With the titles left out, exactly one text of two or more paragraphs must remain. Cards
    // leave several texts, so they don't pass.
    std::erase_if(texts, [](const Shape* text) { return text->isTitle(); });
    return texts.size() == 1 && texts.front()->textFrame().textRange().paragraphCount() > 1;
}

} // namespace

KxChangeThemeSlideInstance::KxChangeThemeSlideInstance(std::shared_ptr<slide_theme::ChangeThemeContext> context,
                                                       const ThemeTemplateOptions* options, int slideIndex,
                                                       const QString& pageKind)
    : m_context(std::move(context))
    , m_options(options)
    , m_slideIndex(slideIndex)
    , m_page{pageKind}
{
}

void KxChangeThemeSlideInstance::run(KxChangeThemeController& controller)
{
    const KxRunnerTimerPauseGuard noTimeOuts;
    m_status = Running;
    if (!m_context->openTemplate())
        return finish(Failed);

    if (pageKind() == QLatin1String("contents")) {
        // The list is keyed by the exact number of items; without an entry for it, the agenda goes
        // on with an empty key.
        const auto file = m_context->contentsTemplates().value(m_page.contentsItemCount);
        // An empty keyText means that the file hasn't come. Returning without finish keeps the
        // slide out of the controller's count until its next run.
        if (file && file->keyText.isEmpty() && controller.downloadSlideTemplate(*this, *file))
            return;
        m_page.contentsKey = file ? file->keyText : QString();
    }
    finish(succeeded(applyTheme(controller)) ? Applied : Failed);
}

HRESULT KxChangeThemeSlideInstance::applyTheme(KxChangeThemeController& controller)
{
    _Slide* slide = m_context->slide(m_slideIndex);
    if (!slide)
        return E_FAIL;
    const bool isText = pageKind() == QLatin1String("text");
    m_page.referenceSlide = isText ? nullptr : m_context->templateSlide(pageKind());
    if (m_page.referenceSlide)
        resetPromptTexts(*m_page.referenceSlide, pageKind());

    theme_template::TemplateApplyContext& theme = controller.applyContext();
    Design& design = *m_context->templateDesign();
    const theme_template::SlideApplyExtras extras{m_options, &controller.timeCollector().durations(), &m_outcome};
    const HRESULT code = inStep(slide->presentation(), Step::ChangeTheme, [&] {
        if (isText)
            return applyTemplateSlide(theme, *slide, design, extras);
        // Sizes and spacing are measured before the template is applied, because the old layout is
        // gone afterwards.
        const TextSizes sizes = sizesBeforeLooks(*slide);
        // With a former set this function is empty, and calling an empty std::function throws. It
        // is therefore called only in the branch without one.
        const std::function<void(_Slide&)> regainAir = theme.former ? nullptr : airOfCover(*slide);
        const HRESULT done = applyTemplateSlideOfKind(theme, *slide, design, m_page, extras);
        const bool isAgenda = pageKind() == QLatin1String("contents");
        // Only entries that ended up in one list regain their sizes; on cards they keep those that
        // the layout gave them.
        if (isAgenda && succeeded(done) && areEntriesInOneList(*slide))
            regainSizes(sizes, *slide);
        if (failed(done) || isAgenda)
            return done;
        if (!theme.former) {
            regainSizes(sizes, *slide);
            regainAir(*slide);
            closeGapOfShortTitle(*slide);
            putBackOnEdges(*slide);
        }
        const HRESULT regained = theme.former ? theme.former->regainSizes(*slide) : S_OK;
        // A failure here fails the whole slide. Otherwise the first code is returned, as it may be
        // a success other than S_OK.
        return failed(regained) ? regained : done;
    });
    if (theme.former && succeeded(code))
        theme.former->compare(*slide);
    return code;
}

void KxChangeThemeSlideInstance::finish(Status status)
{
    m_status = status;
    // What was noted before the failure must not enter the controller's page counts.
    if (status == Failed)
        m_outcome = {};
    emit finished(int(m_slideIndex), status); // the last thing: a listener may end the whole change
}
