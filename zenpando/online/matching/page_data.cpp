/*
 * Describes a slide as JSON, encrypts that with a new AES key, wraps the key with RSA and puts
 * both into the caller's map. The description holds the template, texts, darkness and recorded
 * resources. It is made anew at each call and compared with the one in the cache; when they are
 * equal, the earlier ciphertext is used again.
 */
#include "zenpando/online/matching/page_data.h"

#include "host/addons/kpomracore.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/document/tags.h"
#include "host/drawing/slidepainter.h"
#include "host/runtime/codecs.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/template_tags.h"
#include "zenpando/document/designs/background_styles.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/online/matching/encrypted_parameters.h"

#include <QFileInfo>
#include <QJsonArray>
#include <QJsonDocument>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr int LongestContent = 2000; // characters

// As it looks: most grounds are no standard ones.
bool isDarkSlide(_Slide& slide)
{
    const QImage picture = drawing::paintSlide(slide, QSize(32, 18));
    int dark = 0;
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < picture.width(); ++x)
            dark += isDarkColor(picture.pixelColor(x, y));
    // More than half must be dark: of 32 by 18, that is 576 pixels, 289 are enough and 288 are
    // not.
    return 2 * dark > picture.width() * picture.height();
}

QJsonObject pageData(_Presentation& presentation, _Slide& slide)
{
    QJsonArray templateIds;
    if (const QString index = templateOf(slide.design()).index; !index.isEmpty())
        templateIds.append(index);

    QStringList texts; // the title is the first in the reading order
    // Texts of nothing but white space are passed over, so they can't take the place of the title.
    for (Shape* shape : slide.shapes().range())
        if (QString text; succeeded(getShapeText(shape, &text)) && !text.trimmed().isEmpty())
            texts.append(text.trimmed());

    QJsonArray resources;
    // Records of other presentations are skipped and each id is taken once. Without the core the
    // list stays empty.
    if (IKPomraCore* core = getPomraCore())
        for (const ResourceUse& use : core->resourceUse()->records())
            if (use.presentation == presentation.id() && !resources.contains(use.id))
                resources.append(use.id);

    return {{"templateIds", templateIds},
            {"docName", QFileInfo(presentation.name()).completeBaseName()},
            {"pageTitle", texts.value(0).left(LongestContent)},
            {"pageContent", QStringList(texts.mid(1)).join('\n').left(LongestContent)},
            {"isDark", isDarkSlide(slide)},
            {"resources", resources}};
}

} // namespace

void buildEncryptedPageData(QVariantMap& result, PageDataCache& cache, _Presentation* presentation, int slideNumber)
{
    _Slide* slide = getSlideByIndex(presentation, slideNumber);
    if (!slide)
        return;
    CryptoParams params;
    initRecognizeCryptoParams(params);
    // An empty cache differs from any page data, since those have their six fields even for an
    // empty slide, so the first call encrypts. If either encryption fails, cache and result stay
    // as they were and the next call tries again.
    if (PageDataCache fresh{pageData(*presentation, *slide), {}, {}}; fresh.data != cache.data) {
        const QByteArray key = KAesCodec::generateAesKey(params.keyLength);
        const QByteArray iv(params.ivLength, '\0'); // no key is used twice
        const QByteArray text = QJsonDocument(fresh.data).toJson(QJsonDocument::Compact);
        if (!KRsaCodec::rsaEncrypt(params.publicKey, key, fresh.token) ||
            !KAesCodec::aesEncryptCBCMode(key, iv, text, fresh.encryptedData))
            return;
        cache = fresh;
    }
    result.insert("kv", params.keyVersion);
    result.insert("token", cache.token);
    result.insert("encrypt_data", cache.encryptedData);
    // Worked out at each call and kept outside the encrypted data, so it doesn't count when the
    // cache is compared. 0 stands for no standard background.
    if (const int style = backgroundStyleNumber(slide); style != 0)
        result.insert("background_index", QVariantList{style});
}
