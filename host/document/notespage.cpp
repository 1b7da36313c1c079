/*
 * Reads and writes the notes text of a slide, which lives in a page part of its own that the slide
 * links to. Both accessors of the slide follow its /notesSlide link to the page object, from there
 * to the body placeholder, and then to its text. Writing makes the page first when there is none,
 * and with it the notes master when the presentation has none yet. All of this happens inside one
 * change of the transaction tool. Page objects come from the registry, so one root element leads
 * to one object.
 */
#include "host/document/notespage.h"

#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/relationtypes.h"
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/package/journal.h"
#include "host/text/textbody.h"
#include "host/text/textdifference.h"

namespace
{

// The body placeholder is what textShape looks for, and its p:txBody is what setNotesText writes
// into; without either, new notes would end in E_FAIL. Both shapes have an empty p:spPr, so their
// place comes from the notes master.
constexpr std::string_view emptyNotes =
    R"(<p:notes xmlns:a="http://schemas.openxmlformats.org/drawingml/2006/main")"
    R"( xmlns:r="http://schemas.openxmlformats.org/officeDocument/2006/relationships")"
    R"( xmlns:p="http://schemas.openxmlformats.org/presentationml/2006/main"><p:cSld><p:spTree>)"
    R"(<p:nvGrpSpPr><p:cNvPr id="1" name=""/><p:cNvGrpSpPr/><p:nvPr/></p:nvGrpSpPr><p:grpSpPr/>)"
    R"(<p:sp><p:nvSpPr><p:cNvPr id="2" name="幻灯片图像占位符 1"/><p:cNvSpPr><a:spLocks noGrp="1" noRot="1" noChangeAspect="1"/></p:cNvSpPr>)"
    R"(<p:nvPr><p:ph type="sldImg"/></p:nvPr></p:nvSpPr><p:spPr/></p:sp>)"
    R"(<p:sp><p:nvSpPr><p:cNvPr id="3" name="备注占位符 2"/><p:cNvSpPr><a:spLocks noGrp="1"/></p:cNvSpPr>)"
    R"(<p:nvPr><p:ph type="body" idx="1"/></p:nvPr></p:nvSpPr><p:spPr/>)"
    R"(<p:txBody><a:bodyPr/><a:lstStyle/><a:p><a:endParaRPr/></a:p></p:txBody></p:sp>)"
    R"(</p:spTree></p:cSld><p:clrMapOvr><a:masterClrMapping/></p:clrMapOvr></p:notes>)";

// Holds the same two placeholder types as a new notes page, but with places, in EMU at 12700 to
// the point. The image is 5486400 by 3086100, which is 432 by 243 points and so 16:9. The body has
// the idx 1 that the one of the notes page names.
constexpr std::string_view notesMaster =
    R"(<p:notesMaster xmlns:a="http://schemas.openxmlformats.org/drawingml/2006/main")"
    R"( xmlns:r="http://schemas.openxmlformats.org/officeDocument/2006/relationships")"
    R"( xmlns:p="http://schemas.openxmlformats.org/presentationml/2006/main"><p:cSld>)"
    R"(<p:bg><p:bgRef idx="1001"><a:schemeClr val="bg1"/></p:bgRef></p:bg><p:spTree>)"
    R"(<p:nvGrpSpPr><p:cNvPr id="1" name=""/><p:cNvGrpSpPr/><p:nvPr/></p:nvGrpSpPr><p:grpSpPr/>)"
    R"(<p:sp><p:nvSpPr><p:cNvPr id="2" name="幻灯片图像占位符 1"/><p:cNvSpPr><a:spLocks noGrp="1" noRot="1" noChangeAspect="1"/></p:cNvSpPr>)"
    R"(<p:nvPr><p:ph type="sldImg"/></p:nvPr></p:nvSpPr><p:spPr><a:xfrm><a:off x="685800" y="1143000"/><a:ext cx="5486400" cy="3086100"/></a:xfrm>)"
    R"(<a:prstGeom prst="rect"><a:avLst/></a:prstGeom><a:noFill/><a:ln w="12700"><a:solidFill><a:prstClr val="black"/></a:solidFill></a:ln></p:spPr></p:sp>)"
    R"(<p:sp><p:nvSpPr><p:cNvPr id="3" name="备注占位符 2"/><p:cNvSpPr><a:spLocks noGrp="1"/></p:cNvSpPr>)"
    R"(<p:nvPr><p:ph type="body" sz="quarter" idx="1"/></p:nvPr></p:nvSpPr><p:spPr><a:xfrm><a:off x="685800" y="4400550"/><a:ext cx="5486400" cy="3600450"/></a:xfrm>)"
    R"(<a:prstGeom prst="rect"><a:avLst/></a:prstGeom></p:spPr><p:txBody><a:bodyPr/><a:lstStyle/><a:p><a:endParaRPr/></a:p></p:txBody></p:sp>)"
    R"(</p:spTree></p:cSld><p:clrMap bg1="lt1" tx1="dk1" bg2="lt2" tx2="dk2" accent1="accent1" accent2="accent2")"
    R"( accent3="accent3" accent4="accent4" accent5="accent5" accent6="accent6" hlink="hlink" folHlink="folHlink"/>)"
    R"(<p:notesStyle><a:lvl1pPr marL="0" algn="l" defTabSz="914400"><a:defRPr sz="1200" kern="1200"><a:solidFill><a:schemeClr val="tx1"/></a:solidFill>)"
    R"(<a:latin typeface="+mn-lt"/><a:ea typeface="+mn-ea"/><a:cs typeface="+mn-cs"/></a:defRPr></a:lvl1pPr></p:notesStyle></p:notesMaster>)";

package::Part& obtainNotesMaster(const _Slide& slide)
{
    _Presentation& presentation = slide.presentation();
    package::Journal& journal = presentation.journal();
    package::Part& main = *presentation.package().mainPart();
    // A master that is linked already serves every slide, so the steps below run for the first
    // notes of a presentation only.
    if (package::Part* present = main.firstTarget("/notesMaster"))
        return *present;
    package::Part& master = journal.addPart(presentation.package().freeName("/ppt/notesMasters/notesMaster%1.xml"),
                                            content::notesMaster, notesMaster);
    // The scheme colours and the +mn fonts of the master's XML are resolved through a theme. It is
    // copied from the slide's master; if that has none, the notes master stays without one.
    if (package::Part* theme = slide.master()->themePart()) {
        QHash<const package::Part*, package::Part*> map; // each master has a theme of its own
        journal.addRelationship(master, relation::theme, journal.copyPart(*theme, map));
    }
    // The link comes before the list entry, because the entry must carry the id that the link was
    // given.
    const std::string link = journal.addRelationship(main, relation::notesMaster, master).toStdString();
    const pugi::xml_node entry = journal.ensure(journal.ensure(main.root(), "p:notesMasterIdLst"), "p:notesMasterId");
    journal.setAttribute(entry, "r:id", link);
    return master;
}

} // namespace

