/*
 * Gives a unit its place in the tree and answers questions about it from its tags, the recognition
 * in force and its drawing shape. Children stay sorted by the last number of their index, and the
 * methods that walk the tree go down only through units of type H or graphic; apart from the
 * version lookup, any other unit ends the walk. Tree links are plain pointers, so units must
 * outlive the parents' use of them. Picture and shape sizes leave here as whole numbers, scaled
 * from points.
 */
#include "zenpando/document/units/kpandobeautifyunit.h"

#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/recognition/recognition_store.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/shape_format.h"

#include "host/document/placeholder.h"
#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/drawing/abstractshape.h"

#include <QGuiApplication>
#include <QScreen>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr float tenthsOfMillimetrePerPoint = 3.525F; // the factor that services count with

// Reads what follows the last underscore: "2_10" gives 10, and "7" gives 7 because a missing
// underscore is found at -1. A part that is no number gives 0 and so sorts before 1.
int leafNumber(const KPandoBeautifyUnit& unit)
{
    const QString& index = unit.unitIndex();
    return index.midRef(index.lastIndexOf(QLatin1Char('_')) + 1).toInt();
}

int lengthOf(double points)
{
    // The cast cuts the fraction off instead of rounding: 100 points are 352.5 and give 352.
    return int(points * double(tenthsOfMillimetrePerPoint));
}

} // namespace

// The page comes from the shape. Without a shape it stays null, and extInfoShape finds nothing,
// until setPage is called.
KPandoBeautifyUnit::KPandoBeautifyUnit(Shape* shape, UnitIdentity identity)
    : KBeautifyUnitBase(shape, std::move(identity))
    , m_page(shape ? &shape->page() : nullptr)
{
}

KPandoBeautifyUnit::~KPandoBeautifyUnit() = default;

QString KPandoBeautifyUnit::findUnitId() const
{
    return m_page ? QString::number(m_page->id()) : KBeautifyUnitBase::findUnitId();
}

bool KPandoBeautifyUnit::isBeautifyUnit() const
{
    const QString flag = tagValue(TagKey::beautifyFlag);
    // A flag that is set decides alone, for or against. Type and text host are asked only when the
    // tag is empty.
    if (!flag.isEmpty())
        return flag == TagKey::beautifyFlagValue;
    return isTypeHOrGraphic() || hasTextHost() || isUnitTypeHOrGraphic(unitTypePrefix());
}

void KPandoBeautifyUnit::addChild(KPandoBeautifyUnit& child)
{
    // Searches from the back for the place. With children 1, 3 and 4, a new 2 passes 4 and 3 and
    // lands behind 1. Equal numbers keep the order in which they were added, as the comparison is
    // strict. The child's index must be final by now, since nothing sorts again later.
    const int number = leafNumber(child);
    auto behind = m_children.end(); // most come in their order
    while (behind != m_children.begin() && number < leafNumber(**std::prev(behind)))
        --behind;
    m_children.insert(behind, &child);
}

std::vector<KPandoBeautifyUnit*> KPandoBeautifyUnit::childUnits(bool recursive) const
{
    // Starts from a copy of the direct children, so that appending deeper units leaves the tree
    // itself alone. With children A and B, where A holds A1, the result is A, B, A1.
    std::vector<KPandoBeautifyUnit*> units = m_children;
    for (const KPandoBeautifyUnit* child : m_children) {
        if (!recursive || !child->isTypeHOrGraphic())
            continue;
        const std::vector<KPandoBeautifyUnit*> deeper = child->childUnits(true);
        units.insert(units.end(), deeper.begin(), deeper.end());
    }
    return units;
}

KPandoBeautifyUnit* KPandoBeautifyUnit::findChild(const QString& type, const QString& index, bool recursive) const
{
    for (KPandoBeautifyUnit* child : m_children) {
        // A type with more underscores than the one sought is skipped together with all below it:
        // "a_b_c" is passed over in a search for "a_b".
        if (child->unitType().count(QLatin1Char('_')) > type.count(QLatin1Char('_')))
            continue;
        if (child->unitType() == type && child->unitIndex() == index)
            return child;
        if (!recursive || !child->isTypeHOrGraphic())
            continue;
        // The search goes deep first, so a match below an earlier child wins over a later direct
        // child.
        if (KPandoBeautifyUnit* found = child->findChild(type, index, true))
            return found;
    }
    return nullptr;
}

KPandoBeautifyUnit* KPandoBeautifyUnit::firstLeafUnit()
{
    // A unit without children returns itself, so the result is never null but can be a parent that
    // is still empty.
    if (m_children.empty())
        return this;
    KPandoBeautifyUnit* first = m_children.front();
    return first->isTypeHOrGraphic() ? first->firstLeafUnit() : first;
}

std::vector<Shape*> KPandoBeautifyUnit::shapes() const
{
    // Shapes come from the leaves alone; a shape that a parent of type H or graphic may have is
    // not added.
    if (!isTypeHOrGraphic())
        return shape() ? std::vector<Shape*>{shape()} : std::vector<Shape*>();
    std::vector<Shape*> all;
    for (const KPandoBeautifyUnit* child : m_children) {
        const std::vector<Shape*> shapes = child->shapes();
        all.insert(all.end(), shapes.begin(), shapes.end());
    }
    return all;
}

QString KPandoBeautifyUnit::tagVersion() const
{
    QString version = ownTagVersion();
    // The condition ends the loop at the first version found. Each child searches its own children
    // before the next one gets its turn.
    for (auto child = m_children.begin(); version.isEmpty() && child != m_children.end(); ++child)
        version = (*child)->tagVersion();
    return version;
}

