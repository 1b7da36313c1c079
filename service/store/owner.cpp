#include "service/store/owner.h"

#include <QCryptographicHash>
#include <QRegularExpression>

// The token is the user's secret, and so stands in no file name.
QString ownerOf(const HttpRequest& request)
{
    static const QRegularExpression session("(?:^|;\\s*)sid=([^;]+)");
    QByteArray token = request.header("x-pop-token");
    if (token.isEmpty())
        token = session.match(QString::fromLatin1(request.header("cookie"))).captured(1).toLatin1();
    return token.isEmpty() ? "signed-out" : QCryptographicHash::hash(token, QCryptographicHash::Sha256).toHex();
}
