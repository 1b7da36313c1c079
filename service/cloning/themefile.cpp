/*
 * Builds a theme from a bare one and a presentation: the bare theme gets the palette, colour
 * roles, faces and number, is fitted to the deck's page size, and then has its layouts dressed one
 * by one. For each, Writer takes the look of that kind of page, drops what would disturb texts,
 * places the title, copies ground and ornaments, and last picks inks by the contrast measured on a
 * GroundPicture of the same look. Scaling must precede dressing, since positions are in the deck's
 * page, and inks come last because contrast depends on where the words finally stand.
 */
#include "service/cloning/themefile.h"

#include "service/cloning/groundpicture.h"
#include "service/cloning/ornaments.h"
#include "service/composing/setting/looks.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"

#include <algorithm>

namespace
{

constexpr double groundShare = 0.6;   // of the page: so large an ornament is a part of the ground
constexpr double longestTitle = 0.45; // of the page's height
constexpr int veilOpacity = 72;       // percent
constexpr double edgeShare = 0.035;   // of the page: what is left of a picture that texts can't be read on
constexpr double leastEdgeContrast = 1.3;
constexpr double largestTextTitle = 40; // points, on a page of the usual size
constexpr double leastCoverTitle = 32;

// The nodes are handles into the open layout, so whatever is set through them ends up in the saved
// file. A layout without a title leaves `title` null, which callers test before they place it.
struct Words { // the placeholders of a layout
    pugi::xml_node title;
    QVector<pugi::xml_node> others; // from the top to the bottom, without footers
    QVector<pugi::xml_node> footers;
};

Words wordsOf(const pugi::xml_node& layout)
{
    Words words;
    for (const pugi::xml_node shape : shapesIn(layout.child("p:cSld").child("p:spTree"))) {
        const QString kind = placeholderKind(shape);
        if (kind == "title")
            words.title = shape;
        else if (kind == "footer")
            words.footers.append(shape);
        else if (!kind.isEmpty())
            words.others.append(shape);
    }
    // Shapes with equal tops keep their order in the tree. The stacking in placeCoverWords relies
    // on this sorting.
    std::ranges::stable_sort(words.others, {}, [](const pugi::xml_node& shape) { return boxOf(shape).top(); });
    return words;
}

// The ink goes into the list style, for letters without a colour of their own, and into the
// properties of runs, which would otherwise override it. An empty list style first gets five
// levels; one that has levels keeps just those.
void setInk(const pugi::xml_node& shape, const QString& ink)
{
    pugi::xml_node styles = textBodyOf(shape).child("a:lstStyle");
    if (!styles.first_child())
        for (int level = 1; level <= 5; ++level)
            styles.append_child(("a:lvl" + std::to_string(level) + "pPr").c_str()).append_child("a:defRPr");
    for (const pugi::xml_node level : styles.children())
        if (const pugi::xml_node letters = level.child("a:defRPr"))
            setFill(letters, ink);
    for (const pugi::xml_node letters : descendants(textBodyOf(shape), "a:rPr"))
        setFill(letters, ink);
}

void setStyle(const pugi::xml_node& shape, const TitleLook& title, double size)
{
    set(textBodyOf(shape).child("a:bodyPr"), "anchor", title.anchor);
    for (const pugi::xml_node level : textBodyOf(shape).child("a:lstStyle").children())
        set(level, "algn", title.align);
    for (const pugi::xml_node paragraph : descendants(textBodyOf(shape), "a:pPr"))
        set(paragraph, "algn", title.align);
    // Both the defaults of the levels and the runs' own properties are set, because the latter
    // win. Sizes are stored in hundredths of a point: 40 becomes 4000.
    for (const char* name : {"a:defRPr", "a:rPr"})
        for (const pugi::xml_node letters : descendants(textBodyOf(shape), name)) {
            set(letters, "sz", std::lround(size * 100));
            set(letters, "b", title.isBold ? 1 : 0);
        }
}

// A plain rectangle.
pugi::xml_node appendPlate(pugi::xml_node tree, const QRectF& box, const QString& ink)
{
    // The new id is one above the last in the tree, so that it clashes with no other shape there.
    // The box in the markup merely provides the elements that setBox fills in afterwards. The
    // plate is appended, thus in front; callers move it to where it belongs.
    const pugi::xml_node plate = appendMarkup(
        tree,
        QString("<p:sp><p:nvSpPr><p:cNvPr id=\"%1\" name=\"Plate\"/><p:cNvSpPr/><p:nvPr userDrawn=\"1\"/></p:nvSpPr>"
                "<p:spPr><a:xfrm><a:off x=\"0\" y=\"0\"/><a:ext cx=\"1\" cy=\"1\"/></a:xfrm>"
                "<a:prstGeom prst=\"rect\"><a:avLst/></a:prstGeom><a:solidFill>%2</a:solidFill><a:ln><a:noFill/></a:ln>"
                "</p:spPr></p:sp>")
            .arg(lastIdIn(tree) + 1)
            .arg(colorMarkup(ink)));
    setBox(plate, box);
    return plate;
}

class Writer
{
public:
    // The deck must have at least one slide, whose file serves as the source, and both deck and
    // file must outlive the writer, which keeps references to them. The copier is built from
    // m_source, so that member has to stay declared before it.
    Writer(const SourceDeck& deck, SlideFile& file)
        : m_deck(deck)
        , m_source(deck.slides().first().file)
        , m_file(file)
        , m_page({}, deck.size())
        , m_scale(scaleBetween(QSizeF(960, 540), deck.size()))
        , m_copier(m_source, file)
    {
    }

