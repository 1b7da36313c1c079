// The two switches of the colour pages, which all of them share.
#pragma once

#include <QObject>

class KxChangeThemePaneDataService : public QObject
{
    Q_OBJECT

public:
    bool smartChangeColor() const { return m_smartChangeColor; }
    void setSmartChangeColor(bool on)
    {
        m_smartChangeColor = on;
        m_isChosen = true;
    }
    void suggestSmartChangeColor(bool on) // what suits a deck, for users who haven't chosen
    {
        if (!m_isChosen)
            m_smartChangeColor = on;
    }
    bool changeTitleColor() const { return m_changeTitleColor; }
    void setChangeTitleColor(bool on) { m_changeTitleColor = on; }

private:
    bool m_smartChangeColor = false;
    bool m_isChosen = false; // that one
    bool m_changeTitleColor = false;
};
