/*
 * Works on slide XML in place: the nodes handed in and out are pugixml handles into a living
 * document, so a change through one shows in the slide at once. Lookups lean on null nodes, so a
 * missing element runs through a chain of calls and comes out as a null node, zero or an empty
 * text. Questions about a shape mostly go through shownForm(), and writers append elements first
 * and then move them to where the schema's fixed order wants them.
 */
#include "service/package/markup.h"

#include <QStringList>

namespace
{

// Adds an element before looking inside it, so the result is in document order and a match within
// a match is found too. The starting node itself is not tested.
void collect(const pugi::xml_node& node, const char* name, std::vector<pugi::xml_node>& found)
{
    for (const pugi::xml_node child : node.children()) {
        if (is(child, name))
            found.push_back(child);
        collect(child, name, found);
    }
}

} // namespace

pugi::xml_node appendMarkup(pugi::xml_node parent, const QString& markup)
{
    const QByteArray bytes = markup.toUtf8();
    // Without parse_ws_pcdata_single a run that holds a single space would lose its text.
    parent.append_buffer(bytes.constData(), bytes.size(), pugi::parse_default | pugi::parse_ws_pcdata_single);
    return parent.last_child();
}

int positionOf(const pugi::xml_node& paragraph)
{
    int position = 0;
    for (pugi::xml_node other = paragraph.previous_sibling("a:p"); other; other = other.previous_sibling("a:p"))
        ++position;
    return position;
}

std::vector<pugi::xml_node> descendants(const pugi::xml_node& node, const char* name)
{
    std::vector<pugi::xml_node> found;
    collect(node, name, found);
    return found;
}

pugi::xml_node shownForm(const pugi::xml_node& shape)
{
    return is(shape, "mc:AlternateContent") ? shape.first_child().first_child() : shape;
}

// Looks directly beneath the picture, then in a nested mc:AlternateContent for a choice that
// requires p, and last in the fallback. Null when none of them has a fill.
pugi::xml_node pictureFill(const pugi::xml_node& picture)
{
    const pugi::xml_node form = shownForm(picture);
    const pugi::xml_node fill = form.child("p:blipFill");
    if (fill)
        return fill;
    // The application makes the second form everybody's choice once the user has edited it.
    const pugi::xml_node alternatives = form.child("mc:AlternateContent");
    const pugi::xml_node choice = alternatives.find_child_by_attribute("mc:Choice", "Requires", "p");
    return (choice ? choice : alternatives.child("mc:Fallback")).child("p:blipFill");
}

pugi::xml_node ownPictureFill(const pugi::xml_node& picture)
{
    const pugi::xml_node fill = pictureFill(picture);
    pugi::xml_node form = shownForm(picture);
    if (!fill || fill.parent() == form)
        return fill;
    const pugi::xml_node alternatives = form.child("mc:AlternateContent");
    // Move first and remove after: the fill lives inside the alternatives and would be destroyed
    // with them. Standing ahead of them, it keeps their place among the picture's children.
    const pugi::xml_node moved = form.insert_move_before(fill, alternatives);
    form.remove_child(alternatives);
    return moved;
}

// A child counts as a shape when identityOf() finds something. The tree's own p:nvGrpSpPr has its
// p:cNvPr one level too high for that, so it drops out. Groups are listed but not opened.
std::vector<pugi::xml_node> shapesIn(const pugi::xml_node& treeOrGroup)
{
    std::vector<pugi::xml_node> shapes;
    for (const pugi::xml_node child : treeOrGroup.children())
        if (identityOf(child))
            shapes.push_back(child);
    return shapes;
}

pugi::xml_node identityOf(const pugi::xml_node& shape)
{
    // The first child's name changes with the kind of shape, p:nvSpPr or p:nvPicPr for instance,
    // so it is taken by position.
    return shownForm(shape).first_child().child("p:cNvPr");
}

pugi::xml_node applicationPart(const pugi::xml_node& shape)
{
    return shownForm(shape).first_child().child("p:nvPr");
}

pugi::xml_node placeholderOf(const pugi::xml_node& shape)
{
    return applicationPart(shape).child("p:ph");
}

pugi::xml_node linkOf(const pugi::xml_node& shape)
{
    return identityOf(shape).child("a:hlinkClick");
}

