/*
 * Carries out a theme change through one of two worker objects: an applier for a list of slides,
 * or a replacer for the whole presentation. Each worker becomes a child of this object, has its
 * signals passed on by relay, and deletes itself once it reports its end. goOn then either starts
 * the font download or queues a failure, so callers learn the result from signals and not from
 * return values. The fetched font names gather in m_fontNames until onTransRelease tells whether
 * the step was kept.
 */
#include "zenpando/theme/oneclick/flow/oneclicktheme.h"

#include "zenpando/document/base/active_document.h"
#include "zenpando/theme/changetheme/apply/kxthemereplacedoc.h"
#include "zenpando/theme/oneclick/apply/kxcustomapplytheme.h"
#include "zenpando/theme/oneclick/cloudfont.h"

#include <QDateTime>
#include <QMetaMethod>

#include <numeric>

using theme::KxApplyTheme;
using theme::KxThemeReplaceDoc;
using theme::ThemeChange;

namespace slide_theme
{

namespace
{

// Cuts the map down to the two parts the workers take separately. A key that info lacks is still
// in the result, with an invalid QVariant.
QVariantMap themeParts(const QVariantMap& info)
{
    return {{"color", info["color"]}, {"fonts", info["fonts"]}};
}

} // namespace

OneClickTheme::~OneClickTheme()
{
    // The workers are children, but QObject's destructor would reach them only after the members
    // of this class are gone. Here their signals still find a whole object.
    delete m_applier;
    delete m_replacer;
}

std::unique_ptr<KxApplyTheme> OneClickTheme::createApplyTheme(_Presentation* presentation,
                                                              const std::vector<int>& slideIndexes,
                                                              const theme::ApplyThemeOptions& options) const
{
    return std::make_unique<KxApplyTheme>(presentation, slideIndexes, options);
}

// prepareApplier calls this through the virtual function, so applyTheme and startStandardLayout
// both get the custom applier.
std::unique_ptr<KxApplyTheme> CustomOneClickTheme::createApplyTheme(_Presentation* presentation,
                                                                    const std::vector<int>& slideIndexes,
                                                                    const theme::ApplyThemeOptions& options) const
{
    return std::make_unique<theme::KxCustomApplyTheme>(presentation, slideIndexes, options);
}

void OneClickTheme::relay(ThemeChange& change)
{
    // Takes over ownership: both callers have just released the worker from its unique_ptr.
    change.setParent(this);
    change.setRestoreData(m_restoreData);
    // The worker reports a fraction and listeners get whole percent, cut towards zero: 0.125
    // becomes 12.
    connect(&change, &ThemeChange::progressed, this,
            [this](OneClickThemeScheduleStage stage, double delta) { emit progressed(stage, int(delta * 100)); });
    connect(&change, &ThemeChange::failure, this, &OneClickTheme::failure);
    connect(&change, &ThemeChange::downloadSuccess, this, &OneClickTheme::downloadSuccess);
    connect(&change, &ThemeChange::downloadFailure, this, &OneClickTheme::downloadFailure);
    connect(&change, &ThemeChange::switchFontPercent, this, &OneClickTheme::switchFontPercent);
    // The one connection that runs the other way, from this object down to the worker.
    connect(this, &OneClickTheme::stopDownload, &change, &ThemeChange::onStopDownload);
}

// One that hasn't started would never say a word.
void OneClickTheme::goOn(ThemeChange& change, bool hasStarted, const QVariantMap& fonts)
{
    // The failure is emitted by the worker itself, so it takes the path set up in relay. It is
    // queued to reach listeners only after the caller has returned, and it is dropped if the
    // worker is deleted before that.
    if (!hasStarted) {
        connect(&change, &ThemeChange::failure, &change, &QObject::deleteLater);
        QMetaObject::invokeMethod(&change, &ThemeChange::failure, Qt::QueuedConnection);
        return;
    }
    change.downloadFonts(fonts["lists"].toList());
    // Added to the names already there, since several runs can fall into one step.
    m_fontNames += change.fontNames();
}

bool OneClickTheme::applyFetchedTheme(_Presentation* presentation, const ThemeTemplateFetchData& data,
                                      TimeCollector times)
{
    if (!presentation)
        return false;
    const QVariantMap info = toTemplateInfoMap(data);
    const QVariantMap fonts = info["fonts"].toMap();
    // Every slide takes part: three slides give the indexes 0, 1, 2.
    std::vector<int> slideIndexes(BEAUTIFYDOCUMENT::getSlideCount(presentation));
    std::iota(slideIndexes.begin(), slideIndexes.end(), 0);
    // An empty list must not go to applyTheme, which would return without any signal and leave the
    // caller waiting.
    if (slideIndexes.empty() || data.isBlankDocument)
        replaceTheme(presentation, info, fonts);
    else
        applyTheme(data, presentation, slideIndexes, info, fonts, QDateTime::currentMSecsSinceEpoch(),
                   std::move(times));
    // True means only that the work was handed on; how it ends comes by signal.
    return true;
}

void OneClickTheme::applyTheme(const ThemeTemplateFetchData& data, _Presentation* presentation,
                               const std::vector<int>& slideIndexes, const QVariantMap& info, const QVariantMap& fonts,
                               qint64 startTime, TimeCollector times, const TemplataData* given)
{
    if (!presentation || slideIndexes.empty())
        return;
    // The applier must be wired before apply runs, so that nothing it emits on the way is lost.
    prepareApplier(presentation, slideIndexes, data, std::move(times));
    goOn(*m_applier, succeeded(m_applier->apply(info, themeParts(info), startTime, given)), fonts);
}

void OneClickTheme::startStandardLayout(const ThemeTemplateFetchData& data, _Presentation* presentation,
                                        const std::vector<int>& slideIndexes, TimeCollector times)
{
    if (!presentation || slideIndexes.empty())
        return;
    prepareApplier(presentation, slideIndexes, data, std::move(times));
    m_applier->requestStandardLayout();
}

void OneClickTheme::prepareApplier(_Presentation* presentation, const std::vector<int>& slideIndexes,
                                   const ThemeTemplateFetchData& data, TimeCollector times)
{
    // At most one applier exists at a time; a new request drops the earlier one together with its
    // connections. Deleting a null pointer does nothing.
    delete m_applier;
    m_applier = createApplyTheme(presentation, slideIndexes,
                                 {.downloadToFile = m_downloadToFile,
                                  .entryKind = KxApplyTheme::oneClickEntry,
                                  .isProfessional = data.isProfessional,
                                  .timeCollector = std::move(times)})
                    .release();
    relay(*m_applier);
    // Success takes a detour through onApplied, which needs the applier for its counts. Failure
    // has no such need and is passed straight on by relay.
    connect(m_applier, &KxApplyTheme::success, this, &OneClickTheme::onApplied);
    connect(m_applier, &KxApplyTheme::applyThemeFinished, m_applier, &QObject::deleteLater);
    connect(this, &OneClickTheme::stopApply, m_applier, &KxApplyTheme::onCancelApply);
}

void OneClickTheme::onApplied()
{
    // The counts are collected only if somebody listens. They come before success, so a listener
    // has them when the end is announced.
    if (isSignalConnected(QMetaMethod::fromSignal(&OneClickTheme::applyThemeCollectInfo))) {
        const auto [text, other] = m_applier->collectUnitCounts();
        emit applyThemeCollectInfo(text.pages, text.removed, text.overlapping, other.pages, other.removed,
                                   other.overlapping);
    }
    emit success();
}

void OneClickTheme::replaceTheme(_Presentation* presentation, const QVariantMap& info, const QVariantMap& fonts,
                                 const TemplataData* given)
{
    if (!presentation)
        return;
    delete m_replacer;
    m_replacer = KxThemeReplaceDoc::create(m_downloadToFile, KxThemeReplaceDoc::OneClick).release();
    relay(*m_replacer);
    connect(m_replacer, &KxThemeReplaceDoc::success, this, &OneClickTheme::success);
    connect(m_replacer, &KxThemeReplaceDoc::replaceFinished, m_replacer, &QObject::deleteLater);
    // The arguments are evaluated first, so replace has returned before goOn looks at its result.
    // The connections above are already in place by then.
    goOn(*m_replacer, m_replacer->replace(presentation, info, themeParts(info), given), fonts);
}

void OneClickTheme::stop()
{
    // The signal goes out while the workers still exist to hear it. The deletes then clear both
    // QPointers, so a second stop finds nothing left to delete.
    emit stopDownload();
    delete m_applier;
    delete m_replacer;
}

void OneClickTheme::onTransRelease(bool committed)
{
    // The list is emptied in both cases, so the next step starts with none. Fonts of a kept change
    // stay, and a later rollback can't remove them.
    const QStringList names = std::exchange(m_fontNames, {});
    if (!committed)
        removeFetchedFonts(names);
}

} // namespace slide_theme
