/*
 * Turns shapes and slides into the blocks of text that are sent for recognition and matching. A
 * description is first built as JSON, then sealed with AES under a key that is itself wrapped with
 * RSA, and the results are placed among plain "key=value" lines and encoded as a whole. Each step
 * passes failure on as an empty value, so a block is either complete or empty. The last two
 * functions stand apart: they describe slides by template and type, without encryption.
 */
#include "zenpando/online/matching/encrypted_parameters.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/runtime/codecs.h"
#include "host/runtime/hostconfig.h"
#include "host/runtime/kdcinfoc.h"
#include "host/text/textbody.h"
#include "host/text/textlayout.h"
#include "zenpando/core/services/ibeautifyoperations.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/description/shapejsonexporter.h"
#include "zenpando/document/designs/design_indexes.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/slides/colours/deck_colours_seen.h"
#include "zenpando/document/units/kbeautifyslide.h"
#include "zenpando/document/units/kpandobeautifyunit.h"
#include "zenpando/web/utils/service_urls.h"
#include "zenpando/web/utils/signing.h"

#include <QJsonDocument>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

QByteArray compact(const QJsonObject& object)
{
    return QJsonDocument(object).toJson(QJsonDocument::Compact);
}

// Nothing is escaped here. A line break in the value would start another line, so texts from
// callers are checked with hasControlCharacter before they are used.
QString line(const QString& key, const QString& value)
{
    return key + QLatin1Char('=') + value;
}

bool hasControlCharacter(const QString& text)
{
    return std::any_of(text.begin(), text.end(), [](QChar c) { return c.category() == QChar::Other_Control; });
}

QStringList clientLines(int origin, int infoType)
{
    return {line("guid", getInfoGuid()),
            line("uuid", KDcInfoCDetail::getUuid()),
            line("hdid", KDcInfoCDetail::getHdid()),
            line("mc", KDcInfoCDetail::getMC()),
            line("v", getClientVersion()),
            "sv=0",
            "aiv=2",
            "client=5",
            "custom=1",
            line("origin", QString::number(origin)),
            line("infotype", QString::number(infoType))};
}

// The time, the wrapped key and the payload under that key. Empty on failure.
QStringList sealedLines(const QByteArray& payload)
{
    // The constant IV relies on the key being made anew in each call, so neither the key nor its
    // wrapped form may be kept for a second block.
    CryptoParams params;
    initRecognizeCryptoParams(params);
    const QByteArray key = KAesCodec::generateAesKey(params.keyLength);
    const QByteArray iv(params.ivLength, '\0'); // no key is used twice
    QString wrappedKey, sealed;
    // The tests run from left to right, so nothing is encrypted with an empty key. An empty
    // payload counts as a failure as well.
    if (payload.isEmpty() || key.isEmpty() || !KRsaCodec::rsaEncrypt(params.publicKey, key, wrappedKey) ||
        !KAesCodec::aesEncryptCBCMode(key, iv, payload, sealed))
        return {};
    // "kv" names the public key that wrapped "sk", so that the receiver can choose the matching
    // private key. Both must come from the same params.
    return {line("timestamp", QString::number(currentSecsSinceEpoch())), line("kv", params.keyVersion),
            line("sk", wrappedKey), line("info", sealed)};
}

QByteArray encoded(const QStringList& lines)
{
    return encodeUtf8Radix64(lines.join(QStringLiteral("\r\n")));
}

