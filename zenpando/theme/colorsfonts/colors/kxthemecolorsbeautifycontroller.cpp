/*
 * Puts a scheme of twelve colours and a background style on the deck, as a trial or for good. The
 * page's parameters are first put into plain form and checked. apply() then either changes masters
 * in one named step before it returns, or hands a list of slides to the base class, whose signals
 * drive the progress window and tell the end. Both ways meet in onApplied(), which compares
 * pictures of a few slides from before and after. m_parameters ties this together: it decides
 * which slides are pictured, what is reported and what a retry applies, so it is set before the
 * pictures are taken.
 */
#include "zenpando/theme/colorsfonts/colors/kxthemecolorsbeautifycontroller.h"

#include "host/addons/kpomracore.h"
#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/slide.h"
#include "host/drawing/slidepainter.h"
#include "host/runtime/language.h"
#include "host/shell/kmainwindow.h"
#include "zenpando/beautify/apply/memory/slidememory.h"
#include "zenpando/beautify/info/widgets/kxpandoshorttoast.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/document/base/selected_slides.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/base/template_tags.h"
#include "zenpando/document/designs/background_styles.h"
#include "zenpando/document/designs/theme_colors.h"
#include "zenpando/fulltext/engine/kxfulltextbeautifycommand.h"
#include "zenpando/theme/colour/color_values.h"
#include "zenpando/theme/colour/master_colors.h"
#include "zenpando/theme/oneclick/toast/deckchangebar.h"
#include "zenpando/web/utils/host_access.h"
#include "zenpando/web/utils/pomra_requests.h"
#include "zenpando/web/utils/telemetry.h"

#include <QJsonObject>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr int ColorCount = 12;
constexpr int UsualStyle = 2;
const QStringList SmartOptions{"smartChangeColor", "changeTitleColor"};
const QString SelectedSlides = QStringLiteral("applySelectSlide");
const QString SelectedDesigns = QStringLiteral("applyMasterStyle");

// Empty unless all twelve are colours.
QVector<QColor> schemeIn(const QVariantMap& parameters)
{
    // A name that QColor can't read becomes an invalid colour and stays in the list, so one bad
    // entry among twelve empties the result.
    QVector<QColor> colors;
    for (const QVariant& name : parameters.value("color").toMap().value("color_scheme").toList())
        colors.append(QColor(name.toString()));
    const bool isWhole = colors.size() == ColorCount && std::ranges::all_of(colors, &QColor::isValid);
    return isWhole ? colors : QVector<QColor>();
}

// Pages number the dark backgrounds the other way round. -1 for an unknown one.
int backgroundModeIn(const QVariantMap& parameters)
{
    // Style 1 gives Light1, 2 Light2, 3 Dark2 and 4 Dark1. A missing style counts as 2, while 0, 5
    // or text that is no number (toInt() makes it 0) gives -1.
    constexpr int modes[] = {BackgroundLight1, BackgroundLight2, BackgroundDark2, BackgroundDark1};
    const int style = parameters.value("style", UsualStyle).toInt();
    return style >= 1 && style <= int(std::size(modes)) ? modes[style - 1] : -1;
}

// preview() and apply() both pass this check, so the code behind it uses the colours and the mode
// without testing them again.
bool isSound(const QVariantMap& parameters)
{
    return !schemeIn(parameters).isEmpty() && backgroundModeIn(parameters) >= 0;
}

// The command takes options that are missing for chosen.
QVariantMap withPlainOptions(QVariantMap parameters)
{
    // A missing option reads as false and is written back as false, so the key exists afterwards.
    for (const QString& option : SmartOptions)
        parameters[option] = parameters.value(option).toBool();
    return parameters;
}

bool hasSmartOptions(const QVariantMap& parameters)
{
    return std::ranges::any_of(SmartOptions, [&](auto& option) { return parameters.value(option).toBool(); });
}

// Blank designs that have a ground of their own follow the theme from now on.
HRESULT applySchemeToMaster(_Master& master, const QVector<QColor>& colors, int mode)
{
    static const QStringList blankDesigns{"custom20205081", "custom20205175", "custom20205176", "custom20187308"};
    // The colours go first: when they fail, the background fill isn't touched.
    if (const HRESULT code = applyThemeColorsToMaster(&master, colors, mode); failed(code))
        return code;
    // Category and index are joined without a separator and compared as one text.
    const TemplateName name = templateOf(master.design());
    if (blankDesigns.contains(name.category + name.index))
        setBackgroundFillThemeColor(&master, theme_color::Light2);
    return S_OK;
}

void reportRecentUse(const _Presentation* presentation, int schemeId)
{
    constexpr int colorScheme = 71; // the kind of resource
    // A page that sends no templateId arrives here with 0, and then neither the core nor the
    // service is told.
    if (schemeId == 0)
        return;
    if (IKPomraCore* core = getPomraCore(); core && presentation)
        core->resourceUse()->record(*presentation, colorScheme, QString::number(schemeId), 1);
    // This goes out even without a core, and its outcome is ignored, since the colours are already
    // applied.
    sendPomraRequest("/user/lateuse/v1/smart_color", {{"moban_id", schemeId}}, PomraMethod::Post, [](bool) {});
}

} // namespace

