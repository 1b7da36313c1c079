/*
 * Gathers the text of a few slides, encrypts it and hands it to init() as part of a JSON body,
 * with the address and a time limit. One request sends the words with the encrypted presentation
 * name; the other adds a picture of the first slide, the slide count and the slide size. Both take
 * their text from collectSlideTexts, and both end in refuse() when encryption gives back nothing.
 */
#include "zenpando/online/matching/kxtopicvectorrecognizerunner.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/slidepainter.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/base/temporary_files.h"
#include "zenpando/web/utils/service_urls.h"
#include "zenpando/web/utils/signing.h"

#include <QJsonObject>

#include <algorithm>

namespace
{
constexpr int VectorTimeout = 2000; // ms
constexpr int SceneTimeout = 5000;
constexpr int SlidesAround = 2;
// The text isn't cut to this length here; the number goes along as max_len.
constexpr int LongestText = 200;
constexpr QSize ThumbnailSize(200, 200);
const QChar formFeed(0x0C);

QString thumbnail(_Slide& slide)
{
    // Base64 turns the PNG bytes into plain characters, which a JSON string can hold.
    const QByteArray png = BEAUTIFYDOCUMENT::saveImageToBuffer(drawing::paintSlide(slide, ThumbnailSize), "PNG");
    return QString::fromLatin1(png.toBase64());
}
} // namespace

HRESULT KxTopicVectorRecognizeRunner::collectSlideTexts(_Presentation& presentation, int slideIndex, QString* text)
{
    const int count = presentation.slides().count();
    if (count == 0)
        return E_FAIL;
    // Slides count from 1. With ten slides, slide 6 takes 4 to 8, and slide 1 takes 1 to 5,
    // because the end is reckoned from the clamped start.
    const int first = std::max(1, slideIndex - SlidesAround);
    const int last = std::min(count, first + 2 * SlidesAround);
    for (int i = first; i <= last; ++i) {
        Shapes& shapes = presentation.slides().item(i)->shapes();
        for (int position = 1; position <= shapes.count(); ++position)
            *text += shapes.item(position)->textFrame().textRange().text();
        // Shapes without words still bring their form feed, so the text can consist of form feeds
        // alone. A slide without shapes leaves no trace.
        if (shapes.count() > 0)
            *text += formFeed;
    }
    return S_OK;
}

void KxTopicVectorRecognizeRunner::request(QNetworkAccessManager* manager, _Slide& slide, const QString& objectKey)
{
    QString text;
    collectSlideTexts(slide.presentation(), slide.index(), &text);
    const QString secretText = aesEncryptWithBuiltInKey(text);
    if (secretText.isEmpty() || slide.index() == 0)
        return refuse();

    QJsonObject body{{"raw_text", secretText},
                     {"max_len", LongestText},
                     {"api_mode", "ppt_rec"},
                     {"text_type", "raw"},
                     {"doc_name", aesEncryptWithBuiltInKey(slide.presentation().name())}};
    // Without a key the field is left out here, whereas requestSceneMatch sends it even when
    // empty.
    if (!objectKey.isEmpty())
        body.insert(QLatin1String("object_key"), objectKey);
    init(QStringLiteral("smartmenu"), manager,
         getDomainUrlWithPath(QStringLiteral("pomraapiquarx"), QStringLiteral("/proxy/ai-quibo/text2vec")),
         VectorTimeout, body, objectKey);
}

void KxTopicVectorRecognizeRunner::requestSceneMatch(QNetworkAccessManager* manager, _Presentation& presentation,
                                                     int slideIndex, const QString& entrance, const QString& objectKey,
                                                     const QString& documentId)
{
    QString text;
    const HRESULT code = collectSlideTexts(presentation, slideIndex, &text);
    const QString secretText = aesEncryptWithBuiltInKey(text);
    // Leaving on a failed code also guards the body below: it paints slide 1, which doesn't exist
    // in an empty presentation.
    if (failed(code) || secretText.isEmpty())
        return refuse();

    const QJsonObject body{{"appId", "quarx_pc"},
                           {"clientVersion", getClientVersion()},
                           {"protocolVersion", "2.0"},
                           {"doc_id", documentId},
                           {"doc_name", aesEncryptWithBuiltInKey(presentation.name())},
                           {"raw_text", secretText},
                           {"text_type", "doc"},
                           {"object_key", objectKey},
                           {"slide_screen", thumbnail(*presentation.slides().item(1))},
                           {"slide_count", presentation.slides().count()},
                           {"slide_size", BEAUTIFYDOCUMENT::aspectRatioText(&presentation)}};
    init(entrance, manager, makeApiUrl(ApiPath::MultiSceneMatch, ApiProxy::Ai), SceneTimeout, body, objectKey);
}
