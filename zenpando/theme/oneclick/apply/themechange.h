// What the changes of theme share, whether slides take a theme one by one or a blank presentation gets its slides: the
// presentation, which may be closed meanwhile; the fonts, which may come later than the theme; and the end, after which
// nothing more is done.
#pragma once

#include "zenpando/convert/theme/restore_theme_data.h"
#include "zenpando/theme/oneclick/ioneclickthemeschedule.h"

#include <QPointer>
#include <QVariantList>

#include <functional>
#include <memory>

class _Presentation;

namespace slide_theme
{
class CloudFont;
}

namespace theme
{

class ThemeChange : public slide_theme::IOneClickThemeSchedule
{
    Q_OBJECT

public:
    ~ThemeChange() override;

    void setRestoreData(const ThemeRestoreData& data) { m_restoreData = data; }

    void downloadFonts(const QVariantList& fonts);
    const QStringList& fontNames() const;
    void stopFontDownload();

public slots:
    // Both end the change. Only a cancel says failure().
    virtual void onCancelApply() = 0;
    virtual void onStopDownload() = 0;

signals:
    void success();
    void failure();
    void downloadSuccess(int templateId);
    void downloadFailure(int templateId);
    void templateApplyFinish(_Presentation* presentation);
    void switchFontPercent(); // only fonts are missing

protected:
    ThemeChange();

    void setPresentation(_Presentation* presentation);
    _Presentation* presentation() const;    // null once it is closed
    void later(std::function<void()> work); // unless the change has ended by then
    bool awaitsFonts() const;

    // Emits a signal. False when a listener has ended the change or deleted this object: nothing may follow then.
    template<class Class, class... Parameters, class... Arguments>
    bool goesOnAfter(void (Class::*signal)(Parameters...), Arguments... arguments)
    {
        const QPointer<ThemeChange> self(this);
        emit(static_cast<Class*>(this)->*signal)(arguments...);
        return self && !m_hasEnded;
    }

    virtual void showFontPercent(int percent) = 0;
    virtual void commit() = 0; // the slides have the theme, and no font is missing

    _Presentation* m_presentation = nullptr;
    std::weak_ptr<const void> m_presentationLife;
    ThemeRestoreData m_restoreData;
    bool m_isApplied = false; // but for the fonts
    bool m_hasEnded = false;

private:
    void onFontDownloadProgress();
    void onFontDownloadFinish();

    std::unique_ptr<slide_theme::CloudFont> m_cloudFont;
    int m_fontPercent = 0;
    qint64 m_lastFontTick = 0;
};

} // namespace theme