    void dress(const QString& layout, PageKind kind);
    OrnamentCopier& copier() { return m_copier; }

private:
    bool isGround(const Ornament& ornament) const
    {
        // Just the part on the page counts, however far a picture hangs over. On a page of 960 by
        // 540 the limit is 311040: a band of 960 by 330 (316800) is ground, one of 960 by 320
        // (307200) is not.
        return areaOf(ornament.box & m_page) > groundShare * areaOf(m_page);
    }
    QVector<Ornament> withoutObstacles(const PageLook& look, const QVector<pugi::xml_node>& texts) const;
    QRectF clearOfOrnaments(QRectF box, const QVector<Ornament>& ornaments) const;
    bool placeCoverWords(const Words& words, const TitleLook& title, const QVector<Ornament>& ornaments) const;
    void placeTextTitle(const Words& words, const TitleLook& title, const QVector<Ornament>& ornaments) const;
    bool isRestless(const PageLook& look, const QVector<pugi::xml_node>& texts) const;
    void dressPlainly(PageLook& look, const QVector<pugi::xml_node>& texts, const QString& layout);
    QRectF belowBand(const GroundPicture& ground, const QRectF& room, const QColor& ink) const;
    void placeFooters(const Words& words, const GroundPicture& ground, const QColor& ink) const;
    void makeReadable(const Words& words, GroundPicture& ground, const PageLook& look, const QString& layout,
                      bool isCoverLike);

