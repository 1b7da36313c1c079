/*
 * Keeps a shape's prompt in a tag of that shape; a new prompt is stored only after the text was
 * emptied successfully.
 */
#include "host/document/ownprompt.h"

#include "host/document/shape.h"

namespace
{

const QString promptTag = QStringLiteral("OVO_TEXT_PROMPT");

}

QString ownPrompt(const Shape& shape)
{
    return const_cast<Shape&>(shape).tags().value(promptTag);
}

HRESULT askForText(Shape& shape, const QString& prompt)
{
    const HRESULT code = shape.textFrame().textRange().setText({});
    return failed(code) ? code : shape.tags().add(promptTag, prompt);
}
