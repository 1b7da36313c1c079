/*
 * Turns a finished plan of cards into changes on the slide. The entry point first lets step
 * layouts have their turn, then looks for parts that repeat, refuses arrangements that cards would
 * spoil, and asks for a plan; without one it reports that nothing was laid. With a plan, one
 * setter settles alignment and a look for the cards, moves the dividing lines, and then works
 * through the parts in the order of the plan. Cards, parts and columns of texts are parallel
 * lists, so one index must mean the same part in all three. Heights and raised sizes are noted in
 * the drawing's shared state along the way.
 */
#include "service/composing/rearranging/photo_crop.h"
#include "service/composing/rearranging/rearranger.h"
#include "service/composing/rearranging/same_parts/same_parts_cards.h"
#include "service/composing/rearranging/steps/steps.h"
#include "service/composing/workpiece/subject.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"

namespace
{

using Part = SameParts::Part;
using Place = PartCards::Place;

// Puts the parts on their cards.
class Setter : Rearranger
{
public:
    Setter(Drawing& drawing, Heights& heights, const PartCards& cards)
        : Rearranger(drawing, heights)
        , m_cards(cards)
    {
    }

    // Alignment and the look of the cards are settled before the loop, because every card and text
    // in it reads them. Card i is laid for part i.
    void run()
    {
        // Captions are asked for where figures stand above their texts. Such texts count as
        // centred even if their paragraphs say otherwise, and align() later writes that into them.
        m_areCaptions = m_cards.place == Place::Above && areCaptions();
        const bool isCentred = m_cards.place != Place::Left && (this->isCentred() || m_areCaptions);
        QRectF all;
        for (const PartCards::Card& card : qAsConst(m_cards.cards))
            all |= card.box;
        // What stood between two columns is shifted by the distance from its old centre to the
        // centre of all cards. If that goes from 480 to 500, each such shape moves 20 to the right
        // and keeps its place among the others.
        if (!m_cards.middle.isEmpty())
            for (const SameParts::Other& other : qAsConst(m_cards.found.rest))
                if (m_cards.middle.contains(other.box))
                    move(other.shape, m_drawing.boxes[other.shape].translated(all.center() - m_cards.middle.center()));
        m_strong = strongLook();
        // One look has to do for all cards, so it is chosen on the most difficult ground: the
        // first card that would lie on near white, or else the area of all cards.
        const QRectF shared = cardOnWhite().value_or(all);
        m_ground = m_drawing.groundBelow(shared);
        m_look = m_strong.isEmpty() ? m_drawing.clearLook(topsOfAll(), shared) : m_strong;
        setLines();
        for (int i = 0; i < m_cards.cards.size(); ++i) {
            const Part& part = m_cards.found.parts[i];
            const PartCards::Card& card = m_cards.cards[i];
            // A panel that is already there is stretched to the card; otherwise a new card is
            // drawn below the part's shapes.
            if (part.panel >= 0)
                movePanel(part, card.box);
            else
                addCard(part, card);
            m_drawing.panel |= card.box;
            // Here the text's own shape is the card, so there are no figures or separate texts to
            // place. Its one text just gets the new letter size and the card's full height.
            if (part.isBox) {
                const int text = part.texts.first();
                m_drawing.raised[text] = card.texts.first().raised;
                m_drawing.parted.insert(text);
                m_heights[idOf(at(text).node)] = card.box.height();
                continue;
            }
            putPanelBelow(part);
            if (m_cards.place == Place::Head)
                PhotoCrop(m_drawing, part.figures.first()).fill(card.figure);
            else if (!part.figures.isEmpty())
                setFigures(part, card.figure, card.scale, m_cards.place == Place::Above && !isCentred);
            setTexts(i, isCentred);
        }
    }

private:
    // They stand between the same parts as before, or go from the first figure to the last.
    void setLines()
    {
        // The former direction decides which side of a part counts as before a line. Former boxes
        // tell where a line stood, new cards tell where it goes.
        const bool isRow = m_cards.wasRow;
        for (const PartCards::Rule& rule : qAsConst(m_cards.rules)) {
            QRectF box = at(rule.shape).rotation != 0 ? at(rule.shape).bounds() : m_drawing.boxes[rule.shape];
            if (rule.kind == PartCards::Rule::Through) {
                // A line through the figures runs from the centre of the first to that of the last
                // and keeps its thickness.
                const auto centre = [&](int i) { return m_cards.cards[i].figure.center(); };
                const QPointF from = centre(0), to = centre(m_cards.found.parts.size() - 1);
                box = isRow ? QRectF(from.x(), from.y() - box.height() / 2, to.x() - from.x(), box.height())
                            : QRectF(from.x() - box.width() / 2, from.y(), box.width(), to.y() - from.y());
            } else {
                // Finds the last part whose centre lies before the line. With centres at 100, 300
                // and 500 and a line at 400, this is part 1, and the line goes between cards 1 and
                // 2.
                int before = 0;
                for (int i = 0; i < m_cards.found.parts.size(); ++i)
                    if (isRow ? m_cards.found.parts[i].box.center().x() < box.center().x()
                              : m_cards.found.parts[i].box.center().y() < box.center().y())
                        before = i;
                // After the last part there is no second card to measure from, so the line stays
                // where it is.
                if (before + 1 == m_cards.found.parts.size())
                    continue;
                const QRectF &one = m_cards.cards[before].box, &other = m_cards.cards[before + 1].box;
                if (rule.kind == PartCards::Rule::Link)
                    box = linkBetween(m_cards.cards[before], m_cards.cards[before + 1], rule.shape, box.size());
                else if (isRow)
                    box = {(one.right() + other.left() - box.width()) / 2, one.top(), box.width(), one.height()};
                else
                    box = {one.left(), (one.bottom() + other.top() - box.height()) / 2, one.width(), box.height()};
            }
            // A shape turned by about a quarter is stored with width and height exchanged, so its
            // box is transposed around the same centre. 90 and 270 give a remainder of 90 in size
            // and count as turned; 180 gives 0 and doesn't.
            const bool isOnSide = std::abs(std::remainder(at(rule.shape).rotation, 180)) > 45;
            move(rule.shape, isOnSide ? centredIn(box, box.size().transposed()) : box);
        }
    }

