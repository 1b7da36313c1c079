/*
 * Chooses the colours of a panel behind the title and moves, frames and colours the texts of the
 * slide to suit it. paint leads: coloursOn proposes a panel and its ink, or nothing, and further
 * checks may still refuse the band. Then the texts are stacked from top to bottom, with place and
 * setFrame rewriting each frame and setInks its runs. All refusals come before the texts are
 * changed. The words, colours and panel are kept in members that these steps share.
 */
#include "service/composing/tidying/covers/coversetter.h"

#include "service/composing/page/shown_colours.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"
#include "service/reading/texts/points.h"

#include <array>

namespace
{

constexpr double clear = 1.5;  // contrast of a panel to its ground
constexpr double faint = 1.02; // and of what is drawn on a dark page

bool isTinted(const QColor& ground)
{
    // Brightness is asked for as well, because saturation says little near black: the red, green
    // and blue values 4, 2, 2 already have a saturation of 0.5.
    constexpr double least = 0.25, black = 0.08; // saturation, brightness
    return ground.hsvSaturationF() > least && ground.valueF() > black;
}

// A panel on a dark page in its own colour.
QColor brighterTone(const QColor& ground)
{
    constexpr double seen = 1.75, step = 0.02;
    QColor tone = ground;
    // Only the brightness rises, so the hue stays that of the page. A ground that is bright
    // already may reach the end of the scale before the wanted contrast.
    while (contrast(tone, ground) < seen && tone.valueF() + step < 1)
        tone = QColor::fromHsvF(ground.hsvHueF(), ground.hsvSaturationF(), tone.valueF() + step);
    return tone;
}

// Blanks and blank lines before and after the words, which only moved them.
void dropBlankEnds(pugi::xml_node text)
{
    const auto isBlank = [](const pugi::xml_node& run) { return textOfRun(run).trimmed().isEmpty(); };
    // Each turn removes one blank run or one empty paragraph and looks again, first from the
    // front, then from the end, until it meets words.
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
            // A line break or a field ends the search: its text is not rewritten, and blanks
            // behind it are no indent of the paragraph.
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
    // Greys have the hue -1 in Qt and so never get here.
    return colour.hsvHue() >= 20 && colour.hsvHue() < 75 && contrast(colour, Qt::black) > 7;
}

// Of whatever is drawn on the page, such as a logo. Invalid where all is black, white and grey.
QColor clearestHueOf(const QImage& page)
{
    // Each hue covers 30 degrees, so 215 falls into number 7. Pixels are counted by hue first, so
    // that the many shades of a smoothed logo count together; then the most frequent exact shade
    // of the fullest hue is taken.
    constexpr int hues = 12;
    constexpr int fewest = 12; // pixels
    constexpr double leastTint = 0.25, leastLight = 0.3;
    std::array<QHash<QRgb, int>, hues> found;
    std::array<int, hues> counts{};
    for (int y = 0; y < page.height(); ++y)
        for (int x = 0; x < page.width(); ++x)
            if (const QColor colour = page.pixelColor(x, y);
                colour.hsvSaturationF() > leastTint && colour.valueF() > leastLight) {
                const int hue = colour.hsvHue() * hues / 360;
                ++counts[hue];
                ++found[hue][colour.rgb()];
            }
    const int most = int(std::max_element(counts.begin(), counts.end()) - counts.begin());
    if (counts[most] < fewest)
        return {};
    // Not empty, as at least 12 pixels were counted for this hue; best can be read without a
    // check.
    const QHash<QRgb, int>& shades = found[most];
    auto best = shades.begin();
    for (auto shade = shades.begin(); shade != shades.end(); ++shade)
        if (std::pair(*shade, shade.key()) > std::pair(*best, best.key())) // always the same: a hash has no order
            best = shade;
    return best.key();
}

} // namespace

const QColor& CoverSetter::hueOfLogo() const
{
    // An invalid colour is kept as well, so a page without hues is searched only once.
    if (!m_hueOfLogo)
        m_hueOfLogo = clearestHueOf(m_drawing.bare);
    return *m_hueOfLogo;
}

