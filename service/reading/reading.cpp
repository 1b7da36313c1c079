/*
 * Derives variants of a reading, which sorts a slide's shapes into items, objects, body and other
 * lists, and moves a reading from one content to another. Shapes are held as indexes into the
 * content's shapes, so a reading only makes sense together with its own content until carryOver
 * rewrites the indexes. The variants take the reading by value and return the changed copy, and
 * those that return an optional give nothing where the change can't be made. New objects come from
 * objectOf, which works out the box from the shapes.
 */
#include "service/reading/reading.h"

#include "service/package/geometry.h"
#include "service/reading/parts/figures.h"
#include "service/reading/texts/points.h"
#include "service/reading/texts/ticks.h"

#include <QSet>

namespace
{

using Kind = SlideShape::Kind;

// Groups have no mark of their own in an upload: they are known by their members.
QVector<int> counterparts(const SlideContent& from, const SlideContent& to)
{
    // The result has one entry per shape of the first content: the index of its match in the
    // second, or -1. If an id occurs twice in the second content, the later shape wins.
    QHash<int, int> byId;
    for (int i = 0; i < to.shapes.size(); ++i)
        if (to.shapes[i].kind != Kind::Group)
            byId.insert(to.shapes[i].id, i);
    QVector<int> found(from.shapes.size(), -1);
    for (int i = 0; i < from.shapes.size(); ++i) {
        const SlideShape& shape = from.shapes[i];
        if (shape.kind != Kind::Group) {
            found[i] = byId.value(shape.id, -1);
            // A member found by its id brings its group along, even where the boxes of the two
            // groups differ.
            if (shape.group >= 0 && found[i] >= 0)
                found[shape.group] = to.shapes[found[i]].group;
            continue;
        }
        // Each box must hold the other with a little slack. The inner one is grown as well because
        // QRectF::contains is false for a box without width or height, such as that of a group of
        // one level line.
        for (int other = 0; other < to.shapes.size(); ++other) // one of nothing but lines is told without members
            if (to.shapes[other].kind == Kind::Group &&
                grown(to.shapes[other].box, 1).contains(grown(shape.box, 0.1)) &&
                grown(shape.box, 1).contains(grown(to.shapes[other].box, 0.1)))
                found[i] = other;
    }
    return found;
}

bool saysTheSame(const SlideShape& one, const SlideShape& other)
{
    // Only the number of lines and the length of each are compared, because masked letters can't
    // be: "Plan A" matches any line of six characters. A hidden counterpart never matches.
    return !other.isHidden && std::equal(one.lines.begin(), one.lines.end(), other.lines.begin(), other.lines.end(),
                                         [](auto& a, auto& b) { return a.text.size() == b.text.size(); });
}

// Masked, a word of one letter, an arrow or a box to tick looks like a typed bullet.
void takeLetterBack(const SlideContent& content, TextPart& part)
{
    // With the line "a word" and a part at 2 of length 4, the text before it is "a", so the part
    // becomes start 0, length 6. With more than one character before it, the part stays as it is.
    const QString& line = lineOf(content, part).text;
    const QString before = line.left(part.start).trimmed();
    if (before.size() != 1 ||
        (!before.front().isLetter() && !isTick(before) && !QStringLiteral("→⇒➔➜").contains(before)))
        return;
    const int letter = line.indexOf(before);
    part.length += part.start - letter;
    part.start = letter;
}

} // namespace

QString textOf(const SlideContent& content, const TextPart& part)
{
    return lineOf(content, part).text.mid(part.start, part.length);
}

QString jointBetween(const SlideContent& content, const TextPart& before, const TextPart& after)
{
    if (before.shape == after.shape && before.line == after.line && before.start + before.length == after.start)
        return {};
    // Two wide characters that meet measure 4 together and are joined without a space; a wide one
    // beside a Latin one gets a space.
    const bool isEastAsian = widthOf(textOf(content, before).right(1) + textOf(content, after).left(1)) == 4;
    return isEastAsian ? QString() : QStringLiteral(" ");
}

