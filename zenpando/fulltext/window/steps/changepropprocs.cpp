/*
 * Recolours a whole working copy or gives it new fonts, in both cases inside one ChangeTheme step.
 * Both gather the designs in use plus the kept one and change each design once. Colours are done
 * before start() returns. Fonts are downloaded first; then a slot changes the texts that have a
 * face of their own, goes on to the designs and emits finished().
 */
#include "zenpando/fulltext/window/steps/changepropprocs.h"

#include "zenpando/beautify/apply/memory/slidememory.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/fulltext/window/steps/steps_log.h"
#include "zenpando/theme/changetheme/apply/theme_parts.h"
#include "zenpando/theme/colorsfonts/change_font.h"
#include "zenpando/theme/oneclick/cloudfont.h"

#include "host/document/presentation.h"

#include <set>

using namespace BEAUTIFYDOCUMENT;

namespace fulltext_beautify::proc
{

namespace
{

// A set, because slides share designs: ten slides on two designs plus a third, kept one give three
// entries. The kept design may be null and is sorted out here, so callers can dereference what
// they get.
std::set<Design*> designsInUse(_Presentation& presentation, Design* kept)
{
    std::set<Design*> designs;
    for (const _Slide* slide : presentation.slides().all())
        designs.insert(slide->design());
    designs.insert(kept);
    designs.erase(nullptr);
    return designs;
}

// Wholly or not at all.
HRESULT changeDesigns(_Presentation& presentation, Design* kept, const std::function<bool(Design&)>& change)
{
    const std::set<Design*> designs = designsInUse(presentation, kept);
    if (designs.empty())
        return E_FAIL;
    for (Design* design : designs)
        if (!change(*design))
            return E_FAIL;
    return S_OK;
}

} // namespace

HRESULT ChangeColorsProc::start(_Presentation& presentation, Design* keptDesign, const QVariantMap& colors)
{
    logStep("ChangeColorsProc::start");
    const HRESULT code = inStep(presentation, Step::ChangeTheme, [&] {
        return changeLook(presentation.slides().all(), SlideMemory::Scheme, [&] {
            return changeDesigns(presentation, keptDesign, [&](Design& design) {
                ThemeTelemetryPairs times;
                return applyThemeColorData(colors, &design, times);
            });
        });
    });
    if (succeeded(code))
        logStep("ChangeColorsProc::end : success");
    else
        logStepError("ChangeColorsProc::end : fail");
    return code;
}

ChangeFontProc::ChangeFontProc(_Presentation& presentation, Design* keptDesign, QObject* parent)
    : QObject(parent)
    , m_presentation(presentation)
    , m_keptDesign(keptDesign)
    , m_cloudFont(std::make_unique<slide_theme::CloudFont>())
{
    using slide_theme::CloudFont;
    connect(m_cloudFont.get(), &CloudFont::downloadFontSuccess, this, &ChangeFontProc::onDownloadFontSuccess);
    connect(m_cloudFont.get(), &CloudFont::downloadFontFailure, this, [this] {
        logStepError("ChangeFontProc::onDownloadFontFailure");
        emit finished(false);
    });
}

// Defined here because the header only declares CloudFont, and unique_ptr needs the full type to
// delete it.
ChangeFontProc::~ChangeFontProc() = default;

void ChangeFontProc::start(const QVariantMap& params)
{
    logStep("ChangeFontProc::start");
    m_params = params;
    m_cloudFont->download(params.value("fonts").toList());
    // Idle right after download() is taken as nothing left to fetch. The queued call keeps
    // finished() out of this turn and is dropped if the object is deleted first.
    if (m_cloudFont->isIdle())
        QMetaObject::invokeMethod(this, &ChangeFontProc::onDownloadFontSuccess, Qt::QueuedConnection);
}

void ChangeFontProc::onDownloadFontSuccess()
{
    logStep("ChangeFontProc::onDownloadFontSuccess");
    const QVariantList fonts = m_params.value("fonts").toList();
    const HRESULT code = inStep(m_presentation, Step::ChangeTheme, [&] {
        const bool areSlidesChanged = applyToSlides(fonts);
        const HRESULT designs = changeLook(m_presentation.slides().all(), SlideMemory::Fonts, [&] {
            return changeDesigns(m_presentation, m_keptDesign,
                                 [&](Design& design) { return applyThemeFontData(fonts, &design); });
        });
        // One changed slide is enough for success, even when changing the designs failed. The
        // designs' result decides only if no slide changed.
        return areSlidesChanged ? S_OK : designs;
    });
    logStep(QStringLiteral("ChangeFontProc::end : %1").arg(succeeded(code) ? "success" : "fail"));
    emit finished(succeeded(code));
}

// Texts with a face of their own. Those that follow the theme get it from their design.
bool ChangeFontProc::applyToSlides(const QVariantList& fonts)
{
    FontCommand command;
    for (const QVariant& entry : fonts) {
        const QVariantMap font = entry.toMap();
        // Types count from 1 and slots from 0: use_type 2 fills slot 1, a missing one slot 0. The
        // first name for a slot wins, and empty names are passed over.
        const int slot = font.value("use_type", 1).toInt() - 1;
        const QString name = font.value("name").toString();
        if (!name.isEmpty() && !command.contains(slot))
            command.insert(slot, name);
    }
    bool isChanged = false;
    // With |= each slide is handled even after one has changed; a short-circuiting || would leave
    // the rest as they were.
    for (_Slide* slide : m_presentation.slides().all())
        isChanged |= succeeded(changeShapesFont({false, true}, slide, command, nullptr));
    return isChanged;
}

} // namespace fulltext_beautify::proc
