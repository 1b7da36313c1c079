/*
 * Reads a whole deck and tells what each kind of page looks like. The constructor does the
 * reading: it stretches tiled backgrounds, recognises each slide and its kind, and collects the
 * ornaments behind and on it with a signature for each of the slide's own. look() then takes the
 * slide most like the others of its kind, or a layout, or the look of another kind. Telling
 * ornaments from content relies on comparing signatures across all slides, so it can happen only
 * after the last slide is read.
 */
#include "service/cloning/sourcedeck.h"

#include "service/cloning/groundpicture.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"
#include "service/reading/neighbours.h"
#include "service/reading/recognition.h"

#include <algorithm>

namespace
{

constexpr double groundShare = 0.6; // of the page that a picture behind everything covers

// Any type not named here, an empty one too, counts as text.
PageKind kindOf(const QString& type)
{
    return type == "title"          ? PageKind::Cover
           : type == "contents"     ? PageKind::Contents
           : type == "sectionTitle" ? PageKind::Section
           : type == "endPage"      ? PageKind::End
                                    : PageKind::Text;
}

bool isCoverLike(PageKind kind)
{
    return kind != PageKind::Text && kind != PageKind::Contents;
}

bool isPicture(const pugi::xml_node& shape)
{
    return is(shape, "p:pic");
}

// Tables, charts, films and the hidden marks of templates decorate nothing.
bool canDecorate(const pugi::xml_node& shape)
{
    // A placeholder is there for content, so it is refused unless it is a picture with a frame of
    // its own. A group with a table or chart anywhere inside is refused as a whole.
    const pugi::xml_node application = applicationPart(shape);
    return (is(shape, "p:sp") || is(shape, "p:pic") || is(shape, "p:cxnSp") || is(shape, "p:grpSp")) &&
           (!placeholderOf(shape) || (isPicture(shape) && frameOf(shape))) &&
           !identityOf(shape).attribute("hidden").as_bool() && !application.child("a:videoFile") &&
           !application.child("a:audioFile") && descendants(shape, "p:graphicFrame").empty();
}

// Ornaments that look alike get the same string, by which isRepeated finds them on other slides.
QString signatureOf(const SlideFile& file, const Ornament& ornament, const Theme& theme)
{
    // Counts in steps of 3 points, so that small shifts often make no difference: x of 99 and of
    // 100 both give 33.
    const QRect box = QRectF(ornament.box.topLeft() / 3, ornament.box.size() / 3).toRect();
    QString look = theme.fillOf(ornament.shape).name(QColor::HexArgb);
    for (const pugi::xml_node blip : descendants(ornament.shape, "a:blip")) {
        // Relation ids may differ between parts that show the same picture, so its bytes are
        // compared instead, by their number and a hash of the first 4096.
        const QByteArray picture = file.bytes(file.targetOf(ornament.part, blip.attribute("r:embed").value()));
        look += QString(" %1 %2").arg(picture.size()).arg(qHash(picture.left(4096)));
    }
    return QString("%1 %2 %3 %4 %5 %6")
        .arg(ornament.shape.name())
        .arg(box.x())
        .arg(box.y())
        .arg(box.width())
        .arg(box.height())
        .arg(look);
}

bool saysLittle(const SlideContent& content)
{
    constexpr int mostOnCover = 150; // letters
    int letters = 0;
    for (const SlideShape& shape : content.shapes)
        letters += shape.text().size();
    return letters <= mostOnCover;
}

// The first page with a background wins, so callers list them from the slide to the master. Empty
// if none has one.
QString groundPartOf(const SlideFile& file, const QStringList& pages)
{
    for (const QString& page : pages)
        if (file.root(page).child("p:cSld").child("p:bg"))
            return page;
    return {};
}

bool showsMaster(const pugi::xml_node& page)
{
    // A page without the attribute shows its master.
    return page.attribute("showMasterSp").as_bool(true);
}

bool isNearly(const QColor& one, const QColor& other)
{
    constexpr int step = 8;
    // Each part must be less than 8 apart: 200 and 207 are near, 200 and 208 are not.
    return std::abs(one.red() - other.red()) < step && std::abs(one.green() - other.green()) < step &&
           std::abs(one.blue() - other.blue()) < step;
}

// The first run with words in the title's first shape speaks for the whole title. Gives nothing if
// there is no title or it holds only space.
std::optional<TitleLook> titleOf(const SourceSlide& slide)
{
    if (slide.reading.title.isEmpty() || slide.reading.title.first().parts.isEmpty())
        return {};
    const SlideShape& shape = slide.content.shapes[slide.reading.title.first().parts.first().shape];
    const Inheritance inheritance(slide.file, shape.node);
    for (const pugi::xml_node paragraph : textBodyOf(shape.node).children("a:p")) {
        for (const pugi::xml_node run : runsOf(paragraph)) {
            if (textOfRun(run).trimmed().isEmpty())
                continue;
            TitleLook title;
            title.box = shape.box;
            title.size = inheritance.sizeOf(run);
            title.ink = inheritance.inkOf(run, slide.theme);
            title.isBold = inheritance.ofRun(run, "b").as_bool();
            title.align = inheritance.ofParagraph(paragraph, "algn").as_string("l");
            title.anchor = inheritance.ofFrame("anchor").as_string("t");
            return title;
        }
    }
    return {};
}

} // namespace