QString textOf(const SlideContent& content, const TextParts& parts)
{
    QString text;
    for (int i = 0; i < parts.size(); ++i)
        text += (i > 0 ? jointBetween(content, parts[i - 1], parts[i]) : QString()) + textOf(content, parts[i]);
    return text;
}

QString textOf(const SlideContent& content, const Passages& passages)
{
    QStringList texts;
    for (const Passage& passage : passages)
        texts += textOf(content, passage.parts);
    return texts.join('\n');
}

SlideShape::Kind kindOf(const SlideContent& content, const SlideObject& object)
{
    // Several shapes, or a lone text or line, count as a group. The object must have at least one
    // shape, since the first is read unchecked.
    const Kind first = content.shapes[object.shapes.first()].kind;
    return object.shapes.size() > 1 || first == Kind::Text || first == Kind::Line ? Kind::Group : first;
}

SlideObject objectOf(const SlideContent& content, QVector<int> shapes)
{
    // Expects indexes of outermost shapes: a member is looked up by its group, so its own index
    // would add nothing to the box. The caption of the result is empty, so callers that replace an
    // object lose the one it had.
    std::sort(shapes.begin(), shapes.end());
    QRectF box;
    for (int i = 0; i < content.shapes.size(); ++i) // members may reach beyond their group
        if (const SlideShape& shape = content.shapes[i]; shapes.contains(shape.group < 0 ? i : shape.group))
            box |= shape.kind == Kind::Line ? grown(shape.bounds(), 0.5) : shape.seen();
    return {shapes, box, {}};
}

QVector<int> spentFormsOfDiagrams(const SlideContent& content, const Reading& reading)
{
    QVector<int> forms;
    std::copy_if(reading.spent.begin(), reading.spent.end(), std::back_inserter(forms), [&](int shape) {
        const SlideShape& one = content.shapes[shape];
        return one.unitType.contains('_') && !one.isAnimationCopy && !reading.body.contains(shape);
    });
    return forms;
}

Reading withBodyAsFigure(const SlideContent& content, Reading reading)
{
    if (reading.isCover() || reading.body.isEmpty())
        return reading;
    const QVector<int> forms = spentFormsOfDiagrams(content, reading);
    // A single object without items is already a figure; only forms still to be added would change
    // it.
    if (forms.isEmpty() && reading.items.isEmpty() && reading.objects.size() == 1)
        return reading;
    reading.body += forms;
    reading.lead.clear();
    reading.items.clear();
    reading.isProse = reading.isNumbered = reading.isOrdered = false;
    reading.objects = {objectOf(content, reading.body)};
    // The body now includes the forms, and what the figure shows must not stay listed as spent.
    for (const int shape : qAsConst(reading.body))
        reading.spent.removeAll(shape);
    return reading;
}

