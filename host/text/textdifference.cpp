/*
 * Keeps the common start and end of both texts and replaces only the one stretch between them.
 */
#include "host/text/textdifference.h"

#include "host/text/textbody.h"

#include <algorithm>

namespace text
{

HRESULT writeDifference(TextBody& body, const QString& text)
{
    const QString old = body.text().chopped(1);
    int start = int(std::mismatch(old.begin(), old.end(), text.begin(), text.end()).first - old.begin());
    if (start > 0 && old[start - 1].isHighSurrogate())
        --start;
    // The start is left out, so "aa" to "aaa" inserts one letter and counts none twice.
    int rest =
        int(std::mismatch(old.rbegin(), old.rend() - start, text.rbegin(), text.rend() - start).first - old.rbegin());
    if (rest > 0 && old[old.size() - rest].isLowSurrogate())
        --rest;
    return body.replace(start, old.size() - start - rest, text.mid(start, text.size() - start - rest));
}

} // namespace text