NotesPage::NotesPage(_Presentation& presentation, package::Part& part)
    : SlideBase(presentation, part)
{
}

NotesPage* NotesPage::of(_Presentation& presentation, package::Part* part)
{
    // A slide without notes leads here with a null part, which gives null just as a part with
    // another root does.
    if (!part || std::string_view(part->root().name()) != "p:notes")
        return nullptr;
    // The lambda runs inside this call, and only when the registry has no such object for the root
    // yet, so capturing by reference is enough.
    return presentation.models().obtain<NotesPage>(part->root(),
                                                   [&] { return std::make_unique<NotesPage>(presentation, *part); });
}

NotesPage* NotesPage::make(_Slide& slide)
{
    _Presentation& presentation = slide.presentation();
    package::Journal& journal = presentation.journal();
    package::Part& master = obtainNotesMaster(slide);
    package::Part& part = journal.addPart(presentation.package().freeName("/ppt/notesSlides/notesSlide%1.xml"),
                                          content::notesSlide, emptyNotes);
    journal.addRelationship(part, relation::notesMaster, master);
    journal.addRelationship(part, relation::slide, *slide.part());
    // This is the link that notesText and setNotesText follow. Without it the new page would not
    // be found, and the next text would make another one.
    journal.addRelationship(*slide.part(), relation::notesSlide, part);
    return of(presentation, &part);
}

Shape* NotesPage::textShape()
{
    // If several body placeholders stand on the page, the first one in the order of the range
    // counts.
    for (Shape* shape : shapes().range())
        if (shape->placeholderKind() == int(PlaceholderKind::Body))
            return shape;
    return nullptr;
}

QString _Slide::notesText() const
{
    // A freed slide, missing notes and a deleted body placeholder all read as empty text.
    NotesPage* notes = isFree() ? nullptr : NotesPage::of(presentation(), part()->firstTarget("/notesSlide"));
    Shape* shape = notes ? notes->textShape() : nullptr;
    return shape ? shape->textFrame().textRange().text() : QString();
}

HRESULT _Slide::setNotesText(const QString& text)
{
    if (isFree())
        return E_FAIL;
    // Since missing notes read as empty, setting empty text on a slide without notes ends here and
    // makes no part.
    if (text == notesText())
        return S_FALSE;
    return presentation().transactionTool().change([&] {
        NotesPage* notes = NotesPage::of(presentation(), part()->firstTarget("/notesSlide"));
        if (!notes)
            notes = NotesPage::make(*this);
        Shape* shape = notes ? notes->textShape() : nullptr;
        // Notes whose body placeholder was deleted are not given a new one: the call fails
        // instead.
        return shape && shape->drawing().textBody() ? text::writeDifference(*shape->drawing().textBody(), text)
                                                    : E_FAIL;
    });
}
