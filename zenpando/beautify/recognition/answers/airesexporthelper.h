// For those who work on the recognition: pictures of the master, the layouts and the slides, with what the theme
// classifiers have found drawn on them. They go into "layouts" and "slides" below the folder.
#pragma once

#include "zenpando/online/requests/kxrunnerbase.h"

class _Presentation;

namespace test_export
{

class AiResExportHelper : public QObject
{
    Q_OBJECT

public:
    // The presentation must have one design, and stay open until the end.
    AiResExportHelper(_Presentation& presentation, const QString& folder, QObject* parent = nullptr);

    void start();

signals:
    void exportFinished(bool ok); // once

private:
    void onLayoutRecFinished(BEAUTIFYDOCUMENT::RunnerResult result, const QJsonDocument& reply);
    void onSlideRecFinished(BEAUTIFYDOCUMENT::RunnerResult result, const QJsonDocument& reply);
    bool exportLayouts(const QJsonArray& answer) const;
    bool exportSlides(const QJsonArray& answer) const;
    void finishOne(bool ok);

    _Presentation& m_presentation;
    const QString m_folder;
    int m_openExports = 0;
};

} // namespace test_export
