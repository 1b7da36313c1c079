/*
 * Builds the XML of a new presentation from tables of placeholders. The tables give places in
 * points on a 960 by 540 page; shape turns one entry into a p:sp element, shapes collects them
 * into a tree, and layoutXml and masterXml wrap that tree into whole parts. fillBlankPackage then
 * adds the parts to a package and links them, filling the id lists that the templates leave empty.
 * defaultLayoutXml uses the same tables to make a single layout for a page of another size.
 */
#include "host/document/blankpresentation.h"

#include "host/document/presentation.h"
#include "host/document/relationtypes.h"
#include "host/package/journal.h"

namespace
{

// An inch has 914400 EMU and 72 points. The default page of 960 by 540 points is thus 12192000 by
// 6858000 EMU, the same numbers that presentationXml writes as the slide size.
constexpr long long emuPerPoint = 12700;
constexpr QSizeF defaultPage(960, 540); // points

// A placeholder of the default design. Without a place it takes the master's.
struct Item {
    // The texts of an entry go into the XML as they stand, without escaping. Those with attributes
    // must therefore start with a space, and none may hold a bare quote or ampersand where it
    // would end or spoil the markup.
    const char* type; // as the file names it; null = any content
    int index;
    const char* name;
    int left = 0;
    int top = 0;
    // A width of 0 means no place of its own: shape then leaves out a:xfrm, whatever left and top
    // say.
    int width = 0;
    int height = 0;
    const char* body = ""; // attributes of its text body
    const char* list = ""; // list style
};

// The type is written as the layout's type attribute and is also what defaultLayoutXml looks it up
// by, through layoutCodeOfType.
struct Layout {
    const char* name;
    const char* type;
    std::vector<Item> items;
};

// These three have no place, so in a layout they stand where the master has its own. Their indexes
// 10 to 12 keep clear of the 0 to 4 that the other placeholders use, since an index must be unique
// within a layout.
constexpr Item dateItem{"dt", 10, "日期占位符"};
constexpr Item footerItem{"ftr", 11, "页脚占位符"};
constexpr Item numberItem{"sldNum", 12, "灯片编号占位符"};

// The master's body style gives level 1 a bullet and a hanging indent of 228600. A subtitle or
// plain text must undo both, hence marL and indent of 0 together with buNone. Sizes are hundredths
// of a point, so 2400 is 24 points.
constexpr const char* plainSubtitle =
    R"(<a:lvl1pPr marL="0" indent="0" algn="ctr"><a:buNone/><a:defRPr sz="2400"/></a:lvl1pPr>)";
constexpr const char* plainText = R"(<a:lvl1pPr marL="0" indent="0"><a:buNone/><a:defRPr sz="2000"/></a:lvl1pPr>)";
constexpr const char* heading = R"(<a:lvl1pPr marL="0" indent="0"><a:buNone/><a:defRPr sz="2000" b="1"/></a:lvl1pPr>)";
constexpr const char* largeTitle = R"(<a:lvl1pPr algn="ctr"><a:defRPr sz="6000"/></a:lvl1pPr>)";
constexpr const char* sectionTitle = R"(<a:lvl1pPr><a:defRPr sz="4000"/></a:lvl1pPr>)";

// Names are stored as they are in every language; galleries translate them for show.
const std::vector<Layout>& layouts()
{
    // The order counts: it decides the part numbers, so the first entry becomes slideLayout1.xml,
    // and the order in the master's layout list. Within an entry, the order of the placeholders
    // decides their shape ids and which one lies on top, the last being the uppermost.
    static const std::vector<Layout> all = {
        {"标题幻灯片",
         "title",
         {{"ctrTitle", 0, "标题", 94, 72, 772, 200, R"( anchor="b")", largeTitle},
          {"subTitle", 1, "副标题", 94, 280, 772, 116, "", plainSubtitle},
          dateItem,
          footerItem,
          numberItem}},
        {"标题和内容", "obj", {{"title", 0, "标题"}, {nullptr, 1, "内容占位符"}, dateItem, footerItem, numberItem}},
        {"节标题",
         "secHead",
         {{"title", 0, "标题", 157, 303, 612, 56, R"( anchor="b")", sectionTitle},
          {"body", 1, "文本占位符", 157, 363, 612, 87, "", plainText},
          dateItem,
          footerItem,
          numberItem}},
        {"两栏内容",
         "twoObj",
         {{"title", 0, "标题"},
          {nullptr, 1, "内容占位符", 48, 118, 408, 371},
          {nullptr, 2, "内容占位符", 505, 118, 408, 371},
          dateItem,
          footerItem,
          numberItem}},
        {"比较",
         "twoTxTwoObj",
         {{"title", 0, "标题"},
          {"body", 1, "文本占位符", 48, 113, 421, 30, R"( anchor="ctr")", heading},
          {nullptr, 2, "内容占位符", 48, 146, 421, 343},
          {"body", 3, "文本占位符", 491, 112, 421, 30, R"( anchor="ctr")", heading},
          {nullptr, 4, "内容占位符", 491, 146, 421, 343},
          dateItem,
          footerItem,
          numberItem}},
        {"仅标题", "titleOnly", {{"title", 0, "标题"}, dateItem, footerItem, numberItem}},
        {"空白", "blank", {dateItem, footerItem, numberItem}},
        {"图片与标题",
         "picTx",
         {{"pic", 1, "图片占位符", 48, 122, 412, 365},
          {"body", 2, "文本占位符", 500, 122, 412, 365, "", plainText},
          dateItem,
          footerItem,
          numberItem,
          {"title", 0, "标题"}}},
        {"竖排标题与文本",
         "vertTitleAndTx",
         {{"title", 0, "竖排标题", 806, 72, 82, 396, R"( vert="eaVert")"},
          {"body", 1, "竖排文字占位符", 72, 72, 722, 396, R"( vert="eaVert")"},
          dateItem,
          footerItem,
          numberItem}},
        {"内容", "objOnly", {dateItem, footerItem, numberItem, {nullptr, 1, "内容占位符", 48, 61, 864, 428}}},
        {"末尾幻灯片",
         "cust",
         {dateItem,
          footerItem,
          numberItem,
          {"title", 0, "标题", 94, 196, 772, 80, R"( anchor="b")", largeTitle},
          {"body", 1, "文本占位符", 94, 280, 772, 80, "", plainSubtitle}}},
    };
    return all;
}

const std::vector<Item>& masterItems()
{
    // These are the places that layout placeholders without their own fall back on, so moving one
    // here moves it in those layouts too. The page margin is 48 points: the number ends at 699 +
    // 213 = 912, which is 960 - 48, and the footer runs from 324 to 636, centred on 480.
    static const std::vector<Item> all = {
        {"title", 0, "标题占位符", 48, 48, 864, 56, R"( anchor="ctr")"},
        {"body", 1, "文本占位符", 48, 117, 864, 372},
        {"dt", 2, "日期占位符", 48, 497, 213, 25, R"( anchor="ctr")",
         R"(<a:lvl1pPr algn="l"><a:defRPr sz="1200"><a:solidFill><a:schemeClr val="tx1"><a:tint val="75000"/></a:schemeClr></a:solidFill></a:defRPr></a:lvl1pPr>)"},
        {"ftr", 3, "页脚占位符", 324, 497, 312, 25, R"( anchor="ctr")",
         R"(<a:lvl1pPr algn="ctr"><a:defRPr sz="1200"><a:solidFill><a:schemeClr val="tx1"><a:tint val="75000"/></a:schemeClr></a:solidFill></a:defRPr></a:lvl1pPr>)"},
        {"sldNum", 4, "灯片编号占位符", 699, 497, 213, 25, R"( anchor="ctr")",
         R"(<a:lvl1pPr algn="r"><a:defRPr sz="1200"><a:solidFill><a:schemeClr val="tx1"><a:tint val="75000"/></a:schemeClr></a:solidFill></a:defRPr></a:lvl1pPr>)"},
    };
    return all;
}

constexpr const char* namespaces = R"( xmlns:a="http://schemas.openxmlformats.org/drawingml/2006/main")"
                                   R"( xmlns:r="http://schemas.openxmlformats.org/officeDocument/2006/relationships")"
                                   R"( xmlns:p="http://schemas.openxmlformats.org/presentationml/2006/main")";

// The root group of a shape tree takes id 1, so shapes starts the placeholders at 2. Its frame is
// all zeros, which means that the children's coordinates aren't scaled.
constexpr const char* treeHead =
    R"(<p:nvGrpSpPr><p:cNvPr id="1" name=""/><p:cNvGrpSpPr/><p:nvPr/></p:nvGrpSpPr><p:grpSpPr><a:xfrm>)"
    R"(<a:off x="0" y="0"/><a:ext cx="0" cy="0"/><a:chOff x="0" y="0"/><a:chExt cx="0" cy="0"/></a:xfrm></p:grpSpPr>)";

QByteArray paragraphs(const Item& item, bool isMaster)
{
    // A null type gives an empty array, which equals none of the names below, so a content
    // placeholder falls through to the general cases.
    const QByteArray type = item.type;
    // Number and date are fields in the master and in the layouts alike; the text inside is only
    // what shows until a program works out the field.
    if (type == "sldNum")
        return R"(<a:p><a:fld id="{7D9BB5D0-35E4-459D-AEF3-FE4D7C45CC19}" type="slidenum"><a:rPr lang="zh-CN"/><a:t>‹#›</a:t></a:fld><a:endParaRPr lang="zh-CN"/></a:p>)";
    if (type == "dt")
        return R"(<a:p><a:fld id="{82F288E0-7875-42C4-84C8-98DBBD3BF4D2}" type="datetimeFigureOut"><a:rPr lang="zh-CN"/><a:t>2026/1/1</a:t></a:fld><a:endParaRPr lang="zh-CN"/></a:p>)";
    // In a layout the remaining placeholders get an empty paragraph; only the master's title and
    // body carry prompt text.
    if (!isMaster || type == "ftr")
        return R"(<a:p><a:endParaRPr lang="zh-CN"/></a:p>)";
    if (type == "title")
        return R"(<a:p><a:r><a:rPr lang="zh-CN"/><a:t>单击此处编辑母版标题样式</a:t></a:r></a:p>)";
    // The master's body shows one paragraph per level. The lvl attribute counts from 0, so this
    // first one is level 0 and the loop adds 1 to 4, taking names[0] to names[3].
    QByteArray levels =
        R"(<a:p><a:pPr lvl="0"/><a:r><a:rPr lang="zh-CN"/><a:t>单击此处编辑母版文本样式</a:t></a:r></a:p>)";
    const char* names[] = {"第二级", "第三级", "第四级", "第五级"};
    for (int level = 1; level <= 4; ++level)
        levels += R"(<a:p><a:pPr lvl=")" + QByteArray::number(level) + R"("/><a:r><a:rPr lang="zh-CN"/><a:t>)" +
                  names[level - 1] + "</a:t></a:r></a:p>";
    return levels;
}

QByteArray shape(const Item& item, int id, bool isMaster, const QSizeF& page)
{
    // The number in the name is one less than the id, because id 1 belongs to the root group: the
    // first placeholder has id 2 and a name ending in 1.
    QByteArray xml = R"(<p:sp><p:nvSpPr><p:cNvPr id=")" + QByteArray::number(id) + R"(" name=")" + item.name + " " +
                     QByteArray::number(id - 1) + R"("/><p:cNvSpPr><a:spLocks noGrp="1"/></p:cNvSpPr><p:nvPr><p:ph)";
    // Without a type attribute the placeholder counts as one for any content, so a null type must
    // leave it out rather than write an empty one.
    if (item.type)
        xml += QByteArray(R"( type=")") + item.type + "\"";
    // Vertical text has to be told twice: vert in the text body turns the text, and orient marks
    // the placeholder itself as vertical. The second is derived from the first, so an entry needs
    // to state it only once.
    if (QByteArray(item.body).contains("eaVert"))
        xml += R"( orient="vert")";
    if (QByteArray(item.type) == "dt")
        xml += R"( sz="half")";
    if (QByteArray(item.type) == "ftr" || QByteArray(item.type) == "sldNum")
        xml += R"( sz="quarter")";
    // Index 0 is the default of the format and is left out.
    if (item.index > 0)
        xml += R"( idx=")" + QByteArray::number(item.index) + "\"";
    xml += "/></p:nvPr></p:nvSpPr><p:spPr>";
    if (item.width > 0) {
        // Points become whole EMU only here, after scaling, so that rounding happens once.
        const auto emu = [](double points) { return QByteArray::number(qRound64(points * emuPerPoint)); };
        // Places scale with the page, each direction by itself. On a page of 720 by 540 points a
        // left of 94 becomes 94 * 720 / 960 = 70.5 points, or 895350 EMU, while a top of 72 stays
        // 72 points, or 914400 EMU. Font sizes in the list styles aren't scaled.
        const auto across = [&](int points) { return emu(points * page.width() / defaultPage.width()); };
        const auto down = [&](int points) { return emu(points * page.height() / defaultPage.height()); };
        xml += R"(<a:xfrm><a:off x=")" + across(item.left) + R"(" y=")" + down(item.top) + R"("/><a:ext cx=")" +
               across(item.width) + R"(" cy=")" + down(item.height) + R"("/></a:xfrm>)";
        if (isMaster)
            xml += R"(<a:prstGeom prst="rect"><a:avLst/></a:prstGeom>)";
    }
    // The two forms must close a:bodyPr differently: the master's has a child and an end tag,
    // while a layout's is an empty element. Both then open a:lstStyle, which is closed after the
    // item's list.
    xml += "</p:spPr><p:txBody><a:bodyPr" + QByteArray(item.body) +
           (isMaster ? "><a:normAutofit/></a:bodyPr><a:lstStyle>" : "/><a:lstStyle>") + item.list + "</a:lstStyle>" +
           paragraphs(item, isMaster) + "</p:txBody></p:sp>";
    return xml;
}

