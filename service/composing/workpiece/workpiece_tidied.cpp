#include "service/composing/workpiece/workpiece.h"

#include "service/composing/changes/gain.h"
#include "service/composing/page/ownlook.h"
#include "service/composing/tidying/tidying.h"
#include "service/composing/workpiece/body_facts.h"
#include "service/matching/rearrangements.h"
#include "service/package/geometry.h"

#include <QCryptographicHash>
#include <QJsonDocument>

namespace
{

using Kind = SlideShape::Kind;

// More of it than before, without clear edges.
bool runsOffPage(const SlideContent& former, const SlideContent& now)
{
    constexpr double hardly = 0.01; // of a picture
    const QRectF page({}, now.size);
    QHash<int, double> before; // by shape id
    for (const SlideShape& shape : former.shapes)
        before[shape.id] = shareIn(shape.box, page);
    return std::any_of(now.shapes.begin(), now.shapes.end(), [&](const SlideShape& shape) {
        return shape.kind == Kind::Picture && before.contains(shape.id) &&
               shareIn(shape.box, page) < before[shape.id] - hardly;
    });
}

} // namespace

std::optional<double> Workpiece::gainOfTidying() const
{
    QCryptographicHash key(QCryptographicHash::Md5);
    key.addData(m_file->bytes(m_file->slide()));
    key.addData(QJsonDocument(m_order.description).toJson(QJsonDocument::Compact) + m_order.kind.toUtf8());
    for (const QImage& picture : {m_bare.picture, m_users.picture})
        key.addData(reinterpret_cast<const char*>(picture.constBits()), int(picture.sizeInBytes()));
    if (const std::optional<double>* known = m_findings.gains[key.result()])
        return *known;
    const std::optional<double> gain = findGainOfTidying();
    m_findings.gains.insert(key.result(), new std::optional(gain));
    return gain;
}

std::optional<double> Workpiece::findGainOfTidying() const
{
    const auto design = std::find_if(m_designs.all().begin(), m_designs.all().end(), [&](const Design& one) {
        return one.own && one.tidies() && !one.rearranges && one.screen == m_design->screen;
    });
    std::optional<SlideFile> file = SlideFile::open(m_file->save());
    SlideOrder order = m_order;
    order.design = design == m_designs.all().end() ? nullptr : &*design;
    Workpiece other(m_designs, m_findings, order);
    if (!file || !order.design || !other.read(*file) || !other.tidies())
        return {};
    other.setBareSlide(m_bare);
    other.setUsers(m_users);
    Heights heights;
    if (other.compose(heights).outcome != Outcome::Done)
        return {};
    return gainOf(m_content, readSlide(*file));
}

Outcome Workpiece::tidyDrawing(const Reading& drawing, Heights& heights)
{
    m_former = withDrawnParts(m_content);
    if (m_relations.isEmpty())
        m_relations = Relations({m_former, m_users}, Theme(*m_file), headline());
    const Rearrangement* rearrangement = rearrangementOf(*m_design);
    const bool isLoud = rearrangement && rearrangement->isLoud;
    const bool hasRival = // else other designs come before it
        rearrangement && !m_order.isWanted && (m_reading.items.isEmpty() || hasPictures(m_content, m_reading));
    const std::optional<double> other = hasRival ? gainOfTidying() : std::nullopt;
    const double caution = m_users.picture.isNull() ? keepsLetters : m_caution; // nobody knows where they stand
    Inks inks(Theme(*m_file), m_content.size, m_bare.picture);
    inks.takeColoursOf(m_content);
    suitTablesToPage(inks);
    m_needsLines = m_enlargesPicture = false;
    const std::optional<Heights> tidied = tidy(*m_file, {m_content,
                                                         drawing,
                                                         m_users,
                                                         inks,
                                                         m_bare.picture,
                                                         m_marks,
                                                         roomForBody(*m_file, m_content, drawing, m_bare),
                                                         areaForBody(*m_file, m_content, drawing, m_bare),
                                                         [this](const SlideShape& shape) { return subjectOf(shape); },
                                                         [this](const SlideShape& shape) { return mayCrop(shape); },
                                                         caution,
                                                         m_cautions,
                                                         m_harmed,
                                                         m_unlike,
                                                         m_largest,
                                                         m_keepsGround || m_keepsPaper,
                                                         m_keepsPaper,
                                                         m_design->rearranges ? m_design->arrangement : QString(),
                                                         m_lines ? &*m_lines : nullptr,
                                                         &m_needsLines,
                                                         m_changesTitle,
                                                         installed(faceOfTables(m_content, drawing)),
                                                         m_staysPut,
                                                         m_keepsPicture,
                                                         &m_enlargesPicture});
    if (!tidied)
        return {Outcome::Refused,
                m_design->rearranges ? "it gains nothing by this arrangement" : "it would be what the user has"};
    const SlideContent now = readSlide(*m_file);
    const double gain = isLoud || hasRival ? gainOf(m_content, now) : 0;
    if (isLoud && gain < 0)
        return {Outcome::Refused, "texts and pictures would lose beside a panel"};
    if (hasRival && gain + rearrangement->worth < other.value_or(-1))
        return {Outcome::Refused, "texts and pictures gain more where they stand"};
    heights = *tidied;
    m_tidied = withDrawnParts(now);
    if (runsOffPage(m_former, m_tidied))
        return {Outcome::Refused, "a picture would run off the page"};
    return {Outcome::Done, {}};
}
