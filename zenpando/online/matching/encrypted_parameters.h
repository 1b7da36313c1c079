// What requests tell the recognition service about slides: lines of text, with the description itself under a fresh key
// that only the service can unwrap. Each block is empty when it can't be made; then there is nothing to send.
#pragma once

#include "zenpando/document/description/slide_description.h"

#include <QVariantMap>

class Shape;

struct CryptoParams {
    QString keyVersion;
    QString publicKey; // Base64; empty without the user's secrets
    int keyLength = 0;
    int ivLength = 0;
};
void initRecognizeCryptoParams(CryptoParams& params);

// What the block says beside its payload. Lines can't be smuggled in: a control character makes the block empty.
struct RequestParameters {
    int origin = 0;
    int infoType = 0;
    QString matchParameters;
    QJsonObject extra; // a line for each member; only texts have a value
};
QByteArray buildEncryptedRequestParams(const QByteArray& payload, const RequestParameters& parameters = {});

// A shape and its place on the slide, with its words.
QString buildRecognizeRequestParams(Shape* shape);
// minParagraphs: the shape's first paragraph is repeated until there are as many; -1 for none.
QString buildMatchRequestParams(Shape* shape, int minParagraphs);

struct SlideRecognition {
    QString recognizeId; // by which the service's answer can be asked for later; may be empty
    bool requireAiPicture = false;
    SlideDescriptionOptions description;
};
HRESULT fillRecognizeIdJson(_Presentation* presentation, _Slide* slide, const SlideRecognition& recognition,
                            QJsonObject* out, bool* hasDiagram = nullptr);
QByteArray buildRecognizeIdJson(_Presentation* presentation, _Slide* slide, const SlideRecognition& recognition,
                                const RequestParameters& parameters = {});

// Adds what surrounds the shape on its slide. On failure nothing is added.
HRESULT buildSlideAttributeJson(_Presentation* presentation, _Slide* slide, Shape* shape, QJsonObject* payload);

// Which template a slide comes from and what it holds: "sid", "category", "tdx", "sdx", "slideType", "itemCnt".
void buildSlideRecordJson(_Slide* slide, QVariantMap* record);
// "title:1_pictureText:3", in the order in which the types come first. Numbers count from 1.
QString summarizeSlideTypes(_Presentation* presentation, int first, int count);
