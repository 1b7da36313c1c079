// Carries one fetched theme to its end, inside one step: kept when it has been applied, taken back when the user stops,
// and applied once more when he retries after a failure.
#pragma once

#include "zenpando/theme/oneclick/collectdcinfo.h"
#include "zenpando/theme/oneclick/flow/oneclicktheme.h"
#include "zenpando/theme/oneclick/themetrans.h"

#include <QVariantAnimation>

namespace slide_theme
{

class IThemeToast;

class IOneClickThemeCtrl : public QObject
{
    Q_OBJECT

public:
    virtual bool changeTheme(_Presentation* presentation, const ThemeTemplateFetchData& data,
                             const std::shared_ptr<IThemeToast>& toast) = 0;

signals:
    void success(); // the step is closed in the same turn
    void applyTest();
};

// One for each theme. Deleting it takes back what has not been kept.
class OneClickThemeCtrlProfessional : public IOneClickThemeCtrl
{
    Q_OBJECT

public:
    OneClickThemeCtrlProfessional();
    ~OneClickThemeCtrlProfessional() override;

    bool changeTheme(_Presentation* presentation, const ThemeTemplateFetchData& data,
                     const std::shared_ptr<IThemeToast>& toast) override;

public slots:
    void onRollback();

signals:
    void transRelease(bool committed);

private:
    void connectToast();
    void applyTemplate();
    void onApplied();
    void onStop();
    void onFailure();
    void onRetryClicked();

    _Presentation* m_presentation = nullptr;
    ThemeTemplateFetchData m_fetchData;
    std::shared_ptr<IThemeToast> m_toast;
    std::optional<ThemeTrans> m_trans;
    std::optional<CollectDcInfo> m_dcInfo;
    CustomOneClickTheme m_theme;
    QVariantAnimation m_retryClimb; // the percent of the fetch, which a retry doesn't repeat
    bool m_stopped = false;
};

} // namespace slide_theme
