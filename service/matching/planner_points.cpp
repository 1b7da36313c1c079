/*
 * Sets a slide's text into the places of a design and weighs the outcome, either as one passage,
 * in one or two columns, or item by item. Both ways pick places first, let m_fitter find the
 * sizes, and return false where the design won't do. What they accept goes to m_plan.texts, and
 * m_plan.merit rises or falls with it. The order counts, since the judging methods read sizes and
 * heights that exist only after fitting. Headings are fitted before the texts, whose letters they
 * limit.
 */
#include "service/matching/planner.h"

#include "service/matching/fitting/rows.h"
#include "service/matching/suiting.h"
#include "service/package/geometry.h"

namespace
{

constexpr double twoColumnsFrom = 560; // points, on a slide of the usual size

} // namespace

bool Planner::planPassage()
{
    constexpr double clearlyLarger = 1.2;
    const Place* place = m_design.place(m_design.holds);
    const int count = m_reading.items.size();
    const Paragraphs lead = m_design.holds == "statement" ? Paragraphs() : plainParagraphs(m_reading.lead);
    PlannedText text{place ? placed(*place) : Place(),
                     lead + listParagraphs(m_content, m_reading, 0, count, !m_stage.isOwn())};
    if (!place || text.paragraphs.isEmpty())
        return place;
    // A box 400 high becomes 352. This has to come before fitting, which goes by the box.
    if (m_stage.isOwn() && !m_design.objects) // large letters don't crowd the page
        text.place.box.setHeight(text.place.box.height() * 0.88);
    QVector<PlannedText> texts;
    if (m_fitter.fit({&text}))
        texts = {text};
    // Tried even when one column fits. Against one column at 18, two are taken from 20 on, or from
    // 18 on where the lines are short.
    if (const QVector<PlannedText> two = inTwoColumns(text, lead); !two.isEmpty())
        if (texts.isEmpty() || two.first().size >= text.size + 2 ||
            (two.first().size >= text.size && hasShortLines(text)))
            texts = two;
    // Letters the user had at 20 have to reach 24 here, unless two paragraphs or more get new
    // headings.
    if (texts.isEmpty() || (m_stage.isOwn() && !m_design.objects && !gains(texts, clearlyLarger)))
        return false;
    m_plan.texts += texts;

    judgeLetters(texts.first().size);
    judgeLengths(widthOf(textOf(m_content, allPassages())));
    // The first column stands for both. A text that fills 0.3 of its box loses 0.25, and from 0.55
    // on nothing is lost.
    const double filled = texts.first().height / texts.first().place.box.height();
    if (!m_design.objects && m_design.holds != "statement")
        m_plan.merit -= std::max(0.0, 0.55 - filled);
    if (m_design.arrangement == "open" && m_design.holds == "list" && texts.size() == 1)
        m_plan.merit -= 0.1; // much as the user has it
    if (m_design.holds == "list" && !m_design.objects)
        m_plan.merit -= 0.25;
    return true;
}

// In the deck's own look nothing but the text changes: its letters are clearly larger, or its points get headings.
bool Planner::gains(const QVector<PlannedText>& texts, double larger) const
{
    // Counts bold beginnings that the user's lines didn't have. Without two of them the first
    // text's size decides, so the texts must be fitted and not empty.
    int headings = 0;
    for (const PlannedText& text : texts)
        for (const PlannedParagraph& paragraph : text.paragraphs)
            headings += paragraph.boldParts > 0 && !lineOf(m_content, paragraph.parts.first()).bold;
    return headings > 1 || texts.first().size >= larger * m_fitter.usersFor(texts.first());
}

Passages Planner::allPassages() const
{
    Passages all;
    for (const SlideItem& item : m_reading.items)
        all += item.passages();
    return all;
}

bool Planner::areAllBold() const
{
    const Passages all = allPassages();
    return std::all_of(all.begin(), all.end(), [&](const Passage& passage) {
        return std::all_of(passage.parts.begin(), passage.parts.end(),
                           [&](const TextPart& part) { return lineOf(m_content, part).bold; });
    });
}

bool Planner::hasShortLines(const PlannedText& text) const
{
    // A letter is taken to be half as wide as its size: 30 letters at 20 make 300, which is short
    // in a box more than 500 wide.
    return text.paragraphs.size() > 6 && std::all_of(text.paragraphs.begin(), text.paragraphs.end(), [&](auto& one) {
               return widthOf(textOf(m_content, one.parts)) * one.size * 0.5 < text.place.box.width() * 0.6;
           });
}

