/*
 * Settles what surrounds a slide's body: footers, fixed words, running lines, logos, and at the
 * end leftovers and tags. roomForMarks gathers the boxes already taken, footers included, so
 * placeFooters has to come first. placeLines and placeLogos then share that LogoRoom and add what
 * they place, which keeps later marks off earlier ones. removeWhatIsLeft goes by m_written, so it
 * needs the texts written before it. New shapes draw their ids from m_lastId.
 */
#include "service/composing/setting/composer.h"

#include "service/composing/page/ownlook.h"
#include "service/composing/setting/objects.h"
#include "service/composing/setting/writer.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"

namespace
{

const QString ourTags = "OVO_VQ_";
const QString carouselType = "OVO_VQ_UNIT_FLASH_PICTURE_TYPE";

} // namespace

// They take the places and the look that the new layout has for them.
void Composer::placeFooters()
{
    const std::vector<pugi::xml_node> models =
        shapesIn(m_slide.root(m_slide.layout()).child("p:cSld").child("p:spTree"));
    for (const int position : m_reading.footers) {
        pugi::xml_node shape = m_content.shapes[position].node;
        const auto model = std::find_if(models.begin(), models.end(), [&](const pugi::xml_node& one) {
            return qstrcmp(placeholderOf(one).attribute("type").value(),
                           placeholderOf(shape).attribute("type").value()) == 0;
        });
        if (model == models.end())
            continue;
        set(placeholderOf(shape), "idx", placeholderOf(*model).attribute("idx").value());
        // With the layout's idx and no properties of its own, the placeholder inherits position
        // and form from the layout.
        shape.child("p:spPr").remove_children();
        pugi::xml_node body = textBodyOf(shape);
        body.child("a:bodyPr").remove_attributes();
        body.child("a:lstStyle").remove_children();

        // Ends up as the box beside a picture if one is in the way, because the ground under the
        // letters is judged there.
        QRectF box = boxOf(*model);
        for (const PlannedObject& object : m_plan.objects)
            if (object.box.intersects(box))
                setBox(shape, box = besidePicture(*model, object.box));
        const QString align = descendants(*model, "a:lvl1pPr").front().attribute("algn").value();
        // The letters are taken to fill a fifth of the box: centred in one that starts at 100 and
        // is 200 wide, they span 180 to 220.
        const QRectF letters(box.left() + box.width() * (align == "l"   ? 0
                                                         : align == "r" ? 0.8
                                                                        : 0.4),
                             box.top(), box.width() * 0.2, box.height());
        const QString ink = m_inks.readable("tx2", m_inks.groundOf(letters));
        for (pugi::xml_node paragraph : body.children("a:p")) {
            // Alignment, size, faces and fill set on the slide would override the layout's. A fill
            // is written again just where tx2 can't be read.
            paragraph.remove_child("a:pPr");
            for (const pugi::xml_node run : runsOf(paragraph)) {
                lettersOf(run).remove_attribute("sz");
                for (const char* name : {"a:latin", "a:ea", "a:solidFill"})
                    lettersOf(run).remove_child(name);
                if (ink != "tx2")
                    setFill(lettersOf(run), ink);
            }
        }
    }
}

// They stay where they are, though the strip below them goes with the former look, or its dark ground.
void Composer::keepFixedWordsLegible()
{
    constexpr double mostly = 0.7;
    const bool changesBrightness = m_content.isDark() != m_inks.theme().isDark();
    const QVector<int> going = shapesThatGo(m_content, m_reading, false);
    for (const int shape : m_reading.fixed) {
        const QRectF box = m_content.shapes[shape].seen();
        // A strip counts as lost if shareIn gives more than 0.7 for it; with 0.5 the words stay
        // untouched unless the brightness changes.
        const bool losesStrip = std::any_of(going.begin(), going.end(), [&](int other) {
            return shareIn(box, m_content.shapes[other].bounds()) > mostly;
        });
        if (m_content.hasWords(shape) && (changesBrightness || losesStrip))
            keepLegible(m_slide, m_content, objectOf(m_content, {shape}), m_former, m_inks, m_inks.groundOf(box));
    }
}

