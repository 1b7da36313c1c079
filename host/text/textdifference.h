#pragma once

#include "host/base/result.h"

#include <QString>

namespace text
{

class TextBody;

// Gives the body this text. What is the same at the start and at the end stays as it is, with its formats, links and
// fields.
HRESULT writeDifference(TextBody& body, const QString& text);

} // namespace text