QByteArray shapes(const std::vector<Item>& items, bool isMaster, const QSizeF& page = defaultPage)
{
    QByteArray xml = QByteArray("<p:spTree>") + treeHead;
    int id = 1;
    // The id is raised before use, so the first item gets 2.
    for (const Item& item : items)
        xml += shape(item, ++id, isMaster, page);
    return xml + "</p:spTree>";
}

QByteArray layoutXml(const Layout& layout, const QSizeF& page = defaultPage)
{
    return QByteArray("<p:sldLayout") + namespaces + R"( type=")" + layout.type + R"(" preserve="1"><p:cSld name=")" +
           layout.name + "\">" + shapes(layout.items, false, page) +
           "</p:cSld><p:clrMapOvr><a:masterClrMapping/></p:clrMapOvr></p:sldLayout>";
}

QByteArray levelStyle(int level, int left, int indent, int size, const char* font, const char* bullet)
{
    // Levels count from 1 in these element names, unlike the lvl attribute in paragraphs, which
    // counts from 0.
    const QByteArray element = "a:lvl" + QByteArray::number(level) + "pPr";
    // The bullet argument may also hold line and paragraph spacing. It has to come before
    // a:defRPr, as the schema fixes the order of the children. The font is mj or mn, which gives
    // names such as +mn-lt: references to the theme's major or minor fonts, so a change of theme
    // fonts reaches this text.
    return "<" + element + R"( marL=")" + QByteArray::number(left) + R"(" indent=")" + QByteArray::number(indent) +
           R"(" algn="l" defTabSz="914400" rtl="0" eaLnBrk="1" latinLnBrk="0" hangingPunct="1">)" + bullet +
           R"(<a:defRPr sz=")" + QByteArray::number(size) +
           R"(" kern="1200"><a:solidFill><a:schemeClr val="tx1"/></a:solidFill><a:latin typeface="+)" + font +
           R"(-lt"/><a:ea typeface="+)" + font + R"(-ea"/><a:cs typeface="+)" + font + R"(-cs"/></a:defRPr></)" +
           element + ">";
}

