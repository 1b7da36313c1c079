// The theme colours of the current document as colour pickers show them: six rows of ten.
#pragma once

#include "host/drawing/color.h"

#include <QVector>

namespace drawing
{
class SchemeColorInterpreter;
}

// A colour of the scheme, lighter or darker. The default is black.
class KThemeColorItem
{
public:
    KThemeColorItem() = default;
    KThemeColorItem(drawing::Color::SchemeColor slot, double brightness, const drawing::SchemeColorInterpreter& theme);

    const drawing::Color& color() const { return m_color; }
    const QColor& shown() const { return m_shown; } // what it looks like on the page

private:
    drawing::Color m_color;
    QColor m_shown = Qt::black;
};

class KColorCombobox
{
public:
    static constexpr int Columns = 10;

    static void updateThemeColorVector(); // from the colours of the page that is shown
    static const QVector<KThemeColorItem>& getThemeColorVector();
};