// Divided between two items, as evenly as can be.
QVector<PlannedText> Planner::inTwoColumns(const PlannedText& whole, const Paragraphs& lead)
{
    // An empty result leaves the caller with its single column, if that fitted.
    const int count = m_reading.items.size();
    const QRectF box = whole.place.box;
    if (count < 2 || box.width() < twoColumnsFrom * m_scale || m_content.isUpright() || m_reading.isProse ||
        (!lead.isEmpty() && m_design.objects)) // points in the second column would be parted from it
        return {};
    PlannedText first = whole;
    first.place.box.setWidth((box.width() - 2.5 * gap * m_scale) / 2);
    PlannedText second = first;
    second.place.box.moveRight(box.right());
    second.place.shape = 0;
    second.place.index = "6";
    // The first items have to stand where reading starts, so the boxes change places and the texts
    // don't.
    if (readsFromRight())
        std::swap(first.place.box, second.place.box);
    int best = 0; // none yet
    double lowest = 1e9;
    const auto divide = [&](int at) {
        first.paragraphs = lead + listParagraphs(m_content, m_reading, 0, at, !m_stage.isOwn());
        second.paragraphs = listParagraphs(m_content, m_reading, at, count - at, !m_stage.isOwn());
    };
    // A bold line before one that isn't bold is taken for its heading, and must not end the first
    // column.
    const auto leads = [&](int item) { // to the next one
        const auto lineAt = [&](int i) {
            return lineOf(m_content, m_reading.items[i].passages().first().parts.first());
        };
        return lineAt(item).bold && !lineAt(item + 1).bold;
    };
    // Both columns keep at least one item: 20 items are divided after 6 to 14, 3 items after 1 or
    // 2. Starting at 1 leaves 0 free to mean none.
    for (int at = std::max(1, count / 2 - 4); at < std::min(count, count / 2 + 5); ++at) {
        if (leads(at - 1))
            continue;
        divide(at);
        // Both get the same size, or their heights couldn't be compared. The final size comes from
        // the fit below.
        m_fitter.set(first, goodLetters * m_scale);
        m_fitter.set(second, goodLetters * m_scale);
        // The 1 added to the second column favours a longer first one. Five items, each 30 high,
        // give 91 when divided after two and 90 after three, so three are taken. On a tie the
        // later division wins.
        if (const double height = std::max(first.height, second.height + 1); height <= lowest)
            std::tie(best, lowest) = std::pair(at, height);
    }
    if (best == 0) // a heading would be parted from its text
        return {};
    // The loop leaves the texts as the last division made them, so the best one has to be made
    // again.
    divide(best);
    if (!m_fitter.fit({&first, &second}))
        return {};
    // Columns of unequal height would start at different heights if each were centred. Instead
    // both hang from one top: in a box 400 high, with columns of 200 and 180, it lies 96 below the
    // old one.
    const double above = whole.place.anchor == "ctr" ? (box.height() - std::max(first.height, second.height)) / 2 : 0;
    for (PlannedText* column : {&first, &second}) {
        column->place.anchor = "t";
        column->place.box.setTop(box.top() + std::max(0.0, above - 4));
    }
    return {first, second};
}

// Diagrams have a heading and a detail for each item; one text takes both where they lie together.
std::optional<Place> Planner::placeForWholeItem(int number) const
{
    // Places for a whole item come first, in this order. Numbers start at 1.
    for (const char* role : {"point", "entry", "caption"})
        if (const Place* place = m_design.place(role, number))
            return *place;
    const Place* heading = m_design.place("heading", number);
    const Place* detail = m_design.place("detail", number);
    if (!heading || !detail || heading->ground != detail->ground)
        return {};
    // The heading's place is the base, but weight and ink suit the detail, which is most of the
    // text. A joined place 400 wide is centred when 80 high, and starts at its top when 120 high.
    Place place = *heading;
    place.box |= detail->box;
    place.bold = false;
    place.ink = detail->ink;
    place.anchor = place.box.width() > 4 * place.box.height() ? "ctr" : "t";
    return place;
}

