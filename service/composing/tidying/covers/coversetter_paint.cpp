#include "service/composing/tidying/covers/coversetter.h"

#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"
#include "service/reading/texts/points.h"

namespace
{

constexpr double clear = 1.5; // contrast of a panel to its ground

// Blanks and blank lines before and after the words, which only moved them.
void dropBlankEnds(pugi::xml_node text)
{
    const auto isBlank = [](const pugi::xml_node& run) { return textOfRun(run).trimmed().isEmpty(); };
    for (const bool atEnd : {false, true})
        for (;;) {
            pugi::xml_node paragraph = atEnd ? text.last_child() : text.child("a:p");
            const std::vector<pugi::xml_node> runs = runsOf(paragraph);
            if (!runs.empty() && !isBlank(atEnd ? runs.back() : runs.front())) {
                pugi::xml_node words = (atEnd ? runs.back() : runs.front()).child("a:t");
                QString kept = words.text().get();
                while (!kept.isEmpty() && kept.at(atEnd ? kept.size() - 1 : 0).isSpace())
                    kept.remove(atEnd ? kept.size() - 1 : 0, 1);
                words.text().set(kept.toUtf8().constData());
                break;
            }
            if (!runs.empty())
                paragraph.remove_child(atEnd ? runs.back() : runs.front());
            else if (text.child("a:p") != text.last_child())
                text.remove_child(paragraph);
            else
                break;
        }
}

// Blanks that move a line to where it looked well until now.
void dropIndents(pugi::xml_node text)
{
    for (const pugi::xml_node paragraph : text.children("a:p"))
        for (const pugi::xml_node run : runsOf(paragraph)) {
            QString words = textOfRun(run);
            while (!words.isEmpty() && words.front().isSpace())
                words.remove(0, 1);
            if (qstrcmp(run.name(), "a:r") != 0)
                break;
            run.child("a:t").text().set(words.toUtf8().constData());
            if (!words.isEmpty())
                break;
        }
}

// Yellow and orange get muddy when they are made darker, and glare as a panel with black words.
bool needsBlack(const QColor& colour)
{
    return colour.hsvHue() >= 20 && colour.hsvHue() < 75 && contrast(colour, Qt::black) > 7;
}

bool areOfOneHue(const QColor& one, const QColor& other)
{
    constexpr int near = 30;
    return hueDistance(one, other) < near;
}

} // namespace

std::optional<CoverSetter::Colours> CoverSetter::coloursOn(const QColor& ground, const QColor& headline) const
{
    const Inks& inks = m_drawing.order.inks;
    const Theme& theme = inks.theme();
    QStringList wanted{inks.accentOn(ground, headline), inks.accentOn(ground)};
    const QColor ofOrnaments = inks.ofOrnaments();
    // A band is no place for a colour that only letters have.
    const bool isNew = isPlain(headline) || !shows(m_drawing.bare, headline);
    const QString shown = isNew && ofOrnaments.isValid() ? ofOrnaments.name() : QString();
    if (!shown.isEmpty())
        wanted.prepend(shown);
    for (int accent = 1; accent <= 6; ++accent)
        wanted += "accent" + QString::number(accent);
    for (const QString& accent : qAsConst(wanted)) {
        const QString panel = inks.readable(accent, Qt::white);
        const QColor colour = theme.color(panel);
        if (needsBlack(theme.color(accent)) || isPlain(colour) || contrast(colour, ground) < clear ||
            !inks.mayFill(theme.color(accent)) ||
            (!isPlain(ground) && !areOfOneHue(colour, ground) && !shows(m_drawing.bare, colour)))
            continue;
        const QString light = theme.isDark() ? "tx1" : "bg1";
        return Colours{panel, contrast(theme.color(light), colour) >= readableContrast - 0.1 ? light : "#FFFFFF"};
    }
    return std::nullopt;
}

// From one side to the other, as gradients are.
bool CoverSetter::isShaded(const QRectF& area) const
{
    constexpr int parts = 6;
    constexpr double clearly = 1.5; // contrast
    double least = 21, most = 1;
    for (int x = 0; x < parts; ++x)
        for (int y = 0; y < parts; ++y) {
            const QSizeF size = area.size() / parts;
            const QPointF at(area.x() + x * size.width(), area.y() + y * size.height());
            const double light = contrast(m_drawing.order.inks.groundOf({at, size}), Qt::black);
            least = std::min(least, light);
            most = std::max(most, light);
        }
    return most > clearly * least;
}

