/*
 * Ties the presentation, the fonts and the end of a change together for the classes that derive
 * from it. The end of a group of fonts, whether they came or failed, leads to commit() in a later
 * turn, provided that the theme is applied and no font is awaited by then. Progress of the fonts
 * goes to showFontPercent() first and then to the progressed signal. Once m_hasEnded is set,
 * posted work is dropped and no further download starts.
 */
#include "zenpando/theme/oneclick/apply/themechange.h"

#include "host/document/presentation.h"
#include "host/document/transactiontool.h"
#include "zenpando/theme/oneclick/cloudfont.h"

#include <QDateTime>

using slide_theme::CloudFont;

namespace theme
{

ThemeChange::ThemeChange()
    : m_cloudFont(std::make_unique<CloudFont>())
{
    connect(m_cloudFont.get(), &CloudFont::downloadFontSuccess, this, &ThemeChange::onFontDownloadFinish);
    connect(m_cloudFont.get(), &CloudFont::downloadFontFailure, this, &ThemeChange::onFontDownloadFinish);
    connect(m_cloudFont.get(), &CloudFont::downloadFontProgress, this, &ThemeChange::onFontDownloadProgress);
}

ThemeChange::~ThemeChange()
{
    m_hasEnded = true;
}

void ThemeChange::setPresentation(_Presentation* presentation)
{
    m_presentation = presentation;
    m_presentationLife = presentation ? presentation->transactionTool().life() : std::weak_ptr<const void>();
}

_Presentation* ThemeChange::presentation() const
{
    // The weak pointer is asked first, so a deleted presentation isn't touched. An empty one
    // counts as expired too, which covers a presentation that was set to null.
    return m_presentationLife.expired() || m_presentation->isClosed() ? nullptr : m_presentation;
}

void ThemeChange::later(std::function<void()> work)
{
    const auto unlessEnded = [this, work = std::move(work)] {
        // Tested when the turn comes, not when the work is posted: the change may end in between.
        if (!m_hasEnded)
            work();
    };
    QMetaObject::invokeMethod(this, unlessEnded, Qt::QueuedConnection);
}

void ThemeChange::downloadFonts(const QVariantList& fonts)
{
    m_fontPercent = 0;
    if (!m_hasEnded)
        m_cloudFont->download(fonts);
}

const QStringList& ThemeChange::fontNames() const
{
    return m_cloudFont->fontNames();
}

bool ThemeChange::awaitsFonts() const
{
    return !m_cloudFont->isIdle();
}

void ThemeChange::stopFontDownload()
{
    if (awaitsFonts())
        m_cloudFont->finish();
}

void ThemeChange::onFontDownloadProgress()
{
    constexpr int step = 5;               // percent
    constexpr qint64 shortestPause = 200; // ms
    const qint64 now = QDateTime::currentMSecsSinceEpoch();
    // The percent is counted, not measured: signals at 0, 100 and 250 ms count twice and add 10.
    if (m_hasEnded || !m_isApplied || now - m_lastFontTick < shortestPause)
        return;
    m_lastFontTick = now;
    m_fontPercent += step;
    // Showing the percent may end in the deletion of this object, so self is asked before
    // m_hasEnded is read.
    const QPointer self(this);
    showFontPercent(m_fontPercent);
    if (self && !m_hasEnded)
        emit progressed(StageFontDownloading, 0.01);
}

// A font that fails is no failure of the theme.
void ThemeChange::onFontDownloadFinish()
{
    later([this] {
        if (m_isApplied && !awaitsFonts())
            commit();
    });
}

} // namespace theme
