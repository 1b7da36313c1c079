/*
 * Turns a collage record into compact JSON and back. Both directions walk the same two tables of
 * member pointers, so a key added there is read and written alike, while fullPicture and spacing
 * are handled by hand. Reading replaces a member only where the JSON holds a value of its type;
 * writing leaves out zero margins and empty optional texts.
 */
#include "zenpando/picture/collage/kplacingpicturesinfo.h"

#include <QJsonDocument>
#include <QJsonObject>

#include <cmath>

namespace
{

struct Side {
    const char* name;
    qreal (QMarginsF::*value)() const;
    void (QMarginsF::*set)(qreal);
};
const Side sides[] = {{"left", &QMarginsF::left, &QMarginsF::setLeft},
                      {"top", &QMarginsF::top, &QMarginsF::setTop},
                      {"right", &QMarginsF::right, &QMarginsF::setRight},
                      {"bottom", &QMarginsF::bottom, &QMarginsF::setBottom}};

struct Text {
    const char* name;
    QString KPlacingPicturesInfo::*value;
    bool isOptional;
};
const Text texts[] = {{"code", &KPlacingPicturesInfo::code, false},
                      {"scheme", &KPlacingPicturesInfo::scheme, false},
                      {"last_full_picture", &KPlacingPicturesInfo::lastFullPicture, true},
                      {"last_crop_picture", &KPlacingPicturesInfo::lastCropPicture, true}};

} // namespace

bool KPlacingPicturesInfo::fromJson(const QString& json)
{
    const QJsonDocument document = QJsonDocument::fromJson(json.toUtf8());
    if (!document.isObject())
        return false;
    fullPicture = document["full_picture"].toBool(fullPicture);
    spacing = document["spacing"].toDouble(spacing);
    // A missing "margin" yields an undefined value whose sides are undefined too, so each side
    // falls back on its own present value.
    for (const Side& side : sides)
        (margin.*side.set)(document["margin"][QLatin1String(side.name)].toDouble((margin.*side.value)()));
    for (const Text& text : texts)
        this->*text.value = document[text.name].toString(this->*text.value);
    return true;
}

QString KPlacingPicturesInfo::toJson() const
{
    // Margins nearer to zero than this aren't written. Reading such a record into one whose left
    // margin is 10 leaves 10, so start from a fresh record to get the zeros back.
    constexpr double nothing = 1e-12;
    QJsonObject object{{"full_picture", fullPicture}, {"spacing", spacing}};
    QJsonObject margins;
    for (const Side& side : sides)
        if (const double value = (margin.*side.value)(); std::abs(value) > nothing)
            margins.insert(side.name, value);
    if (!margins.isEmpty())
        object.insert("margin", margins);
    for (const Text& text : texts)
        if (!text.isOptional || !(this->*text.value).isEmpty())
            object.insert(text.name, this->*text.value);
    return QString::fromUtf8(QJsonDocument(object).toJson(QJsonDocument::Compact));
}

void KPlacingPicturesInfo::setCode(const QString& name)
{
    code = name;
    (fullPicture ? lastFullPicture : lastCropPicture) = name;
}