QByteArray textStyles()
{
    constexpr const char* titleSpace =
        R"(<a:lnSpc><a:spcPct val="90000"/></a:lnSpc><a:spcBef><a:spcPct val="0"/></a:spcBef><a:buNone/>)";
    constexpr const char* bodySpace =
        R"(<a:lnSpc><a:spcPct val="110000"/></a:lnSpc><a:spcBef><a:spcPts val="600"/></a:spcBef>)"
        R"(<a:buFont typeface="Arial"/><a:buChar char="•"/>)";
    // Hundredths of a point, one entry for each of the nine levels that the loop below reads.
    constexpr int sizes[] = {2400, 2000, 1800, 1600, 1600, 1600, 1600, 1600, 1600};
    QByteArray body;
    QByteArray other;
    for (int level = 1; level <= 9; ++level) {
        // The negative indent hangs the bullet in front of the text. At level 3 the text starts at
        // 228600 + 2 * 457200 = 1143000 EMU and the bullet 228600 before it, at 914400, which is
        // where level 3 of the other style puts its text.
        body += levelStyle(level, 228600 + 457200 * (level - 1), -228600, sizes[level - 1], "mn", bodySpace);
        other += levelStyle(level, 457200 * (level - 1), 0, 1800, "mn", "");
    }
    return "<p:txStyles><p:titleStyle>" + levelStyle(1, 0, 0, 4000, "mj", titleSpace) + "</p:titleStyle><p:bodyStyle>" +
           body + "</p:bodyStyle><p:otherStyle>" + other + "</p:otherStyle></p:txStyles>";
}