// The block of requests about one shape.
QString shapeBlock(Shape* shape, int minParagraphs, bool withSurroundings)
{
    _Slide* slide = querySlideInterface(shape);
    // A shape that is on no slide gets no block.
    if (!slide)
        return {};
    _Presentation& presentation = slide->presentation();
    ShapeJsonExporter::Options options;
    // Slides are numbered from 1, so on the last of four both sides are 4.
    options.isOnLastSlide = slide->index() == presentation.slides().count();
    options.maskText = false;
    options.includeEmptyText = true;
    options.keepEmptyParagraphs = true;
    QJsonObject payload;
    if (failed(ShapeJsonExporter(shape, options).exportSlideShapesJson(&payload, minParagraphs)))
        return {};
    if (withSurroundings)
        buildSlideAttributeJson(&presentation, slide, shape, &payload); // the request is worth sending without it, too

    // Shape blocks carry 0 for both origin and infotype.
    const QStringList sealed = sealedLines(compact(payload));
    return sealed.isEmpty() ? QString() : QString::fromLatin1(encoded(clientLines(0, 0) + sealed));
}

} // namespace

void initRecognizeCryptoParams(CryptoParams& params)
{
    params.keyVersion = QStringLiteral("20160113");
    // The key is looked up by its version, so a new version works only once a secret is stored
    // under that name.
    params.publicKey = HostConfig::instance().secret(QStringLiteral("rsa.") + params.keyVersion);
    params.keyLength = 32;
    // CBC needs an IV of exactly one AES block, which is 16 bytes.
    params.ivLength = 16;
}

QByteArray buildEncryptedRequestParams(const QByteArray& payload, const RequestParameters& parameters)
{
    QStringList extra;
    // Members come in the order of their keys, and a value that is no text becomes empty: {"b":
    // "x", "a": 5} gives "a=" and then "b=x".
    for (auto it = parameters.extra.begin(); it != parameters.extra.end(); ++it)
        extra += line(it.key(), it.value().toString());
    const QString matching = line("matchpars", parameters.matchParameters);
    const QStringList sealed = sealedLines(payload);
    // The finished lines are checked, so a control character in a key is caught as well as one in
    // a value. The block is refused, not cleaned.
    if (sealed.isEmpty() || hasControlCharacter(matching) ||
        std::any_of(extra.begin(), extra.end(), hasControlCharacter))
        return {};

    const IBeautifyOperations* operations = beautifyOperations();
    // Without operations the document is null and its JSON empty, so the block still has the line
    // "recognizejson=". Compact JSON has no line breaks and escapes those in its texts, so this
    // line needs no check.
    const QJsonDocument recognition = operations ? operations->recognitionJson() : QJsonDocument();
    const QString former = QString::fromUtf8(recognition.toJson(QJsonDocument::Compact));
    return encoded(clientLines(parameters.origin, parameters.infoType) + QStringList{"version=2"} + extra + sealed +
                   QStringList{line("recognizejson", former), matching});
}

QString buildRecognizeRequestParams(Shape* shape)
{
    // No paragraphs are repeated, and the surroundings of the shape go along.
    return shapeBlock(shape, -1, true);
}

QString buildMatchRequestParams(Shape* shape, int minParagraphs)
{
    // The surroundings are left out, so this payload has no "lineCount" and no "slideAttribute".
    return shapeBlock(shape, minParagraphs, false);
}

HRESULT fillRecognizeIdJson(_Presentation* presentation, _Slide* slide, const SlideRecognition& recognition,
                            QJsonObject* out, bool* hasDiagram)
{
    const HRESULT code = buildSlideDescriptionJson(presentation, slide, recognition.description, out, hasDiagram);
    if (failed(code))
        return code;
    // This and the next two members are added only when they say something; a missing one stands
    // for no colours, no id or no picture required.
    if (const QJsonArray colours = deckColoursJson(*presentation); !colours.isEmpty())
        out->insert("deckColors", colours);
    if (!recognition.recognizeId.isEmpty())
        out->insert("recognize_id", recognition.recognizeId);
    if (recognition.requireAiPicture)
        out->insert("require_ai_picture", true);
    return S_OK;
}

QByteArray buildRecognizeIdJson(_Presentation* presentation, _Slide* slide, const SlideRecognition& recognition,
                                const RequestParameters& parameters)
{
    QJsonObject description;
    if (failed(fillRecognizeIdJson(presentation, slide, recognition, &description)))
        return {};
    return buildEncryptedRequestParams(compact(description), parameters);
}