// Beside its heading a long paragraph would only get narrower.
bool Planner::squeezesParagraphs() const
{
    constexpr double most = 5.5, wide = 0.5; // lines, and a letter's width by its size
    const Place* heading = m_design.place("heading", 1);
    const Place* detail = m_design.place("detail", 1);
    // The first item's places stand for the others'. Where the heading isn't at the left of the
    // detail, nothing gets narrower.
    if (!m_stage.isOwn() || !heading || !detail || heading->box.right() > detail->box.left())
        return false;
    const double width = placed(*detail).box.width();
    return !allItems(m_reading, [&](const SlideItem& item) {
        return std::all_of(item.detail.begin(), item.detail.end(), [&](const Passage& passage) {
            const double size = lineOf(m_content, passage.parts.first()).size;
            // Estimates the length on a single line: at 16 a letter counts 8, so in a place 400
            // wide, with 2200 for 5.5 lines, 275 letters are too many. One such passage decides
            // for the slide.
            return wide * size * widthOf(textOf(m_content, passage.parts)) < most * width;
        });
    });
}

std::optional<Planner::Items> Planner::placeItems() const
{
    Items items;
    // One item without a heading rules out headed places for the slide, except the first where the
    // reading has a centre. That one is told by its address, so the test needs the items
    // themselves, not copies.
    items.areHeaded =
        m_design.holds == "headed" && !squeezesParagraphs() && allItems(m_reading, [&](const SlideItem& item) {
            return !item.heading.isEmpty() || (m_reading.hasCentre && &item == &m_reading.items.first());
        });
    for (int i = 0; i < m_reading.items.size(); ++i) {
        const SlideItem& item = m_reading.items[i];
        const Place* heading = m_design.place("heading", i + 1);
        const Place* detail = m_design.place("detail", i + 1);
        if (items.areHeaded && heading && detail) {
            items.headings += PlannedText{placed(*heading), plainParagraphs(item.heading)};
            items.texts += PlannedText{placed(*detail), detailParagraphs(m_content, item)};
        } else if (const std::optional<Place> place = placeForWholeItem(i + 1)) {
            items.texts += PlannedText{placed(*place), pointParagraphs(m_content, m_reading, i)};
            items.nested += !item.heading.isEmpty();
        } else {
            // One item without a place refuses the whole design, or its words would be missing.
            return {};
        }
        items.longest =
            std::max(items.longest, widthOf(textOf(m_content, items.areHeaded ? item.detail : item.passages())));
    }
    const bool haveLabels = !items.texts.isEmpty() && items.texts.first().paragraphs.first().boldParts > 0;
    // Where the user had all lines bold, plain places would lose that, so they turn bold too.
    if (m_stage.isOwn() && !items.areHeaded && !haveLabels && areAllBold()) // labels stand out from plain ones
        for (PlannedText& text : items.texts)
            text.place.bold = true;
    return items;
}

// Places come first, then rows, then sizes, then the comparison with the user's letters; each step
// needs the one before. No texts are added to m_plan before the last refusal is past.
bool Planner::planItems()
{
    std::optional<Items> items = placeItems();
    if (!items)
        return false;
    QVector<PlannedText>&headings = items->headings, &texts = items->texts;
    const bool hasMarks = std::any_of(texts.begin(), texts.end(), [](const PlannedText& text) {
        return std::any_of(text.paragraphs.begin(), text.paragraphs.end(),
                           [](auto& one) { return one.mark != Mark::None; });
    });
    const QString start = m_plan.mirror ? "r" : "l"; // of a line
    // Marks belong at the start of a line. Designs with two or more objects get their places
    // aligned to it below, others are refused if they are aligned differently.
    if (hasMarks && texts.first().place.align != start && m_design.objectCount < 2)
        return false;
    for (PlannedText& text : texts)
        text.place.align = hasMarks ? start : text.place.align;
    if (m_height == ByNeed && (m_plan.rows = setInRows(m_content, m_room, headings, texts, m_fitter)).isEmpty())
        return false;
    // The size found for the rows is the upper limit for their texts; 1000 stands for none.
    double largest = m_height == ByNeed ? texts.first().size : 1000;
    if (!fitAlike(headings))
        return false;
    // Texts don't outgrow their headings: with headings at 20 they are fitted up to 20.
    largest = std::min(largest, headings.isEmpty() ? 1000 : headings.first().size);
    constexpr double hardlyLarger = 1.05, clearlyLarger = 1.2; // on panels, and for one that has a heading
    const bool isOne = texts.size() == 1;
    // The fit comes first, as the other checks read its sizes. Unless new headings count, prose
    // has to go from the user's 20 to 21 in the deck's own look, and a single item that isn't
    // prose to 24.
    if (!fitAlike(texts, largest) || (isOne && isNarrowParagraph(texts.first())) ||
        (m_stage.isOwn() && (m_reading.isProse || isOne) &&
         !gains(texts, m_reading.isProse ? hardlyLarger : clearlyLarger)))
        return false;
    if (m_height == ByNeed)
        keepUsersLetters(texts, largest);
    // What leads to the points stays smaller than they are, or becomes smaller with them.
    const PlannedText& first = headings.isEmpty() ? texts.first() : headings.first();
    // m_plan.texts holds just the earlier texts here, so it may grow only after the loop. If
    // points go from 20 to 18, the limit is 20.2, and a lead that had 20 too comes down to 18. If
    // they grow to 24, it is 19.8: a lead that went from 18 to 26 is set to 24, one that had 20
    // may stay larger.
    const double users = m_fitter.usersFor(first), least = (first.size < users ? 1.01 : 0.99) * users;
    for (PlannedText& lead : m_plan.texts)
        if (lead.size > first.size && m_fitter.usersFor(lead) < least)
            m_fitter.set(lead, first.size);
    m_plan.texts += headings + texts;
    judgeItems(*items);
    return true;
}