// Looks through groups as well, so one word in a member makes the whole group count as text.
bool hasWords(const pugi::xml_node& shape)
{
    return std::ranges::any_of(descendants(shape, "a:t"), [](const pugi::xml_node& text) {
        return !QString::fromUtf8(text.child_value()).trimmed().isEmpty();
    });
}

// Keeps the order of the tree, on which the order of painting depends later.
QVector<Ornament> ornamentsOf(const SlideFile& file, const QString& part)
{
    QVector<Ornament> ornaments;
    for (const pugi::xml_node shape : shapesIn(file.root(part).child("p:cSld").child("p:spTree")))
        if (canDecorate(shape))
            ornaments.append({shape, part, boxOf(shape)});
    return ornaments;
}

// Ornaments point into the trees of the own copy.
SourceDeck::SourceDeck(const SlideFile& file)
    : m_file(file)
{
    const int count = m_file.slides().size();
    // Runs over all slides before anything is read, so that the copies of the file made below
    // start from stretched backgrounds. A layout shared by several slides comes up again, but once
    // stretched it has no a:tile and is left alone.
    for (int index = 0; index < count; ++index) {
        m_file.select(index);
        for (const QString& part : {m_file.slide(), m_file.layout(), m_file.master()})
            stretchGround(m_file, part);
    }
    const Neighbours neighbours(m_file);
    for (int index = 0; index < count; ++index) {
        SourceSlide slide{m_file};
        // m_file stays at the slide that the first loop selected last, so from here on the current
        // slide, layout and master are asked of slide.file.
        slide.file.select(index);
        slide.content = readSlide(slide.file);
        slide.content.index = index + 1;
        slide.content.count = count;
        neighbours.tell(slide.content);
        // Must follow the three steps above, as it works on the content with its index, its count
        // and what the neighbours tell.
        slide.reading = recognise(slide.content);
        slide.kind = kindOf(slide.reading.type);
        slide.theme = Theme(slide.file);
        // A slide can hide both its layout and its master, a layout only the master. The master
        // goes first because it lies lowest.
        if (showsMaster(m_file.root(slide.file.slide()))) {
            if (showsMaster(m_file.root(slide.file.layout())))
                slide.behind = ornamentsOf(m_file, slide.file.master());
            slide.behind += ornamentsOf(m_file, slide.file.layout());
        }
        for (const Ornament& ornament : ornamentsOf(m_file, slide.file.slide())) {
            if (hasWords(ornament.shape))
                continue;
            // `own` and `signatures` grow together, since lookOf uses one index for both.
            slide.own.append(ornament);
            slide.signatures.append(signatureOf(m_file, ornament, slide.theme));
        }
        m_slides.append(slide);
    }
    // A deck begins with its cover, also where that is drawn so freely that it reads like any other slide.
    const auto isCover = [](const SourceSlide& slide) { return slide.kind == PageKind::Cover; };
    // Asks for the first slide, so a deck must have one.
    if (std::ranges::none_of(m_slides, isCover) && saysLittle(m_slides.first().content))
        m_slides.first().kind = PageKind::Cover;
}

// On half of the slides of its kind, or of the whole deck, and on two at least.
bool SourceDeck::isRepeated(const SourceSlide& slide, const QString& signature) const
{
    // The slide counts itself. Of five slides of a kind three must have the ornament, as 2 * 2 is
    // less than 5; two are enough if they make up half of the whole deck.
    int ofKind = 0, alikeOfKind = 0, alike = 0;
    for (const SourceSlide& other : m_slides) {
        const bool has = other.signatures.contains(signature);
        alike += has;
        ofKind += other.kind == slide.kind;
        alikeOfKind += has && other.kind == slide.kind;
    }
    return (alikeOfKind >= 2 && 2 * alikeOfKind >= ofKind) || (alike >= 2 && 2 * alike >= m_slides.size());
}