KxThemeColorsBeautifyController::KxThemeColorsBeautifyController(QObject* parent)
    : SchemeController(parent)
{
    // With ten slides the window gets 1 after the first, 6 after the second (0.8 + 6, cut to a
    // whole number) and 10 at the end, while the signal carries the plain count. There is no
    // window when masters are changed.
    connect(this, &SchemeController::slidesProcessed, this, [this](int done, int total) {
        if (m_window) // the recognition of the others is mostly over by now
            m_window->updateDownloadWindow(done > 1 ? int(0.4 * done + 0.6 * total) : done, total);
        emit slideThemeColorProcessing(done, total);
    });
    connect(this, &SchemeController::writingBack, this, [this] {
        if (m_window)
            m_window->showApplyCopyDocWindow();
    });
    connect(this, &SchemeController::applySucceeded, this, &KxThemeColorsBeautifyController::onApplied);
    connect(this, &SchemeController::applyFailed, this, &KxThemeColorsBeautifyController::onFailed);
    // A cancelled apply just closes the window: no event is posted and no retry is offered.
    connect(this, &SchemeController::applyCancelled, this, [this] { m_window.reset(); });
}

HRESULT KxThemeColorsBeautifyController::preview(const QVariantMap& parameters)
{
    // m_parameters stays as it is, so a trial doesn't change what a later report or retry refers
    // to.
    const QVariantMap plain = withPlainOptions(parameters);
    return isSound(plain) ? startPreview(plain, hasSmartOptions(plain)) : E_FAIL;
}

HRESULT KxThemeColorsBeautifyController::apply(const QVariantMap& parameters)
{
    const QVariantMap plain = withPlainOptions(parameters);
    // Tested before m_parameters is replaced, so a refused call leaves the data of the running or
    // last apply alone.
    if (isBusy() || !presentation() || !isSound(plain))
        return E_FAIL;
    m_parameters = plain;
    const QVector<QColor> scheme = schemeIn(plain);
    // These lists number slides from 0, the presentation from 1. Colours are compared by rgb(),
    // which leaves alpha out; lists of different length count as different.
    const auto isNewFor = [&](int slide) {
        const QVector<QColor> present = themeColorsOfModel(presentation()->slides().item(slide + 1));
        return !std::ranges::equal(present, scheme, {}, &QColor::rgb, &QColor::rgb);
    };
    // If the slides have these theme colours already, equal pictures would prove nothing, so none
    // are taken and onApplied() shows no toast.
    m_before = std::ranges::any_of(slidesToChange(plain), isNewFor) ? picturesOfSome() : std::vector<QImage>();
    const bool isForSome = plain.value(SelectedSlides).toBool() || plain.value(SelectedDesigns).toBool();
    // In view modes six and seven masters are changed even with smart options. Elsewhere one smart
    // option or a limit to some slides is enough to go slide by slide, because a master may also
    // serve slides that weren't chosen.
    if ((!hasSmartOptions(plain) && !isForSome) || isViewModeSixOrSeven())
        return applyToMasters(plain);

    const bool showsWindow = !plain.value("hideApplyWindow").toBool();
    // With hideApplyWindow the object is made as well and told not to show. It exists before
    // startApply(), so signals that come early find it.
    m_window = std::make_unique<KxThemeColorsApplyWindow>(presentation(), showsWindow);
    connect(m_window.get(), &KxThemeColorsApplyWindow::cancelApply, this, &SchemeController::cancelApply);
    const HRESULT code = startApply(plain, slidesToChange(plain), hasSmartOptions(plain));
    if (failed(code))
        m_window.reset();
    else
        m_window->showDownloadWindow();
    return code;
}

std::vector<int> KxThemeColorsBeautifyController::slidesToChange(const QVariantMap& parameters) const
{
    // When both wishes are set, the selected slides win over the selected designs.
    const auto listOf = [](const QVector<int>& slides) { return std::vector<int>(slides.begin(), slides.end()); };
    if (parameters.value(SelectedSlides).toBool())
        return listOf(getSortedSelectedSlideIndexes());
    if (parameters.value(SelectedDesigns).toBool())
        return listOf(getSlidesSharingSelectedMasters(presentation()));
    return allSlides();
}

