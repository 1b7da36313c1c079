// What requests carry beside their content: who sends them, and for whom. The user's login goes to configured services
// only; for other addresses, and while nobody is signed in, requests stay as they are.
#pragma once

#include <QString>
#include <QVariantMap>

class KDownloadParams;
class QNetworkAccessManager;
class QNetworkRequest;
class QUrl;

// The entrance names the feature that asks, such as "changelayout"; without one the header is left out.
void setZqClientHeaders(QNetworkRequest& request, const QString& entrance);

void applyPomraLoginState(QVariantMap& headers, const QUrl& url);
// Also into the manager's cookie jar. Nothing without a manager.
void applyPomraLoginCookies(QNetworkRequest& request, QNetworkAccessManager* manager);
// The given cookie stays when the user's login has none of its own.
void setPomraLoginHeaders(KDownloadParams& download, const QString& cookie, const QUrl& url);