int idOf(const pugi::xml_node& shape)
{
    return identityOf(shape).attribute("id").as_int();
}

int lastIdIn(const pugi::xml_node& tree)
{
    // A tree without ids gives 1. Searching descendants also counts the ids in both forms of a
    // shape, which shapesIn() would not show.
    int last = 1;
    for (const pugi::xml_node identity : descendants(tree, "p:cNvPr"))
        last = std::max(last, identity.attribute("id").as_int());
    return last;
}

pugi::xml_node findShape(const pugi::xml_node& tree, int id)
{
    for (const pugi::xml_node shape : shapesIn(tree)) {
        if (idOf(shape) == id)
            return shape;
        if (const pugi::xml_node member = is(shape, "p:grpSp") ? findShape(shape, id) : pugi::xml_node())
            return member;
    }
    return {};
}

pugi::xml_node frameOf(const pugi::xml_node& shape)
{
    const pugi::xml_node shown = shownForm(shape);
    // A graphic frame has p:xfrm directly beneath it, other shapes have a:xfrm within their
    // properties. Null is normal for a placeholder that takes its place from the layout.
    if (const pugi::xml_node frame = shown.child("p:xfrm"))
        return frame;
    return shown.child(is(shown, "p:grpSp") ? "p:grpSpPr" : "p:spPr").child("a:xfrm");
}

// Missing attributes read as 0, so a shape without a frame gives an empty box at the origin. An x
// of 914400 becomes 914400 / 12700 = 72 points.
QRectF boxOf(const pugi::xml_node& shape)
{
    const pugi::xml_node frame = frameOf(shape);
    const pugi::xml_node offset = frame.child("a:off");
    const pugi::xml_node size = frame.child("a:ext");
    return {offset.attribute("x").as_double() / emuPerPoint, offset.attribute("y").as_double() / emuPerPoint,
            size.attribute("cx").as_double() / emuPerPoint, size.attribute("cy").as_double() / emuPerPoint};
}

// Must run while a:ext still has the size the points were drawn for. Writing that size to w and h
// turns it into a scale: with cx 1270000 the path gets w 1270000, and a point at 635000 stays in
// the middle when cx becomes 2540000.
void measurePaths(const pugi::xml_node& properties)
{
    // Coordinates may also be names of guides, which are worked out from the shape's size. A path
    // with such a name in a point or an arc is left alone.
    const auto areNumbers = [](const std::vector<pugi::xml_node>& nodes) {
        return std::all_of(nodes.begin(), nodes.end(), [](const pugi::xml_node& node) {
            const auto values = node.attributes();
            return std::all_of(values.begin(), values.end(), [](const pugi::xml_attribute& value) {
                bool isNumber = false;
                QByteArray(value.value()).toDouble(&isNumber);
                return isNumber;
            });
        });
    };
    const pugi::xml_node size = properties.child("a:xfrm").child("a:ext");
    for (pugi::xml_node path : properties.child("a:custGeom").child("a:pathLst").children("a:path"))
        if (areNumbers(descendants(path, "a:pt")) && areNumbers(descendants(path, "a:arcTo")))
            for (const auto& [own, former] : {std::pair("w", "cx"), std::pair("h", "cy")})
                if (const long length = size.attribute(former).as_llong();
                    length > 0 && !path.attribute(own).as_llong())
                    set(path, own, length);
}

void setBox(pugi::xml_node shape, const QRectF& box)
{
    // Both forms get the box, so the shape stands in the same place whichever of them a program
    // shows.
    if (is(shape, "mc:AlternateContent")) {
        for (const pugi::xml_node form : shape.children())
            setBox(form.first_child(), box);
        return;
    }
    pugi::xml_node frame = frameOf(shape);
    // A shape without a frame gets its own. The schema wants it right behind the first child of a
    // graphic frame, and at the head of other shapes' properties.
    if (!frame && is(shape, "p:graphicFrame"))
        frame = shape.insert_child_after("p:xfrm", shape.first_child());
    else if (!frame)
        frame = shape.child(is(shape, "p:grpSp") ? "p:grpSpPr" : "p:spPr").prepend_child("a:xfrm");
    if (!frame.child("a:off"))
        frame.prepend_child("a:off");
    if (!frame.child("a:ext"))
        frame.insert_child_after("a:ext", frame.child("a:off"));
    // Has to come before the new size is written, as it reads the old one. If a:ext was only just
    // made, it finds no size and changes nothing.
    measurePaths(shape.child("p:spPr"));
    set(frame.child("a:off"), "x", emu(box.x()));
    set(frame.child("a:off"), "y", emu(box.y()));
    set(frame.child("a:ext"), "cx", std::max(0L, emu(box.width())));
    set(frame.child("a:ext"), "cy", std::max(0L, emu(box.height())));
}