// The row of footers, drawn together into the part of the slide that a picture leaves free.
QRectF Composer::besidePicture(const pugi::xml_node& model, const QRectF& picture) const
{
    const QRectF page({}, m_content.size);
    // The picture blocks its whole column from top to bottom. If the left half of a page 960 wide
    // stays free, a footer at 660 with a width of 216 comes to 330 and is 108 wide.
    const QRectF free = clearOf(page, {picture.left(), 0, picture.width(), page.height()});
    return transformBetween(page, free).mapRect(boxOf(model));
}

LogoRoom Composer::roomForMarks() const
{
    LogoRoom room{m_reading.isCover(), m_plan.scale, {}};
    for (const PlannedText& text : m_plan.texts) {
        room.taken += text.place.box;
        // Letters at the top of a cover's box leave the rest free: a box 200 high with 80 of text
        // takes 80. The smaller height counts, so overlong text claims no more than its box.
        if (room.isCover && text.place.anchor == "t")
            room.taken.last().setHeight(std::min(text.place.box.height(), text.height));
    }
    for (const PlannedObject& object : m_plan.objects)
        room.taken += object.box;
    for (const int shape : m_reading.fixed)
        room.taken += m_content.shapes[shape].seen();
    // Empty footers show nothing, so they take no room. The box comes through Inheritance because
    // placeFooters may have left the shape without one.
    for (const int shape : m_reading.footers)
        if (m_content.shapes[shape].hasText())
            room.taken += Inheritance(m_slide, m_content.shapes[shape].node).box();
    return room;
}

// In the row of the new layout's footers; on a cover, where they stood above its title, above the new one.
void Composer::placeLines(const QVector<RunningLine>& lines, LogoRoom& room)
{
    constexpr double ofFooters = 10, leastOnCover = 12, mostOnCover = 16, air = 4; // points
    const std::vector<pugi::xml_node> models =
        shapesIn(m_slide.root(m_slide.layout()).child("p:cSld").child("p:spTree"));
    const auto modelOf = [&](const char* type) {
        const auto model = std::find_if(models.begin(), models.end(), [&](const pugi::xml_node& one) {
            return qstrcmp(placeholderOf(one).attribute("type").value(), type) == 0;
        });
        return model == models.end() ? pugi::xml_node() : *model;
    };
    const pugi::xml_node footer = modelOf("ftr"), first = modelOf("dt");
    // Without both placeholders there is neither a row to stand in nor a margin, so no line is
    // written.
    if (!footer || !first)
        return;
    const auto title = std::find_if(m_plan.texts.begin(), m_plan.texts.end(),
                                    [](const PlannedText& text) { return text.place.role == "title"; });
    const double width = m_content.size.width(), margin = boxOf(first).left();
    const double left = room.isCover && title != m_plan.texts.end() ? title->place.box.left() : margin;
    Measure measure;
    for (const RunningLine& line : lines) {
        // On a cover, with both scales at 1, 20 points become 16 and 10 become 12; elsewhere the
        // line's own size is ignored.
        const double size =
            (room.isCover ? std::clamp(line.size / m_content.scale(), leastOnCover, mostOnCover) : ofFooters) *
            m_plan.scale;
        const Face face{m_inks.theme().face("+mn-lt"), m_inks.theme().face("+mn-ea")};
        QRectF box({}, QSizeF(measure.of(line.text, face).width() * size * 1.1, size * 1.5));
        const double foot = boxOf(footer).center().y();
        // Only the height matters here, as moveLeft sets the other axis below. On a page 540 high,
        // a foot at 510 puts a line from the top at 30.
        box.moveCenter({0, room.isCover && line.isAtTop ? m_content.size.height() - foot : foot});
        const double middle = (width - box.width()) / 2;
        const bool isCentred = room.isCover && title != m_plan.texts.end() && title->place.align == "ctr";
        // The first of the three spots with even ground and nothing within the air around it wins.
        // If none is free, the line is left out.
        for (const double x : {isCentred ? middle : left, middle, width - margin - box.width()}) {
            box.moveLeft(x);
            const QRectF around = grown(box, air * m_plan.scale);
            if (!m_inks.isEven(around) || std::any_of(room.taken.begin(), room.taken.end(),
                                                      [&](const QRectF& taken) { return taken.intersects(around); }))
                continue;
            const QString ink = m_inks.readable("tx2", m_inks.groundOf(box));
            const pugi::xml_node shape =
                appendTextBox(tree(), ++m_lastId, "Footer", box, {size, ink, "l", "ctr"}, line.text);
            pugi::xml_node mark = shape.child("p:nvSpPr").child("p:nvPr").append_child("p:ph");
            set(mark, "type", "ftr");
            set(mark, "idx", placeholderOf(footer).attribute("idx").value());
            room.taken += box;
            break;
        }
    }
}

