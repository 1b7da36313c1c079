// Text laid out in its frame. All rectangles and points are twips in the shape's own coordinates: the origin is
// its top left corner before rotation, so painting and measuring need nothing but the shape's transform.
// Valid until the next edit of the text, the shape or what it inherits from; ask the body again instead of keeping it.
#pragma once

#include "host/text/textbody.h"

#include <QPointF>
#include <QRectF>

#include <memory>

class QPainter;

namespace drawing
{
class IThemeAgent;
}

namespace text
{

struct TextLayoutInput;

class TextLayout
{
public:
    explicit TextLayout(const TextLayoutInput& input);
    ~TextLayout();

    // What it was made of. With another width or size it tells how the text would look; nothing is edited.
    const TextLayoutInput& input() const;

    // All colours come through the agent. The painter stands in the shape's coordinates, in twips.
    void paint(QPainter& painter, const drawing::IThemeAgent& agent) const;

    QRectF frameRectangle() const; // where text may stand: the shape's text area less its margins
    QRectF textRectangle() const;  // what the text takes; larger than the frame when it overflows
    bool isVertical() const;       // lines run from top to bottom or the reverse

    int lineCount() const;
    TextSpan line(int number) const; // from 0, with its break
    int lineAt(int position) const;
    QRectF lineRectangle(int number) const;
    // Smallest rectangle around the characters; an empty range has width 0 and its line's height.
    QRectF rectangle(int start, int length) const;
    // One rectangle for each line that the range touches, to paint a selection.
    std::vector<QRectF> selection(int start, int length) const;

    // The caret.
    int positionAt(const QPointF& point) const; // nearest place between two characters
    QRectF caretRectangle(int position) const;
    // The place one line up (-1) or down (+1), as near as possible to "along", which is the place on the line where
    // the caret started (caretRectangle's left; its top in vertical text).
    int positionOnNextLine(int position, int direction, qreal along) const;
    int lineStart(int position) const;
    int lineEnd(int position) const;

private:
    struct Private;
    std::unique_ptr<Private> d;
};

} // namespace text