QString KPandoBeautifyUnit::relateUnitId() const
{
    return tagValue(TagKey::unitRelateUnitId);
}

QString KPandoBeautifyUnit::deductionPreorderId() const
{
    return tagValue(TagKey::deductionPreorderId);
}

QString KPandoBeautifyUnit::deductionPostorderId() const
{
    return tagValue(TagKey::deductionPostorderId);
}

bool KPandoBeautifyUnit::isUseSourceFormatApply()
{
    // One leaf speaks for the whole tree: where leaves differ, the first in index order decides. A
    // missing tag counts as off.
    const KPandoBeautifyUnit* leaf = isTypeHOrGraphic() ? firstLeafUnit() : this;
    return leaf->tagValue(TagKey::unitUseSourceFormat) == QLatin1String("1");
}

HRESULT KPandoBeautifyUnit::setUseSourceFormatApply(bool on)
{
    if (!isTypeHOrGraphic())
        return setTag(TagKey::unitUseSourceFormat, on ? QStringLiteral("1") : QStringLiteral("0"));
    // Stops at the first failure and passes its code on; children before it keep the new value. A
    // parent without children writes nothing and reports success.
    for (KPandoBeautifyUnit* child : m_children)
        if (const HRESULT code = child->setUseSourceFormatApply(on); failed(code))
            return code;
    return S_OK;
}

void KPandoBeautifyUnit::setExtInfo(const BeautifyUnitExtInfo& info, ExtInfoState state)
{
    // Both belong together: unitText picks its way of reading by the state and then takes shapes
    // and paragraphs from the info.
    m_extInfo = info;
    m_extInfoState = state;
}

Shape* KPandoBeautifyUnit::extInfoShape(int position) const
{
    // The same position also picks the paragraphs in the info, so the two lists must stay in step.
    if (!m_page || position < 0 || position >= m_extInfo.shapeIds.size())
        return nullptr;
    return m_page->shapes().findById(m_extInfo.shapeIds[position]);
}

QString KPandoBeautifyUnit::queryRecognitionTag(const QString& name) const
{
    return shape() ? currentRecognition().tagValueForShape(unitId().toInt(), shape()->id(), name, true) : QString();
}

QStringList KPandoBeautifyUnit::queryRecognitionTags(const QString& name) const
{
    return shape() ? currentRecognition().tagValuesForShape(unitId().toInt(), shape()->id(), name) : QStringList();
}

bool KPandoBeautifyUnit::isInCurrentRecognizedUnit() const
{
    // Without a shape there is no id to look up, so any recognition stored with the unit counts as
    // belonging.
    if (!shape())
        return extInfoState() != ExtInfoState::None;
    return currentRecognition().hasShapeInCurrentUnit(unitId().toInt(), shape()->id());
}

drawing::PictureAtomPtr KPandoBeautifyUnit::fillBlip() const
{
    const drawing::AbstractShape* drawing = getDrawingShape(shape());
    if (!drawing || drawing->isFree())
        return nullptr;
    // A picture shape has its image in picture(), any other shape in its own fill; both come out
    // as a fill and are then read alike.
    const drawing::Fill fill = drawing->isPicture() ? drawing->picture() : drawing->ownFill();
    return fill.hasBlip() ? fill.blip().blipAtom() : nullptr;
}

bool KPandoBeautifyUnit::isPictureFillShape() const
{
    return fillBlip() && !isMediaShape(getDrawingShape(shape()));
}

QSize KPandoBeautifyUnit::pictureSize() const
{
    constexpr double pointsPerInch = 72;
    constexpr double lowestDpi = 96;
    const drawing::PictureAtomPtr picture = fillBlip();
    if (!picture)
        return {1, 1};
    const ovpt::VariantImage& image = picture->image();
    double dpiX = image.originalDpiX();
    double dpiY = image.originalDpiY();
    // One resolution below 96, be it 0, replaces both, so that width and height are still measured
    // alike. The screen's values step in, or 96 without a screen.
    if (dpiX < lowestDpi || dpiY < lowestDpi) {
        const QScreen* screen = QGuiApplication::primaryScreen();
        dpiX = screen ? screen->logicalDotsPerInchX() : lowestDpi;
        dpiY = screen ? screen->logicalDotsPerInchY() : lowestDpi;
    }
    // Pixels by dots per inch give inches, then points, then the scaled length: 192 pixels at 96
    // are 2 inches, 144 points, and end as 507.
    return {lengthOf(image.orgWidth() / dpiX * pointsPerInch), lengthOf(image.orgHeight() / dpiY * pointsPerInch)};
}

int KPandoBeautifyUnit::shapeWidth() const
{
    return shape() ? lengthOf(shape()->width()) : 1;
}

int KPandoBeautifyUnit::shapeHeight() const
{
    return shape() ? lengthOf(shape()->height()) : 1;
}

bool KPandoBeautifyUnit::isTableShape() const
{
    return isTableModel(getDrawingShape(shape()));
}

bool KPandoBeautifyUnit::isTextLikeUnit() const
{
    return isUnitTypeDOrJ() || isUnitTypeAlpha() || isUnitTypeBeta() || isUnitTypeEta();
}

bool KPandoBeautifyUnit::isBodyPlaceholder() const
{
    // The shape is tested first, so a unit without one gives false and no placeholder kind is
    // read.
    return shape() && PlaceholderKind(shape()->placeholderKind()) == PlaceholderKind::Body;
}

bool KPandoBeautifyUnit::isHostValueInRange() const
{
    return shape() && placeholder::isHeaderOrFooter(PlaceholderKind(shape()->placeholderKind()));
}
