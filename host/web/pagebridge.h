// What the page's side of the bridge talks to. Only texts cross: JSON in both directions.
#pragma once

#include <QObject>

class KxWebViewContainer;

class PageBridge : public QObject
{
    Q_OBJECT
    Q_PROPERTY(QString properties READ properties NOTIFY propertiesChanged)

public:
    explicit PageBridge(KxWebViewContainer& container);

    QString properties() const { return m_properties; }
    void setProperties(const QVariantMap& properties);

public slots:
    void call(const QString& id, const QString& name, const QString& arguments);
    void connected();

signals:
    void propertiesChanged(const QString& properties);
    void propertiesSent(const QString& properties); // in order with calls; the channel holds the one above back
    void answered(const QString& id, const QString& result); // an array of one, since a bare value is no JSON text
    void called(const QString& function, const QString& text);

private:
    KxWebViewContainer& m_container;
    QString m_properties;
};