pugi::xml_node textBodyOf(const pugi::xml_node& shapeOrCell)
{
    return is(shapeOrCell, "a:tc") ? shapeOrCell.child("a:txBody") : shownForm(shapeOrCell).child("p:txBody");
}

double fontScaleOf(const pugi::xml_node& shape)
{
    const pugi::xml_node fit = textBodyOf(shape).child("a:bodyPr").child("a:normAutofit");
    // Counted in thousandths of a percent: 62500 gives 0.625. Without the element or the attribute
    // the result is 1.
    return fit.attribute("fontScale").as_double(100000) / 100000;
}

std::vector<pugi::xml_node> runsOf(const pugi::xml_node& paragraph)
{
    std::vector<pugi::xml_node> runs;
    for (const pugi::xml_node piece : paragraph.children())
        if (is(piece, "a:r") || is(piece, "a:fld") || is(piece, "a:br"))
            runs.push_back(piece);
    return runs;
}

pugi::xml_node lettersOf(pugi::xml_node run)
{
    return run.child("a:rPr") ? run.child("a:rPr") : run.prepend_child("a:rPr");
}

QString textOfRun(const pugi::xml_node& piece)
{
    if (is(piece, "a:br"))
        return QStringLiteral("\v");
    if (is(piece, "a:r") || is(piece, "a:fld"))
        return QString::fromUtf8(piece.child("a:t").text().get());
    // An equation may come in two forms; reading the fallback alone keeps its words from appearing
    // twice. A child without words, such as a:pPr, gives an empty string.
    const pugi::xml_node fallback = piece.child("mc:Fallback");
    QString text; // of an equation
    for (const char* name : {"a:t", "m:t"})
        for (const pugi::xml_node words : descendants(fallback ? fallback : piece, name))
            text += QString::fromUtf8(words.text().get());
    return text;
}

// Puts the child before the first sibling that ranks higher, or at the end when there is none. A
// fill appended behind a:ln, a:effectLst and a:latin thus lands before a:effectLst. The siblings
// must be in order already, as they are not sorted.
pugi::xml_node putInOrder(pugi::xml_node child)
{
    static const QStringList ofText =
        QString("lnSpc spcBef spcAft buClrTx buClr buSzTx buSzPct buSzPts buFontTx buFont buNone buAutoNum buChar "
                "buBlip tabLst defRPr lnL lnR lnT lnB lnTlToBr lnBlToTr cell3D ln noFill solidFill gradFill blipFill "
                "pattFill grpFill effectLst effectDag highlight uLnTx uLn uFillTx uFill latin ea cs sym hlinkClick "
                "hlinkMouseOver rtl headers extLst")
            .split(' ');
    static const QStringList ofShape = QString("xfrm custGeom prstGeom noFill solidFill gradFill blipFill pattFill "
                                               "grpFill ln effectLst effectDag scene3d sp3d extLst")
                                           .split(' ');
    static const QStringList ofLine =
        QString("noFill solidFill gradFill pattFill prstDash custDash round bevel miter headEnd tailEnd extLst")
            .split(' ');
    pugi::xml_node parent = child.parent();
    const QStringList& order = is(parent, "p:spPr")                      ? ofShape
                               : qstrncmp(parent.name(), "a:ln", 4) == 0 ? ofLine
                                                                         : ofText;
    // Drops the prefix, so a:ln is looked up as ln. An unknown name ranks -1 and, as a sibling,
    // never stops the search.
    const auto rank = [&](const pugi::xml_node& node) { return order.indexOf(QString(node.name()).mid(2)); };
    for (const pugi::xml_node other : parent.children())
        if (rank(other) > rank(child))
            return parent.insert_move_before(child, other);
    return parent.append_move(child);
}

