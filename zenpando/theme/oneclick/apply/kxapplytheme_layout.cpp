// Before slides take a theme they are recognised, and moved onto layouts that every theme has.
#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/slide.h"
#include "host/drawing/theme.h"
#include "host/runtime/configvalues.h"
#include "host/runtime/kxloggerlite.h"
#include "zenpando/beautify/recognition/irecognizemarkingtag.h"
#include "zenpando/document/base/feature_parameters.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/online/requests/kxrunnertimercontrol.h"
#include "zenpando/theme/oneclick/apply/kxapplytheme.h"
#include "zenpando/theme/template/changethemetimeinfocollector.h"
#include "zenpando/theme/template/fonts/font_extraction.h"
#include "zenpando/theme/template/fonts/theme_fonts.h"
#include "zenpando/theme/template/pages/pagekindmapping.h"
#include "zenpando/theme/template/standard/title_line.h"
#include "zenpando/theme/template/standard_layouts.h"
#include "zenpando/theme/template/themetemplateoptions.h"

#include <algorithm>

using namespace beautify_ai_recognize;

namespace
{

const QString logTag = QStringLiteral("zenpando convert");

// The table is built before the scheme goes to the master, but its texts are touched only once the
// master has accepted the scheme. A failure of either step is the result.
HRESULT giveFonts(_Master& master, const drawing::ThemeFontScheme& fonts)
{
    ThemeFontTable table;
    buildThemeFontTable(fonts, table);
    const HRESULT code = master.setFontScheme(fonts);
    return failed(code) ? code : applyThemeFontsToMaster(master, table);
}

} // namespace

// The configured value wins, and the feature parameter is asked only where that is empty. Nothing
// but exactly "cv" chooses pictures; an empty or misspelt value ends up with the texts.
int themeRecognizeModel()
{
    constexpr int layoutFeature = 55358;
    QString model = ovrt::zev::value("vivezadavez/plugins/zenpando/changeTheme/recognizeModel", QString()).toString();
    if (model.isEmpty())
        model = jsonString(layoutFeature, QStringLiteral("recognizeModel"), {});
    return model == QLatin1String("cv") ? int(RecognizerKind::ByPicture) : int(RecognizerKind::ByDescription);
}

