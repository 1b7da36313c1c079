/*
 * Builds the slide's click animation in which pictures in one place replace each other, and fits a
 * picture to the frame they share. The markup is put together as strings from the inside out:
 * target, behaviour, effect, then one click. letTakeTurns first finds or makes the main sequence,
 * appends the clicks there, and numbers the time nodes last. Until then new nodes carry the id 0
 * as a mark.
 */
#include "service/composing/setting/turns.h"

#include "service/package/markup.h"

#include <algorithm>

namespace
{

const QString atOnce = "<p:stCondLst><p:cond delay=\"0\"/></p:stCondLst>";

QString targetOf(int picture)
{
    return QString("<p:tgtEl><p:spTgt spid=\"%1\"/></p:tgtEl>").arg(picture);
}

QString visibility(int picture, const char* value, int after)
{
    return QString("<p:set><p:cBhvr><p:cTn id=\"0\" dur=\"1\" fill=\"hold\"><p:stCondLst><p:cond "
                   "delay=\"%1\"/></p:stCondLst>"
                   "</p:cTn>%2<p:attrNameLst><p:attrName>style.visibility</p:attrName></p:attrNameLst></p:cBhvr><p:to>"
                   "<p:strVal val=\"%3\"/></p:to></p:set>")
        .arg(after)
        .arg(targetOf(picture), value);
}

QString filter(int picture, const char* way, const QString& name)
{
    return QString("<p:animEffect transition=\"%1\" filter=\"%2\"><p:cBhvr><p:cTn id=\"0\" dur=\"1000\"/>%3</p:cBhvr>"
                   "</p:animEffect>")
        .arg(way, name, targetOf(picture));
}

QString effect(const QString& preset, const char* start, const QString& behaviours)
{
    return QString("<p:par><p:cTn id=\"0\" %1 fill=\"hold\" "
                   "nodeType=\"%2\">%3<p:childTnLst>%4</p:childTnLst></p:cTn></p:par>")
        .arg(preset, start, atOnce, behaviours);
}

QString change(int former, int next, const QString& way)
{
    const bool wipes = way == "wipe";
    const QString enters = effect(
        QString("presetID=\"%1\" presetClass=\"entr\" presetSubtype=\"%2\"").arg(wipes ? 22 : 10).arg(wipes ? 8 : 0),
        "clickEffect", visibility(next, "visible", 0) + filter(next, "in", wipes ? "wipe(left)" : "fade"));
    // Leaving runs with the entrance on the same click. The fade lasts 1000 milliseconds and the
    // picture is hidden at 999; hidden at the start, it would vanish before it could fade.
    const QString leaves = effect("presetID=\"10\" presetClass=\"exit\" presetSubtype=\"0\"", "withEffect",
                                  filter(former, "out", "fade") + visibility(former, "hidden", 999));
    // The outer node waits without end until a click starts it; the inner ones then begin at once.
    return QString(
               "<p:par><p:cTn id=\"0\" fill=\"hold\"><p:stCondLst><p:cond delay=\"indefinite\"/></p:stCondLst>"
               "<p:childTnLst><p:par><p:cTn id=\"0\" fill=\"hold\">%1<p:childTnLst>%2%3</p:childTnLst></p:cTn></p:par>"
               "</p:childTnLst></p:cTn></p:par>")
        .arg(atOnce, enters, leaves);
}

// What clicks bring one after another; made where the slide has none.
pugi::xml_node clicksOf(pugi::xml_node slide)
{
    const auto find = [&] {
        return slide.child("p:timing").select_node(".//p:cTn[@nodeType='mainSeq']/p:childTnLst").node();
    };
    if (const pugi::xml_node present = find())
        return present;
    const QString end = "<p:tgtEl><p:sldTgt/></p:tgtEl></p:cond>";
    const QString sequence = "<p:seq concurrent=\"1\" nextAc=\"seek\"><p:cTn id=\"0\" dur=\"indefinite\" "
                             "nodeType=\"mainSeq\"><p:childTnLst/></p:cTn>"
                             "<p:prevCondLst><p:cond evt=\"onPrev\" delay=\"0\">" +
                             end +
                             "</p:prevCondLst><p:nextCondLst><p:cond evt=\"onNext\" "
                             "delay=\"0\">" +
                             end + "</p:nextCondLst></p:seq>";
    // Timing without a main sequence keeps what it has, and the sequence joins it under the root.
    // Where even the root is lacking, the timing is replaced below.
    if (pugi::xml_node root = slide.child("p:timing").select_node("p:tnLst/p:par/p:cTn/p:childTnLst").node()) {
        appendMarkup(root, sequence);
        return find();
    }
    slide.remove_child("p:timing");
    appendMarkup(slide,
                 "<p:timing><p:tnLst><p:par><p:cTn id=\"0\" dur=\"indefinite\" restart=\"never\" nodeType=\"tmRoot\">"
                 "<p:childTnLst>" +
                     sequence + "</p:childTnLst></p:cTn></p:par></p:tnLst></p:timing>");
    // The extension list has to be the last child of a slide, so it goes behind the timing just
    // appended.
    if (const pugi::xml_node extensions = slide.child("p:extLst"))
        slide.append_move(extensions);
    return find();
}

} // namespace

