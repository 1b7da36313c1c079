// Theme changes against the local service, from their start to their end.
#pragma once

#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/shell/kmainwindow.h"
#include "host/testing/belongings.h"
#include "host/testing/deck.h"
#include "host/testing/hostfixture.h"
#include "zenpando/document/designs/presentation_files.h"
#include "zenpando/online/standin_test.h"
#include "zenpando/theme/oneclick/apply/kxcustomapplytheme.h"

#include <numeric>

// Each test runs a whole theme change on a deck of its own and gets the outcome back as one
// string. The bytes go to a temporary file, the window opens it, and change() blocks until the end
// is reported. The Deck owns nothing, so closeActiveDocument() is what closes the document.
inline constexpr int FirstTheme = 20270001;
inline constexpr int ThemeCount = 16;

class WithThemes : public HostFixture
{
public:
    using Change = theme::KxApplyTheme;

    // In the window, from a file of its own.
    Deck open(const QByteArray& file)
    {
        // The counter rises before use: the first file is deck1.pptx, and no two decks of one
        // fixture share a path.
        const QString path = m_files.filePath(QStringLiteral("deck%1.pptx").arg(++m_opened));
        writeFile(path, file);
        _Presentation* opened = BEAUTIFYDOCUMENT::openPresentationFile(path);
        turn(2);
        return Deck(std::shared_ptr<_Presentation>(opened, [](_Presentation*) {}));
    }

    void closeActiveDocument()
    {
        presentation().setSaved(true);
        window().closeDocument(*window().currentSubWindow());
    }

    // How it ended: "success", "failure" or "no file". Without indexes all slides take the theme.
    QString change(const Deck& deck, int themeId, std::vector<int> indexes = {},
                   const std::function<void(Change&)>& prepare = {})
    {
        // Indexes count from 0, so a deck of 3 slides gets 0, 1, 2.
        if (indexes.empty()) {
            indexes.resize(size_t(deck.slides().count()));
            std::iota(indexes.begin(), indexes.end(), 0);
        }
        theme::KxCustomApplyTheme apply(&deck.presentation(), indexes);
        QStringList told;
        int ends = 0;
        QObject::connect(&apply, &Change::success, [&] { told << "success"; });
        QObject::connect(&apply, &Change::failure, [&] { told << "failure"; });
        QObject::connect(&apply, &Change::downloadFailure, [&] { told << "no file"; });
        QObject::connect(&apply, &Change::applyThemeFinished, [&] { ++ends; });
        // Runs between the connections and the start, so any signal it causes is already recorded.
        if (prepare)
            prepare(apply);
        apply.requestAndApply(&deck.presentation(), {{"resource_id", themeId}});
        waitUntil([&] { return ends > 0; }, 300000);
        // Gives a second end the chance to show up. Two ends return "2 ends" and a timeout "0
        // ends", whatever else was told.
        turn(5);
        return ends == 1 ? told.join(", ") : QStringLiteral("%1 ends").arg(ends);
    }

private:
    QTemporaryDir m_files;
    int m_opened = 0;
};