HRESULT KxThemeColorsBeautifyController::applyToMasters(const QVariantMap& parameters)
{
    _Presentation& deck = *presentation();
    std::vector<_Master*> masters;
    if (parameters.value(SelectedSlides).toBool() || parameters.value(SelectedDesigns).toBool()) {
        const std::set<int> chosen = collectSelectedMasterIds();
        std::ranges::copy_if(deck.designs().masters(), std::back_inserter(masters),
                             [&](const _Master* master) { return chosen.contains(master->id()); });
    } else {
        masters = deck.designs().masters();
    }
    std::vector<_Slide*> slides = deck.slides().all();
    // Slides of other masters are dropped, so changeLook() gets just those that the change
    // reaches.
    std::erase_if(slides, [&](const _Slide* slide) { return std::ranges::count(masters, slide->master()) == 0; });
    const auto change = [&]() -> HRESULT {
        // The first master that fails ends the loop, and its code becomes the result of the
        // change.
        for (_Master* master : masters)
            if (const HRESULT result = applySchemeToMaster(*master, schemeIn(parameters), backgroundModeIn(parameters));
                failed(result))
                return result;
        return S_OK;
    };
    const QString name = KxFullTextBeautifyCommand::undoTextOfType(KxFullTextBeautifyCommand::ChangeColor);
    // A choice without masters ends here, before the bar appears or a step is opened.
    if (masters.empty())
        return E_FAIL;
    // The bar can let the user stop the work, and events handled meanwhile might delete this
    // controller. After the step, members are used only while self is set.
    const QPointer<KxThemeColorsBeautifyController> self = this;
    slide_theme::DeckChangeBar bar(deck, name);
    const HRESULT code = inStep(deck, name, [&] {
        return changeLook(slides, SlideMemory::Scheme, change, [&](double share) { return bar.goesOn(share); });
    });
    if (code == E_ABORT) { // the user has stopped it
        if (self)
            emit applyCancelled();
        // S_FALSE is a success code, so the caller doesn't take the user's stop for a failure.
        return S_FALSE;
    }
    // No signal tells of a failure on this way; the returned code is the only word of it.
    if (!failed(code) && self)
        onApplied();
    return code;
}

// Of those that are to change. A few tell whether a deck shows its theme's colours at all.
std::vector<QImage> KxThemeColorsBeautifyController::picturesOfSome() const
{
    constexpr size_t most = 4;
    constexpr double pixelsPerPoint = 0.25;
    const std::vector<int> slides = slidesToChange(m_parameters);
    std::vector<QImage> pictures;
    // Ten slides give the positions 0, 2, 5 and 7; three give 0, 1 and 2. Without slides the loop
    // doesn't start, so nothing is divided by zero.
    for (size_t i = 0; i < std::min(most, slides.size()); ++i)
        if (_Slide* slide =
                presentation()->slides().item(slides[i * slides.size() / std::min(most, slides.size())] + 1))
            pictures.push_back(drawing::paintSlide(*slide, (slide->size() * pixelsPerPoint).toSize()));
    return pictures;
}

void KxThemeColorsBeautifyController::onApplied()
{
    m_window.reset();
    // The exchange empties m_before, so the pictures serve one apply. They are equal when their
    // number and their contents match.
    if (const std::vector<QImage> before = std::exchange(m_before, {});
        presentation() && !before.empty() && before == picturesOfSome()) {
        constexpr int shownFor = 5000; // ms
        auto* toast = new KxPandoShortToast(
            ovrt::kCachedTr("SchemeController", "These slides look as before: they show no theme colors."), shownFor,
            currentMainWindow());
        toast->moveOverSlide();
        toast->show();
    }
    reportRecentUse(getActivePresentation(), m_parameters.value("templateId").toInt());
    postInsertEvent("success");
    emit themeColorApplied();
}

void KxThemeColorsBeautifyController::onFailed()
{
    const bool showsWindow = !m_parameters.value("hideApplyWindow").toBool();
    m_window.reset();
    postInsertEvent("fail", "the slides can't be changed.");
    const auto offerRetry = [this] {
        const QPointer<SchemeController> self = this;
        // The user may take a while to answer. By then this object may be gone or another apply
        // may be running, so both are tested after the question.
        if (!asksForRetry(currentMainWindow()) || !self || isBusy())
            return;
        init();
        // A retry that is refused at once is treated like the first failure: another event and
        // another question.
        if (failed(apply(QVariantMap(m_parameters))))
            onFailed();
    };
    // Queued, so that whoever emitted applyFailed has returned before the question opens.
    if (showsWindow)
        QMetaObject::invokeMethod(this, offerRetry, Qt::QueuedConnection);
}

void KxThemeColorsBeautifyController::postInsertEvent(const QString& status, const QString& reason) const
{
    // Empty until an apply has passed its checks; before that there is nothing to report on.
    if (m_parameters.isEmpty())
        return;
    const QVariantMap info = m_parameters.value("collectInfo").toMap();
    EventArgs fields{{"status", status}, {"error_code", status == "success" ? "0" : "1"}, {"error_reason", reason}};
    // Keys that the page left out of collectInfo are sent as empty text.
    for (const char* key :
         {"entry", "page", "user_status_id", "model_id", "model_type", "firtag", "sectag", "interaction"})
        fields.insert(key, info.value(key).toString());
    postTelemetryEvent("pomra_aicolor_insert", fields);
}
