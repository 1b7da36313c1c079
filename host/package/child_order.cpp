/*
 * Finds where a new child element belongs among its siblings, for XML formats that prescribe the
 * order of children. The table gives the children of each parent from first to last; readRows()
 * turns it into one Order per parent, which maps a child's name to its rank. placeOf() is the
 * entry: it looks up the parent, ranks the new name and walks back over the existing children to
 * the last one that may stand before it. Names are compared as text with their prefixes, so the
 * document must use the same prefixes as the table.
 */
#include "host/package/child_order.h"

#include "host/package/namespaces.h"

#include <cstring>
#include <string_view>
#include <unordered_map>

namespace package
{

namespace
{

// Pasted between string literals, so the spaces around them must stand in the rows. A group takes
// a single rank: in the row of a:rPr, a:ln has 0, each of the six fills 1 and both effects 2.
#define FILL "a:noFill|a:solidFill|a:gradFill|a:blipFill|a:pattFill|a:grpFill"
#define EFFECTS "a:effectLst|a:effectDag"

// "parents = children": those joined by | share one place, * stands for all that aren't named.
constexpr const char* rows[] = {
    "a:blip = * a:extLst",
    "a:bodyPr = a:prstTxWarp a:noAutofit|a:normAutofit|a:spAutoFit a:scene3d a:sp3d|a:flatTx a:extLst",
    "a:clrChange = a:clrFrom a:clrTo",
    "a:clrScheme = a:dk1 a:lt1 a:dk2 a:lt2 a:accent1 a:accent2 a:accent3 a:accent4 a:accent5 a:accent6 "
    "a:hlink a:folHlink a:extLst",
    "a:custGeom = a:avLst a:gdLst a:ahLst a:cxnLst a:rect a:pathLst",
    "a:defPPr a:lvl1pPr a:lvl2pPr a:lvl3pPr a:lvl4pPr a:lvl5pPr a:lvl6pPr a:lvl7pPr a:lvl8pPr a:lvl9pPr "
    "a:pPr = a:lnSpc a:spcBef a:spcAft a:buClrTx|a:buClr a:buSzTx|a:buSzPct|a:buSzPts a:buFontTx|a:buFont "
    "a:buNone|a:buAutoNum|a:buChar|a:buBlip a:tabLst a:defRPr a:extLst",
    "a:defRPr a:rPr a:endParaRPr = a:ln " FILL " " EFFECTS " a:highlight a:uLnTx|a:uLn a:uFillTx|a:uFill a:latin "
    "a:ea a:cs a:sym a:hlinkClick a:hlinkMouseOver a:rtl a:extLst",
    "a:effectLst = a:blur a:fillOverlay a:glow a:innerShdw a:outerShdw a:prstShdw a:reflection a:softEdge",
    "a:effectStyle = " EFFECTS " a:scene3d a:sp3d",
    "a:fld = a:rPr a:pPr a:t",
    "a:fmtScheme = a:fillStyleLst a:lnStyleLst a:effectStyleLst a:bgFillStyleLst",
    "a:fontScheme = a:majorFont a:minorFont a:extLst",
    "a:gradFill = a:gsLst a:lin|a:path a:tileRect",
    "a:ln a:uLn a:lnL a:lnR a:lnT a:lnB a:lnTlToBr a:lnBlToTr = a:noFill|a:solidFill|a:gradFill|a:pattFill "
    "a:prstDash|a:custDash a:round|a:bevel|a:miter a:headEnd a:tailEnd a:extLst",
    "a:p = a:pPr a:r|a:br|a:fld a:endParaRPr",
    "a:pattFill = a:fgClr a:bgClr",
    "a:r = a:rPr a:t",
    "a:sp3d = a:bevelT a:bevelB a:extrusionClr a:contourClr a:extLst",
    "a:spDef a:lnDef a:txDef = a:spPr a:bodyPr a:lstStyle a:style a:extLst",
    "a:tbl = a:tblPr a:tblGrid a:tr",
    "a:tblPr = " FILL " " EFFECTS " a:tableStyle|a:tableStyleId a:extLst",
    "a:tc = a:txBody a:tcPr a:extLst",
    "a:tcPr = a:lnL a:lnR a:lnT a:lnB a:lnTlToBr a:lnBlToTr a:cell3D " FILL " a:headers a:extLst",
    "a:theme = a:themeElements a:objectDefaults a:extraClrSchemeLst a:custClrLst a:extLst",
    "a:themeElements = a:clrScheme a:fontScheme a:fmtScheme a:extLst",
    "a:themeOverride = a:clrScheme a:fontScheme a:fmtScheme",
    "a:tr = a:tc a:extLst",
    "a:xfrm = a:off a:ext a:chOff a:chExt",
    "c:catAx c:dateAx c:serAx c:valAx = c:axId c:scaling c:delete c:axPos c:majorGridlines c:minorGridlines c:title "
    "c:numFmt c:majorTickMark c:minorTickMark c:tickLblPos c:spPr c:txPr * c:extLst",
    "c:chart = c:title * c:extLst",
    "c:chartSpace = c:date1904 c:lang c:roundedCorners c14:style c:style c:clrMapOvr c:pivotSource c:protection "
    "c:chart c:spPr c:txPr c:externalData c:printSettings c:userShapes c:extLst",
    "c:dLbl c:dLbls = c:dLbl c:idx c:delete c:layout c:tx c:numFmt c:spPr c:txPr c:dLblPos * c:extLst",
    "c:dPt = c:idx c:invertIfNegative c:marker c:bubble3D c:explosion c:spPr c:pictureOptions c:extLst",
    "c:dTable c:dispUnitsLbl c:errBars c:legend c:legendEntry c:marker c:plotArea c:title c:trendlineLbl = "
    "* c:spPr c:txPr c:extLst",
    "c:floor c:sideWall c:backWall = c:thickness c:spPr c:pictureOptions c:extLst",
    "c:ser = c:idx c:order c:tx c:spPr c:invertIfNegative c:pictureOptions c:marker c:explosion c:dPt c:dLbls "
    "* c:extLst",
    "c:trendline = c:name c:spPr * c:extLst",
    "dgm:pt = dgm:prSet dgm:spPr dgm:t dgm:extLst",
    "p:anim = p:cBhvr p:tavLst",
    "p:animClr p:animScale = p:cBhvr p:by p:from p:to",
    "p:animEffect = p:cBhvr p:progress",
    "p:animMotion = p:cBhvr p:by p:from p:to p:rCtr",
    "p:bgPr = " FILL " " EFFECTS " p:extLst",
    "p:blipFill a:blipFill = a:blip a:srcRect a:tile|a:stretch",
    "p:cBhvr = p:cTn p:tgtEl p:attrNameLst",
    "p:cMediaNode = p:cTn p:tgtEl",
    "p:cNvCxnSpPr = a:cxnSpLocks a:stCxn a:endCxn a:extLst",
    "p:cNvGraphicFramePr = a:graphicFrameLocks a:extLst",
    "p:cNvGrpSpPr = a:grpSpLocks a:extLst",
    "p:cNvPicPr = a:picLocks a:extLst",
    "p:cNvPr = a:hlinkClick a:hlinkHover a:extLst",
    "p:cNvSpPr = a:spLocks a:extLst",
    "p:cSld = p:bg p:spTree p:custDataLst p:controls p:extLst",
    "p:cTn = p:stCondLst p:endCondLst p:endSync p:iterate p:childTnLst p:subTnLst",
    "p:custDataLst = p:custData p:tags",
    "p:cxnSp = p:nvCxnSpPr p:spPr p:style p:extLst",
    "p:defaultTextStyle a:lstStyle p:titleStyle p:bodyStyle p:otherStyle p:notesStyle = a:defPPr a:lvl1pPr "
    "a:lvl2pPr a:lvl3pPr a:lvl4pPr a:lvl5pPr a:lvl6pPr a:lvl7pPr a:lvl8pPr a:lvl9pPr a:extLst",
    "p:graphicFrame = p:nvGraphicFramePr p:xfrm a:graphic p:extLst",
    "p:grpSpPr = a:xfrm " FILL " " EFFECTS " a:scene3d a:extLst",
    "p:handoutMaster = p:cSld p:clrMap p:hf p:extLst",
    "p:notes = p:cSld p:clrMapOvr p:extLst",
    "p:notesMaster = p:cSld p:clrMap p:hf p:notesStyle p:extLst",
    "p:nvCxnSpPr = p:cNvPr p:cNvCxnSpPr p:nvPr",
    "p:nvGraphicFramePr = p:cNvPr p:cNvGraphicFramePr p:nvPr",
    "p:nvGrpSpPr = p:cNvPr p:cNvGrpSpPr p:nvPr",
    "p:nvPicPr = p:cNvPr p:cNvPicPr p:nvPr",
    "p:nvPr = p:ph a:audioCd|a:wavAudioFile|a:audioFile|a:videoFile|a:quickTimeFile p:custDataLst p:extLst",
    "p:nvSpPr = p:cNvPr p:cNvSpPr p:nvPr",
    "p:oleObj = p:embed|p:link p:pic",
    "p:pic = p:nvPicPr p:blipFill p:spPr p:style p:extLst",
    "p:presentation = p:sldMasterIdLst p:notesMasterIdLst p:handoutMasterIdLst p:sldIdLst p:sldSz p:notesSz "
    "p:smartTags p:embeddedFontLst p:custShowLst p:photoAlbum p:custDataLst p:kinsoku p:defaultTextStyle "
    "p:modifyVerifier p:extLst",
    "p:seq = p:cTn p:prevCondLst p:nextCondLst",
    "p:set = p:cBhvr p:to",
    "p:sld = p:cSld p:clrMapOvr p:transition p:timing p:extLst",
    "p:sldLayout = p:cSld p:clrMapOvr p:transition p:timing p:hf p:extLst",
    "p:sldMaster = p:cSld p:clrMap p:sldLayoutIdLst p:transition p:timing p:hf p:txStyles p:extLst",
    "p:sp = p:nvSpPr p:spPr p:style p:txBody p:extLst",
    "p:spPr a:spPr c:spPr dgm:spPr = a:xfrm a:custGeom|a:prstGeom " FILL " a:ln " EFFECTS " a:scene3d a:sp3d a:extLst",
    "p:spTree p:grpSp = p:nvGrpSpPr p:grpSpPr p:sp|p:grpSp|p:graphicFrame|p:cxnSp|p:pic|p:contentPart "
    "p:extLst",
    "p:style a:style = a:lnRef a:fillRef a:effectRef a:fontRef",
    "p:timing = p:tnLst p:bldLst p:extLst",
    "p:transition = * p:sndAc p:extLst",
    "p:txBody a:txBody dsp:txBody c:rich c:txPr = a:bodyPr a:lstStyle a:p",
    "p:txStyles = p:titleStyle p:bodyStyle p:otherStyle p:extLst",
};

#undef FILL
#undef EFFECTS

// Lies below the real ranks, which start at 0. It marks a parent without a row as well as a child
// that its row doesn't cover.
constexpr int unknown = -1;

// The ranks of the children of one parent. The views point into the literals of the table, which
// last as long as the program.
class Order
{
public:
    void add(std::string_view names, int rank)
    {
        // "a:lin|a:path" has 12 characters: the first round takes 0 to 5, the second starts at 6
        // and ends at 12, and the start of 13 ends the loop. If a name comes twice in a row,
        // emplace() keeps its first rank.
        for (size_t start = 0; start <= names.size();) {
            const size_t end = std::min(names.find('|', start), names.size());
            const std::string_view name = names.substr(start, end - start);
            if (name == "*")
                m_others = rank;
            else
                m_ranks.emplace(name, rank);
            start = end + 1;
        }
    }

