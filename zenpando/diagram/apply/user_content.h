// What of the user's a diagram has taken over. His own shapes may only go when nothing of theirs gets lost.
#pragma once

#include "host/base/result.h"
#include "host/document/shaperange.h"

#include <QHash>
#include <QStringList>

// The words of a diagram. Each serves one text only.
class DiagramWords
{
public:
    explicit DiagramWords(const ShapeRange& diagram);
    explicit DiagramWords(const QString& text);

    enum class Taken { All, Some, None };
    // Numbers and marks that were typed before a paragraph don't count, nor do the counters among its paragraphs.
    Taken take(const Shape& source, const QStringList& counters = {});

private:
    bool takeParagraph(const QString& paragraph);

    QHash<QString, int> m_words;
};

QString withoutTypedNumber(const QString& paragraph);
QStringList countersIn(const ShapeRange& shapes); // among their paragraphs

// Those of the shapes that a diagram of their texts replaces: the texts, and what only adorns them. Pictures, tables
// and other objects are none.
ShapeRange replaceableTexts(const ShapeRange& shapes);
ShapeRange emptyTexts(const ShapeRange& shapes); // bare text boxes and places for content that nobody has filled

// These stand inside the caller's step.

// The diagram's words lead where the same words of the texts lead, and are raised, struck or stressed like them. E_FAIL
// when a link finds none. Links of pictures go with these.
HRESULT takeTextMarks(const ShapeRange& texts, const ShapeRange& diagram);
// Pictures of the diagram that name one of the slide's shapes show what that one shows, cut in the same way. E_FAIL
// when one can't.
HRESULT copyPictureFills(_Slide& slide, const ShapeRange& diagram);
ShapeRange sourcesOfPictures(const ShapeRange& sources, const ShapeRange& diagram); // those that they name