    const SourceDeck& m_deck;
    const SlideFile& m_source;
    SlideFile& m_file;
    const QRectF m_page;
    const double m_scale;
    OrnamentCopier m_copier;
};

// What reaches into the room of the user's content may only lie there when texts can be read on it.
QVector<Ornament> Writer::withoutObstacles(const PageLook& look, const QVector<pugi::xml_node>& texts) const
{
    const Theme theme(m_file);
    QVector<Ornament> kept;
    for (const Ornament& ornament : look.ornaments) {
        const bool reachesIn = std::ranges::any_of(texts, [&](const pugi::xml_node& text) {
            const QRectF room = boxOf(text);
            // A straight line has a box without any area, so it is grown a little to have
            // something to intersect. Touching up to a hundredth of the room is tolerated.
            return areaOf(grown(ornament.box, 0.5) & room) > 0.01 * areaOf(room);
        });
        if (!reachesIn || isGround(ornament)) {
            kept.append(ornament);
            continue;
        }
        // Painted without its neighbours, so that the contrast measured is this ornament's own and
        // not that of another one lying over it.
        PageLook alone = look;
        alone.ornaments = {ornament};
        const GroundPicture picture(m_source, alone);
        const bool isReadable = std::ranges::all_of(texts, [&](const pugi::xml_node& text) {
            const QRectF covered = ornament.box & boxOf(text);
            return covered.isEmpty() || picture.contrastIn(covered, theme.color("tx1")) >= readableContrast;
        });
        // Words and connecting lines go even where the contrast would do, as they would run
        // through the user's text.
        if (isReadable && !hasWords(ornament.shape) && !is(ornament.shape, "p:cxnSp"))
            kept.append(ornament);
    }
    return kept;
}

// Whether no colour of text can be read all over the room for texts.
bool Writer::isRestless(const PageLook& look, const QVector<pugi::xml_node>& texts) const
{
    const GroundPicture ground(m_source, look);
    // One such room is enough. Placeholders without a frame of their own are passed over. For the
    // others the best ink that can be found, starting from the text colour, is measured, so a
    // ground that merely needs another ink is not restless.
    return std::ranges::any_of(texts, [&](const pugi::xml_node& text) {
        const QRectF room = boxOf(text);
        return frameOf(text) &&
               ground.contrastIn(room, ground.readable(Theme(m_file).color("tx1"), room)) < readableContrast;
    });
}

// The ground's own colour instead of its picture, of which only the outermost edges stay.
void Writer::dressPlainly(PageLook& look, const QVector<pugi::xml_node>& texts, const QString& layout)
{
    // Painted before the look is changed below: both the plain colour and those of the edges are
    // taken from the picture that is about to go.
    const GroundPicture ground(m_source, look);
    // The colour that prevails where the texts will stand, or on the whole page if the layout has
    // no such room.
    const QColor plain = ground.commonest(texts.isEmpty() ? m_page : boxOf(texts.first()));
    pugi::xml_node body = m_file.root(layout).child("p:cSld");
    body.remove_child("p:bg");
    pugi::xml_document made;
    // The background has to be the first child of p:cSld, hence prepended. It is copied because
    // `made` is a document of its own that ends with this function.
    body.prepend_copy(appendMarkup(made, "<p:bg><p:bgPr><a:solidFill>" + colorMarkup(m_copier.inkOf(plain)) +
                                             "</a:solidFill><a:effectLst/></p:bgPr></p:bg>"));
    // The look is changed along with the layout, since dress() goes on to copy and paint from it.
    // Ornaments as large as the ground must leave it too, or they would cover the plain colour.
    look.groundPart.clear();
    look.ground = plain;
    const auto grounds = std::ranges::remove_if(look.ornaments, [&](const Ornament& one) { return isGround(one); });
    look.ornaments.erase(grounds.begin(), grounds.end());

    // On a page of 960 by 540 the strips are 33.6 wide at the sides and 18.9 high at top and
    // bottom.
    const double x = edgeShare * m_page.width(), y = edgeShare * m_page.height();
    pugi::xml_node tree = body.child("p:spTree");
    for (const QRectF& edge : {QRectF(0, 0, x, m_page.height()), QRectF(m_page.right() - x, 0, x, m_page.height()),
                               QRectF(0, 0, m_page.width(), y), QRectF(0, m_page.bottom() - y, m_page.width(), y)}) {
        const QColor color = ground.commonest(edge);
        // An edge that hardly differs from the plain colour gets no strip. The others go right
        // after p:grpSpPr, behind all other shapes. Each new one lands behind the former, so at
        // the corners the side strips cover those of top and bottom.
        if (contrast(color, plain) > leastEdgeContrast)
            tree.insert_move_after(appendPlate(tree, edge, m_copier.inkOf(color)), tree.child("p:grpSpPr"));
    }
}

// Shrinks the box step by step; each ornament is compared with what the former ones have left of
// it.
QRectF Writer::clearOfOrnaments(QRectF box, const QVector<Ornament>& ornaments) const
{
    for (const Ornament& ornament : ornaments) {
        const bool isSmall = !is(ornament.shape, "p:cxnSp") && areaOf(ornament.box) < 0.1 * areaOf(box);
        // Marks are what a title must not run into: small shapes, groups, pictures and anything
        // with words. A large plain shape is none, so a title may stay on a panel; neither is a
        // single connecting line.
        const bool isMark = isSmall || is(ornament.shape, "p:grpSp") || hasWords(ornament.shape) ||
                            !descendants(ornament.shape, "a:blip").empty();
        if (!isMark || isGround(ornament) || !box.intersects(ornament.box))
            continue;
        const double gap = 8 * m_scale;
        // A detour that leaves 40 percent of the box or less is not taken, and the overlap stays:
        // of 400 by 100, more than 16000 must remain.
        if (const QRectF clear = clearOf(box, grown(ornament.box, gap)); areaOf(clear) > 0.4 * areaOf(box))
            box = clear;
    }
    return box;
}

// The title stands as in the source; the lines that go with it follow below. False where there is no room for them.
bool Writer::placeCoverWords(const Words& words, const TitleLook& title, const QVector<Ornament>& ornaments) const
{
    const double edge = 24 * m_scale;
    const double size = std::max(title.size, leastCoverTitle * m_scale);
    QRectF box = title.box & m_page.adjusted(edge, edge, -edge, -edge);
    // Decided before anything is moved, so that after a refusal dress() still finds the layout's
    // own boxes to fall back on.
    if (box.width() < 0.25 * m_page.width() || box.height() < title.size)
        return false;
    box.setHeight(std::clamp(box.height(), size * 2.3, longestTitle * m_page.height()));
    box = clearOfOrnaments(box, ornaments);
    // The title's place in the layout, not in the source, tells which lines belong above it and
    // which below.
    const double gap = 6 * m_scale, titleTop = boxOf(words.title).top();
    double above = 0, below = 0;
    for (const pugi::xml_node& shape : words.others)
        (boxOf(shape).top() < titleTop ? above : below) += boxOf(shape).height() + gap;
    // The lowest top at which the title and all lines below it still end above the margin. With a
    // page 540 high, an edge of 24, a title of 120 and two lines of 40 with gaps of 6, that is 540
    // - 24 - 92 - 120 = 304; a title at 350 moves up to there.
    const double lowest = m_page.bottom() - edge - below - box.height();
    // The lower limit is itself held to `lowest`, as std::clamp needs its limits in order. When
    // room is short, the lines below the title win over those above.
    box.moveTop(std::clamp(box.top(), std::min(edge + above, lowest), lowest));
    // `above` includes one gap per line, so the last line above ends one gap before the title.
    // Both cursors then run downwards, which keeps the lines in their order.
    double up = box.top() - above, down = box.bottom() + gap;
    for (const pugi::xml_node& shape : words.others) {
        const bool isAbove = boxOf(shape).top() < titleTop;
        double& top = isAbove ? up : down;
        const double height = boxOf(shape).height();
        // Each shape is moved once, after its old top and height have been read. Lines above are
        // anchored at the bottom and lines below at the top, so that both keep close to the title.
        setBox(shape, {box.left(), top, box.width(), height});
        set(textBodyOf(shape).child("a:bodyPr"), "anchor", isAbove ? "b" : "t");
        for (const pugi::xml_node level : textBodyOf(shape).child("a:lstStyle").children())
            set(level, "algn", title.align);
        for (const pugi::xml_node paragraph : descendants(textBodyOf(shape), "a:pPr"))
            set(paragraph, "algn", title.align);
        top += height + gap;
    }
    setBox(words.title, box);
    setStyle(words.title, title, size);
    return true;
}

void Writer::placeTextTitle(const Words& words, const TitleLook& title, const QVector<Ornament>& ornaments) const
{
    // The body stays where it is; the title has to end above its topmost shape. Without any shape,
    // a usual height for a title area stands in.
    double bodyTop = m_page.height();
    for (const pugi::xml_node& shape : words.others)
        bodyTop = std::min(bodyTop, boxOf(shape).top());
    if (words.others.isEmpty())
        bodyTop = 112 * m_scale;
    QRectF box = title.box & m_page;
    // The source's box is used if it holds a line of its own size, is wider than 30 percent of the
    // page and ends at most 2 points below the top of the body. Otherwise the layout's box stays,
    // but the source's style is applied all the same.
    const bool fits = box.height() >= title.size && box.width() > 0.3 * m_page.width() && box.bottom() <= bodyTop + 2;
    setBox(words.title, clearOfOrnaments(fits ? box : boxOf(words.title), ornaments));
    setStyle(words.title, title, std::min(title.size, largestTextTitle * m_scale));
}

// Where a band of the ground reaches into the room, the words begin below it.
QRectF Writer::belowBand(const GroundPicture& ground, const QRectF& room, const QColor& ink) const
{
    // A strip one line high is tried further and further down, 2 points at a time. On a page 540
    // high the search ends before 64.8, so the last try is at 64. The bottom of the room stays,
    // and if no strip can be read on, so does the top.
    const double line = 24 * m_scale, step = 2 * m_scale, most = 0.12 * m_page.height();
    for (double down = 0; down < most; down += step)
        if (ground.contrastIn({room.left(), room.top() + down, room.width(), line}, ink) >= readableContrast)
            return room.adjusted(0, down, 0, 0);
    return room;
}

// They stand in one line. Where the edge of a band runs through it, they go into the band together, or above it.
void Writer::placeFooters(const Words& words, const GroundPicture& ground, const QColor& ink) const
{
    // One shift must suit all footers, and none may leave the page. Each may take an ink of its
    // own, as long as it can be read there.
    const auto fit = [&](double down) {
        return std::ranges::all_of(words.footers, [&](const pugi::xml_node& footer) {
            const QRectF box = boxOf(footer).translated(0, down);
            return m_page.contains(box) && ground.contrastIn(box, ground.readable(ink, box)) >= readableContrast;
        });
    };
    const double step = 2 * m_scale, most = 0.06 * m_page.height();
    // Downwards first, then upwards, and no shift before either, so footers that are readable as
    // they stand don't move. On a page 540 high they move by at most 32 points; if nothing fits,
    // they stay.
    for (const double direction : {step, -step})
        for (double down = 0; std::abs(down) < most; down += direction) {
            if (!fit(down))
                continue;
            for (const pugi::xml_node& footer : words.footers)
                if (down != 0 && frameOf(footer))
                    setBox(footer, boxOf(footer).translated(0, down));
            return;
        }
}

// `ground` is changed on the way: a veil laid for one shape counts for the inks of those that
// follow.
void Writer::makeReadable(const Words& words, GroundPicture& ground, const PageLook& look, const QString& layout,
                          bool isCoverLike)
{
    const Theme theme(m_file);
    const auto write = [&](const pugi::xml_node& shape, const QColor& wanted, bool mayDim) {
        const QRectF box = boxOf(shape);
        if (!frameOf(shape))
            return;
        // Large letters may keep a colour in which small ones would be lost.
        QColor ink =
            ground.readable(wanted, box, placeholderKind(shape) == "title" ? visibleContrast : readableContrast);
        // Reached when even the best ink can't be seen. Light letters get a dark veil and dark
        // letters a light one.
        if (mayDim &&
            ground.contrastIn(box, ink) < visibleContrast) { // a restless picture: it is dimmed behind the words
            const bool isLight = ink.lightness() > 127;
            QColor veil = isLight ? Qt::black : Qt::white;
            veil.setAlphaF(veilOpacity / 100.0);
            pugi::xml_node tree = m_file.root(layout).child("p:cSld").child("p:spTree");
            const QRectF wide = grown(box, 8 * m_scale) & m_page;
            // The copier gives either a plain colour, starting with #, or a name. With a name the
            // opacity is written into the string; a plain colour gets an alpha element below, in
            // thousandths of a percent: 72 becomes 72000.
            const QString name = m_copier.inkOf(isLight ? Qt::black : Qt::white);
            const QString see = name.startsWith('#') ? name : name + QString(" @%1").arg(veilOpacity);
            const pugi::xml_node plate = appendPlate(tree, wide, see);
            if (name.startsWith('#'))
                set(descendants(plate, "a:srgbClr").front().append_child("a:alpha"), "val", veilOpacity * 1000);
            // At the end of the tree, where it was appended, the plate would lie over the words.
            tree.insert_move_before(plate, words.title);
            // The painted ground knows nothing of the new plate unless it is told, and the ink has
            // to be chosen again for what is now behind the words.
            ground.veil(wide, veil);
            ink = ground.readable(ink, box);
        }
        // Body text in the theme's own text colour is left alone and goes on inheriting it.
        if (ink != theme.color("tx1") || placeholderKind(shape) != "body")
            setInk(shape, m_copier.inkOf(ink));
    };
    const QColor titleInk = look.title ? look.title->ink : theme.color("tx2");
    if (words.title)
        write(words.title, titleInk, true);
    for (const pugi::xml_node& shape : words.others) {
        // Texts take the theme's text colour where it can be read, else they start from the
        // title's ink, which was at least chosen for this ground. On cover-like pages they are
        // never veiled and don't move here, since their place was settled with the title.
        const bool suits = ground.contrastIn(boxOf(shape), theme.color("tx1")) >= readableContrast;
        if (suits && !isCoverLike && frameOf(shape))
            setBox(shape, belowBand(ground, boxOf(shape), theme.color("tx1")));
        write(shape, suits ? theme.color("tx1") : titleInk, !isCoverLike);
    }
    // Before their inks are written, because those depend on where the footers end up.
    placeFooters(words, ground, theme.color("tx1"));
    for (const pugi::xml_node& shape : words.footers)
        write(shape, theme.color("tx1"), false);
}

// Settles the look first, then the places of the words, then copies, and measures contrast last. A
// step moved forward would work with ornaments that are dropped later or boxes that still change.
void Writer::dress(const QString& layout, PageKind kind)
{
    PageLook look = m_deck.look(kind);
    const Words words = wordsOf(m_file.root(layout));
    const bool isCoverLike = kind != PageKind::Text && kind != PageKind::Contents;
    // Pages for the user's content are cleared first, so that the title below needs to avoid just
    // the ornaments that remain. On cover, section and end pages the ornaments stay and the words
    // give way.
    if (!isCoverLike) {
        look.ornaments = withoutObstacles(look, words.others);
        if (isRestless(look, words.others))
            dressPlainly(look, words.others, layout);
    }
    if (isCoverLike && words.title) {
        // Without a title to follow, or without room for it, the layout's own arrangement stays
        // and its boxes merely step aside from marks.
        if (!look.title || !placeCoverWords(words, *look.title, look.ornaments))
            for (const pugi::xml_node shape : words.others + QVector{words.title})
                if (frameOf(shape))
                    setBox(shape, clearOfOrnaments(boxOf(shape), look.ornaments));
    } else if (look.title && words.title) {
        placeTextTitle(words, *look.title, look.ornaments);
    }
    m_copier.copyGround(look, layout);
    m_copier.copy(look, look.ornaments, layout);
    GroundPicture ground(m_source, look);
    makeReadable(words, ground, look, layout, isCoverLike);
}

// The names are compared exactly with those in the bare theme. A layout renamed there is dressed
// as a text page without any error.
PageKind kindOfLayout(const QString& name)
{
    return name == "标题幻灯片"   ? PageKind::Cover
           : name == "目录"       ? PageKind::Contents
           : name == "节标题"     ? PageKind::Section
           : name == "末尾幻灯片" ? PageKind::End
                                  : PageKind::Text;
}

QStringList layoutsOf(const SlideFile& file)
{
    QStringList layouts;
    for (const Relation& relation : file.relations(file.master()))
        if (relation.type == "slideLayout")
            layouts.append(relation.target);
    return layouts;
}

void setFaces(const SlideFile& file, const Faces& faces)
{
    const pugi::xml_node fonts =
        file.root(file.target(file.master(), "theme")).child("a:themeElements").child("a:fontScheme");
    // Latin and East Asian faces are set apart from each other; where one is empty, the bare
    // theme's face stays.
    for (const auto& [name, pair] : {std::pair("a:majorFont", faces.titles), {"a:minorFont", faces.texts}}) {
        if (!pair.latin.isEmpty())
            set(fonts.child(name).child("a:latin"), "typeface", pair.latin);
        if (!pair.asian.isEmpty())
            set(fonts.child(name).child("a:ea"), "typeface", pair.asian);
    }
}

// The bare theme's number stands in the tags of its master, layouts, slides and shapes.
void setNumber(const SlideFile& file, int number)
{
    QString former;
    QStringList pages = file.slides() + layoutsOf(file) + QStringList{file.master()};
    const auto forEachTag = [&](auto visit) {
        for (const QString& page : qAsConst(pages))
            for (const Relation& relation : file.relations(page))
                if (relation.type == "tags")
                    for (const pugi::xml_node tag : file.root(relation.target).children())
                        visit(tag);
    };
    // Two rounds, because tags that contain the number may come before the one that tells what it
    // is.
    forEachTag([&](const pugi::xml_node& tag) {
        if (qstrcmp(tag.attribute("name").value(), "OVO_VQ_TEMPLATE_INDEX") == 0)
            former = tag.attribute("val").value();
    });
    forEachTag([&](const pugi::xml_node& tag) {
        const QString value = QString::fromUtf8(tag.attribute("val").value());
        // Every occurrence within a value is replaced: with 20 as the former number and 7 as the
        // new one, "a20_3" becomes "a7_3". If no former number was found, nothing is touched.
        if (!former.isEmpty() && value.contains(former))
            set(tag, "val", QString(value).replace(former, QString::number(number)));
    });
}

} // namespace