void Composer::placeLogos(const QVector<Logo>& logos, LogoRoom& room)
{
    for (const Logo& logo : logos) {
        const pugi::xml_node picture = addLogo(m_slide, logo, room, m_inks, m_former);
        if (!picture)
            continue;
        set(identityOf(picture), "id", ++m_lastId);
        m_slide.setTags(applicationPart(picture), {{"OVO_VQ_UNIT_TYPE", "j"}});
        room.taken += boxOf(picture);
    }
}

void Composer::removeWhatIsLeft()
{
    // This also takes the copies that held places for objects, since m_written lists those of
    // texts.
    for (const Place& place : m_work.design.places)
        if (!m_written.contains(place.shape))
            tree().remove_child(m_copies.value(place.shape));
    for (const int shape : shapesThatGo(m_content, m_reading, m_isOwn))
        tree().remove_child(m_content.shapes[shape].node);
    for (const pugi::xml_node& shape : m_texts)
        Writer::addPlainForm(shape);
    // Has to follow the removals: it compares with the ids that are still in the tree.
    cutLooseTies();
}

// Connectors whose shapes are gone end where they are.
void Composer::cutLooseTies()
{
    QSet<int> present;
    for (const pugi::xml_node identity : descendants(tree(), "p:cNvPr"))
        present.insert(identity.attribute("id").as_int());
    for (const char* end : {"a:stCxn", "a:endCxn"})
        for (pugi::xml_node tie : descendants(tree(), end))
            if (!present.contains(tie.attribute("id").as_int()))
                tie.parent().remove_child(tie);
}

void Composer::markSlide()
{
    const pugi::xml_node page = tree().parent();
    const QMap<QString, QString> design = m_work.designFile.tags(m_work.designFile.shapeTree().parent());
    QMap<QString, QString> tags = m_slide.tags(page);
    // In the deck's own look the slide's other tags stay, and the type alone is taken over,
    // besides the carousel's where objects take turns.
    if (m_isOwn)
        tags["OVO_VQ_SLIDE_TYPE"] = design["OVO_VQ_SLIDE_TYPE"];
    if (!m_turns.isEmpty())
        tags[carouselType] = design[carouselType];
    m_slide.setTags(page, m_isOwn ? tags : withTagsOf(tags, design));
}

QMap<QString, QString> Composer::withTagsOf(QMap<QString, QString> tags, const QMap<QString, QString>& design)
{
    // erase returns the next tag, so the loop must not step on by itself. Tags without our prefix
    // survive, unless the design has the same key.
    for (auto tag = tags.begin(); tag != tags.end();)
        tag = tag.key().startsWith(ourTags) ? tags.erase(tag) : std::next(tag);
    tags.insert(design);
    return tags;
}