PageLook SourceDeck::lookOf(const SourceSlide& slide) const
{
    PageLook look;
    look.theme = slide.theme;
    look.title = titleOf(slide);
    look.groundPart = groundPartOf(m_file, {slide.file.slide(), slide.file.layout(), slide.file.master()});
    look.ornaments = slide.behind;
    const double page = areaOf({{}, size()});
    for (int i = 0; i < slide.own.size(); ++i) {
        const Ornament& ornament = slide.own[i];
        // A picture of 960 by 400 on a page of 960 by 540 covers 0.74 of it and passes for a
        // ground. On covers, sections and ends such pictures and all drawn shapes belong to the
        // look even if they occur once; a smaller picture there must be repeated, or it counts as
        // content.
        const bool isGround = areaOf(ornament.box & QRectF({}, size())) > groundShare * page;
        if (isRepeated(slide, slide.signatures[i]) ||
            (isCoverLike(slide.kind) && (isGround || !isPicture(ornament.shape))))
            look.ornaments.append(ornament);
    }
    return look;
}

const SourceSlide* SourceDeck::exampleOf(PageKind kind) const
{
    // Keeps what is compared, so that each slide's title is worked out once and not for each pair.
    struct Style {
        const SourceSlide* slide;
        std::optional<TitleLook> title;
        bool hasOwnGround;
    };
    QVector<Style> styles;
    for (const SourceSlide& slide : m_slides)
        if (slide.kind == kind)
            styles.append({&slide, titleOf(slide), !groundPartOf(m_file, {slide.file.slide()}).isEmpty()});

    // At most 5: one for the same layout, one if both or neither have a ground of their own, two
    // for a near ink and one for sizes less than 3 apart. Without two titles only the first two
    // points can be had.
    const auto likeness = [](const Style& one, const Style& other) {
        int sum = (one.slide->file.layout() == other.slide->file.layout()) + (one.hasOwnGround == other.hasOwnGround);
        if (one.title && other.title)
            sum += 2 * isNearly(one.title->ink, other.title->ink) + (std::abs(one.title->size - other.title->size) < 3);
        return sum;
    };
    const SourceSlide* example = nullptr;
    int most = 0;
    // The slide with the highest sum over its kind is the most typical. Each is also compared with
    // itself, which gives at least 2, so null is returned only if the kind has no slides. On equal
    // sums the earlier slide stays.
    for (const Style& style : styles) {
        int sum = 0;
        for (const Style& other : styles)
            sum += likeness(style, other);
        if (sum > most) {
            most = sum;
            example = style.slide;
        }
    }
    return example;
}

std::optional<PageLook> SourceDeck::lookOfLayout(PageKind kind) const
{
    // Contents and end pages get "none", which matches no layout type, so look() goes on to its
    // next choice.
    const char* type = kind == PageKind::Cover     ? "title"
                       : kind == PageKind::Section ? "secHead"
                       : kind == PageKind::Text    ? "obj"
                                                   : "none";
    const QString master = m_slides.first().file.master();
    for (const Relation& relation : m_file.relations(master)) {
        const pugi::xml_node layout = m_file.root(relation.target);
        if (relation.type != "slideLayout" || qstrcmp(layout.attribute("type").value(), type) != 0)
            continue;
        PageLook look;
        look.theme = m_slides.first().theme;
        look.groundPart = groundPartOf(m_file, {relation.target, master});
        if (showsMaster(layout))
            look.ornaments = ornamentsOf(m_file, master);
        const QVector<Ornament> own = ornamentsOf(m_file, relation.target);
        // A bare layout for covers or sections is turned down in favour of the next choice in
        // look(). For texts it is accepted, since a plain page is a usable look there.
        if (own.isEmpty() && look.groundPart != relation.target && kind != PageKind::Text)
            return {}; // nobody has dressed it
        look.ornaments += own;
        return look;
    }
    return {};
}

// From the most telling source to the least: a slide of the kind, a layout of the kind, then a
// related kind. The calls to itself end, because Text and Cover don't pass the question on but
// fall back to the first slide.
PageLook SourceDeck::look(PageKind kind) const
{
    if (const SourceSlide* example = exampleOf(kind))
        return lookOf(*example);
    if (const std::optional<PageLook> look = lookOfLayout(kind))
        return *look;
    if (kind == PageKind::Contents)
        return look(PageKind::Text);
    if (kind == PageKind::Section || kind == PageKind::End)
        return look(PageKind::Cover);
    return lookOf(m_slides.first());
}