QByteArray masterXml()
{
    // The layout id list is written empty, in the place the schema wants it, between the colour
    // map and the text styles. fillBlankPackage looks it up by name to add the entries, so it
    // can't be dropped here.
    return QByteArray("<p:sldMaster") + namespaces +
           R"(><p:cSld><p:bg><p:bgRef idx="1001"><a:schemeClr val="bg1"/></p:bgRef></p:bg>)" +
           shapes(masterItems(), true) +
           R"(</p:cSld><p:clrMap bg1="lt1" tx1="dk1" bg2="lt2" tx2="dk2" accent1="accent1" accent2="accent2" )"
           R"(accent3="accent3" accent4="accent4" accent5="accent5" accent6="accent6" hlink="hlink" folHlink="folHlink"/>)"
           "<p:sldLayoutIdLst/>" +
           textStyles() + "</p:sldMaster>";
}

// The colour scheme, which a theme needs, isn't part of this text: fillBlankPackage has the
// standard one written into a:themeElements. Used alone, this theme would have no colours for the
// master's colour map to point to.
constexpr const char* themeXml =
    R"(<a:theme xmlns:a="http://schemas.openxmlformats.org/drawingml/2006/main" name="空白演示"><a:themeElements>)"
    R"(<a:fontScheme name="Zavuri">)"
    R"(<a:majorFont><a:latin typeface="Arial"/><a:ea typeface="Noto Sans CJK SC"/><a:cs typeface=""/></a:majorFont>)"
    R"(<a:minorFont><a:latin typeface="Arial"/><a:ea typeface="Noto Sans CJK SC"/><a:cs typeface=""/></a:minorFont>)"
    R"(</a:fontScheme><a:fmtScheme name="Zavuri"><a:fillStyleLst><a:solidFill><a:schemeClr val="phClr"/></a:solidFill>)"
    R"(<a:gradFill rotWithShape="1"><a:gsLst><a:gs pos="0"><a:schemeClr val="phClr"><a:lumMod val="110000"/><a:tint val="70000"/></a:schemeClr></a:gs>)"
    R"(<a:gs pos="100000"><a:schemeClr val="phClr"/></a:gs></a:gsLst><a:lin ang="5400000" scaled="0"/></a:gradFill>)"
    R"(<a:gradFill rotWithShape="1"><a:gsLst><a:gs pos="0"><a:schemeClr val="phClr"/></a:gs>)"
    R"(<a:gs pos="100000"><a:schemeClr val="phClr"><a:shade val="80000"/></a:schemeClr></a:gs></a:gsLst><a:lin ang="5400000" scaled="0"/></a:gradFill>)"
    R"(</a:fillStyleLst><a:lnStyleLst>)"
    R"(<a:ln w="6350" cap="flat" cmpd="sng" algn="ctr"><a:solidFill><a:schemeClr val="phClr"/></a:solidFill><a:prstDash val="solid"/><a:miter lim="800000"/></a:ln>)"
    R"(<a:ln w="12700" cap="flat" cmpd="sng" algn="ctr"><a:solidFill><a:schemeClr val="phClr"/></a:solidFill><a:prstDash val="solid"/><a:miter lim="800000"/></a:ln>)"
    R"(<a:ln w="19050" cap="flat" cmpd="sng" algn="ctr"><a:solidFill><a:schemeClr val="phClr"/></a:solidFill><a:prstDash val="solid"/><a:miter lim="800000"/></a:ln>)"
    R"(</a:lnStyleLst><a:effectStyleLst><a:effectStyle><a:effectLst/></a:effectStyle><a:effectStyle><a:effectLst/></a:effectStyle>)"
    R"(<a:effectStyle><a:effectLst><a:outerShdw blurRad="57150" dist="19050" dir="5400000" algn="ctr" rotWithShape="0">)"
    R"(<a:srgbClr val="000000"><a:alpha val="60000"/></a:srgbClr></a:outerShdw></a:effectLst></a:effectStyle></a:effectStyleLst>)"
    R"(<a:bgFillStyleLst><a:solidFill><a:schemeClr val="phClr"/></a:solidFill>)"
    R"(<a:solidFill><a:schemeClr val="phClr"><a:tint val="95000"/></a:schemeClr></a:solidFill>)"
    R"(<a:gradFill rotWithShape="1"><a:gsLst><a:gs pos="0"><a:schemeClr val="phClr"><a:tint val="93000"/></a:schemeClr></a:gs>)"
    R"(<a:gs pos="100000"><a:schemeClr val="phClr"><a:shade val="90000"/></a:schemeClr></a:gs></a:gsLst><a:lin ang="5400000" scaled="0"/></a:gradFill>)"
    R"(</a:bgFillStyleLst></a:fmtScheme></a:themeElements></a:theme>)";