std::optional<Reading> withTextsInFigures(const SlideContent& content, Reading reading)
{
    QHash<int, int> owners; // of outermost shapes: the object that each goes with
    bool isShared = false;
    const auto give = [&](const Passages& passages, int object) {
        for (const Passage& passage : passages)
            for (const TextPart& part : passage.parts) {
                const int group = content.shapes[part.shape].group;
                const int shape = group < 0 ? part.shape : group;
                // The default makes a first sighting agree with itself. If a caption gives shape 4
                // to object 0 and an item without an object also has text in shape 4, the second
                // call finds 0 against -1 and marks it as shared.
                isShared |= owners.value(shape, object) != object;
                owners.insert(shape, object);
            }
    };
    // Captions are emptied here because their shapes become part of the figure.
    for (int i = 0; i < reading.objects.size(); ++i)
        give(std::exchange(reading.objects[i].caption, {}), i);
    for (const SlideItem& item : qAsConst(reading.items))
        give(item.passages() + Passages{{item.number}}, item.object);
    // A shape can't be both in a figure and outside it, or in two figures. Without any owned shape
    // there is nothing to move, which also covers a reading without texts.
    if (isShared || std::all_of(owners.begin(), owners.end(), [](int object) { return object < 0; }))
        return {};
    reading.items.erase(std::remove_if(reading.items.begin(), reading.items.end(),
                                       [](const SlideItem& item) { return item.object >= 0; }),
                        reading.items.end());

    // Positions here are the same as in the reading's objects, so owners can be used as indexes
    // into both.
    QVector<QVector<int>> figures;
    for (const SlideObject& object : qAsConst(reading.objects))
        figures += object.shapes;
    for (auto owner = owners.begin(); owner != owners.end(); ++owner)
        if (*owner >= 0 && !figures[*owner].contains(owner.key()))
            figures[*owner] += owner.key();
    for (int i = 0; i < figures.size(); ++i)
        reading.objects[i] = objectOf(content, figures[i]);

    // Rules and cards around them go along.
    constexpr double nearness = 12;
    // Distances are measured to the boxes as they are before this loop. Otherwise each shape taken
    // in would widen its figure, and the outcome would hang on the order of the body.
    const QVector<SlideObject> bare = reading.objects;
    for (const int shape : qAsConst(reading.body)) {
        const auto gap = [&](const SlideObject& object) {
            return gapBetween(content.shapes[shape].bounds(), object.box);
        };
        const auto nearest =
            std::min_element(bare.begin(), bare.end(), [&](auto& a, auto& b) { return gap(a) < gap(b); });
        // Only shapes still spent are taken, within 12 times the scale of the content: at a scale
        // of 1.5 that is a gap of up to 18.
        if (!reading.spent.contains(shape) || gap(*nearest) > nearness * content.scale())
            continue;
        SlideObject& object = reading.objects[int(nearest - bare.begin())];
        object = objectOf(content, object.shapes + QVector<int>{shape});
        reading.spent.removeOne(shape);
    }
    return reading;
}

Reading withOnlyPoints(const SlideContent& content, Reading reading)
{
    for (const SlideObject& object : qAsConst(reading.objects)) {
        reading.fixed += object.shapes;
        if (!object.caption.isEmpty())
            reading.fixed += object.caption.first().parts.first().shape;
    }
    reading.objects.clear();
    // The objects are gone, so an index kept here would point at nothing.
    for (SlideItem& item : reading.items)
        item.object = -1;
    if (reading.items.size() == 1)
        reading.items = sentencesOf(content, reading.items.first());
    reading.isProse = false;
    return reading;
}

Reading withPicturesApart(const SlideContent& content, Reading reading, bool keepsTexts)
{
    QVector<SlideObject> apart;
    QVector<int> others = reading.body;
    for (const SlideObject& object : qAsConst(reading.objects)) {
        const bool arePictures = std::all_of(object.shapes.begin(), object.shapes.end(),
                                             [&](int shape) { return content.shapes[shape].kind == Kind::Picture; });
        // One object that isn't made of pictures alone is enough to keep the texts in place,
        // whatever the caller asked for.
        keepsTexts |= !arePictures;
        for (const int shape : arePictures ? object.shapes : QVector<int>()) {
            apart += objectOf(content, {shape});
            others.removeAll(shape);
        }
    }
    reading.objects = apart;
    if (!keepsTexts)
        return reading;
    // All of the body but the split pictures stays as fixed shapes, so it leaves the spent ones,
    // and the items made from its texts are dropped.
    for (const int shape : qAsConst(others))
        reading.spent.removeAll(shape);
    reading.fixed += others;
    reading.lead.clear();
    reading.items.clear();
    return reading;
}

