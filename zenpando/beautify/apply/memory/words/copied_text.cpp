/*
 * Keeps the paragraphs of a text in a small XML document of its own and later puts them into
 * another text box. The constructor writes the size and emphasis of the pieces into the copy and
 * takes out fonts, colours and links, so that writeTo needs nothing from the source. Copies of the
 * object share that one document, which is const from then on.
 */
#include "zenpando/beautify/apply/memory/words/copied_text.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/drawing/abstractshape.h"
#include "host/package/journal.h"
#include "host/package/nodes.h"
#include "host/text/textbody.h"
#include "host/text/textcontent.h"

using text::TextBody;
using text::TextContent;
using text::TextPiece;

namespace
{

void setValue(pugi::xml_node node, const char* name, int value)
{
    pugi::xml_attribute attribute = node.attribute(name);
    (attribute ? attribute : node.append_attribute(name)).set_value(value);
}

// What it inherits comes from a master that may be gone.
void writeLook(const text::PropertySet& look, pugi::xml_node piece)
{
    // A point is 20 twips but 100 units of sz, so 12 points, or 240 twips, become 1200.
    constexpr int hundredthsPerTwip = 5;
    pugi::xml_node node = piece.child("a:rPr");
    // In a run a:rPr has to stand before the text, so a new one goes in first.
    if (!node)
        node = piece.prepend_child("a:rPr");
    setValue(node, "sz", look.size() * hundredthsPerTwip);
    setValue(node, "b", look.get(text::RunBold) > 0);
    setValue(node, "i", look.get(text::RunItalic) > 0);
    for (const char* name :
         {"a:solidFill", "a:gradFill", "a:latin", "a:ea", "a:cs", "a:sym", "a:effectLst", "a:extLst"})
        node.remove_child(name);
}

// Links and pictures lie in other parts of the file, which the slide doesn't know.
void dropWhatLeadsElsewhere(pugi::xml_node text)
{
    for (const char* name : {"a:hlinkClick", "a:hlinkMouseOver", "a:buBlip", "a:blipFill"})
        for (pugi::xml_node node : package::findNamed(text, name))
            node.parent().remove_child(node);
}

} // namespace

CopiedText::CopiedText(const TextBody& source)
{
    const auto copy = std::make_shared<pugi::xml_document>();
    pugi::xml_node body = copy->append_child("a:txBody");
    for (const pugi::xml_node paragraph : source.node().children("a:p"))
        body.append_copy(paragraph);
    // The pieces are those of the copy, so the source isn't written to. Counting from 0 makes
    // their starts fit the source as well, which still knows the inherited values.
    for (const text::TextParagraph& paragraph : TextContent::read(body, 0).paragraphs)
        for (const TextPiece& piece : paragraph.pieces)
            if (piece.kind != TextPiece::Foreign)
                writeLook(source.runProperties(piece.start), piece.node);
    dropWhatLeadsElsewhere(body);
    m_paragraphs = copy;
}

// Fails before it changes anything if the box has no text body or no paragraph was copied.
HRESULT CopiedText::writeTo(Shape& textBox) const
{
    TextBody* body = textBox.drawing().textBody();
    if (!body || !m_paragraphs->first_child().first_child())
        return E_FAIL;
    return textBox.presentation().transactionTool().change([&] {
        // The blank leaves a single paragraph, which marks the place for the inserts. It may go
        // only after them, as they refer to it and a text body needs at least one paragraph.
        if (const HRESULT code = body->setText(QStringLiteral(" ")); failed(code))
            return code;
        package::Journal& journal = textBox.page().journal();
        const pugi::xml_node former = body->node().child("a:p");
        for (const pugi::xml_node paragraph : m_paragraphs->first_child().children())
            journal.insertCopy(body->node(), paragraph, former);
        journal.remove(former);
        return body->layoutNow();
    });
}