    // Lines reach from card to card.
    QRectF linkBetween(const PartCards::Card& one, const PartCards::Card& next, int link, QSizeF size) const
    {
        // The corners are chosen so that the gap spans the space between the cards in one
        // direction and their full extent in the other, which centres the link on both.
        const QRectF gap = m_cards.wasRow ? QRectF(one.box.topRight(), next.box.bottomLeft())
                                          : QRectF(one.box.bottomLeft(), next.box.topRight());
        // A line is stretched over the whole gap, while an arrow or other shape keeps its size and
        // is merely centred. The size is a copy, so the caller's box isn't touched.
        if (m_drawing.isLine(link))
            (m_cards.wasRow ? size.rwidth() : size.rheight()) = m_cards.wasRow ? gap.width() : gap.height();
        return centredIn(gap, size);
    }

    // Edges are lines drawn along the panel's sides. Each keeps its thickness, takes the length of
    // the card, and goes to the side of the card that it had on the panel.
    void movePanel(const Part& part, const QRectF& card)
    {
        const QRectF former = m_drawing.boxes[part.panel];
        for (const int edge : part.edges) {
            QRectF box = m_drawing.boxes[edge];
            const bool isUpright = box.width() < box.height();
            // Which half of the former panel the edge lay in decides its side: on a panel from 100
            // to 300, an upright edge at 102 goes to the card's left, one at 298 to its right.
            const bool isFirst =
                isUpright ? box.center().x() < former.center().x() : box.center().y() < former.center().y();
            if (isUpright)
                box = {isFirst ? card.left() : card.right() - box.width(), card.top(), box.width(), card.height()};
            else
                box = {card.left(), isFirst ? card.top() : card.bottom() - box.height(), card.width(), box.height()};
            move(edge, box);
        }
        move(part.panel, card);
    }