QByteArray presentationXml()
{
    // The same nine levels as the master's other style: 18 points, no bullet, each level 457200
    // EMU further in.
    QByteArray defaults;
    for (int level = 1; level <= 9; ++level)
        defaults += levelStyle(level, 457200 * (level - 1), 0, 1800, "mn", "");
    // The slide size repeats defaultPage in EMU and must change with it, or the placeholders would
    // no longer fit the page. The master list is filled by fillBlankPackage; the slide list stays
    // empty there.
    return QByteArray("<p:presentation") + namespaces +
           R"( saveSubsetFonts="1"><p:sldMasterIdLst/><p:sldIdLst/><p:sldSz cx="12192000" cy="6858000"/>)"
           R"(<p:notesSz cx="6858000" cy="9144000"/><p:defaultTextStyle>)" +
           defaults + "</p:defaultTextStyle></p:presentation>";
}

std::string_view view(const QByteArray& xml)
{
    // The view doesn't own the bytes. Callers may pass a temporary only because it lives until the
    // end of the full expression, so the result mustn't be stored in a variable.
    return {xml.constData(), size_t(xml.size())};
}

} // namespace

void fillBlankPackage(package::Package& package)
{
    package::Journal journal(package);
    package::Part& main =
        journal.addPart(QStringLiteral("/ppt/presentation.xml"), content::presentation, view(presentationXml()));
    // The package's root leads to the presentation part by this relationship; readers find the
    // part by it and not by its name.
    journal.addRelationship(package.rootPart(), relation::base + "officeDocument", main);

    package::Part& master =
        journal.addPart(QStringLiteral("/ppt/slideMasters/slideMaster1.xml"), content::slideMaster, view(masterXml()));
    package::Part& theme =
        journal.addPart(QStringLiteral("/ppt/theme/theme1.xml"), content::theme, std::string_view(themeXml));
    // Master and layout ids share one range, which starts at 2147483648 (2 to the power of 31),
    // and must differ from each other. The master takes the first and the eleven layouts the next
    // ones, up to 2147483659. That is too large for a 32-bit int, hence long long.
    long long id = 2147483648;
    const pugi::xml_node entry = journal.insert(main.root().child("p:sldMasterIdLst"), "p:sldMasterId");
    journal.setAttribute(entry, "id", id);
    journal.setAttribute(entry, "r:id", journal.addRelationship(main, relation::slideMaster, master).toStdString());
    journal.addRelationship(main, relation::theme, theme);
    drawing::ThemeColorScheme::standard().writeTo(journal, theme.root().child("a:themeElements"));

    int number = 0;
    for (const Layout& layout : layouts()) {
        const QString name = QStringLiteral("/ppt/slideLayouts/slideLayout%1.xml").arg(++number);
        package::Part& part = journal.addPart(name, content::slideLayout, view(layoutXml(layout)));
        // Layout and master point at each other. This link tells the layout its master; the one
        // below goes the other way, and its id is what the master's list entry names in r:id.
        journal.addRelationship(part, relation::slideMaster, master);
        const pugi::xml_node listed = journal.insert(master.root().child("p:sldLayoutIdLst"), "p:sldLayoutId");
        journal.setAttribute(listed, "id", ++id);
        journal.setAttribute(listed, "r:id",
                             journal.addRelationship(master, relation::slideLayout, part).toStdString());
    }
    journal.addRelationship(master, relation::theme, theme);
}

