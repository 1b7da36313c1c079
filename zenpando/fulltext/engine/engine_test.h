// Passes of the engine over open decks, against the local service.
#pragma once

#include "zenpando/fulltext/engine/kxfullbeautifycontrollertp.h"
#include "zenpando/theme/oneclick/apply/applytheme_test.h"

#include <numeric>

// Builds parameter maps for the beautify engine and runs them over a deck, turning the signals
// that come back into one string a test can compare. The static helpers each fill in a method name
// and the data that goes with it; pass() adds the slide list and size, then drives a fresh engine.
// Nothing is kept between calls, so passes on one deck share only what they changed in the deck
// itself.
inline const QVariantList newColors{"#10202c", "#ffffff", "#1c3d52", "#e6f0f4", "#0b6e99", "#f2a541",
                                    "#3fa66b", "#8a4fb0", "#f4d35e", "#c8443c", "#2255cc", "#7755aa"};

class WithEngine : public WithThemes
{
public:
    static QVariantMap colorPass(QVariantMap more = {})
    {
        // Inserting a map overwrites equal keys, so a "method" or "color" in more is lost while
        // its other entries, such as "slideIndexs", survive.
        more.insert({{"method", "ChangeColor"}, {"color", QVariantMap{{"color_scheme", newColors}}}});
        return more;
    }

    static QVariantMap fontPass(const QString& titles, const QString& texts)
    {
        const auto font = [](const QString& name, int use) {
            return QVariantMap{{"id", use}, {"name", name}, {"font_type", 0}, {"use_type", use}};
        };
        // Titles take uses 1 and 3, texts 2 and 4, and each id equals its use.
        const QVariantList fonts{font(titles, 1), font(texts, 2), font(titles, 3), font(texts, 4)};
        const QVariantMap group{{"font_group_id", 7}, {"fonts", fonts}};
        return {{"method", "ChangeFont"}, {"font", group}, {"replaceAllText", true}, {"isUpdataDocTheme", true}};
    }

    // The looks of the service's designs have the numbers from 20260001 to 20260008. Pages tell the pages of a skin.
    static QVariantMap skinPass(int look, const QString& screen = "16:9")
    {
        const QByteArray list = readFile(QCoreApplication::applicationDirPath() + "/service-data/designs.json");
        QVariantList pages;
        // Both number and screen must match; a look without designs for that screen yields an
        // empty "slides" list.
        for (const QJsonValue design : QJsonDocument::fromJson(list).array())
            if (design["number"] == look && design["screen"] == screen)
                pages.append(QVariantMap{{"id", design["id"].toInt()},
                                         {"tdx", look},
                                         {"cat", design["category"].toString()},
                                         {"stp", design["kind"].toString()},
                                         {"itemCnt", design["items"].toInt()}});
        return {{"method", "ChangeSkin"}, {"templateId", look}, {"slides", pages}};
    }

    static QVariantMap layoutPass(int look) { return {{"method", "TidyLayout"}, {"layoutTid", look}}; }

    // What was told: "0/3 1/3 2/3 3/3 ok". All slides take part, unless the parameters name some.
    QString pass(const Deck& deck, QVariantMap parameters,
                 const std::function<void(KxFullBeautifyControllerTp&, int done)>& during = {})
    {
        // A deck of three slides gets 0, 1, 2; a list from the caller is kept, even an empty one.
        if (!parameters.contains("slideIndexs")) {
            QVariantList all;
            for (int index = 0; index < deck.slides().count(); ++index)
                all.append(index);
            parameters["slideIndexs"] = all;
        }
        parameters["width"] = 320;
        parameters["height"] = 180;
        QStringList told;
        bool ended = false;
        // Declared after told and ended, so it is destroyed before the variables its handlers
        // capture by reference.
        KxFullBeautifyControllerTp engine;
        using Tp = KxFullBeautifyControllerTp;
        // Handlers are connected before apply(), so signals sent during that call are recorded
        // too.
        QObject::connect(&engine, &Tp::sigSlideFinished, [&](int done, int total) {
            told << QStringLiteral("%1/%2").arg(done).arg(total);
            // Runs inside the signal handler, after the progress is noted, so a test can act on
            // the engine mid-pass.
            if (during)
                during(engine, done);
        });
        QObject::connect(&engine, &Tp::sigFullTextBeautifyApplyFinished, [&](bool ok) {
            told << (ok ? "ok" : "failed");
            ended = true;
        });
        QObject::connect(&engine, &Tp::interrupted, [&] {
            told << "interrupted";
            ended = true;
        });
        engine.attachPresentation(&deck.presentation());
        // With nothing told yet, the result is " refused", leading space included.
        if (failed(engine.apply(parameters)))
            return told.join(' ') + " refused";
        waitUntil([&] { return ended || engine.isInterrupted(); }, 300000);
        turn(5);
        return told.join(' ');
    }
};
