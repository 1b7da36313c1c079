// The two switches of the colour pages, which all of them share.
#pragma once

#include <QObject>

class KxChangeThemePaneDataService : public QObject
{
    Q_OBJECT

public:
    bool smartChangeColor() const { return m_smartChangeColor; }
    void setSmartChangeColor(bool on) { m_smartChangeColor = on; }
    bool changeTitleColor() const { return m_changeTitleColor; }
    void setChangeTitleColor(bool on) { m_changeTitleColor = on; }

private:
    bool m_smartChangeColor = false;
    bool m_changeTitleColor = false;
};