// The deck's own colour comes first: that of its ornaments, of its headline, of a logo. Only then those of the theme.
std::optional<CoverSetter::Colours> CoverSetter::coloursOn(const QRectF& area) const
{
    // The title must have at least one line here.
    const QColor ground = m_drawing.order.inks.groundOf(area), headline = at(m_words[m_title].shape).lines.first().ink;
    const Inks& inks = m_drawing.order.inks;
    const Theme& theme = inks.theme();
    const QString light = theme.isDark() ? "tx1" : "bg1", dark = theme.isDark() ? "bg1" : "tx1";
    constexpr double alike = 1.2; // contrast
    const auto inkOn = [&](const QColor& panel, const QString& ink, const char* plain) {
        // The ink of the theme may miss the readable contrast by 0.1 before plain black or white
        // replaces it.
        return contrast(theme.color(ink), panel) >= readableContrast - 0.1 ? ink : QString(plain);
    };
    const bool isDark = isDarkAndBare();
    if (isDark && !m_drawing.isEvenIn(area, ground, faint))
        return std::nullopt; // a panel would cut through soft light or a drawing
    // A dark page without a tint goes on to the search below, where the deck's colours are tried.
    if (isDark && isTinted(ground)) {
        const QColor tone = brighterTone(ground);
        return Colours{tone.name(), inkOn(tone, light, "#FFFFFF")};
    }
    if ((contrast(ground, Qt::white) > clear && !isDark) || (!isPlain(ground) && !isPlain(headline)))
        return std::nullopt; // a full colour needs no other, and a coloured headline goes with its ground
    QStringList shown, wanted;
    // A band is no place for a colour that only letters have.
    const bool isOfPage = !isPlain(headline) && shows(m_drawing.bare, headline);
    // If the bare page shows the headline's colour too, that colour goes before the ornaments,
    // which are then left out.
    if (const QColor ofOrnaments = inks.ofOrnaments(); ofOrnaments.isValid() && !isOfPage)
        shown += ofOrnaments.name();
    if (!isPlain(headline))
        shown += inks.accentOn(ground, headline);
    if (hueOfLogo().isValid())
        shown += hueOfLogo().name();
    if (!inks.ofOrnaments().isValid() || !isPlain(inks.ofOrnaments())) { // else the page wants no colours
        wanted += inks.accentOn(ground);
        for (int accent = 1; accent <= 6; ++accent)
            wanted += "accent" + QString::number(accent);
    }
    // One that has to become much darker below white letters is another colour, and may be a glaring one.
    std::stable_partition(shown.begin(), shown.end(), [&](const QString& accent) {
        // True moves a colour to the front; the others stay behind it in their order and can still
        // be chosen.
        return contrast(theme.color(accent), theme.color(inks.readable(accent, Qt::white))) < alike;
    });
    // The first colour that passes every test wins. Yellow keeps its tone and needs dark letters,
    // so it must come from the deck itself and let the headline be read; the others are first
    // adapted to white letters. On a coloured ground only a colour that the page shows already is
    // accepted.
    for (const QString& accent : shown + wanted) {
        const QColor full = theme.color(accent);
        const bool isYellow = needsBlack(full);
        const QString panel = isYellow ? accent : inks.readable(accent, Qt::white);
        const QColor colour = theme.color(panel);
        if (isPlain(colour) || contrast(colour, ground) < clear || !mayStandOn(colour, m_words[m_title]) ||
            (isYellow && (!shown.contains(accent) || contrast(headline, colour) < readableContrast)) ||
            (!isPlain(ground) && !shows(m_drawing.bare, colour)))
            continue;
        const bool keepsInk = isYellow && headline != theme.color(dark);
        return Colours{panel, keepsInk   ? headline.name()
                              : isYellow ? inkOn(colour, dark, "#000000")
                                         : inkOn(colour, light, "#FFFFFF")};
    }
    return std::nullopt;
}

// And larger letters would be no gain that anybody sees.
bool CoverSetter::isDarkAndBare() const
{
    constexpr double dark = 0.5; // brightness
    constexpr double seen = 1.35;
    // Asks for the ground of the whole page, not of the band, so setInks gets the same answer as
    // coloursOn.
    const int title = m_words[m_title].shape;
    return m_drawing.order.inks.groundOf(m_page).valueF() < dark && isPlain(at(title).lines.first().ink) &&
           m_others[title] < seen;
}

bool CoverSetter::paint(const Band& found)
{
    // Must come first, since coloursOn and the heights read m_words. It stays replaced even if the
    // band is refused.
    m_words = found.words;
    const QRectF band = found.box;
    const int inBand = found.texts;
    const std::optional<Colours> colours = coloursOn(band);
    if (!colours || wouldBeHidden(band) || wouldHide(band))
        return false;
    const QColor ground = m_drawing.order.inks.groundOf(band),
                 panel = m_drawing.order.inks.theme().color(colours->panel);
    if (!std::all_of(m_words.begin(), m_words.begin() + inBand, [&](auto& words) { return mayStandOn(panel, words); }))
        return false;
    // Has to be set before setInks, which takes the panel from it.
    m_colours = *colours;
    const QRectF column = columnIn(band);
    placeBadge(band);
    // What is left between the side margins goes before the names, up to 60: a band of 400 with
    // 250 of words and margins of 30 leaves 90, so the gap is 60. If nothing is left, it is 0.
    const double free = band.height() - heightOf(0, inBand) - 2 * sideMargin * m_scale;
    const double gapBeforeNames = inBand > inBandAtFirst() ? std::clamp(free, 0.0, 60 * m_scale) : 0;
    double top = band.center().y() - (heightOf(0, inBand) + gapBeforeNames) / 2;
    for (int i = 0; i < m_words.size(); ++i) {
        // Asked before the names: if these are the first below the band, they start at its lower
        // edge and need no further gap.
        if (i == inBand)
            top = band.bottom() + belowBand * m_scale;
        else if (i == inBandAtFirst()) // names
            top += gapBeforeNames;
        QRectF place(column.left(), top, column.width(), m_words[i].height);
        if (i == m_title)
            place = balanced(m_words[i], place);
        // Texts above the title stand at the bottom of their boxes and those after it at the top,
        // so they stay close to the title even if another program shows them lower or higher than
        // measured.
        this->place(m_words[i], place, i < m_title ? "b" : i == m_title ? (inBand == 1 ? "ctr" : "b") : "t");
        top = place.bottom() + gapAfter(i);
        // An empty ink marks texts below the band, which are judged against the ground instead of
        // the panel.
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
        // A colour of the user's own stays as long as it can be read on the panel; black, white
        // and grey give way to the ink.
        if (!ink.isEmpty() && (isPlain(present) || contrast(present, panel) < readableContrast))
            setFill(letters, ink);
        else if (ink.isEmpty() && contrast(present, ground) < readableContrast)
            setFill(
                letters,
                inks.readable(contrast(Qt::white, ground) > contrast(Qt::black, ground) ? "#FFFFFF" : "tx1", ground));
        if (!isTitle(words))
            continue;
        letters.remove_child("a:effectLst"); // shadows were meant for another ground
        // The empty list is needed: without it a shadow inherited from the layout would return.
        // The order of the elements is fixed by the format.
        putInOrder(letters.append_child("a:effectLst"));
        if (!isDarkAndBare())
            set(letters, "b", 1);
        // Written out, as an underline may be inherited and removing the attribute would not end
        // it.
        if (inherited.ofRun(run, "u"))
            set(letters, "u", "none");
    }
}