void setFill(pugi::xml_node properties, const QString& ink)
{
    // The schema allows one fill of whichever kind, so the old one goes before the new one comes.
    for (const char* name : {"a:noFill", "a:solidFill", "a:gradFill", "a:blipFill", "a:pattFill", "a:grpFill"})
        properties.remove_child(name);
    putInOrder(appendMarkup(properties,
                            ink.isEmpty() ? "<a:noFill/>" : "<a:solidFill>" + colorMarkup(ink) + "</a:solidFill>"));
}

// The old a:extLst goes first, so that a second call doesn't leave two lists. Other extensions of
// the link go with it.
void showInOwnInk(pugi::xml_node link)
{
    link.remove_child("a:extLst");
    appendMarkup(link, R"(<a:extLst><a:ext uri="{A12FA001-AC4F-418D-AE19-62706E023703}"><ahyp:hlinkClr val="tx" )"
                       R"(xmlns:ahyp="http://schemas.microsoft.com/office/drawing/2018/hyperlinkcolor"/>)"
                       "</a:ext></a:extLst>");
}

QString colorMarkup(const QString& ink)
{
    const auto share = [](const char* name, int percent) {
        return QString("<a:%1 val=\"%2\"/>").arg(name).arg(percent * 1000);
    };
    QStringList words = ink.split(' ', Qt::SkipEmptyParts);
    const QString name = words.isEmpty() ? QString("tx1") : words.takeFirst();
    QString changes;
    for (const QString& word : qAsConst(words)) {
        // For -25 the sign is read too, and 100 + -25 gives lumMod 75000. A plain 20 gives lumMod
        // 80000 and lumOff 20000, which takes a luminance of 0.5 to 0.5 * 0.8 + 0.2 = 0.6.
        if (word.startsWith('@'))
            changes += share("alpha", word.mid(1).toInt());
        else if (word.startsWith('-'))
            changes += share("lumMod", 100 + word.toInt());
        else
            changes += share("lumMod", 100 - word.toInt()) + share("lumOff", word.toInt());
    }
    if (name.startsWith('#'))
        return QString("<a:srgbClr val=\"%1\">%2</a:srgbClr>").arg(name.mid(1).toUpper(), changes);
    return QString("<a:schemeClr val=\"%1\">%2</a:schemeClr>").arg(name, changes);
}

pugi::xml_node appendTextBox(pugi::xml_node tree, int id, const QString& name, const QRectF& box,
                             const TextBoxLook& look, const QString& text)
{
    static const QString markup =
        R"(<p:sp><p:nvSpPr><p:cNvPr/><p:cNvSpPr txBox="1"/><p:nvPr/></p:nvSpPr><p:spPr><a:prstGeom prst="rect">)"
        R"(<a:avLst/></a:prstGeom><a:noFill/></p:spPr><p:txBody><a:bodyPr wrap="square" lIns="0" tIns="0" rIns="0" )"
        R"(bIns="0" anchor="%1"><a:normAutofit/></a:bodyPr><a:lstStyle/><a:p><a:pPr marL="0" indent="0" algn="%2">)"
        R"(<a:lnSpc><a:spcPct val="100000"/></a:lnSpc><a:spcBef><a:spcPts val="0"/></a:spcBef><a:buNone/></a:pPr>)"
        R"(<a:r><a:rPr lang="en-US" sz="%3" b="%4"><a:solidFill>%5</a:solidFill><a:latin typeface="+mn-lt"/>)"
        R"(<a:ea typeface="+mn-ea"/></a:rPr><a:t/></a:r></a:p></p:txBody></p:sp>)";
    // One arg() call fills the places together, so a %1 inside a value is not filled again. Sizes
    // are in hundredths of a point: 18 becomes 1800.
    pugi::xml_node shape =
        appendMarkup(tree, markup.arg(look.anchor, look.align, QString::number(std::lround(look.size * 100)),
                                      look.bold ? "1" : "0", colorMarkup(look.ink)));
    // p:extLst has to stay the last child of the tree.
    if (const pugi::xml_node extensions = tree.child("p:extLst"))
        tree.insert_move_before(shape, extensions);
    set(identityOf(shape), "id", id);
    set(identityOf(shape), "name", name);
    setBox(shape, box);
    // Set through pugixml and not through the markup, so that ampersands and angle brackets in the
    // text are escaped on writing.
    descendants(shape, "a:t").front().text() = text.toUtf8().constData();
    return shape;
}
