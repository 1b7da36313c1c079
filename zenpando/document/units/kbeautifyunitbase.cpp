/*
 * Answers questions about a unit from its tags and remembers the answers. The texts in m_known are
 * filled when first asked for; later changes of the tags don't reach them, nor do the setters
 * reach the tags. Flags, the raw full id, the diagram's unique id and tagValue() are read from the
 * tags each time. A unit with a shape works on the shape's tags, one without on a container of its
 * own, and the getters treat both alike.
 */
#include "zenpando/document/units/kbeautifyunitbase.h"

#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/prompt_texts.h"

#include "host/document/shape.h"
#include "host/text/textbody.h"

#include <QStringList>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr QChar idSeparator{u'*'};

// One for each part of the type.
QString defaultUnitIndex(const QString& type)
{
    // "l_h_t" has two underscores and gives "1_1_1"; "a" gives "1".
    return QLatin1Char('1') + QStringLiteral("_1").repeated(type.count(QLatin1Char('_')));
}

} // namespace

KBeautifyUnitBase::KBeautifyUnitBase(Shape* shape, UnitIdentity&& identity)
    : m_shape(shape)
    , m_known(std::move(identity))
{
    // Only a reference to the shape's tags is kept, so the shape must outlive the unit.
    if (shape)
        m_shapeTags.emplace(shape->tags());
    else
        m_ownTags = std::make_unique<KBeautifyTagsContainer>();
}

KBeautifyUnitBase::~KBeautifyUnitBase() = default;

QString KBeautifyUnitBase::tagValue(const QString& name, const QString& fallback) const
{
    QString value = tags().value(name);
    if (value.isEmpty())
        return fallback;
    return value;
}

// Null means not asked yet. The fallback is empty but not null, so a missing tag is looked up once
// and then counts as known.
const QString& KBeautifyUnitBase::known(QString& text, const QString& tag) const
{
    static const QString nothing = QLatin1String("");
    if (text.isNull())
        text = tags().value(tag, nothing);
    return text;
}

bool KBeautifyUnitBase::isFlagSet(const QString& tag) const
{
    return tags().value(tag) == QLatin1String("1");
}

const QString& KBeautifyUnitBase::unitType() const
{
    return known(m_known.unitType, TagKey::unitType);
}

void KBeautifyUnitBase::setUnitType(const QString& type)
{
    m_known.unitType = type;
    // Otherwise unitTypeLetter() would go on answering the letter of the old type.
    m_letter.clear();
}

const QString& KBeautifyUnitBase::unitTypeLetter() const
{
    if (m_letter.isEmpty())
        m_letter = lastPathPart(unitType());
    return m_letter;
}

const QString& KBeautifyUnitBase::unitIndex(bool alt) const
{
    if (alt && !m_known.altUnitIndex.isEmpty())
        return m_known.altUnitIndex;
    if (!m_known.unitIndex.isEmpty())
        return m_known.unitIndex;
    // An index that is empty but not null skips the tag and gets the default at once. The default
    // is stored, so a later setUnitType() doesn't change its length.
    if (known(m_known.unitIndex, TagKey::unitIndex).isEmpty())
        m_known.unitIndex = defaultUnitIndex(unitType());
    return m_known.unitIndex;
}

const QString& KBeautifyUnitBase::templateCategory() const
{
    if (known(m_known.templateCategory, TagKey::templateCategory).isEmpty())
        m_known.templateCategory = QStringLiteral("diagram");
    return m_known.templateCategory;
}

const QString& KBeautifyUnitBase::templateIndex() const
{
    return known(m_known.templateIndex, TagKey::templateIndex);
}

const QString& KBeautifyUnitBase::diagramGroupCode() const
{
    return known(m_known.diagramGroupCode, TagKey::diagramGroupCode);
}

const QString& KBeautifyUnitBase::unitId() const
{
    if (m_known.unitId.isEmpty())
        m_known.unitId = findUnitId();
    return m_known.unitId;
}

QString KBeautifyUnitBase::findUnitId() const
{
    // "12*l_h_t*1_2_1" gives "12"; a text without '*' is taken whole.
    return tags().value(TagKey::unitId).section(idSeparator, 0, 0);
}

const QString& KBeautifyUnitBase::layerLevel() const
{
    if (known(m_known.layerLevel, TagKey::unitLayerLevel).isEmpty())
        m_known.layerLevel = QStringLiteral("1");
    return m_known.layerLevel;
}

const QString& KBeautifyUnitBase::unitSubType() const
{
    return known(m_known.unitSubType, TagKey::unitSubType);
}

const QString& KBeautifyUnitBase::diagramSubType() const
{
    return known(m_known.diagramSubType, TagKey::diagramSubType);
}

const QString& KBeautifyUnitBase::diagramModelType() const
{
    return known(m_known.diagramModelType, TagKey::diagramModelType);
}

const QString& KBeautifyUnitBase::ownTagVersion() const
{
    return known(m_known.tagVersion, TagKey::tagVersion);
}

int KBeautifyUnitBase::diagramUniqueId() const
{
    const QString id = tags().value(TagKey::diagramUniqueId);
    return id.isEmpty() ? -1 : id.toInt();
}

QString KBeautifyUnitBase::parentLayerLevel() const
{
    const QString& level = layerLevel();
    // "1*2" gives "1". For a level without '*' lastIndexOf() is -1, and left(-1) would answer the
    // whole text instead of none.
    return level.left(std::max(0, level.lastIndexOf(idSeparator)));
}

QString KBeautifyUnitBase::fullUnitId(bool raw) const
{
    return raw ? tags().value(TagKey::unitId) : QStringList{unitId(), unitType(), unitIndex()}.join(idSeparator);
}

QString KBeautifyUnitBase::parentFullUnitId(bool raw) const
{
    // "12*l_h_t*1_2_1" becomes "12*l_h*1_2". A raw tag that hasn't exactly three parts gives an
    // empty answer.
    const QStringList parts = fullUnitId(raw).split(idSeparator);
    if (parts.size() != 3 || !parts[1].contains(QLatin1Char('_')))
        return {};
    return QStringList{parts[0], parentPath(parts[1]), parentPath(parts[2])}.join(idSeparator);
}

QString KBeautifyUnitBase::presetText() const
{
    return shapePresetText(m_shape);
}

bool KBeautifyUnitBase::isPresetTextUnchanged() const
{
    const text::TextBody* body = getShapeTextBody(getDrawingShape(m_shape));
    // The last character of the body is left out, and a body with nothing before it answers false
    // even if the preset text is empty too. Differences in spacing don't count.
    return body && body->length() > 1 && body->text(0, body->length() - 1).simplified() == presetText().simplified();
}

bool KBeautifyUnitBase::isCompatibleUnit() const
{
    return isFlagSet(TagKey::unitCompatible);
}

bool KBeautifyUnitBase::isContentsTitleUnit() const
{
    return isFlagSet(TagKey::unitIsContentsTitle);
}

bool KBeautifyUnitBase::isHighlightUnit() const
{
    return isFlagSet(TagKey::unitHighlight);
}

bool KBeautifyUnitBase::isNumVisual() const
{
    return isFlagSet(TagKey::isNumVisual);
}

bool KBeautifyShapeUnit::isBeautifyUnit() const
{
    // Containers count without the flag.
    return tagValue(TagKey::beautifyFlag) == TagKey::beautifyFlagValue || isTypeHOrGraphic();
}

HRESULT KBeautifyShapeUnit::copyTagsFrom(Shape* source, bool familyOnly)
{
    return source ? copyTags(source->tags(), tags(), familyOnly) : E_FAIL;
}
