// A theme with other colours, for a picture of something in a colour scheme that the document doesn't use. Mapping,
// fonts and formats stay those of the theme behind it. Both outlive it.
#pragma once

#include "host/drawing/delegatethemeagent.h"

class KFakeThemeAgent2 : public drawing::DelegateThemeAgent
{
public:
    KFakeThemeAgent2(const drawing::IThemeAgent& source, const drawing::ThemeColorScheme& scheme)
        : DelegateThemeAgent(source)
        , m_scheme(scheme)
    {
    }

    drawing::SchemeColorInterpreter interpreter() const override
    {
        return drawing::SchemeColorInterpreter(m_scheme, colorMapping());
    }
    const drawing::ThemeColorScheme* colorScheme() const override { return &m_scheme; }

private:
    const drawing::ThemeColorScheme& m_scheme;
};
