// The theme colours of the current document as colour pickers show them, six rows of ten, and what colours are called.
#pragma once

#include "host/drawing/color.h"

#include <QVector>

namespace drawing
{
class SchemeColorInterpreter;
}

QString schemeColorName(int slot); // "Accent 1"

// Of the well-known colour that it looks like most: "Dark Red".
QString MatchColorStringName(const QColor& color);

// A colour of the scheme, lighter or darker. The default is black.
class KThemeColorItem
{
public:
    KThemeColorItem() = default;
    KThemeColorItem(drawing::Color::SchemeColor slot, double brightness, const drawing::SchemeColorInterpreter& theme);

    const drawing::Color& color() const { return m_color; }
    const QColor& shown() const { return m_shown; } // what it looks like on the page
    QString name() const;                           // "Blue, Accent 1, Lighter 80%"

private:
    drawing::Color m_color;
    QColor m_base = Qt::black; // before it got lighter or darker
    QColor m_shown = Qt::black;
};

class KColorCombobox
{
public:
    static constexpr int Columns = 10;

    static void updateThemeColorVector(); // from the colours of the page that is shown
    static const QVector<KThemeColorItem>& getThemeColorVector();
};