// As narrow as its lines allow, so that none is left with a lone word.
QRectF CoverSetter::balanced(const Words& words, QRectF box)
{
    constexpr double step = 0.02, narrowest = 0.4; // of its width
    constexpr double spare = 0.03;                 // too; other programs measure letters differently
    const double widest = box.width(), least = step * widest;
    const int rows = rowsIn(words, widest, words.by);
    double width = widest;
    // Each step of 2 % is tried before it is taken. If 1000 can shrink to 640 without another row
    // or a split word, the box becomes 670 with the spare 3 %. A single row keeps the full width.
    while (rows > 1 && width > narrowest * widest && rowsIn(words, width - least, words.by) <= rows &&
           !breaksWord(words, width - least, words.by))
        width -= least;
    width = std::min(widest, width + spare * widest);
    box.setWidth(width);
    // The box has to follow the alignment: of 330 saved, text at the right moves by all, centred
    // text by 165.
    if (m_align != QLatin1String("l"))
        box.translate((widest - width) / (m_align == QLatin1String("r") ? 1 : 2), 0);
    return box;
}

void CoverSetter::place(const Words& words, const QRectF& box, const char* anchor)
{
    const double fit = setFrame(words.shape, m_align, anchor);
    // A fill that merged with the ground would show on the panel. Renaming the element keeps its
    // place among the others.
    if (hasUnseenFill(words.shape)) {
        pugi::xml_node fill = at(words.shape).node.child("p:spPr").child("a:solidFill");
        fill.remove_children();
        fill.set_name("a:noFill");
    }
    // setFrame removes the font scale from the frame, so it has to be part of this factor or the
    // letters would come out too large.
    m_drawing.raised[words.shape] = words.by * words.fit * fit;
    // Both may be the same because setFrame sets the insets to 0.
    m_drawing.boxes[words.shape] = m_drawing.letters[words.shape] = box;
    m_heights[idOf(at(words.shape).node)] = box.height() + 0.6 * words.size * words.by;
}

bool CoverSetter::hasEffectsOnParagraphs(int shape) const
{
    const auto targets = descendants(m_drawing.slide.root(m_drawing.slide.slide()), "p:spTgt");
    // Only targets with p:txEl point into the text; an animation of the whole shape does not
    // depend on its paragraphs.
    return std::any_of(targets.begin(), targets.end(), [&](const pugi::xml_node& target) {
        return target.child("p:txEl") && target.attribute("spid").as_int() == idOf(at(shape).node);
    });
}

double CoverSetter::setFrame(int shape, const char* align, const char* anchor) const
{
    pugi::xml_node text = textBodyOf(at(shape).node);
    pugi::xml_node frame = text.child("a:bodyPr");
    // Read before the loop, which removes the element that holds the scale.
    const double fit = fontScaleOf(at(shape).node);
    for (const char* fitting : {"a:normAutofit", "a:spAutoFit", "a:noAutofit"})
        frame.remove_child(fitting);
    const pugi::xml_node fixed = frame.prepend_child("a:noAutofit");
    // The format wants the warp before the fitting, so it goes back in front.
    if (const pugi::xml_node warp = frame.child("a:prstTxWarp"))
        frame.insert_move_after(fixed, warp);
    // Zero is written out, because a missing inset would mean the inherited or usual one.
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
        // New properties go in front, as a:pPr must be the first element of its paragraph.
        const pugi::xml_node look = properties ? properties : paragraph.prepend_child("a:pPr");
        set(look, "algn", align);
        for (const char* indent : {"marL", "marR", "indent"}) // they would begin beside the others
            set(look, indent, 0);
    }
    return fit;
}