bool CoverSetter::paint(const Band& found)
{
    m_words = found.words;
    const QRectF band = found.box;
    const int inBand = found.texts;
    if (wouldBeHidden(band) || wouldHide(band) ||
        std::any_of(m_words.begin(), m_words.begin() + inBand, [&](auto& words) { return hasEmphasis(words); }))
        return false;
    const QColor ground = m_drawing.order.inks.groundOf(band);
    const QColor headline = at(m_words[m_title].shape).lines.first().ink;
    if (isShaded(band))
        return false; // a flat panel would look pasted on
    const std::optional<Colours> colours = coloursOn(ground, headline);
    if (!colours)
        return false;
    const QColor panel = m_drawing.order.inks.theme().color(colours->panel);
    const QColor ofOrnaments = m_drawing.order.inks.ofOrnaments();
    const bool isKnown = shows(m_drawing.bare, panel) ||
                         (!isPlain(headline) &&
                          (areOfOneHue(headline, panel) || (ofOrnaments.isValid() && areOfOneHue(ofOrnaments, panel))));
    if (!m_isField && !isKnown && band != m_page)
        return false; // only all of an empty page may take a colour that the deck doesn't show
    m_colours = *colours;
    const QRectF column = columnIn(band);
    placeBadge(band);
    const double free = band.height() - heightOf(0, inBand) - 2 * sideMargin * m_scale;
    const double gapBeforeNames = inBand > inBandAtFirst() ? std::clamp(free, 0.0, 60 * m_scale) : 0;
    double top = band.center().y() - (heightOf(0, inBand) + gapBeforeNames) / 2;
    for (int i = 0; i < m_words.size(); ++i) {
        if (i == inBand)
            top = band.bottom() + belowBand * m_scale;
        else if (i == inBandAtFirst()) // names
            top += gapBeforeNames;
        const QRectF place(column.left(), top, column.width(), m_words[i].height);
        this->place(m_words[i], place, i < m_title ? "b" : i == m_title ? (inBand == 1 ? "ctr" : "b") : "t");
        top = place.bottom() + gapAfter(i);
        setInks(m_words[i], i < inBand ? colours->ink : QString(), ground);
    }
    if (m_isField)
        straightenLines(m_words[m_title]);
    m_panel = band;
    return true;
}

void CoverSetter::setInks(const Words& words, const QString& ink, const QColor& ground)
{
    const QColor panel = m_drawing.order.inks.theme().color(m_colours.panel);
    const Inks& inks = m_drawing.order.inks;
    const Inheritance inherited(m_drawing.slide, at(words.shape).node);
    std::vector<pugi::xml_node> runs;
    for (const pugi::xml_node paragraph : textBodyOf(at(words.shape).node).children("a:p"))
        for (const pugi::xml_node run : runsOf(paragraph)) // dates, too
            runs.push_back(run);
    for (const pugi::xml_node& run : runs) {
        const QColor present = inherited.inkOf(run, inks.theme());
        pugi::xml_node letters = lettersOf(run);
        if (!ink.isEmpty() && (isPlain(present) || contrast(present, panel) < readableContrast))
            setFill(letters, ink);
        else if (ink.isEmpty() && contrast(present, ground) < readableContrast)
            setFill(
                letters,
                inks.readable(contrast(Qt::white, ground) > contrast(Qt::black, ground) ? "#FFFFFF" : "tx1", ground));
        if (!isTitle(words))
            continue;
        letters.remove_child("a:effectLst"); // shadows were meant for another ground
        putInOrder(letters.append_child("a:effectLst"));
        set(letters, "b", 1);
        if (inherited.ofRun(run, "u"))
            set(letters, "u", "none");
    }
}

void CoverSetter::place(const Words& words, const QRectF& box, const char* anchor)
{
    const double fit = setFrame(words.shape, m_align, anchor);
    if (hasUnseenFill(words.shape)) {
        pugi::xml_node fill = at(words.shape).node.child("p:spPr").child("a:solidFill");
        fill.remove_children();
        fill.set_name("a:noFill");
    }
    m_drawing.raised[words.shape] = words.by * words.fit * fit;
    m_drawing.boxes[words.shape] = m_drawing.letters[words.shape] = box;
    m_heights[idOf(at(words.shape).node)] = box.height() + 0.6 * words.size * words.by;
}

bool CoverSetter::hasEffectsOnParagraphs(int shape) const
{
    const auto targets = descendants(m_drawing.slide.root(m_drawing.slide.slide()), "p:spTgt");
    return std::any_of(targets.begin(), targets.end(), [&](const pugi::xml_node& target) {
        return target.child("p:txEl") && target.attribute("spid").as_int() == idOf(at(shape).node);
    });
}

double CoverSetter::setFrame(int shape, const char* align, const char* anchor) const
{
    pugi::xml_node text = textBodyOf(at(shape).node);
    pugi::xml_node frame = text.child("a:bodyPr");
    const double fit = fontScaleOf(at(shape).node);
    for (const char* fitting : {"a:normAutofit", "a:spAutoFit", "a:noAutofit"})
        frame.remove_child(fitting);
    const pugi::xml_node fixed = frame.prepend_child("a:noAutofit");
    if (const pugi::xml_node warp = frame.child("a:prstTxWarp"))
        frame.insert_move_after(fixed, warp);
    for (const char* inset : {"lIns", "tIns", "rIns", "bIns"})
        set(frame, inset, 0);
    set(frame, "anchor", anchor);
    set(frame, "wrap", "square");
    if (!hasEffectsOnParagraphs(shape)) // they go by their numbers
    {
        dropBlankEnds(text);
        dropIndents(text);
    }
    for (pugi::xml_node paragraph : text.children("a:p")) {
        const pugi::xml_node properties = paragraph.child("a:pPr");
        const pugi::xml_node look = properties ? properties : paragraph.prepend_child("a:pPr");
        set(look, "algn", align);
        for (const char* indent : {"marL", "marR", "indent"}) // they would begin beside the others
            set(look, indent, 0);
    }
    return fit;
}
