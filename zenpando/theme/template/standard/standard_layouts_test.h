// Slides on their way to the standard layouts, with the tags that a recognition would give them.
#pragma once

#include "host/document/shape.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"
#include "zenpando/core/kundotransactionguard.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/theme/template/pages/pagekindmapping.h"
#include "zenpando/theme/template/standard_layouts.h"

#include <gtest/gtest.h>

// The constructor runs before the body of each test, so the application is there when a deck is
// made.
struct StandardLayouts : testing::Test {
    StandardLayouts() { testApplication(); }

    // Indexes count from 0, and none at all means every slide. The step is closed before the
    // return, so one undo takes back the whole change.
    static HRESULT standardise(const Deck& made, std::vector<int> indexes = {},
                               unsigned flags = StandardLayoutsKeepingPictures)
    {
        KUndoTransactionGuard step(made.tool(), "theme");
        std::unique_ptr<PageKindMapping> mapping;
        preserveCustomDesigns(made.presentation());
        const HRESULT code = mapTemplateLayouts(mapping, made.presentation(), flags, indexes, nullptr);
        step.setSuccess();
        step.finish();
        return code;
    }

    TestRuntime runtime;
};

// The title is left as the last shape, so a following at() moves it until another shape is added.
inline Deck& page(Deck& made, const QString& kind, const QString& title = "Harvest")
{
    made.slide().tagged(TagKey::slideType, kind);
    return made.textBox(title).at(200, 120, 500, 60).tagged(TagKey::unitType, "a").tagged(TagKey::unitIndex, "1");
}
