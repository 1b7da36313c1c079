#include "zenpando/document/recognition/paragraph_formats.h"

#include "host/document/shape.h"
#include "host/document/tags.h"
#include "host/text/textbody.h"
#include "host/text/textframe.h"
#include "zenpando/document/base/tag_keys.h"

#include <algorithm>

using text::PropertySet;

namespace BEAUTIFYDOCUMENT
{

namespace
{

const ParagraphLook* findByLevel(const TextLook& look, int level, int bulletKind)
{
    constexpr int firstDeepLevel = 3; // from here on all levels look alike
    const ParagraphLook* fallback = nullptr;
    for (const ParagraphLook& one : look) {
        if (bulletKind > BulletNone && paragraphBulletKind(one.paragraph) != bulletKind)
            continue;
        const int own = paragraphLevel(one.paragraph);
        if (own == level)
            return &one;
        if (own >= firstDeepLevel && own < level)
            fallback = &one;
    }
    return fallback;
}

} // namespace

// Not the number of the paragraph's list: that means something in its own text only.
const std::vector<quint32> bulletPropertyIds = {
    text::BulletCharacterProperty, text::BulletFont,        text::BulletSize,
    text::BulletPicture,           text::BulletColor,       text::BulletStartNumber,
    text::BulletNumberingStyle,    text::BulletListLevel,   text::BulletKindProperty,
    text::BulletColorFollows,      text::BulletSizeFollows, text::BulletFontFollows};

const std::vector<quint32> ownRunProperties = {
    text::RunBaseline,   text::RunCapitals,      text::RunLanguage,   text::RunClickLink,      text::RunSpellingMark,
    text::RunBookmark,   text::RunDirtyMark,     text::RunHoverLink,  text::RunSecondLanguage, text::RunEqualHeight,
    text::RunNoProofing, text::RunUprightDigits, text::RunSymbolFace, text::RunExtensions};

TextLook readTextLook(const text::TextBody& body)
{
    TextLook look;
    for (int number = 0; number < std::max(1, body.paragraphCount()); ++number) {
        const int start = body.paragraph(number).start;
        look.push_back({body.paragraphProperties(start), body.runProperties(start)});
    }
    return look;
}

HRESULT applyLook(text::TextBody& body, ParagraphLook look)
{
    KTextPropBase::ClearProps(look.run, ownRunProperties);
    const HRESULT code = body.apply(look.paragraph, 0, body.length(), clearMissingValues);
    return failed(code) ? code : body.apply(look.run, 0, body.length(), clearMissingValues);
}

int paragraphLevel(const PropertySet& paragraph)
{
    return std::clamp(paragraph.level(), 0, paragraphLevelCount - 1);
}

int paragraphBulletKind(const PropertySet& paragraph)
{
    const int kind = paragraph.bulletKind();
    return kind == BulletPicture ? BulletCharacter : std::max<int>(kind, BulletNone);
}

const ParagraphLook* findParagraphByLevel(const TextLook& look, int level)
{
    return findByLevel(look, level, BulletNone);
}

const PropertySet* findRunByLevel(const TextLook& look, int level, int bulletKind)
{
    const ParagraphLook* found = findByLevel(look, level, bulletKind);
    return found ? &found->run : nullptr;
}

void pinParagraphFormat(PropertySet& paragraph)
{
    for (const quint32 id : {text::ParagraphAlignment, text::LeftIndent, text::FirstLineIndent, text::RightIndent,
                             text::DefaultTab, text::LineSpacing, text::SpaceBefore, text::SpaceAfter})
        paragraph.pin(id);
}

void pinBulletProperties(PropertySet& paragraph)
{
    if (paragraphBulletKind(paragraph) == BulletNone)
        return paragraph.setBulletKind(BulletNone);
    for (const quint32 id : bulletPropertyIds)
        paragraph.pin(id);
}

void copyBullet(const PropertySet& from, PropertySet& to)
{
    for (const quint32 id : bulletPropertyIds) {
        to.clear(id);
        if (const text::PropertyValue* value = paragraphBulletKind(from) == BulletNone ? nullptr : from.find(id))
            to.put(id, *value);
    }
    to.setBulletKind(std::max<int>(from.bulletKind(), BulletNone));
}

void applyDefaultBullet(PropertySet& paragraph)
{
    constexpr int dot = 0x2022;
    paragraph.setBulletKind(BulletCharacter);
    paragraph.setText(text::BulletFont, QStringLiteral("Arial"));
    paragraph.set(text::BulletFontFollows, 0);
    paragraph.set(text::BulletCharacterProperty, dot);
}

QString bulletName(const PropertySet& paragraph)
{
    if (paragraph.bulletKind() == BulletNumbered)
        return QStringLiteral("autoNum_%1").arg(paragraph.get(text::BulletNumberingStyle));
    if (paragraph.bulletKind() != BulletCharacter)
        return {};
    return QStringLiteral("bullet_%1_%2")
        .arg(paragraph.text(text::BulletFont), QString::number(paragraph.get(text::BulletCharacterProperty)));
}

HRESULT replaceTextChar(text::TextBody& body, QChar old, QChar now)
{
    const QString text = body.text(0, body.length() - 1);
    for (int at = text.indexOf(old); at >= 0; at = text.indexOf(old, at + 1))
        if (const HRESULT code = body.replace(at, 1, now); failed(code))
            return code;
    return S_OK;
}

QString shapeTextPartId(Shape* shape)
{
    return shape ? shape->tags().value(TagKey::unitTextPartId) : QString();
}

} // namespace BEAUTIFYDOCUMENT