namespace theme
{

// The flag is exchanged last in the condition, so a call without a presentation or outside an open
// step doesn't use up the one start.
void KxApplyTheme::requestStandardLayout()
{
    // The step is that of apply(), or one of the caller's.
    if (presentation() && presentation()->transactionTool().depth() > 0 &&
        !std::exchange(m_standardLayoutStarted, true))
        later([this] { startStandardLayout(); });
}

// Both ways out of here lead to addSlideFinish(): by the recognizer's signal, or directly where
// none could be started.
void KxApplyTheme::startStandardLayout()
{
    if (m_hasEnded || !presentation())
        return;
    DurationMap& durations = m_timeCollector->durations();
    m_recognizer = createRecognizeMarkingTag(this, RecognizerKind(m_recognizeModel), &durations,
                                             SplitTexts::ExceptOnTextPages, m_appSource);
    // The recognizer is given numbers from 1, so indexes 0 and 3 go out as 1 and 4. The copy
    // leaves m_slideIndexes counting from 0.
    std::vector<int> numbers = m_slideIndexes;
    for (int& number : numbers)
        ++number;
    // Covers the start() call alone; it is closed before the timer for the service opens, so the
    // two durations don't overlap.
    std::optional<ScopedDurationTimer> timer(std::in_place, &durations, QStringLiteral("recognition_local_time"));
    const bool answersLater = m_recognizer && m_recognizer->start(presentation(), numbers);
    timer.reset();
    // No recognizer is no failure: the phase goes on to the layouts, just without a reply to read.
    if (!answersLater)
        return addSlideFinish(true);
    m_recognitionTimer.emplace(&durations, QStringLiteral("recognition_service_time"));
    connect(m_recognizer, &IRecognizeMarkingTag::addSlideFinish, this, &KxApplyTheme::addSlideFinish);
    // Uses the time until the reply for work on the pages. If the reply is handled first,
    // m_recognizer is empty and the queued call does nothing.
    later([this] { preStandardLayout(); });
}

// Slides that follow a theme stand on such layouts already, and don't suffer from it. The first one speaks for the
// deck; but a theme may have been given to chosen slides before.
bool KxApplyTheme::needsStandardLayout() const
{
    // One untagged slide is enough. With the first slide tagged and index 4 chosen but untagged,
    // the answer is true; with both tagged it is false, unless the option asks for a repeat. An
    // index without a slide doesn't count as untagged.
    const Slides* slides = presentation() ? &presentation()->slides() : nullptr;
    const auto isPlain = [&](int index) {
        _Slide* slide = slides->item(index + 1);
        return slide && slide->tags().value(TagKey::templateSubcategory) != TagKey::themeSubcategoryValue;
    };
    return slides && slides->count() > 0 &&
           (m_options->repeat_standard_layout || isPlain(0) || std::ranges::any_of(m_slideIndexes, isPlain));
}

void KxApplyTheme::preStandardLayout()
{
    if (m_hasEnded || m_layoutMapper || !m_recognizer || !needsStandardLayout())
        return;
    const KxRunnerTimerPauseGuard noTimeOuts;
    recognizeSlidePages(m_layoutMapper, *presentation());
}

// Result and code are read before the recognizer is let go. It is deleted later because this may
// be running inside its own signal, and disconnected so that it can't report twice.
void KxApplyTheme::addSlideFinish(bool ok)
{
    if (m_recognizer) {
        m_recognizeResult = m_recognizer->slideResult(m_presentation, 0).toArray();
        m_recognizeCode = m_recognizer->resultCode();
        m_recognizer->disconnect(this);
        m_recognizer->deleteLater();
        m_recognizer.clear();
    }
    m_recognitionTimer.reset();
    // On a failed reply recognizeFinished() is not sent. On a good one its receivers may end the
    // change, so the result of goesOnAfter() decides whether anything follows.
    if (m_hasEnded || (ok && !goesOnAfter(&KxApplyTheme::recognizeFinished)))
        return;
    if (!ok)
        return fail(logTag, QStringLiteral("add Slide Fail"));
    rememberColors(0);
}

// One slide in each turn, so that the user sees progress and can stop. All are seen before the first one changes.
void KxApplyTheme::rememberColors(size_t position)
{
    if (position >= m_slideIndexes.size() || !needsStandardLayout())
        return finishStandardLayout();
    if (_Slide* slide = presentation()->slides().item(m_slideIndexes[position] + 1)) {
        const KxRunnerTimerPauseGuard noTimeOuts;
        // The record of former slides is made once, with the first slide found. If 2 of 5 slides
        // are chosen, all five are added up front; if all are chosen, that loop runs over an empty
        // list.
        theme_template::TemplateApplyContext& before = m_controller->applyContext();
        if (!before.former) {
            before.former = std::make_unique<FormerSlides>(*presentation());
            const std::vector<_Slide*> all = presentation()->slides().all();
            for (_Slide* one : m_slideIndexes.size() < all.size() ? all : std::vector<_Slide*>())
                before.former->add(*one); // what they share is no content of the chosen ones
        }
        // Comes before the SlideMemory is made, which therefore sees the slide without these
        // lines.
        theme_template::dropLinesAboveTitle(*slide);
        before.former->add(*slide); // before its words get their own ink back, which this page may hide
        before.colorsBefore.emplace(slide->id(), SlideMemory(*slide, SlideMemory::Colors | SlideMemory::Design));
    }
    constexpr size_t percents = 10; // shown as whole ones
    // Taking differences of running totals keeps the rounding from adding up: three slides give 3,
    // 3 and 4 percent, which makes the full 10. An index without a slide still counts, or the sum
    // would fall short.
    const auto percentAt = [&](size_t slides) { return int(percents * slides / m_slideIndexes.size()); };
    if (goesOnAfter(&KxApplyTheme::progressed, StageSlidesClassified,
                    (percentAt(position + 1) - percentAt(position)) / 100.0))
        later([=, this] { rememberColors(position + 1); });
}

// An empty text means success here. The controller starts only after the receivers of
// standardLayoutFinished() have had their turn and the change still goes on.
void KxApplyTheme::finishStandardLayout()
{
    if (const QString error = moveToStandardLayouts(); !error.isEmpty())
        return fail(logTag, error);
    if (goesOnAfter(&KxApplyTheme::standardLayoutFinished))
        startController();
}

QString KxApplyTheme::moveToStandardLayouts()
{
    _Presentation* document = presentation();
    if (!document || document->slides().count() == 0)
        return QStringLiteral("get slide fail");
    const KxRunnerTimerPauseGuard noTimeOuts;
    DurationMap& durations = m_timeCollector->durations();
    // Read while the slides are still on their old layouts, since the scheme is given to the
    // standard design after the move.
    ThemeFontExtractInfo usage;
    drawing::ThemeFontScheme usedFonts;
    if (failed(extractThemeFontScheme(usage, &usedFonts, document, false)))
        return QStringLiteral("extractThemeFontScheme fail");

    // The custom designs are preserved first, because the mapping can take the last slide away
    // from them. If this block is skipped, m_standardDesign is not set here and the fonts go to
    // the slides alone.
    if (needsStandardLayout()) {
        preserveCustomDesigns(*document);
        const unsigned flags =
            m_options->keep_picture ? StandardLayoutsKeepingPictures : StandardLayoutsDroppingPictures;
        if (failed(mapTemplateLayouts(m_layoutMapper, *document, flags, m_slideIndexes, &durations)))
            return QStringLiteral("standard fail");
        m_standardDesign = document->designs().item(1);
    }

    const ScopedDurationTimer timer(&durations, QStringLiteral("extract_theme_font_scheme"));
    // Fonts are no reason to give up the change: a failure is logged and the empty text still
    // reports success. If the master fails, the slides are not tried.
    if ((m_standardDesign && failed(giveFonts(m_standardDesign->master(), usedFonts))) ||
        failed(applyThemeFontsToSlides(*document, m_slideIndexes)))
        KxLoggerLite::writeError(logTag, QStringLiteral("update font fail"));
    return {};
}

} // namespace theme
