// Gives a deck the colour scheme that a page has chosen. Without further wishes the masters take it at once; else each
// slide is changed, which also reaches colours that were picked by hand.
#pragma once

#include "zenpando/theme/colorsfonts/colors/kxthemecolorsapplywindow.h"
#include "zenpando/theme/colorsfonts/schemecontroller.h"

#include <QColor>

class KxThemeColorsBeautifyController : public SchemeController
{
    Q_OBJECT

public:
    explicit KxThemeColorsBeautifyController(QObject* parent = nullptr);

    // The parameters are the page's: "method" "ChangeColor"; "color" with "color_scheme", twelve colours; "style", the
    // background from 1 to 4; "smartChangeColor" and "changeTitleColor"; "applySelectSlide" or "applyMasterStyle", the
    // slides of the selected designs; "hideApplyWindow"; "templateId" and "collectInfo" for reports.
    HRESULT preview(const QVariantMap& parameters);
    HRESULT apply(const QVariantMap& parameters) override; // what takes longer ends with a signal
    void postInsertEvent(const QString& status, const QString& reason = {}) const;

signals:
    void slideThemeColorProcessing(int finished, int total);
    void themeColorApplied();

private:
    HRESULT applyToMasters(const QVariantMap& parameters);
    std::vector<int> slidesToChange(const QVariantMap& parameters) const;
    std::vector<QImage> picturesOfSome() const;
    void onApplied();
    void onFailed();

    QVariantMap m_parameters;    // of the last apply
    std::vector<QImage> m_before; // some slides, as it found them
    std::unique_ptr<KxThemeColorsApplyWindow> m_window;
};