    int rank(std::string_view name) const
    {
        // A child not named gets the place of the star: in a c:chart, whose row is "c:title *
        // c:extLst", that is 1. In a row without a star it is unknown.
        const auto found = m_ranks.find(name);
        return found == m_ranks.end() ? m_others : found->second;
    }

private:
    std::unordered_map<std::string_view, int> m_ranks;
    int m_others = unknown;
};

std::unordered_map<std::string_view, Order> readRows()
{
    std::unordered_map<std::string_view, Order> orders;
    for (const std::string_view row : rows) {
        // Each row needs " = " between parents and children, and single spaces between names. In
        // "a:clrChange = a:clrFrom a:clrTo" it is found at 11, so the children start at 14 and get
        // the ranks 0 and 1.
        const size_t middle = row.find(" = ");
        Order order;
        int rank = 0;
        for (size_t start = middle + 3; start < row.size(); ++rank) {
            const size_t end = std::min(row.find(' ', start), row.size());
            order.add(row.substr(start, end - start), rank);
            start = end + 1;
        }
        for (size_t start = 0; start < middle;) {
            const size_t end = std::min(row.find(' ', start), middle);
            // Each parent on the left gets its own copy of the order. A parent that stood in two
            // rows would keep the first, as emplace() doesn't overwrite.
            orders.emplace(row.substr(start, end - start), order);
            start = end + 1;
        }
    }
    return orders;
}

// An element with alternatives stands where its content would.
int rankOf(const Order& order, pugi::xml_node node)
{
    if (std::strcmp(node.name(), "mc:AlternateContent") != 0)
        return order.rank(node.name());
    // Looks at the first element inside the first alternative. If either is missing, pugixml gives
    // an empty node with an empty name, which ranks like a name that isn't listed.
    return order.rank(node.first_child().first_child().name());
}

bool isExtensionList(pugi::xml_node node)
{
    const std::string_view name = node.name();
    // Any prefix will do, as in "p:extLst" or "a:extLst", but there must be one. The empty node of
    // a childless parent has an empty name and gives false.
    return name.size() > 7 && name.substr(name.size() - 7) == ":extLst";
}

} // namespace

pugi::xml_node placeOf(pugi::xml_node parent, const char* name)
{
    // Built at the first call and kept from then on.
    static const std::unordered_map<std::string_view, Order> orders = readRows();
    const auto order = orders.find(parent.name());
    const int rank = order == orders.end() ? unknown : order->second.rank(name);
    // Without a rule the new element goes to the end, but still before a closing extension list.
    // An empty node as the result means that there is no sibling to insert before: append.
    if (rank == unknown)
        return isExtensionList(parent.last_child()) ? parent.last_child() : pugi::xml_node();

    // Going backwards puts the new element after those of equal rank. For an a:r in an a:p that
    // holds a:pPr, a:r and a:endParaRPr, the last has rank 2 and is passed; the run has 1, the
    // same as the new one, so the result is a:endParaRPr. Children of unknown rank are passed over
    // and decide nothing.
    for (pugi::xml_node child = parent.last_child(); child; child = child.previous_sibling()) {
        const int other = rankOf(order->second, child);
        if (other != unknown && other <= rank)
            return child.next_sibling();
    }
    // No child has to stand before the new one, so it becomes the first. In an empty parent this
    // is again the empty node.
    return parent.first_child();
}

} // namespace package
