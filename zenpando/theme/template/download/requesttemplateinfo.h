// Asks the template service where a theme's file lies.
#pragma once

#include <QObject>
#include <QVariantMap>

namespace slide_theme
{

class RequestTemplateInfo : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;

    void request(int templateId);

signals:
    // Once for each request, in a later turn: what `ICloudTemplate::takeReply` takes. Empty after any failure.
    void requestFinish(QVariantMap record);
};

} // namespace slide_theme