    // Shapes that come later in the slide's tree are painted over earlier ones. The panel is
    // therefore moved in front of the part's first shape, or it could cover what it should carry.
    void putPanelBelow(const Part& part)
    {
        if (part.panel < 0 || part.panel == part.shapes.first())
            return;
        // The first shape may be inside a group, so the node that counts is the one topOf() finds
        // for it.
        pugi::xml_node first = at(m_drawing.topOf(part.shapes.first())).node, panel = at(part.panel).node;
        first.parent().insert_move_before(panel, first);
    }

    // A shape outside groups is left to the drawing. One inside a group gets its new box noted
    // here and is entered in parting.
    void move(int shape, const QRectF& box)
    {
        if (at(shape).group < 0)
            return m_drawing.place(shape, box);
        m_drawing.parting.insert(shape);
        // The transform has to be taken before the box is overwritten, as it also carries the
        // letters from the old box to the new one.
        const QTransform move = transformBetween(m_drawing.boxes[shape], box);
        m_drawing.boxes[shape] = box;
        m_drawing.letters[shape] = move.mapRect(lettersOf(shape));
    }

    // The same for all; below photos.
    QString strongLook() const
    {
        if (m_cards.place != Place::Head)
            return {};
        // Texts and boxes of all cards are gathered first, so that the answer holds for the whole
        // set and not for one card.
        QVector<int> texts;
        QRectF all;
        for (int i = 0; i < m_cards.cards.size(); ++i) {
            texts += m_cards.found.parts[i].texts;
            all |= m_cards.cards[i].box;
        }
        return m_drawing.strongLook(texts, all);
    }

    // Without a common look each card seeks one for its own ground. A strong look also calls for a
    // check of every text against the ground it now stands on. The sheet for figures is added
    // after the card it lies on.
    void addCard(const Part& part, const PartCards::Card& card)
    {
        const QRectF& box = card.box;
        if (m_look.isEmpty())
            addCardBelow(part.shapes, box, m_drawing.clearLook(part.tops, box));
        else
            addCardBelow(part.shapes, box, m_look, m_ground);
        if (!m_strong.isEmpty())
            for (const int text : part.texts)
                m_drawing.keepReadable(text, m_drawing.order.inks.groundOf(box));
        if (m_cards.paper.isValid())
            addCardBelow(part.shapes, sheetIn(card), lookOfPanel(m_cards.paper.name()));
    }

    // Where one that suits the others, being lighter than the page, would be unseen.
    std::optional<QRectF> cardOnWhite() const
    {
        for (const PartCards::Card& card : m_cards.cards)
            if (contrast(m_drawing.order.inks.groundOf(card.box), Qt::white) < unseen)
                return card.box;
        return {};
    }

    // A common look must suit the shapes on every card, so the tops of all parts are judged
    // together.
    QVector<int> topsOfAll() const
    {
        QVector<int> tops;
        for (const Part& part : m_cards.found.parts)
            tops += part.tops;
        return tops;
    }

    // Below the figure, within the card's rim.
    QRectF sheetIn(const PartCards::Card& card) const
    {
        constexpr double rim = 4; // points
        QRectF sheet = grown(card.box, -rim * m_scale);
        // Makes the sheet reach as far beyond the figure on the right as on the left. With the
        // sheet from 4 and a figure from 14 to 94, it ends at 104, leaving 10 on both sides.
        if (m_cards.place == Place::Left)
            sheet.setRight(card.figure.right() + card.figure.left() - sheet.left());
        else
            sheet.setBottom((card.figure.bottom() + card.text.top()) / 2);
        return sheet;
    }

