// What every function that changes a document has to bear: a failure at any point, one undo, one redo. None may touch
// what the user has copied.
#pragma once

#include "zenpando/core/kundotransactionguard.h"

#include "host/document/presentation.h"
#include "host/document/selection.h"
#include "host/document/selectionstate.h"
#include "host/package/journal.h"
#include "host/testing/deck.h"

#include <QClipboard>
#include <QGuiApplication>

#include <gtest/gtest.h>

#include <functional>
#include <string>

// All parts as they would be saved, tags included. The file itself tells when it was written.
inline std::string contentOf(_Presentation& presentation)
{
    QByteArray file;
    EXPECT_EQ(presentation.saveToBytes(file), S_OK);
    const QMap<QString, QByteArray> parts = partsOf(file);
    std::string all;
    for (auto part = parts.begin(); part != parts.end(); ++part)
        all += part.key().toStdString() + '\n' + part->toStdString();
    return all;
}

inline void expectWholeEdit(_Presentation& presentation, const char* name, const std::function<HRESULT()>& edit)
{
    SCOPED_TRACE(name);
    TransactionTool& tool = presentation.transactionTool();
    const std::string before = contentOf(presentation);
    const std::vector<Shape*> selected = presentation.selection().shapes().shapes();
    const std::vector<_Slide*> slides = presentation.selection().slides().slides();
    const int steps = tool.undoCount();
    QGuiApplication::clipboard()->setText("the user's");
    const auto expectUntouched = [&] {
        EXPECT_EQ(QGuiApplication::clipboard()->text(), "the user's");
        EXPECT_TRUE(contentOf(presentation) == before);
        EXPECT_EQ(presentation.selection().shapes().shapes(), selected);
        EXPECT_EQ(presentation.selection().slides().slides(), slides);
        EXPECT_EQ(tool.undoCount(), steps);
    };
    // The first changes, and then ever later ones until the edit gets through.
    bool failedOnce = false;
    for (int change = 1;; change += 1 + change / 2) {
        KUndoTransactionGuard step(tool, name);
        presentation.journal().failAt(change);
        const HRESULT code = edit();
        presentation.journal().failAt(0);
        if (succeeded(code))
            break; // taken back by the step, too
        ASSERT_LT(change, 1000000) << "it fails by itself";
        failedOnce = true;
        step.finish();
        expectUntouched();
    }
    EXPECT_TRUE(failedOnce);
    expectUntouched();

    KUndoTransactionGuard step(tool, name);
    EXPECT_GE(edit(), 0);
    step.setSuccess();
    EXPECT_EQ(step.finish(), S_OK);
    const std::string after = contentOf(presentation);
    EXPECT_TRUE(after != before);
    EXPECT_EQ(tool.undoCount(), steps + 1);
    EXPECT_EQ(tool.undo(), S_OK);
    expectUntouched();
    EXPECT_EQ(tool.redo(), S_OK);
    EXPECT_TRUE(contentOf(presentation) == after);
    EXPECT_EQ(tool.undo(), S_OK);
}
