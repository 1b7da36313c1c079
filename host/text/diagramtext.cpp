/*
 * Paints a text body from a diagram's stored drawing. The XML is read into paragraphs and pieces,
 * and each of them gets its style from its own properties together with those inherited for the
 * paragraph's level. The finished paragraphs go to a TextLayout that lives just for this one
 * painting.
 */
#include "host/text/diagramtext.h"

#include "host/drawing/abstractshape.h"
#include "host/text/inheritance.h"
#include "host/text/textcontent.h"
#include "host/text/textlayout.h"
#include "host/text/textlayoutinput.h"
#include "host/text/writtenproperties.h"

namespace text
{

void paintDiagramText(QPainter& painter, const DiagramText& text, const QSizeF& size, const drawing::IThemeAgent& agent)
{
    const TextContent content = TextContent::read(text.body, 0);
    if (content.length <= 1)
        return;
    const Inheritance inheritance(text.diagram, text.body, {});
    const drawing::ThemeFontScheme* fonts = agent.fontScheme();

    const auto styleOf = [&](pugi::xml_node properties, int level) {
        const PropertySet set(PropertySet::Kind::Run, readProperties(PropertySet::Kind::Run, properties, text.part),
                              inheritance.run(level));
        return characterStyle(set, fonts);
    };

    auto paragraphs = std::make_shared<std::vector<LayoutParagraph>>();
    for (const TextParagraph& paragraph : content.paragraphs) {
        const pugi::xml_node properties = paragraph.node.child("a:pPr");
        // A missing "lvl" reads as 0, and values outside the known levels move to the nearest one,
        // so -1 becomes 0.
        const int level = std::clamp(properties.attribute("lvl").as_int(), 0, levelCount - 1);
        const PropertySet set(PropertySet::Kind::Paragraph,
                              readProperties(PropertySet::Kind::Paragraph, properties, text.part),
                              inheritance.paragraph(level));
        LayoutParagraph made;
        made.text = paragraph.text();
        made.style = paragraphStyle(set, fonts);
        // Runs count from the start of their paragraph: a piece at 12 in a paragraph at 10 starts
        // at 2. Empty pieces make no run.
        for (const TextPiece& piece : paragraph.pieces)
            if (!piece.text.isEmpty())
                made.runs.push_back(
                    {piece.start - paragraph.start, piece.text.size(), styleOf(piece.node.child("a:rPr"), level)});
        // The end takes the look of the last piece; "a:endParaRPr" counts only for a paragraph
        // without pieces.
        const pugi::xml_node end = paragraph.pieces.empty() ? paragraph.node.child("a:endParaRPr")
                                                            : paragraph.pieces.back().node.child("a:rPr");
        made.endStyle = styleOf(end, level);
        paragraphs->push_back(std::move(made));
    }
    TextLayout({inheritance.frame(), QRectF(QPointF(), size), paragraphs}).paint(painter, agent);
}

} // namespace text
