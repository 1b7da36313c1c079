// Icons that a server names by their address. Each is fetched once, when it is first asked for.
#pragma once

#include <QHash>
#include <QIcon>
#include <QObject>

class KAppIcons : public QObject
{
    Q_OBJECT

public:
    static KAppIcons* instance(); // null without a Runtime

    void addIconUrl(const QString& id, const QString& url);
    QIcon getIcon(const QString& id); // null until it has come

signals:
    void loadIconFinished(const QString& id);

private:
    QHash<QString, QString> m_waitingUrls;
    QHash<QString, QIcon> m_icons;
};
