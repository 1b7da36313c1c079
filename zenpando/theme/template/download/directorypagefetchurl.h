// Asks the template service for the contents files of a theme, one for each number of items.
#pragma once

#include "zenpando/online/requests/kxrunnerbase.h"
#include "zenpando/theme/oneclick/theme_records.h"

class KxChangeThemeFetchFileurlsRunner : public KxRunnerBase
{
public:
    using KxRunnerBase::KxRunnerBase;

    void request(QNetworkAccessManager* manager, const QString& resourceId); // nothing happens without a manager

protected:
    void prepareRequest(QNetworkRequest& request) override;
};

namespace slide_theme
{

class DirectoryPageFetchUrl : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;

    void fetch(const QString& templateId); // an earlier one is given up

    // To be read after `finish`. A theme without such files is a success.
    BEAUTIFYDOCUMENT::RunnerResult resultCode() const { return m_result; }
    const ThemeContentsResponseData& contents() const { return m_contents; }

signals:
    void finish();

private:
    void onDone(BEAUTIFYDOCUMENT::RunnerResult result, const QJsonDocument& answer);
    void addFile(const QJsonObject& entry);

    QPointer<KxChangeThemeFetchFileurlsRunner> m_runner;
    ThemeContentsResponseData m_contents;
    BEAUTIFYDOCUMENT::RunnerResult m_result = BEAUTIFYDOCUMENT::RunnerResult::NetworkError;
};

} // namespace slide_theme
