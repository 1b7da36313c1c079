// A text that outlasts its document: with its sizes, emphasis and fields, in the letters and colours of the slide that
// takes it.
#pragma once

#include "host/base/result.h"

#include <QString>

#include <pugixml.hpp>

#include <memory>

class Shape;

namespace text
{
class TextBody;
}

class CopiedText
{
public:
    explicit CopiedText(const text::TextBody& source);

    HRESULT writeTo(Shape& textBox) const; // in place of what it says; inside the caller's step

private:
    std::shared_ptr<const pugi::xml_document> m_paragraphs;
};
