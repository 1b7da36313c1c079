// What of the user's a diagram has taken over. His own shapes may only go when nothing of theirs gets lost.
#pragma once

#include "host/base/result.h"
#include "host/document/shaperange.h"

#include <QHash>
#include <QString>

// The words of a diagram. Each serves one text only.
class DiagramWords
{
public:
    explicit DiagramWords(const ShapeRange& diagram);
    explicit DiagramWords(const QString& text);

    enum class Taken { All, Some, None };
    Taken take(const Shape& source); // numbers and marks that were typed before a paragraph don't count

private:
    bool takeParagraph(const QString& paragraph);

    QHash<QString, int> m_words;
};

// Those of the shapes that a diagram of their texts replaces: the texts, and what only adorns them. Pictures, tables and
// other objects are none.
ShapeRange replaceableTexts(const ShapeRange& shapes);

// These stand inside the caller's step.

// The diagram's words lead where the same words of the texts lead. E_FAIL when a link finds none.
HRESULT takeLinks(const ShapeRange& texts, const ShapeRange& diagram);
// Pictures of the diagram that name one of the slide's shapes show what that one shows, cut in the same way.
HRESULT copyPictureFills(_Slide& slide, const ShapeRange& diagram);
ShapeRange sourcesOfPictures(const ShapeRange& sources, const ShapeRange& diagram); // those that they name
