// Gives the active presentation a new theme with one click: signs the user in, shows a bar with Stop and Retry, finds a
// theme and applies it as one step. The caller keeps the service; a change that still runs ends with it, taken back.
#pragma once

#include "zenpando/theme/oneclick/theme_records.h"

#include <QObject>

namespace slide_theme
{

class IOneClickThemeService : public QObject
{
    Q_OBJECT

public:
    virtual void setEntrance(const QString& entrance) = 0;
    // The parameters are "second_entry" and "taskPaneData". False only where that entry is switched off.
    virtual bool changeTheme(const QVariantMap& params) = 0;
    // Only a service that was made for it does this.
    virtual bool changeSpecifiedTheme(const RecommendFetchSimplifyData&, int /*index*/, const QVariantMap& /*params*/)
    {
        return false;
    }

signals:
    void finished(bool success); // true once the step is closed; false for each fetch that has failed
    void applyTest();
};

std::shared_ptr<IOneClickThemeService> createOneClickThemeService(bool specify);

} // namespace slide_theme