QByteArray defaultLayoutXml(int code, const QSizeF& page)
{
    static const Layout verticalText{// a new presentation goes without it
                                     "标题和竖排文字",
                                     "vertTx",
                                     {{"title", 0, "标题"},
                                      {"body", 1, "竖排文字占位符", 0, 0, 0, 0, R"( vert="eaVert")"},
                                      dateItem,
                                      footerItem,
                                      numberItem}};
    // Asked first, because this layout isn't in the table that the loop searches.
    if (code == LayoutVerticalText)
        return layoutXml(verticalText, page);
    for (const Layout& layout : layouts())
        if (layoutCodeOfType(layout.type) == code)
            return layoutXml(layout, page);
    return {};
}

void markAsDefaultBlank(SlideBase& page)
{
    page.tags().add(QStringLiteral("OVO_VQ_BEAUTIFY_FLAG"), QStringLiteral("#vq#"));
    page.tags().add(QStringLiteral("OVO_VQ_TEMPLATE_INDEX"), QStringLiteral("20205081"));
    // The first two tags go on any page; the third depends on its kind, so a master never gets the
    // slide's tag, nor a slide the master's.
    if (page.kind() == PageKind::Master)
        page.tags().add(QStringLiteral("OVO_VQ_TEMPLATE_CATEGORY"), QStringLiteral("custom"));
    else
        page.tags().add(QStringLiteral("OVO_VQ_SLIDE_SUBTYPE"), QStringLiteral("defaultBlank"));
}