// Rows of a few lines need less air around them than other places.
void Planner::keepUsersLetters(QVector<PlannedText>& texts, double size)
{
    // The fit may have ended below the size found for the rows. That size is taken up again only
    // if it isn't above the user's.
    if (texts.first().size >= size || size > m_fitter.usersFor(texts.first()))
        return;
    constexpr double sameLines = 1.02, mostHigh = 4; // against the same text before, and by its letters' size
    // A copy, because one text that gets too high has to leave the others unchanged as well.
    QVector<PlannedText> larger = texts;
    for (PlannedText& text : larger) {
        const double lines = text.height / text.size;
        m_fitter.set(text, size);
        // A text 43.2 high at 18 is 2.4 times its size, so at 20 it may be 48.96 high, which
        // leaves no room for another line. Above 80 it is refused in either case.
        if (text.height > std::min(sameLines * lines, mostHigh) * size)
            return;
    }
    texts = larger;
}

void Planner::judgeItems(const Items& items)
{
    const QVector<PlannedText>&headings = items.headings, &texts = items.texts;
    // Texts beside headings of their own are judged as if they were 2 larger, times the scale.
    judgeLetters(texts.first().size + (items.areHeaded ? 2 * m_scale : 0));
    m_plan.merit += gainOfLetters(texts) + gainOfBands(headings);
    judgeLengths(items.longest);
    judgeOrder();
    if (items.nested == m_reading.items.size() && m_design.objectCount < 2)
        m_plan.merit -= 0.15; // there are designs with places for the headings
    const auto isTallBlock = [](const PlannedText& text) {
        return text.place.align == "ctr" && text.height > 4.5 * text.size;
    };
    const auto isTower = [](const PlannedText& heading) { return heading.height > 3 * heading.size; };
    // At 20, a heading may be 60 high and a centred text 90 before this costs merit.
    if (std::any_of(headings.begin(), headings.end(), isTower) || std::any_of(texts.begin(), texts.end(), isTallBlock))
        m_plan.merit -= 0.35; // centred lines are for few words
    if (m_design.isDiagram() && m_design.holds == "headed" && !items.areHeaded)
        m_plan.merit -= 0.15; // and those with one for the whole point
    if (m_stage.isOwn() && std::any_of(texts.begin(), texts.end(), isNarrowParagraph))
        m_plan.merit -= 0.3; // sentences are read in lines
    const auto [lowest, highest] =
        std::minmax_element(texts.begin(), texts.end(), [](auto& a, auto& b) { return a.height < b.height; });
    // Heights of 40 and 130 are too unequal if the higher text has three paragraphs or more. Rows
    // set by need already follow their texts.
    if (m_height != ByNeed && highest->height > 3.2 * lowest->height && highest->paragraphs.size() > 2)
        m_plan.merit -= 0.45; // equal places for very unequal points
    if (m_design.holds == "entries")
        m_plan.merit += m_reading.type == "contents" ? 0.1 : m_reading.isNumbered ? 0 : -0.05;
}

bool Planner::isNarrowParagraph(const PlannedText& text)
{
    // At 20, a place less than 320 wide is narrow, and two paragraphs are too high above 140.4, at
    // more than three lines each on an average.
    constexpr double narrow = 16, mostLines = 3, line = 1.17; // by the size of its letters
    return text.place.box.width() < narrow * text.size &&
           text.height > mostLines * line * text.size * text.paragraphs.size();
}

