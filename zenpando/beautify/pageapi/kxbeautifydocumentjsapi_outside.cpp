#include "zenpando/beautify/pageapi/kxbeautifydocumentjsapi.h"

#include "host/runtime/jsonhelper.h"
#include "host/runtime/recentfiles.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/document/designs/presentation_files.h"
#include "zenpando/web/utils/browser.h"
#include "zenpando/web/utils/file_dialogs.h"

#include <QCoreApplication>
#include <QTextCodec>

namespace
{

QVariantList recentDocuments(int most)
{
    const QString application = QCoreApplication::applicationName().toLower();
    QVariantList documents;
    for (const RecentFile& file : recentFiles(RecentDocuments)) {
        if (!application.contains(file.application))
            continue;
        documents.append(QVariantMap{{"name", file.name}, {"time", file.time.toSecsSinceEpoch()}});
        if (documents.size() >= most)
            break;
    }
    return documents;
}

} // namespace

void KxBeautifyDocumentJsApi::getRecommendedFiles(KxWebViewJSContext& context)
{
    constexpr int usualCount = 10;
    BEAUTIFYDOCUMENT::RecommendationSample sample;
    BEAUTIFYDOCUMENT::collectRecommendationTexts(&sample);
    const QVariantMap content{{"curTitle", QStringList{sample.name}},
                              {"curContentBefore", sample.texts},
                              {"curContentAfter", QVariantList()}};
    const QVariantMap payload{{"docNames", recentDocuments(context.getValue("maxCount", usualCount).toInt())},
                              {"curContent", content}};
    QVariantMap sealed;
    if (const IKPomraBase* base = getPomraBase())
        base->seal(ConvertJsonHelper::variantMapSerialize(payload), sealed);
    setResult(context, sealed);
}

void KxBeautifyDocumentJsApi::openUrlByVantixBrowser(KxWebViewJSContext& context)
{
    openUrlInBrowser(context.getValue("url").toString());
}

// Pages decode the bytes as GB2312, of which GB18030 is the superset that has every letter.
void KxBeautifyDocumentJsApi::openPicSelect(KxWebViewJSContext& context)
{
    const QString path = showOpenPictureOrMetafileDialog("FD_Pdf_BeautifyDocumentPicSelect");
    const QByteArray encoded = QTextCodec::codecForName("GB18030")->fromUnicode(path).toPercentEncoding();
    context.setResult(QJsonObject{{"is_ok", !path.isEmpty()}, {"filename", QString::fromLatin1(encoded)}});
}
