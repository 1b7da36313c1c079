#include "service/reading/neighbours.h"

#include "likeness/deck_colours.h"
#include "service/package/geometry.h"
#include "service/package/markup.h"
#include "service/package/theme.h"

namespace
{

SeenSlide seenOn(const SlideFile& file, const SlideContent& content)
{
    SeenSlide slide;
    for (int i = 0; i < content.shapes.size(); ++i) {
        const SlideShape& shape = content.shapes[i];
        if (shape.group >= 0)
            continue;
        QStringList texts{shape.text()};
        double letters = shape.size();
        for (const int member : content.membersOf(i)) {
            texts += content.shapes[member].text();
            letters = std::max(letters, content.shapes[member].size());
        }
        const QString picture =
            shape.kind == SlideShape::Kind::Picture
                ? file.targetOf(file.slide(), pictureFill(shape.node).child("a:blip").attribute("r:embed").value())
                : QString();
        slide.push_back({int(shape.kind), int(qHash(shape.placeholder)), shape.box.left(), shape.box.top(),
                         shape.box.width(), shape.box.height(), texts.join(' ').simplified().toStdU16String(), letters,
                         picture.isEmpty() ? 0 : qHash(picture)});
    }
    return slide;
}

SeenColours coloursOn(const SlideFile& file, const SlideContent& content)
{
    const Theme theme(file);
    const QRectF page({}, content.size);
    SeenColours seen;
    const auto add = [&](const QColor& colour, const QRectF& box) {
        if (colour.isValid() && colour.alpha() > 0)
            seen.push_back({colour.rgb() & 0xffffff, shareIn(page, box)});
    };
    for (const SlideShape& shape : content.shapes)
        if (shape.kind == SlideShape::Kind::Text && !shape.isHidden)
            add(theme.fillOf(shape.node), shape.bounds());
    for (const pugi::xml_node shape : shapesIn(file.root(file.layout()).child("p:cSld").child("p:spTree")))
        if (!placeholderOf(shape))
            add(theme.fillOf(shape), boxOf(shape));
    for (const QString& part : {file.slide(), file.layout(), file.master()})
        if (const pugi::xml_node ground = file.root(part).child("p:cSld").child("p:bg")) {
            add(theme.fillIn(ground.child("p:bgPr")), page);
            break;
        }
    return seen;
}

} // namespace

Neighbours::Neighbours(SlideFile deck)
{
    const int count = deck.slides().size();
    QVector<SlideContent> contents;
    std::vector<SeenSlide> seen;
    std::vector<SeenColours> colours;
    for (int i = 0; i < count; ++i) {
        deck.select(i);
        contents += readSlide(deck);
        seen.push_back(seenOn(deck, contents.last()));
        if (i < mostColouredSlides)
            colours.push_back(coloursOn(deck, contents.last()));
    }
    for (const unsigned colour : coloursOfDeck(colours))
        m_colours += QColor(colour);
    m_likes.resize(count);
    for (int i = 0; i < count; ++i) {
        std::vector<const SeenSlide*> around;
        for (int other = std::max(0, i - likenessReach); other < std::min(count, i + likenessReach + 1); ++other)
            if (other != i)
                around.push_back(&seen[other]);
        const std::vector<LikeCount> likes = countLikeShapes(seen[i], around, contents[i].scale());
        size_t next = 0;
        for (const SlideShape& shape : qAsConst(contents[i].shapes))
            if (shape.group < 0)
                m_likes[i].insert(shape.id, likes[next++]);
    }
}

void Neighbours::tell(SlideContent& content) const
{
    content.deckColours = m_colours;
    if (m_likes.size() < 2 || content.index > m_likes.size())
        return;
    const QHash<int, LikeCount>& likes = m_likes[content.index - 1];
    for (SlideShape& shape : content.shapes)
        shape.likes = likes.value(shape.group < 0 ? shape.id : content.shapes[shape.group].id);
}
