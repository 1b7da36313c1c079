// What the beautify pages show of the presentation and the current slide, and whether that slide has changed for them.
#pragma once

#include <QJsonArray>
#include <QJsonObject>

class BeautifySlideInfo
{
public:
    void load(); // the slide on the screen; without one the object stays as it is

    bool isUpToDate() const { return m_isUpToDate; }
    void setUpToDate(bool upToDate) { m_isUpToDate = upToDate; }
    const QString& key() const { return m_key; }       // of the slide that was on the screen
    const QJsonObject& info() const { return m_info; } // see buildPresentationInfo
    // In the order of their ids, with their words. They never leave this machine.
    const QJsonArray& shapes() const { return m_shapes; }
    void clearShapes() { m_shapes = {}; } // the next comparison tells of a change

    // Moved shapes and new ones without content don't count, here and below.
    bool equals(const BeautifySlideInfo& other) const;
    bool hasObjectShape() const;

    static bool isObjectShape(const QJsonObject& shape); // chart, diagram, table, picture or media
    static bool sameShapes(const QJsonArray& a, const QJsonArray& b); // as far as they are objects

private:
    bool m_isUpToDate = false;
    QString m_key;
    QJsonObject m_info;
    QJsonArray m_shapes;
};

// "themeInfo", "backGroundStyle", "id" (of the templates that were used), "skinInfo" and "slideSize".
QJsonObject buildPresentationInfo();
