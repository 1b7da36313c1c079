// The theme colours of the current document as colour pickers show them: six rows of ten.
#pragma once

#include "host/drawing/color.h"

#include <QVector>

// A colour of the scheme, lighter or darker. The default is black.
class KThemeColorItem
{
public:
    KThemeColorItem() = default;
    KThemeColorItem(drawing::Color::SchemeColor slot, double brightness);

    const drawing::Color& color() const { return m_color; }

private:
    drawing::Color m_color;
};

class KColorCombobox
{
public:
    static constexpr int Columns = 10;

    static void updateThemeColorVector(); // from the colours of the page that is shown
    static const QVector<KThemeColorItem>& getThemeColorVector();
};