// Empty when the bare theme can't be opened. The deck must have a slide: its first one stands in
// as the example when there is no text page, and Writer reads its file.
QByteArray themeFileOf(const SourceDeck& deck, const Palette& palette, const Faces& faces, const QByteArray& bareTheme,
                       int number)
{
    std::optional<SlideFile> file = SlideFile::open(bareTheme);
    if (!file)
        return {};
    const SourceSlide* text = deck.exampleOf(PageKind::Text);
    const SourceSlide& example = text ? *text : deck.slides().first();

    recolour(*file, palette.colors);
    pugi::xml_node map = file->root(file->master()).child("p:clrMap");
    // A dark palette keeps its light and dark slots and swaps the roles instead, so background
    // roles point to the dark colours and text roles to the light ones. Colours that were not
    // worked out come with the source master's own map; a light palette that was worked out keeps
    // the bare theme's.
    if (palette.isDark) {
        for (const auto& [role, color] : {std::pair("bg1", "dk1"), {"tx1", "lt1"}, {"bg2", "dk2"}, {"tx2", "lt2"}})
            set(map, role, color);
    } else if (!palette.isWorkedOut) {
        for (const pugi::xml_attribute role : example.file.root(example.file.master()).child("p:clrMap").attributes())
            set(map, role.name(), role.value());
    }
    setFaces(*file, faces);
    setNumber(*file, number);

    const QStringList layouts = layoutsOf(*file);
    // Everything with positions is scaled together, slides, layouts and master, and the page size
    // in the presentation part follows, in EMU: 960 points are 12192000. Writer measures in the
    // deck's page, so this has to be done before it starts.
    if (const QTransform transform = transformBetween({{}, file->size()}, {{}, deck.size()}); !transform.isIdentity()) {
        for (const QString& page : file->slides() + layouts + QStringList{file->master()})
            fitPage(file->root(page), transform);
        pugi::xml_node size = file->root(file->target("", "officeDocument")).child("p:sldSz");
        set(size, "cx", emu(deck.size().width()));
        set(size, "cy", emu(deck.size().height()));
    }

    Writer writer(deck, *file);
    writer.copier().copyFormats(example.file.target(example.file.master(), "theme"));
    for (const QString& layout : layouts)
        writer.dress(layout,
                     kindOfLayout(QString::fromUtf8(file->root(layout).child("p:cSld").attribute("name").value())));
    return file->save();
}
