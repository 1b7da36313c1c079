// The forms that shapes take from their theme's format lists: how wide and dashed their lines are, which fills are
// plain, which shapes have a shadow. Another theme brings colours and fonts, not other forms.
#pragma once

#include "host/drawing/theme.h"

#include <QHash>

class _Slide;

class ThemeForms
{
public:
    explicit ThemeForms(_Slide& slide);
    void keep(_Slide& slide) const; // writes down what the slide's theme gives otherwise now

private:
    drawing::ThemeBaseStyles m_styles;
    QHash<int, drawing::Outline> m_lines; // of the shapes with a style, by their ids
};
