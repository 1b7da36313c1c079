/*
 * Splits a multipart body at the boundary that the content type names, and gives each part's name
 * and bytes.
 */
#include "service/http/formdata.h"

#include <QRegularExpression>

std::optional<QVector<FormPart>> formPartsOf(const HttpRequest& request)
{
    static const QRegularExpression form(R"(^multipart/form-data\s*;.*\bboundary="?([^";]+))",
                                         QRegularExpression::CaseInsensitiveOption);
    static const QRegularExpression named(R"re([;\s]name="([^"]*)")re");
    const QByteArray boundary = form.match(QString::fromLatin1(request.header("content-type"))).captured(1).toLatin1();
    const QByteArray delimiter = "\r\n--" + boundary, blankLine = "\r\n\r\n";
    // The first delimiter may open the body without a line break; with one put in front, the same
    // search finds it.
    const QByteArray body = "\r\n" + request.body;

    QVector<FormPart> parts;
    for (int at = boundary.isEmpty() ? -1 : body.indexOf(delimiter); at >= 0;) {
        const int head = at + delimiter.size();
        // Only this closing mark makes the form whole; a body that stops earlier gives nothing,
        // even if parts were read.
        if (body.mid(head, 2) == "--")
            return parts;
        const int headEnd = body.indexOf(blankLine, head);
        const int content = headEnd + blankLine.size();
        at = headEnd < 0 ? -1 : body.indexOf(delimiter, content);
        if (at >= 0)
            parts.append({named.match(QString::fromLatin1(body.mid(head, headEnd - head))).captured(1),
                          body.mid(content, at - content)});
    }
    return {};
}