    // All figures of a part share one transform, from their common box to the new one, so a number
    // in a circle stays in its circle. The common box is centred in its room, or put at the left
    // where the texts begin there.
    void setFigures(const Part& part, const QRectF& room, double by, bool isLeft)
    {
        QRectF there = centredIn(room, part.figure.size() * by);
        if (isLeft)
            there.moveLeft(room.left());
        const QTransform move = transformBetween(part.figure, there);
        for (const int shape : part.figures) {
            this->move(shape, move.mapRect(m_drawing.boxes[shape]));
            if (!at(shape).hasText())
                continue;
            const Inheritance inherited(m_drawing.slide, at(shape).node);
            for (const char* side : {"lIns", "rIns"}) { // lines break where they did
                // The inset grows with the letters. Where none is given or inherited, the format's
                // own 7.2 points count: at a scale of 1.5 that makes 10.8.
                const pugi::xml_attribute inset = inherited.ofFrame(side);
                set(textBodyOf(at(shape).node).child("a:bodyPr"), side,
                    long(by * (inset ? inset.as_double() : 7.2 * emuPerPoint)));
            }
            m_drawing.raised[shape] = by;
            m_drawing.parted.insert(shape);
            m_heights[idOf(at(shape).node)] = lettersOf(shape).height() + 0.6 * at(shape).size() * by;
        }
    }

    // Short lines below the middle of their pictures.
    bool areCaptions() const
    {
        // Each part needs a single text of at most two lines as users see them, whose middle is
        // within 15% of the part's width from the figure's: for a part 200 wide, less than 30
        // away.
        return std::all_of(m_cards.found.parts.begin(), m_cards.found.parts.end(), [&](const Part& part) {
            const int text = part.texts.first();
            return part.texts.size() == 1 && !at(text).lines.first().text.isRightToLeft() &&
                   m_drawing.order.users.lines.value(idOf(at(text).node)).size() < 3 &&
                   std::abs(lettersOf(text).center().x() - part.figure.center().x()) < 0.15 * part.box.width();
        });
    }

    // The first paragraph speaks for its whole text, and one text that isn't centred makes the
    // answer no for all cards, so that they look alike.
    bool isCentred() const
    {
        return std::all_of(m_cards.texts.begin(), m_cards.texts.end(), [&](const ColumnOfTexts& column) {
            return std::all_of(column.texts.begin(), column.texts.end(), [&](int text) {
                const Inheritance inherited(m_drawing.slide, at(text).node);
                return QString(inherited.ofParagraph(at(text).lines.first().paragraph, "algn").value()) == "ctr";
            });
        });
    }

    // Texts are stacked from the top of their room, each taking the height and the distance
    // planned for it. The running top is shared with the rules between them.
    void setTexts(int part, bool isCentred)
    {
        const PartCards::Card& card = m_cards.cards[part];
        ColumnOfTexts& column = m_cards.texts[part];
        double top = card.text.top();
        // Beside a figure, or in a single column without figures, the stack stands in the middle
        // of the card's height. Elsewhere the plan has already put an inset above the first line.
        if (m_cards.place == Place::Left || (m_cards.place == Place::None && m_cards.columns == 1)) {
            double all = 0;
            for (const PartCards::Text& text : card.texts)
                all += text.height + text.between;
            // A stack higher than its room starts at the top instead of above it.
            top += std::max(0.0, card.text.height() - all) / 2;
        }
        for (int i = 0; i < column.texts.size(); ++i) {
            const int text = column.texts[i];
            const PartCards::Text& room = card.texts[i];
            if (at(text).group >= 0)
                m_drawing.parting.insert(text);
            const double plate = room.plate;
            if (plate > 0)
                move(m_cards.found.parts[part].plates[text], {card.text.left(), top, card.text.width(), room.height});
            // The own height includes the plate's rim twice, so it is taken off again. With a
            // level 60 high, an own height of 40 and a rim of 5, the text begins 15 below the top
            // and is 30 high, which leaves 15 below it too.
            const QRectF place(card.text.left() + plate, top + plate + (plate > 0 ? (room.height - room.own) / 2 : 0),
                               card.text.width() - 2 * plate, room.own - 2 * plate);
            column.set(text, place, room.raised, false);
            m_heights[idOf(at(text).node)] = place.height() + 2;
            top += room.height + room.between;
            if (plate == 0)
                align(text, isCentred, i > 0);
            if (column.texts.size() == 1) // none of them becomes a heading
                m_drawing.inked.insert(text);
            // The top has already moved on past the distance, so half of it back is the middle
            // between this text and the next.
            setRules(m_cards.found.parts[part], i + 1, top - room.between / 2, card.text, isCentred);
        }
    }

