// Asks which font files a font scheme has.
#pragma once

#include "zenpando/theme/oneclick/theme_records.h"

#include <QObject>

class KFontSchemeResourceService : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;
    ~KFontSchemeResourceService() override;

    void request(const QVariantMap& arguments); // see TokenRequest::parameters

signals:
    // Once for each request, in a later turn. Empty after a failure, and for a request that a newer one has followed.
    void result(const slide_theme::ThemeFontInfos& fonts);

private:
    QString m_requestId;
    QList<int> m_handles;
};