Reading withStrewnPicturesApart(const SlideContent& content, Reading reading)
{
    constexpr double mostHidden = 0.4;
    const auto areStrewn = [&](const SlideObject& object) {
        return object.caption.isEmpty() && std::all_of(object.shapes.begin(), object.shapes.end(), [&](int one) {
                   const QRectF box = content.shapes[one].bounds();
                   return content.shapes[one].kind == Kind::Picture &&
                          std::all_of(object.shapes.begin(), object.shapes.end(), [&](int other) {
                              // Every pair is tested both ways round, so a small picture lying on
                              // a large one counts as hidden even though the large one is barely
                              // covered.
                              return other == one || shareIn(box, content.shapes[other].bounds()) < mostHidden;
                          });
               });
    };
    // Splitting shifts the positions that items refer to: if the first of two objects becomes
    // three pictures, the second moves from 1 to 3.
    if (std::any_of(reading.items.begin(), reading.items.end(), [](const SlideItem& item) { return item.object >= 0; }))
        return reading;
    QVector<SlideObject> apart;
    for (SlideObject& object : reading.objects) {
        if (!areStrewn(object)) {
            apart += object;
            continue;
        }
        // The order of the shapes becomes the order of the new objects, so it has to be settled
        // before the split.
        sortAsRead(content, object.shapes);
        for (const int shape : qAsConst(object.shapes))
            apart += objectOf(content, {shape});
    }
    reading.objects = apart;
    return reading;
}

void markFilms(SlideContent& uploaded, const SlideContent& told)
{
    const QVector<int> found = counterparts(told, uploaded);
    for (int i = 0; i < told.shapes.size(); ++i)
        if (told.shapes[i].isFilm && found[i] >= 0) {
            uploaded.shapes[found[i]].kind = Kind::Media;
            uploaded.shapes[found[i]].isFilm = true;
        }
}

std::optional<Reading> carryOver(Reading reading, const SlideContent& from, const SlideContent& to)
{
    const QVector<int> found = counterparts(from, to);
    bool fits = true;
    const auto move = [&](int& shape) {
        // Once something fails, the check on fits keeps an index of -1 from being looked up. Each
        // index may be moved only once, as afterwards it belongs to the other content.
        fits = fits && found[shape] >= 0 && saysTheSame(from.shapes[shape], to.shapes[found[shape]]);
        shape = found[shape];
    };
    QSet<std::pair<int, int>> begun; // lines whose first letter has a place
    // This pass must finish before the next one, which needs the new indexes and the full set of
    // begun lines. A letter that another part already holds, such as an item's number, would
    // otherwise be taken twice.
    reading.forEachText([&](TextParts& parts) {
        for (TextPart& part : parts) {
            move(part.shape);
            if (part.start == 0)
                begun.insert({part.shape, part.line});
        }
    });
    reading.forEachText([&](TextParts& parts) {
        if (fits && !parts.isEmpty() && !begun.contains({parts.first().shape, parts.first().line}))
            takeLetterBack(to, parts.first());
    });
    for (SlideItem& item : reading.items)
        for (Passages* passages : {&item.heading, &item.detail})
            for (Passage& passage : *passages)
                if (fits && isTick(textOf(to, passage.parts).left(1)))
                    passage.mark = Mark::None; // that is it
    for (QVector<int>* shapes :
         {&reading.body, &reading.head, &reading.spent, &reading.fixed, &reading.grounds, &reading.footers})
        for (int& shape : *shapes) {
            // Head and spent shapes must also agree in their line lengths; for the other lists a
            // counterpart is enough.
            if (shapes == &reading.head || shapes == &reading.spent)
                move(shape);
            else if ((shape = found[shape]) < 0) // what it says doesn't matter
                fits = false;
        }
    for (SlideObject& object : reading.objects)
        for (int& shape : object.shapes)
            fits &= (shape = found[shape]) >= 0;
    // Indexes may be -1 from here back, so a reading that doesn't fit is dropped whole.
    if (!fits)
        return {};

    // Descriptions leave out some shapes, and the lines in groups. Nothing of that may go with a group that is spent.
    for (int i = 0; i < to.shapes.size(); ++i) {
        const SlideShape& shape = to.shapes[i];
        if (found.contains(i))
            continue;
        // Spent already holds indexes of the new content, so it can be compared with the group
        // here. An unmatched shape outside groups always ends the attempt; an unmatched text in a
        // group does so only if the group is spent, and a line in a group never does.
        if (shape.group < 0 || (reading.spent.contains(shape.group) && shape.kind != Kind::Line))
            return {};
    }
    return reading;
}