bool Planner::fitAlike(QVector<PlannedText>& texts, double largest)
{
    QVector<PlannedText*> all;
    for (PlannedText& text : texts)
        all += &text;
    if (all.isEmpty())
        return true;
    // Read before the fit, which may lower it through the pointers. Once headings have been
    // tightened, isTight stays set when the texts follow.
    const double spacing = texts.first().place.spacing;
    const bool fits = m_fitter.fit(all, largest);
    m_plan.isTight |= texts.first().place.spacing < spacing;
    return fits;
}

// Each of its paragraphs is one.
bool Planner::areLines(const PlannedText& text)
{
    constexpr double line = 1.25, halfOne = 0.5; // by the size of its letters
    // Three paragraphs at 20 have to stay below 85: three lines take about 70, a fourth would make
    // it about 94.
    return text.height < (line * text.paragraphs.size() + halfOne) * text.size;
}

bool Planner::wereLines(PlannedText text)
{
    // Sets a copy as the user had it, in the box of its first shape and at its first line's size.
    // The planned text stays as fitted.
    const TextPart& first = text.paragraphs.first().parts.first();
    text.place.box = m_content.shapes[first.shape].box;
    return m_fitter.set(text, lineOf(m_content, first).size) && areLines(text);
}

// In the deck's own look a slide gains most by larger letters, but not where they break its lines.
double Planner::gainOfLetters(const QVector<PlannedText>& texts)
{
    constexpr double most = 0.5, weight = 0.4, ofLines = 0.3;
    constexpr double clearly = 1.2; // larger: then narrow cards below a band may break them
    double users = 0, now = 0, broken = 0;
    for (const PlannedText& text : texts) {
        broken += !areLines(text) && wereLines(text);
        for (const PlannedParagraph& paragraph : text.paragraphs) {
            const int length = widthOf(textOf(m_content, paragraph.parts));
            users += length * lineOf(m_content, paragraph.parts.first()).size;
            now += length * paragraph.size;
        }
    }
    if (m_design.arrangement == "heads" && now > clearly * users)
        broken = 0;
    // Sizes are averaged by letters. Going from 20 to 24 gains 0.08, to 30 or more 0.2, and one
    // broken text among three costs 0.1. Smaller letters cost nothing here.
    return m_stage.isOwn() && users > 0
               ? weight * std::clamp(now / users - 1, 0.0, most) - ofLines * broken / texts.size()
               : 0;
}

// Bands above cards are for a few words, and those across the page show as rows do, with less room.
double Planner::gainOfBands(const QVector<PlannedText>& headings) const
{
    if (m_design.arrangement != "heads")
        return m_stage.isOwn() && m_design.arrangement == "bands" ? -0.06 : 0;
    // all_of is true for no headings, hence the second check: having none costs as much as one
    // that takes two lines.
    const bool areShort = std::all_of(headings.begin(), headings.end(), areLines);
    return areShort && !headings.isEmpty() ? 0.25 : -1;
}

void Planner::judgeLengths(int letters)
{
    // 60 letters where 100 are the fewest cost 0.31.
    if (letters < m_design.fewestLetters)
        m_plan.merit -= 0.15 + 0.4 * (1 - double(letters) / m_design.fewestLetters);
    const bool areParagraphs = m_stage.isOwn() && m_reading.isProse; // which are as long wherever they stand
    // A limit of 0 is none. 140 letters against 100 cost 0.3, but a flat 0.2 in a design of one
    // item, where the last factor is 0.
    if (m_design.mostLetters > 0 && letters > m_design.mostLetters && !areParagraphs)
        m_plan.merit -= 0.2 + 0.25 * (double(letters) / m_design.mostLetters - 1) * (m_design.items > 1);
}

void Planner::judgeOrder()
{
    const bool countsDates = m_stage.isOwn() && m_design.numbered && m_reading.isOrdered && !m_reading.isNumbered;
    // Numbers on points that are ordered but had none cost 0.05 in the deck's own look, where
    // order would otherwise gain 0.15.
    if (m_design.ordered)
        m_plan.merit += !hasOrderFor(m_design, m_reading) ? -0.4 : countsDates ? -0.05 : 0.15;
    else if (m_design.numbered && !m_reading.isNumbered)
        m_plan.merit -= 0.08;
}
