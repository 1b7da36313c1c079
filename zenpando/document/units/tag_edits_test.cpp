// What the module writes beside a document's content: each function happens wholly or not at all.
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/edits_test.h"
#include "zenpando/document/slides/slide_kinds.h"
#include "zenpando/document/units/kbeautifyslide.h"
#include "zenpando/document/units/recognized_units.h"
#include "zenpando/document/units/shape_identity.h"

#include "host/testing/deck.h"

#include <gtest/gtest.h>

using namespace BEAUTIFYDOCUMENT;

TEST(TagEdits, areTakenBackWholly)
{
    // The slide and its second shape each carry a tag named "other" beside the known keys, so the
    // edits that clear tags meet both sorts.
    Deck one = deck().slide();
    one.tagged(TagKey::slideType, "contents").tagged(TagKey::slideItemCount, "2").tagged("other", "stays");
    // The first shape stays bare and the second gets the tags: copyTagsFrom on the first has
    // something to bring, clearTags on the second something to take away.
    one.shape().shape().tagged(TagKey::unitType, "l_h_f").tagged(TagKey::unitIndex, "1_1_1");
    one.tagged(TagKey::diagramGroupCode, "l1-1").tagged("other", "stays");
    _Slide* slide = &one.on(1);
    Shape* first = &one.shape(1, 1);
    Shape* second = &one.shape(1, 2);
    const ShapeRange both = slide->shapes().range();
    // The second shape is tagged 1_1_1 but recognised as 1_2_1, so tagging the diagram has to
    // change a value and not merely add some.
    const RecognizedDiagram diagram = {{{{"l_h_f", "1_1_1", first->id()}}, {{"l_h_f", "1_2_1", second->id()}}}, {}};
    KBeautifySlide units(slide);
    // Needed before the edits: setUseSourceFormatApply takes the front of units(), which must not
    // be empty.
    units.buildUnits();

    // assignShapeIdentities gives no result code; an empty identity among its answers is turned
    // into E_FAIL.
    const std::pair<const char*, std::function<HRESULT()>> edits[] = {
        {"assignShapeIdentities", [&] { return assignShapeIdentities(both).contains("") ? E_FAIL : S_OK; }},
        {"markZOrderFlags", [&] { return markZOrderFlags(slide); }},
        {"removeSlideFamilyTags", [&] { return removeSlideFamilyTags(slide); }},
        {"tagRecognizedDiagram", [&] { return tagRecognizedDiagram(*slide, diagram, RecognizedBy::Service); }},
        {"copyTagsFrom", [&] { return KBeautifyShapeUnit(first).copyTagsFrom(second, false); }},
        {"clearTags", [&] { return KBeautifyShapeUnit(second).clearTags(); }},
        {"setTemplateIndex", [&] { return units.setTemplateIndex("7"); }},
        {"setBeautifyFlag", [&] { return units.setBeautifyFlag(); }},
        {"setMasterTemplateIndex", [&] { return units.setMasterTemplateIndex("7"); }},
        {"setUseSourceFormatApply", [&] { return units.units().front()->setUseSourceFormatApply(true); }},
    };
    for (const auto& [name, edit] : edits)
        expectWholeEdit(one.presentation(), name, edit);

    // The three functions below take away or copy what these two calls write, so it has to be
    // there first.
    ASSERT_FALSE(assignShapeIdentities(both).contains(""));
    ASSERT_EQ(markZOrderFlags(slide), S_OK);
    // Leaves the two shapes unlike in this tag before the copy between them is tried.
    first->tags().remove(TagKey::zOrderFlag);
    expectWholeEdit(one.presentation(), "removeShapeIdentities", [&] { return removeShapeIdentities(both); });
    expectWholeEdit(one.presentation(), "clearZOrderFlags", [&] { return clearZOrderFlags(slide); });
    expectWholeEdit(one.presentation(), "copyZOrderFlagTag", [&] { return copyZOrderFlagTag(second, first); });
}