    // Short lines between texts.
    void setRules(const Part& part, int above, double level, const QRectF& room, bool isCentred)
    {
        // A rule belongs here if as many texts stand above it as have been set so far. It may get
        // shorter to fit the room but not longer.
        for (int i = 0; i < part.rules.size(); ++i) {
            if (part.rulesBelow[i] != above)
                continue;
            QRectF line = m_drawing.boxes[part.rules[i]];
            line.setWidth(std::min(line.width(), room.width()));
            line.moveTopLeft({isCentred ? room.center().x() - line.width() / 2 : room.left(), level});
            move(part.rules[i], line);
        }
    }

    // Who has said what stands above may stay at the right.
    void align(int text, bool isCentred, bool mayBeAtRight)
    {
        const Inheritance inherited(m_drawing.slide, at(text).node);
        for (const SlideLine& line : at(text).lines) {
            // Without any alignment given, a paragraph begins at the left. Paragraphs from right
            // to left are left alone, and centring is written for captions alone, since other
            // centred texts were centred before.
            const QString align = inherited.ofParagraph(line.paragraph, "algn").as_string("l");
            const char* wanted = isCentred ? "ctr" : "l";
            if (line.text.isRightToLeft() || align == wanted || (isCentred && !m_areCaptions) ||
                (mayBeAtRight && !isCentred && align == "r"))
                continue;
            // The format wants a paragraph's properties as its first child, so a missing one is
            // put in front.
            pugi::xml_node paragraph = line.paragraph;
            set(paragraph.child("a:pPr") ? paragraph.child("a:pPr") : paragraph.prepend_child("a:pPr"), "algn", wanted);
        }
    }
    // A copy of its own, because setting a text needs columns that may be changed.
    PartCards m_cards;
    bool m_areCaptions = false;
    QString m_strong, m_look; // of cards
    Drawing::Ground m_ground; // that they share: each by its own would take another colour on a shaded page
};

} // namespace

// New cards would tear a row apart that has other words in it.
static bool leaveWordsOfTheirRow(const SameParts& found)
{
    // A part 100 high and a word 20 high stand in one row if they share more than 10. The word
    // must be level with every part, and a single part with a panel or box of its own lifts the
    // objection.
    constexpr double level = 0.5; // of the lower one's height
    const auto isLevel = [](const QRectF& one, const QRectF& other) {
        return sharedHeight(one, other) > level * std::min(one.height(), other.height());
    };
    return std::any_of(found.rest.begin(), found.rest.end(), [&](const SameParts::Other& other) {
        return other.isPlain && std::all_of(found.parts.begin(), found.parts.end(), [&](const Part& part) {
                   return part.panel < 0 && !part.isBox && isLevel(part.box, other.box);
               });
    });
}

// A formula with a ground of its own, which would show on a card.
static bool haveWritingOnPaper(const Drawing& drawing, const SameParts& found)
{
    return std::any_of(found.parts.begin(), found.parts.end(), [&](const Part& part) {
        return std::any_of(part.figures.begin(), part.figures.end(), [&](int figure) {
            return drawing.isWriting(figure) && !drawing.order.subjectOf(drawing.at(figure)).isSeeThrough;
        });
    });
}

// Returns whether anything was laid. Steps go first and end the search if they fit. A plan is
// asked for when there are no speech bubbles and neither objection holds; the conditions are in
// this order because the later ones need the parts that were found.
bool Drawing::laySameParts(Heights& heights)
{
    if (laySteps(*this, heights))
        return true;
    const std::optional<SameParts> found = hasSpeechBubbles() ? std::nullopt : findSameParts(*this);
    const std::optional<PartCards> cards = found && !leaveWordsOfTheirRow(*found) && !haveWritingOnPaper(*this, *found)
                                               ? cardsFor(*this, *found)
                                               : std::nullopt;
    if (cards)
        Setter(*this, heights, *cards).run();
    return cards.has_value();
}