void letTakeTurns(pugi::xml_node slide, const QVector<int>& pictures, const QString& way)
{
    const pugi::xml_node clicks = clicksOf(slide);
    // Each click swaps a neighbouring pair: ids 7, 9 and 4 give two clicks, 7 to 9 and 9 to 4, and
    // the last stays. Fewer than two pictures add no click.
    for (int i = 1; i < pictures.size(); ++i)
        appendMarkup(clicks, change(pictures[i - 1], pictures[i], way));
    int last = 0;
    // Time nodes need ids that differ within the slide. New ones go on from the highest present:
    // after 1 to 4 the first 0 becomes 5.
    const std::vector<pugi::xml_node> times = descendants(slide.child("p:timing"), "p:cTn");
    for (const pugi::xml_node& time : times)
        last = std::max(last, time.attribute("id").as_int());
    for (const pugi::xml_node& time : times)
        if (time.attribute("id").as_int() == 0)
            set(time, "id", ++last);
}

void coverFrame(const pugi::xml_node& picture, const QRectF& frame)
{
    constexpr double whole = 100000;
    constexpr int quarter = 90 * 60000;
    // The old size must be read before the box is set, as the growth of the margins is measured
    // against it.
    const QRectF own = boxOf(picture);
    const bool isOnSide = frameOf(picture).attribute("rot").as_int() / quarter % 2 != 0;
    QRectF box({}, isOnSide ? frame.size().transposed() : frame.size());
    box.moveCenter(frame.center());
    setBox(picture, box);

    pugi::xml_node fill = ownPictureFill(picture);
    const pugi::xml_node cut =
        fill.child("a:srcRect") ? fill.child("a:srcRect") : fill.insert_child_after("a:srcRect", fill.child("a:blip"));
    const auto addMargins = [&](const char* before, const char* behind, double growth) {
        const double from = cut.attribute(before).as_double();
        const double to = cut.attribute(behind).as_double();
        // The visible span grows with the frame, half at each side, so the picture keeps its
        // scale. With 10000 cut at both sides and a frame twice as wide, the margin is 40000 and
        // both cuts become -30000, which is empty space.
        const double margin = (whole - from - to) * (growth - 1) / 2;
        set(cut, before, std::lround(from - margin));
        set(cut, behind, std::lround(to - margin));
    };
    addMargins("l", "r", box.width() / own.width());
    addMargins("t", "b", box.height() / own.height());

    pugi::xml_node properties = shownForm(picture).child("p:spPr");
    for (const char* name : {"a:noFill", "a:solidFill", "a:gradFill", "a:blipFill", "a:pattFill", "a:grpFill"})
        properties.remove_child(name);
    const pugi::xml_node form =
        properties.child("a:custGeom") ? properties.child("a:custGeom") : properties.child("a:prstGeom");
    // The empty space around the picture gets the background colour, so that what lies beneath
    // doesn't show there. The fill must follow the form directly.
    appendMarkup(properties.insert_child_after("a:solidFill", form), "<a:schemeClr val=\"bg1\"/>");
}
