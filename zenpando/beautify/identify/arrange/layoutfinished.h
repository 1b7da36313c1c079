// Those who wait for the pictures of a diagram's schemes.
#pragma once

#include "host/base/openwork.h"
#include "host/base/threadpool.h"

#include <QImage>
#include <QPointer>

#include <optional>

namespace ovolite
{
class KxCommonJsApi;
}

class LayoutFinished : public QObject
{
    Q_OBJECT

public:
    virtual void layoutFinished(const QString& scheme, const QImage& picture) = 0;
    virtual void layoutsEnded() { emit finished(); } // no further picture comes
    virtual bool servesSameAs(const LayoutFinished& other) const { return this == &other; }

signals:
    void finished(); // it has passed on all that it got
};

// Calls a function of a page with {"scheme", "base64"} for each picture, as JPEG.
class ImageBase64LayoutFinished : public LayoutFinished
{
    Q_OBJECT

public:
    ImageBase64LayoutFinished(ovolite::KxCommonJsApi* page, const QString& function);

    void layoutFinished(const QString& scheme, const QImage& picture) override;
    void layoutsEnded() override;
    bool servesSameAs(const LayoutFinished& other) const override;

private:
    void onBase64Finished(const QString& scheme, const QString& base64);
    void finishWhenAllAreBack();

    QPointer<ovolite::KxCommonJsApi> m_page;
    QString m_function;
    int m_encoding = 0;
    bool m_ended = false;
    std::optional<OpenWork> m_work;
};

class KxSmartDiagramRecognizeLayoutImageBase64 : public KRunnable
{
    Q_OBJECT

public:
    KxSmartDiagramRecognizeLayoutImageBase64(const QString& scheme, const QImage& picture);
    void run() override;

signals:
    void finished(const QString& scheme, const QString& base64); // empty on failure

private:
    QString m_scheme;
    QImage m_picture;
};
