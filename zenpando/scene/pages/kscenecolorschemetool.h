// The colour schemes that pages offer for one diagram. A scheme is an id and six colours, "#rrggbb"; "0" are the accents
// of the theme. The data services of diagrams derive from it.
#pragma once

#include <QMap>
#include <QStringList>

class SlideBase;
class _Presentation;

class KSceneColorSchemeTool
{
public:
    virtual ~KSceneColorSchemeTool() = default;

    // Slides count from 1. Gives the diagram of the active presentation these colours.
    virtual void applyColorScheme(int slideIndex, const QString& diagramId, const QString& schemeId);
    // [{"title", "list": [{"colors", "id"}]}]; read once.
    virtual QString colorSchemeListJson();

    // The same list for a page, after the colours of the active presentation's theme.
    QString colorSchemesForPage();

    bool setNumDiagramColor(_Presentation* presentation, int slideIndex, const QString& diagramId,
                            const QString& schemeId);
    QStringList colorsById(const QString& schemeId); // none for an unknown id
    // One such group and a comma; empty without a presentation. From now on "0" are these colours.
    QString currentThemeSchemeJson();
    const QMap<QString, QStringList>& colorLists();

    static QStringList themeAccentColors(SlideBase* page);

private:
    void buildColorLists();

    QMap<QString, QStringList> m_colors; // by the ids of their schemes
};
