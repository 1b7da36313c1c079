#include "service/reading/neighbours.h"

#include "service/package/markup.h"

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

} // namespace

Neighbours::Neighbours(SlideFile deck)
{
    const int count = deck.slides().size();
    QVector<SlideContent> contents;
    std::vector<SeenSlide> seen;
    for (int i = 0; i < count; ++i) {
        deck.select(i);
        contents += readSlide(deck);
        seen.push_back(seenOn(deck, contents.last()));
    }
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
    if (m_likes.size() < 2 || content.index > m_likes.size())
        return;
    const QHash<int, LikeCount>& likes = m_likes[content.index - 1];
    for (SlideShape& shape : content.shapes)
        shape.likes = likes.value(shape.group < 0 ? shape.id : content.shapes[shape.group].id);
}