HRESULT buildSlideAttributeJson(_Presentation* presentation, _Slide* slide, Shape* shape, QJsonObject* payload)
{
    constexpr float titleArea = 0.2F; // of the slide's height
    constexpr int outlineStyle = 9;
    // All checks, with the one for the text body below, come before the first insert, so that a
    // failure leaves the payload untouched.
    if (!presentation || presentation->slides().count() < 1 || !slide || !shape || !payload)
        return E_FAIL;
    const text::TextBody* body = getShapeTextBody(getDrawingShape(shape));
    if (!body)
        return E_FAIL;

    bool hasTitleTag = false, hasShapeInTitleArea = false, hasTitlePlaceholder = false;
    // One walk over the other shapes gathers all three answers. The shape itself is passed over,
    // as the question is what stands beside it.
    for (Shape* other : slide->shapes().range()) {
        if (other == shape)
            continue;
        // Only the upper edge counts, whatever the kind of shape: on a slide 540 high the limit is
        // 108, so a shape at 100 is in the title area and one at 120 is not.
        hasShapeInTitleArea |= other->top() < titleArea * slide->size().height();
        hasTitleTag |= isTitleUnitType(KPandoBeautifyUnit(other).unitType());
        hasTitlePlaceholder |= other->isTitle();
    }
    payload->insert("lineCount", body->layout().lineCount());
    payload->insert("slideAttribute",
                    QJsonObject{{"isHasOtherTitleStyle", false},
                                {"isHasOtherTitleTag", hasTitleTag},
                                {"isTitleAreaHasTextbox", hasShapeInTitleArea},
                                {"isHasTitlePlaceHold", hasTitlePlaceholder},
                                {"slideCount", presentation->slides().count()},
                                {"activeSlideIndex", slide->index()},
                                {"isMultOutline", shape->tags().value(TagKey::textBoxStyle).toInt() == outlineStyle}});
    return S_OK;
}

void buildSlideRecordJson(_Slide* slide, QVariantMap* record)
{
    const KBeautifySlide units(slide);
    const QString id = slideTemplateKey(slide);
    record->insert("sid", id);
    // A key such as "7_12_3" gives category "7", tdx "12" and sdx "3", all as texts. With another
    // number of parts only "sid" is set, and older values of the three stay in the caller's map.
    if (const QStringList parts = id.split(QLatin1Char('_')); parts.size() == 3) {
        record->insert("category", parts[0]);
        record->insert("tdx", parts[1]);
        record->insert("sdx", parts[2]);
    }
    QString type = units.slideType();
    // Only "text" is divided further, by whether the slide has a diagram code; other types are
    // passed on as they are.
    if (type == QLatin1String("text"))
        type = units.diagramGroupCode().isEmpty() ? QStringLiteral("pictureText") : QStringLiteral("diagramText");
    record->insert("slideType", type);
    record->insert("itemCnt", units.itemCount());
}

QString summarizeSlideTypes(_Presentation* presentation, int first, int count)
{
    QStringList types;
    for (int number = first; number < first + count; ++number) {
        _Slide* slide = getSlideByIndex(presentation, number);
        // Numbers without a slide are skipped, so a range may reach past the end.
        if (!slide)
            continue;
        QVariantMap record;
        buildSlideRecordJson(slide, &record);
        types += record["slideType"].toString();
    }
    QStringList distinct = types, items;
    // Duplicates are removed from the copy, which keeps the first of each type, while the counting
    // below needs the full list. Slides of types a, b, a give "a:2_b:1".
    distinct.removeDuplicates();
    for (const QString& type : distinct)
        items += type + QLatin1Char(':') + QString::number(types.count(type));
    return items.join(QLatin1Char('_'));
}
